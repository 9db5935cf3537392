/*
 * Pins how a withdrawal's codes become tags, sums and payee texts. The rows hold raw numbers
 * rather than the named codes, so renumbering a code fails here.
 */
import { expect, test } from 'vitest'
import { payeeAccount, payeeFacts, payeeMethod } from '../reviews/payee'
import { awaitsReceipt, sumOf, withdrawTag } from './withdrawals'

// With a package, `receipt_status` 1 reads 待确认 instead of 打款中. Source 3 keeps the review's title
// once approved, and only the colour follows the payout.
test.each([
  [{ source: 2, status: 2, receipt_status: 1, package: 'x' }, '待确认', 'primary'],
  [{ source: 2, status: 2, receipt_status: 1 }, '打款中', 'primary'],
  [{ source: 2, status: 4, receipt_status: 0 }, '已驳回', 'warning'],
  [{ source: 3, status: 2, receipt_status: 3 }, '审核通过', 'danger'],
  [{ source: 3, status: 2, receipt_status: 4 }, '审核通过', 'success'],
  [{ source: 1, status: 1, receipt_status: 4 }, '已打款', 'success'],
  [{ source: 1, status: 3 }, '提现失败', 'danger'],
])('the tag of %o reads %s', (row, title, type) => {
  expect(withdrawTag(row)).toMatchObject({ title, type })
})

test('the agents’ lists show no WeChat payout state', () => {
  expect(withdrawTag({ source: 2, status: 2, receipt_status: 1 }, { wechatPayout: false })?.title).toBe('审核通过')
})

test('a payout that waits for its payee can’t be confirmed by an operator', () => {
  expect(awaitsReceipt({ source: 2, status: 2, receipt_status: 1 })).toBe(true)
  expect(awaitsReceipt({ source: 2, status: 2, receipt_status: 1, package: 'x' })).toBe(false)
})

test('sums are decimal, and rounded after each row', () => {
  expect(sumOf([{ money: 0.1 }, { money: '0.2' }, {}, { money: 0.3 }], 'money')).toBe(0.6)
  // The first row rounds to 0.01, and adding 0.005 gives 0.015, hence 0.02. Rounding once at the
  // end would give 0.01.
  expect(sumOf([{ fee: 0.005 }, { fee: 0.005 }], 'fee')).toBe(0.02)
})

test('a payee’s channel and account', () => {
  const payee = { mobile: '138', ali_account: 'a@b', bank_code: 1002, bank_account: '622' }
  expect([1, 2, 3, 6].map((source) => payeeAccount(source, payee))).toEqual(['a@b', '138', '622', ''])
  // A missing payee leaves the channel's name alone; an unknown source gives a dash.
  expect([payeeMethod(3, payee), payeeMethod(3, null), payeeMethod(9, payee)]).toEqual([
    '银行卡 工商银行',
    '银行卡',
    '-',
  ])
  expect(payeeFacts({ bank_code: 1, bank_account: '622' }).map(([, value]) => value)).toEqual([
    '未绑定',
    '未绑定',
    '- - 622',
  ])
})
