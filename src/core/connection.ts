import { getCurrentScope, onScopeDispose, ref } from 'vue'

/** The realtime connection has been down for more than a moment. */
export const isConnectionLost = ref(false)
/** Counts the connections of this window. What is pushed before the first one or between two of them never arrives. */
export const connectionCount = ref(0)
/** Until when (ms) nothing that is pushed can have been missed: the last sign of life, or the time since which one is waited for. */
export const heardUntil = ref(0)

type Listener = (downSince: number) => unknown
const listeners = new Set<Listener>()

/**
 * Runs when the realtime connection is back after a drop, or has kept a new window waiting. What was pushed since `downSince` (ms) never arrived: read it.
 * Inside a component it ends by itself; elsewhere call what it returns.
 */
export function onConnectedAgain(listener: Listener): () => void {
  listeners.add(listener)
  const stop = () => void listeners.delete(listener)
  if (getCurrentScope()) onScopeDispose(stop)
  return stop
}

/** No answer came in time, or the connection dropped: nobody knows whether the message arrived. */
export class NoAnswerError extends Error {}

/** For the connection itself. */
export function announceConnectedAgain(downSince: number) {
  for (const listener of [...listeners]) void listener(downSince)
}
