import { afterAll, expect, it, vi } from 'vitest'
import { contrast, deriveDay, periodFigure, withToday, type Figure, type StatisticRow } from './dayFigures'
import { subsidyKindsWithout, subsidyOf } from './subsidies'

vi.useFakeTimers({ now: new Date(2024, 4, 8, 21, 30) })
afterAll(() => vi.useRealTimers())

const today = { time: '2024-05-08', order_num: 12, transaction_money: '100.5' }
const yesterday = { time: '2024-05-07', order_num: 15, transaction_money: 80.25 }
const daysOf = (rows: StatisticRow[]) => withToday(rows).map((row) => deriveDay(row, 'merchant_income'))

it.each<[string, StatisticRow[], Figure, number, number]>([
  ['fewer orders than yesterday', [today, yesterday], 'order_num', 1, -3],
  ['amounts to the cent', [today, yesterday], 'transaction_money', 1, 20.25],
  ['nothing a week ago', [today, yesterday], 'order_num', 7, 12],
  ['nothing today', [yesterday], 'order_num', 1, -15],
  ['nothing on both days', [], 'order_num', 1, 0],
  ['as many', [today, { ...yesterday, order_num: 12 }], 'order_num', 1, 0],
])('%s', (_what, rows, figure, daysAgo, difference) => {
  expect(contrast(daysOf(rows), figure, daysAgo)).toBe(difference)
})

it.each<[StatisticRow, object]>([
  [
    { delivery_sys: 5, delivery_team: 3, delivery_merchant: 1, delivery_member: 3 },
    { delivery_number: 9, income: 0 },
  ],
  [{ delivery_fee_income: 0.3, delivery_fee_expand: '0.4', delivery_fee: 7 }, { delivery_fee: -0.1 }],
  [{ pay_price: 0, transaction_money: 10, order_num: 3 }, { single_average: 3.33 }],
  [{ pay_price: 8, order_num: 0 }, { single_average: 8 }],
])('derives %j', (row, derived) => {
  expect(deriveDay(row, 'merchant_income')).toMatchObject(derived)
})

it("takes a period's average from its sums", () => {
  expect(periodFigure(daysOf([today, yesterday]), 'single_average')).toBe(6.69)
})

it('sums the subsidies of the kinds and payers asked for', () => {
  const row = { full_send_agent: 1, platform_new_member_platform: '0.1', red_platform: 0.2 }
  expect(subsidyOf(row)).toBe(1.3)
  expect(subsidyOf(row, subsidyKindsWithout('full_send'))).toBe(0.3)
  expect(subsidyOf(row, undefined, 'agent')).toBe(1)
})
