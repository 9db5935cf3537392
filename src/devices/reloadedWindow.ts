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

/** `isOnDuty`: also for the next window of a shop's own people, should the program be started again. */
export function leaveToReload(handover: Handover, isOnDuty: boolean) {
  const left = JSON.stringify({ ...handover, leftAt: Date.now() })
  try {
    sessionStorage.setItem(storageKey, left)
    // A program or browser that is started again begins without its session.
    if (isOnDuty) localStorage.setItem(`${storageKey}:${handover.shop}`, left)
  } catch (error) {
    console.warn('[订单]', error)
  }
}

export function takeFromReload(shop: number): Handover | undefined {
  try {
    const ofShop = `${storageKey}:${shop}`
    const text = sessionStorage.getItem(storageKey) ?? localStorage.getItem(ofShop)
    const left = JSON.parse(text ?? 'null') as (Handover & { leftAt: number }) | null
    // A window that is duplicated later has this storage, too.
    sessionStorage.removeItem(storageKey)
    localStorage.removeItem(ofShop)
    return left?.shop === shop && Date.now() - left.leftAt < longestReload ? left : undefined
  } catch {
    return undefined
  }
}
