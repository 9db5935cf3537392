/*
 * Compares the figures a page shows with those it asks for, exports or saves: the rider ledger,
 * the statistics and the insurance settings. The tests take their expected values from the demo
 * records, or plant an answer through `troubles`.
 */
import ExcelJS from 'exceljs'
import { chooseOption, expect, test } from '../fixtures'
import { button, field, queryOf, row, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

test('a split entry hides its balance on the screen, but not in the export', async ({ open, demo }) => {
  const entry = demo.platform.records.delivererLogs.rows.find((one) => one.is_log === 1)!
  const page = await open('/takeout/delivery/account/logList', { as: 'admin' })
  await chooseOption(page, '来源', '订单收付通')
  const query = await queryOf(page, 'logList', () => button(page, '查找').click())
  // No date was picked: the default range reaches the last millisecond of today in local time, so
  // browser and test need the same time zone.
  expect(Number(query.end)).toBe(new Date().setHours(23, 59, 59, 999))
  await expect(row(page, '+4.8')).toContainText('已分账')

  // Waiting starts before the click, or a quick download could be missed.
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, '导出所筛选数据').click()])
  const sheet = (await new ExcelJS.Workbook().xlsx.readFile(await download.path())).worksheets[0]!
  // The header and one entry make two rows. H2 holds the balance for which the screen says 已分账.
  expect(sheet.rowCount).toBe(2)
  expect(['E2', 'G2', 'H2'].map((cell) => sheet.getCell(cell).value)).toEqual(['订单收付通', 4.8, entry.after_balance])
})

test("a rider's figures are found by name and recomputed, but not for a month", async ({ open, demo }) => {
  const { real_name, mobile } = demo.platform.records.deliverers.get(1)
  const page = await open('/takeout/data/delivery/index', { as: 'admin' })
  await page.getByText('最近一周').click()
  await field(page, '请输入配送员姓名').fill(` ${real_name} `)
  await button(page, '查找').click()
  await expect(page.getByText('共 1 条')).toBeVisible()
  await outwaitClickGuard(page)
  const query = await queryOf(page, 'refreshStatistic', () => button(row(page, mobile), '刷新数据').click())
  expect(query.did).toBe('1')

  await page.getByText('最近一个月').click()
  await button(page, '刷新数据').first().click()
  await expect(page.getByText('请保证时间间隔小于31天')).toBeVisible()
})

test('insurance settings keep fields that the form does not show', async ({ open, demo }) => {
  demo.platform.troubles.push({
    path: 'config/insurance',
    // It is read once more before it is saved.
    times: 2,
    data: { code: 20000, data: { item: { is_open: 0, plan: 'B' } } },
  })
  const page = await open('/takeout/delivery/insurance/config', { as: 'admin' })
  const body = await sentBy(page, 'config/insurance', () => button(page, '保存').click())
  // 0 becomes 2 for `is_open`, the missing `is_auto` is sent as 2 as well, and `plan`, which the
  // form does not show, comes back untouched.
  expect(body).toEqual({ item: { is_open: 2, is_auto: 2, plan: 'B' } })
})
