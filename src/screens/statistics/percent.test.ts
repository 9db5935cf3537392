/*
 * Holds two ways of writing a percentage to their texts: `percentOf` keeps two decimals, `shareOf`
 * drops trailing zeros.
 */
import { expect, it } from 'vitest'
import { shareOf } from './orders/payKinds'
import { percentOf } from './percent'

// Division by 0 gives NaN or Infinity, and a missing number NaN, so those rows read as the
// fallback.
it.each([
  [5, 200, '2.50%'],
  [0, 200, '0.00%'],
  [0, 0, '0%'],
  [5, 0, '0%'],
  [undefined, 200, '0%'],
  [5, undefined, '0%'],
])('%s of %s', (part, whole, text) => expect(percentOf(part, whole, '0%')).toBe(text))

it.each([
  [{ pay_types_cash: 1, pay_types_tt: 2 }, '%', '[33.33%]'],
  [{ pay_types_cash: 1, pay_types_tt: 1 }, '', '[50]'],
  [{ pay_types_tt: 1 }, '', '[0]'],
  [{}, '%', ''],
] as const)('the share of cash in %j', (day, sign, text) => expect(shareOf(day, 'cash', sign)).toBe(text))
