import { fetchOrder, updateOrderStatus } from '@/api/OrderApi'
import { OrderStatus } from '@/api/codes/order'
import { refuseOutdated, required } from '@/core/request'

const unpaid = [OrderStatus.toPay, OrderStatus.paying]

/**
 * Marks an order as paid by hand. The order is read first: the back end sets any state it is told, and one that was already
 * paid would be accepted and made once more.
 */
export async function confirmPayment(order: Parameters<typeof updateOrderStatus>[0]) {
  const { status } = required((await fetchOrder({ id: order.order_id }))?.item)
  if (!unpaid.includes(status)) throw refuseOutdated('订单状态已变化，请核对后再操作')
  await updateOrderStatus(order)
}
