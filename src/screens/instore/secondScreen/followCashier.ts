import { onBeforeUnmount } from 'vue'
import { persistedKey } from '@/core/persistedKey'
import { store } from '@/store'
import type { PendingOrder } from '@/store/merchant'
import { parseSaved, readSaved } from '@/store/persisted'

type Saved = ReturnType<typeof parseSaved>

/** The saved state is the only channel from the cashier's window to this one. Other windows may sell for other shops. */
export function followCashier() {
  const pendingOrderIn = ({ shops }: Saved) =>
    (shops?.[store.state.merchant.merchantId] as { pendingOrder?: PendingOrder } | undefined)?.pendingOrder

  /** Phone orders and payments change what a cashier behind another one shows, too. */
  const isBehind = ({ shownAt = 0 }: PendingOrder) => shownAt < (store.state.merchant.pendingOrder.shownAt ?? 0)
  function take(pending: PendingOrder | undefined) {
    if (pending && !isBehind(pending)) void store.dispatch('merchant/setPendingOrder', pending)
  }
  function onStorage({ key, newValue, oldValue }: StorageEvent) {
    if (key !== persistedKey) return
    const pending = pendingOrderIn(parseSaved(newValue))
    if (JSON.stringify(pending) !== JSON.stringify(pendingOrderIn(parseSaved(oldValue)))) take(pending)
  }
  // The cashier may have gone on while this window was signing in.
  take(pendingOrderIn(readSaved()))
  window.addEventListener('storage', onStorage)
  onBeforeUnmount(() => window.removeEventListener('storage', onStorage))
}
