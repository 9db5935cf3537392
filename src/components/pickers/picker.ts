import { computed, reactive, ref, shallowRef, watch, type ShallowRef } from 'vue'
import { useList, type ListPaging } from '@/core/list'
import { notifyWarning } from '@/core/notice'
import { RequestError, type ItemResult, type ListResult, type Reply } from '@/core/request'
import { deviceMobile } from '@/store/globalState'

export interface PickerRow {
  id: number | string
}
export interface PickerQuery extends ListPaging {
  keyword: string
}

/** A column with buttons stays in sight at the right. On a phone it would cover the rest, so it comes first there. */
export const pinnedRight = computed(() => !deviceMobile.value && 'right')

export const fullPager = 'total, sizes, prev, pager, next, jumper'

interface SourceOptions {
  limit?: number
  /** A search asks for the page that is open, not for the first. */
  searchKeepsPage?: boolean
  needsKeyword?: () => boolean
}

/** The list that a picker offers, page by page. */
export function usePickerSource<Row>(
  fetchPage: (query: PickerQuery) => Reply<ListResult<Row>>,
  { limit = 10, searchKeepsPage = false, needsKeyword }: SourceOptions = {},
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
    if (!searchKeepsPage) state.listQuery.page = 1
    await load()
  }
  /** As at the beginning, with a fresh first page. */
  function restart() {
    Object.assign(state.listQuery, { page: 1, limit, keyword: '' })
    return load()
  }
  return { ...state, asked, load, search, restart }
}
export type PickerSource<Row> = ReturnType<typeof usePickerSource<Row>>

interface ChoiceOptions {
  /** Several records changed by the user's hand; a reset is silent. */
  changed?: () => void
  /** Confirming shows the first page of the chosen again, and taking one out leaves the others where they stand. */
  calm?: boolean
}

/** What a person picked: one record, or several over all pages and searches, each once and in the order chosen. */
export function useChoice<Row extends PickerRow>({ changed, calm = false }: ChoiceOptions = {}) {
  const selectRow = shallowRef<Row>()
  const selectList = shallowRef<Row[]>([])
  /** Ticked on the page that is open, but not confirmed yet. */
  const selectItems = shallowRef<Row[]>([])
  const chosenQuery = reactive({ page: 1, limit: 10 })
  const chosenPage = shallowRef<Row[]>([])

  const chosenIds = computed(() => new Set(selectList.value.map(({ id }) => id)))
  const isChosen = ({ id }: PickerRow) => chosenIds.value.has(id)

  /** The open page of the chosen; one past the end steps back. */
  function showChosen() {
    const { limit } = chosenQuery
    chosenQuery.page = Math.max(1, Math.min(chosenQuery.page, Math.ceil(selectList.value.length / limit)))
    chosenPage.value = selectList.value.slice((chosenQuery.page - 1) * limit, chosenQuery.page * limit)
  }
  watch(
    () => chosenQuery.limit,
    () => {
      chosenQuery.page = 1
      showChosen()
    },
    { flush: 'sync' },
  )

  /** In place of whatever was chosen. */
  function replace(rows: readonly Row[]) {
    selectList.value = [...new Map(rows.map((row) => [row.id, row])).values()]
    chosenQuery.page = 1
    showChosen()
  }
  function add(rows: readonly Row[]) {
    selectList.value = [...selectList.value, ...rows.filter((row) => !isChosen(row))]
    if (calm) chosenQuery.page = 1
    showChosen()
    changed?.()
  }
  function remove({ id }: PickerRow) {
    const others = (row: Row) => row.id !== id
    selectList.value = selectList.value.filter(others)
    chosenPage.value = chosenPage.value.filter(others)
    if (!calm || !chosenPage.value.length) showChosen()
    changed?.()
  }

  return {
    selectRow,
    selectList,
    selectItems,
    chosenQuery,
    chosenPage,
    isChosen,
    showChosen,
    replace,
    remove,
    confirm: () => {
      if (selectItems.value.length) add(selectItems.value)
    },
    toggle: (row: Row) => (isChosen(row) ? remove(row) : add([row])),
    reset() {
      selectRow.value = undefined
      selectItems.value = []
      replace([])
    },
  }
}
export type Choice<Row extends PickerRow> = ReturnType<typeof useChoice<Row>>

interface GivenOptions {
  atFirst?: boolean
  later?: boolean
}

/** Shows the record of a given id, unless one is shown already: whoever holds the id makes such a field anew for each of its own records. */
export function showGiven<Row>(
  shown: ShallowRef<Row | undefined>,
  id: () => number | undefined,
  read: (query: { id: number }) => Reply<ItemResult<Row>>,
  { atFirst = true, later = true }: GivenOptions = {},
) {
  async function lookUp() {
    const wanted = id() ?? 0
    if (wanted < 1 || shown.value) return
    try {
      const { item } = (await read({ id: wanted })) ?? {}
      if (id() === wanted && !shown.value) shown.value = item
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    }
  }
  if (later) watch(id, lookUp)
  if (atFirst) void lookUp()
}
