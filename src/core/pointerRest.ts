import { ignoreEarlyClicks, samePlaceRadius } from './clickGuard'
import { sleep } from './tools'

/** In milliseconds: after the last movement, and where the pointer stands on a control that somebody is about to press. */
const restTimes = { elsewhere: 500, onControl: 3000 }
const longestWait = 3000
const step = 100
const controls = ':is(button, a, label, [role="button"], .el-switch)'

let movedAt = -Infinity
let isMouse = false
const nowhere = { x: -Infinity, y: -Infinity }
let [place, pressedPlace] = [nowhere, nowhere]
function note({ type, clientX: x, clientY: y, pointerType }: PointerEvent) {
  movedAt = performance.now()
  isMouse = pointerType === 'mouse'
  place = { x, y }
  if (type === 'pointerdown') pressedPlace = place
}
for (const type of ['pointermove', 'pointerdown'] as const)
  globalThis.addEventListener?.(type, note, { capture: true, passive: true })

// After a touch the control stays hovered, though nobody points at it any more.
const isOnControl = () => isMouse && !!document.querySelector(`${controls}:hover`)
const restTime = () => restTimes[isOnControl() ? 'onControl' : 'elsewhere']
/** Whoever stays where he has pressed wants the next one to come there. */
export const isWherePressed = () => Math.hypot(place.x - pressedPlace.x, place.y - pressedPlace.y) <= samePlaceRadius

/**
 * What refreshes by itself waits for this before it shows its answer, so that no other button slides under the pointer.
 * After `longestWait` it doesn't wait any more; a click that comes at once is then ignored. It ends at once when the answer
 * is no longer `isWanted`. Resolves with whether the pointer was busy.
 */
export async function untilPointerRests(isWanted = () => true): Promise<boolean> {
  const deadline = performance.now() + longestWait
  let wasBusy = false
  while (isWanted() && performance.now() - movedAt < restTime()) {
    wasBusy = true
    if (performance.now() >= deadline) {
      ignoreEarlyClicks()
      break
    }
    await sleep(step)
  }
  return wasBusy
}
