/*
 * Prepares a shop's basic details for editing, checks them and turns them back into a body to
 * save. The form fills gaps with start values, and the body undoes what was only needed for
 * display and brings the food safety level in line with the shop's kind.
 */
import type { Merchant } from '@/api/MerchantApi'
import { emptyPeriod, withWeekList } from '@/components/periods/periods'
import type { CodeTable } from '@/core/codeTable'
import type { RecordProblem } from '@/core/record'

/**
 * The limit is inclusive: 12 is accepted and 13 refused, counted in UTF-16 units, so many emoji
 * take two.
 */
const longestSlogan = 12
const notApplicable = 4
const unrated = 0
/** Lodging and home services sell no food. */
const kindsWithoutFood = [4, 5]

export const foodSafetyLevels: CodeTable = {
  1: { title: 'A级（优秀）' },
  2: { title: 'B级（良好）' },
  3: { title: 'C级（一般）' },
  [notApplicable]: { title: '不涉及食品' },
}
export const levelsOf = (kind: number) => (kindsWithoutFood.includes(kind) ? [notApplicable] : [1, 2, 3])

/**
 * A stored level of 0 becomes undefined, so that no level appears as chosen; baseBody turns it
 * back into 0.
 */
export const baseForm = (shop: Merchant): Merchant => ({
  ...shop,
  types: shop.types || 0,
  license_no: shop.license_no || shop.business_data?.['社会信用代码'] || '',
  work_at: (shop.work_at ?? [emptyPeriod()]).map(withWeekList),
  food_safety_level: shop.food_safety_level || undefined,
  first_type_id: shop.first_type?.id ?? 0,
  second_type_id: shop.second_type?.id ?? 0,
})

/**
 * Reports one problem at a time, in this order. A title of blanks alone counts as missing.
 */
export function baseProblem(form: Merchant): RecordProblem | undefined {
  if (!form.title?.trim()) return { message: '请输入店铺名称', title: '提示' }
  if ((form.seller_said ?? '').length > longestSlogan) return { message: '卖家说太长啦', title: '提示' }
  if (!form.first_type_id) return { message: '请选择主营类型', title: '提示' }
  return undefined
}

export function baseBody(form: Merchant, hasCpsMerchant: boolean): Merchant {
  const level = form.food_safety_level || unrated
  // Replaces a level left over from another kind: level 2 on kind 4 becomes 4, while level 4 on
  // kind 1 becomes 0. A level of 0 is kept for every kind.
  const fallback = kindsWithoutFood.includes(form.types) ? notApplicable : unrated
  return {
    ...form,
    food_safety_level: !level || levelsOf(form.types).includes(level) ? level : fallback,
    lat: parseFloat(String(form.lat)) || 0,
    lng: parseFloat(String(form.lng)) || 0,
    ...(hasCpsMerchant && { lazy_loading: 2 }),
  }
}
