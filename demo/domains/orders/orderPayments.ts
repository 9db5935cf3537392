import type { OrderGoodsLine } from '@/api/OrderApi'
import { CounterDiscount, PayType } from '@/api/codes/money'
import { number, yuan } from '../../kit'
import { isUnpaid, lineAmount, returnedWorth } from '../instore/bills'
import type { OrderRow } from './orderRecords'

/** One way in which an order was paid: by whom, how much, for which lines, and what of it went back. */
export interface OrderPayment {
  pay_types: number
  uid: number
  money: number
  /** What of it was for boxes, bags and the delivery. */
  fees: number
  back: number
  lines: number[]
  /** What of a member's balance the shop had taken in cash. */
  till?: number
}

const sum = (payments: OrderPayment[], amount: (payment: OrderPayment) => number) =>
  yuan(payments.reduce((total, payment) => total + amount(payment), 0))
const kept = ({ money, back }: OrderPayment) => yuan(money - back)

/** A percentage lowers the fees too, a red packet for the delivery nothing else. */
function feesOf({ box_price, package_price, delivery_pay_price, counter }: OrderRow) {
  const { discount, redPackets } = counter ?? {}
  const rate = discount?.types === CounterDiscount.rate ? discount.price / 10 : 1
  const fees = number(box_price) + number(package_price) + number(delivery_pay_price)
  return yuan(Math.max(0, fees * rate - number(redPackets?.delivery?.money)))
}
/** The fees come with the payment that leaves nothing owed. */
export const feesToPay = (order: OrderRow, money: number, earlier: OrderPayment[] = []) =>
  Math.min(money, Math.max(0, yuan(feesOf(order) - sum(earlier, ({ fees }) => fees))))

/** An order without a list was paid in one go. */
export function paymentsOf(order: OrderRow): OrderPayment[] {
  const { payments, transaction_id, pay_types, uid, pay_price, behind_pay_price, counter, goods } = order
  if (payments) return payments
  if (!transaction_id) return []
  const money = yuan(number(pay_price) - number(behind_pay_price))
  const lines = goods.filter((line) => !isUnpaid(line)).map(({ id }) => id)
  return [{ pay_types, uid, money, fees: feesToPay(order, money), back: number(counter?.refunded), lines }]
}

export const feesPaid = (order: OrderRow) => sum(paymentsOf(order), ({ fees }) => fees)

/** What customers have paid, in one way or in all, and not got back. */
export const stillPaid = (order: OrderRow, payType?: number) =>
  sum(
    paymentsOf(order).filter(({ pay_types }) => !payType || pay_types === payType),
    kept,
  )

const inTill = (payment: OrderPayment) =>
  payment.pay_types === PayType.cash ? kept(payment) : Math.min(number(payment.till), kept(payment))
/** What lies in the shop's till already. */
export const cashOf = (payments: OrderPayment[]) => sum(payments, inTill)

/** What each payment has returned since. */
export const returnedSince = (before: OrderPayment[], payments: OrderPayment[]): OrderPayment[] =>
  payments.map((payment, index) => ({
    ...payment,
    money: yuan(payment.back - before[index]!.back),
    back: 0,
    till: yuan(inTill(before[index]!) - inTill(payment)),
  }))

/**
 * Some goods went back: what each payment returns for them, and the goods with the money for each. Whoever paid for a dish gets
 * its share of what is left of that payment, and the last dish the rest. Fees stay paid.
 */
export function payBack(order: OrderRow, after: OrderGoodsLine[]) {
  const goods = [...after]
  const payments = paymentsOf(order).map((payment) => {
    const lines = order.goods.flatMap((before, at) => (payment.lines.includes(before.id) ? { before, at } : []))
    const worth = lines.reduce((total, { before }) => total + lineAmount(before), 0)
    const share = worth && (kept(payment) - payment.fees) / worth
    let [returned, back] = [0, 0]
    for (const { before, at } of lines) {
      const line = goods[at]!
      if (line === before) continue
      returned += returnedWorth(line) - returnedWorth(before)
      const part = yuan(share * returned + 1e-9 - back)
      back = yuan(back + part)
      goods[at] = { ...line, refund_price: yuan(number(line.refund_price) + part) }
    }
    return { ...payment, back: yuan(payment.back + back) }
  })
  return { goods, payments }
}

/** Who moves the money takes this much of it. */
export const paymentFee = (money: number) => yuan(money * 0.006)
/** The same for an order: cash moves without him. */
export const feeOf = (order: OrderRow, payments = paymentsOf(order)) =>
  paymentFee(Math.max(0, number(order.pay_price) - number(order.counter?.refunded) - cashOf(payments)))
