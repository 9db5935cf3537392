import { storeText } from './fullStorage'
import { notifyLasting } from './notice'

/** What its windows share with each other. */
export interface SharedStorage {
  keys(): string[]
  read(key: string): string | null
  write(key: string, text: string): void
  remove(key: string): void
  /** Calls back when another window has written or removed something. Returns how to end that. */
  follow(listener: (key: string, text: string | null) => void): () => void
}

/** In milliseconds. */
export interface Clock {
  now(): number
  /** Returns how to call it off. */
  after(delay: number, run: () => void): () => void
}

/** The computer as one of its windows sees it. */
export interface Computer {
  storage: SharedStorage
  clock: Clock
  /** Missing in pages opened over plain http. */
  locks?: Pick<LockManager, 'request'>
}

/** For what isn't to be kept, and where the browser keeps nothing. */
export function createMemory(): SharedStorage {
  const texts = new Map<string, string>()
  return {
    keys: () => [...texts.keys()],
    read: (key) => texts.get(key) ?? null,
    write: (key, text) => void texts.set(key, text),
    remove: (key) => void texts.delete(key),
    follow: () => () => {},
  }
}

/** What this window alone knows while the storage is full. */
const unsaved = createMemory()
const fullNotice = '浏览器存储空间已满，请勿刷新或关闭此窗口，以免丢失挂单或重复打印小票'
let closeWarning: (() => void) | undefined
function forgetUnsaved(key: string) {
  unsaved.remove(key)
  if (unsaved.keys().length) return
  closeWarning?.()
  closeWarning = undefined
}

const browserStorage: SharedStorage = {
  keys: () => [...new Set([...Object.keys(localStorage), ...unsaved.keys()])],
  read: (key) => unsaved.read(key) ?? localStorage.getItem(key),
  write(key, text) {
    if (storeText(key, text)) {
      forgetUnsaved(key)
      // There is room again.
      const [left] = unsaved.keys()
      if (left) browserStorage.write(left, unsaved.read(left)!)
    } else {
      if (!unsaved.keys().length) closeWarning = notifyLasting(fullNotice)
      unsaved.write(key, text)
    }
  },
  remove(key) {
    forgetUnsaved(key)
    localStorage.removeItem(key)
  },
  follow(listener) {
    const hear = ({ key, newValue }: StorageEvent) => key && listener(key, newValue)
    window.addEventListener('storage', hear)
    return () => window.removeEventListener('storage', hear)
  },
}

function hasStorage() {
  try {
    return !!localStorage
  } catch {
    return false
  }
}

const clock: Clock = {
  now: () => Date.now(),
  after(delay, run) {
    const timer = setTimeout(run, delay)
    return () => clearTimeout(timer)
  },
}

const ownMemory = createMemory()
export const thisComputer = (): Computer => ({
  storage: hasStorage() ? browserStorage : ownMemory,
  clock,
  locks: navigator.locks,
})

/** For a window that shares nothing with others. */
export const ownComputer = (): Computer => ({ storage: createMemory(), clock })
