/*
 * Checks how long `untilPointerRests` holds back, on a faked clock that timers and
 * `performance.now()` share.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { usePointerRest } from './usePointerRest'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// Ten moves come at 0 to 900 ms, so rest falls at 900 + 500 = 1400; a hundred would last until
// 9900 and meet the 3000 limit.
it.each([
  { moves: 0, restsAfter: 0 },
  { moves: 10, restsAfter: 1400 },
  { moves: 100, restsAfter: 3000 },
])('waits $restsAfter ms for a pointer that moves $moves times', async ({ moves, restsAfter }) => {
  const { untilPointerRests, pointerListeners } = usePointerRest()
  const start = performance.now()
  if (moves) pointerListeners.pointermove()
  for (let move = 1; move < moves; move++) setTimeout(pointerListeners.pointermove, move * 100)
  const waited = untilPointerRests().then(() => performance.now() - start)
  await vi.runAllTimersAsync()
  expect(await waited).toBe(restsAfter)
})
