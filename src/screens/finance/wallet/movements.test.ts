/*
 * Checks which problem, if any, is reported for a movement of money, and that the unfrozen balance
 * can't drop below zero. Each row of the table replaces parts of the shared `funds` and names the
 * expected message, or `undefined` where the movement may go ahead.
 */
import { expect, test } from 'vitest'
import { movementProblem, unfrozenBalance, type Funds, type Movement } from './movements'

/**
 * More is frozen than owned, yet withdrawing 100.1 passes below: the limit ignores the frozen
 * part.
 */
const funds: Funds = {
  wallet: { balance: '100.10', frozen_balance: 200, wx_balance: { available_amount: 30 } },
  deliveryBalance: 20,
  payType: 0,
}
const unbound = { payee: { ali_account: '', bank_account: '' } }

// Some rows fix the order of the checks: 500 is too much in any case, but a missing payout account
// is reported first, and a missing method only once the amount fits.
test.each<[Movement, number | undefined, number | undefined, Partial<Funds>, string | undefined]>([
  ['recharge', 0, undefined, {}, '请输入充值金额'],
  ['recharge', 5000, undefined, {}, undefined],
  ['toOperating', 100.1, undefined, {}, undefined],
  ['toDelivery', 100.11, undefined, {}, '已超出商户余额'],
  ['fromDelivery', undefined, undefined, {}, '请输入提现金额'],
  ['fromDelivery', 20.01, undefined, {}, '已超出配送余额'],
  ['withdraw', 500, 1, unbound, '请绑定支付宝账号'],
  ['withdraw', 500, 3, unbound, '请绑定银行卡账号'],
  ['withdraw', 100.1, 3, {}, undefined],
  ['withdraw', 500, undefined, {}, '超出可提现金额'],
  ['withdraw', 50, undefined, {}, '请选择提现方式'],
  ['withdraw', 50, 2, {}, undefined],
  ['withdraw', 50, 2, { payType: 2 }, '超出可提现金额'],
  ['withdraw', 1, 6, {}, '超出可提现金额'],
])('%s of %s by method %s with %j: %s', (movement, amount, method, other, problem) =>
  expect(movementProblem(movement, amount, { ...funds, ...other }, method)).toBe(problem),
)

test('more frozen than owned leaves nothing', () => expect(unfrozenBalance(funds.wallet)).toBe(0))
