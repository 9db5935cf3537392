import type { Order } from '@/api/OrderApi'
import type { CashierPayment } from '@/api/StoreApi'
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

/** While money is taken, the order's own answer ends that: what is told of it meanwhile is no news. */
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

export const stepOf = ({ order }: Served): Step => (!order ? 'ordering' : isPaid(order) ? 'paid' : 'owing')
