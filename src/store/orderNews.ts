import { onScopeDispose } from 'vue'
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

/** Somebody looks after the order: it needn't ring any more in this window. */
export const silenceOrder = (id: number) => void store.dispatch('merchant/setOrderChannel', { mode: 'remove', id })

interface Handled {
  shop: number
  id: number
}
const otherWindows = 'BroadcastChannel' in globalThis ? new BroadcastChannel('handled-orders') : undefined

/** Somebody has handled the order: it rings nowhere any more, not even until the news of it arrives, which a cut holds up. */
export function orderHandled(id: number, shop = store.state.merchant.merchantId) {
  silenceOrder(id)
  otherWindows?.postMessage({ shop, id } satisfies Handled)
}
/** After a shop's own step. An order that was paid just now still has to be accepted, and rings on in the other windows. */
export const orderMoved = (id: number, status: number) =>
  status === OrderStatus.toAccept ? silenceOrder(id) : orderHandled(id)
export const onHandledElsewhere = (listener: (handled: Handled) => unknown) =>
  otherWindows?.addEventListener('message', ({ data }: MessageEvent<Handled>) => listener(data))

/** For what hears of it. */
export function announceOrderNews(id: number, order_number?: string) {
  for (const listener of [...listeners]) void listener(id, order_number)
}
