import type { Socket } from 'socket.io-client'
import { expect, it, vi } from 'vitest'
import { reconnectWhenDropped } from './reconnect'

vi.useFakeTimers()

function setUp() {
  const events = new EventTarget()
  const socket = { active: false, connect: vi.fn(), on: events.addEventListener.bind(events) }
  const report = { lost: vi.fn(), restored: vi.fn() }
  const stop = reconnectWhenDropped(socket as unknown as Socket, report)
  const fire = (event: string) => events.dispatchEvent(new Event(event))
  function secondsUntilRetry(event: string) {
    const start = Date.now()
    fire(event)
    vi.runAllTimers()
    return (Date.now() - start) / 1000
  }
  return { socket, report, stop, fire, secondsUntilRetry }
}

it('retries with a growing delay, which only a lasting connection resets', () => {
  const { socket, report, fire, secondsUntilRetry } = setUp()
  expect(Array.from({ length: 7 }, () => secondsUntilRetry('connect_error'))).toEqual([1, 2, 4, 8, 16, 30, 30])
  expect(socket.connect).toHaveBeenCalledTimes(7)
  expect(report.lost).toHaveBeenCalledOnce()
  fire('connect')
  expect(report.restored).toHaveBeenCalledOnce()
  expect(secondsUntilRetry('disconnect')).toBe(30)
  fire('connect')
  vi.advanceTimersByTime(60_000)
  expect(secondsUntilRetry('disconnect')).toBe(1)
})

it('leaves network failures to the client, and ends when it is stopped', () => {
  const { socket, stop, fire, secondsUntilRetry } = setUp()
  socket.active = true
  secondsUntilRetry('connect_error')
  socket.active = false
  fire('connect_error')
  stop()
  secondsUntilRetry('disconnect')
  expect(socket.connect).not.toHaveBeenCalled()
})
