/*
 * Turns a shop's statistic rows into figures per day and compares today's figure with that of an
 * earlier day. The two functions work as a pair: the first guarantees that index 0 is today, and
 * the second reads today by that position but looks the earlier day up by its date text. Both take
 * the current moment as a parameter, so a caller that passes its own should give both the same
 * one.
 */
import type { MerchantStatisticRow } from '@/api/OrderApi'
import { add, subtract } from '@/core/money'
import { parseTime } from '@/core/time'

export type FigureKey = 'order_num' | 'transaction_money' | 'merchant_income' | 'delivery_number' | 'delivery_member'
export type DayFigures = { time: string; updated_at?: number } & Partial<Record<FigureKey, number>>

export const figureCards = [
  {
    key: 'order_num',
    title: '今日订单',
    decimals: 0,
    isMoney: false,
    icon: 'order',
    tint: 'primary',
    colours: ['#3e8bf8', '#80b7f9'],
  },
  {
    key: 'transaction_money',
    title: '营业总额',
    decimals: 2,
    isMoney: true,
    icon: 'b-price',
    tint: 'warning',
    colours: ['#fca235', '#ffd05c'],
  },
  {
    key: 'merchant_income',
    title: '预计收入',
    decimals: 2,
    isMoney: true,
    icon: 'b-wallet',
    tint: 'purple',
    colours: ['#635df7', '#a5adf6'],
  },
] as const

/**
 * The Date constructor carries a day of zero or less into the month before: on 1 March, one day
 * ago is day 0, the last of February. Counting calendar days also avoids errors where a day is not
 * 24 hours long.
 */
const dateOf = (daysAgo: number, now: Date) =>
  parseTime(new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysAgo), '{y}-{m}-{d}')

/** The days' figures, newest first. The first always stands for today, also before today's first order. */
export function figuresByDay(rows: readonly Partial<MerchantStatisticRow>[], now = new Date()): DayFigures[] {
  const days = rows.map(
    ({
      time = '',
      updated_at,
      order_num,
      transaction_money,
      merchant_income,
      delivery_sys,
      delivery_team,
      delivery_merchant,
      delivery_member,
    }) => ({
      time,
      updated_at,
      order_num: add(order_num),
      transaction_money: add(transaction_money),
      merchant_income: add(merchant_income),
      delivery_number: add(delivery_sys, delivery_team, delivery_merchant),
      delivery_member: add(delivery_member),
    }),
  )
  const today = dateOf(0, now)
  // Only the first row is checked, so the rows must arrive newest first. The entry put in for
  // today has a date but no figures.
  return days[0]?.time === today ? days : [{ time: today }, ...days]
}

/** How today's figure differs from that of an earlier day, which counts as nothing when there is none. */
export function contrast(
  days: readonly DayFigures[],
  key: FigureKey,
  daysAgo: number,
  now = new Date(),
): { mark: 'up' | 'down' | ''; text: string } {
  const earlier = days.find(({ time }) => time === dateOf(daysAgo, now))
  // With 12 today and 15 on the earlier day the difference is -3, shown as "down" and "3". Equal
  // figures give no mark and a dash.
  const difference = subtract(days[0]?.[key], earlier?.[key])
  return difference
    ? { mark: difference > 0 ? 'up' : 'down', text: String(Math.abs(difference)) }
    : { mark: '', text: '-' }
}
