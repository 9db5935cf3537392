import type { Order } from '@/api/OrderApi'
import type { CashierPayment } from '@/api/StoreApi'
import { subtract } from '@/core/money'
import { isCancelled, isPaid } from './order/orderedLines'

/**
 * Which order is meant: the one that the table names, one that is still to come, or one that is known. None, once the screen
 * is being left.
 */
export type MeantOrder = 'of the table' | 'new' | 'none' | { id: number } | { order_number: string }

/**
 * What is to be paid: the whole order, goods that were ordered together, or an amount without goods face to face. `due` is what is left to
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
 * - ordering: no order was read yet. There is only the cart, or the order was just placed or opened.
 * - owing: the order was read, and no payment has settled it. It may also have been cancelled.
 * - paying: a request that collects money runs here. Only its end counts, no news of the order.
 * - paid: a payment has settled the order.
 */
export type Step = 'ordering' | 'owing' | 'paying' | 'paid'

/** Whom this window serves: everything that belongs to one guest, or to the party at a table, once it is ordered. */
export interface Served {
  meant: MeantOrder
  /** As last read. */
  order?: Order
  /** Only the moves below change it. */
  readonly step: Step
  bill: Bill
}

const change = (served: Served, changes: Partial<Served>) => void Object.assign(served, changes)

const paidAmount = ({ pay_at, pay_price, behind_pay_price }: Order) =>
  pay_at > 0 ? subtract(pay_price, behind_pay_price) : -1

/**
 * How far the order is by what was just read. A coupon or a returned dish may leave nothing to pay. That is no payment, so
 * the cashier goes on with the order.
 */
function stepAfter({ step, order: before }: Served, order: Order | undefined): Step {
  if (!order) return 'ordering'
  if (!isPaid(order) || isCancelled(order)) return 'owing'
  return step === 'owing' && before && paidAmount(order) <= paidAmount(before) ? 'owing' : 'paid'
}

export const newlyServed = (meant: MeantOrder): Served => ({
  meant,
  order: undefined,
  step: 'ordering',
  bill: { of: 'order' },
})

/** Any step → ordering: another order or guest takes the place of this one. Whoever is paying an amount without goods stays. */
export function beginWith(served: Served, meant: MeantOrder) {
  const { bill } = served
  change(served, { ...newlyServed(meant), ...(bill.of === 'amount' && { bill }) })
}

/** Ordering, owing or paid → owing or paid. Paying stays. */
export const afterRead = (served: Served, order: Order) =>
  change(served, {
    meant: { id: order.id },
    order,
    step: served.step === 'paying' ? 'paying' : stepAfter(served, order),
  })

/** Owing or paid → paying. What coupons have paid for is completed by a payment of nothing. */
export const startPaying = (served: Served) => change(served, { step: 'paying' })

/** Paying → paid: the money taken here was the last that was owed. */
export const markPaid = (served: Served) => change(served, { step: 'paid' })

/** Paying → what the order has come to since `before`. It may be owed as before, or have been paid elsewhere. */
export const endPaying = (served: Served, before: Served) => change(served, { step: stepAfter(before, served.order) })
