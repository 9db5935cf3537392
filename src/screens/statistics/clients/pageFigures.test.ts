/*
 * Checks the limits, order, rounding and labels of the page and visit tables.
 */
import { expect, it } from 'vitest'
import type { PageStat } from '@/api/ModApi'
import { pageTables, visitTables } from './pageFigures'

it('lists thirty pages of each kind', () => {
  // The first page has 40 visits and no launches: 100 / 40 is 2.5 and rounds to 3, while no
  // launches count as one and leave 100.
  const pages = Array.from({ length: 40 }, (_, at) => ({ times: 40 - at, launch_times: at, stay_duration: 100 }))
  const { visited, entries } = pageTables(pages as PageStat[])
  expect([visited.length, entries.length, entries[0]?.launch_times]).toEqual([30, 30, 39])
  expect(visited[0]).toMatchObject({ stay_duration_times: 3, stay_duration_uv: 100 })
})

it('labels buckets and scenes', () => {
  const { pages, seconds, scenes } = visitTables({
    page_stick: { 10: 1, 3: 1, 5: 1 },
    stay_stick: { 0: 1, 40: 1, 100: 1 },
    scene: { 1011: 2, 1004: 9, 1000: 2, 10000: 50 },
  })
  expect([pages, seconds, scenes].map((rows) => rows.map(({ label }) => label).join())).toEqual([
    '3页,5-9页,10+页',
    '0-4秒,40秒,100+秒',
    '-,其他,扫描二维码',
  ])
})
