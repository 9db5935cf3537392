import type { Computer } from './computer'

export interface OrderDuty {
  readonly held: boolean
  leave(): void
}

/**
 * Several windows may show the same shop, but only one of them prints, accepts and rings. When it closes, the next takes
 * over.
 */
export const claimDuty = (shop: number, computer: Computer, takeOver: () => void): OrderDuty =>
  computer.locks ? waitForLock(shop, computer.locks, takeOver) : waitForLease(shop, computer, takeOver)

function waitForLock(shop: number, locks: NonNullable<Computer['locks']>, takeOver: () => void): OrderDuty {
  let held = false
  const waiting = new AbortController()
  let release = () => waiting.abort()
  function hold() {
    if (waiting.signal.aborted) return
    held = true
    takeOver()
    return new Promise<void>((resolve) => (release = resolve))
  }
  // A browser may refuse locks to a page.
  locks.request(`orders-of-shop-${shop}`, { signal: waiting.signal }, hold).catch(hold)
  return {
    get held() {
      return held
    },
    leave() {
      held = false
      release()
    },
  }
}

/** Who has the duty where the browser has no locks, and until when (ms) unless it is prolonged. */
interface Lease {
  holder: string
  until: number
}
/** In milliseconds. In a hidden window a timer may run once a minute. */
const leaseTime = 100_000
const renewalTime = 5000
/** So long after it was written all windows agree on who has written last. */
const settlingTime = 500

function waitForLease(shop: number, { storage, clock }: Computer, takeOver: () => void): OrderDuty {
  const key = `orders-of-shop-${shop}-duty`
  const holder = String(Math.random())
  const current = () => JSON.parse(storage.read(key) ?? 'null') as Lease | null
  const isOwn = () => current()?.holder === holder
  let held = false
  let stopWaiting = () => {}

  function look() {
    stopWaiting()
    const mayHold = isOwn()
    const isFree = (current()?.until ?? 0) < clock.now()
    if (mayHold || isFree)
      storage.write(key, JSON.stringify({ holder, until: clock.now() + leaseTime } satisfies Lease))
    stopWaiting = clock.after(mayHold || !isFree ? renewalTime : settlingTime, look)
    const isNew = mayHold && !held
    held = mayHold
    if (isNew) takeOver()
  }
  const stopFollowing = storage.follow((changed, text) => changed === key && !text && look())
  look()

  return {
    get held() {
      return held && isOwn()
    },
    leave() {
      stopWaiting()
      stopFollowing()
      held = false
      if (isOwn()) storage.remove(key)
    },
  }
}
