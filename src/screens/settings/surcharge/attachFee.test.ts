/*
 * Checks when `feeProblem` refuses the shares or the ladder of a surcharge rule, and that a stored
 * ladder survives `feeForm` and `feeBody`.
 */
import { expect, test } from 'vitest'
import { feeBody, feeForm, feeProblem, newFee, type EditedFee, type Family, type Host } from './attachFee'

/**
 * Adds up to 90, so it fails wherever a sum of 100 is demanded.
 */
const lowShares = { platform_percent: 50, chain_percent: 30, merchant_percent: 10 }

test.each<[Family, Host, Partial<EditedFee>, string | undefined]>([
  ['tip', 'batch', { ...lowShares, attach_types: 1 }, '小费承担总合应为100%'],
  ['tip', 'batch', { platform_percent: 33.33, chain_percent: 33.33, merchant_percent: 33.34 }, undefined],
  ['tip', 'shop', lowShares, undefined],
  ['service', 'batch', lowShares, '收益总和应为100%'],
  ['service', 'shop', { deliverer_percent: 100 }, undefined],
  ['service', 'batch', { attach_types: 1 }, '阶梯设置不能为空'],
  ['service', 'shop', { attach_types: 1, ladder: [{ unit: 1, unit_fee: 0 }] }, undefined],
])('%s in the %s with %j: %s', (family, host, fields, message) => {
  // The unchanged new rule serves as the opened one, so the shares in `fields` count as changed by
  // the user.
  const opened = newFee(family, host)
  const problem = feeProblem({ ...opened, ...fields }, family, host, opened)
  expect(typeof problem === 'object' ? problem.message : problem).toBe(message)
})

// The sum is 90 here too, but only the title differs from the opened rule.
test('shares that are stored like that may stay', () => {
  const stored = { ...newFee('service', 'shop'), ...lowShares }
  expect(feeProblem({ ...stored, title: '上楼' }, 'service', 'shop', stored)).toBeUndefined()
})

// The emptied ladder must not replace `list`, and a new rule must not gain one.
test('a rule without a measure keeps the ladder that it had', () => {
  const list = [{ min: 3, unit: 1, unit_fee: 2 }]
  const form = { ...feeForm({ ...feeBody(newFee('tip', 'shop')), list }, 'tip'), ladder: [] }
  expect(feeBody(form).list).toEqual(list)
  expect(feeBody(newFee('tip', 'shop'))).not.toHaveProperty('list')
})
