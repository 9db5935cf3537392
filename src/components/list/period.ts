import { reactive } from 'vue'
import { endOfDay, secondsOf, type DateRange } from '@/core/dateRange'
import type { AddressFilters } from '@/core/queryFilters'

/** The state of a DateRangeInput that is sent as `start_at` and `end_at`. Bind `range`, and pass `query` to `useList`. */
export function usePeriod(initial: () => DateRange | null = () => null) {
  const period = reactive({ range: initial() })

  function preset({ start_at, end_at, ...others }: AddressFilters): AddressFilters {
    const [start, end] = [start_at, end_at].map((texts) => Number(texts?.[0]) * 1000)
    period.range = start ? [start, end || endOfDay()] : initial()
    return others
  }

  return Object.assign(period, { query: () => secondsOf(period.range), preset })
}
