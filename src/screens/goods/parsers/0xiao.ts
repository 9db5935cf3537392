/*
 * Turns a pasted JSON menu into groups of import rows. Goods and categories arrive as two flat
 * lists, which parse0xiaoFood joins by `goods_sort_id`. Each category's goods go one by one to
 * readGoods, which takes the specification from specsOf and builds the add-ons from `attr_arr`.
 * Text that isn't valid JSON rejects the promise.
 */
import { environment } from '@/core/environment'
import { joinAddress } from './outside'
import type { ParsedMenu, ParseOptions, SourceId } from './records'
import {
  newAttach,
  newGoods,
  newGroup,
  newSpec,
  newSpecValue,
  pairSkus,
  priced,
  rankOf,
  readEach,
  salesOf,
} from './builders'
import { integerOf, listOf, needed, numberOf, stockCount, type Numeric } from './values'

interface XiaoOptions {
  one_name?: string
  data?: { two_name?: string; two_price?: Numeric }[]
}

interface XiaoGoods {
  goods_sort_id?: SourceId
  goods_name?: string
  goods_path?: string
  goods_weight?: Numeric
  price?: Numeric
  pack?: Numeric
  stock_count?: Numeric
  min_num?: Numeric
  sale_count?: Numeric
  attr_arr?: XiaoOptions[]
  spec_arr?: XiaoOptions
  spec_length?: Numeric
}

interface XiaoMenu {
  goods?: XiaoGoods[]
  sort?: { goods_sort_id?: SourceId; goods_sort_name?: string; sort_type?: number }[]
  data?: XiaoMenu
}

/**
 * There is at most one specification here, so each choice is one combination. Choices at 10, 12
 * and 15 with a `spec_length` of 3 keep their own prices; with a `spec_length` of 2, pairSkus
 * gives all three SKUs the last one's 15.
 */
function specsOf({ spec_arr, spec_length }: XiaoGoods) {
  const choices = listOf(spec_arr?.data)
  const count = integerOf(spec_length)
  if (!choices.length || !count) return {}
  const values = choices.map(({ two_name, two_price }) => newSpecValue(two_name, numberOf(two_price)))
  const attr_list = [newSpec(spec_arr?.one_name, values)]
  const variants = values.map(({ title, price }) => ({ title, ...priced(price), weight: 0 }))
  return { attr_list, sku_list: pairSkus(attr_list, variants, count).sku_list }
}

function readGoods(goods: XiaoGoods, options: ParseOptions) {
  // Without a host or a path the thumb stays empty, and newGoods then puts in the default image.
  const host = environment.xiaoImageHost
  return newGoods(
    {
      title: goods.goods_name,
      thumb: host && goods.goods_path ? joinAddress(host, goods.goods_path) : '',
      describe: '',
      box_fee: numberOf(goods.pack) ?? 0,
      inventory: stockCount(goods.stock_count),
      limit: 2,
      start_num: integerOf(goods.min_num) || 1,
      unit_num: 1,
      weight: numberOf(goods.goods_weight) || undefined,
      sort: 0,
      ...priced(goods.price),
      ...salesOf(goods.sale_count, options),
    },
    {
      ...specsOf(goods),
      attach_list: listOf(goods.attr_arr).map(({ one_name, data }) =>
        newAttach(
          one_name,
          listOf(data).map(({ two_name, two_price }) => ({ title: two_name, price: two_price })),
        ),
      ),
    },
    options,
  )
}

export async function parse0xiaoFood(source: string, options: ParseOptions): Promise<ParsedMenu> {
  const pasted = JSON.parse(source) as XiaoMenu | null
  const all = listOf(needed(pasted?.goods ?? pasted?.data?.goods, 'goods'))
  const categories = listOf(needed(pasted?.sort ?? pasted?.data?.sort, 'sort'))
  const list = []
  for (const [position, { goods_sort_id: id, goods_sort_name, sort_type = 0 }] of categories.entries()) {
    if (sort_type > 1 || !id) continue
    // Strict equality: an id sent as a number in one list and as text in the other matches
    // nothing, which leaves the group empty.
    const own = all.filter(({ goods_sort_id }) => goods_sort_id === id)
    // Skipped categories still take up a position. Of 200 categories the first 74 positions share
    // the top sort of 127, and the last gets 1.
    const fields = { sort: rankOf(position, categories.length), tags: [id] }
    list.push(newGroup(goods_sort_name, fields, await readEach(own, (goods) => readGoods(goods, options))))
  }
  return { merchant: { title: '零点校园' }, list }
}
