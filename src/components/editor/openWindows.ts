import { randomId } from '@/core/tools'

/** Others learn by the name of a window whether it is still open. */
const locks = globalThis.navigator?.locks
const lockOf = (name: string) => `drafts-${name}`

/** How long (ms) a window may take to say that it is open, or to close. */
const answerTime = 300
// Windows opened over plain http have no locks: they ask each other.
const channel = locks || !('BroadcastChannel' in globalThis) ? undefined : new BroadcastChannel('drafts')

const nameKey = 'drafts-window'
/** What a window wrote is still its own after it was loaded anew. */
export const windowName = nameLeft() || randomId(8)
void locks?.request(lockOf(windowName), () => new Promise(() => {}))
channel?.addEventListener('message', ({ data }) => data === `${windowName}?` && channel.postMessage(windowName))
globalThis.addEventListener?.('pagehide', () => nameLeft(windowName))

/**
 * Returns the name that the last page of this window left, and leaves one for the next. Only on leaving: windows opened
 * from here begin with this storage.
 */
function nameLeft(next = ''): string | null {
  // A frame shares the storage of its window.
  if (globalThis.parent !== globalThis.self) return null
  try {
    const left = sessionStorage.getItem(nameKey)
    sessionStorage.setItem(nameKey, next)
    return left
  } catch {
    return null
  }
}

export async function isWindowOpen(name: string): Promise<boolean> {
  if (locks) {
    // Shared, so that windows which ask at once don't take each other for the one they ask for.
    const isFree = (options: LockOptions) =>
      locks.request(lockOf(name), { ...options, mode: 'shared' }, (lock) => !!lock).catch(() => false)
    // On a busy computer the time to close can pass before an answer is looked at, so the first one has no limit.
    return !(await isFree({ ifAvailable: true })) && !(await isFree({ signal: AbortSignal.timeout(answerTime) }))
  }
  return new Promise((resolve) => {
    const hear = ({ data }: MessageEvent<string>) => data === name && settle(true)
    const settle = (isOpen: boolean) => {
      channel?.removeEventListener('message', hear)
      resolve(isOpen)
    }
    channel?.addEventListener('message', hear)
    channel?.postMessage(`${name}?`)
    setTimeout(() => settle(false), answerTime)
  })
}
