import type { Order } from '@/api/OrderApi'
import type { AwaitOrder } from '@/store/merchant'
import { isCancelled, isCompleted } from '../order/orderedLines'
import { returnedFrom, withoutOrder, type CartLine } from './cartLines'

/**
 * A held order is a cart that waits for its guest.
 * - Each cart is in the list of held orders from its first dish on (`useCart`), so none gets lost. It leaves the list when it is
 *   ordered or emptied.
 * - "挂单" closes the cart, and the next guest begins with an empty one.
 * - "取单" makes it the open cart again, at any table and in any window of this computer. The cart that was open stays held.
 *
 * A guest who has ordered before has an order (`own`), which stays at its table. There he goes on with it, and the goods join it.
 * Anywhere else only the goods come back, with what was noted for them.
 */

/** Where a cart stands: at a table, or with 0 at the counter. */
export type Place = Pick<AwaitOrder, 'table_id' | 'table_title'>
export const titleOf = ({ table_id, table_title }: Place) => (table_id ? (table_title ?? `桌台${table_id}`) : '柜台')

/** What is held at a table goes where its order goes: its guests may be moved at any till. */
export const placeOf = (held: AwaitOrder, own: Order | undefined): Place =>
  held.table_id && own ? { table_id: own.table?.id ?? 0, table_title: own.table?.title } : held

export const linesOf = ({ goods_list }: Pick<AwaitOrder, 'goods_list'>) => (goods_list ?? []) as CartLine[]

/** Where a held order is taken back. */
export interface Seat extends Place {
  /** Those who sit there, if they have one bill. Everybody else pays for himself. */
  party?: { orderId?: number }
}

/** Asked first, where somebody else may have wanted the goods. */
export function questionBefore(seat: Seat, held: AwaitOrder, own: Order | undefined): string | undefined {
  const place = placeOf(held, own)
  // Whose order was cancelled may have ordered something else. One that has ended may still stand on this screen.
  const isAnotherPartys =
    !!seat.party && !!own && !isCancelled(own) && (own.id !== seat.party.orderId || isCompleted(own))
  const whose =
    place.table_id !== seat.table_id ? `挂在“${titleOf(place)}”` : isAnotherPartys ? '属于这桌之前的订单' : undefined
  return whose && `这单${whose}，确定取到“${titleOf(seat)}”吗？`
}

/**
 * The goods that come back, what was noted for them, and the order that they join, if there is one. Nothing if they have to leave
 * their order and it can't be read: what was noted there would be lost.
 */
export function takenBack({ table_id, party }: Seat, held: AwaitOrder, own: Order | undefined) {
  const isOrderHere = [placeOf(held, own).table_id, own?.table?.id].includes(table_id)
  const orderId = party ? party.orderId : isOrderHere ? own?.id : undefined
  const lines = linesOf(held)
  const from = returnedFrom(lines)
  if (!from || from.id === orderId) return { orderId, lines, notes: [held.remark] }
  return own && { orderId, lines: withoutOrder(lines), notes: [own.remark, held.remark] }
}
