import { onActivated, onBeforeUnmount, onDeactivated, onMounted, onScopeDispose } from 'vue'

/** A hand-held scanner types its code much faster than a person, and ends it with Enter. In milliseconds. */
const longestGap = 96
const longestGapBeforeEnter = 30

const enter = 13
const arrows = [37, 38, 39, 40]
const withoutText = /^(Control|Meta|Alt|Shift|F([1-9]|1[0-2]))$/

type Key = Pick<KeyboardEvent, 'key' | 'keyCode' | 'metaKey' | 'timeStamp'>

const typesNothing = ({ key, keyCode, metaKey }: Key) => metaKey || arrows.includes(keyCode) || withoutText.test(key)

/** Tells scanned codes from typing. Each key goes through `press`, which gives the code that it completes. */
export function createScanCapture() {
  let scanned = ''
  let last: number | undefined
  /** A key that came too late for the code before it may be the first of the next one. */
  let left = ''

  return function press(pressed: Key): string | undefined {
    if (typesNothing(pressed)) return undefined
    const { key, keyCode, timeStamp: now } = pressed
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

/** Whether a key is meant for a text field, or types nothing. */
export const isIgnoredKey = (event: KeyboardEvent) => takesText(event.target) || typesNothing(event)

/** Listens to the keys of the whole window while the component is shown. */
export function useWindowKeys(listener: (event: KeyboardEvent) => void, capture = false) {
  const listen = () => window.addEventListener('keydown', listener, capture)
  const rest = () => window.removeEventListener('keydown', listener, capture)
  onMounted(listen)
  onActivated(listen)
  onDeactivated(rest)
  onBeforeUnmount(rest)
}

/** No code belongs into a number: the focus was only left there before the scan. */
const takesNumbers = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && ['decimal', 'numeric'].includes(target.inputMode)

function rememberField(field: HTMLInputElement) {
  const { value } = field
  return () => {
    field.value = value
    field.dispatchEvent(new Event('input', { bubbles: true }))
    // While it has the focus, a quantity shows what was typed and not what the scan makes of it, and the next scan would put
    // that back. No scan changes the fields of a dialog, where people go on typing.
    if (!field.closest('[role="dialog"]')) field.blur()
  }
}

const typingPads = new Set<() => () => void>()
/**
 * For what types without a field, such as a number pad. `remember` gives a function that puts back what stands there now:
 * it runs when the keys typed since turn out to be a scan.
 */
export function useScanFreeTyping(remember: () => () => void) {
  typingPads.add(remember)
  onScopeDispose(() => typingPads.delete(remember))
}

/**
 * Hands every scanned code to `read` while the screen is shown, wherever the focus is but in a field for text. Until its
 * end a code looks like typing: number fields and pads take its digits, and then get back what they had.
 */
export function useScanner(read: (code: string) => void) {
  const press = createScanCapture()
  let lastKeyTime = -Infinity
  let undoTyping: (() => void)[] = []

  function handleScanKeydown(event: KeyboardEvent) {
    const field = takesNumbers(event.target) ? event.target : undefined
    if (field ? typesNothing(event) : isIgnoredKey(event)) return
    if (event.timeStamp - lastKeyTime > longestGap)
      undoTyping = [...[...typingPads].map((remember) => remember()), ...(field ? [rememberField(field)] : [])]
    lastKeyTime = event.timeStamp
    const code = press(event)
    if (code === undefined) return
    // The scanner's Enter would press the button that has the focus.
    event.preventDefault()
    event.stopPropagation()
    lastKeyTime = -Infinity
    for (const undo of undoTyping) undo()
    read(code.replace(/[\r\n]/g, '').trim())
  }
  useWindowKeys(handleScanKeydown, true)
}

/** The last value of a parameter in a scanned link, up to the next "&". A malformed escape stays as it is. */
export function readScannedValue(scanned: string, namePattern: string): string | undefined {
  const value = scanned.match(new RegExp(`.*${namePattern}=([^&]*)`, 'is'))?.[1]?.replaceAll('+', ' ')
  try {
    return value && decodeURIComponent(value)
  } catch {
    return value
  }
}

/** A member's code, bare or in a link; nothing for any other text. */
export const readMemberCode = (scanned: string) =>
  /^02\d{16}$/.test(scanned) ? scanned : readScannedValue(scanned, 'member_code') || undefined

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
