import { onBeforeUnmount } from 'vue'
import { persistedKey } from '@/core/persistedKey'
import { store } from '@/store'
import type { PendingOrder } from '@/store/merchant'
import { parseSaved } from '@/store/persisted'

const pendingOrderIn = (entry: string | null) => parseSaved(entry).merchant?.pendingOrder as PendingOrder | undefined

/** The saved state is the only channel from the cashier's window to this one. */
export function followCashier() {
  function take(pending: PendingOrder | undefined) {
    if (pending) void store.dispatch('merchant/setPendingOrder', pending)
  }
  function onStorage({ key, newValue, oldValue }: StorageEvent) {
    if (key !== persistedKey) return
    const pending = pendingOrderIn(newValue)
    if (JSON.stringify(pending) !== JSON.stringify(pendingOrderIn(oldValue))) take(pending)
  }
  // The cashier may have gone on while this window was signing in.
  take(pendingOrderIn(localStorage.getItem(persistedKey)))
  window.addEventListener('storage', onStorage)
  onBeforeUnmount(() => window.removeEventListener('storage', onStorage))
}
