import { computed, shallowRef, toRaw } from 'vue'

/** The ticked rows of a picker, in the order of the ticks. They outlast pages and searches until they are confirmed. */
export function useKeptTicks<Row extends object>(keyOf: (row: Row) => string | number) {
  const byKey = shallowRef(new Map<string | number, Row>())
  const has = (row: Row) => byKey.value.has(keyOf(row))

  function set(rows: readonly Row[], isTicked: boolean) {
    const changed = new Map(byKey.value)
    for (const row of rows) {
      if (isTicked) changed.set(keyOf(row), toRaw(row))
      else changed.delete(keyOf(row))
    }
    byKey.value = changed
  }

  return {
    rows: computed(() => [...byKey.value.values()]),
    has,
    set,
    /** Ticked rows that are read again take their new values. */
    renew: (page: readonly Row[]) => set(page.filter(has), true),
    clear: () => (byKey.value = new Map()),
  }
}
