import type { PageLink } from '@/core/pageLink'
import { deepClone } from '@/core/tools'
import type { LinkKind } from './catalogue'

export interface LinkParam {
  key: string
  value: unknown
}
/** A link in the form: parameters that have no field of their own are rows beside it. */
export interface EditedLink {
  link: PageLink
  params: LinkParam[]
}

/** Kinds whose links come back with such rows, and the parameters that have fields. */
const fieldsOf: Record<string, string[]> = { mpwx: [], scene: ['id'], goods: ['merchant_id', 'share', 'private'] }
/** Of a shop's menu, a mode up to 0 is a way to order and has a field; above that it is the number of a scene. */
const hasField = (type: string, key: string, value: unknown) =>
  fieldsOf[type]!.includes(key) || (type === 'goods' && key === 'mode' && Number(value) <= 0)

/** A new link from its card. */
export function beginLink({ icon: _icon, app: _app, ...link }: LinkKind): EditedLink {
  return { link: deepClone(link), params: [] }
}

/** A stored link; nothing when the text is none. */
export function openLink(text: string): EditedLink | undefined {
  let stored: unknown
  try {
    stored = JSON.parse(text)
  } catch {
    return undefined
  }
  const link: PageLink = {
    type: '',
    title: '',
    path: '',
    data: {},
    ...(typeof stored === 'object' ? (stored as PageLink) : {}),
  }
  const params: LinkParam[] = []
  const type = link.type ?? ''
  if (link.data && Object.hasOwn(fieldsOf, type)) {
    const entries = Object.entries(link.data)
    params.push(
      ...entries.filter(([key, value]) => !hasField(type, key, value)).map(([key, value]) => ({ key, value })),
    )
    link.data = Object.fromEntries(entries.filter(([key, value]) => hasField(type, key, value)))
  }
  return { link, params }
}

/** The link to hand out, with its rows as parameters: what was taken out of the rows is gone from the link. */
export function finishLink({ link, params }: EditedLink): PageLink {
  const finished = deepClone(link)
  for (const { key, value } of params) if (key.trim()) (finished.data ??= {})[key.trim()] = value
  return finished
}

/** What a link of its kind can't do without, in the words of a refusal. */
export function missingPart({ type = '', data = {} }: PageLink): string | undefined {
  if (type === 'share' && !data.red_id) return '请选择红包'
  if (type === 'lucky' && !data.lucky_id) return '请选择抽奖活动'
  if (type === 'pointCard' && !data.id) return '请选择集点卡'
  if (type === 'article' && !data.id) return '请选择文档'
  if (type === 'goodsD' && !data.goods_id) return '请选择商品'
  if (['goods', 'storeOrder', 'merchantRecharge'].includes(type) && !data.merchant_id) return '请选择商户'
  if (type === 'storeOrder' && !data.table_id) return '请选择桌台，若需要无桌台下单请返回选择商户点单 > 店内下单'
  return undefined
}
