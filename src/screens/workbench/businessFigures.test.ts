/*
 * Checks how a day's figures are compared with those of an earlier day, including days for which
 * no row came.
 */
import { expect, it } from 'vitest'
import { contrast, figuresByDay, type FigureKey } from './businessFigures'

/**
 * Months count from 0, so this is 8 May in local time, the day that `today` carries as text.
 */
const now = new Date(2024, 4, 8, 21, 30)
/**
 * The amount is text here and a number in `yesterday`; both forms must work.
 */
const today = {
  time: '2024-05-08',
  order_num: 12,
  transaction_money: '100.5',
  delivery_sys: 5,
  delivery_team: 3,
  delivery_merchant: 1,
  delivery_member: 3,
}
const yesterday = { time: '2024-05-07', order_num: 15, transaction_money: 80.25 }

// A day without a row counts as 0, so 12 orders against nothing read as up by 12. Equal figures
// give no mark and a dash, even if both are 0.
it.each<[string, object[], FigureKey, number, string, string]>([
  ['fewer orders than yesterday', [today, yesterday], 'order_num', 1, 'down', '3'],
  ['amounts to the cent', [today, yesterday], 'transaction_money', 1, 'up', '20.25'],
  ['nothing a week ago', [today, yesterday], 'order_num', 7, 'up', '12'],
  ['nothing today', [yesterday], 'order_num', 1, 'down', '15'],
  ['nothing on both days', [], 'order_num', 1, '', '-'],
  ['as many', [today, { ...yesterday, order_num: 12 }], 'order_num', 1, '', '-'],
])('%s', (_what, rows, key, daysAgo, mark, text) => {
  expect(contrast(figuresByDay(rows, now), key, daysAgo, now)).toEqual({ mark, text })
})

// 5 + 3 + 1 makes 9; the 3 of `delivery_member` stay apart. A figure missing from the row comes
// out as 0.
it('counts as deliveries what riders, teams and the shop carry', () => {
  expect(figuresByDay([today], now)[0]).toMatchObject({ delivery_number: 9, delivery_member: 3, merchant_income: 0 })
})
