// Writes the templates of the quarterly reports into public/static. After changing their heads: npx tsx scripts/reportTemplates.ts
import { fileURLToPath } from 'node:url'
import ExcelJS, { type Style, type Worksheet } from 'exceljs'
import {
  identityTitle,
  incomeHeads,
  incomeTitle,
  leavesOf,
  marketIdentityHeads,
  taxIdentityHeads,
  type Head,
} from '../src/screens/finance/reports/heads'

/**
 * Rows and columns count from 1 and both ends are included, in the order `mergeCells` takes them.
 */
type Region = [top: number, left: number, bottom: number, right: number]

const thin = { style: 'thin' } as const
const font = { name: '宋体', size: 10 }
const plain: Partial<Style> = { font, alignment: { vertical: 'middle', wrapText: true } }
const boxed: Partial<Style> = {
  font,
  alignment: { horizontal: 'center', vertical: 'middle', wrapText: true },
  border: { top: thin, left: thin, bottom: thin, right: thin },
}
const heading: Partial<Style> = { ...boxed, font: { ...font, bold: true } }
const declaration = '声明：本表根据国家税收法律法规及相关规定填报，所填内容真实、准确、完整。'

/**
 * Writes to the top left cell and merges only if the region is larger than one cell. Each cell
 * gets its own copy of the style, so that a number format set later on one cell does not reach the
 * others.
 */
function put(sheet: Worksheet, region: Region, value: string | number, style = plain) {
  const [top, left, bottom, right] = region
  Object.assign(sheet.getCell(top, left), { value, style: structuredClone(style) })
  if (bottom > top || right > left) sheet.mergeCells(...region)
}

/** A group spans its columns, a column the rows down to `bottom`. */
function putHeads(sheet: Worksheet, heads: Head[], top: number, bottom: number, left = 1) {
  // With rows 5 to 8, a column without children fills all four, while a group fills row 5 and its
  // children start in row 6. A group of three columns that starts at 1 ends at 3, and the next
  // head starts at 4.
  for (const head of heads) {
    const right = left + leavesOf([head]).length - 1
    put(sheet, [top, left, head.children ? top : bottom, right], head.title, heading)
    if (head.children) putHeads(sheet, head.children, top + 1, bottom, left)
    left = right + 1
  }
  sheet.getRow(bottom).height = 48
}

function putRow(
  sheet: Worksheet,
  row: number,
  heads: Head[],
  valueOf: (head: Head, column: number) => string | number,
) {
  leavesOf(heads).forEach((head, index) =>
    put(sheet, [row, index + 1, row, index + 1], valueOf(head, index + 1), boxed),
  )
}

/** Every row of data takes this row's style and its choices. */
function putSampleRow(sheet: Worksheet, row: number, heads: Head[]) {
  // Comes first because `put` replaces the whole style, which would wipe out a number format set
  // before it.
  putRow(sheet, row, heads, () => '')
  const choices: Record<string, string> = { has_license: '是,否', has_tax_obligation: '是,否', main_type: '1,2,3,4,5' }
  leavesOf(heads).forEach(({ field = '' }, index) => {
    const cell = sheet.getCell(row, index + 1)
    // Excel wants a list written in place as one quoted text, so the formula carries its own
    // quotation marks.
    if (choices[field]) cell.dataValidation = { type: 'list', allowBlank: true, formulae: [`"${choices[field]}"`] }
    // Matching fields show two decimals: 12.5 appears as 12.50. A head without a field counts as
    // '' and gets neither format nor choices.
    if (/income|amount|^sell_|^transport_|remuneration|_fee$|commission/.test(field)) cell.numFmt = '0.00'
  })
}

/** The cells of one row that the export fills, each reaching to the next. */
function putBlanks(sheet: Worksheet, row: number, starts: number[], width: number, height: number) {
  // Starts of 1, 16 and 30 give the columns 1–15, 16–29 and 30 up to `width`.
  starts.forEach((left, index) => put(sheet, [row, left, row, (starts[index + 1] ?? width + 1) - 1], ''))
  sheet.getRow(row).height = height
}

/**
 * Takes three rows from `row` on: the declaration, a high blank from `sealColumn` to the right
 * edge, and a blank across the whole width.
 */
function putFoot(sheet: Worksheet, row: number, sealColumn: number, width: number) {
  put(sheet, [row, 1, row, width], declaration)
  putBlanks(sheet, row + 1, [sealColumn], width, 60)
  putBlanks(sheet, row + 2, [1], width, 48)
}

async function write(name: string, title: string, heads: Head[], draw: (sheet: Worksheet, width: number) => void) {
  const workbook = new ExcelJS.Workbook()
  // A height of 0 leaves the number of pages open, so only the width is squeezed onto one page.
  const pageSetup = { orientation: 'landscape', fitToPage: true, fitToHeight: 0 } as const
  const sheet = workbook.addWorksheet('报送表', { pageSetup })
  const width = leavesOf(heads).length
  put(sheet, [1, 1, 1, width], title, { font: { ...font, size: 18, bold: true }, alignment: boxed.alignment })
  sheet.getRow(1).height = 36
  // Row 1 holds the title, so `draw` starts below it; `width` is the number of leaf columns.
  draw(sheet, width)
  await workbook.xlsx.writeFile(fileURLToPath(new URL(`../public/static/${name}.xlsx`, import.meta.url)))
}

await write('income', incomeTitle, incomeHeads, (sheet, width) => {
  put(sheet, [2, 1, 2, width], '金额单位：人民币元（列至角分）', { font, alignment: { horizontal: 'right' } })
  for (const row of [3, 4]) putBlanks(sheet, row, [1, 16, 30], width, 30)
  putHeads(sheet, incomeHeads, 5, 8)
  // Numbers the columns 1, 2, 3 and so on, below the heads.
  putRow(sheet, 9, incomeHeads, (_, column) => column)
  putSampleRow(sheet, 10, incomeHeads)
  putFoot(sheet, 11, 15, width)
})

await write('fellowInfo', identityTitle, taxIdentityHeads, (sheet, width) => {
  putBlanks(sheet, 3, [1, 6, 17, 19, 23], width, 42)
  putHeads(sheet, taxIdentityHeads, 4, 5)
  putSampleRow(sheet, 6, taxIdentityHeads)
  putFoot(sheet, 7, 14, width)
})

// The heads have just row 2, so they must be flat: children of a group would land in row 3, which
// the field names take.
await write('business', identityTitle, marketIdentityHeads, (sheet) => {
  putHeads(sheet, marketIdentityHeads, 2, 2)
  putRow(sheet, 3, marketIdentityHeads, ({ field }) => field!)
  putSampleRow(sheet, 4, marketIdentityHeads)
})
