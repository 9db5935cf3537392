import { saveFile } from './download'
import type { WorkerAnswer, WorkerMessage } from './excel.worker'
import { createTimeSlicer } from './tools'
import type { CellValue, FilledCell, MergedRegion, SheetPlan, TemplatePlan } from './workbook'

/** What a caller may put into a cell. It is written as a text or a number, never as a formula. */
export type Cell = string | number | null | undefined
export type OutputType = 'file' | 'blob'

interface Output<Type extends OutputType> {
  filename?: string
  /** The extension only: the content is always xlsx. */
  format?: string
  /** "blob" resolves with the workbook in place of saving it. */
  type?: Type
}
type Result<Type extends OutputType> = Promise<Type extends 'blob' ? Blob : void>

interface ListOptions<Type extends OutputType> extends Output<Type> {
  header: Cell[]
  /** How a column shows its numbers, as a spreadsheet writes it ("0.00"). */
  formats?: (string | undefined)[]
  data: Cell[][]
  startRow?: number
  fill?: FilledCell[]
  merges?: MergedRegion[]
  autoWidth?: boolean
  colWidth?: number[]
  sheetName?: string
}

/** One sheet: a header row and the rows below it. */
export function export_json_to_excel<Type extends OutputType = 'file'>({
  header,
  formats = [],
  data,
  startRow = 1,
  fill = [],
  merges = [],
  autoWidth = true,
  colWidth = [],
  sheetName = 'Sheet',
  ...output
}: ListOptions<Type>): Result<Type> {
  return produce(
    [
      {
        name: sheetName,
        header: cells(header),
        formats: [...formats],
        data,
        startRow,
        fill: filled(fill),
        merges: merged(merges),
        autoWidth,
        colWidth: [...colWidth],
        headerBorder: true,
      },
    ],
    output,
  )
}

interface SheetsOptions<Type extends OutputType> extends Output<Type> {
  header: Cell[][]
  data: Cell[][][]
  sheetNames?: string[]
  merges?: MergedRegion[][]
  autoWidth?: boolean
}

/** Several sheets, each with its header row. */
export function export_jsons_to_excel<Type extends OutputType = 'file'>({
  header,
  data,
  sheetNames = ['Sheet'],
  merges = [],
  autoWidth = true,
  ...output
}: SheetsOptions<Type>): Result<Type> {
  return produce(
    sheetNames.map((name, index) => ({
      name: name || `Sheet${index + 1}`,
      header: cells(header[index] ?? []),
      formats: [],
      data: data[index] ?? [],
      startRow: 1,
      fill: [],
      merges: merged(merges[index] ?? []),
      autoWidth,
      colWidth: [],
      headerBorder: false,
    })),
    output,
  )
}

interface TemplateOptions<Type extends OutputType> extends Output<Type> {
  data: Cell[][]
  /** The template's address. */
  filepath: string
  /** The template's sample row, whose place the data takes. */
  startRow?: number
  fill?: FilledCell[]
  autoWidth?: boolean
  colWidth?: number[]
}

/** Rows filled into a template workbook. */
export async function export_edit_excel<Type extends OutputType = 'file'>({
  data,
  filepath,
  startRow = 2,
  fill = [],
  autoWidth = true,
  colWidth = [],
  ...output
}: TemplateOptions<Type>): Result<Type> {
  if (!data?.length) throw new Error('数据错误')
  const answer = await fetch(filepath)
  if (!answer.ok) throw new Error(`${filepath}: ${answer.status}`)
  return produce(
    { template: await answer.arrayBuffer(), data, startRow, fill: filled(fill), autoWidth, colWidth: [...colWidth] },
    output,
  )
}

const longestText = 32_767
/** XML forbids control characters, U+FFFE, U+FFFF and lone surrogates: one of them makes the whole file unreadable. */
const forbiddenInXml = /[^\t\n\r\x20-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu

function cell(value: Cell): CellValue {
  if (value === null || value === undefined) return null
  if (typeof value === 'number') return Number.isFinite(value) ? value : null
  return String(value).slice(0, longestText).replace(forbiddenInXml, '')
}
// Plain copies: the records of a screen's state can't be sent to a worker.
const cells = (row: Cell[]) => row.map(cell)
const filled = (fill: FilledCell[]) => fill.map(({ top, left, value }) => ({ top, left, value: cell(value) }))
const merged = (merges: MergedRegion[]) => merges.map(({ top, left, bottom, right }) => ({ top, left, bottom, right }))

/** A plan whose rows are still as the caller gave them. */
type Draft<Plan> = Omit<Plan, 'data'> & { data: Cell[][] }
type WorkbookDraft = Draft<SheetPlan>[] | Draft<TemplatePlan>

async function produce<Type extends OutputType>(
  plan: WorkbookDraft,
  { filename, format = 'xlsx', type }: Output<Type>,
) {
  const content = new Blob([await build(plan)], { type: 'application/octet-stream' })
  if (type === 'blob') return content as Awaited<Result<Type>>
  saveFile(content, `${filename || 'excel-list'}.${format}`)
  return undefined as Awaited<Result<Type>>
}

/** In a worker, so that the page goes on answering; in the page itself where no worker can be loaded. */
async function build(plan: WorkbookDraft): Promise<ArrayBuffer> {
  const worker =
    typeof Worker === 'undefined'
      ? undefined
      : new Worker(new URL('./excel.worker.ts', import.meta.url), { type: 'module' })
  const answer = worker && (await answerOf(worker, plan))
  if (answer && 'error' in answer) throw new Error(answer.error)
  if (answer) return answer.content
  const { buildWorkbook } = await import('./workbook')
  const ready = <Plan extends { data: Cell[][] }>(draft: Plan) => ({ ...draft, data: draft.data.map(cells) })
  return buildWorkbook(Array.isArray(plan) ? plan.map(ready) : ready(plan))
}

async function answerOf(worker: Worker, plan: WorkbookDraft) {
  const send = (message: WorkerMessage) => worker.postMessage(message)
  let failed = false
  const answer = new Promise<WorkerAnswer | undefined>((resolve) => {
    worker.onmessage = ({ data }: MessageEvent<WorkerAnswer>) => resolve(data)
    worker.onerror = () => {
      failed = true
      resolve(undefined)
    }
  }).finally(() => worker.terminate())

  const yieldToPage = createTimeSlicer()
  for (const [sheet, { data }] of [plan].flat().entries()) {
    for (const rows of portions(data)) {
      await yieldToPage()
      if (failed) return answer
      send({ sheet, rows: rows.map(cells) })
    }
  }
  const withoutRows = <Plan extends { data: Cell[][] }>(draft: Plan) => ({ ...draft, data: [] })
  send({ plan: Array.isArray(plan) ? plan.map(withoutRows) : withoutRows(plan) })
  return answer
}

const cellsPerMessage = 5000

/** Copying a whole list to the worker at once would hold up the page. */
function* portions(rows: Cell[][]) {
  const size = Math.max(1, Math.floor(cellsPerMessage / (rows[0]?.length || 1)))
  for (let first = 0; first < rows.length; first += size) yield rows.slice(first, first + size)
}
