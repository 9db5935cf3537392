import { readJson } from './storedJson'

/** Entries whose names begin so give way when the browser's storage is full, once their record has a `time` (ms). */
export const draftPrefix = 'Zozadize-Draft '
export const orderPrefix = 'orders-of-shop-'

function fits(name: string, text: string) {
  try {
    localStorage.setItem(name, text)
    return true
  } catch {
    return false
  }
}

/** The oldest entries go, if that is enough. */
function makeRoom(size: number) {
  const spare = Object.keys(localStorage)
    .filter((name) => name.startsWith(draftPrefix) || name.startsWith(orderPrefix))
    .map((name) => ({ name, time: readJson<{ time?: number }>(() => localStorage.getItem(name), {}).time }))
    .filter(({ time }) => time)
    .sort((one, other) => one.time! - other.time!)
  const removed: string[] = []
  for (const { name } of spare) {
    if (size <= 0) break
    size -= localStorage.getItem(name)!.length
    removed.push(name)
  }
  if (size <= 0) for (const name of removed) localStorage.removeItem(name)
}

/** Returns whether there was room for it. */
export function storeText(name: string, text: string): boolean {
  if (fits(name, text)) return true
  try {
    makeRoom(text.length)
  } catch {
    // The browser forbids it.
  }
  return fits(name, text)
}
