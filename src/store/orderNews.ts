import { onScopeDispose } from 'vue'

type Listener = (id: number) => unknown
const listeners = new Set<Listener>()

/**
 * Runs when something happened to an order, here or elsewhere: it came, was paid, accepted or refunded. Ends with its
 * component.
 */
export function onOrderNews(listener: Listener) {
  listeners.add(listener)
  onScopeDispose(() => listeners.delete(listener))
}

/** For what hears of it. */
export function announceOrderNews(id: number) {
  for (const listener of [...listeners]) void listener(id)
}
