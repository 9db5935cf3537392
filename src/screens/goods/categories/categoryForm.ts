import type { GoodsType } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { hasIncompletePeriod } from '@/components/periods/periods'
import type { RecordProblem } from '@/core/record'

/** The periods are edited apart from `work_at`, which they replace only when the category keeps to periods. */
export type CategoryForm = Partial<GoodsType> & { periods: NonNullable<GoodsType['work_at']> }

export const inPeriods = 2

export const newCategory = (): CategoryForm => ({
  status: 1,
  is_takeout: 1,
  is_store: 1,
  is_must: 2,
  type_list: [],
  is_week: 2,
  week_list: [],
  is_all_day: 1,
  sort: 0,
  periods: [],
})

export const formOf = (category: GoodsType): CategoryForm => ({
  ...category,
  type_list: category.type_list ?? [],
  week_list: category.week_list ?? [],
  periods: category.work_at ?? [],
})

export function categoryOf({ periods, ...category }: CategoryForm) {
  if (category.is_all_day === inPeriods) category.work_at = periods
  return category as GoodsType
}

export function categoryProblem({ is_all_day, periods, is_week, week_list }: CategoryForm): RecordProblem | undefined {
  if (is_all_day === inPeriods && (!periods.length || hasIncompletePeriod(periods)))
    return { type: 'error', message: '销售时间格式不正确' }
  if (is_week === Flag.on && !week_list?.length) return { type: 'error', message: '请选择销售周期' }
  return undefined
}
