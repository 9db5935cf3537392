/*
 * Checks that `cityPoints` matches names to the right coordinates and keeps the ranks.
 */
import { expect, it } from 'vitest'
import { cityCoordinates } from './cityCoordinates'
import { cityPoints } from './cityPoints'

it('places every listed city on its own point', () => {
  const usage = Object.fromEntries(cityCoordinates.map(({ name }) => [`${name}市`, { uv: 1 }]))
  expect(cityPoints(usage).all).toEqual(cityCoordinates.map((city) => ({ ...city, name: `${city.name}市`, uv: 1 })))
})

// The unknown city holds rank two, so the first five yield four points and the sixth, 成都, does not
// move up.
it('an unknown city among the busiest leaves four of them', () => {
  const names = ['北京', '火星', '上海', '广州', '深圳', '成都']
  const { all, top } = cityPoints(Object.fromEntries(names.map((name, rank) => [name, { uv: 9 - rank }])))
  expect([all.length, top.map(({ name }) => name).join()]).toEqual([5, '北京,上海,广州,深圳'])
})
