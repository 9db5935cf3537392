import { reactive, shallowRef, watch, type Ref } from 'vue'
import type { DiyRecord } from './diyPage'

/** Adds the fields that a record lacks. */
export function fillIn<Record extends DiyRecord>(record: Record, defaults: DiyRecord): Record {
  for (const [field, value] of Object.entries(defaults)) (record as DiyRecord)[field] ??= value
  return record
}

/**
 * The record that an editor changes in place. Where the parent has none yet, a new one is handed up. `open` completes
 * each record once, also in place: copies handed up by several editors in one tick would overwrite each other.
 */
export function useBoundRecord(model: Ref<unknown>, open?: (record: DiyRecord) => void) {
  const form = shallowRef<DiyRecord>() as Ref<DiyRecord>
  watch(
    model,
    (given) => {
      if (given && given === form.value) return
      const isRecord = !!given && typeof given === 'object' && !Array.isArray(given)
      form.value = reactive(isRecord ? (given as DiyRecord) : {})
      open?.(form.value)
      if (!isRecord) model.value = form.value
    },
    { immediate: true },
  )
  return form
}
