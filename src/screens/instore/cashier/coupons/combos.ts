import type { ComboChoice, ComboCoupon } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'
import { deepClone } from '@/core/tools'

/** A set meal in the verification dialog: a customer's coupon, or one picked from the shop's list. */
export interface ListedCombo extends Partial<ComboCoupon> {
  id: number
  set_meal_title: string
  set_meal: ComboChoice[]
  checked: boolean
  /** Of a times card: the uses to take. */
  use_num?: number
}

/** One entry of a request's `set_meal_list`. */
export interface ComboUse {
  set_meal_number?: string
  set_meal_id: number
  set_meal: object
  times_used: number | null
}

export const isOptional = ({ is_select }: ComboChoice) => is_select === Flag.on
const tickedIn = ({ goods_list }: ComboChoice) => goods_list.filter(({ checked }) => checked)
export const usesLeft = ({ times_count = 0, times_used = 0 }: Partial<ComboCoupon>) => times_count - times_used

/** Goods of fixed groups start ticked, those of optional groups don't. */
export function listCombo(combo: Omit<ListedCombo, 'checked'>, checked: boolean): ListedCombo {
  const set_meal = (combo.set_meal ?? []).map((group) => ({
    ...group,
    goods_list: (group.goods_list ?? []).map((goods) => ({ ...goods, checked: !isOptional(group) })),
  }))
  return { ...combo, set_meal, checked }
}

/** Ticks or unticks a goods of an optional group; gives the reason when it can't. */
export function tickGoods(group: ComboChoice, index: number): string | undefined {
  const goods = group.goods_list[index]!
  if (group.select_num === 1) for (const other of group.goods_list) other.checked = other === goods
  else if (goods.checked || tickedIn(group).length < group.select_num) goods.checked = !goods.checked
  else return `${group.title}最多选择${group.select_num}样商品`
}

export function missingGoods({ set_meal }: ListedCombo): string | undefined {
  const short = set_meal.find((group) => isOptional(group) && tickedIn(group).length < group.select_num)
  return short && `${short.title}为${short.goods_list.length}选${short.select_num}，请选择商品`
}

/** A copy whose optional groups hold only what was ticked. */
export function cutToTicked(combo: ListedCombo): ListedCombo & { set_meal_id: number } {
  const copy = deepClone(combo)
  for (const group of copy.set_meal) if (isOptional(group)) group.goods_list = tickedIn(group)
  return { ...copy, set_meal_id: combo.id }
}

/** The entries for one set meal. A times card's uses are drawn card by card; `remaining` itself stays as it is. */
export function usesOf(combo: ListedCombo, remaining: ReadonlyMap<string, number>): ComboUse[] {
  const use = { set_meal_id: combo.id, set_meal: cutToTicked(combo) }
  const drawn: ComboUse[] = []
  let wanted = combo.use_num ?? 0
  for (const [set_meal_number, left] of remaining) {
    const times_used = Math.min(wanted, left)
    if (times_used <= 0) continue
    drawn.push({ ...use, set_meal_number, times_used })
    wanted -= times_used
  }
  return drawn.length ? drawn : [{ ...use, set_meal_number: combo.set_meal_number, times_used: combo.use_num ?? null }]
}

export function customTitle(title: string, { diy_title, diy_code }: { diy_title: string; diy_code: string }) {
  return diy_title ? [diy_title, diy_code].filter(Boolean).join(' ') : title + diy_code
}
