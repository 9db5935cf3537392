// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { store } from '.'
import { announceOrderNews, onOrdersMoved } from './orderNews'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('a step and all its news lead to one read, which is the one for a step', async () => {
  const [refresh, reload] = [vi.fn(), vi.fn()]
  const scope = effectScope()
  const stepDone = scope.run(() => onOrdersMoved(refresh, reload))!
  const reads = () => [refresh.mock.calls.length, reload.mock.calls.length]

  // The step opens the window of 300 ms with `reload`; the news and the watched channel that
  // follow find it open and add no read of their own.
  void stepDone()
  announceOrderNews(1)
  await store.dispatch('merchant/setOrderChannel', [2])
  await vi.runAllTimersAsync()
  expect(reads()).toEqual([0, 1])

  announceOrderNews(2)
  announceOrderNews(3)
  await vi.runAllTimersAsync()
  expect(reads()).toEqual([1, 1])

  // The news may come before the step's own answer.
  announceOrderNews(4)
  // The news opened a window with `refresh`. The step, 50 ms later, swaps that for `reload`
  // without restarting the timer, so its promise waits another 250 ms.
  await vi.advanceTimersByTimeAsync(50)
  const shown = vi.fn()
  void stepDone().then(shown)
  expect(shown).not.toHaveBeenCalled()
  await vi.runAllTimersAsync()
  expect(shown).toHaveBeenCalled()
  expect(reads()).toEqual([1, 2])

  // Stopping the scope discards the pending read, though its timer still fires.
  announceOrderNews(5)
  scope.stop()
  await vi.runAllTimersAsync()
  expect(reads()).toEqual([1, 2])
})
