import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { endOfDay, startOfDay, type DateRange } from '@/core/dateRange'

const daysShownFirst = 30
export const recentDays = (): DateRange => [startOfDay(daysShownFirst), endOfDay()]

/** The shop that the address names by `mid`, else 0. */
export function useLinkedMerchantId() {
  const route = useRoute()
  return computed(() => Number(route.query.mid) || 0)
}
