import { computed, watch } from 'vue'
import { Flag } from '@/api/codes/flag'
import { useChainScope } from '@/components/statistics/chainScope'
import type { ListPaging } from '@/core/list'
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

  /** "门店总计" shows the whole period at once: it has its own page size. Each stays as it was chosen. */
  function keepPageSizes(listQuery: ListPaging) {
    let otherSize = 100
    watch(
      () => chain.chainType === 'total',
      () => ([listQuery.limit, otherSize] = [otherSize, listQuery.limit]),
      { flush: 'sync' },
    )
  }

  return {
    period,
    chain,
    isGrouped,
    periodOf,
    ordersOf,
    query: () => ({ ...period.query(), ...chain.query() }),
    showsBranch: computed(() => chain.chainType === 'branches' || chain.chainType === 'branch'),
    keepPageSizes,
    isIncomplete: (row: FigureRow) => !row.merchant?.id || !periodOf(row),
  }
}
