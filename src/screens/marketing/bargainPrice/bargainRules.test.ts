/*
 * Pins down the rules of a bargain offer with worked numbers: which values are accepted, how the
 * offer reads, what subsidy it brings and which offers are refused for a price. The helpers for
 * rows of goods are tested along with them, as they apply the same rules to each entry.
 */
import { expect, test, vi } from 'vitest'
import {
  checkStock,
  checkValue,
  noCommissionPreset,
  offerProblem,
  predictedSubsidy,
  ruleSentence,
} from './bargainRules'
import { boundsOf, cutBack, entryProblem, toEntries, type EntryRow } from './goodsEntries'

// The empty factory keeps the real requests from loading; nothing tested here may call one.
vi.mock('@/api/MarketingApi', () => ({}))
vi.mock('@/core/notice')

// A discount ends at 9.99, since 10 would be the full price. The 5000 shows that a reduction has
// no such upper end here; it is compared with a price only in offerProblem.
test.each([
  [1, 9.99, undefined],
  [1, 10, '请输入正确的折扣（0~9.99）'],
  [2, 0, '请输入正确的特价金额'],
  [3, undefined, '请输入正确的立减金额'],
  [3, 5000, undefined],
])('kind %s with the value %s', (types, discount, message) =>
  expect(checkValue({ types, discount, limit_types: 1 })).toEqual(
    message ? expect.objectContaining({ message }) : false,
  ),
)

test('the stock lies from 0 to 100000', () => {
  const refused = [0, 100000, 100001, -1, undefined].map(
    (inventory) => !!checkStock({ types: 1, limit_types: 1, inventory }),
  )
  expect(refused).toEqual([false, false, true, true, true])
})

test.each([
  [{ types: 1, discount: 5, limit_type: 2, limit_num: 2 }, '每满2份，其中1份享5折'],
  [{ types: 2, discount: 9.9, limit_type: 1, limit_num: 3 }, '满3份，3份及以上份数享每份9.9元'],
  [{ types: 3, discount: 2 }, '每份立减2元'],
])('%j reads %s', (offer, sentence) => expect(ruleSentence(offer)).toBe(sentence))

test.each([
  [20, 1, 8.5, 10, 1.7],
  [20, 2, 9.9, 10, 0.99],
  [20, 3, 2, 10, 1.8],
  [10, 1, 2.3, 5, 0.12],
])('price %s, kind %s, value %s at %s percent: a subsidy of %s', (price, types, discount, percent, subsidy) =>
  expect(predictedSubsidy(price, { types, discount }, percent)).toBe(subsidy),
)

// With the fixed basis, 4, the percentage is sent as 0 although the row still holds 20.
test.each([
  [1, { platform_subsidy: 20, platform_subsidy_max: 2 }],
  [4, { platform_subsidy: 0, platform_subsidy_max: 2 }],
])('with the subsidy basis %i, only what counts is sent', (subsidy_type, sent) => {
  const row = { id: 5, discount: 8, platform_subsidy: 20, platform_subsidy_max: 2 } as EntryRow
  expect(toEntries([row], { types: 1, limit_types: 1, subsidy_type })).toMatchObject([sent])
})

// A reduction of 20 on 20 leaves 0 to pay: fine for one of every two portions, refused when the
// rule starts at the first. 21 would leave -1 and is refused even then. The fixed subsidies are
// held against the 4 that the customer saves at 8折: 4 passes, 3 and 1.01 together do not, and 9
// passes under basis 1 because it is not in use there.
test.each([
  [20, { types: 3, discount: 20 }, '立减金额必须小于原价20.00元'],
  [20, { types: 3, discount: 20, limit_type: 2, limit_num: 2 }, undefined],
  [20, { types: 3, discount: 20, limit_type: 1, limit_num: 1 }, '立减金额必须小于原价20.00元'],
  [20, { types: 3, discount: 21, limit_type: 2, limit_num: 2 }, '立减金额不能大于原价20.00元'],
  [undefined, { types: 2, discount: 5, subsidy_type: 4 }, undefined],
  [20, { types: 2, discount: 25 }, '特价金额不能大于原价20.00元'],
  [20, { types: 2, discount: 20 }, undefined],
  [20, { types: 1, discount: 8, subsidy_type: 1, platform_subsidy_max: 9 }, undefined],
  [20, { types: 1, discount: 8, subsidy_type: 4, platform_subsidy_max: 4 }, undefined],
  [
    20,
    { types: 1, discount: 8, subsidy_type: 4, platform_subsidy_max: 3, agent_subsidy_max: '1.01' },
    '平台和代理补贴合计不能超过优惠金额4.00元',
  ],
  [undefined, { types: 3, discount: 5 }, undefined],
])('a goods for %s with the offer %j: %s', (price, offer, problem) => expect(offerProblem(price, offer)).toBe(problem))

// The first shop lies in an agent's area, so the agent's field is filled. In the last case the
// commission is not taken on goods, so there is no preset.
test.each([
  [{ rake_type: 3, rake_percent_types: [1, 2], rake_percent: 8 }, true, { subsidy_type: 1, agent_subsidy: 8 }],
  [{ rake_type: 4, rake_goods_percent: 5 }, false, { subsidy_type: 3, platform_subsidy: -5 }],
  [{ rake_type: 3, rake_percent_types: [2], rake_percent: 8 }, true, undefined],
])('the commission %j is made up for', (account, isInArea, fields) =>
  expect(noCommissionPreset(account, isInArea)).toEqual(fields && { presetsTitle: '0抽成', ...fields }),
)

// What doesn't fit is shortened, not replaced by the nearest bound: 128 becomes 12, not 127. A 10
// may stay in the discount field although checkValue refuses it. Negative subsidies must survive
// typing, since noCommissionPreset can produce them.
test.each([
  ['discount', '150', '1'],
  ['discount', '10', '10'],
  ['max_number', '5', ''],
  ['sort', '128', '12'],
  ['sort', '-5', ''],
  ['platform_subsidy', '-5', '-5'],
] as const)('%s: %s is cut to "%s"', (field, typed, kept) => expect(cutBack(typed, boundsOf(1, 3)[field]!)).toBe(kept))

// 0 is a real answer for the limit and means no limit; only an empty one is a problem.
test.each([
  [{ discount: 8, max_number: 0 }, undefined],
  [{ discount: null, max_number: 1 }, '请输入“面”的折扣'],
  [{ discount: 8, max_number: null }, '请输入“面”的每单限购，0为不限'],
])('a row with %j: %s', (values, problem) => {
  const goods = { id: 1, keys: '1', title: '面', price: 20, ...values }
  expect(entryProblem([goods], { types: 1, limit_types: 1 })).toBe(problem)
})
