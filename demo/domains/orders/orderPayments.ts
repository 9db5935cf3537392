import { PayType } from '@/api/codes/money'
import { number, yuan } from '../../kit'
import type { OrderRow } from './orderRecords'

/** One way in which an order was paid: by whom, how much, for which lines, and what of it went back. */
export interface OrderPayment {
  pay_types: number
  uid: number
  money: number
  back: number
  lines?: number[]
}

const sum = (payments: OrderPayment[], amount: (payment: OrderPayment) => number) =>
  yuan(payments.reduce((total, payment) => total + amount(payment), 0))
const kept = ({ money, back }: OrderPayment) => yuan(money - back)

/** An order without a list was paid in one go. */
export function paymentsOf(order: OrderRow): OrderPayment[] {
  const { payments, transaction_id, pay_types, uid, pay_price, behind_pay_price, counter } = order
  if (payments) return payments
  if (!transaction_id) return []
  const money = yuan(number(pay_price) - number(behind_pay_price))
  return [{ pay_types, uid, money, back: number(counter?.refunded) }]
}

/** What the customer has paid and not got back. */
export const stillPaid = (order: OrderRow) => sum(paymentsOf(order), kept)

/** What lies in the shop's till already. */
export const cashOf = (payments: OrderPayment[]) =>
  sum(
    payments.filter(({ pay_types }) => pay_types === PayType.cash),
    kept,
  )

/**
 * So much goes back: what each payment returns, and the payments afterwards. Whoever paid for the line gets it, and what
 * he hasn't paid comes from the latest payment first.
 */
export function splitRefund(payments: OrderPayment[], money: number, lineId = 0) {
  const paidFor = ({ lines }: OrderPayment) => Number(!!lines?.includes(lineId))
  let left = money
  const parts = new Map<OrderPayment, number>()
  for (const payment of [...payments].reverse().sort((one, other) => paidFor(other) - paidFor(one))) {
    const part = Math.min(left, kept(payment))
    left = yuan(left - part)
    parts.set(payment, part)
  }
  return {
    returned: payments.map((payment) => ({ ...payment, money: parts.get(payment)!, back: 0 })),
    payments: payments.map((payment) => ({ ...payment, back: yuan(payment.back + parts.get(payment)!) })),
  }
}

/** Who moves the money takes this much of it. */
export const paymentFee = (money: number) => yuan(money * 0.006)
/** The same for an order: cash moves without him. */
export const feeOf = (order: OrderRow, payments = paymentsOf(order)) =>
  paymentFee(Math.max(0, number(order.pay_price) - number(order.counter?.refunded) - cashOf(payments)))
