import { inject, nextTick, onActivated, onDeactivated, type InjectionKey } from 'vue'
import type { LocationQueryRaw, Router } from 'vue-router'
import { onConnectedAgain } from './connection'

/** Provided by the frame to everything inside a screen. */
export const dropKeptCopyKey: InjectionKey<() => void> = Symbol('dropKeptCopy')

/**
 * For an editor that has saved: call the result, and the next visit creates the screen anew. What is shown stays
 * until the user leaves. `RecordForm` does this for a form that stands on the page.
 */
export const useDropKeptCopy = () => inject(dropKeptCopyKey, () => {})

/**
 * Runs when what the screen shows may be old: the user returns to its tab, or the realtime connection is back while it is
 * shown. Give `whenConnected` for the second case, in which nothing may move under the pointer.
 */
export function onShownAgain(callback: () => unknown, whenConnected = callback) {
  let isHidden = false
  onDeactivated(() => {
    isHidden = true
  })
  onActivated(() => {
    if (isHidden) callback()
    isHidden = false
  })
  onConnectedAgain(() => isHidden || whenConnected())
}

let ownQueryChanges = 0
export const isChangingOwnQuery = () => ownQueryChanges > 0

/** Changes the shown screen's query without replacing a `noCache` screen, as when a new record has got its id. */
export async function replaceOwnQuery(router: Router, query: LocationQueryRaw) {
  ownQueryChanges++
  try {
    await router.replace({ query })
    // Only now the router asks where to scroll.
    await nextTick()
  } finally {
    ownQueryChanges--
  }
}
