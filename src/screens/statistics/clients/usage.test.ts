/*
 * Checks the cards, comparisons and hour axis of `usageReport`, and where `usageStart` begins,
 * against a fixed clock.
 */
import { afterAll, expect, it, vi } from 'vitest'
import type { Preset } from '@/components/statistics/period'
import { usageReport, usageStart, type StatType } from './usage'

// Months count from 0, so this is 20 May, half past midnight: the last complete hour is 23:00 on
// the 19th, and the last complete day is the 19th.
vi.useFakeTimers({ now: new Date(2024, 4, 20, 0, 30) })
afterAll(() => vi.useRealTimers())

/**
 * Seconds, as in `analysis_at`, with months counted from 1.
 */
const at = (month: number, day: number, hour = 0) => new Date(2024, month - 1, day, hour).getTime() / 1000
/**
 * The rows get 10, 7 and 3 visitors in the order given, newest first.
 */
const rows = (...moments: number[]) => moments.map((analysis_at, index) => ({ analysis_at, uv: [10, 7, 3][index] }))

// In the second case the last complete hour has no row, so the card shows 0 and compares 0 with 7.
// In the fourth the newest row is today's: it is shown as 10, but yesterday counts as 0 against
// the 3 of the 18th.
it.each<[Preset, StatType, number[], string, number, string | undefined, number | undefined]>([
  ['today', 'hour', [at(5, 19, 23), at(5, 19, 22), at(5, 18, 23)], 'UV', 10, '比昨日同时间', 7],
  ['today', 'hour', [at(5, 19, 22), at(5, 18, 23)], 'UV', 0, '比昨日同时间', -7],
  ['today', 'day', [at(5, 19), at(5, 18)], '日活/UV', 10, '比前日', 3],
  ['today', 'day', [at(5, 20), at(5, 19), at(5, 18)], '日活/UV', 10, '比前日', -3],
  ['week', 'week', [at(5, 19), at(5, 12)], '周活/UV', 10, '比上周', 3],
  ['month', 'month', [at(4, 1), at(3, 1)], '月活/UV', 10, '比上月', 3],
  ['picked', 'day', [at(5, 3)], 'UV', 10, undefined, undefined],
  ['today', 'day', [], '日活/UV', 0, '比前日', 0],
])('%s by %s, case %#', (preset, type, moments, title, value, label, difference) => {
  const comparisons = label ? [{ label, difference }] : []
  expect(usageReport(rows(...moments), preset, type).cards[1]).toMatchObject({ title, value, comparisons })
})

// Stepping back a month from the 31st, or 30 days from 1 March, would miss the month before.
it.each([
  [5, 31],
  [3, 1],
])('the last month is the one before %i-%i, however long it was', (month, day) => {
  const now = Date.now()
  vi.setSystemTime(at(month, day, 9) * 1000)
  const { cards } = usageReport(rows(at(month - 1, 1), at(month - 2, 1)), 'month', 'month')
  vi.setSystemTime(now)
  expect(cards[1]!.comparisons).toMatchObject([{ difference: 3 }])
})

// At 00:30 exactly the 24 hours of yesterday are complete. The third one has the only row; the
// others are filled with zeros.
it('the hour axis has every complete hour since yesterday, unless there are no rows', () => {
  const { xData, seriesData } = usageReport(rows(at(5, 19, 2)), 'today', 'hour').trend
  expect([xData.length, xData[0], xData.at(-1)]).toEqual([24, '05-19 00', '05-19 23'])
  expect(seriesData[1]?.data.slice(0, 4)).toEqual([0, 0, 10, 0])
  expect(usageReport([], 'today', 'hour').trend.xData).toEqual([])
})

// 1 of 6 launches is 16.67 percent, 15 / 6 seconds is 2.5, and missing visitors count as one.
it('rounds the rate to one decimal and the stays to seconds', () => {
  const { cards } = usageReport([{ bounce_times: 1, launch_times: 6, stay_duration: 15 }], 'picked', 'day')
  expect(cards.slice(4, 7).map(({ value }) => value)).toEqual([16.7, 3, 15])
})

it.each<[StatType, number]>([
  ['hour', at(5, 19)],
  ['day', at(5, 3) - 604_800],
  ['week', at(5, 3) - 3_024_000],
  ['month', at(5, 3) - 7_257_600],
])('the start by %s', (type, start) => expect(usageStart(type, at(5, 3))).toBe(start))
