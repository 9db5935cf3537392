import { GoodsTag } from '@/api/codes/goods'
import type { ParsedMenu, ParseOptions, SourceId } from './records'
import { newGoods, newGroup, priced, rankOf, readEach, salesOf } from './builders'
import { fenToYuan, listOf, needed, numberOf, textOf, type Numeric } from './values'

interface SqbItem {
  category_id?: SourceId
  name?: string
  photo_url?: string
  description?: string
  package?: Numeric
  price?: Numeric
  sale_count?: Numeric
  hot_sale?: boolean
}

type SqbPage = { category_id: SourceId; items?: SqbItem[] }[]

interface SqbMenu {
  store?: { storeName?: string; contactPhone?: string; storePhoto?: { logoUrl?: string; coverPhoto?: string } }
  category?: { id: SourceId; name?: string; type?: unknown }[]
  goods?: SqbPage | { pages?: SqbPage[] }
  data?: SqbMenu
}

const readGoods = (item: SqbItem, options: ParseOptions) =>
  newGoods(
    {
      title: item.name,
      thumb: item.photo_url,
      describe: item.description ?? '',
      box_fee: numberOf(item.package) ?? 0,
      inventory: 0,
      limit: 2,
      start_num: 1,
      unit_num: 1,
      sort: 0,
      ...priced(fenToYuan(item.price)),
      ...salesOf(item.sale_count, options),
      ...(item.hot_sale && { is_hot: GoodsTag.on }),
    },
    {},
    options,
  )

const unnamedCategories = (page: SqbPage) =>
  page.map(({ category_id }, position) => ({ id: category_id, name: `未命名分类${position}`, type: 1 }))

export async function parseSqbFood(source: string, options: ParseOptions): Promise<ParsedMenu> {
  const pasted = (JSON.parse(source) as SqbMenu | null) ?? {}
  const menu = pasted.data ?? pasted
  const goods = needed(menu.goods, 'goods')
  const blocks = Array.isArray(goods) ? goods : needed(goods.pages, 'goods.pages').flat()
  const categories = menu.category ?? unnamedCategories(needed(Array.isArray(goods) ? goods : undefined, 'category'))
  const list = []
  for (const [position, { id, name, type }] of categories.entries()) {
    if (!type) continue
    const belongs = ({ category_id }: SqbItem) => category_id === id
    const items = blocks.filter(belongs).flatMap((block) => listOf(block.items).filter(belongs))
    const fields = { sort: rankOf(position, categories.length), tags: [id] }
    list.push(newGroup(name, fields, await readEach(items, (item) => readGoods(item, options))))
  }
  const { storeName, contactPhone, storePhoto } = menu.store ?? { storeName: '收钱吧店铺' }
  const thumb = storePhoto?.logoUrl || storePhoto?.coverPhoto
  return { merchant: { thumb, title: `${textOf(storeName)} 电话：${textOf(contactPhone)}` }, list }
}
