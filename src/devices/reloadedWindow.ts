/** What a window knows of its shop's orders and leaves to itself when it is reloaded: orders come meanwhile, too. */
interface Handover {
  shop: number
  /** Since when (ms) the window shows the shop, and until when it heard of orders. */
  openedAt: number
  heardUntil: number
  /** The orders that have come here, those that were printed here, and those that ring until somebody handles them. */
  known: number[]
  printed: number[]
  ringing: number[]
}

const storageKey = 'incoming-orders'
/** A window that was away for longer (ms) begins anew. */
const longestReload = 10 * 60_000

export function leaveToReload(handover: Handover) {
  try {
    sessionStorage.setItem(storageKey, JSON.stringify({ ...handover, leftAt: Date.now() }))
  } catch (error) {
    console.warn('[订单]', error)
  }
}

export function takeFromReload(shop: number): Handover | undefined {
  try {
    const left = JSON.parse(sessionStorage.getItem(storageKey) ?? 'null') as (Handover & { leftAt: number }) | null
    // A window that is duplicated later has this storage, too.
    sessionStorage.removeItem(storageKey)
    return left?.shop === shop && Date.now() - left.leftAt < longestReload ? left : undefined
  } catch {
    return undefined
  }
}
