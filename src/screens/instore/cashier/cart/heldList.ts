import { fetchOrder } from '@/api/OrderApi'
import { actOnAll, isActingOn } from '@/core/action'
import { thisComputer } from '@/core/computer'
import { notifyWarning } from '@/core/notice'
import { store } from '@/store'
import type { AwaitOrder } from '@/store/merchant'
import { ownIdOf } from './cartLines'

type HeldId = Pick<AwaitOrder, 'await_id'>

/** The shop's held orders, with the open cart of each window. */
export const heldOrders = () => store.state.merchant.awaitOrderList
export const storeHeld = (orders: AwaitOrder[]) => void store.dispatch('merchant/setAwaitOrderList', orders)
export const removeHeld = (...removed: HeldId[]) =>
  storeHeld(heldOrders().filter(({ await_id }) => !removed.some((one) => one.await_id === await_id)))

/** Names a cart while it is being ordered. Whoever has left the cashier finds it among the held ones until then. */
const cartOf = ({ await_id }: HeldId) => `cart:${await_id}`

/** Until `order` ends, no window takes the cart back or deletes it. */
export function whileOrdering(cart: HeldId, order: () => Promise<unknown>) {
  const name = cartOf(cart)
  return actOnAll([name], () => {
    const end = order()
    // The order doesn't wait for the lock, which a browser may refuse.
    thisComputer()
      .locks?.request(name, () => end)
      .catch(() => {})
    return end
  })
}
/** In whatever window. Pages opened over plain http have no locks, and know only their own. */
export async function isBeingOrdered(held: HeldId) {
  if (isActingOn(cartOf(held))) return true
  const { locks } = thisComputer()
  const isFree = locks?.request(cartOf(held), { ifAvailable: true }, (lock) => !!lock).catch(() => true)
  return (await isFree) === false
}

/** Without those that are being ordered: they would come back under another name, and could be ordered again. */
export async function deleteHeld(chosen: readonly AwaitOrder[]) {
  const areOrdered = await Promise.all(chosen.map(isBeingOrdered))
  removeHeld(...chosen.filter((_one, index) => !areOrdered[index]))
  if (areOrdered.includes(true)) notifyWarning('这单正在下单，请稍候')
}

export async function readOwnOrder(held: AwaitOrder) {
  const id = ownIdOf(held)
  return id ? (await fetchOrder({ id }))?.item : undefined
}
