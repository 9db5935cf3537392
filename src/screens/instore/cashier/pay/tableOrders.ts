import { fetchOrderFilter, type Order } from '@/api/OrderApi'
import { OrderStatus } from '@/api/codes/order'
import { endOfDay, startOfDay } from '@/core/dateRange'
import { everyRow } from '@/core/list'
import { isEmptied } from '../order/orderedLines'

const { toPay, toAccept, preparing, inDelivery, delivered } = OrderStatus
const open = { split: 2, status: [toPay, toAccept, preparing, inDelivery, delivered] }

/** The orders of those who sit at the table, paid or not. A shared table itself tells of only one. */
export async function ordersAtTable(table_id: number): Promise<Order[]> {
  const lately = { start: startOfDay(1), end: endOfDay() }
  const orders = await everyRow((paging) => fetchOrderFilter({ ...paging, ...open, ...lately, table_id }))
  return orders.filter((order) => !isEmptied(order))
}
