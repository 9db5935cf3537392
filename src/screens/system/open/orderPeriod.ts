import { daysInSeconds, startOfDay, type DateRange } from '@/core/dateRange'

export const lastThirtyDays = (): DateRange | null => [startOfDay(30), Date.now()]

/** Whole days, under the names by which the open platform's order lists take them. */
export function orderPeriod(range: DateRange | null) {
  const { start_at, end_at } = daysInSeconds(range)
  return { startAt: start_at, endAt: end_at }
}
