/*
 * Drives reconnectWhenDropped with a fake socket on a fake clock. Each test gets its own socket,
 * report and stop function from setUp, fires socket events by hand, and moves time forward to see
 * when a retry or a report comes.
 */
import type { Socket } from 'socket.io-client'
import { expect, it, vi } from 'vitest'
import { reconnectWhenDropped } from './reconnect'

// This replaces Date as well as the timers, so the measured delays are exact.
vi.useFakeTimers()

function setUp() {
  const events = new EventTarget()
  let triedAt = 0
  const connect = vi.fn(() => {
    triedAt = Date.now()
  })
  // Without the binding, `this` would be the socket, which is no EventTarget.
  const socket = { active: false, connect, on: events.addEventListener.bind(events) }
  const report = { lost: vi.fn(), restored: vi.fn() }
  const stop = reconnectWhenDropped(socket as unknown as Socket, report)
  const fire = (event: string) => events.dispatchEvent(new Event(event))
  // Running all timers also fires the pending report; that doesn't disturb the result, because
  // only connect sets triedAt.
  function secondsUntilRetry(event: string) {
    const start = Date.now()
    fire(event)
    vi.runAllTimers()
    return (triedAt - start) / 1000
  }
  return { socket, report, stop, fire, secondsUntilRetry }
}

it('retries with a growing delay, which only a lasting connection resets', () => {
  const { socket, fire, secondsUntilRetry } = setUp()
  // The sixth delay would be 1000 * 2 ** 5 = 32 seconds, and is cut to 30.
  expect(Array.from({ length: 7 }, () => secondsUntilRetry('connect_error'))).toEqual([1, 2, 4, 8, 16, 30, 30])
  expect(socket.connect).toHaveBeenCalledTimes(7)
  fire('connect')
  // The connection lasted 0 seconds, less than the 30 that reset the count of attempts.
  expect(secondsUntilRetry('disconnect')).toBe(30)
  fire('connect')
  vi.advanceTimersByTime(60_000)
  expect(secondsUntilRetry('disconnect')).toBe(1)
})

it('tells of a drop that lasts, however it came, and of its end', () => {
  const { socket, report, fire } = setUp()
  for (const active of [true, false]) {
    socket.active = active
    fire('disconnect')
    vi.advanceTimersByTime(4000)
    fire('connect')
    vi.advanceTimersByTime(10_000)
    expect(report.lost).not.toHaveBeenCalled()

    fire('disconnect')
    // Two waits of 4 seconds pass the limit of 5 only because the second event doesn't restart the
    // report timer.
    vi.advanceTimersByTime(4000)
    fire('connect_error')
    vi.advanceTimersByTime(4000)
    expect(report.lost).toHaveBeenCalledOnce()
    expect(report.restored).not.toHaveBeenCalled()
    fire('connect')
    expect(report.restored).toHaveBeenCalledOnce()
    report.lost.mockClear()
    report.restored.mockClear()
  }
})

it('leaves network failures to the client, and ends when it is stopped', () => {
  const { socket, report, stop, fire, secondsUntilRetry } = setUp()
  socket.active = true
  fire('connect_error')
  socket.active = false
  fire('connect_error')
  // By now a report and a retry are both pending, and stopping must cancel the two.
  stop()
  secondsUntilRetry('disconnect')
  expect(socket.connect).not.toHaveBeenCalled()
  expect(report.lost).not.toHaveBeenCalled()
})
