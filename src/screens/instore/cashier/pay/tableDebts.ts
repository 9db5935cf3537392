import { fetchOrderFilter } from '@/api/OrderApi'
import { OrderStatus } from '@/api/codes/order'
import { endOfDay, startOfDay } from '@/core/dateRange'
import { everyRow } from '@/core/list'
import { isOwed } from '../order/orderedLines'

const { toPay, toAccept, preparing, inDelivery, delivered } = OrderStatus
const open = { split: 2, status: [toPay, toAccept, preparing, inDelivery, delivered] }

/** Whether anybody at the table still owes something. A shared table itself tells of only one of its orders. */
export async function isOwedAtTable(table_id: number): Promise<boolean> {
  const lately = { start: startOfDay(1), end: endOfDay() }
  const orders = await everyRow((paging) => fetchOrderFilter({ ...paging, ...open, ...lately, table_id }))
  return orders.some(isOwed)
}
