import type { ReaderAnswer } from './excelReader.worker'

export type SheetCell = string | number | undefined

export const spreadsheetTypes = [
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'application/vnd.ms-excel',
]

/** A computer without a spreadsheet program may not know the type of these files. */
export const isSpreadsheet = ({ type, name }: File) => (type ? spreadsheetTypes.includes(type) : /\.xlsx?$/i.test(name))

/** The rows of the first sheet of an xlsx or xls file, read in a worker. Rejects when the file is no workbook. */
export async function readSheet(file: Blob): Promise<SheetCell[][]> {
  const content = await file.arrayBuffer()
  const worker = new Worker(new URL('./excelReader.worker.ts', import.meta.url), { type: 'module' })
  return new Promise<SheetCell[][]>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<ReaderAnswer>) =>
      'rows' in data ? resolve(data.rows) : reject(new Error(data.error))
    worker.onerror = () => reject(new Error('The spreadsheet reader could not be loaded'))
    worker.postMessage(content, [content])
  }).finally(() => worker.terminate())
}
