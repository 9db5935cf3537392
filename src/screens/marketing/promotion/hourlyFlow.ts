/*
 * Turns hourly shop statistics into figures for cards and a chart, with times in seconds.
 * `hourlyFlow` lays out one slot per hour and looks up its row by timestamp, while `riseFigures`
 * compares the sums of two sets of rows. `flowCounts` fixes the counts and their order for the
 * series and the stages.
 */
import type { MerchantStat } from '@/api/ModApi'
import { add } from '@/core/money'
import { parseTime } from '@/core/time'

export const hour = 3600
export const day = 24 * hour
export const currentHour = () => new Date().setMinutes(0, 0, 0) / 1000

const flowCounts = [
  { key: 'show', title: '曝光次数', stage: '曝光', icon: 'eye-open', tip: undefined },
  { key: 'visit', title: '进店次数', stage: '进店', icon: 'store', tip: undefined },
  { key: 'order', title: '下单次数', stage: '下单', icon: 'order', tip: '点击下单按钮计算一次，不论支付是否成功' },
] as const
type FlowKey = (typeof flowCounts)[number]['key']

const sumOf = (rows: MerchantStat[], key: FlowKey) => rows.reduce((sum, row) => add(sum, row[key]), 0)

/** Today against yesterday up to the same hour. */
export function riseFigures(today: MerchantStat[], yesterday: MerchantStat[]) {
  const [show, visit] = [sumOf(today, 'show'), sumOf(today, 'visit')]
  // Multiplying before dividing keeps whole percentages exact: 29 of 100 gives 29, not 28. Without
  // exposures the rate is 0.
  return {
    show: show - sumOf(yesterday, 'show'),
    visit: visit - sumOf(yesterday, 'visit'),
    today_visit_rate: show ? Math.floor((visit * 100) / show) : 0,
  }
}

/** Every hour from `start` to before `end`. The totals count only the hours from `countedFrom` on. */
export function hourlyFlow(rows: MerchantStat[], start: number, end: number, countedFrom = start) {
  // A part of an hour at the end still gets a slot, and an end before the start gives none.
  const hours = Array.from({ length: Math.max(0, Math.ceil((end - start) / hour)) }, (_, index) => start + index * hour)
  // Rows must lie on the same hours as the slots to be found; of two rows for one hour the later
  // in the list wins.
  const byHour = new Map(rows.map((row) => [Number(row.analysis_at), row]))
  const counted = hours.filter((at) => at >= countedFrom).flatMap((at) => byHour.get(at) ?? [])
  const series = flowCounts.map((count) => ({
    ...count,
    data: hours.map((at) => byHour.get(at)?.[count.key] ?? 0),
    total: sumOf(counted, count.key),
  }))
  // The first series holds the exposures; if none were counted, there are no stages to show.
  return {
    series,
    xData: hours.map((at) => parseTime(at, '{m}-{d} {h}')),
    transfer: series[0]!.total > 0 ? series.map(({ stage, total }) => ({ name: stage, value: total })) : [],
  }
}
