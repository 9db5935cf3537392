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

/** Who has the duty where the browser has no locks. */
interface Lease {
  holder: string
  /** Another window asks whether the holder is still there. */
  isAsked?: boolean
}
/** In milliseconds. In a hidden window timers rest, but it hears at once what another one writes. */
const answerTime = 5000
/** So long after it was written all windows agree on who has written last. */
const settlingTime = 500

function waitForLease(shop: number, { storage, clock }: Computer, takeOver: () => void): OrderDuty {
  const key = `orders-of-shop-${shop}-duty`
  const holder = String(Math.random())
  const write = (lease: Lease) => storage.write(key, JSON.stringify(lease))
  const current = () => JSON.parse(storage.read(key) ?? 'null') as Lease | null
  const isOwn = () => current()?.holder === holder
  let held = false
  /** The lease as the last look left it. */
  let seen: string | null = null
  let stopWaiting = () => {}

  function look() {
    stopWaiting()
    const lease = current()
    const mayHold = isOwn()
    // A question that still stands has found nobody.
    const isFree = !lease || (!!lease.isAsked && storage.read(key) === seen)
    if (mayHold || isFree) write({ holder })
    else write({ ...lease, isAsked: true })
    seen = storage.read(key)
    stopWaiting = clock.after(mayHold || !isFree ? answerTime : settlingTime, look)
    const isNew = mayHold && !held
    held = mayHold
    if (isNew) takeOver()
  }
  const stopFollowing = storage.follow((changed, text) => changed === key && (!text || isOwn()) && look())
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
