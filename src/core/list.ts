import {
  computed,
  getCurrentInstance,
  hasInjectionContext,
  inject,
  onDeactivated,
  reactive,
  ref,
  shallowRef,
  toRaw,
  watch,
  type Ref,
} from 'vue'
import { matchedRouteKey, onBeforeRouteLeave } from 'vue-router'
import { ignoreEarlyClicks } from './clickGuard'
import { startOfDay } from './dateRange'
import { onShownAgain } from './keptScreen'
import { listMemory } from './listMemory'
import { createNewest } from './newest'
import { filtersOf, watchAddressFilters, type AddressControl, type AddressFilters } from './queryFilters'
import { isWherePressed, untilPointerRests } from './pointerRest'
import type { ReadStatus } from './read'
import { deletedNotice, notifyProblem, type RecordProblem } from './record'
import { onRefusal } from './refusals'
import { isForbidden, quietIf, RequestError, required, type ListResult, type Reply } from './request'
import { deepClone } from './tools'

export interface ListPaging {
  page: number
  limit: number
}

/** All rows of a list, for a select that has to know each of them. */
export async function everyRow<Row>(fetchPage: (paging: ListPaging) => Reply<ListAnswer<Row>>): Promise<Row[]> {
  const limit = 200
  const first = await fetchPage({ page: 1, limit })
  const pages = Math.ceil((first?.total ?? 0) / limit)
  const others = Array.from({ length: Math.max(0, pages - 1) }, (_, index) => fetchPage({ page: index + 2, limit }))
  return [first, ...(await Promise.all(others))].flatMap(rowsIn)
}

/** Most endpoints call their rows `items`, a few `list`. */
export interface ListAnswer<Row> extends ListResult<Row> {
  list?: Row[]
}
export const rowsIn = <Row>(answer: ListAnswer<Row> | undefined) => answer?.items ?? answer?.list ?? []

interface ListOptions<Row, ExtraQuery> {
  /** Restore the page when the user returns to the tab. Turn it off inside pickers and dialogs. */
  remembered?: boolean
  /** What the screen is there for, as in `useRead`. By default remembered lists are. */
  main?: boolean
  /** Read again when the screen is shown again, as remembered lists are. For others that stand on a page. */
  rereads?: boolean
  /** How long the loading mask stays after an answer, in milliseconds. */
  maskAfter?: number
  /** Reads one row by its id, as the list has it. Without it `latest` looks through the list. */
  readRow?: (row: Row & { id: number }) => Reply<{ item?: Row }>
  /** What is asked for besides the filters in `listQuery`. */
  extraQuery?: () => ExtraQuery
  /**
   * Presets the filters from the address, and again whenever a link changes it. Give `true`, or the controls that hold
   * fields outside `listQuery` (`useKeyword`, `usePeriod`), or a function that parses the address into filters.
   */
  fromAddress?: true | readonly AddressControl[] | ((given: AddressFilters) => object)
  /** Runs before every search. A returned problem is shown in a notice, and the request is not sent. */
  validate?: () => RecordProblem | undefined
  /** `sort` stays on the current page. */
  sortKeepsPage?: boolean
  /** Columns that fall back to descending when their sort is cleared; the others then send no sort. */
  newestFirst?: readonly string[]
  /** Columns whose sort is still sent after another column was sorted. */
  lastingSorts?: readonly string[]
}

/** The table's `sort-change` event. A column's `column-key` overrides its `prop` as the field name. */
export interface SortChange {
  prop: string | null
  order: 'ascending' | 'descending' | null
  column?: { columnKey?: string }
}

/** What ListTable needs: the result of `useList` or `useLocalList`. */
export interface ListState<Row> {
  listQuery: ListPaging
  list: Readonly<Ref<Row[]>>
  total: Readonly<Ref<number>>
  listLoading: Readonly<Ref<boolean>>
  /** The latest request failed: the rows are stale, and no rows doesn't mean no records. */
  failed: Readonly<Ref<boolean>>
  /** The rows were read with filters other than the initial ones. */
  filtered: Readonly<Ref<boolean>>
  /** Goes up with every page change, search and sort. */
  pageTurns: Readonly<Ref<number>>
  load: () => Promise<void>
  /** Call after `listQuery.page` or `limit` changed. */
  turnPage: () => Promise<void>
  sort?: (change: SortChange) => Promise<void>
  /** ListTable says which rows are ticked: they stay on the page when others push them off it. */
  keepTicked?: (rows: () => readonly object[]) => void
}

/** A question that was put to the back end. Only the latest one's answer counts. */
interface Request<Question> {
  question: Question
  /** The midnight (ms) before it. */
  midnight: number
  /** "outdated": news came after it was sent, so the list is read again after its answer. */
  is: 'under way' | 'outdated' | 'over'
}

/**
 * Why a list is read. What a person asked for shows at once. After a step that was taken here, the rows show their new state
 * at once, but keep their places until the pointer rests. News wait for that altogether.
 */
type Cause = 'asked' | 'step' | 'news'

const maskDelay = { screen: 200, picker: 50 }
/** Rows per request while a row is looked for. */
const longestPage = 100
const sortCodes = { descending: 1, ascending: 2 }

/**
 * The state of a list that the back end pages. A search sends the filters as they are chosen. Page changes, sorts and
 * refreshes repeat that question: filters changed after it wait for the next search.
 */
export function useList<Row, Filters extends object = object, ExtraQuery extends object = object>(
  fetchPage: (query: ListPaging & Filters & ExtraQuery) => Reply<ListAnswer<Row>>,
  filters = {} as Filters,
  {
    remembered = true,
    main = remembered,
    rereads = remembered,
    maskAfter = maskDelay[remembered ? 'screen' : 'picker'],
    readRow,
    extraQuery,
    fromAddress,
    validate,
    sortKeepsPage = false,
    newestFirst = ['id'],
    lastingSorts = [],
  }: ListOptions<Row, ExtraQuery> = {},
) {
  const listQuery = reactive({ page: 1, limit: 10, ...deepClone(filters) }) as ListPaging & Filters
  const list = shallowRef<Row[]>([])
  const total = ref(0)
  const listLoading = ref(false)
  /** When (ms) the latest request failed; 0 after an answer. */
  const failedAt = ref(0)
  const failed: Ref<boolean> = computed({
    get: () => failedAt.value > 0,
    set: (hasFailed) => (failedAt.value = hasFailed ? performance.now() : 0),
  })
  const pageTurns = ref(0)
  type Question = Parameters<typeof fetchPage>[0]
  /** What was asked last, whether it was answered or not. */
  let asked: Request<Question> | undefined
  /** The question that the rows at hand answer. */
  const answered = shallowRef<Question>()
  const filtered = computed(() => !!answered.value && hasOtherFilters(answered.value, filters))
  /** An earlier request's end leaves a later one's mask. */
  const masks = createNewest()
  let ticked: () => readonly object[] = () => []

  const address = fromAddress && watchAddressFilters(followLink)
  const lastVisit = remembered ? rememberPage(() => asked?.question) : undefined
  listQuery.limit = lastVisit?.limit ?? listQuery.limit
  if (address) applyAddress(address)
  // A list that was never read, or that a new link has just started to read, needs no second request.
  if (rereads && getCurrentInstance()) {
    // An answer that is still to come may be older than what is changed on the next screen.
    onDeactivated(() => {
      if (asked) asked = { ...asked, is: 'over' }
    })
    onShownAgain(
      () => asked?.is === 'over' && reload(),
      () => asked && refresh(),
    )
  }

  /** Resets all filters, then applies those of the address. The page size and the table's sort stay. */
  function applyAddress(given: AddressFilters) {
    const { page, limit } = listQuery
    removeFields(listQuery, (field) => !isSortField(field))
    Object.assign(listQuery, deepClone(filters), { page, limit }, parseAddress(given))
  }
  function parseAddress(given: AddressFilters) {
    if (typeof fromAddress === 'function') return fromAddress(given)
    const controls = fromAddress === true ? [] : (fromAddress ?? [])
    const rest = controls.reduce((left, control) => control.preset(left), given)
    return filtersOf(rest, { page: 1, limit: 1, ...filters })
  }
  function followLink(given: AddressFilters) {
    listQuery.page = 1
    applyAddress(given)
    void ask()
  }

  /** The question of the next search. */
  const query = () => ({ ...toRaw(listQuery), ...extraQuery?.() }) as ListPaging & Filters & ExtraQuery

  /** Without a `question` it asks for what is chosen now. A step's rows show their state before `shown` is called. */
  async function read(masked: boolean, question?: Question, cause: Cause = 'asked', shown = () => {}): Promise<void> {
    const problem = question ? undefined : validate?.()
    if (problem) {
      // The rows stay, so the page bar goes back to their page.
      if (asked) Object.assign(listQuery, { page: asked.question.page, limit: asked.question.limit })
      return void notifyProblem(problem)
    }
    const sent = question ?? query()
    const request: Request<Question> = { question: sent, midnight: startOfDay(), is: 'under way' }
    const isNewest = () => request === asked
    // Rows move with an answer, and with the warning of a failure above them.
    async function untilCalm() {
      if (cause === 'asked' || !list.value.length) return
      const wasBusy = !(cause === 'step' && isWherePressed()) && (await untilPointerRests(isNewest))
      // Somebody may just have aimed at what moves now.
      if (isNewest() && (wasBusy || cause === 'step')) ignoreEarlyClicks()
    }
    asked = request
    if (masked) {
      masks.begin()
      listLoading.value = true
    }
    try {
      const answer = (await quietIf(cause === 'news' && failed.value, fetchPage(sent))) ?? {}
      const rows = rowsIn(answer)
      if (cause === 'step' && isNewest()) {
        list.value = list.value.map((row) => findRow(rows, row as object) ?? row)
        shown()
      }
      if (list.value.some((row, place) => row !== rows[place])) await untilCalm()
      if (!isNewest()) return
      const lastPage = Math.ceil((answer.total ?? 0) / listQuery.limit)
      if (!rows.length && lastPage > 0 && listQuery.page > lastPage) {
        listQuery.page = lastPage
        return await read(masked, { ...sent, page: lastPage }, cause, shown)
      }
      const pushedOff = await findPushedOff(rows, sent, untilCalm)
      if (!isNewest()) return
      answered.value = sent
      list.value = [...rows, ...pushedOff]
      total.value = Number(answer.total ?? 0)
      failed.value = false
    } catch (error) {
      if (isForbidden(error)) error.quiet ||= !main
      shown()
      await untilCalm()
      if (isNewest()) failed.value = true
      if (!(error instanceof RequestError)) throw error
    } finally {
      if (isNewest()) finish(request)
    }
  }
  /** The ticked rows that no longer fit on the page because others have come before them. */
  async function findPushedOff(rows: Row[], question: Question, untilCalm: () => Promise<unknown>): Promise<Row[]> {
    // What stood behind a row leaves the page before it. After a batch, the handled rows are simply gone.
    const isPushedOff = (row: object) => {
      const place = list.value.findIndex((one) => isSameRow<unknown>(one, row))
      return !list.value.slice(place).some((one) => findRow(rows, one as object))
    }
    const pushedOff = ticked().filter(isPushedOff)
    if (rows.length < question.limit || !pushedOff.length) return []
    const page = 1 + Math.floor((question.page * question.limit) / longestPage)
    const next = rowsIn(await fetchPage({ ...question, page, limit: longestPage }))
    await untilCalm()
    return pushedOff.flatMap((row) => findRow(next, row) ?? [])
  }
  function finish(request: Request<Question>) {
    const { is } = request
    request.is = 'over'
    const isOwnMask = masks.current()
    setTimeout(() => {
      if (isOwnMask()) listLoading.value = false
    }, maskAfter)
    if (is === 'outdated') void refresh()
  }

  /** Reads the current page under the loading mask. ListTable clears its ticks. */
  function load() {
    // With other filters, the page of the last visit holds other rows.
    if (!asked && lastVisit?.question === questionIn(query())) listQuery.page = lastVisit.page
    return read(true, askedNow())
  }

  /** The same without the mask, discarding any answer still under way. For changes made here. */
  const reload = () => read(false, askedNow())

  /**
   * After a step that a row took, and that `change` has shown: rows change places only when the pointer rests. Resolves as soon
   * as they show their new state.
   */
  const reloadAfterStep = () =>
    new Promise<void>((resolve, reject) => {
      // Under the mask there is nothing to press.
      read(false, askedNow(), listLoading.value ? 'asked' : 'step', resolve).then(resolve, reject)
    })

  /** The last question, for the page, size, order and day of now. Nothing before the first one. */
  function askedNow() {
    if (!asked) return undefined
    const paging = Object.entries(listQuery).filter(([field]) => isPaging(field))
    const filters = Object.entries(asked.question).filter(([field]) => !isPaging(field))
    return Object.fromEntries([...filters, ...timesMovedOn(asked), ...paging]) as Question
  }
  /** Times in a question that have moved on by themselves at midnight. */
  function timesMovedOn({ question, midnight }: Request<Question>) {
    const passed = startOfDay() - midnight
    if (!passed) return []
    return Object.entries(query()).filter(([field, now]) =>
      [passed, passed / 1000].includes(Number(now) - Number(Reflect.get(question, field))),
    )
  }

  /**
   * For pushed events and timers. Like `reload`, but nothing moves under the pointer, and calls made during a request are
   * merged into one more.
   */
  async function refresh(): Promise<void> {
    if (asked && asked.is !== 'over') asked.is = 'outdated'
    else await read(false, askedNow(), 'news')
  }

  // An answer still under way, or one that waits for the pointer, may predate the refusal.
  onRefusal(() => answered.value && reload())

  /** The row as it is stored now, though it may have left the page or the filter since it was shown. */
  async function latest(row: object): Promise<Row> {
    const stored = readRow
      ? (await readRow(row as Row & { id: number }))?.item
      : ((await findHere(row)) ?? (await findAnywhere(row)))
    if (!stored) void reload()
    return required(stored, deletedNotice)
  }
  /** The rows of this page as they are stored now. What is shown stays. */
  const storedRows = async () => rowsIn(await fetchPage(answered.value ?? query()))
  const findHere = async (row: object) => findRow(await storedRows(), row)

  /** Goes through all pages of the unfiltered list. */
  async function findAnywhere(row: object) {
    for (let page = 1, seen = 0; ; page++) {
      const answer = await fetchPage({ page, limit: longestPage } as Parameters<typeof fetchPage>[0])
      const rows = rowsIn(answer)
      const found = findRow(rows, row)
      seen += rows.length
      if (found || !rows.length || seen >= (answer?.total ?? 0)) return found
    }
  }

  function turnPage() {
    pageTurns.value++
    return load()
  }

  /** Asks for what is chosen now. */
  function ask() {
    pageTurns.value++
    return read(true)
  }

  function search() {
    listQuery.page = 1
    return ask()
  }

  /**
   * For an export: the filters as they are chosen now. The list follows, so that it shows what the file holds. What the
   * list refuses to ask, no file holds either.
   */
  function exportQuery() {
    const problem = validate?.()
    if (problem) {
      notifyProblem(problem)
      throw new RequestError('export refused')
    }
    const chosen = query()
    if (asked && questionIn(chosen) !== questionIn(asked.question)) void search()
    return chosen
  }

  /** Sorts by one column at a time. */
  function sort({ prop, order, column }: SortChange) {
    const field = column?.columnKey ?? prop ?? ''
    const lasting = lastingSorts.filter((other) => other !== field).map((other) => `sort_${other}`)
    removeFields(listQuery, (key) => isSortField(key) && !lasting.includes(key))
    if (order || newestFirst.includes(field))
      Object.assign(listQuery, { [`sort_${field}`]: sortCodes[order ?? 'descending'] })
    if (!sortKeepsPage) listQuery.page = 1
    return turnPage()
  }

  function setRows(rows: Row[]) {
    // Some lists come without a total.
    const isCounted = total.value >= list.value.length
    const count = total.value + rows.length - list.value.length
    const pagesOf = (amount: number) => Math.ceil(amount / listQuery.limit)
    list.value = rows
    if (!rows.length && count > 0) return void load()
    // With a page less in the page bar, the rows that moved up to this page would be out of reach.
    const lacksRows = rows.length < count && pagesOf(count) < pagesOf(total.value)
    if (isCounted && !lacksRows) total.value = count
    // An answer still under way predates this change and would undo it.
    if (lacksRows || (asked && asked.is !== 'over')) void reloadAfterStep()
  }

  return {
    listQuery,
    list,
    total,
    listLoading,
    failed,
    failedAt,
    filtered,
    answered,
    pageTurns,
    query,
    exportQuery,
    load,
    reload,
    reloadAfterStep,
    refresh,
    turnPage,
    search,
    sort,
    latest,
    storedRows,
    keepTicked(rows: () => readonly object[]) {
      ticked = rows
    },

    /** Without what somebody else has handled or deleted since it was shown: a batch leaves that out. */
    async unhandled(rows: readonly Row[], isSame: (shown: Row, stored: Row) => boolean): Promise<Row[]> {
      const here = await storedRows()
      const stored = await Promise.all(
        rows.map(async (row) => findRow(here, row as object) ?? findAnywhere(row as object)),
      )
      return rows.filter((row, index) => !!stored[index] && isSame(row, stored[index]))
    },

    /** Updates a row in place after it was saved. */
    change(row: Partial<Row>, fields: Partial<Row>) {
      setRows(list.value.map((one) => (isSameRow<Partial<Row>>(one, row) ? { ...one, ...fields } : one)))
    },

    /** Shows a row that was just created, after the others. */
    append(row: Row) {
      setRows([...list.value, row])
    },

    /** Removes deleted rows from the page. */
    takeOut(...removed: Row[]) {
      setRows(list.value.filter((one) => !removed.some((row) => isSameRow(one, row))))
    },
  }
}

interface LocalListOptions {
  limit?: number
  /** The `useRead` that fetches the rows, so that the table shows its mask and its failure. */
  read?: ReadStatus
}

/** Pages rows that are already at hand. */
export function useLocalList<Row>(
  rows: () => readonly Row[] | null | undefined,
  { limit = 10, read }: LocalListOptions = {},
): ListState<Row> {
  const listQuery = reactive({ page: 1, limit })
  if (read) onRefusal(read.reload)
  const total = computed(() => rows()?.length ?? 0)
  const pageTurns = ref(0)

  const lastPage = computed(() => Math.max(1, Math.ceil(total.value / listQuery.limit)))
  watch(lastPage, (last) => {
    listQuery.page = Math.min(listQuery.page, last)
  })
  const list = computed(() => {
    const first = listQuery.page > 1 ? (listQuery.page - 1) * listQuery.limit : 0
    return rows()?.slice(first, first + listQuery.limit) ?? []
  })

  return {
    listQuery,
    list,
    total,
    listLoading: read?.loading ?? ref(false),
    failed: read?.failed ?? ref(false),
    filtered: ref(false),
    pageTurns,
    load: async () => read?.load(),
    turnPage: async () => void pageTurns.value++,
  }
}

/** Saves the page on leaving the tab, and returns what its last visit saved. */
function rememberPage(asked: () => ListPaging | undefined) {
  if (!getCurrentInstance() || !hasInjectionContext() || !inject(matchedRouteKey, undefined)?.value) return undefined
  onBeforeRouteLeave((to) => {
    const question = asked()
    if (!question || to.path.startsWith('/redirect')) return
    listMemory.remember({ page: question.page, limit: question.limit, question: questionIn(question) })
  })
  return listMemory.recall()
}

/** The filters and their order, whatever the page. An emptied filter asks for the same as one that was never set. */
const questionIn = ({ page: _page, limit: _limit, ...filters }: ListPaging) =>
  JSON.stringify(
    Object.entries(filters)
      .filter(([, value]) => value !== undefined && value !== null && value !== '')
      .sort(),
  )

const isSortField = (field: string) => field.startsWith('sort_')
const isPaging = (field: string) => field === 'page' || field === 'limit' || isSortField(field)

function removeFields(record: object, matches: (field: string) => boolean) {
  for (const field of Object.keys(record)) if (matches(field)) Reflect.deleteProperty(record, field)
}

function hasOtherFilters(query: object, initial: object) {
  return Object.entries(query).some(([field, value]) => {
    if (isPaging(field)) return false
    const text = String(value ?? '')
    return text !== '' && text !== String(Reflect.get(initial, field))
  })
}

function isSameRow<Row>(one: Row, other: Row) {
  const idOf = (row: Row) => (row as { id?: unknown }).id
  return one === other || (idOf(one) !== undefined && idOf(one) === idOf(other))
}
const findRow = <Row>(rows: Row[], row: object) => rows.find((one) => isSameRow<unknown>(one, row))
