import { funDate } from '@/components/statistics/period'

export const DayType = { today: 1, yesterday: 2, picked: 3 } as const

const secondsPerDay = 86400

/** One day in Unix seconds. `picked` is a local midnight in milliseconds; without it the day is today. */
export function dayRange(type: number, picked?: number | null) {
  const start_at =
    type === DayType.picked && picked ? Math.floor(picked / 1000) : funDate(type === DayType.yesterday ? -1 : 0)
  return { start_at, end_at: start_at + secondsPerDay - 1 }
}
