import { deriveDay, withToday, type Day, type Figure, type StatisticRow } from '@/components/statistics/dayFigures'
import { funDate, type PeriodQuery } from '@/components/statistics/period'
import { subsidyOf, type SubsidyKind } from '@/components/statistics/subsidies'

export interface BusinessCard {
  figure: Figure
  title: string
  money?: boolean
  tip?: string
}

/** Makes the days of an answer. Today gets a row before its first order, but not in a period that ended earlier. */
export const businessDays =
  (income: Figure, subsidies: readonly SubsidyKind[]) =>
  (rows: StatisticRow[], { end_at }: PeriodQuery): Day[] =>
    (end_at < funDate(0) ? rows : withToday(rows)).map((row) => ({
      ...deriveDay(row, income),
      subsidy: subsidyOf(row, subsidies),
    }))
