import {
  getCurrentInstance,
  hasInjectionContext,
  inject,
  reactive,
  ref,
  shallowRef,
  toRaw,
  type Ref,
  type ShallowRef,
} from 'vue'
import { matchedRouteKey, onBeforeRouteLeave } from 'vue-router'
import { RequestError, type ListResult, type Reply } from './request'

export interface ListPaging {
  page: number
  limit: number
}

/** Most endpoints call their rows `items`, a few `list`. */
export interface ListAnswer<Row> extends ListResult<Row> {
  list?: Row[]
}
export const rowsIn = <Row>(answer: ListAnswer<Row> | undefined) => answer?.items ?? answer?.list ?? []

/** Where a tab keeps the page that its list was left on. main.ts hands it in. */
export const listMemory = {
  recall: (): Partial<ListPaging> | undefined => undefined,
  remember: (_paging: ListPaging): void => {},
}

interface ListOptions<ExtraQuery> {
  /** Coming back to the tab shows the page that was left. Lists inside a picker or a dialog begin anew. */
  remembered?: boolean
  /** How long the mask stays after an answer, in milliseconds. */
  maskAfter?: number
  /** What a request asks for besides the filters, made anew for each: the keyword under its kind's field, the time range. */
  extraQuery?: () => ExtraQuery
  /** Columns that still put the newest first when a person takes their order back; others then leave it to the back end. */
  newestFirst?: readonly string[]
}

/** What a table says when a person sorts it. A column's `column-key` names the field where its `prop` is another. */
export interface SortChange {
  prop: string | null
  order: 'ascending' | 'descending' | null
  column?: { columnKey?: string }
}

/** What a list's table and page bar need of it. */
export interface ListState<Row> {
  listQuery: ListPaging
  list: ShallowRef<Row[]>
  total: Ref<number>
  listLoading: Ref<boolean>
  failed: Ref<boolean>
  load: () => Promise<void>
  sort: (change: SortChange) => Promise<void>
}

const shortestMask = { screen: 200, picker: 50 }

/** One page of records at a time: the state behind every list screen and picker. */
export function useList<Row, Filters extends object = object, ExtraQuery extends object = object>(
  fetchPage: (query: ListPaging & Filters & ExtraQuery) => Reply<ListAnswer<Row>>,
  filters = {} as Filters,
  {
    remembered = true,
    maskAfter = shortestMask[remembered ? 'screen' : 'picker'],
    extraQuery,
    newestFirst = ['id'],
  }: ListOptions<ExtraQuery> = {},
) {
  const listQuery = reactive({ page: 1, limit: 10, ...filters }) as ListPaging & Filters
  const list = shallowRef<Row[]>([])
  const total = ref(0)
  const listLoading = ref(false)
  /** The newest question was refused: what is shown is older, and an empty list doesn't mean that there is nothing. */
  const failed = ref(false)
  let newest = 0
  let isReading = false
  let isOutdated = false

  if (remembered && getCurrentInstance() && hasInjectionContext() && inject(matchedRouteKey, undefined)?.value) {
    Object.assign(listQuery, listMemory.recall())
    onBeforeRouteLeave((to) => {
      if (!to.path.startsWith('/redirect')) listMemory.remember({ page: listQuery.page, limit: listQuery.limit })
    })
  }

  /** The whole question as it stands now. An export that asks it gets the rows that a search would show. */
  const query = () => ({ ...toRaw(listQuery), ...extraQuery?.() }) as ListPaging & Filters & ExtraQuery

  async function read(masked: boolean): Promise<void> {
    const mine = ++newest
    isReading = true
    if (masked) listLoading.value = true
    try {
      const answer = (await fetchPage(query())) ?? {}
      if (mine !== newest) return
      const rows = rowsIn(answer)
      const lastPage = Math.ceil((answer.total ?? 0) / listQuery.limit)
      if (!rows.length && lastPage > 0 && listQuery.page > lastPage) {
        listQuery.page = lastPage
        return await read(masked)
      }
      list.value = rows
      total.value = answer.total ?? 0
      failed.value = false
    } catch (error) {
      if (mine === newest) failed.value = true
      if (!(error instanceof RequestError)) throw error
    } finally {
      if (mine === newest) finish(mine)
    }
  }
  function finish(mine: number) {
    isReading = false
    setTimeout(() => {
      if (mine === newest) listLoading.value = false
    }, maskAfter)
    if (isOutdated) void refresh()
  }

  const load = () => read(true)

  /** Reads the page again under no mask, after a change made here: an older answer can't undo it on the screen. */
  const reload = () => read(false)

  /** Reads the page again after news from elsewhere: one reading at a time, however much happens meanwhile. */
  async function refresh(): Promise<void> {
    isOutdated = isReading
    if (!isReading) await reload()
  }

  function search() {
    listQuery.page = 1
    return load()
  }

  /** By one column at a time: 1 is descending, 2 ascending. */
  function sort({ prop, order, column }: SortChange) {
    const sorting = listQuery as Record<string, unknown>
    for (const field of Object.keys(sorting)) if (field.startsWith('sort_')) Reflect.deleteProperty(sorting, field)
    const field = column?.columnKey ?? prop ?? ''
    if (order || newestFirst.includes(field)) sorting[`sort_${field}`] = order === 'ascending' ? 2 : 1
    return search()
  }

  const idOf = (row: Row) => (row as { id?: unknown }).id
  const isSame = (one: Row, other: Row) => one === other || (idOf(one) !== undefined && idOf(one) === idOf(other))
  /** What was asked before a change made here doesn't know of it. */
  function show(rows: Row[], left = rows.length) {
    list.value = rows
    if (!rows.length && left) void load()
    else if (isReading) void reload()
  }

  return {
    listQuery,
    list,
    total,
    listLoading,
    failed,
    query,
    load,
    reload,
    refresh,
    search,
    sort,

    /** Shows what was just stored of a row, without reading the page again. */
    change(row: Row, fields: Partial<Row>) {
      show(list.value.map((one) => (isSame(one, row) ? { ...one, ...fields } : one)))
    },

    /** Takes out rows that are gone; the total follows with the next reading. */
    takeOut(...gone: Row[]) {
      show(
        list.value.filter((one) => !gone.some((row) => isSame(one, row))),
        total.value - gone.length,
      )
    },
  }
}
