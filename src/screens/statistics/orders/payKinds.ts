/*
 * Reads the counts and amounts of each payment kind from a day's statistics row, totals them, and
 * prepares shares and titled lines for display. A kind's key is also part of the row's field
 * names: `cash` leads to `pay_types_cash` for the count and `pay_types_cash_money` for the amount.
 */
import type { PayTypeStatisticRow } from '@/api/OrderApi'
import { add, decimal } from '@/core/money'

/** In the order of the table's columns. */
export const payKinds = {
  wx_pay: '微信支付',
  ali_pay: '支付宝支付',
  balance: '余额支付',
  dcep: '数字人民币支付',
  tt: '抖音支付',
  merchant: '店铺钱包支付',
  merchant_chain: '品牌钱包支付',
  cash: '现金支付',
  union: '银行卡支付',
}
type PayKind = keyof typeof payKinds
type PayDay = Partial<PayTypeStatisticRow>

/**
 * The totals run over this list and not over `payKinds`: a kind left out here would drop out of
 * the day's count and so change the shares of the others.
 */
const chartOrder: PayKind[] = [
  'wx_pay',
  'ali_pay',
  'dcep',
  'tt',
  'balance',
  'merchant',
  'merchant_chain',
  'cash',
  'union',
]

export const countOf = (day: PayDay, kind: PayKind) => add(day[`pay_types_${kind}`])
export const dayCount = (day: PayDay) => add(...chartOrder.map((kind) => countOf(day, kind)))
export const dayAmount = (day: PayDay) => add(...chartOrder.map((kind) => day[`pay_types_${kind}_money`]))

/** A kind's percentage of the day's orders, in brackets; nothing on a day without orders. */
export function shareOf(day: PayDay, kind: PayKind, sign: '%' | '') {
  const all = dayCount(day)
  return all > 0 ? `[${decimal(countOf(day, kind)).times(100).div(all).round(2).toNumber()}${sign}]` : ''
}

export const payLines = chartOrder.map((kind) => ({
  name: `${payKinds[kind]}订单`,
  value: (day: PayDay) => countOf(day, kind),
}))
