import { shallowReactive } from 'vue'
import { fetchOrder, type Order } from '@/api/OrderApi'
import { ImContentType } from '@/api/records/im'
import { RequestError } from '@/core/request'
import { stateReader } from '@/screens/orders/shared/status'
import { msgText, type ChatMsg } from '../conversation/messages'
import type { MsgList } from '../conversation/msgLists'

export type ChatOrders = ReturnType<typeof useChatOrders>

const readState = stateReader({ title: '' }, [
  [{ status: 1 }, { title: '待支付' }],
  [{ status: 2 }, { title: '待接单' }],
  [{ status: 3 }, { title: '待出餐' }],
  [{ status: 4, delivery: [0, 1] }, { title: '待配送' }],
  [{ status: 4, delivery: 2 }, { title: '配送员已接单' }],
  [{ status: 4, delivery: 3 }, { title: '待配送取餐' }],
  [{ status: 4, delivery: 4 }, { title: '配送中' }],
  [{ status: 4, delivery: [7, 8] }, { title: '配送取消' }],
  [{ status: 4, delivery: 9 }, { title: '第三方配送待接单' }],
  [{ status: 5, types: 4 }, { title: '待结算' }],
  [{ status: 5, types: 5 }, { title: '待使用' }],
  [{ status: 5, delivery: 5 }, { title: '已送达' }],
  [{ status: 5, delivery: 6 }, { title: '待确认收货' }],
  [{ status: 8, types: 5 }, { title: '已使用' }],
  [{ status: [8, 9] }, { title: '已完成' }],
  [{ status: 10, types: 5 }, { title: '已退款' }],
  [{ status: 10 }, { title: '已取消(用户取消)' }],
  [{ status: 11, delivery: 13 }, { title: '超时未发单取消' }],
  [{ status: 11 }, { title: '已取消(商家取消)' }],
  [{ status: 12 }, { title: '已取消(支付超时)' }],
  [{ status: 13 }, { title: '支付中' }],
  [{ status: 98 }, { title: '未发单已完成' }],
])

/** The status words of an order card. There are none while a refund awaits review, nor for shop type 2. */
export const cardStatus = (order: Partial<Order>) =>
  order.refund_status === 1 || order.shop_type === 2 ? '' : readState(order).title

const beingPaid = 13
const firstEndedStatus = 8
const isUnderWay = ({ status }: Order) => status < firstEndedStatus || status === beingPaid

/** The orders behind the order cards. An entry without `order` that isn't loading has failed. */
export function useChatOrders() {
  const chatOrders = shallowReactive(new Map<string, { loading: boolean; order?: Order }>())

  async function read(orderNumber: string) {
    chatOrders.set(orderNumber, { loading: true, order: chatOrders.get(orderNumber)?.order })
    let order: Order | undefined
    try {
      // The card itself tells of a failure.
      order = (await fetchOrder({ order_number: orderNumber }, true))?.item
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    } finally {
      chatOrders.set(orderNumber, { loading: false, order })
    }
  }

  async function ensureOrderLoaded(orderNumber: string) {
    const known = chatOrders.get(orderNumber)
    if (orderNumber && !known?.loading && !known?.order?.id) await read(orderNumber)
  }

  /** An order goes on while nobody looks, and one that was opened may have been changed. A failed one is tried again. */
  function refreshOrdersOf(msgs: MsgList, opened?: number) {
    const numbers = new Set(msgs.filter(({ content_type }) => content_type === ImContentType.order).map(msgText))
    for (const [number, { loading, order }] of chatOrders)
      if (!loading && numbers.has(number) && (!order || isUnderWay(order) || order.id === opened)) void read(number)
  }

  function loadOrderOf(msg: ChatMsg) {
    if (msg.content_type === ImContentType.order) void ensureOrderLoaded(msgText(msg))
  }

  return { chatOrders, ensureOrderLoaded, refreshOrdersOf, loadOrderOf }
}
