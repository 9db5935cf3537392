import { ignoreEarlyClicks } from './clickGuard'
import { sleep } from './tools'

/** In milliseconds: after the last movement, and where the pointer stands on a control that somebody is about to press. */
const restTimes = { elsewhere: 500, onControl: 3000 }
const longestWait = 3000
const step = 100
const controls = ':is(button, a, label, [role="button"], .el-switch)'

let movedAt = -Infinity
let isMouse = false
/** What the pointer has pressed and not left since. */
let pressed: Element | null = null
function note({ type, target, pointerType }: PointerEvent) {
  movedAt = performance.now()
  isMouse = pointerType === 'mouse'
  const control = target instanceof Element ? target.closest(controls) : null
  if (type === 'pointerdown') pressed = control
  else if (control !== pressed) pressed = null
}
for (const type of ['pointermove', 'pointerdown'] as const)
  globalThis.addEventListener?.(type, note, { capture: true, passive: true })

// After a touch the control stays hovered, though nobody points at it any more.
function restTime(isAfterStep: boolean) {
  const hovered = isMouse && document.querySelector(`${controls}:hover`)
  return restTimes[hovered && !(isAfterStep && hovered === pressed) ? 'onControl' : 'elsewhere']
}

/**
 * What refreshes by itself waits for this before it shows its answer, so that no other button slides under the pointer.
 * After `longestWait` it doesn't wait any more; a click that comes at once is then ignored. It ends at once when the answer
 * is no longer `isWanted`. Right after a step, nobody is about to press what he has just pressed. Resolves with whether the
 * pointer was busy.
 */
export async function untilPointerRests(isWanted = () => true, isAfterStep = false): Promise<boolean> {
  const deadline = performance.now() + longestWait
  let wasBusy = false
  while (isWanted() && performance.now() - movedAt < restTime(isAfterStep)) {
    wasBusy = true
    if (performance.now() >= deadline) {
      ignoreEarlyClicks()
      break
    }
    await sleep(step)
  }
  return wasBusy
}
