import type { ReaderAnswer } from './excelReader.worker'

export type SheetCell = string | number | undefined

export const spreadsheetTypes = [
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'application/vnd.ms-excel',
]

/** By its name: a computer without a spreadsheet program knows no type for these files, and one with Excel gives a CSV file theirs. */
export const isSpreadsheet = ({ name }: File) => /\.xlsx?$/i.test(name)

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
