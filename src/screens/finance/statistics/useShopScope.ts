import { computed } from 'vue'
import { Flag } from '@/api/codes/flag'
import { useChainScope } from '@/components/statistics/chainScope'
import { store } from '@/store'
import type { RowOrders } from './rowOrders'
import { dayPeriod } from './days'
import type { FigureRow } from './figures'
import { useFinancePeriod } from './statistics'

export const daysRecalculatedFirst = 3

/** Whose figures a shop's statistic lists, and of which days. */
export function useShopScope() {
  const period = useFinancePeriod()
  const chain = useChainScope({ perBranch: true })
  const isGrouped = computed(() => chain.query().is_group === Flag.on)
  /** A grouped row stands for the whole period. */
  const periodOf = (row: FigureRow) => (isGrouped.value ? period.query() : dayPeriod(row.time))
  const periodIn = (row: FigureRow) => (isGrouped.value ? period.query() : { time: row.time })
  /** The orders that a row adds up: those of its own shop, or under "门店总计" the whole chain's. */
  function ordersOf(row: FigureRow): RowOrders {
    const head = store.state.merchant.merchantId
    if (chain.chainType === 'total') return { ...periodIn(row), mid: head, isChain: true }
    return { ...periodIn(row), mid: chain.chainType === 'own' ? head : row.merchant?.id }
  }

  return {
    period,
    chain,
    isGrouped,
    periodOf,
    ordersOf,
    query: () => ({ ...period.query(), ...chain.query() }),
    showsBranch: computed(() => chain.chainType === 'branches' || chain.chainType === 'branch'),
    pageSize: () => (chain.chainType === 'total' ? 100 : 10),
    isIncomplete: (row: FigureRow) => !row.merchant?.id || !periodOf(row),
  }
}
