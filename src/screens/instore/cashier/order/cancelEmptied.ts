import { cancelOrder, fetchOrder, type Order } from '@/api/OrderApi'
import { OrderStatus } from '@/api/codes/order'
import { ifPossible } from '@/core/request'
import { store } from '@/store'
import { ownIdOf } from '../cart/cartLines'
import { isEmptied } from './orderedLines'

const isUnwanted = (order: Order) => order.status === OrderStatus.toPay && !order.pay_at && isEmptied(order)

/** For a guest who has given back every dish. His order would wait to be paid until somebody cancels it. */
export async function cancelEmptied(order: Order) {
  const { id } = order
  const isHeld = store.state.merchant.awaitOrderList.some((held) => ownIdOf(held) === id)
  if (isHeld || !isUnwanted(order)) return
  // He may have ordered by phone.
  const latest = (await ifPossible(fetchOrder({ id })))?.item
  if (latest && isUnwanted(latest)) await ifPossible(cancelOrder({ id, reason: '商品已退回' }))
}
