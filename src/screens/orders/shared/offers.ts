import type { Order, OrderGoodsLine } from '@/api/OrderApi'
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
import { countOf, lineTotal } from '@/components/codes/orderedQuantity'
import { add, decimal, divide, multiply, round, subtract, yuan, type Amount } from '@/core/money'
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

/**
 * What goes back for so many of each line, by its id. Goods that were paid together share the discount; fees stay paid. Only the
 * back end knows the amount where there may have been several payments, a percentage off the fees, or a line whose total is
 * unknown: then it is undefined.
 */
export function partialRefund(order: Order, counts: Record<number, number>, isHub = false): number | undefined {
  const { goods, item, channel, box_price, package_price, delivery_pay_price } = order
  const isOut = ({ is_full, status }: OrderGoodsLine) =>
    is_full === Flag.on || unpaidLines.includes(status) || wholeLines.includes(status)
  const lines = goods.filter((line) => !isOut(line))
  if (lines.some((line) => lineTotal(line) === undefined)) return undefined
  const worthOf = (line: OrderGoodsLine, count: Amount) => divide(multiply(lineTotal(line), count), countOf(line))
  const wanted = add(...lines.map((line) => worthOf(line, counts[line.id])))
  const left = add(...lines.map((line) => worthOf(line, subtract(countOf(line), line.refund_num))))

  const fees = Math.max(0, subtract(add(box_price, package_price, delivery_pay_price), item?.delivery_red_price))
  const paidForGoods = Math.max(0, subtract(refundable(order, isHub), fees))
  const isAtFullPrice = paidForGoods === round(left)
  const isPaidAtOnce = new Set(lines.filter((line) => worthOf(line, 1)).map(({ pay_id }) => pay_id)).size <= 1
  const hasCounterFees = fees > 0 && channel === ClientChannel.cashier
  const isShared = paidForGoods < left && isPaidAtOnce && !hasCounterFees
  return isAtFullPrice || isShared ? round(divide(multiply(paidForGoods, wanted), left)) : undefined
}

/** The same in words. */
export function refundText(...of: Parameters<typeof partialRefund>): string {
  const amount = partialRefund(...of)
  return amount === undefined ? '按实付金额退款' : `退款 ￥${yuan(amount)}`
}

/**
 * Whether so many of each line are all that is left of an order that hasn't left the shop: it is then cancelled, with its
 * fees, and its rider called back. A bill of the till waits for other dishes.
 */
export function endsOrder(order: Order, counts: Record<number, number>, isHub = false): boolean {
  const { cancel, refundSource } = orderStatus(order, isHub)
  const isBill = order.types === OrderType.inStore || order.channel === ClientChannel.cashier
  const isAll = order.goods.every((line) => (counts[line.id] ?? 0) >= subtract(countOf(line), line.refund_num))
  return cancel && !refundSource && !isBill && isAll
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
