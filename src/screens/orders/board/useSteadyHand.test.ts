/*
 * Walks one `useSteadyHand` through moving, resting and leaving on a faked clock, each step
 * building on the state before it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useSteadyHand } from './useSteadyHand'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('waits while somebody aims at a card, but not for ever', async () => {
  const { handRests, handMoves, handLeaves } = useSteadyHand()
  const settled = vi.fn()
  await handRests()

  handMoves()
  void handRests().then(settled)
  await vi.advanceTimersByTimeAsync(300)
  // This second move at 300 ms starts the rest anew: at 600 only 300 ms have passed, at 900 the
  // needed 500 are over.
  handMoves()
  await vi.advanceTimersByTimeAsync(300)
  expect(settled).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(300)
  expect(settled).toHaveBeenCalledOnce()

  handMoves()
  handLeaves()
  await handRests()

  void handRests().then(settled)
  for (let moves = 0; moves < 40; moves++) {
    handMoves()
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(settled).toHaveBeenCalledTimes(2)
})
