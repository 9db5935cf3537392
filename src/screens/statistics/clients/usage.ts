/*
 * Builds the usage cards and their trend for hours, days, weeks or months. `usageStart` sets how
 * far back to read. `usageReport` then derives rates for each row and finds the last complete
 * period and the one before it by comparing formatted times, so rows and periods must use the same
 * format from `statTypes`. The rows have to come newest first, because the first one is taken as
 * the latest.
 */
import type { BasicStat } from '@/api/ModApi'
import { trendOf, type Comparison } from '@/components/statistics/dayFigures'
import { funDate, type Preset } from '@/components/statistics/period'
import { add, divide, multiply, round, subtract } from '@/core/money'
import { parseTime } from '@/core/time'
import { secondsEach } from './pageFigures'

const hour = 3600
const day = 24 * hour

export type StatType = 'hour' | 'day' | 'week' | 'month'

/** `code` is sent as `stat_type`; `lead` is how far before the period the trend begins. */
export const statTypes: Record<
  StatType,
  { title: string; code: number; format: string; lead?: number; presets: Preset[] }
> = {
  hour: { title: '按时', code: 3, format: '{m}-{d} {h}', presets: ['today', 'picked'] },
  day: { title: '按日', code: 0, format: '{m}-{d}', lead: 7 * day, presets: ['today', 'picked'] },
  week: { title: '按周', code: 1, format: '{y}-{m}-{d}', lead: 35 * day, presets: ['week'] },
  month: { title: '按月', code: 2, format: '{y}-{m}', lead: 84 * day, presets: ['month'] },
}
/**
 * The type that a preset starts with; it has to be one whose `presets` contain that preset.
 */
export const statTypeOf: Record<Preset, StatType> = { today: 'day', week: 'week', month: 'month', picked: 'day' }

/** Hours always begin with yesterday, whatever the period. */
export function usageStart(type: StatType, periodStart: number) {
  const { lead } = statTypes[type]
  return lead ? periodStart - lead : funDate(-1)
}

/**
 * No launches count as one, which avoids a division by zero; 1 bounce in 6 launches gives 16.7. An
 * empty row is allowed and gives zero rates, which `everyHour` relies on.
 */
function usageRow(row: Partial<BasicStat>, time: string) {
  return {
    ...row,
    time,
    bounce_percent: round(divide(multiply(row.bounce_times, 100), add(row.launch_times) || 1), 1),
    stay_duration_times: secondsEach(row.stay_duration, row.launch_times),
    stay_duration_uv: secondsEach(row.stay_duration, row.uv),
  }
}
type UsageRow = ReturnType<typeof usageRow>

interface Metric {
  key: Exclude<keyof UsageRow, 'time' | 'analysis_at' | 'bounce_times'>
  title: string
  unit?: string
  decimals?: number
  tip?: string
}
/**
 * The order is that of the cards and of the trend's lines.
 */
const metrics: Metric[] = [
  { key: 'new', title: '新用户', tip: '首次访问应用的用户数（以设备/用户为判断标准，去重）' },
  { key: 'uv', title: 'UV', tip: '访问过应用内任意页面的用户数（去重）' },
  { key: 'pv', title: 'PV', tip: '访问过应用内任意页面总次数，多个页面之间跳转、同一页面的重复访问计为多次访问' },
  { key: 'launch_times', title: '启动次数', tip: '从打开应用到主动关闭应用或超时退出计为一次启动' },
  {
    key: 'bounce_percent',
    title: '跳出率',
    unit: '%',
    decimals: 1,
    tip: '只浏览一个页面便离开应用的次数占总启动次数的百分比，跳出次数/启动次数',
  },
  {
    key: 'stay_duration_times',
    title: '次均停留时间',
    unit: '秒',
    tip: '平均每次打开应用停留在应用内的总时长，即应用停留总时长/启动次数',
  },
  {
    key: 'stay_duration_uv',
    title: '平均停留时长',
    unit: '秒',
    tip: '平均每个用户停留在应用内的总时长，即应用停留总时长/活跃用户',
  },
  { key: 'stay_duration', title: '总访问时长', unit: '秒' },
  { key: 'share_times', title: '分享次数' },
  { key: 'visit', title: '进店次数' },
  { key: 'order', title: '下单次数', tip: '点击下单按钮计算一次，不论支付是否成功' },
]

function uvTitle(preset: Preset, type: StatType) {
  if (preset === 'picked') return 'UV'
  return { hour: 'UV', day: '日活/UV', week: '周活/UV', month: '月活/UV' }[type]
}

/**
 * `setMinutes` returns milliseconds; the other moments here are in seconds.
 */
const thisHour = () => new Date().setMinutes(0, 0, 0) / 1000

/** The last complete period and the one that it is compared with, each by a moment inside it. */
function comparedPeriods(type: StatType) {
  const today = new Date()
  // The first of the month avoids an overflow: a month back from 31 May would be 31 April, which a
  // Date turns into 1 May. A negative month rolls into the year before, so January finds December.
  const monthsAgo = (months: number) => new Date(today.getFullYear(), today.getMonth() - months, 1)
  // Weeks are matched by their full date, as their format has the day: on 20 May these are the
  // 19th and the 12th.
  return {
    hour: { label: '比昨日同时间', current: thisHour() - hour, earlier: thisHour() - hour - day },
    day: { label: '比前日', current: funDate(-1), earlier: funDate(-2) },
    week: { label: '比上周', current: funDate(-1), earlier: funDate(-8) },
    month: { label: '比上月', current: monthsAgo(1), earlier: monthsAgo(2) },
  }[type]
}

/** Every complete hour since yesterday's midnight, newest first, whether it has a row or not. */
function everyHour(rows: UsageRow[]) {
  // The running hour is left out. At 09:20 this gives 24 hours of yesterday and 9 of today, so 33.
  return Array.from({ length: (thisHour() - funDate(-1)) / hour }, (_, index) => {
    const time = parseTime(thisHour() - (index + 1) * hour, statTypes.hour.format)
    return rows.find((row) => row.time === time) ?? usageRow({}, time)
  })
}

/** The cards and the trend of an answer, whose rows come newest first. */
export function usageReport(items: readonly Partial<BasicStat>[], preset: Preset, type: StatType) {
  const labelOf = (moment?: number | Date) => parseTime(moment, statTypes[type].format)
  const rows = items.map((item) => usageRow(item, labelOf(item.analysis_at)))
  const { label, current, earlier } = comparedPeriods(type)
  // Only the newest row can be the current one. If it belongs to the running period or to an older
  // one, the current figures count as zero in the comparison.
  const currentRow = rows[0]?.time === labelOf(current) ? rows[0] : undefined
  const earlierRow = rows.find(({ time }) => time === labelOf(earlier))
  // An hour without a row must show 0 rather than the figures of an older hour. The other types
  // show their newest row, whichever period it is from.
  const shownRow = type === 'hour' ? currentRow : rows[0]

  const cards = metrics.map((metric) => {
    // A period without a row counts as 0, so 0 against 7 gives -7.
    const comparison: Comparison = { label, difference: subtract(currentRow?.[metric.key], earlierRow?.[metric.key]) }
    return {
      ...metric,
      title: metric.key === 'uv' ? uvTitle(preset, type) : metric.title,
      value: add(shownRow?.[metric.key]),
      comparisons: preset === 'picked' ? [] : [comparison],
    }
  })
  // Built from the cards, so that the UV line has the same title as its card.
  const lines = cards.map(({ key, title }) => ({ name: title, value: (row: UsageRow) => add(row[key]) }))
  // Only hours get their gaps filled, and an answer without rows keeps an empty axis instead of a
  // line of zeros.
  return { cards, trend: trendOf(type === 'hour' && rows.length ? everyHour(rows) : rows, lines) }
}
