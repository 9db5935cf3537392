import { inject, onBeforeUnmount, provide, ref, watch, type InjectionKey } from 'vue'

export const fieldsPerFrame = 5
/** Gives a table its place in the queue, and tells which of its fields are due. */
type Enqueue = (count: number) => (index: number) => boolean
const queueKey: InjectionKey<Enqueue> = Symbol('field queue')

/**
 * An editor's thirty controls take too long for one frame. The field tables and `InStages` below this component
 * draw them from the top, `atOnce` now and a few in each frame, and begin again when `subject` changes.
 */
export function provideFieldStages(subject: () => unknown, atOnce = fieldsPerFrame) {
  const due = ref(0)
  let queued = 0
  let frame = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function stop() {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
  function advanceAfterPaint() {
    frame = requestAnimationFrame(() => {
      timer = setTimeout(() => {
        due.value = due.value + fieldsPerFrame < queued ? due.value + fieldsPerFrame : Infinity
        if (due.value < Infinity) advanceAfterPaint()
      })
    })
  }
  function begin() {
    stop()
    queued = 0
    due.value = atOnce
    advanceAfterPaint()
  }

  watch(subject, begin, { immediate: true })
  onBeforeUnmount(stop)
  provide(queueKey, (count) => {
    const start = queued
    queued += count
    return (index) => start + index < due.value
  })
}

/** Whether the field at an index may be drawn yet. Outside such a component all are. */
export const useFieldStage = (count: number) => inject(queueKey, undefined)?.(count) ?? (() => true)
