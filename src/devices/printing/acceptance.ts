import { acceptMerchantOrder, fetchOrder, updateOrderStatus, type Order } from '@/api/OrderApi'
import { cancelledStatuses, OrderStatus } from '@/api/codes/order'
import { notifyError } from '@/core/notice'
import { quietIf } from '@/core/request'
import { orderHandled } from '@/store/orderNews'
import { acceptsByItself } from './automation'
import { PrintFailure } from './failure'

/**
 * Accepts a printed order that awaits it. Resolves with false where the shop accepts by hand, and fails with the reason in
 * words.
 */
export async function acceptPrintedOrder({ id, status }: Order): Promise<boolean> {
  if (status !== OrderStatus.toAccept) return true
  if (!acceptsByItself()) return false
  const found = await acceptIfWaiting(id).catch(() => undefined)
  if (!found) throw new PrintFailure('接单失败')
  if (cancelledStatuses.includes(found)) throw new PrintFailure('订单状态已变化')
  orderHandled(id)
  return true
}

/**
 * The back end sets whatever state it is told: an order that was cancelled during the print would be made all the same.
 * Resolves with the state that the order had.
 */
export async function acceptIfWaiting(id: number): Promise<number | undefined> {
  const status = await readStatus(id)
  const isSettled = (latest: number) => latest !== OrderStatus.toAccept
  return status === OrderStatus.toAccept ? accept(updateOrderStatus, id, isSettled) : status
}

/** For a person. The computer or a colleague may have accepted it in the same moment: that is no error. */
export const acceptByHand = ({ order_id }: { order_id: number }) =>
  accept(acceptMerchantOrder, order_id, (latest) => latest === OrderStatus.preparing)

const readStatus = async (id: number) => (await quietIf(true, fetchOrder({ id })))?.item?.status

/** A refusal counts only if the order isn't settled by then. Resolves with the state that the order had. */
async function accept(send: typeof acceptMerchantOrder, id: number, isSettled: (latest: number) => boolean) {
  try {
    await quietIf(true, send({ order_id: id, status: OrderStatus.preparing }))
    return OrderStatus.toAccept
  } catch (error) {
    const latest = await readStatus(id).catch(() => undefined)
    if (latest && isSettled(latest)) return latest
    notifyError((error as Error).message)
    throw error
  }
}
