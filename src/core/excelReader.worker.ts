/*
 * Reads a workbook's first sheet outside the page's thread and answers with its rows or the error
 * as text.
 */
import { firstSheetRows } from './excelReader'
import type { SheetCell } from './readSheet'

export type ReaderAnswer = { rows: SheetCell[][] } | { error: string }

addEventListener('message', ({ data: content }: MessageEvent<ArrayBuffer>) => {
  try {
    postMessage({ rows: firstSheetRows(content) } satisfies ReaderAnswer)
  } catch (error) {
    postMessage({ error: String(error) } satisfies ReaderAnswer)
  }
})
