import { read, type CellObject } from '@e965/xlsx'
import type { SheetCell } from './readSheet'

/** A zip archive (xlsx), a compound file (xls), or the markup that some exports call xls. */
const workbookStart = /^(PK|\xD0\xCF\x11\xE0|(\xEF\xBB\xBF)?\s*<)/

/** A formula gives its cached result, rich text and links their text, an error nothing. */
function valueOf(cell: CellObject | undefined): SheetCell {
  if (cell?.v === undefined || cell.t === 'e') return undefined
  return typeof cell.v === 'number' ? cell.v : String(cell.v)
}

export function firstSheetRows(content: ArrayBuffer): SheetCell[][] {
  // The library would read anything else as a text of comma-separated values.
  if (!workbookStart.test(String.fromCharCode(...new Uint8Array(content.slice(0, 16))))) throw new Error('No workbook')
  const workbook = read(content, { dense: true, sheets: 0, cellFormula: false, cellHTML: false, cellText: false })
  const sheet = workbook.Sheets[workbook.SheetNames[0]!]!
  const rows = Array.from(sheet['!data'] ?? [], (cells = []) => Array.from(cells, valueOf))
  // Every cell of a merged region shows the first one's value.
  for (const { s: start, e: end } of sheet['!merges'] ?? [])
    for (const cells of rows.slice(start.r, end.r + 1))
      for (let column = start.c; column <= end.c; column++) cells[column] = rows[start.r]![start.c]
  return rows
}
