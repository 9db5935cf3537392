import { computed, getCurrentScope, onScopeDispose, ref, watch } from 'vue'
import { saveFile } from './download'
import type { Cell } from './excel'
import { rowsIn, type ListAnswer, type ListPaging } from './list'
import type { Amount } from './money'
import { useStillHere } from './newest'
import { notifyError, notifyInfo } from './notice'
import { quietIf, refuseAnswer, RequestError, type Reply } from './request'
import { createTimeSlicer, deepClone, sleep } from './tools'

type FieldOf<Row> = { [Field in keyof Row]-?: Row[Field] extends Cell ? Field : never }[keyof Row]
/** A column's title, the field that fills it or what makes its cell from the record, and how it shows its numbers. */
export type Column<Row> = [title: string, cell: FieldOf<Row> | ((row: Row, index: number) => Cell), format?: string]

/** For amounts whose sign says whether they come or go. */
export const signedFormat = '+0.00;-0.00'

/** Amounts may arrive as text. Pass each through this, or the spreadsheet can't add up its column. */
export function amountToCell(amount: Amount): Cell {
  return typeof amount === 'string' && /^-?\d+(\.\d+)?$/.test(amount.trim()) ? Number(amount) : amount
}

/** The filtered list, read again from the back end. */
interface Pages<Row, Query> {
  fetchPage: (query: Query & ListPaging) => Reply<ListAnswer<Row>>
  query: Query
  limit?: number
  /** Says above so many rows that it takes a while; Infinity says nothing. */
  warnAbove?: number
  /** Takes the total from a request for a single row, ahead of the pages. */
  countFirst?: boolean
  /** Tells rows apart whose `id` alone doesn't. */
  rowKey?: (row: Row) => unknown
}
/** Sends a question, and again where its answer was lost. */
export type Ask = <Answer>(question: () => Promise<Answer>) => Promise<Answer>
/** Rows at hand, such as the ticked ones, or a way of their own to get them. */
interface Rows<Row> {
  rows: Row[] | ((ask: Ask) => Promise<Row[]>)
}

interface Sheet<Row> {
  /** Or a way of their own to get them, where they need further figures. */
  columns: Column<Row>[] | ((ask: Ask) => Promise<Column<Row>[]>)
}
/** For workbooks with more than one sheet or with a template. */
interface OwnWorkbook<Row, Result> {
  write: (rows: Row[], filename: string) => Promise<Result>
}

interface Described {
  title: string
  /** For an export that no button starts: it waits for a running one instead of being refused. */
  waits?: boolean
}
type Export<Row, Query, Result> = Described & (Pages<Row, Query> | Rows<Row>) & (Sheet<Row> | OwnWorkbook<Row, Result>)

const rowsPerRequest = 100
const manyRows = 1000
const shortestMask = 200

/** A list screen's exports: one at a time, and no file unless all of it is there. Leaving the screen stops them. */
export function useExport() {
  const exporting = ref(false)
  const percent = ref(0)
  let running = new AbortController()

  function stopExport() {
    running.abort()
    exporting.value = false
  }
  const isStillHere = useStillHere()
  if (getCurrentScope()) onScopeDispose(stopExport)

  const untilFinished = () =>
    new Promise<unknown>((resolve) => {
      watch(exporting, resolve, { once: true, flush: 'sync' })
    })

  /** Resolves with what `write` gave, and with nothing after a failure, which the user has been told. */
  async function exportList<Row, Query extends object = object, Result = void>(
    list: Export<Row, Query, Result>,
  ): Promise<Result | undefined> {
    // Asked here each time: of several that wait, one starts and the others go on waiting.
    while (list.waits && exporting.value) await untilFinished()
    if (exporting.value || !isStillHere()) return
    const { signal } = (running = new AbortController())
    const ask: Ask = (question) => askAgain(question, signal)
    const filename = list.title + Date.now().toString(32)
    exporting.value = true
    percent.value = 0
    try {
      const rows =
        'fetchPage' in list
          ? await gather(list, signal, (share) => {
              percent.value = share
            })
          : typeof list.rows === 'function'
            ? await list.rows(ask)
            : list.rows
      signal.throwIfAborted()
      const result =
        'write' in list ? await list.write(rows, filename) : await writeSheet(rows, list, ask, filename, signal)
      setTimeout(() => {
        if (!signal.aborted) exporting.value = false
      }, shortestMask)
      return result as Result
    } catch (error) {
      if (signal.aborted) return
      if (!(error instanceof RequestError)) console.error(error)
      exporting.value = false
      notifyError('导出失败', '')
    }
  }

  const exportingText = computed(() => (exporting.value ? `已完成${percent.value}%，请耐心等待` : ''))
  return { exporting, exportingText, exportList, stopExport }
}

const repetitions = 3
const pauseBetween = 500
/**
 * A list is only read, so a page whose answer was lost may be asked for again. A refusal has a code, and stays one. Only the
 * last failure is told: whoever gets his file needn't know of the others.
 */
async function askAgain<Answer>(question: () => Promise<Answer>, signal: AbortSignal): Promise<Answer> {
  for (let repetition = 0; ; repetition++) {
    const mayRepeat = repetition < repetitions
    try {
      return await quietIf(mayRepeat, question())
    } catch (error) {
      if (!mayRepeat || !(error instanceof RequestError)) throw error
      if (error.code !== undefined) throw refuseAnswer(error.message, undefined, error.code)
      await sleep(pauseBetween)
      signal.throwIfAborted()
    }
  }
}

const idOf = (row: unknown) => (row as { id?: unknown }).id

async function gather<Row, Query extends object>(
  { fetchPage, query, limit = rowsPerRequest, warnAbove = manyRows, countFirst, rowKey = idOf }: Pages<Row, Query>,
  signal: AbortSignal,
  progress: (percent: number) => void,
): Promise<Row[]> {
  const filters = deepClone(query)
  const rows: Row[] = []
  const seenKeys = new Set<unknown>()
  let total = 0
  let rowsToRead = 0
  const read = (paging: ListPaging) => askAgain(() => fetchPage({ ...filters, ...paging }), signal)
  const counted = countFirst ? await read({ page: 1, limit: 1 }) : undefined
  signal.throwIfAborted()
  for (let page = 1; page === 1 || (page - 1) * limit < rowsToRead; page++) {
    const answer = (await read({ page, limit })) ?? {}
    signal.throwIfAborted()
    // Each row that leaves the filter during the export moves another one onto a page that was read already.
    const left = answer.total ? total - answer.total : 0
    if (left > 0 && seenKeys.size === rows.length) {
      total -= left
      page = Math.max(0, page - 1 - Math.ceil(left / limit))
      continue
    }
    if (!total) {
      rowsToRead = total = (counted ?? answer).total ?? 0
      if (total > warnAbove) notifyInfo(`数据超出${warnAbove}条，请耐心等待`, '提示')
    }
    // New records push the older ones down: some come twice, and the last ones move past the first total.
    const received = rowsIn(answer)
    const unseen = received.filter((row) => !seenKeys.has(rowKey(row)))
    if (unseen.length < received.length) rowsToRead = Math.max(rowsToRead, answer.total ?? 0)
    for (const row of unseen) if (rowKey(row)) seenKeys.add(rowKey(row))
    rows.push(...unseen)
    progress(total ? Math.min(100, Math.round((rows.length / total) * 100)) : 100)
  }
  return rows
}

async function writeSheet<Row>(rows: Row[], sheet: Sheet<Row>, ask: Ask, filename: string, signal: AbortSignal) {
  const columns = typeof sheet.columns === 'function' ? await sheet.columns(ask) : sheet.columns
  const data: Cell[][] = []
  const yieldToPage = createTimeSlicer()
  for (const [index, row] of rows.entries()) {
    await yieldToPage()
    data.push(columns.map(([, cell]) => (typeof cell === 'function' ? cell(row, index) : (row[cell] as Cell))))
  }
  const { export_json_to_excel } = await import('./excel')
  const content = await export_json_to_excel({
    header: columns.map(([title]) => title),
    formats: columns.map(([, , format]) => format),
    data,
    type: 'blob',
  })
  signal.throwIfAborted()
  saveFile(content, `${filename}.xlsx`)
}
