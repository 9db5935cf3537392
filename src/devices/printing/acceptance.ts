import { fetchOrder, updateOrderStatus, type Order } from '@/api/OrderApi'
import { cancelledStatuses, OrderStatus } from '@/api/codes/order'
import { notifyError } from '@/core/notice'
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
  return true
}

/**
 * The back end sets whatever state it is told: an order that was cancelled during the print would be made all the same.
 * Resolves with the state that the order had.
 */
export async function acceptIfWaiting(id: number): Promise<number | undefined> {
  const read = async () => (await fetchOrder({ id }, true))?.item?.status
  const status = await read()
  if (status !== OrderStatus.toAccept) return status
  try {
    await updateOrderStatus({ order_id: id, status: OrderStatus.preparing }, true)
    return status
  } catch (error) {
    // Somebody may have accepted it in the same moment.
    const latest = await read()
    if (latest !== status) return latest
    notifyError((error as Error).message)
    throw error
  }
}
