import { onScopeDispose, watch } from 'vue'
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

/** In milliseconds. A step's answer and its news reach this window within it, in either order. */
const stepTime = 300

/**
 * For lists and boards: runs `refresh` once for whatever happens together to the orders that come or wait. What it returns
 * is called after a person's own step: that step and its news lead to one `reload`, which it resolves after.
 */
export function onOrdersMoved(refresh: () => unknown, reload = refresh) {
  let next: { read: () => unknown; done: Promise<unknown> } | undefined

  function readSoon(read: () => unknown) {
    next ??= {
      read,
      done: new Promise((resolve) => setTimeout(resolve, stepTime)).then(() => {
        const due = next
        next = undefined
        return due?.read()
      }),
    }
    if (read === reload) next.read = reload
    return next.done
  }

  onOrderNews(() => readSoon(refresh))
  watch(
    () => store.state.merchant.orderChannel,
    () => readSoon(refresh),
  )
  onScopeDispose(() => {
    next = undefined
  })
  return () => readSoon(reload)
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
