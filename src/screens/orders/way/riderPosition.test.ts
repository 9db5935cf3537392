// @vitest-environment happy-dom
import { createApp, defineComponent, type App } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useRiderPosition } from './riderPosition'

/**
 * The rider ids in the order in which they were asked for.
 */
const asked: number[] = []
// Vitest hoists this above the imports, so the factory may touch asked only inside the function,
// which runs later.
vi.mock('@/api/OrderApi', () => ({
  fetchDelivererLoc: async ({ id }: { id: number }) => {
    asked.push(id)
    return {}
  },
}))

beforeEach(() => {
  vi.useFakeTimers()
  // Emptied in place, because the mock keeps pushing to this same array.
  asked.length = 0
})
afterEach(() => {
  vi.useRealTimers()
})

/**
 * The composable relies on mount and unmount hooks, so it needs a real component around it.
 */
function follow(id: number): App {
  const app = createApp(
    defineComponent({
      setup() {
        useRiderPosition({ id }, 'A1')
        return () => null
      },
    }),
  )
  app.mount(document.createElement('div'))
  return app
}

it('the rider of the map on top is followed, and the one below again when it closes', () => {
  const below = follow(1)
  const top = follow(2)
  asked.length = 0
  top.unmount()
  vi.advanceTimersByTime(10_000)
  // Closing the top map asks for rider 1 at once, and the tick after ten seconds asks again.
  expect(asked).toEqual([1, 1])
  below.unmount()
  vi.advanceTimersByTime(10_000)
  expect(asked).toHaveLength(2)
})

it('one rider is followed at a time, and a map that closes stops only its own', () => {
  const first = follow(1)
  vi.advanceTimersByTime(10_000)
  expect(asked).toEqual([1, 1])
  const second = follow(2)
  vi.advanceTimersByTime(10_000)
  expect(asked).toEqual([1, 1, 2, 2])
  first.unmount()
  vi.advanceTimersByTime(10_000)
  // The first map was no longer on top, so its closing restarts nobody and leaves the second one's
  // timer running.
  expect(asked).toEqual([1, 1, 2, 2, 2])
  second.unmount()
  vi.advanceTimersByTime(30_000)
  expect(asked).toHaveLength(5)
})
