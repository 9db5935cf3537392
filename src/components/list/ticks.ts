import { computed, reactive, watch, type Ref } from 'vue'
import type { ListState } from '@/core/list'

interface TickOptions<Row> {
  keyOf: (row: Row) => unknown
  mayTick: (row: Row) => boolean
}

/** The ticked rows of a ListTable. el-table's own selection is not used: it is lost whenever one row changes. */
export function useTicks<Row extends object>(
  { list, listLoading, keepTicked }: ListState<Row>,
  ticked: Ref<Row[] | undefined>,
  { keyOf, mayTick }: TickOptions<Row>,
) {
  const identify = (row: Row) => keyOf(row) ?? row
  const tickedKeys = computed(() => new Set(ticked.value?.map(identify)))
  const has = (row: Row) => tickedKeys.value.has(identify(row))
  const tickable = computed(() => list.value.filter(mayTick))
  const all = computed(() => tickable.value.length > 0 && tickable.value.every(has))

  keepTicked?.(() => ticked.value ?? [])
  // Hand out the current version of each ticked row, so that a batch never acts on an old state.
  watch(list, (rows) => {
    if (ticked.value?.length) ticked.value = rows.filter((row) => has(row) && mayTick(row))
  })
  watch(listLoading, (isLoading) => {
    if (isLoading && ticked.value?.length) ticked.value = []
  })

  return reactive({
    has,
    all,
    available: computed(() => tickable.value.length > 0),
    toggle(row: Row) {
      ticked.value = list.value.filter((one) => (identify(one) === identify(row) ? !has(one) : has(one)))
    },
    toggleAll() {
      ticked.value = all.value ? [] : tickable.value
    },
  })
}
