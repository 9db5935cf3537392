import type { Order } from '@/api/OrderApi'
import type { DiningTable } from '@/api/StoreApi'
import { TableOrderStatus, TableState } from '@/api/codes/merchant'
import { isCancelled, isCompleted, isEmptied, isPaid, needsNoPayment } from '../order/orderedLines'

/**
 * What the clerk finds when he wants to bill an order.
 * - cancelled, paid: nothing is owed any more
 * - unordered: there are goods in the cart, which come first
 * - unused: a table was opened for guests who have ordered nothing
 * - nothing: there is no order
 * - free: coupons have paid for everything, and the order has still to be completed
 * - owed: money
 */
export type Billing = 'cancelled' | 'paid' | 'unordered' | 'unused' | 'nothing' | 'free' | 'owed'

function settledAs(order: Order | undefined, table: DiningTable | undefined) {
  if (order && isCancelled(order)) return 'cancelled'
  const isPaidTable = table?.table_status === TableState.clearing && table.order_status === TableOrderStatus.paid
  const isSettled = !!order && (isCompleted(order) || (isPaid(order) && !needsNoPayment(order)))
  return isSettled || isPaidTable ? 'paid' : undefined
}

export function billingOf(order: Order | undefined, table: DiningTable | undefined, hasCart: boolean): Billing {
  const settled = settledAs(order, table)
  // Guests who have paid stay as long as they order more.
  const ordersMore = hasCart && !!order && !isCompleted(order)
  if (settled && !ordersMore) return settled
  if (hasCart) return 'unordered'
  if (!order || isEmptied(order)) return table?.table_status === TableState.inUse ? 'unused' : 'nothing'
  return needsNoPayment(order) ? 'free' : 'owed'
}
