import { PayType } from '@/api/codes/money'
import { number, yuan } from '../../kit'
import type { OrderRow } from './orderRecords'

/** One way in which an order was paid: by whom, how much, and what of it went back. */
export interface OrderPayment {
  pay_types: number
  uid: number
  money: number
  back: number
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

/** So much goes back, from the latest payment first: what each returns, and the payments afterwards. */
export function splitRefund(order: OrderRow, money: number) {
  let left = money
  const returned = [...paymentsOf(order)].reverse().map((payment) => {
    const part = Math.min(left, kept(payment))
    left = yuan(left - part)
    return { payment, part }
  })
  return {
    returned: returned.map(({ payment, part }) => ({ ...payment, money: part, back: 0 })),
    payments: returned.reverse().map(({ payment, part }) => ({ ...payment, back: yuan(payment.back + part) })),
  }
}

/** Who moves the money takes this much of it. */
export const paymentFee = (money: number) => yuan(money * 0.006)
/** The same for an order: cash moves without him. */
export const feeOf = (order: OrderRow, payments = paymentsOf(order)) =>
  paymentFee(Math.max(0, number(order.pay_price) - number(order.counter?.refunded) - cashOf(payments)))
