import { onActivated, onBeforeUnmount, onDeactivated, onMounted } from 'vue'

/** A hand-held scanner types its code much faster than a person, and ends it with Enter. In milliseconds. */
const longestGap = 96
const longestGapBeforeEnter = 30

const enter = 13
const arrows = [37, 38, 39, 40]
const withoutText = /^(Control|Meta|Alt|Shift|F([1-9]|1[0-2]))$/

type Key = Pick<KeyboardEvent, 'key' | 'keyCode' | 'metaKey' | 'timeStamp'>

/** Tells scanned codes from typing. Each key goes through `press`, which gives the code that it completes. */
export function createScanCapture() {
  let scanned = ''
  let last: number | undefined
  /** A key that came too late for the code before it may be the first of the next one. */
  let left = ''

  return function press({ key, keyCode, metaKey, timeStamp: now }: Key): string | undefined {
    if (metaKey || arrows.includes(keyCode) || withoutText.test(key)) return undefined
    if (keyCode === enter && scanned && now - last! <= longestGapBeforeEnter) {
      const code = scanned
      scanned = left = ''
      last = undefined
      return code
    }
    const text = key || String.fromCharCode(keyCode)
    if (last === undefined) scanned = text
    else if (now - last <= longestGap) {
      scanned += left + text
      left = ''
    } else {
      scanned = ''
      left = text
    }
    last = now
  }
}

const otherInputs = ['button', 'checkbox', 'color', 'file', 'image', 'radio', 'range', 'reset', 'submit']

/** Whether a person types there. */
function takesText(target: EventTarget | null): boolean {
  if (target instanceof HTMLInputElement) return !target.readOnly && !otherInputs.includes(target.type)
  return target instanceof HTMLTextAreaElement
    ? !target.readOnly
    : target instanceof HTMLElement && target.isContentEditable
}

/** Hands every scanned code to `read` while the screen is shown, wherever the focus is but in a text field. */
export function useScanner(read: (code: string) => void) {
  const press = createScanCapture()
  function handleScanKeydown(event: KeyboardEvent) {
    if (takesText(event.target)) return
    const code = press(event)
    if (code === undefined) return
    // The scanner's Enter would press the button that has the focus.
    event.preventDefault()
    event.stopPropagation()
    read(code)
  }
  const listen = () => window.addEventListener('keydown', handleScanKeydown, true)
  const rest = () => window.removeEventListener('keydown', handleScanKeydown, true)
  onMounted(listen)
  onActivated(listen)
  onDeactivated(rest)
  onBeforeUnmount(rest)
}

export interface ScannedOrder {
  order_number?: string
  code?: string
}

/** What an order's code carries, as in the query of a link: its number, its pick-up code, both or neither. Nothing for a code that can't be read. */
export function readOrderCode(scanned: string): ScannedOrder | undefined {
  const part = (name: string) => {
    const value = scanned.match(new RegExp(`.*${name}=([^&]*)`, 'is'))?.[1]
    return value === undefined ? undefined : decodeURIComponent(value.replaceAll('+', ' '))
  }
  try {
    const [order_number, code] = [part('order_number'), part('code')]
    return { ...(order_number !== undefined && { order_number }), ...(code !== undefined && { code }) }
  } catch {
    return undefined
  }
}
