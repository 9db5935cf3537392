/*
 * Checks the two stages of picking goods: ticking rows on a page that changes, then merging the
 * picked rows into those already chosen. A goods and its specifications have to stay consistent
 * throughout, so neither is left behind without the other.
 */
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import type { GoodsItem } from '@/api/records/goods'
import { toGoodsRow, useGoodsTicks, withoutRow, withPicked, type GoodsRow } from './chosenGoods'

/**
 * Without specification ids it makes a plain goods of is_type 1, otherwise one of is_type 2.
 */
const goods = (id: number, ...skuIds: number[]) =>
  toGoodsRow({ id, is_type: skuIds.length ? 2 : 1, sku_list: skuIds.map((id) => ({ id })) } as GoodsItem, true)
/**
 * Each row becomes its own id followed by those of its specifications: [2, 5, 6] is goods 2 with 5
 * and 6.
 */
const idsOf = (rows: GoodsRow[]) => rows.map(({ id, children = [] }) => [id, ...children.map((spec) => spec.id)])

test('a specification ticks its goods, which stays ticked until the last one goes', () => {
  let page = [goods(1), goods(2, 1, 2)]
  const [small, large] = page[1]!.children!
  const ticks = useGoodsTicks(() => page)
  // The rows arrive as Vue proxies, which aren't identical to the raw rows of the page.
  for (const row of [large!, page[0]!, small!]) ticks.toggle(reactive(row))
  expect(idsOf(ticks.picked())).toEqual([[2, 2, 1], [1]])
  page = [goods(3)]
  ticks.toggle(page[0]!)
  expect(idsOf(ticks.picked())).toEqual([[2, 2, 1], [1], [3]])
  ticks.toggle(page[0]!)
  // The first page returns as new row objects, while large and small are still the old ones.
  page = [goods(1), goods(2, 1, 2)]
  ticks.toggle(large!)
  expect(idsOf(ticks.picked())).toEqual([[2, 1], [1]])
  ticks.toggle(small!)
  expect(idsOf(ticks.picked())).toEqual([[1]])
})

test.each([
  [true, [[1], [2, 5, 6]]],
  [false, [[1], [2]]],
])('ticking all, with specifications: %s', (withSpecs, picked) => {
  const page = [goods(1), goods(2, 5, 6)]
  const ticks = useGoodsTicks(() => page)
  ticks.setAll(true, { withSpecs })
  expect(idsOf(ticks.picked())).toEqual(picked)
})

test('picked again, a plain goods keeps its row and one with specifications is replaced in place', () => {
  const chosen = [goods(2, 5), goods(1)]
  const merged = withPicked(chosen, [goods(3), goods(1), goods(2, 6)])
  expect(idsOf(merged)).toEqual([[2, 6], [1], [3]])
  // The same object, not an equal copy, so what was set on the chosen row is kept.
  expect(merged[1]).toBe(chosen[1])
})

test('a goods leaves with its last specification', () => {
  const chosen = [goods(2, 5, 6), goods(1)]
  const [first, second] = chosen[0]!.children!
  const shorter = withoutRow(chosen, first!)
  expect(idsOf(shorter)).toEqual([[2, 6], [1]])
  expect(idsOf(withoutRow(shorter, second!))).toEqual([[1]])
})
