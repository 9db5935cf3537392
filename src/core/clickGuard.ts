/** After an acting click, another row or button may slide under the pointer. Clicks there are ignored this long (ms). */
export const clickGuardTime = 500
/** How far the pointer may drift between two clicks and still be at the same place (px). */
const samePlaceRadius = 8

interface Click {
  event: MouseEvent
  x: number
  y: number
  control: Element | null
  refused?: boolean
}

let lastClick: Click | undefined
let actingClick: Click | undefined

function recordClick(event: MouseEvent) {
  const control = event.target instanceof Element ? (event.target.closest('button') ?? event.target) : null
  // A press by keyboard has no pointer: its place is the control's.
  const box = event.detail === 0 ? control?.getBoundingClientRect() : undefined
  const [x, y] = box ? [box.x, box.y] : [event.clientX, event.clientY]
  lastClick = { event, x, y, control }
  if (actingClick && Math.hypot(x - actingClick.x, y - actingClick.y) > samePlaceRadius) endGuard()
}

/** Whoever clicked elsewhere or typed in between means the next click. */
function endGuard() {
  actingClick = undefined
}

globalThis.addEventListener?.('click', recordClick, true)
globalThis.addEventListener?.('beforeinput', endGuard, true)

/** The click that is being handled right now, also in promises that settle during it. */
export const currentClick = () => (lastClick?.event.eventPhase ? lastClick : undefined)

/**
 * Whether the click being handled may act: not when it repeats an acting click at the same place.
 * What no click started (a scan, a timer) always may. `useAction` and `confirmBox` ask this; screens don't.
 */
export function admitClick(): boolean {
  const click = currentClick()
  if (!click || click === actingClick) return true
  if (actingClick && click.event.timeStamp - actingClick.event.timeStamp < clickGuardTime) {
    const isRetry = actingClick.refused && actingClick.control === click.control
    if (!isRetry) return false
  }
  actingClick = click
  return true
}
