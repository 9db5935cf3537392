/*
 * Reads and edits a list of ids behind a ref, writing a new array for each change and treating
 * anything but an array as empty.
 */
import { computed, type Ref } from 'vue'

/** A design's list of ids, which may be absent. */
export function useChosenIds(model: Ref<unknown>) {
  const ids = computed(() => (Array.isArray(model.value) ? (model.value as number[]) : []))
  return {
    ids,
    has: (id: number) => ids.value.some((other) => Number(other) === id),
    // Stored ids become numbers before merging, so a kept "3" and an added 3 end up as one 3.
    append: (added: number[], kept = ids.value) => void (model.value = [...new Set([...kept.map(Number), ...added])]),
    remove: (id: number) => void (model.value = ids.value.filter((other) => Number(other) !== id)),
  }
}
