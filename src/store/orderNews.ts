import { onScopeDispose, ref, watch } from 'vue'
import { OrderStatus } from '@/api/codes/order'
import { store } from '.'

type Listener = (id: number, order_number?: string) => unknown
const listeners = new Set<Listener>()

/**
 * Runs when something happened to an order, here or elsewhere: it came, was paid, accepted or refunded. Ends with its
 * component. Some news name the order by its id alone.
 */
export function onOrderNews(listener: Listener) {
  listeners.add(listener)
  onScopeDispose(() => listeners.delete(listener))
}

/** In milliseconds. What one step causes reaches this window within it. */
const stepTime = 300

/**
 * For lists and boards: runs `refresh` once for whatever happens together to the orders that come or wait. What it returns
 * is called after a person's own step: that step and its news lead to one `reload`.
 */
export function onOrdersMoved(refresh: () => unknown, reload = refresh) {
  const news = ref(0)
  let afterStep: ReturnType<typeof setTimeout> | undefined
  onOrderNews(() => news.value++)
  watch([news, () => store.state.merchant.orderChannel], () => afterStep || refresh())
  onScopeDispose(() => clearTimeout(afterStep))
  return () => {
    afterStep ??= setTimeout(() => {
      afterStep = undefined
      void reload()
    }, stepTime)
  }
}

/** Who handles the shop's orders in this window: `devices/incomingOrders`, which the store can't import. */
export const orderHooks = {
  handled: (_id: number): void => {},
  pause: (_id: number): void => {},
  resume: (_id: number): void => {},
}

/** Ends the ring for an order that was handled here, without waiting for the pushed event. */
export const orderHandled = (id: number) => orderHooks.handled(id)
/** After a shop's own step. An order that was paid just now still has to be accepted. */
export const orderMoved = (id: number, status: number) => status === OrderStatus.toAccept || orderHandled(id)
/** For a dialog in which somebody decides about an order: while it is open, the order needn't ring. */
export function pauseRing(id: number) {
  orderHooks.pause(id)
  onScopeDispose(() => orderHooks.resume(id))
}

/** Tells the listeners. `devices/incomingOrders` calls it, which hears of every order. */
export function announceOrderNews(id: number, order_number?: string) {
  for (const listener of [...listeners]) void listener(id, order_number)
}
