/*
 * Tests the rounding of the visit rate, and which hours the chart and the totals take in.
 */
import { expect, test } from 'vitest'
import type { MerchantStat } from '@/api/ModApi'
import { day, hour, hourlyFlow, riseFigures } from './hourlyFlow'

const stat = (analysis_at: number, show: number, visit = 0) => ({ analysis_at, show, visit, order: 0 }) as MerchantStat
const midnight = new Date(2026, 2, 10).getTime() / 1000

// Rates are cut, not rounded: 3 of 7 is 42.86 and gives 42. The case of 29 guards against dividing
// first, as 29 / 100 * 100 falls just below 29.
test.each([
  [50, 20, 40],
  [7, 3, 42],
  [100, 29, 29],
  [0, 0, 0],
])('%i exposures and %i entries are %i %%', (show, visit, rate) => {
  expect(riseFigures([stat(0, show, visit)], []).today_visit_rate).toBe(rate)
})

test('just after midnight the chart shows yesterday, and the cards nothing', () => {
  // `countedFrom` equals the end, so yesterday's hours are drawn but none is counted; the row at
  // midnight lies outside the range.
  const flow = hourlyFlow([stat(midnight - hour, 9), stat(midnight, 4)], midnight - day, midnight, midnight)
  expect(flow.xData).toHaveLength(24)
  expect(flow.xData.at(-1)).toBe('03-09 23')
  expect(flow.series[0]).toMatchObject({ total: 0, data: [...Array(23).fill(0), 9] })
  expect(flow.transfer).toEqual([])
})

test('a range above a year counts each hour once', () => {
  // Labels without a year repeat in such a range, so hours must be matched by timestamp.
  const flow = hourlyFlow([stat(midnight, 5, 2)], midnight - 400 * day, midnight + day)
  expect(flow.transfer.map(({ value }) => value)).toEqual([5, 2, 0])
})
