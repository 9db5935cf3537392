/** A click at the place of the one before it, within this time (ms), may hit what that one brought up. */
export const clickGuardTime = 500
/** A label's click reaches its input within this time (ms). */
const passOnTime = 20
/** How far the pointer may drift between two clicks and still be at the same place (px). */
const samePlaceRadius = 8

interface Click {
  event: MouseEvent
  time: number
  x: number
  y: number
  control: Element | null
  isByKey: boolean
  /** Decided when it first asked to act. */
  admitted?: boolean
  /** The back end refused what it did. */
  refused?: boolean
}

/** Enter or Space: they click a button, confirm a field or answer a box. */
interface Press {
  control: Element | null
  time: number
  /** The key is held down, and repeats by itself. */
  isHeld: boolean
}

let lastPress: Press | undefined
let pressBefore: Press | undefined
let lastClick: Click | undefined
/** The click before it, if that was at the same place. */
let clickBefore: Click | undefined
/** The latest click that acted, while the pointer stays where it was. */
let actingClick: Click | undefined

const controls = 'button, a, .el-switch'

/** A label passes its click on to its input: both are one control. */
function controlOf({ target }: Event) {
  if (!(target instanceof Element)) return null
  return target.closest(controls) ?? target.closest('label')?.control ?? target
}

const isSamePlace = (one: Click, other: Click) => Math.hypot(one.x - other.x, one.y - other.y) <= samePlaceRadius

/** Whether a label's click has reached its input. Two quick clicks on one control are no such thing. */
const isPassedOn = ({ target, timeStamp }: MouseEvent, { control, event, time }: Click) =>
  target instanceof HTMLInputElement && target === control && target !== event.target && timeStamp - time < passOnTime

function recordClick(event: MouseEvent) {
  const control = controlOf(event)
  if (lastClick && isPassedOn(event, lastClick)) {
    lastClick.event = event
    return
  }
  // A press by keyboard has no pointer: its place is the control's.
  const isByKey = event.detail === 0
  const box = isByKey ? control?.getBoundingClientRect() : undefined
  const [x, y] = box ? [box.x, box.y] : [event.clientX, event.clientY]
  const click: Click = { event, time: event.timeStamp, x, y, control, isByKey }
  // What a click was kept from doing has brought nothing up.
  if (lastClick?.admitted !== false) clickBefore = lastClick
  if (clickBefore && !isSamePlace(click, clickBefore)) clickBefore = undefined
  if (actingClick && !isSamePlace(click, actingClick)) actingClick = undefined
  lastClick = click
}

function recordPress(event: KeyboardEvent) {
  // Whoever used another key means the next press for where the focus is by then.
  if (event.key !== 'Enter' && event.key !== ' ') lastPress = pressBefore = undefined
  else if (event.repeat && lastPress) lastPress.isHeld = true
  else {
    pressBefore = lastPress
    lastPress = { control: controlOf(event), time: event.timeStamp, isHeld: false }
  }
}

/** Whoever typed in between means the next click. */
function endGuard() {
  lastClick = clickBefore = actingClick = undefined
}

/** Its place on the page, however far that is scrolled, and what it says. */
const standing = (control: Element) => {
  const { x, y, width, height } = control.getBoundingClientRect()
  return { box: new DOMRect(x + scrollX, y + scrollY, width, height), text: control.textContent }
}

let changedAt = -Infinity
/** How the controls stood before the change. */
let stoodBefore = new WeakMap<Element, ReturnType<typeof standing>>()
/**
 * Call it right before the screen changes by itself: a click that comes at once was meant for what was there. On a control
 * that has stayed it counts.
 */
export function ignoreEarlyClicks() {
  changedAt = performance.now()
  stoodBefore = new WeakMap([...document.querySelectorAll(controls)].map((control) => [control, standing(control)]))
}

globalThis.addEventListener?.('click', recordClick, true)
globalThis.addEventListener?.('keydown', recordPress, true)
globalThis.addEventListener?.('beforeinput', endGuard, true)

/** The click that is being handled right now, also in promises that settle during it. */
export const currentClick = () => (lastClick?.event.eventPhase ? lastClick : undefined)

/** Whether the click being handled is the second half of a double click, which is meant as one. */
export const isDoubleClick = () => (currentClick()?.event.detail ?? 0) > 1

/**
 * Whether the click being handled may act. Not when it follows another at the same place at once: it either repeats an
 * action, or hits a control that the click before it brought up. The same control may be pressed again after a refusal.
 * What no click started (a scan, a timer) always may. `useAction` and `confirmBox` ask this; screens don't.
 */
export function admitClick(): boolean {
  const click = currentClick()
  if (!click) return true
  click.admitted ??= mayAct(click)
  if (click.admitted) actingClick = click
  return click.admitted
}

function mayAct(click: Click) {
  const isFollowing = (earlier: Click) => click.time - earlier.time < clickGuardTime
  const hitsNewControl = !!clickBefore && isFollowing(clickBefore) && clickBefore.control !== click.control
  const repeatsAction =
    !!actingClick && isFollowing(actingClick) && !(actingClick.refused && actingClick.control === click.control)
  const wasAimedBefore = !click.isByKey && click.time - changedAt < clickGuardTime && !hasStayed(click)
  return !hitsNewControl && !repeatsAction && !wasAimedBefore && !isStrayPress(click)
}

/** The same control was under this place before, though it may have moved by a few pixels. */
function hasStayed({ control, x, y }: Click) {
  const before = control && stoodBefore.get(control)
  if (!before || before.text !== control.textContent) return false
  const { left, right, top, bottom } = before.box
  const [pageX, pageY] = [x + scrollX, y + scrollY]
  return left <= pageX && pageX <= right && top <= pageY && pageY <= bottom
}

/** The press before it was meant for another control, from which the focus has moved by itself. */
function isStrayPress({ isByKey }: Click) {
  if (!isByKey || !lastPress) return false
  const isFollowing = !!pressBefore && lastPress.time - pressBefore.time < clickGuardTime
  return lastPress.isHeld || (isFollowing && pressBefore!.control !== lastPress.control)
}
