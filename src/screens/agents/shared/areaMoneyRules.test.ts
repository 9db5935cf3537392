import { expect, test } from 'vitest'
import { parseWithdrawal, withdrawalProblem } from './areaMoneyRules'

test.each([
  ['12.345', 12.35, false],
  ['100000000', 99999999, false],
  ['99999999.99', 99999999.99, false],
  ['-5', 0, false],
  ['１２。５', 12.5, false],
  ['abc', undefined, true],
  ['12abc', undefined, false],
  ['', 0, true],
])('typed "%s"', (typed, amount, isMalformed) => {
  expect(parseWithdrawal(typed)).toEqual({ amount, isMalformed })
})

test.each([
  [{}, '请选择提现方式'],
  [{ source: 1, balance: 0 }, '请输入提现金额'],
  [{ source: 1, balance: 100.11 }, '超出可提现金额'],
  [{ source: 1, balance: 100.1 }, undefined],
])('withdrawing %o', (form, problem) => {
  expect(withdrawalProblem(form, '100.10')).toBe(problem)
})
