/** A deep copy, dates included. Reactive objects become plain ones. */
export function deepClone<Value extends object>(value: Value): Value {
  if (!value && typeof value !== 'object') throw new Error('error arguments')
  return cloned(value) as Value
}
function cloned(value: unknown): unknown {
  if (value === null || typeof value !== 'object') return value
  if (value instanceof Date) return new Date(value)
  if (Array.isArray(value)) return value.map(cloned)
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, cloned(field)]))
}

/** A copy without the items and fields that are null. */
export function removeNulls<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.filter((item) => item !== null).map((item) => removeNulls(item)) as Value
  if (value === null || typeof value !== 'object') return value
  return Object.fromEntries(
    Object.entries(value)
      .filter(([, field]) => field !== null)
      .map(([key, field]) => [key, removeNulls(field)]),
  ) as Value
}

/** "rgb(255, 0, 16)" as "#ff0010". */
export function rgbToHex(colour: string): string {
  const channels = colour
    .slice(colour.indexOf('(') + 1)
    .split(',')
    .slice(0, 3)
  return '#' + channels.map((channel) => Number.parseInt(channel, 10).toString(16).padStart(2, '0')).join('')
}

export const sleep = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

const timeSlice = 12
/** Keeps the page responsive during long work: await the returned function between small steps. */
export function createTimeSlicer() {
  let since = performance.now()
  return async () => {
    if (performance.now() - since < timeSlice) return
    await sleep(0)
    since = performance.now()
  }
}

/** Runs once, `wait` milliseconds after the last call of a burst. */
export function debounce<Args extends unknown[]>(run: (...args: Args) => void, wait: number) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (...args: Args) => {
    clearTimeout(timer)
    timer = setTimeout(() => run(...args), wait)
  }
}

/** One run at a time: any number of calls during a run lead to one more after it. */
export function mergeCalls(run: () => Promise<void>) {
  let isRunning = false
  let isCalled = false
  return async () => {
    isCalled = true
    if (isRunning) return
    isRunning = true
    try {
      while (isCalled) {
        isCalled = false
        await run()
      }
    } finally {
      isRunning = false
    }
  }
}

/**
 * Callers in the same run of code share one answer, as a form and a list of one record whose screen opens. It is asked for
 * at the end of that run.
 */
export function readTogether<Answer>(read: () => Promise<Answer>) {
  let asked: Promise<Answer> | undefined
  async function ask() {
    await Promise.resolve()
    asked = undefined
    return read()
  }
  return () => (asked ??= ask())
}

export const isExternal = (path: string) => /^(https?:|mailto:|tel:)/.test(path)
export const validMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)

const alphabet = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz'

// Drawn ahead, since each call is slow: an import of 2,000 goods makes 100,000 characters.
const randomBytes = new Uint8Array(1024)
let bytesLeft = 0
function randomByte(): number {
  if (!bytesLeft) bytesLeft = crypto.getRandomValues(randomBytes).length
  return randomBytes[--bytesLeft]!
}

/** Random characters, the first of them "u" unless `prefixU` is off. Length 0 gives the layout of a UUID. */
export function randomId(length = 32, prefixU = true, radix = alphabet.length): string {
  const draw = (choices: string) => {
    // Rejection sampling: a plain modulo would favour the first characters.
    const limit = 256 - (256 % choices.length)
    for (;;) {
      const byte = randomByte()
      if (byte < limit) return choices[byte % choices.length]!
    }
  }
  const hexadecimal = alphabet.slice(0, 16)
  const id =
    length > 0
      ? Array.from({ length }, () => draw(alphabet.slice(0, radix))).join('')
      : 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) => draw(place === 'x' ? hexadecimal : '89AB'))
  return prefixU ? 'u' + id.slice(1) : id
}
