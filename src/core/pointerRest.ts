import { ignoreEarlyClicks } from './clickGuard'
import { sleep } from './tools'

/** In milliseconds: after the last movement, and where the pointer stands on a control that somebody is about to press. */
const restTimes = { elsewhere: 500, onControl: 3000 }
const longestWait = 3000
const step = 100

let movedAt = -Infinity
let isMouse = false
function note({ pointerType }: PointerEvent) {
  movedAt = performance.now()
  isMouse = pointerType === 'mouse'
}
for (const type of ['pointermove', 'pointerdown'] as const)
  globalThis.addEventListener?.(type, note, { capture: true, passive: true })

// After a touch the control stays hovered, though nobody points at it any more.
const isOnControl = () =>
  isMouse && !!document.querySelector(':is(button, a, label, [role="button"], .el-switch):hover')
const restTime = () => restTimes[isOnControl() ? 'onControl' : 'elsewhere']

/**
 * What refreshes by itself waits for this before it shows its answer, so that no other button slides under the pointer.
 * After `longestWait` it doesn't wait any more; a click that comes at once is then ignored. It ends at once when the answer
 * is no longer `isWanted`.
 */
export async function untilPointerRests(isWanted = () => true) {
  const deadline = performance.now() + longestWait
  while (isWanted() && performance.now() - movedAt < restTime()) {
    if (performance.now() >= deadline) return ignoreEarlyClicks()
    await sleep(step)
  }
}
