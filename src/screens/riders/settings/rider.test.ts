/*
 * Pins down the edge cases of the rider form's rules and of the helpers that prepare a rider's
 * record: where an amount is still valid, what is held back from saving, and how device details
 * are read.
 */
import { expect, test } from 'vitest'
import { deviceDetails, notifyAppIdFor, withoutMaskedIdCard } from './riderRecord'
import { incomeRuleProblem, withdrawFeeProblem, withdrawMinProblem, type RiderSettings } from './riderSettings'

/**
 * Valid at its limits: a base pay of 5 may equal the cap of 5, and a distance of 0 counts as
 * filled in.
 */
const byDistance = {
  delivery_type: 2,
  type_distance_min: 5,
  type_distance_km: 0,
  type_distance_km_money: 1,
  type_distance_max: 5,
}

// The pair '9' and '10' shows that amounts typed as text are compared as numbers; as strings, '9'
// would be the greater one.
test.each<[RiderSettings, string | undefined]>([
  [{}, '请填写配送规则'],
  [{ delivery_type: 3 }, '请填写配送规则'],
  [{ delivery_type: 1 }, '请填写每单固定金额'],
  [{ delivery_type: 1, type_fix_money: 0 }, undefined],
  [byDistance, undefined],
  [{ ...byDistance, type_distance_min: '9', type_distance_max: '10' }, undefined],
  [{ ...byDistance, type_distance_min: 6, type_distance_km_money: 0 }, '基础配送费大于最高配送金额'],
  [{ ...byDistance, type_distance_km_money: 0 }, '每公里配送金额不能为0'],
  [{ ...byDistance, type_distance_km_money: 0, type_distance_max: undefined }, '请填写配送规则'],
  [{ delivery_type: 4, type_delivery_percent: 0 }, undefined],
  [{ delivery_type: 4, type_order_percent: 5 }, '请填写订单配送费抽成金额'],
  [{ delivery_type: 5, type_delivery_percent: 5 }, '请填写订单金额抽成'],
])('the income rule %j', (rule, problem) => expect(incomeRuleProblem(rule)).toBe(problem))

test('withdrawal bounds', () => {
  expect([null, 0.99, 1].map(withdrawMinProblem)).toEqual(['请输入对应值', '最低提现金额大于1', undefined])
  expect(['', -1, 0].map(withdrawFeeProblem)).toEqual(['请输入对应值', '参数不得小于0', undefined])
})

test('only a masked identity number is held back', () => {
  // `toStrictEqual` is needed here, because `toEqual` would also accept a key that is still
  // present with the value undefined.
  expect(withoutMaskedIdCard({ id_card: '5309****0011' })).toStrictEqual({})
  expect(withoutMaskedIdCard({ id_card: '530900199001010011' })).toEqual({ id_card: '530900199001010011' })
})

test('a named notification account survives its own mode, but not a visit to "all"', () => {
  expect([notifyAppIdFor(2, 'wx1'), notifyAppIdFor(1, 'wx1'), notifyAppIdFor(2, '*')]).toEqual(['wx1', '*', ''])
})

// The first text has 43 characters and is parsed, its nested `extra` being dropped.
// `{"model":"R2"}` has only 14, so it passes for a serial number, and the 40 letters are long
// enough but not JSON. `String` turns a pair into 'model,R2'.
test.each([
  ['D1', '{"model":"R2","battery":80,"extra":{"a":1}}', ['model,R2', 'battery,80']],
  ['', '{"model":"R2","battery":80,"extra":{"a":1}}', []],
  ['D1', '{"model":"R2"}', []],
  ['D1', 'x'.repeat(40), []],
])('details of device "%s" from %s', (device, device_info, details) =>
  expect(deviceDetails({ device, device_info }).map(String)).toEqual(details),
)
