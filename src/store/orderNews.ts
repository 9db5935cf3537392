import { onScopeDispose } from 'vue'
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

/** Somebody handles the order: it needn't ring any more, not even until the news of it arrives. */
export const silenceOrder = (id: number) => void store.dispatch('merchant/setOrderChannel', { mode: 'remove', id })

/** For what hears of it. */
export function announceOrderNews(id: number, order_number?: string) {
  for (const listener of [...listeners]) void listener(id, order_number)
}
