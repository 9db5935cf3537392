/*
 * Offers the choices for showing a time and renders Unix seconds in one of them: calendar patterns
 * go to `parseTime`, while the two elapsed formats are counted in whole days against the clock at
 * the moment of the call.
 */
import { parseTime } from '@/core/time'

/** The ways to show a time, on posters and labels alike. */
export const timeFormats = [
  { value: 'hh:MM', label: '时间 hh:MM' },
  { value: 'yyyy-mm-dd', label: '日期 yyyy-mm-dd' },
  { value: 'mm-dd', label: '日期 mm-dd' },
  { value: 'yyyy-mm-dd hh:MM', label: '日期+时间 yyyy-mm-dd hh:MM' },
  { value: 'duration', label: '过去多久' },
  { value: 'days', label: '过去天数' },
]

export const isTimeFormat = (format?: string) => timeFormats.some(({ value }) => value === format)

const secondsPerDay = 86400

/** Unix seconds in one of `timeFormats`. */
export function formatSeconds(seconds: number, format: string): string {
  if (format !== 'duration' && format !== 'days') return parseTime(new Date(seconds * 1000), format, true)
  const days = Math.floor((Date.now() / 1000 - seconds) / secondsPerDay)
  if (format === 'days') return String(days)
  // Years count as 365 days and months as 30, both rounded down: 366 days read 1年, but exactly 365
  // still read 12月.
  if (days > 365) return `${Math.floor(days / 365)}年`
  return days > 30 ? `${Math.floor(days / 30)}月` : `${days}天`
}
