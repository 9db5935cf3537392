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

  stepDone()
  announceOrderNews(1)
  await store.dispatch('merchant/setOrderChannel', [2])
  await vi.runAllTimersAsync()
  expect(reads()).toEqual([0, 1])

  announceOrderNews(2)
  announceOrderNews(3)
  await vi.runAllTimersAsync()
  expect(reads()).toEqual([1, 1])

  announceOrderNews(4)
  scope.stop()
  await vi.runAllTimersAsync()
  expect(reads()).toEqual([1, 1])
})
