import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { notifyWarning } from '@/core/notice'
import { useStatisticsPeriod, type Preset } from './period'

vi.mock('@/core/notice')
beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers({ now: new Date(2024, 4, 31, 21, 30) })
})
afterAll(() => vi.useRealTimers())

const may = (day: number, hour = 0) => new Date(2024, 4, day, hour).getTime() / 1000

it.each<[Parameters<typeof useStatisticsPeriod>[0], Preset, number, number]>([
  [{}, 'today', may(31), may(32) - 1],
  [{ today: 'withWeek' }, 'today', may(24), may(32) - 1],
  [{}, 'month', may(1), may(32) - 1],
  [{ daysBack: { week: 6, month: 29 } }, 'week', may(25), may(32) - 1],
  [{}, 'picked', may(3), may(6) - 1],
  [{ withTime: true }, 'picked', may(3, 8), may(5, 9)],
])('%j %s', (options, timeType, start_at, end_at) => {
  const period = Object.assign(useStatisticsPeriod(options), { timeType, time: [may(3, 8) * 1000, may(5, 9) * 1000] })
  expect(period.apply()).toBe(true)
  expect(period.query()).toEqual({ start_at, end_at })
})

it('what needs no period applies a picked range, and otherwise leaves the period in force', () => {
  const period = useStatisticsPeriod()
  period.timeType = 'picked'
  expect(period.applyChosen()).toBe(false)
  expect([period.applied, period.query().start_at]).toEqual(['today', may(31)])
  period.time = [may(3) * 1000, may(5) * 1000]
  expect(period.applyChosen()).toBe(true)
  expect([period.applied, period.query().start_at]).toEqual(['picked', may(3)])
  expect(period.applyChosen()).toBe(false)
  expect(notifyWarning).not.toHaveBeenCalled()
})

it('a linked day goes on until another one is chosen, be it today', () => {
  const linkedDay = { start_at: may(3), end_at: may(4) - 1 }
  const period = useStatisticsPeriod({ today: 'none', linkedDay })
  period.timeType = 'picked'
  expect(period.applyChosen()).toBe(false)
  expect(period.query()).toEqual(linkedDay)
  period.time = [may(31) * 1000, may(31) * 1000]
  expect(period.applyChosen()).toBe(true)
  expect(period.query()).toEqual({ start_at: may(31), end_at: may(32) - 1 })
})

it.each([
  ['refuse', false, 1],
  ['warn', true, 1],
  ['ignore', true, 0],
] as const)('an empty picker keeps the last period: %s', (withoutRange, reads, warnings) => {
  const period = useStatisticsPeriod({ today: 'none', withoutRange })
  period.timeType = 'picked'
  expect(period.apply()).toBe(reads)
  expect(notifyWarning).toHaveBeenCalledTimes(warnings)
  expect(period.query().start_at).toBe(may(24))
})
