/*
 * Runs whole exports through `useExport` and checks the workbook, the requests and the notices
 * that result. An array plays the back end and answers page by page; some tests change it between
 * requests, as records come and go. Saving is mocked, so the blob handed to it is read back with
 * ExcelJS. Calls are cleared after each test, since assertions count them or look at the last one.
 */
import ExcelJS from 'exceljs'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { saveFile } from './download'
import { amountToCell, useExport, type Ask, type Column } from './export'
import { notifyError, notifyInfo } from './notice'
import { RequestError } from './request'

vi.mock('./download', () => ({ saveFile: vi.fn() }))
vi.mock('./notice', () => ({ notifyError: vi.fn(), notifyInfo: vi.fn() }))

interface Member {
  id: number
  names: string
  register_at: number
  group?: { title: string }
}
const members = (count: number): Member[] =>
  Array.from({ length: count }, (_member, index) => ({ id: index + 1, names: `会员${index + 1}`, register_at: 0 }))
const columns: Column<Member>[] = [
  ['ID', 'id'],
  ['用户名', 'names'],
  ['会员分组', ({ group }) => group?.title ?? '-'],
]

const backEnd = (stored: Member[]) =>
  vi.fn(async ({ page, limit }: { page: number; limit: number; keyword?: string }) => ({
    items: stored.slice((page - 1) * limit, page * limit),
    total: stored.length,
  }))

async function savedRows() {
  const [content] = vi.mocked(saveFile).mock.lastCall!
  const workbook = new ExcelJS.Workbook()
  await workbook.xlsx.load(await content.arrayBuffer())
  // ExcelJS counts rows and cells from 1 and leaves index 0 empty, so both levels drop it.
  return workbook.worksheets[0]!.getSheetValues()
    .slice(1)
    .map((row) => (row as unknown[]).slice(1))
}

beforeEach(() => {
  vi.spyOn(Date, 'now').mockReturnValue(1_700_000_000_000)
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.clearAllMocks()
})

it('writes amounts as numbers, other digits as text, and nothing that XML forbids', async () => {
  await useExport().exportList({
    title: '订单',
    rows: [{ money: '118.50', mobile: '013800', remark: '少\uFFFF辣\uD83D\n🌶' }],
    columns: [
      ['金额', ({ money }) => amountToCell(money)],
      ['电话', 'mobile'],
      ['备注', 'remark'],
    ],
  })
  // The amount becomes a number, while the phone number stays text and keeps its leading zero.
  // U+FFFF and the lone surrogate are dropped; the pepper, a complete pair, stays.
  expect((await savedRows())[1]).toEqual([118.5, '013800', '少辣\n🌶'])
})

describe('the filtered list', () => {
  it('has each row once and loses none when new ones come in meanwhile', async () => {
    const stored = members(4)
    // Page 1 gives 1 and 2 of 4. With 9 in front, page 2 gives 2 and 3 of 5; the repeated 2 raises
    // the rows to read to 5, so page 3 is read too and brings 4.
    const fetchPage = async (query: { page: number; limit: number }) => {
      if (query.page === 2) stored.unshift({ id: 9, names: '新会员', register_at: 0 })
      return backEnd(stored)(query)
    }
    await useExport().exportList({ title: '会员', fetchPage, query: {}, limit: 2, columns })
    expect((await savedRows()).map(([id]) => id)).toEqual(['ID', 1, 2, 3, 4])
  })

  it('loses none when others leave the filter meanwhile, as a withdrawal that is approved', async () => {
    const stored = members(7)
    // Pages 1 and 2 give 1 to 4 of 7. Then three leave, so reading goes back ceil(3 / 2) = 2
    // pages, to page 1, which now holds 4 and 5; 4 is skipped as seen. The length check keeps the
    // removal from happening again when page 3 is asked for once more.
    const fetchPage = async (query: { page: number; limit: number }) => {
      if (query.page === 3 && stored.length === 7) stored.splice(0, 3)
      return backEnd(stored)(query)
    }
    await useExport().exportList({ title: '提现', fetchPage, query: {}, limit: 2, columns })
    expect((await savedRows()).map(([id]) => id)).toEqual(['ID', 1, 2, 3, 4, 5, 6, 7])
  })

  it('keeps rows that share an id when they have a key of their own', async () => {
    const fetchPage = backEnd(['外卖', '自取', '店内'].map((names) => ({ id: 7, names, register_at: 0 })))
    // By id alone, page 1 would still give both its rows, because keys are noted after the page is
    // filtered, but the third row would count as seen and be lost.
    const rowKey = ({ names }: Member) => names
    await useExport().exportList({ title: '营业统计', fetchPage, query: {}, limit: 2, columns, rowKey })
    expect((await savedRows()).map(([, name]) => name)).toEqual(['用户名', '外卖', '自取', '店内'])
  })

  it('is read again from page 1 in pages of its own, with the filters as they were', async () => {
    const { exportList } = useExport()
    const query = reactive({ page: 3, limit: 10, keyword: '会' })
    const fetchPage = backEnd(members(250))
    const exporting = exportList({ title: '会员列表', fetchPage, query, columns })
    // The filters are copied within the call itself, before its first wait, so this change comes
    // too late to reach them.
    query.keyword = 'changed meanwhile'
    await exporting
    expect(fetchPage.mock.calls.map(([sent]) => sent)).toEqual(
      [1, 2, 3].map((page) => ({ page, limit: 100, keyword: '会' })),
    )
    const rows = await savedRows()
    expect([rows.length, rows[0], rows[250]]).toEqual([251, ['ID', '用户名', '会员分组'], [250, '会员250', '-']])
    expect(vi.mocked(saveFile).mock.lastCall![1]).toBe('会员列表1hf7uaq00.xlsx')
    expect(query.page).toBe(3)
  })

  // Page 1 is asked for even when the list is empty. A further page is read only while the rows
  // before it are fewer than the total: 100 < 100 fails, 100 < 101 holds.
  it.each([
    { rows: 0, limit: undefined, requests: 1 },
    { rows: 100, limit: undefined, requests: 1 },
    { rows: 101, limit: undefined, requests: 2 },
    { rows: 120, limit: 50, requests: 3 },
  ])('of $rows rows takes $requests requests', async ({ rows, limit, requests }) => {
    const fetchPage = backEnd(members(rows))
    await useExport().exportList({ title: '', fetchPage, query: {}, limit, columns })
    expect(fetchPage).toHaveBeenCalledTimes(requests)
    expect(await savedRows()).toHaveLength(rows + 1)
  })

  // The limit itself is still quiet: 1000 > 1000 fails, 1001 > 1000 holds. Undefined takes the
  // default of 1000.
  it.each([
    [1000, undefined, 0],
    [1001, undefined, 1],
    [1001, Infinity, 0],
  ])('of %i rows (limit of the notice: %s) says %i times that it takes a while', async (rows, warnAbove, notices) => {
    await useExport().exportList({ title: '', fetchPage: backEnd(members(rows)), query: {}, warnAbove, columns })
    expect(vi.mocked(notifyInfo).mock.calls).toEqual(Array(notices).fill(['数据超出1000条，请耐心等待', '提示']))
  })

  it('tells how far it is', async () => {
    const { exporting, exportingText, exportList } = useExport()
    const shown: string[] = []
    const stored = backEnd(members(120))
    const told = (query: { page: number; limit: number }) => {
      shown.push(exportingText.value)
      return stored(query)
    }
    expect(exportingText.value).toBe('')
    await exportList({ title: '', fetchPage: told, query: {}, limit: 50, columns })
    // Each text is taken as a request goes out, so it tells of the pages before: 50 of 120 is 42%,
    // 100 of 120 is 83%.
    expect([...shown, exportingText.value]).toEqual([0, 42, 83, 100].map((percent) => `已完成${percent}%，请耐心等待`))
    // The mask stays 200 ms longer than the export, so `exporting` is still true when the call
    // resolves.
    await vi.waitFor(() => expect(exporting.value).toBe(false))
  })

  it('tells 100% of nothing, also when the answer lacks its fields', async () => {
    const { exportingText, exportList } = useExport()
    await exportList({ title: '', fetchPage: async () => ({}), query: {}, columns })
    expect(exportingText.value).toBe('已完成100%，请耐心等待')
    expect(await savedRows()).toEqual([['ID', '用户名', '会员分组']])
  })

  it('asks again for a page whose answer was lost', async () => {
    const stored = backEnd(members(250))
    // One question survives three losses, as it is repeated up to three times. The fourth try
    // finds 0 and passes but leaves -1, which is truthy, hence the reset before the second export.
    let lost = 3
    const fetchPage = async (query: { page: number; limit: number }) => {
      if (query.page === 2 && lost--) throw new RequestError('offline')
      return stored(query)
    }
    await useExport().exportList({ title: '', fetchPage, query: {}, columns })
    expect(await savedRows()).toHaveLength(251)
    lost = 3
    const rows = async (ask: Ask) => (await ask(() => fetchPage({ page: 2, limit: 100 }))).items
    await useExport().exportList({ title: '', rows, columns })
    expect(await savedRows()).toHaveLength(101)
  })

  it("that can't be read whole leaves no file, and can be tried again at once", async () => {
    const { exporting, exportList } = useExport()
    const stored = backEnd(members(500))
    // An error with a code is a refusal and isn't repeated, so page 3 is the third and last call.
    // Its message is told before the general one.
    const failing = vi.fn(async (query: { page: number; limit: number }) => {
      if (query.page === 3) throw new RequestError('没有权限', 40003)
      return stored(query)
    })
    await exportList({ title: '', fetchPage: failing, query: {}, columns })
    expect(failing).toHaveBeenCalledTimes(3)
    expect(saveFile).not.toHaveBeenCalled()
    expect(vi.mocked(notifyError).mock.calls).toEqual([
      ['没有权限', undefined],
      ['导出失败', ''],
    ])
    expect(exporting.value).toBe(false)
    await exportList({ title: '', fetchPage: stored, query: {}, columns })
    expect(await savedRows()).toHaveLength(501)
  })
})

it('ticked rows are written as they are held', async () => {
  await useExport().exportList({ title: '会员列表', rows: members(2).reverse(), columns })
  expect(await savedRows()).toEqual([
    ['ID', '用户名', '会员分组'],
    [2, '会员2', '-'],
    [1, '会员1', '-'],
  ])
})

it('a second press waits for the first to end', async () => {
  const { exportList } = useExport()
  const fetchPage = backEnd(members(1))
  // The first call sets `exporting` before it waits for anything, so the second, which lacks
  // `waits`, returns at once and isn't queued.
  await Promise.all([1, 2].map(() => exportList({ title: '', fetchPage, query: {}, columns })))
  expect(fetchPage).toHaveBeenCalledTimes(1)
  expect(saveFile).toHaveBeenCalledTimes(1)
})

it('leaving the screen stops without a file, a further request or a notice', async () => {
  const scope = effectScope()
  const { exportList } = scope.run(useExport)!
  const stored = backEnd(members(500))
  const fetchPage = vi.fn(async (query: { page: number; limit: number }) => {
    // Stopping the scope aborts the export while page 2 is under way. The answer still arrives,
    // but the signal is checked before its rows are used.
    if (query.page === 2) scope.stop()
    return stored(query)
  })
  await exportList({ title: '', fetchPage, query: {}, columns })
  expect(fetchPage).toHaveBeenCalledTimes(2)
  expect(saveFile).not.toHaveBeenCalled()
  expect(notifyError).not.toHaveBeenCalled()
})

it('a workbook of its own gets the rows and the name, and its result is handed back', async () => {
  const write = vi.fn(async (rows: Member[], filename: string) => `${rows.length} ${filename}`)
  expect(await useExport().exportList({ title: '备货清单', fetchPage: backEnd(members(3)), query: {}, write })).toBe(
    '3 备货清单1hf7uaq00',
  )
  expect(saveFile).not.toHaveBeenCalled()
})

it('an export that no button started follows the one that runs, unless the screen was left', async () => {
  const scope = effectScope()
  const { exportList } = scope.run(() => useExport())!
  const title = '会员'
  const first = exportList({ title, columns, fetchPage: backEnd(members(3)), query: {} })
  const pressed = exportList({ title, columns, rows: members(2) })
  const generated = exportList({ title, columns, rows: members(1), waits: true })
  const another = exportList({ title, columns, rows: members(4), waits: true })
  // `pressed` is refused. When the first ends, both waiting exports wake: `generated` starts, and
  // `another` finds `exporting` true again and goes on waiting. The last file thus has four rows
  // and the header.
  await Promise.all([first, pressed, generated, another])
  expect(saveFile).toHaveBeenCalledTimes(3)
  expect(await savedRows()).toHaveLength(5)

  // The previous export's mask is still up, so this one waits. Stopping the scope clears the mask
  // and wakes it, only to find the screen left.
  const late = exportList({ title, columns, rows: members(1), waits: true })
  scope.stop()
  await late
  expect(saveFile).toHaveBeenCalledTimes(3)
})
