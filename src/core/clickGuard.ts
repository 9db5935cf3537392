/** A click at the place of the one before it, within this time (ms), may hit what that one brought up. */
export const clickGuardTime = 500
/** A label's click reaches its input within this time (ms). */
const passOnTime = 20
/** How far the pointer may drift between two clicks and still be at the same place (px). */
export const samePlaceRadius = 8

interface Click {
  event: MouseEvent
  time: number
  x: number
  y: number
  control: Element | null
  /**
   * What was pressed to get here, and the drawer or dialog around it, which it may have left since. A question and a list of
   * options belong to the control that brought them up.
   */
  origin?: { control: Element | null; overlay?: HTMLElement | null }
  isByKey: boolean
  /** Unset while no guarded action has asked. "refused": the back end didn't do what it asked for. */
  outcome?: 'ignored' | 'acted' | 'refused'
  /** The click before it at the same place. One that was ignored has brought nothing up. */
  before?: Click
  /** The latest click that acted, while the pointer stays where it was. */
  acting?: Click
}

/** Enter or Space: they click a button, confirm a field or answer a box. */
interface Press {
  control: Element | null
  time: number
  /** Not meant for this control: the key is held down, or the focus has just moved here by itself. */
  isStray: boolean
}

let lastClick: Click | undefined
let lastPress: Press | undefined
let lastKey: KeyboardEvent | undefined

const controls = 'button, a, .el-switch'
const questions = '.el-popper, .el-message-box'
const controlsAndRows = `${controls}, article, tr, [role="row"]`

/** A label passes its click on to its input: both are one control. */
function controlOf({ target }: Event) {
  if (!(target instanceof Element)) return null
  return target.closest(controls) ?? target.closest('label')?.control ?? target
}

/** Whether a label's click has reached its input. Two quick clicks on one control are no such thing. */
const isPassedOn = ({ target, timeStamp }: MouseEvent, { control, event, time }: Click) =>
  target instanceof HTMLInputElement && target === control && target !== event.target && timeStamp - time < passOnTime

function recordClick(event: MouseEvent) {
  const last = lastClick
  if (last && isPassedOn(event, last)) {
    last.event = event
    return
  }
  const control = controlOf(event)
  // A press by keyboard has no pointer: its place is the control's.
  const isByKey = event.detail === 0
  const box = isByKey ? control?.getBoundingClientRect() : undefined
  const [x, y] = box ? [box.x, box.y] : [event.clientX, event.clientY]
  const ifHere = (click?: Click) =>
    click && Math.hypot(click.x - x, click.y - y) <= samePlaceRadius ? click : undefined
  // After a click that counted, the next one is meant for what is there now.
  if (last && last.outcome !== 'ignored') changes = changes.filter((change) => change.time > last.time)
  const hasActed = last?.outcome && last.outcome !== 'ignored'
  lastClick = {
    event,
    time: event.timeStamp,
    x,
    y,
    control,
    origin: control?.closest(questions)
      ? last?.origin
      : { control, overlay: control?.closest<HTMLElement>('[data-overlay]') },
    isByKey,
    before: ifHere(last?.outcome === 'ignored' ? last.before : last),
    acting: ifHere(hasActed ? last : last?.acting),
  }
  // Otherwise each click would keep all those before it in memory.
  if (last) last.before = last.acting = undefined
}

function recordPress(event: KeyboardEvent) {
  lastKey = event
  const [control, time] = [controlOf(event), event.timeStamp]
  // After another key, such as Tab, the next press is meant for the control that has the focus.
  if (event.key !== 'Enter' && event.key !== ' ') lastPress = undefined
  else if (event.repeat && lastPress) lastPress.isStray = true
  else {
    const isFollowing = !!lastPress && time - lastPress.time < clickGuardTime
    lastPress = { control, time, isStray: isFollowing && lastPress!.control !== control }
  }
}

/** For keys that click no button: whether the Enter being handled repeats one that was meant for something else. */
export const isStrayPress = () => !!lastPress?.isStray

/** A click after typing is no second click. */
function endGuard() {
  lastClick = undefined
}

/**
 * Whether the next key is meant for a text: what comes up by itself must not take it. Escape, and Enter in a single line,
 * ask for what follows.
 */
export function isTyping() {
  const field = document.activeElement
  if (!field?.matches(':read-write, iframe')) return false
  const asking = field.matches('input') ? ['Escape', 'Enter'] : ['Escape']
  return lastKey?.target !== field || !asking.includes(lastKey.key)
}

/** How far the page, and any list around the control, is scrolled. */
function scrolledBy({ parentElement: around }: Element): [x: number, y: number] {
  if (!around) return [0, 0]
  const [x, y] = scrolledBy(around)
  return [x + around.scrollLeft, y + around.scrollTop]
}
/** Its place, the dialog around it, and what it says. */
const standing = (control: Element) => ({
  dialog: control.closest('.el-overlay'),
  box: control.getBoundingClientRect(),
  scrolled: scrolledBy(control),
  text: control.textContent,
})

interface Change {
  time: number
  /** The only part of the screen that changed. */
  part?: string
  /** How the controls stood before. */
  stood: Map<Element, ReturnType<typeof standing>>
}
/** Where the screen has just changed by itself. Its parts may do so one after another. */
let changes: Change[] = []
/**
 * Call it right before the screen changes by itself: a click that comes at once was meant for what was there. On a control
 * that has stayed it counts, and so it does outside the `part` (a selector) that changes.
 */
export function ignoreEarlyClicks(part?: string) {
  const stood = new Map([...document.querySelectorAll(controlsAndRows)].map((one) => [one, standing(one)]))
  const time = performance.now()
  changes = [...changes.filter((change) => time - change.time < clickGuardTime), { time, part, stood }]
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
  click.outcome ??= mayAct(click) ? 'acted' : 'ignored'
  return click.outcome !== 'ignored'
}

function mayAct(click: Click) {
  const { time, control, isByKey, before, acting } = click
  const isFollowing = (earlier: { time: number }) => time - earlier.time < clickGuardTime
  const hitsNewControl = !!before && isFollowing(before) && before.control !== control
  const isRetry = acting?.outcome === 'refused' && acting.control === control
  const repeatsAction = !!acting && isFollowing(acting) && !isRetry
  const wasAimedBefore = !isByKey && changes.some((change) => isFollowing(change) && !hasStayed(click, change))
  return !hitsNewControl && !repeatsAction && !wasAimedBefore && !(isByKey && lastPress?.isStray)
}

/** The same control or row was under this place before, though it may have moved by a few pixels. */
function hasStayed({ control, x, y, acting }: Click, { part, stood }: Change) {
  if (part && !control?.closest(part)) return true
  // What was pressed here has gone with this change: whoever presses again means the next one.
  if (acting?.control && stood.has(acting.control) && !acting.control.isConnected) return true
  const hit = control?.closest(controlsAndRows)
  const before = hit && stood.get(hit)
  if (!before || before.text !== hit.textContent) return false
  const isIn = ({ left, right, top, bottom }: DOMRect, atX = x, atY = y) =>
    left <= atX && atX <= right && top <= atY && atY <= bottom
  // Somebody may have scrolled since. Or the browser did, to keep it where it was.
  const [nowX, nowY] = scrolledBy(hit)
  if (isIn(before.box) || isIn(before.box, x + nowX - before.scrolled[0], y + nowY - before.scrolled[1])) return true
  // The change was behind the dialog, where something else has moved it: here stood nothing that could have been meant.
  const { dialog } = before
  return !!dialog && ![...stood.values()].some((one) => one.dialog === dialog && isIn(one.box))
}
