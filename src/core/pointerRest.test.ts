// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ignoreEarlyClicks } from './clickGuard'
import { untilPointerRests } from './pointerRest'

vi.mock('./clickGuard', () => ({ ignoreEarlyClicks: vi.fn() }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(ignoreEarlyClicks).mockClear()
})
afterEach(() => void vi.useRealTimers())

const move = () => window.dispatchEvent(new PointerEvent('pointermove', { pointerType: 'mouse' }))

it.each([
  { moves: 0, restsAfter: 0 },
  { moves: 10, restsAfter: 1400 },
  { moves: 100, restsAfter: 3000 },
])('waits $restsAfter ms for a pointer that moves $moves times', async ({ moves, restsAfter }) => {
  await vi.advanceTimersByTimeAsync(10_000)
  const start = performance.now()
  if (moves) move()
  for (let count = 1; count < moves; count++) setTimeout(move, count * 100)
  const waited = untilPointerRests().then(() => performance.now() - start)
  await vi.runAllTimersAsync()
  expect(await waited).toBe(restsAfter)
})

it('waits no longer than the answer is wanted, and then lets the next click act', async () => {
  await vi.advanceTimersByTimeAsync(10_000)
  const start = performance.now()
  for (let count = 0; count < 100; count++) setTimeout(move, count * 100)
  const waited = untilPointerRests(() => performance.now() - start < 1000).then(() => performance.now() - start)
  await vi.runAllTimersAsync()
  expect(await waited).toBe(1000)
  expect(ignoreEarlyClicks).not.toHaveBeenCalled()
})
