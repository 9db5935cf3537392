import { add, divide, round } from '@/core/money'
import type { FieldPath, MenuFieldMap } from '@/store/menuFieldMap'
import {
  newAttach,
  newGoods,
  newGroup,
  plainSpecTitle,
  priced,
  rankOf,
  readEach,
  salesOf,
  singleSpec,
} from '../../parsers/builders'
import { integerOf, isRecord, numberOf, readJson, stockCount, textOf } from '../../parsers/values'
import type { ImportedGoodsGroup, ParsedMenu, ParseOptions, SourceId } from '../../parsers/records'
import { below, queryField, queryNodes } from './queryField'

/** A source goods with ten of these members is a record of this system itself, and is left out. */
const ownFieldNames = `box_fee goods_activity inventory is_all_day is_attach_type is_hot is_new is_recommend is_sell
  is_store is_takeout is_type is_up is_week level_type limit m_sales merchant_id original_price pay_by_weight price
  start_num store_price thumb title type_id types unit unit_num work_at`.split(/\s+/)
const ownFieldLimit = 10

const isOwnRecord = (node: unknown) =>
  isRecord(node) && ownFieldNames.filter((name) => Object.hasOwn(node, name)).length >= ownFieldLimit

function readPicture(node: unknown, path: FieldPath | undefined, { imgHost }: MenuFieldMap, parent?: string) {
  const key = textOf(queryField(node, path, parent) || '')
  if (!imgHost || !key || /^(https?:)?\/\//.test(key)) return key
  const listed = key.startsWith('[') ? readJson(key) : undefined
  const first = Array.isArray(listed) ? textOf(listed[0]) : key
  return first && imgHost + first
}

function readPrice(node: unknown, path: FieldPath | undefined, { stringPrice, centsPrice }: MenuFieldMap) {
  const value = queryField(node, path)
  const price = typeof value === 'number' && (stringPrice || centsPrice) ? round(value) : (numberOf(value) ?? 0)
  return centsPrice && !stringPrice ? divide(price, 100) : price
}

function readAddOns(node: unknown, map: MenuFieldMap) {
  const { goods, attach, attachValues } = map
  if (!attach?.$) return []
  return queryNodes(node, below(goods?.$, attach.$)).map((group) => ({
    title: textOf(queryField(group, attach.title)),
    choices: queryNodes(group, below(attach.$, attachValues?.$ ?? '')).map((choice) => ({
      title: textOf(queryField(choice, attachValues?.title)),
      price: readPrice(choice, attachValues?.price, map),
    })),
  }))
}

/** A "+" in the price's path marks it as a surcharge on the goods price. */
function readSpecValues(node: unknown, map: MenuFieldMap, goodsPrice: number) {
  const { goods, attr } = map
  if (!attr?.$) return []
  const paths = [attr.price ?? []].flat()
  const surcharged = paths.some((path) => path.includes('+')) ? goodsPrice : 0
  const pricePath = paths.map((path) => path.replace('+', '').trim())
  return queryNodes(node, below(goods?.$, attr.$)).map((value) => ({
    title: textOf(queryField(value, attr.title)),
    price: add(readPrice(value, pricePath, map), surcharged),
  }))
}

function readGoods(node: unknown, map: MenuFieldMap, options: ParseOptions) {
  const paths = map.goods!
  const field = (name: string) => queryField(node, paths[name])
  const addOns = readAddOns(node, map)
  const sizes = addOns.filter(({ title }) => title === plainSpecTitle).at(-1)?.choices ?? []
  const price = sizes.length === 1 ? sizes[0]!.price : readPrice(node, paths.price, map)
  const variants = [readSpecValues(node, map, price), sizes].find((values) => values.length > 1)
  const skus = variants?.map((variant) => ({ title: variant.title, ...priced(variant.price), weight: 0 }))
  const stock = integerOf(field('inventory'))
  // These platforms write 0 for a stock that they don't count.
  const isUnlimited = (!paths.limit && !paths.inventory) || field('limit') === 1 || (stock !== undefined && stock <= 0)

  return newGoods(
    {
      title: field('title'),
      thumb: readPicture(node, paths.thumb, map),
      describe: textOf(field('describe')),
      box_fee: readPrice(node, paths.box_fee, map),
      inventory: stockCount(stock),
      limit: isUnlimited ? 2 : 1,
      start_num: integerOf(field('start_num')),
      weight: numberOf(field('weight')),
      sort: 0,
      ...priced(price),
      ...salesOf(field('virtual_sales'), options),
    },
    {
      ...(skus && singleSpec(plainSpecTitle, skus)),
      attach_list: addOns
        .filter(({ title }) => title !== plainSpecTitle)
        .map(({ title, choices }) => newAttach(title, choices)),
    },
    options,
  )
}

function readShop(data: unknown, map: MenuFieldMap, label: string) {
  const { $: parent, title, mobile, thumb } = map.merchant!
  const name = textOf(queryField(data, title, parent) || `${label}店铺`)
  const phone = queryField(data, mobile, parent)
  return { title: phone ? `${name} 电话：${textOf(phone)}` : name, thumb: readPicture(data, thumb, map, parent) }
}

interface SourceCategory {
  node: unknown
  group: ImportedGoodsGroup
}

function readCategories(data: unknown, { cate, handleCate = (type) => type }: MenuFieldMap): SourceCategory[] {
  if (!cate?.$) return [{ node: data, group: newGroup('全部商品', {}, []) }]
  const nodes = queryNodes(data, cate.$)
  const byTitle = new Map<string, SourceCategory>()
  for (const [position, node] of nodes.entries()) {
    const type = queryField(node, cate.type)
    const id = queryField(node, cate.id)
    const title = textOf(queryField(node, cate.title))
    if ((type && handleCate(type)) || !id || Number(id) <= 0 || !title || byTitle.has(title)) continue
    const fields = {
      description: textOf(queryField(node, cate.description)),
      sort: cate.sort ? integerOf(queryField(node, cate.sort)) : rankOf(position, nodes.length),
      tags: [id, ...queryNodes(node, cate.tags)] as SourceId[],
    }
    byTitle.set(title, { node, group: newGroup(title, fields, []) })
  }
  return [...byTitle.values()]
}

/** Gives a category's goods nodes; nothing when the source has none for it, so that a follow-up paste is wanted. */
function goodsFinder(data: unknown, { cate, goods }: MenuFieldMap) {
  const path = goods?.$ ?? ''
  const isNested = !!cate?.$ && path.startsWith(cate.$) && path !== cate.$
  const categoryIdPath = cate?.$ ? goods?.cate_id : undefined
  const withCategoryIds = (nodes: unknown[]) => nodes.map((node) => ({ node, id: queryField(node, categoryIdPath) }))
  const all = isNested ? undefined : withCategoryIds(queryNodes(data, path))

  return ({ node, group }: SourceCategory) => {
    const found = all ?? withCategoryIds(queryNodes(node, below(cate?.$, path)))
    if (!found.length) return undefined
    const own = categoryIdPath ? found.filter(({ id }) => group.tags?.includes(id as SourceId)) : found
    return own.map((one) => one.node).filter((one) => !isOwnRecord(one))
  }
}

/** Reads any JSON menu through a field map. `label` names the platform, for a shop without a name. */
export async function parseAiFood(
  source: unknown,
  map: MenuFieldMap,
  label: string,
  options: ParseOptions,
): Promise<ParsedMenu> {
  if (!map.merchant || !map.goods) throw new Error('字段映射中缺少 merchant 或 goods')
  if (map.attr?.$ && !map.attr.price) throw new Error('字段映射中缺少 attr.price')
  const data: unknown = typeof source === 'string' ? JSON.parse(source) : source
  const categories = readCategories(data, map)
  if (!categories.length) throw new Error('未获取到数据，请重试')

  const goodsNodesOf = goodsFinder(data, map)
  let lazyGoods = false
  for (const category of categories) {
    const nodes = goodsNodesOf(category)
    lazyGoods ||= !nodes
    category.group.goods = await readEach(nodes ?? [], (node) => readGoods(node, map, options))
  }
  const list = categories.map(({ group }) => group)
  return { merchant: readShop(data, map, label), list, lazyGoods, uncategorised: !map.cate?.$ }
}
