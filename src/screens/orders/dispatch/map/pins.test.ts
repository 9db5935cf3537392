/*
 * Checks how many pins are chosen for few and for many orders, at a far and a near zoom.
 */
import { expect, it } from 'vitest'
import type { DeliveryOrder } from '@/api/DeliveryApi'
import { choosePins } from './pins'

const order = (id: number, lng: number) =>
  ({
    id,
    start: { title: '', address: '', loc: { lng: 106, lat: 26 } },
    end: { title: '', address: '', loc: { lng, lat: 26 } },
  }) as unknown as DeliveryOrder
/**
 * Ids start at 1, so the default 0 chooses none.
 */
const ends = (orders: DeliveryOrder[], zoom: number, chosen = 0) =>
  [...choosePins(orders, zoom, ({ id }) => id === chosen).values()].filter(({ end }) => end).map((pin) => pin.order.id)

it('draws every pin of a few orders, and of hundreds those that would be seen', () => {
  // All hundred share one start, hence a single start pin at the end; their destinations lie
  // 0.0001 degrees apart, crowded at zoom 12 but distinct at 20.
  const close = Array.from({ length: 100 }, (_, index) => order(index + 1, 106 + index * 0.0001))
  expect(ends(close.slice(0, 60), 12)).toHaveLength(60)
  expect(ends(close, 12, 50).length).toBeLessThan(5)
  expect(ends(close, 12, 50)).toContain(50)
  expect(ends(close, 20)).toHaveLength(100)
  expect([...choosePins(close, 20, () => false).values()].filter(({ start }) => start)).toHaveLength(1)
})
