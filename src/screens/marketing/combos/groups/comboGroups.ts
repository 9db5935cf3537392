import type { ComboGoods, ComboGroup, GoodsSku } from '@/api/MerchantApi'
import { GoodsSpecMode } from '@/api/codes/goods'
import { add, multiply } from '@/core/money'

export const optionalGroup = 1
export const fixedGroup = 2
export const maxGroups = 5

export const newGroup = (): ComboGroup => ({ title: '', is_select: fixedGroup, select_num: 1, goods_list: [] })

export const hasSpecs = (goods: { is_type?: number }) => goods.is_type === GoodsSpecMode.multiple

export type PickedGoods = Pick<ComboGoods, 'title' | 'thumb' | 'price' | 'start_num'> & { id: number; is_type?: number }

/** Adds the goods that the group doesn't hold yet, each with its least quantity. */
export function withGoods(held: ComboGoods[], picked: PickedGoods[]): ComboGoods[] {
  const entries = held.map((goods) => ({ ...goods, goods_id: goods.goods_id || goods.id! }))
  for (const goods of picked)
    if (!entries.some(({ goods_id }) => goods_id === goods.id))
      entries.push({ ...goods, is_type: goods.is_type ?? 1, goods_id: goods.id, num: goods.start_num || 1 })
  return entries
}

/** The specification made of these attribute values, in any order. */
export const skuOf = (skus: GoodsSku[] | null | undefined, valueIds: (number | undefined)[]) =>
  skus?.find(({ ids }) => ids?.length === valueIds.length && ids.every((id) => valueIds.includes(id)))

/** What the dearest choice of goods costs without the offer. The set meal has one price for all choices. */
export const highestPrice = (groups: ComboGroup[]) =>
  add(
    ...groups.flatMap(({ is_select, select_num, goods_list }) => {
      const prices = goods_list.map(({ price, num }) => multiply(price, num ?? 1)).sort((one, other) => other - one)
      return is_select === optionalGroup ? multiply(prices[0], select_num) : prices
    }),
  )

export function groupProblems(groups: ComboGroup[]): string[] {
  const problems: string[] = []
  for (const [index, { title, is_select, select_num, goods_list }] of groups.entries()) {
    if (!title) problems.push(`请填写第${index + 1}分组名称`)
    if (!goods_list.length && !problems.length) problems.push(`请在第${index + 1}分组选择商品`)
    // Nobody could redeem it.
    if (is_select === optionalGroup && goods_list.length && select_num > goods_list.length)
      problems.push(`第${index + 1}分组只有${goods_list.length}种商品，不能任选${select_num}份`)
    if (goods_list.some((goods) => hasSpecs(goods) && !goods.sku_id))
      problems.push(`第${index + 1}分组中多规格商品未选择规格`)
  }
  return problems
}
