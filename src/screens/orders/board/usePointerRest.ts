import { sleep } from '@/core/tools'

/** In milliseconds. */
const restTime = 500
const longestWait = 3000

/** Lets an area put off a redraw while the pointer moves over it, so that no other button slides under the pointer. */
export function usePointerRest() {
  let restsAt = 0
  const restIn = (time: number) => () => {
    restsAt = performance.now() + time
  }

  /** Resolves when the pointer has left or stands still, and after `longestWait` in any case. */
  async function untilPointerRests() {
    const deadline = performance.now() + longestWait
    const remaining = () => Math.min(restsAt, deadline) - performance.now()
    while (remaining() > 0) await sleep(remaining())
  }

  return {
    untilPointerRests,
    /** For `v-on` of the area. */
    pointerListeners: { pointermove: restIn(restTime), pointerdown: restIn(restTime), pointerleave: restIn(0) },
  }
}
