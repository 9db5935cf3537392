/*
 * Checks how the gifts of a tier are collected, carried through editing and tested for being
 * empty.
 */
import { expect, test } from 'vitest'
import { giftProblem, newLadder, toLadder, toTier, withMoreGoods } from './presentLadders'

const goods = (id: number, num?: number) => ({ id, title: '', thumb: '', num })

test('added goods count once and reset the quantities; more than three are refused', () => {
  // The first entry of a goods stays, and its 5 falls to 1 because no start_num is given.
  expect(withMoreGoods([goods(1, 5)], [goods(2), goods(1)])).toEqual([goods(1, 1), goods(2, 1)])
  expect(withMoreGoods([goods(1), goods(2)], [goods(3), goods(4)])).toBeUndefined()
})

// The ladder's goods are empty here, so the ids and quantities survive only through the stored
// lists.
test("a stored tier keeps goods that the answer didn't describe", () => {
  const tier = { fulfill: 50, full_type: 2, goods_ids: [4, 5], quantity_list: [2, 3] }
  expect(toTier(toLadder(tier))).toMatchObject(tier)
})

// The first tier always has a gift, so a problem names tier 2. A red packet, kind 1, is never
// taken for empty.
test.each([
  [{ desc: '赠饮' }, undefined],
  [{ desc: ' ' }, '请填写第2段的赠品'],
  [{ full_type: 2 }, '请填写第2段的赠品'],
  [{ full_type: 3, balance: 0 }, '请填写第2段的赠品'],
  [{ full_type: 5, score: 10 }, undefined],
  [{ full_type: 1 }, undefined],
])('a tier with %j gives nothing: %s', (gift, problem) =>
  expect(
    giftProblem([
      { ...newLadder(), desc: '小菜' },
      { ...newLadder(), ...gift },
    ]),
  ).toBe(problem),
)
