import type { Order } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'
import { ClientChannel } from '@/api/codes/channel'
import {
  DeliveryMethod,
  HubRefundStatus,
  OrderGoodsStatus,
  OrderStatus,
  OrderType,
  RefundStatus,
} from '@/api/codes/order'
import { add, decimal, divide, multiply, round, subtract } from '@/core/money'
import { orderStatus, refundStatus } from './status'

/** In this state all the money went back. */
const isApproved = ({ refund_status }: Order, isHub: boolean) =>
  refund_status === (isHub ? HubRefundStatus.approved : RefundStatus.approved)
/** The states of lines whose money went back. */
const refundedLines = [OrderGoodsStatus.partlyRefunded, OrderGoodsStatus.refunded]
const unpaidLines = [OrderGoodsStatus.toPay, OrderGoodsStatus.unpaid]
/** Of those, and of what went back before it was paid, nothing is left. */
const wholeLines = [OrderGoodsStatus.refunded, OrderGoodsStatus.returned]

/** Nobody cooks, carries or waits for an order whose goods all went back. */
export const isEmptied = ({ goods }: Pick<Order, 'goods'>) =>
  !!goods?.length && goods.every(({ status }) => wholeLines.includes(status))

const paid = ({ pay_price, behind_pay_price, item }: Order) =>
  subtract(pay_price, behind_pay_price, item?.discount_balance)

/** What left the customer's purse and hasn't come back. */
export function refundable(order: Order, isHub = false): number {
  if (isApproved(order, isHub)) return 0
  const returned = (order.goods ?? []).filter(({ status }) => refundedLines.includes(status))
  return Math.max(0, subtract(paid(order), ...returned.map(({ refund_price }) => refund_price)))
}
/** What has come back. */
export const refunded = (order: Order, isHub = false) => subtract(paid(order), refundable(order, isHub))

/** The shop's till with this order. */
export const cashierAddress = ({ id, merchant_id }: Pick<Order, 'id' | 'merchant_id'>) =>
  `/business/store/cashier/order/0?order_id=${id}&mid=${merchant_id}`

/** What goes back for so many of each line, by its id. */
export function partialRefund(order: Order, counts: Record<number, number>, isHub = false): number {
  const lines = order.goods.filter(({ is_full, status }) => is_full !== Flag.on && !unpaidLines.includes(status))
  const parts = lines.map(({ id, total_price, price, goods_count }) =>
    divide(multiply(total_price ?? multiply(price, goods_count), counts[id]), goods_count),
  )
  // With a discount less was paid than the goods are worth.
  return Math.min(round(add(...parts)), refundable(order, isHub))
}

/**
 * What may be done with an order now, wherever it is shown: on a card, a board or in its detail. A refund that waits for
 * its review comes before everything else.
 */
export function offersOf(order: Order, isHub = false) {
  const { status, types, delivery_method, channel } = order
  const view = orderStatus(order, isHub)
  const owes = decimal(order.behind_pay_price).gt(0)
  const isAtTable = types === OrderType.inStore
  const isGivenBack = isApproved(order, isHub) || (isEmptied(order) && !refundable(order, isHub))
  const isFree = refundStatus(order, isHub).showOrderStatus && !isEmptied(order)
  return {
    owes,
    /** The next step, which the state names. */
    step: isFree,
    pickUp: isFree && view.pickUp,
    /** The shop delivers by itself and can say that it has. */
    arrive: isFree && view.arrive,
    forceArrive: isFree && view.forceArrive && types === OrderType.takeout && delivery_method !== DeliveryMethod.pickup,
    receive: isFree && view.receive,
    /** At the till: what a table owes, and what was ordered at the counter to be paid later. */
    cashier:
      isFree &&
      status < OrderStatus.cancelledByCustomer &&
      ((isAtTable && owes) || (status === OrderStatus.toPay && (isAtTable || channel === ClientChannel.cashier))),
    cancel: view.cancel,
    refund: view.refund && !isGivenBack,
    afterRefund: view.afterRefund && !isGivenBack,
  }
}
