/*
 * Pins the limits of the keyword check and the text of the delivery score.
 */
import { expect, test } from 'vitest'
import { keywordProblem, satisfaction } from './ratingRules'

// Only the start of a merchant ID has to be a number, so '12a' passes and 'a12' doesn't. The
// length limit concerns order numbers alone.
test.each([
  [{ merchant_id: '' }, undefined],
  [{ merchant_id: '12a' }, undefined],
  [{ merchant_id: 'a12' }, { type: 'error', message: '请输入数字' }],
  [{ order_number: '1'.repeat(22) }, undefined],
  [{ order_number: '1'.repeat(23) }, '请输入正确的订单号'],
  [{ keyword: 'a'.repeat(23) }, undefined],
])('keyword %j', (query, problem) => {
  expect(keywordProblem(query)).toEqual(problem)
})

test('the delivery score reads as a percentage', () => {
  expect([undefined, 4.5, 4.35].map(satisfaction)).toEqual(['0.00%', '90.00%', '87.00%'])
})
