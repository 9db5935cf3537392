// @vitest-environment happy-dom
import ExcelJS from 'exceljs'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { export_edit_excel, export_json_to_excel, export_jsons_to_excel } from './excel'

/**
 * Parses the exported blob again, so that the tests see what survives in the xlsx itself and not a
 * workbook in memory.
 */
async function read(content: Blob) {
  const workbook = new ExcelJS.Workbook()
  await workbook.xlsx.load(await content.arrayBuffer())
  return workbook
}
const sheetOf = async (content: Blob) => (await read(content)).worksheets[0]!
/**
 * The cells as a dense grid: each row is as long as the widest one, with null where a cell is
 * empty. Sheet rows count from 1 and the arrays from 0, so row 10 is at index 9.
 */
const valuesOf = (sheet: ExcelJS.Worksheet) =>
  Array.from({ length: sheet.rowCount }, (_row, index) =>
    Array.from({ length: sheet.columnCount }, (_cell, column) => sheet.getCell(index + 1, column + 1).value),
  )
/**
 * Merged regions as range texts such as "A2:A3".
 */
const regionsOf = (sheet: ExcelJS.Worksheet) => sheet.model.merges
const thin = { style: 'thin' }

// The spies on fetch, console.warn and the link's click would otherwise stay in place for the
// tests that follow.
afterEach(() => vi.restoreAllMocks())

describe('one sheet', () => {
  it("holds the header, then the rows in the header's style, empty cells included", async () => {
    const sheet = await sheetOf(
      await export_json_to_excel({
        header: ['ID', '用户名'],
        formats: ['+0;-0'],
        data: [
          [7, '张三'],
          [8, null],
        ],
        type: 'blob',
      }),
    )
    expect(sheet.name).toBe('Sheet')
    expect(valuesOf(sheet)).toEqual([
      ['ID', '用户名'],
      [7, '张三'],
      [8, null],
    ])
    // B3 is the cell whose value is null: it must be styled like the filled ones, or the table's
    // frame would have a gap.
    for (const address of ['A1', 'B1', 'A2', 'B3']) {
      expect(sheet.getCell(address).style).toMatchObject({
        alignment: { horizontal: 'center', vertical: 'middle' },
        border: { top: thin, left: thin, bottom: thin, right: thin },
      })
    }
    // Formats go by column. Only the first column has one here, so B2 keeps none.
    expect([sheet.getCell('A2').numFmt, sheet.getCell('B2').numFmt]).toEqual(['+0;-0', undefined])
    expect(sheet.properties.defaultRowHeight).toBe(16)
    expect(sheet.pageSetup.verticalCentered).toBe(true)
  })

  // Apart from the empty cells, an expected width is the longest text plus 2: "ID" gives 2 + 2 =
  // 4, and the five wide characters of 欧阳小明明 give 10 + 2 = 12. The 200 letters would give 202 and
  // are cut to 150.
  it.each([
    [
      'wide characters count twice',
      ['ID', '用户名'],
      [
        [1, '欧阳小明明'],
        [2, '张'],
      ],
      [4, 12],
    ],
    ['an empty cell counts 8', ['ID'], [[null], ['']], [8]],
    ['no column is wider than 150', ['备注'], [['x'.repeat(200)]], [150]],
    ['columns beyond the header get none', ['ID'], [[1, 'abcdef']], [4, undefined]],
  ])('widths: %s', async (_what, header, data, widths) => {
    const sheet = await sheetOf(await export_json_to_excel({ header, data, type: 'blob' }))
    expect(widths.map((_width, index) => sheet.getColumn(index + 1).width)).toEqual(widths)
    // Text wraps only in the case that reaches the limit of 150. A cell that doesn't wrap may have
    // no wrapText at all, hence the fallback to false.
    expect(sheet.getCell('A1').alignment.wrapText ?? false).toBe(widths[0] === 150)
  })

  it('takes given widths as they are, up to 150', async () => {
    const sheet = await sheetOf(
      await export_json_to_excel({
        header: ['A', 'B'],
        data: [['a long text', 'b']],
        colWidth: [20, 300],
        type: 'blob',
      }),
    )
    // Measured, the first column would get 11 + 2 = 13; the given 20 wins. The given 300 is still
    // cut to 150.
    expect([1, 2].map((column) => sheet.getColumn(column).width)).toEqual([20, 150])
  })

  it("writes what looks like a formula as text, and drops what a sheet can't hold", async () => {
    const sheet = await sheetOf(
      await export_json_to_excel({
        header: ['备注'],
        data: [['=HYPERLINK("http://a.cn","x")'], ['a\u0000b'], ['x'.repeat(40_000)], [Number.NaN]],
        type: 'blob',
      }),
    )
    // As a formula cell, the text would be evaluated when somebody opens the workbook.
    expect(sheet.getCell('A2').type).toBe(ExcelJS.ValueType.String)
    expect(sheet.getCell('A2').value).toBe('=HYPERLINK("http://a.cn","x")')
    // XML, which a sheet is stored as, can't contain the character U+0000.
    expect(sheet.getCell('A3').value).toBe('ab')
    // 32,767 characters are the most that Excel takes in one cell.
    expect(String(sheet.getCell('A4').value)).toHaveLength(32_767)
    expect(sheet.getCell('A5').value).toBeNull()
  })

  it('keeps filled cells above the header', async () => {
    // Positions count from 1, so the cell with top 0 lies outside the sheet and must vanish
    // without disturbing the others. With startRow 2 the header moves down and leaves row 1 to
    // these cells.
    const fill = [
      { top: 1, left: 1, value: '六月' },
      { top: 1, left: 2, value: null },
      { top: 0, left: 1, value: 'nowhere' },
    ]
    const sheet = await sheetOf(
      await export_json_to_excel({ header: ['ID', '名称'], data: [[1, '甲']], fill, startRow: 2, type: 'blob' }),
    )
    expect(valuesOf(sheet)).toEqual([
      ['六月', ''],
      ['ID', '名称'],
      [1, '甲'],
    ])
  })

  it("leaves out merges that can't be made", async () => {
    const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
    // Only the first can stay. The second shares A3 with it, the third reaches beyond Excel's
    // 16,384 columns, and the last has another shape, which the cast gets past the type check.
    const merges = [
      { top: 2, left: 1, bottom: 3, right: 1 },
      { top: 3, left: 1, bottom: 4, right: 1 },
      { top: 1, left: 1, bottom: 1, right: 20_000 },
      { s: 'A1', e: 'B1' } as never,
    ]
    const sheet = await sheetOf(
      await export_json_to_excel({ header: ['ID'], data: [[1], [2], [3]], merges, type: 'blob' }),
    )
    expect(regionsOf(sheet)).toEqual(['A2:A3'])
    // Three merges are dropped, but only two warnings are expected.
    expect(warned).toHaveBeenCalledTimes(2)
  })
})

// Names, headers, rows and merges belong together by position. The names decide how many sheets
// there are: the fourth set of rows has none and is left out.
it('several sheets have their own names, headers, rows and merges', async () => {
  const workbook = await read(
    await export_jsons_to_excel({
      sheetNames: ['商品备货', '', '订单备货'],
      header: [['商品', '数量'], ['楼宇'], []],
      data: [[['米饭', 3]], [['A区'], ['A区']], [['x']], [['more than there are sheets']]],
      merges: [[], [{ top: 2, left: 1, bottom: 3, right: 1 }]],
      type: 'blob',
    }),
  )
  // An empty name is replaced by "Sheet" and the sheet's position, here 2.
  expect(workbook.worksheets.map(({ name }) => name)).toEqual(['商品备货', 'Sheet2', '订单备货'])
  // The third sheet has an empty header, so its data starts in row 1 instead of below a blank row.
  expect(workbook.worksheets.map(valuesOf)).toEqual([
    [
      ['商品', '数量'],
      ['米饭', 3],
    ],
    [['楼宇'], ['A区'], ['A区']],
    [['x']],
  ])
  expect(regionsOf(workbook.worksheets[1]!)).toEqual(['A2:A3'])
  expect(workbook.worksheets[0]!.getCell('A2').style).toMatchObject({ alignment: { horizontal: 'center' } })
  // Unlike the header of a single-sheet export, this one has no borders.
  expect(workbook.worksheets[0]!.getCell('A1').border).toEqual({})
})

describe('saving', () => {
  it.each([
    [{ filename: '会员列表' }, '会员列表.xlsx'],
    [{ filename: '' }, 'excel-list.xlsx'],
    [{ filename: 'a', format: 'xls' }, 'a.xls'],
  ])('%o is saved as %s', async (output, name) => {
    const saved: string[] = []
    // A plain function, not an arrow, because the name is read from the link that was clicked,
    // which arrives as "this".
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function click(this: HTMLAnchorElement) {
      saved.push(this.download)
    })
    // Without type "blob" the workbook goes to the download and the promise resolves with nothing.
    expect(await export_json_to_excel({ header: ['ID'], data: [], ...output })).toBeUndefined()
    expect(saved).toEqual([name])
  })

  it('a workbook handed back is not saved', async () => {
    const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
    expect((await export_json_to_excel({ header: ['ID'], data: [], type: 'blob' })).type).toBe(
      'application/octet-stream',
    )
    expect(click).not.toHaveBeenCalled()
  })
})

describe('a filled template', () => {
  // Builds a template in memory and lets fetch return it. Row 10 is the sample row, with a
  // leftover value in a fourth column that the data doesn't have; the merged notes in rows 12 and
  // 13 show what happens below the data.
  async function template() {
    const workbook = new ExcelJS.Workbook()
    const sheet = workbook.addWorksheet('报表')
    sheet.getCell('A1').value = '平台名称'
    sheet.mergeCells('A1:C1')
    sheet.getRow(10).values = ['样例', 0, '男', 'left over']
    sheet.getRow(10).height = 30
    sheet.getCell('B10').numFmt = '0.00'
    sheet.getCell('C10').border = { bottom: { style: 'double' } }
    sheet.getCell('C10').dataValidation = { type: 'list', formulae: ['"男,女"'], allowBlank: true }
    sheet.getCell('A12').value = '填表说明'
    sheet.getCell('A12').dataValidation = { type: 'textLength', operator: 'lessThan', formulae: [100] }
    sheet.mergeCells('A12:C13')
    sheet.getCell('C13').border = { right: { style: 'thick' } }
    const content = await workbook.xlsx.writeBuffer()
    // Each call gets a new Response, since a body can be read only once.
    return vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(content as BlobPart))
  }
  // The first row ends in null, so that an empty value also has to replace the sample's "男".
  const rows = Array.from({ length: 5 }, (_row, index) => [`商户${index}`, index * 1.5, index ? '女' : null])
  const fillIn = async (data: (string | number | null)[][]) => {
    await template()
    return sheetOf(
      await export_edit_excel({
        data,
        filepath: '/static/income.xlsx',
        startRow: 10,
        fill: [{ top: 1, left: 1, value: 'Lumaro外卖' }],
        type: 'blob',
      }),
    )
  }

  it('has the data in place of the sample row, and everything below moved down', async () => {
    const sheet = await fillIn(rows)
    // The rows match only if they have three columns, so "left over" in D10 must be gone too.
    expect(valuesOf(sheet).slice(9, 14)).toEqual(rows)
    expect(sheet.getCell('A1').value).toBe('Lumaro外卖')
    // Five rows in place of one sample push the rest down by 4: row 12 becomes 16, and the merge
    // A12:C13 becomes A16:C17.
    expect(sheet.getCell('A16').value).toBe('填表说明')
    expect(regionsOf(sheet)).toEqual(['A1:C1', 'A16:C17'])
    // C13 is covered by the merge, yet its own border has to move along to C17.
    expect(sheet.getCell('C17').border).toMatchObject({ right: { style: 'thick' } })
  })

  it("gives each row the sample's style, height and choices", async () => {
    const sheet = await fillIn(rows)
    // The first, a middle and the last of the five data rows, 10 to 14.
    for (const row of [10, 12, 14]) {
      expect(sheet.getRow(row).height).toBe(30)
      expect(sheet.getCell(row, 2).numFmt).toBe('0.00')
      expect(sheet.getCell(row, 3).border).toMatchObject({ bottom: { style: 'double' } })
      expect(sheet.getCell(row, 3).dataValidation).toMatchObject({ type: 'list', formulae: ['"男,女"'] })
    }
    // Row 15 is the first below the data and must not inherit the choices. A12 is now a data cell,
    // so the rule of the notes must have left it for A16.
    expect(sheet.getCell('C15').dataValidation).toBeUndefined()
    expect(sheet.getCell('A12').dataValidation).toBeUndefined()
    expect(sheet.getCell('A16').dataValidation).toMatchObject({ type: 'textLength' })
  })

  it('with one row leaves everything below where it was', async () => {
    const sheet = await fillIn(rows.slice(0, 1))
    // One row takes the place of the one sample row, so the shift is 0.
    expect(valuesOf(sheet)[9]).toEqual(rows[0])
    expect(regionsOf(sheet)).toEqual(['A1:C1', 'A12:C13'])
  })

  it('without data is refused and nothing is fetched', async () => {
    const fetched = await template()
    await expect(export_edit_excel({ data: [], filepath: '/static/income.xlsx' })).rejects.toThrow('数据错误')
    expect(fetched).not.toHaveBeenCalled()
  })

  // The second answer has status 200, so the status alone doesn't reveal it: it fails only when
  // its content is read as a workbook.
  it.each([
    ['is missing', new Response('', { status: 404 })],
    ['is no workbook', new Response('<!doctype html>')],
  ])('saves nothing when the template %s', async (_what, answer) => {
    vi.spyOn(globalThis, 'fetch').mockResolvedValue(answer)
    const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
    // No type is given, so a success would click a download link; the click that stays away shows
    // that the error comes before saving.
    await expect(export_edit_excel({ data: [[1]], filepath: '/static/income.xlsx' })).rejects.toThrow()
    expect(click).not.toHaveBeenCalled()
  })
})
