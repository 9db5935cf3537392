/*
 * Fetches the orders that chat messages refer to and keeps them in one reactive map, keyed by
 * order number. A message leads through loadOrderOf to ensureOrderLoaded, which skips what is
 * known or on its way, while refreshOrdersOf picks entries of the map to read again. Both end in
 * read, the one place that writes the map.
 */
import { shallowReactive } from 'vue'
import { fetchOrder, type Order } from '@/api/OrderApi'
import { ImContentType } from '@/api/codes/im'
import { DeliveryStatus, OrderStatus, OrderType, RefundStatus, aggregatedShop } from '@/api/codes/order'
import { ifPossible } from '@/core/request'
import { stateReader } from '@/screens/orders/shared/status'
import { msgText, type ChatMsg } from '../conversation/messages'
import type { MsgList } from '../conversation/msgLists'

export type ChatOrders = ReturnType<typeof useChatOrders>

/**
 * Rows that also ask for a type or delivery state stand above the row with the bare status, as
 * combo does for cancelledByCustomer.
 */
const readState = stateReader({ title: '' }, [
  [{ status: OrderStatus.toPay }, { title: '待支付' }],
  [{ status: OrderStatus.toAccept }, { title: '待接单' }],
  [{ status: OrderStatus.preparing }, { title: '待出餐' }],
  [{ status: OrderStatus.inDelivery, delivery: [DeliveryStatus.none, DeliveryStatus.toAccept] }, { title: '待配送' }],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.toCollect }, { title: '配送员已接单' }],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.atShop }, { title: '待配送取餐' }],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.onTheWay }, { title: '配送中' }],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.failed, DeliveryStatus.cancelled] },
    { title: '配送取消' },
  ],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.toAcceptByCarrier }, { title: '第三方配送待接单' }],
  [{ status: OrderStatus.delivered, types: OrderType.facePay }, { title: '待结算' }],
  [{ status: OrderStatus.delivered, types: OrderType.combo }, { title: '待使用' }],
  [{ status: OrderStatus.delivered, delivery: DeliveryStatus.arrived }, { title: '已送达' }],
  [{ status: OrderStatus.delivered, delivery: DeliveryStatus.completed }, { title: '待确认收货' }],
  [{ status: OrderStatus.completed, types: OrderType.combo }, { title: '已使用' }],
  [{ status: [OrderStatus.completed, OrderStatus.closed] }, { title: '已完成' }],
  [{ status: OrderStatus.cancelledByCustomer, types: OrderType.combo }, { title: '已退款' }],
  [{ status: OrderStatus.cancelledByCustomer }, { title: '已取消(用户取消)' }],
  [{ status: OrderStatus.cancelledByShop, delivery: DeliveryStatus.neverSent }, { title: '超时未发单取消' }],
  [{ status: OrderStatus.cancelledByShop }, { title: '已取消(商家取消)' }],
  [{ status: OrderStatus.paymentTimedOut }, { title: '已取消(支付超时)' }],
  [{ status: OrderStatus.paying }, { title: '支付中' }],
  [{ status: OrderStatus.completedUnsent }, { title: '未发单已完成' }],
])

/** The status words of an order card. There are none while a refund awaits review, nor for shop type 2. */
export const cardStatus = (order: Partial<Order>) =>
  order.refund_status === RefundStatus.pending || order.shop_type === aggregatedShop ? '' : readState(order).title

/**
 * Codes from completed upwards count as finished; paying is named apart, so it is under way
 * wherever its code lies.
 */
const isUnderWay = ({ status }: Order) => status < OrderStatus.completed || status === OrderStatus.paying

/** The orders behind the order cards. An entry without `order` that isn't loading has failed. */
export function useChatOrders() {
  // The map is reactive, its entries are not: a change must go in as a new entry through set.
  const chatOrders = shallowReactive(new Map<string, { loading: boolean; order?: Order }>())

  async function read(orderNumber: string) {
    // Set before the first await, so loading already holds back a second request. The old order
    // stays in the entry meanwhile.
    chatOrders.set(orderNumber, { loading: true, order: chatOrders.get(orderNumber)?.order })
    // The card itself tells of a failure.
    const order = (await ifPossible(fetchOrder({ order_number: orderNumber })))?.item
    // Without an answer the earlier order is dropped too, which marks the entry as failed.
    chatOrders.set(orderNumber, { loading: false, order })
  }

  async function ensureOrderLoaded(orderNumber: string) {
    const known = chatOrders.get(orderNumber)
    // A call made while the order is loading returns at once, without waiting for it.
    if (orderNumber && !known?.loading && !known?.order?.id) await read(orderNumber)
  }

  /** An order goes on while nobody looks, and one that was opened may have been changed. A failed one is tried again. */
  function refreshOrdersOf(msgs: MsgList, opened?: number) {
    const numbers = new Set(msgs.filter(({ content_type }) => content_type === ImContentType.order).map(msgText))
    // Setting an existing key keeps its place in the map, so read doesn't make this loop meet it
    // twice. With opened 7, a completed order 7 is read again, a completed order 8 is not.
    for (const [number, { loading, order }] of chatOrders)
      if (!loading && numbers.has(number) && (!order || isUnderWay(order) || order.id === opened)) void read(number)
  }

  function loadOrderOf(msg: ChatMsg) {
    if (msg.content_type === ImContentType.order) void ensureOrderLoaded(msgText(msg))
  }

  return { chatOrders, ensureOrderLoaded, refreshOrdersOf, loadOrderOf }
}
