import { fetchOrder, finishMerchantOrder, updateOrderStatus, type Order, type OrderKey } from '@/api/OrderApi'
import { OrderStatus, unpaidStatuses } from '@/api/codes/order'
import { ifPossible, refuseOutdated, unlessForbidden } from '@/core/request'
import { acceptByHand } from '@/devices/printing/acceptance'
import { isEmptied, offersOf } from './offers'
import { readListedOrder } from './record'
import { pickNumber } from './trip'

/**
 * For whatever sends a rider: the goods may all have gone back since the order was shown. Somebody who may not read orders
 * isn't held up. Returns the order as it is now.
 */
export async function refuseEmptied(key: OrderKey) {
  const stored = (await ifPossible(fetchOrder(key)))?.item
  const order = stored && readListedOrder(stored)
  if (order && isEmptied(order)) throw refuseOutdated(`${pickNumber(order)} 的商品已全部退回，请取消订单`)
  return order
}

const finished: number[] = [OrderStatus.inDelivery, OrderStatus.delivered, OrderStatus.completed, OrderStatus.closed]

/**
 * Reports a meal that is ready, which calls a rider: not while its refund waits for the shop. A scanned one is named by what
 * its code carries. Resolves with whether it was still to be reported.
 */
export async function finishOrder(order: Parameters<typeof finishMerchantOrder>[0]): Promise<boolean> {
  const { order_id: id, order_number, pick_up_code } = order
  const now = await refuseEmptied({ id, order_number, pick_up_code })
  if (now && finished.includes(now.status)) return false
  if (now && !offersOf(now).step) throw refuseOutdated(`${pickNumber(now)} 的退款待审核，请先处理退款`)
  await finishMerchantOrder(order)
  return true
}

/**
 * Marks an order as paid by hand. The order is read first: the back end sets any state it is told, and one that was already
 * paid would be accepted and made once more.
 */
async function confirmPayment(order: Parameters<typeof updateOrderStatus>[0]) {
  const now = (await unlessForbidden(fetchOrder({ id: order.order_id })))?.item
  if (now && !unpaidStatuses.includes(now.status)) throw refuseOutdated('订单状态已变化，请核对后再操作')
  await updateOrderStatus(order)
}

type Step = (order: { order_id: number; status: number }) => Promise<unknown>
const steps: Partial<Record<number, Step>> = {
  [OrderStatus.preparing]: acceptByHand,
  [OrderStatus.inDelivery]: finishOrder,
}
/** Takes the order's next step, which leads to this status. */
export const takeStep = ({ id }: Pick<Order, 'id'>, status: number) =>
  (steps[status] ?? confirmPayment)({ order_id: id, status })
