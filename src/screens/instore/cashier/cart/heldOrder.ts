import type { Order } from '@/api/OrderApi'
import type { AwaitOrder } from '@/store/merchant'
import { isCancelled } from '../order/orderedLines'
import { returnedFrom, withoutOrder, type CartLine } from './cartLines'

/** Where a cart stands: at a table, or with 0 at the counter. */
export type Place = Pick<AwaitOrder, 'table_id' | 'table_title'>
export const titleOf = ({ table_id, table_title }: Place) => (table_id ? (table_title ?? `桌台${table_id}`) : '柜台')

/** What is held at a table goes where its order goes: its guests may be moved at any till. */
export const placeOf = (held: AwaitOrder, own: Order | undefined): Place =>
  held.table_id && own ? { table_id: own.table?.id ?? 0, table_title: own.table?.title } : held

export const linesOf = ({ goods_list }: Pick<AwaitOrder, 'goods_list'>) => (goods_list ?? []) as CartLine[]

/** Where a held order is taken back. */
export interface Seat extends Place {
  /** The order of the party that sits there, or 0 as long as it has none. Everybody else pays for himself. */
  partyOrderId?: number
}

/** What becomes of a held order that is taken back at `seat`. `own` is the order that it belongs to, as just read. */
export function takenBackAt(seat: Seat, held: AwaitOrder, own: Order | undefined) {
  const { partyOrderId } = seat
  const place = placeOf(held, own)
  const isElsewhere = place.table_id !== seat.table_id
  // Whose order was cancelled may have ordered something else.
  const isAnotherPartys = partyOrderId !== undefined && !!own && own.id !== partyOrderId && !isCancelled(own)
  const whose = isElsewhere ? `挂在“${titleOf(place)}”` : isAnotherPartys ? '属于这桌之前的订单' : ''

  const isOrderHere = !isElsewhere || own?.table?.id === seat.table_id
  const orderId = partyOrderId ?? (isOrderHere ? own?.id : undefined)
  const lines = linesOf(held)
  const from = returnedFrom(lines)
  // An order stays at its table. Elsewhere only the goods and what was noted for them go along.
  const isLeavingOrder = !!from && from.id !== orderId
  return {
    /** Asked first, where somebody else may have wanted the goods. */
    question: whose && `这单${whose}，确定取到“${titleOf(seat)}”吗？`,
    /** Without the order, what was noted there would be lost. */
    refusal: isLeavingOrder && !own ? '订单尚未加载，请稍后再试' : '',
    /** The order that the goods join, if there is one. */
    orderId,
    lines: isLeavingOrder ? withoutOrder(lines) : lines,
    notes: [isLeavingOrder ? own?.remark : '', held.remark],
  }
}
