import type { GoodsType } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'

/** The periods are edited apart from `work_at`, which they replace only when the category keeps to periods. */
export type CategoryForm = Partial<GoodsType> & { periods: NonNullable<GoodsType['work_at']> }

export const inPeriods = 2

export const newCategory = (): CategoryForm => ({
  status: 1,
  is_takeout: 1,
  is_store: 1,
  is_must: Flag.off,
  type_list: [],
  is_week: Flag.off,
  week_list: [],
  is_all_day: 1,
  sort: 0,
  periods: [],
})

export const formOf = (category: GoodsType): CategoryForm => ({
  ...category,
  // One that was made by an import may not tell where it is shown.
  is_takeout: category.is_takeout || 1,
  is_store: category.is_store || 1,
  type_list: category.type_list ?? [],
  week_list: category.week_list ?? [],
  periods: category.work_at ?? [],
})

export function categoryOf({ periods, ...category }: CategoryForm) {
  if (category.is_all_day === inPeriods) category.work_at = periods
  return category as GoodsType
}
