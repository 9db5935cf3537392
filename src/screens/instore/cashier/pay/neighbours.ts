import { fetchOrderFilter, type Order } from '@/api/OrderApi'
import { OrderStatus } from '@/api/codes/order'
import { endOfDay, startOfDay } from '@/core/dateRange'
import { everyRow } from '@/core/list'
import { answerOrNotice, unlessForbidden } from '@/core/request'
import { isEmptied, isOwed } from '../order/orderedLines'
import type { OrderState } from '../order/useOrder'

const { toPay, toAccept, preparing, inDelivery, delivered } = OrderStatus
const open = { split: 2, status: [toPay, toAccept, preparing, inDelivery, delivered] }

/** The orders of those who sit at the table, paid or not. Not every clerk may list them. */
async function ordersAtTable(table_id: number): Promise<{ orders?: Order[] }> {
  const lately = { start: startOfDay(1), end: endOfDay() }
  const orders = await unlessForbidden(
    everyRow((paging) => fetchOrderFilter({ ...paging, ...open, ...lately, table_id })),
  )
  return { orders: orders?.filter((order) => !isEmptied(order)) }
}

export const unseenNeighbours = '看不到同桌的其他订单'

/** Who else sits at a shared table, which itself tells of only one order. */
export function useNeighbours({ served, tableId, isShared }: OrderState) {
  /** Those who were there when the bill was asked for; unknown after a refusal. Whoever comes later is news to him. */
  let known: number[] | undefined = []
  const read = async () => (isShared() ? answerOrNotice(ordersAtTable(tableId)) : { orders: [] })

  return {
    isKnown: () => !!known,
    hasAny: () => !!known?.length,
    /** Resolves with whether there is certainly nobody. */
    async look(): Promise<boolean> {
      const own = served.order?.id
      known = (await read())?.orders?.map(({ id }) => id).filter((id) => id !== own)
      return known?.length === 0
    },
    /** Why the table can't be cleared without harm to somebody. */
    async reasonToStay(own = served.order?.id): Promise<string | undefined> {
      const answer = await read()
      if (!answer) return '同桌的订单加载失败'
      const { orders } = answer
      if (!orders) return unseenNeighbours
      const hasNew = orders.some(({ id }) => id !== own && !known?.includes(id))
      if (hasNew) return known ? '同桌有新的订单' : '同桌还有其他订单'
      return orders.some(isOwed) ? '同桌还有未支付的订单' : undefined
    },
  }
}
