// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { thisComputer } from './computer'
import { claimDuty } from './duty'

it('without locks, a window has its duty also while the storage is full', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  const duty = claimDuty('orders-of-shop-1', { ...thisComputer(), locks: undefined }, () => {})
  // The first look writes the lease to the window's own memory; the second, settlingTime (500 ms)
  // later, finds it unchanged and takes the duty.
  await vi.advanceTimersByTimeAsync(1000)
  expect(duty.held).toBe(true)
  full.mockRestore()
  // The holder rewrites its lease every answerTime (5 s), so with room again it reaches
  // localStorage.
  await vi.advanceTimersByTimeAsync(10_000)
  expect([duty.held, Object.keys(localStorage)]).toEqual([true, ['orders-of-shop-1-duty']])
  duty.leave()
  expect(localStorage).toHaveLength(0)
})
