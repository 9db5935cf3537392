import { expect, it } from 'vitest'
import { addressFilters, filtersOf } from './queryFilters'

it("takes a link's filters, but no empty ones and none of the console's own keys", () => {
  const query = { status: '1', empty: '', flag: null, safeToken: 'secret', noGoBack: 'true', area: '1', mid: '2' }
  expect(addressFilters(query)).toEqual({ status: ['1'] })
})

it.each([
  [['1'], { field: undefined }, 1],
  [['0'], { field: 3 }, 0],
  [['1', '2'], { field: undefined }, [1, 2]],
  [['1'], { field: [] }, [1]],
  [['138'], { field: '' }, '138'],
  [['138'], {}, '138'],
  [['2026-01-05'], { field: undefined }, '2026-01-05'],
  [['2026010512345678901234'], { field: undefined }, '2026010512345678901234'],
  [['x'], { field: 1 }, undefined],
])('%j for the initial filters %j is %j', (texts, initial, value) => {
  expect(filtersOf({ field: texts }, initial).field).toEqual(value)
})
