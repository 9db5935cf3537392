import type { PeriodQuery } from '@/components/statistics/period'
import { parseTime } from '@/core/time'

const lastSecond = 86399

/** The local day that a text such as "2026-01-31" names; nothing for any other text. */
export function dayPeriod(time: unknown): PeriodQuery | undefined {
  const [, year, month, day] = /^(\d{4})\D(\d{1,2})\D(\d{1,2})/.exec(String(time)) ?? []
  if (!year) return undefined
  const start_at = new Date(Number(year), Number(month) - 1, Number(day)).getTime() / 1000
  return { start_at, end_at: start_at + lastSecond }
}

/** "2026.01.24-2026.01.31", or one date for one day. */
export function periodText({ start_at, end_at }: Partial<PeriodQuery>) {
  const dates = [start_at, end_at].map((time) => parseTime(time, '{y}.{m}.{d}'))
  return [...new Set(dates)].join('-')
}
