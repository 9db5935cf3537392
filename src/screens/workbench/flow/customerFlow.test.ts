/*
 * Checks the hourly series and the funnel over a window from yesterday's midnight to ten o'clock
 * today.
 */
import { expect, it } from 'vitest'
import { funnelOf, hour, hourlyFlow } from './customerFlow'

const today = new Date(2026, 4, 2).getTime() / 1000

it('draws yesterday too, but totals only today, and gives the funnel', () => {
  // The row at -1 is drawn but not totalled, and the one at 10 lies past the end, so two rows
  // count: 2 × 50 = 100.
  const rows = [-1, 0, 9, 10].map((at) => ({ analysis_at: today + at * hour, show: 50, visit: 20, order: 5 }))
  const { xData, series } = hourlyFlow(rows, today - 24 * hour, today + 10 * hour, today)
  expect([xData.length, xData[0], xData.at(-1)]).toEqual([34, '05-01 00', '05-02 09'])
  expect(funnelOf(series, 6).map(({ value }) => value)).toEqual([100, 40, 10, 6])
  expect(funnelOf(series, 10)).toHaveLength(3)
  expect(funnelOf(hourlyFlow([], today, today + hour, today).series, 6)).toEqual([])
})
