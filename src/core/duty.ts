import type { Computer } from './computer'
import { readJson } from './storedJson'

/** What only one window of this computer does. When it closes, the next one takes over. */
export interface Duty {
  readonly held: boolean
  /** From whichever window holds it. */
  take(): void
  leave(): void
}

/** Waits for its turn, or takes it at once. Tells when this window gets the duty, and when another one takes it. */
export const claimDuty = (name: string, computer: Computer, changed: () => void, takes = false): Duty =>
  computer.locks ? waitForLock(name, computer.locks, changed, takes) : waitForLease(name, computer, changed, takes)

function waitForLock(name: string, locks: Pick<LockManager, 'request'>, changed: () => void, takes: boolean): Duty {
  let held = false
  /** Ends the latest request, granted or not. */
  let latest = new AbortController()

  function ask(steal: boolean) {
    latest.abort()
    latest = new AbortController()
    const { signal } = latest
    function hold() {
      if (signal.aborted) return
      held = true
      changed()
      return new Promise<void>((resolve) => signal.addEventListener('abort', () => resolve()))
    }
    locks.request(name, steal ? { steal } : { signal }, hold).catch(({ name: reason }: Error) => {
      if (signal.aborted) return
      // A browser may refuse locks to a page.
      if (reason !== 'AbortError') return hold()
      held = false
      ask(false)
      changed()
    })
  }
  ask(takes)
  return {
    get held() {
      return held
    },
    take: () => held || ask(true),
    leave() {
      held = false
      latest.abort()
    },
  }
}

/** Who has the duty where the browser has no locks: in pages opened over plain http. */
interface Lease {
  holder: string
  /** Another window asks whether the holder is still there. Each question is a number of its own. */
  isAsked?: number
}
/** In milliseconds. In a hidden window timers rest, but it hears at once what another one writes. */
const answerTime = 5000
/** So long after it was written all windows agree on who has written last. */
const settlingTime = 500

function waitForLease(name: string, { storage, clock }: Computer, changed: () => void, takes: boolean): Duty {
  const key = `${name}-duty`
  const holder = String(Math.random())
  const write = (lease: Lease) => storage.write(key, JSON.stringify(lease))
  const current = () => readJson<Lease>(() => storage.read(key))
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
    else if (!lease.isAsked) write({ ...lease, isAsked: Math.random() })
    seen = storage.read(key)
    stopWaiting = clock.after(mayHold || !isFree ? answerTime : settlingTime, look)
    if (mayHold === held) return
    held = mayHold
    changed()
  }
  const stopFollowing = storage.follow((written, text) => written === key && (!text || held || isOwn()) && look())
  function take() {
    write({ holder })
    look()
  }
  if (takes) take()
  else look()

  return {
    get held() {
      return held && isOwn()
    },
    take,
    leave() {
      stopWaiting()
      stopFollowing()
      held = false
      if (isOwn()) storage.remove(key)
    },
  }
}
