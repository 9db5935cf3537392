import { shallowRef } from 'vue'
import { endOfDay, secondsOf, startOfDay, type DateRange } from '@/core/dateRange'
import type { AddressFilters } from '@/core/queryFilters'

/** The state of a DateRangeInput that is sent as `start_at` and `end_at`. Bind `range`, and pass `query` to `useList`. */
export function usePeriod(initial: () => DateRange | null = () => null) {
  let usual = initial()
  const chosen = shallowRef(usual)

  const period = {
    get range() {
      // A list that is open past midnight must not lose sight of the new day.
      if (usual && chosen.value === usual && usual[1] < startOfDay()) chosen.value = usual = initial()
      return chosen.value
    },
    set range(range: DateRange | null) {
      chosen.value = range
    },
    query: () => secondsOf(period.range),
    preset({ start_at, end_at, ...others }: AddressFilters): AddressFilters {
      const [start, end] = [start_at, end_at].map((texts) => Number(texts?.[0]) * 1000)
      period.range = start ? [start, end || endOfDay()] : (usual = initial())
      return others
    },
  }
  return period
}
