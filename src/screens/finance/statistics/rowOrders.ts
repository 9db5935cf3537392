import type { LocationQuery } from 'vue-router'
import type { OrderFilter } from '@/api/OrderApi'
import type { PeriodQuery } from '@/components/statistics/period'
import { dayPeriod } from './days'

/** Whose orders a statistics row adds up, and of which days: the address of its settlement detail. */
export interface RowOrders extends Partial<PeriodQuery> {
  /** A row of one day names it as it shows it. */
  time?: string
  mid?: number
  area?: number
  /** All shops of the chain whose head `mid` is. */
  isChain?: true
}

export function periodIn({ time, start_at, end_at }: LocationQuery): PeriodQuery | undefined {
  const period = { start_at: Number(start_at), end_at: Number(end_at) }
  return period.start_at && period.end_at ? period : dayPeriod(time)
}

/** What the detail asks for. A shop travels in the request's headers, and stands for its area. */
export function ordersIn(query: LocationQuery, merchantId?: number): OrderFilter {
  const period = periodIn(query)
  return {
    ...(period && { start: period.start_at * 1000, end: period.end_at * 1000 }),
    ...(query.isChain !== undefined && { is_chain: 1 }),
    area_id: (!merchantId && Number(query.area)) || undefined,
  }
}
