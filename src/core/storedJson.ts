type Text = string | null | undefined

/**
 * What a JSON text holds. One that is missing or broken, or holds something else than a record or list like the fallback,
 * counts as missing, and so does a storage that is forbidden.
 */
export function readJson<Value extends object>(read: () => Text, fallback: Value): Value
export function readJson<Value extends object>(read: () => Text): Value | undefined
export function readJson(read: () => Text, fallback?: object): object | undefined {
  try {
    const value: unknown = JSON.parse(read() ?? 'null')
    const isAlike = !!value && typeof value === 'object' && Array.isArray(value) === Array.isArray(fallback)
    return isAlike ? value : fallback
  } catch {
    return fallback
  }
}

/**
 * Keeps something for this window alone, also over a reload; nothing in place of a value forgets it. Where the storage is full
 * or forbidden, the window goes on without.
 */
export function keepInWindow(key: string, value?: object) {
  try {
    if (value) sessionStorage.setItem(key, JSON.stringify(value))
    else sessionStorage.removeItem(key)
  } catch (error) {
    console.warn('[存储]', error)
  }
}
