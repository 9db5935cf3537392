/** Each page of this browser has a name, by which others learn whether it is still open. */
const locks = globalThis.navigator?.locks
const lockOf = (page: string) => `drafts-${page}`

/** How long (ms) a page may take to say that it is open, or to close. */
const answerTime = 300
// Pages opened over plain http have no locks: they ask each other.
const channel = locks || !('BroadcastChannel' in globalThis) ? undefined : new BroadcastChannel('drafts')

const formerKey = 'drafts-page'
/**
 * Opens a page under its name. Returns the one that this window had before it was loaded anew: its texts are still this
 * window's. That name is told only on leaving: windows opened from here begin with this storage.
 */
export function openPage(page: string): string | undefined {
  const former = tellSuccessor()
  for (const name of [page, former]) if (name) keepOpen(name)
  globalThis.addEventListener?.('pagehide', () => tellSuccessor(page))
  return former
}

function keepOpen(page: string) {
  void locks?.request(lockOf(page), () => new Promise(() => {}))
  channel?.addEventListener('message', ({ data }) => data === `${page}?` && channel.postMessage(page))
}

/** Leaves the name for the next page of this window, and returns what the last one has left. */
function tellSuccessor(page = ''): string | undefined {
  try {
    const former = sessionStorage.getItem(formerKey)
    sessionStorage.setItem(formerKey, page)
    return former || undefined
  } catch {
    return undefined
  }
}

export async function isPageOpen(page: string): Promise<boolean> {
  if (locks) {
    // Shared, so that windows which ask at once don't take each other for the page.
    const isFree = (options: LockOptions) =>
      locks.request(lockOf(page), { ...options, mode: 'shared' }, (lock) => !!lock).catch(() => false)
    // On a busy computer the time to close can pass before an answer is looked at, so the first one has no limit.
    return !(await isFree({ ifAvailable: true })) && !(await isFree({ signal: AbortSignal.timeout(answerTime) }))
  }
  return new Promise((resolve) => {
    const hear = ({ data }: MessageEvent<string>) => data === page && settle(true)
    const settle = (isOpen: boolean) => {
      channel?.removeEventListener('message', hear)
      resolve(isOpen)
    }
    channel?.addEventListener('message', hear)
    channel?.postMessage(`${page}?`)
    setTimeout(() => settle(false), answerTime)
  })
}
