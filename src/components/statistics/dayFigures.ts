import type { MerchantStatisticRow, PlatformStatisticRow } from '@/api/OrderApi'
import { add, divide, round, subtract } from '@/core/money'
import type { Money } from '@/core/request'
import { store } from '@/store'
import { dayName } from './period'

export type StatisticRow = Partial<PlatformStatisticRow & MerchantStatisticRow>
/** A day of the platform or of a shop, with the figures that are derived on the screen. */
export type Day = StatisticRow & { time: string; income?: number; single_average?: number }
export type Figure = Exclude<
  { [Key in keyof Day]-?: NonNullable<Day[Key]> extends Money ? Key : never }[keyof Day],
  'time'
>

export interface Comparison {
  label: string
  difference: number
}

export const figureOf = (day: StatisticRow | undefined, figure: Figure) => add((day as Day | undefined)?.[figure])

/** What the platform or the agent earns, whichever is signed in. */
export const ownRake = (): Figure => (store.state.app.source === 'AGENT' ? 'agent_price' : 'platform_price')

function averagePaid(figure: (key: Figure) => number) {
  return round(divide(figure('pay_price') || figure('transaction_money'), figure('order_num') || 1))
}

/** Adds the derived figures; `income` names the field that counts as income. */
export function deriveDay(row: StatisticRow, income: Figure): Day {
  return {
    ...row,
    time: row.time ?? '',
    income: figureOf(row, income),
    delivery_fee: subtract(row.delivery_fee_income, row.delivery_fee_expand),
    delivery_number: add(row.delivery_sys, row.delivery_team, row.delivery_merchant),
    single_average: averagePaid((key) => figureOf(row, key)),
  }
}

/** Days come newest first, and one without orders may be absent. Makes the first row today's. */
export function withToday(rows: readonly StatisticRow[]): StatisticRow[] {
  const today = dayName(0)
  return rows[0]?.time === today ? [...rows] : [{ time: today }, ...rows]
}

/** A figure over several days. The average comes from the sums, not from the days' averages. */
export function periodFigure(days: readonly Day[], figure: Figure): number {
  const sum = (key: Figure) => add(...days.map((day) => figureOf(day, key)))
  return figure === 'single_average' ? averagePaid(sum) : sum(figure)
}

/** Today's figure minus that of an earlier day, which counts as 0 when it is absent. */
export function contrast(days: readonly Day[], figure: Figure, daysAgo: number): number {
  const earlier = dayName(-daysAgo)
  const day = days.find(({ time }) => time === earlier)
  return subtract(figureOf(days[0], figure), figureOf(day, figure))
}

export const dayComparisons = (days: readonly Day[], figure: Figure): Comparison[] => [
  { label: '比昨日', difference: contrast(days, figure, 1) },
  { label: '比上周同期', difference: contrast(days, figure, 7) },
]

/** The properties of a line chart over days that come newest first. */
export function trendOf<Row extends { time: string }>(
  days: readonly Row[],
  lines: readonly { name: string; value: (day: Row) => number }[],
) {
  const oldestFirst = [...days].reverse()
  return {
    xData: oldestFirst.map(({ time }) => time),
    seriesData: lines.map(({ name, value }) => ({ name, data: oldestFirst.map(value) })),
  }
}
