/*
 * Spreads hourly statistic rows over a continuous time axis and derives a funnel from the totals.
 * The series returned by the first function are the input of the second, which needs only their
 * keys and totals. Times are Unix seconds.
 */
import type { MerchantStat } from '@/api/ModApi'
import { add } from '@/core/money'
import { parseTime } from '@/core/time'

export const hour = 3600

type Key = 'stay_duration' | 'share_times' | 'show' | 'visit' | 'order'
const indicators: { key: Key; title: string; unit?: string; tip?: string }[] = [
  { key: 'stay_duration', title: '总访问时长', unit: '秒' },
  { key: 'share_times', title: '分享次数' },
  { key: 'show', title: '曝光次数' },
  { key: 'visit', title: '进店次数' },
  { key: 'order', title: '下单次数', tip: '点击下单按钮计算一次，不论支付是否成功' },
]

/** A value for each full hour from `start` to `end`. The hours before `countFrom` are drawn but not totalled. */
export function hourlyFlow(rows: Partial<MerchantStat>[], start: number, end: number, countFrom: number) {
  const hourOf = (time = 0) => Math.floor((time - start) / hour)
  // Of two rows in the same hour, the later one in the list wins. Rows outside the window get an
  // index that is not looked up.
  const byHour = new Map(rows.map((row) => [hourOf(row.analysis_at), row]))
  // The hour that `end` falls in is left out: for a window from 00:00 to 10:30 the last index is
  // 9. A reversed window gives an empty axis.
  const hours = Array.from({ length: Math.max(0, hourOf(end)) }, (_, index) => index)
  return {
    xData: hours.map((index) => parseTime(start + index * hour, '{m}-{d} {h}')),
    series: indicators.map((indicator) => {
      const data = hours.map((index) => byHour.get(index)?.[indicator.key] ?? 0)
      return { ...indicator, data, total: data.slice(hourOf(countFrom)).reduce((sum, value) => add(sum, value), 0) }
    }),
  }
}

/**
 * The last step appears only when orders exceed customers: 10 orders by 6 customers add it, 10 by
 * 10 do not.
 */
export function funnelOf(series: { key: Key; total: number }[], customers: number) {
  const total = (key: Key) => series.find((one) => one.key === key)?.total ?? 0
  if (!total('show')) return []
  return [
    { name: '曝光', value: total('show') },
    { name: '进店', value: total('visit') },
    { name: '下单', value: total('order') },
    ...(total('order') > customers ? [{ name: '成交', value: customers }] : []),
  ]
}
