/*
 * Moves a fake clock on by a day to see which periods follow it.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { endOfDay, startOfDay } from '@/core/dateRange'
import { usePeriod } from './period'

afterEach(() => vi.useRealTimers())

it('the usual period moves on at midnight, a chosen one stays', () => {
  vi.useFakeTimers()
  const usual = usePeriod(() => [startOfDay(7), endOfDay()])
  const [chosen, cleared] = [usePeriod(), usePeriod(() => [startOfDay(7), endOfDay()])]
  // Equal dates in a new array still count as chosen, because `usePeriod` compares the array
  // itself with the usual one, not its dates.
  chosen.range = [startOfDay(7), endOfDay()]
  cleared.range = null
  const before = [usual, chosen].map(({ query }) => query().end_at)
  expect(before[0]).toBe(before[1])

  vi.setSystemTime(Date.now() + 86_400_000)
  expect(usual.range).toEqual([startOfDay(7), endOfDay()])
  expect(chosen.query().end_at).toBe(before[1])
  expect(cleared.query()).toEqual({})
})
