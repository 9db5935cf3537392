import { useStatisticsPeriod, lastDays } from '@/components/statistics/period'
import { refreshMerchantStatic, type RefreshStatistic } from '@/api/OrderApi'
import { openOwnPage } from '@/core/browser'
import { rowsIn, type ListAnswer } from '@/core/list'
import { isSame } from '@/core/merge'
import { notifySuccess } from '@/core/notice'
import { answerOrNotice, refuseOutdated, unlessForbidden } from '@/core/request'
import { store } from '@/store'
import { elModApp } from '@/store/access'
import type { Ref } from 'vue'
import type { RowOrders } from './rowOrders'
import { figureOf, figureRowKey, figureTitles, type Figure, type FigureRow } from './figures'
import type { Reader } from './sheets'

export const recalculatingText = '正在为您核算财务数据，需要一定时间，请耐心等候...'

export const useFinancePeriod = () => useStatisticsPeriod({ today: 'none', withoutRange: 'warn' })

export const currentReader = (): Reader => ({
  source: store.state.app.source,
  hasMembership: elModApp(['takeout_vip']),
})

/** An answer whose rows went through `complete`. */
export const mapRows = (answer: ListAnswer<FigureRow> | undefined, complete: (row: FigureRow) => FigureRow) => ({
  items: rowsIn(answer).map(complete),
  total: answer?.total,
})

/** Waits for a recalculation or a confirmation, then shows its result. */
export async function showResult(list: { reload: () => Promise<void> }, request: Promise<unknown>) {
  await request
  notifySuccess('操作成功')
  await list.reload()
}

const hasSameFigures = (one: FigureRow, other: FigureRow) =>
  (Object.keys(figureTitles) as Figure[]).every((key) => isSame(figureOf(one, key), figureOf(other, key)))

/** A confirmed day is never recalculated. What was recalculated since it was listed is shown first. */
export async function confirmDay(
  list: { reload: () => Promise<void>; storedRows: () => Promise<FigureRow[]> },
  row: FigureRow,
  confirm: (day: { id: number }) => Promise<unknown>,
) {
  const stored = (await list.storedRows()).find((one) => figureRowKey(one) === figureRowKey(row))
  if (!stored || !hasSameFigures(row, stored)) throw refuseOutdated('当日财务数据已更新，请核对后再对账')
  await showResult(list, confirm({ id: row.id! }))
}

/**
 * A shop's latest days may be out of date: they are recalculated first. The list is read even if that fails, also for
 * those who may see the figures but not recalculate them.
 */
export async function loadRecalculated(
  list: { listLoading: Ref<boolean>; load: () => Promise<void> },
  daysBack: number,
  scope: RefreshStatistic = {},
) {
  list.listLoading.value = true
  await answerOrNotice(unlessForbidden(refreshMerchantStatic({ ...lastDays(daysBack), ...scope })))
  void list.load()
}

/** Opens the orders behind a row in a new window. */
export function openSettlementDetail(side: 'takeout' | 'business', orders: RowOrders) {
  const given = Object.entries({ ...orders, noGoBack: true }).filter(([, value]) => value !== undefined)
  openOwnPage(`/#/${side}/finance/detail?${new URLSearchParams(given.map(([key, value]) => [key, String(value)]))}`)
}
