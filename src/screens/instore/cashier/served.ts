import type { Order } from '@/api/OrderApi'
import type { CashierPayment } from '@/api/StoreApi'
import { subtract } from '@/core/money'
import { isPaid } from './order/orderedLines'

/** Which order is meant: the one that the table names, one that is still to come, or one that is known. */
export type MeantOrder = 'of the table' | 'new' | { id: number } | { order_number: string }

/**
 * What is to be paid: the whole order, goods that were ordered together, or an amount without goods. `due` is what is left to
 * pay, as last told: without it nothing may be charged.
 */
export type Bill = { due?: CashierPayment } & (
  | { of: 'order' }
  /** Its number is unknown when somebody else has ordered at the same time. */
  | { of: 'pocket'; payId?: number }
  | { of: 'amount'; order_number: string }
)

/**
 * How far the guest is.
 * - ordering: there is no order yet, only the cart.
 * - owing: something of the order is still to be paid.
 * - paying: the cashier takes money. Only the answer to that ends it, no news of the order.
 * - paid: nothing is left to pay.
 */
export type Step = 'ordering' | 'owing' | 'paying' | 'paid'

/** Whom this window serves: everything that belongs to one guest, or to the party at a table, once it is ordered. */
export interface Served {
  meant: MeantOrder
  /** As last read. */
  order?: Order
  step: Step
  bill: Bill
}

export const beginWith = (meant: MeantOrder): Served => ({
  meant,
  order: undefined,
  step: 'ordering',
  bill: { of: 'order' },
})

const paidAmount = ({ pay_at, pay_price, behind_pay_price }: Order) =>
  pay_at > 0 ? subtract(pay_price, behind_pay_price) : -1

/**
 * How far the order is by what was just read. A coupon or a returned dish may leave nothing to pay. That is no payment, so
 * the cashier goes on with the order.
 */
export function stepAfter({ step, order: before }: Served, order: Order | undefined): Step {
  if (!order) return 'ordering'
  if (!isPaid(order)) return 'owing'
  return step === 'owing' && before && paidAmount(order) <= paidAmount(before) ? 'owing' : 'paid'
}
