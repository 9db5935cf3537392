/** Start and end in milliseconds, as the pickers hold them. */
export type DateRange = [start: number, end: number]

const second = 1000

export const startOfDay = (daysAgo = 0, from = new Date()) =>
  new Date(from.getFullYear(), from.getMonth(), from.getDate() - daysAgo).getTime()
export const endOfDay = (daysAgo = 0, from = new Date()) => startOfDay(daysAgo - 1, from) - 1

/** The same day of an earlier month, or the last day of a month that is too short for it. */
function monthsAgo(months: number) {
  const today = new Date()
  const day = new Date(today.getFullYear(), today.getMonth() - months + 1, 0)
  return day.setDate(Math.min(today.getDate(), day.getDate()))
}

interface Shortcut {
  text: string
  value: () => DateRange
}
const untilToday = (text: string, start: () => number): Shortcut => ({ text, value: () => [start(), endOfDay()] })

/** What the pickers of the list screens offer. */
export const dateRangeShortcuts: Shortcut[] = [
  untilToday('今天', startOfDay),
  { text: '昨天', value: () => [startOfDay(1), endOfDay(1)] },
  untilToday('最近三天', () => startOfDay(2)),
  untilToday('最近一周', () => startOfDay(6)),
  untilToday('最近一个月', () => monthsAgo(1)),
  untilToday('最近三个月', () => monthsAgo(3)),
]

/** The same days for a picker of one moment: the midnight at which each range starts. */
export const startDayShortcuts = dateRangeShortcuts.map(({ text, value }) => ({
  text,
  value: () => new Date(value()[0]),
}))

/** Some ledgers count back from this moment instead. */
const untilNow = (text: string, days: number): Shortcut => ({
  text,
  value: () => [startOfDay(days), Math.floor(Date.now() / second) * second],
})
export const ledgerShortcuts: Shortcut[] = [
  untilNow('今天', 0),
  { text: '昨天', value: () => [startOfDay(1), startOfDay() - second] },
  untilNow('最近三天', 3),
  untilNow('最近一周', 7),
  untilNow('最近一个月', 30),
  untilNow('最近三个月', 90),
]

/** In Unix seconds, fractions dropped, under the keys that the list wants. Without a range nothing is asked for. */
export function secondsOf(range: DateRange | null | undefined): { start_at?: number; end_at?: number } {
  return range ? { start_at: Math.floor(range[0] / second), end_at: Math.floor(range[1] / second) } : {}
}

/** From the start of the first day to the end of the last, whatever times of day the picker or its shortcut gave. */
export function daysInSeconds(range: DateRange | null | undefined): { start_at?: number; end_at?: number } {
  return secondsOf(range && [startOfDay(0, new Date(Number(range[0]))), endOfDay(0, new Date(Number(range[1])))])
}

/** In milliseconds, as the ledgers and order filters want it. */
export const millisecondsOf = (range: DateRange | null | undefined): { start?: number; end?: number } =>
  range ? { start: Number(range[0]), end: Number(range[1]) } : {}
