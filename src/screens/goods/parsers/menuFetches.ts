import { environment } from '@/core/environment'
import { withQuery } from '@/core/request'
import { fetchOutside, joinAddress } from './outside'
import { isRecord, linkParameter, needed } from './values'

const jsonHeaders = { 'Content-Type': 'application/json; charset=utf-8' }

async function fetchMenu(host: string, path: string, options: RequestInit = { headers: jsonHeaders }) {
  if (!host) throw new Error('尚未配置该平台的接口地址，请联系管理员')
  const body: unknown = await (await fetchOutside(joinAddress(host, path), options)).json()
  return isRecord(body) ? body : {}
}

/** One of the bl platform's lists, which is never empty for a shop that exists. */
export async function fetchBlList<Entry>(path: string, query: object): Promise<Entry[]> {
  const { status, data } = await fetchMenu(environment.blMenuHost, withQuery(path, query))
  if (status !== 'success' || !Array.isArray(data) || !data.length) throw new Error('对方平台没有返回该店铺的数据')
  return data
}

export async function fetchAlyMenu(link: string): Promise<unknown> {
  const code = linkParameter(link, 'shopCode')
  if (!code) return link
  const fields = { shop_id: code, app_version: '9.1.4', target: 'merchants', action: '%2Fpub%2Fshop%2FgoodsV2' }
  const body = new FormData()
  for (const [name, value] of Object.entries(fields)) body.append(name, value)
  // Only the browser can write a multipart type: it knows the boundary.
  const type = environment.alyContentType
  const headers = type.startsWith('multipart/') ? undefined : { 'Content-Type': type }
  const { data } = await fetchMenu(environment.alyMenuHost, '/agent/postV3', { method: 'POST', body, headers })
  return needed(data, 'data')
}

/** The paste is a menu answer, or the ids by which the menu is fetched. */
export async function fetchTxMenu(source: string): Promise<unknown> {
  const { data, shopId, campusId, domitoryId } = (JSON.parse(source) as Record<string, unknown> | null) ?? {}
  if (data) return data
  const query = { shopId: needed(shopId, 'shopId'), campusId, domitoryId }
  const path = withQuery('/route0010/leka/campus/homepage/shop/menu.json', query)
  const answer = await fetchMenu(environment.txMenuHost, path)
  if (answer.result !== 0) throw new Error('对方平台没有返回该店铺的数据')
  return needed(answer.data, 'data')
}
