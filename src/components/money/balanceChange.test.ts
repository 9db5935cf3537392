/*
 * Checks the sentence and the warning that describeChange gives for each effect, in both units,
 * with balances as numbers or strings, below zero, unchanged and unknown.
 */
import { expect, test } from 'vitest'
import { describeChange } from './balanceChange'

test.each([
  ['add', 0.2, '0.10', 'yuan', '余额将增加 ￥0.20，变为 ￥0.30', false],
  ['subtract', 5, 3, 'yuan', '余额将减少 ￥5.00，变为 ￥-2.00', true],
  ['set', 0, 12.5, 'yuan', '余额将改为 ￥0.00，比现在少 ￥12.50', true],
  ['set', 20, 0, 'points', '积分将改为 20，比现在多 20', false],
  ['set', 7, '7.00', 'yuan', '余额将改为 ￥7.00，与现在相同', false],
  ['add', 5, undefined, 'yuan', '余额将增加 ￥5.00', false],
] as const)('%s %s on %s (%s)', (effect, amount, current, unit, text, warns) => {
  expect(describeChange(effect, amount, current, unit)).toEqual({ text, warns })
})
