/*
 * Turns plans made of plain values into the bytes of an xlsx file with ExcelJS. A list of plans
 * becomes new sheets, where widths and single filled cells come before header and data, because
 * the header's style and row depend on them. A template plan loads an existing workbook and puts
 * the data in place of the sample row on its first sheet, while merged regions and entry rules
 * below that row move down. Rows and columns in the plans count from 1.
 */
import ExcelJS, { type Alignment, type Cell, type DataValidation, type Style, type Worksheet } from 'exceljs'

export type CellValue = string | number | null
export interface FilledCell {
  top: number
  left: number
  value: CellValue
}
export interface MergedRegion {
  top: number
  left: number
  bottom: number
  right: number
}

export interface SheetPlan {
  name: string
  header: CellValue[]
  /** How a column shows its numbers, where it isn't the usual way. */
  formats: (string | undefined)[]
  data: CellValue[][]
  startRow: number
  fill: FilledCell[]
  merges: MergedRegion[]
  autoWidth: boolean
  colWidth: number[]
  headerBorder: boolean
}

/** Rows that take the place of a template's sample row. */
export interface TemplatePlan {
  template: ArrayBuffer
  data: CellValue[][]
  startRow: number
  fill: FilledCell[]
  autoWidth: boolean
  colWidth: number[]
}

export type WorkbookPlan = SheetPlan[] | TemplatePlan

const widest = 150
const emptyWidth = 8
const emptyWidthInTemplate = 10

/** Builds the workbook and gives its xlsx bytes. */
export async function buildWorkbook(plan: WorkbookPlan): Promise<ArrayBuffer> {
  const workbook = new ExcelJS.Workbook()
  if (Array.isArray(plan)) for (const sheet of plan) addSheet(workbook, sheet)
  else await fillTemplate(workbook, plan)
  // Copied, so that the result is a plain ArrayBuffer of exactly the file's length, whatever
  // buffer the library wrote into.
  return new Uint8Array(await workbook.xlsx.writeBuffer()).buffer
}

function addSheet(
  workbook: ExcelJS.Workbook,
  { name, header, formats, data, startRow, fill, merges, autoWidth, colWidth, headerBorder }: SheetPlan,
) {
  const sheet = workbook.addWorksheet(name, {
    properties: { defaultRowHeight: 16 },
    pageSetup: { verticalCentered: true },
  })
  // Widths come first, since headerStyle reads them to decide about wrapping.
  if (autoWidth) setWidths(sheet, colWidth, header.length ? [header, ...data] : data, emptyWidth)
  fillCells(sheet, fill)

  let firstRow = startRow
  let styles: Partial<Style>[] = []
  if (header.length) {
    // Below what was filled in, whatever row was asked for: a title must not end up among the data.
    const headerRow = Math.max(startRow, sheet.rowCount + 1)
    // With a title filled into row 1 and a startRow of 1, the header goes to row 2 and the data
    // starts in row 3.
    firstRow = headerRow + 1
    // The data rows get these styles too, so a column's number format and alignment reach its
    // values. Without a header the list stays empty and cells keep their default style.
    styles = header.map((_title, index) => ({
      ...headerStyle(sheet.getColumn(index + 1).width, headerBorder),
      ...(formats[index] && { numFmt: formats[index] }),
    }))
    writeRow(sheet, headerRow, header, styles)
  } else if (sheet.rowCount >= startRow) {
    // Without a header, filled cells from startRow on make room instead of being overwritten: with
    // three rows of data from row 2, a cell filled in row 4 ends up in row 7.
    sheet.insertRows(
      startRow,
      data.map(() => []),
    )
  }
  data.forEach((row, index) => writeRow(sheet, firstRow + index, row, styles))
  for (const region of merges) if (region.top) merge(sheet, region)
}

function headerStyle(width: number | undefined, border: boolean): Partial<Style> {
  // Only a column that reached the width limit wraps its title, as its text may not fit.
  const alignment: Partial<Alignment> = { horizontal: 'center', vertical: 'middle', wrapText: (width ?? 0) >= widest }
  const line = { style: 'thin' } as const
  return border ? { alignment, border: { top: line, left: line, bottom: line, right: line } } : { alignment }
}

/** Writes a row's cells; those of the header's columns are styled also where they are empty. */
function writeRow(sheet: Worksheet, number: number, values: CellValue[], styles: Partial<Style>[]) {
  const row = sheet.getRow(number)
  for (let index = 0; index < Math.max(values.length, styles.length); index++) {
    const cell = row.getCell(index + 1)
    cell.value = values[index] ?? null
    if (styles[index]) cell.style = styles[index]
  }
}

function fillCells(sheet: Worksheet, fill: FilledCell[]) {
  // A row or column of 0 means the value has no place, so it is skipped.
  for (const { top, left, value } of fill) if (top && left) sheet.getCell(top, left).value = value ?? ''
}

/**
 * The largest row and column an xlsx sheet can have.
 */
const lastRow = 1_048_576
const lastColumn = 16_384

/**
 * A region that can't be merged costs only its merge: the error is logged and the rest of the
 * workbook is still built.
 */
function merge(sheet: Worksheet, { top, left, bottom, right }: MergedRegion, withStyle = true) {
  try {
    // The whole condition is negated, so that NaN, for which each comparison is false, is refused
    // as well.
    if (!(top >= 1 && left >= 1 && bottom >= top && right >= left && bottom <= lastRow && right <= lastColumn))
      throw new Error('Outside the sheet')
    if (withStyle) sheet.mergeCells(top, left, bottom, right)
    else sheet.mergeCellsWithoutStyle(top, left, bottom, right)
  } catch (error) {
    console.warn('Cells not merged', { top, left, bottom, right }, error)
  }
}

/**
 * The first character decides for the whole text: "商品" gets 2 × 2 + 2 = 6, "abc" gets 3 + 2 = 5.
 * The number 0 is text of length 1, not an empty cell.
 */
function widthOf(value: CellValue | undefined, empty: number) {
  const text = String(value ?? '')
  if (!text) return empty
  return text.charCodeAt(0) > 255 ? text.length * 2 + 2 : text.length + 2
}

function setWidths(sheet: Worksheet, given: number[], rows: CellValue[][], empty: number) {
  // Without given widths the first row decides how many columns are measured; further cells of
  // longer rows don't count.
  const widths = given.length ? [...given] : (rows[0] ?? []).map(() => 0)
  if (!given.length) {
    for (const row of rows)
      for (let index = 0; index < widths.length; index++)
        widths[index] = Math.max(widths[index]!, widthOf(row[index], empty))
  }
  widths.forEach((width, index) => {
    sheet.getColumn(index + 1).width = Math.min(width, widest)
  })
}

async function fillTemplate(
  workbook: ExcelJS.Workbook,
  { template, data, startRow, fill, autoWidth, colWidth }: TemplatePlan,
) {
  await workbook.xlsx.load(template)
  const sheet = workbook.worksheets[0]
  if (!sheet) throw new Error('The template has no sheet')
  if (autoWidth) setWidths(sheet, colWidth, data, emptyWidthInTemplate)
  // Filled before any row moves, so the positions are those of the template as it was designed,
  // and cells below the sample row move along.
  fillCells(sheet, fill)

  // The sample row itself takes the first row of data, so three rows push what follows down by
  // two.
  const moved = data.length - 1
  const regions = releaseRegions(sheet, startRow)
  moveValidations(sheet, startRow, moved)
  // At least as wide as the sample row, so that sample values in columns without data are cleared
  // too.
  const columns = data.reduce((most, row) => Math.max(most, row.length), sheet.getRow(startRow).cellCount)
  sheet.duplicateRow(startRow, moved, true)
  data.forEach((row, index) => {
    for (let column = 0; column < columns; column++)
      sheet.getCell(startRow + index, column + 1).value = row[column] ?? null
  })
  // The template's cells keep their own borders.
  for (const { top, left, bottom, right } of regions)
    merge(sheet, { top: top + moved, left, bottom: bottom + moved, right }, false)
}

/** Rows with merged cells can't be moved: undoes the regions from the sample row on, and gives those below it. */
function releaseRegions(sheet: Worksheet, startRow: number): MergedRegion[] {
  return sheet.model.merges.flatMap((range) => {
    const [first, last] = range.split(':').map((address) => sheet.getCell(address).fullAddress)
    const region = { top: first!.row, left: first!.col, bottom: last!.row, right: last!.col }
    // A region that begins above the sample row stays merged.
    if (region.top < startRow) return []
    keepingStyles(sheet, region, () => sheet.unMergeCells(range))
    // Regions that begin in the sample row are undone for good. Those below keep their old
    // position here, and the caller adds the shift.
    return region.top > startRow ? [region] : []
  })
}

/**
 * Reads each cell's style before the change and puts it back afterwards, so covered cells keep
 * their borders when a region is undone.
 */
function keepingStyles(sheet: Worksheet, { top, left, bottom, right }: MergedRegion, change: () => void) {
  const cells: { cell: Cell; style: Partial<Style> }[] = []
  for (let row = top; row <= bottom; row++)
    for (let column = left; column <= right; column++)
      cells.push({ cell: sheet.getCell(row, column), style: sheet.getCell(row, column).style })
  change()
  for (const { cell, style } of cells) cell.style = style
}

/** Each row of data takes the sample row's rules for what may be entered; the rules below it move down. */
function moveValidations(sheet: Worksheet, startRow: number, moved: number) {
  const { dataValidations } = sheet as Worksheet & { dataValidations: { model: Record<string, DataValidation> } }
  const rules: Record<string, DataValidation> = {}
  for (const [address, rule] of Object.entries(dataValidations.model)) {
    // Splits "B5" into "B" and 5. With startRow 5 and a shift of 2, its rule then covers B5, B6
    // and B7, while that of B8 goes to B10.
    const column = address.replace(/\d+$/, '')
    const row = Number(address.slice(column.length))
    const lastRowOfRule = row === startRow ? row + moved : row
    const offset = row > startRow ? moved : 0
    for (let number = row; number <= lastRowOfRule; number++) rules[`${column}${number + offset}`] = rule
  }
  // Collected apart and swapped in at the end, so a moved rule can't overwrite one that hasn't
  // been read yet.
  dataValidations.model = rules
}
