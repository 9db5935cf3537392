import { computed, type Ref } from 'vue'
import { admitClick } from '@/core/clickGuard'

interface RowBounds {
  min: number
  max: number
}

/** Adds and removes the rows of a list in a form, which may still be null. The list is replaced, never changed. */
export function useBoundedRows<Row extends object>(rows: Ref<Row[] | null | undefined>, bounds: () => RowBounds) {
  const canAdd = computed(() => (rows.value?.length ?? 0) < bounds().max)
  const canRemove = computed(() => (rows.value?.length ?? 0) > bounds().min)

  // New rows have no id. Keyed by position, a removed row's half-typed input would move to the next one.
  const keys = new WeakMap<Row, string>()
  let lastKey = 0
  function keyOf(row: Row) {
    if (!keys.has(row)) keys.set(row, String(++lastKey))
    return keys.get(row)!
  }

  function add(row: Row) {
    if (canAdd.value) rows.value = [...(rows.value ?? []), row]
  }
  function remove(index: number) {
    // Ignore the second half of a double click: the next row has moved under the pointer.
    if (canRemove.value && admitClick()) rows.value = rows.value!.filter((_row, position) => position !== index)
  }
  return { canAdd, canRemove, keyOf, add, remove }
}
