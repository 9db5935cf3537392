import { getCurrentScope, onScopeDispose, ref, shallowRef } from 'vue'

/** The realtime connection has been down for more than a moment. */
export const isConnectionLost = ref(false)
/** Counts the connections of this window. What is pushed before the first one or between two of them never arrives. */
export const connectionCount = ref(0)
/**
 * Nothing that was pushed between these moments (ms) can have been missed: from the latest connection to its last sign of
 * life.
 */
export const heardPeriod = shallowRef<{ since: number; until: number }>()

const listeners = new Set<() => unknown>()

/**
 * Runs when the realtime connection is back after a drop, or has kept a new window waiting: read what may have changed.
 * Inside a component it ends by itself; elsewhere call what it returns.
 */
export function onConnectedAgain(listener: () => unknown): () => void {
  listeners.add(listener)
  const stop = () => void listeners.delete(listener)
  if (getCurrentScope()) onScopeDispose(stop)
  return stop
}

/** No answer came in time, or the connection dropped: nobody knows whether the message arrived. */
export class NoAnswerError extends Error {}

/** For the connection itself. */
export function announceConnectedAgain() {
  for (const listener of [...listeners]) void listener()
}
