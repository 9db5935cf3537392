import { computed, reactive, ref, shallowRef, watch, type Ref, type ShallowRef } from 'vue'
import { isDoubleClick } from '@/core/clickGuard'
import { rowsIn, useList, type ListPaging } from '@/core/list'
import { notifyWarning } from '@/core/notice'
import { answerOrNotice, unlessForbidden, type ItemResult, type ListResult, type Reply } from '@/core/request'
import { deviceMobile } from '@/store/globalState'
import { useKeptTicks } from './keptTicks'

export interface PickerRow {
  id: number | string
}
export interface PickerQuery extends ListPaging {
  keyword: string
}

/** The action column is pinned right. On a phone it would cover the other columns, so it comes first there. */
export const pinnedRight = computed(() => !deviceMobile.value && 'right')

export const fullPager = 'total, sizes, prev, pager, next, jumper'

interface SourceOptions {
  limit?: number
  needsKeyword?: () => boolean
}

/** The paged list that a picker offers. */
export function usePickerSource<Row>(
  fetchPage: (query: PickerQuery) => Reply<ListResult<Row>>,
  { limit = 10, needsKeyword }: SourceOptions = {},
) {
  const state = useList<Row, { limit: number; keyword: string }>(
    fetchPage,
    { limit, keyword: '' },
    { remembered: false },
  )
  const asked = ref(false)

  async function load() {
    asked.value = true
    await state.load()
  }
  async function search() {
    if (needsKeyword?.() && !state.listQuery.keyword) return notifyWarning('请输入搜索关键词', '注意')
    asked.value = true
    await state.search()
  }
  /** Clears the keyword and loads the first page. */
  function restart() {
    asked.value = true
    Object.assign(state.listQuery, { limit, keyword: '' })
    return state.search()
  }
  return { ...state, asked, load, search, restart }
}
export type PickerSource<Row> = ReturnType<typeof usePickerSource<Row>>

interface ChoiceOptions<Row extends PickerRow> {
  /** The picker's `v-model:ids`: the chosen rows follow it, and it follows them. */
  ids?: Ref<Row['id'][] | null | undefined>
  /** Loads the records of ids that the parent gave. Until it succeeds, their rows hold only the id. */
  fetchByIds?: (ids: Row['id'][]) => Reply<ListResult<Row>>
  /** Called when the user changes the multiple choice; not for `reset`, `setIds` or a change of `ids`. */
  onChange?: () => void
  /** Adding returns to the first page of the chosen rows, and removing one doesn't refill the page. */
  keepRowsInPlace?: boolean
}

/** A picker's choice: one row, or several across pages and searches, without duplicates and in the order chosen. */
export function useChoice<Row extends PickerRow>({
  ids,
  fetchByIds,
  onChange,
  keepRowsInPlace = false,
}: ChoiceOptions<Row> = {}) {
  const selectRow = shallowRef<Row>()
  const selectList = shallowRef<Row[]>([])
  /** Not confirmed yet. A chosen row has no tick of its own here. */
  const ticks = useKeptTicks<Row>(({ id }) => id)
  const chosenQuery = reactive({ page: 1, limit: 10 })
  const chosenPage = shallowRef<Row[]>([])

  const chosenIds = computed<Row['id'][]>(() => selectList.value.map(({ id }) => id))
  const chosenIdSet = computed(() => new Set(chosenIds.value))
  const isChosen = ({ id }: PickerRow) => chosenIdSet.value.has(id)

  /** Fills the current page of the chosen rows, stepping back if it is past the end. */
  function updateChosenPage() {
    const { limit } = chosenQuery
    chosenQuery.page = Math.max(1, Math.min(chosenQuery.page, Math.ceil(selectList.value.length / limit)))
    chosenPage.value = selectList.value.slice((chosenQuery.page - 1) * limit, chosenQuery.page * limit)
  }
  function showFirstPage() {
    chosenQuery.page = 1
    updateChosenPage()
  }
  watch(() => chosenQuery.limit, showFirstPage, { flush: 'sync' })

  const { lookupFailed, rowOfId, fillIn, lookUp } = useIdOnlyRows(selectList, updateChosenPage, fetchByIds)

  /** Replaces the choice at once, so that a slow or failed lookup loses none of the ids. */
  function setIds(wanted: readonly Row['id'][]) {
    if (wanted.join() === chosenIds.value.join()) return
    selectList.value = [...new Set(wanted)].map(rowOfId)
    ticks.clear()
    showFirstPage()
    void lookUp()
  }
  if (ids) {
    // Compared by content: parents often build the array anew on each render.
    watch(
      () => ids.value?.join() ?? '',
      () => setIds(ids.value ?? []),
      { immediate: true },
    )
  }

  function publish() {
    if (ids) ids.value = [...chosenIds.value]
    onChange?.()
  }
  function add(rows: readonly Row[]) {
    selectList.value = [...selectList.value, ...rows.filter((row) => !isChosen(row))]
    if (keepRowsInPlace) chosenQuery.page = 1
    updateChosenPage()
    publish()
  }
  function remove({ id }: PickerRow) {
    const others = (row: Row) => row.id !== id
    selectList.value = selectList.value.filter(others)
    chosenPage.value = chosenPage.value.filter(others)
    if (!keepRowsInPlace || !chosenPage.value.length) updateChosenPage()
    publish()
  }
  /** Empties `ids` too, or the parent would save a choice that is no longer shown. */
  function reset() {
    selectRow.value = undefined
    ticks.clear()
    setIds([])
    if (ids?.value?.length) ids.value = []
  }

  return {
    selectRow,
    selectList,
    ticks,
    chosenIds,
    chosenQuery,
    chosenPage,
    lookupFailed,
    isChosen,
    updateChosenPage,
    setIds,
    fillIn,
    lookUp,
    remove,
    reset,
    confirm() {
      const rows = ticks.rows.value
      ticks.clear()
      if (rows.length) add(rows)
    },
    toggle(row: Row) {
      // The second half of a double click would take back what the first has chosen.
      if (isDoubleClick()) return
      if (isChosen(row)) remove(row)
      else add([row])
    },
  }
}
export type Choice<Row extends PickerRow> = ReturnType<typeof useChoice<Row>>

/** Chosen rows of which only the id is known yet, and the ways to complete them. */
function useIdOnlyRows<Row extends PickerRow>(
  chosen: ShallowRef<Row[]>,
  onFilled: () => void,
  fetchByIds: ChoiceOptions<Row>['fetchByIds'],
) {
  const idOnly = new WeakSet<Row>()
  const loaded = new Map<Row['id'], Row>()
  const lookupFailed = ref(false)

  function rowOfId(id: Row['id']) {
    const known = chosen.value.find((row) => row.id === id) ?? loaded.get(id)
    if (known) return known
    const row = { id } as Row
    idOnly.add(row)
    return row
  }
  /** Completes the id-only rows that are among `rows`. It never changes which ids are chosen. */
  function fillIn(rows: readonly Row[]) {
    for (const row of rows) loaded.set(row.id, row)
    if (!chosen.value.some((row) => idOnly.has(row))) return
    chosen.value = chosen.value.map((row) => (idOnly.has(row) && loaded.get(row.id)) || row)
    onFilled()
  }
  async function lookUp() {
    lookupFailed.value = false
    const missing = chosen.value.filter((row) => idOnly.has(row)).map(({ id }) => id)
    if (!fetchByIds || !missing.length) return
    const answer = await answerOrNotice(unlessForbidden(fetchByIds(missing)))
    if (answer) fillIn(rowsIn(answer))
    else lookupFailed.value = chosen.value.some((row) => idOnly.has(row))
  }
  return { lookupFailed, rowOfId, fillIn, lookUp }
}

export interface RecordLookup {
  /** The id whose record could not be read, while it is still the chosen one. */
  unreadId: Readonly<Ref<number | undefined>>
  lookUp: () => Promise<void>
}

interface LookupOptions {
  /** Who takes the choice back still has it on a button. */
  keepsTakenBack?: boolean
}

/** Loads the record of a single picker's id into `shown`, unless it is shown already. ChosenCard tells a failure. */
export function useRecordLookup<Row extends PickerRow>(
  shown: ShallowRef<Row | undefined>,
  id: () => number | undefined,
  read: (query: { id: number }) => Reply<ItemResult<Row>>,
  { keepsTakenBack = false }: LookupOptions = {},
): RecordLookup {
  const failedId = ref<number>()
  const unreadId = computed(() => (!shown.value && failedId.value === id() ? failedId.value : undefined))

  async function lookUp() {
    const wanted = id() ?? 0
    if (wanted < 1 || shown.value) return
    failedId.value = undefined
    const answer = await answerOrNotice(unlessForbidden(read({ id: wanted })))
    if (id() !== wanted || shown.value) return
    shown.value = answer?.item
    if (!shown.value) failedId.value = wanted
  }
  watch(id, (wanted) => {
    // A save also brings a choice that was made or cleared in another window.
    if (shown.value?.id !== wanted && (wanted || !keepsTakenBack)) shown.value = undefined
    return lookUp()
  })
  void lookUp()
  return { unreadId, lookUp }
}
