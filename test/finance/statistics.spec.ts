/*
 * Checks the finance statistics from three sides: the figures shown, the workbooks exported from
 * them and the queries that the page sends. `loaded` separates the steps, so that no figure is
 * read from a list still being fetched. `queryOf` and `sentBy` run an action and give back what
 * was sent because of it, which lets a test compare a recalculation with the list it belongs to.
 * Server troubles are queued just before the action that should meet them.
 */
import type { Locator, Page } from '@playwright/test'
import { periodText } from '@/screens/finance/statistics/days'
import { chooseOption, expect, test } from '../fixtures'
import { button, chooseRadio, queryOf, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { bodyRows, exported, inShop } from './financePage'

/**
 * Needs at least one row, so it can't be used where a list is expected to be empty.
 */
const loaded = async (page: Page) => {
  await expect(bodyRows(page).first()).toBeVisible()
  await expect(page.locator('.list-table')).toHaveAttribute('aria-busy', 'false')
}

test('a day equals the sum of its settlement detail, and is confirmed once, as it was shown', async ({
  open,
  demo,
}) => {
  const page = await open('/takeout/finance/platform', { as: 'admin' })
  await loaded(page)
  // A locator is resolved at each use, so `day` still finds the last such row after the list was
  // read again.
  const day = bodyRows(page)
    .filter({ has: page.locator('.picture-cell') })
    .last()
  // Finds the cell through the place of its header, taken from the page that the row belongs to,
  // so it serves the popup's totals too. The first character is the currency sign: ￥12.30 becomes
  // 12.3.
  const amountIn = async (row: Locator, name: string) => {
    const names = await row.page().getByRole('columnheader').allInnerTexts()
    const cell = row.locator('td').nth(names.map((text) => text.trim()).indexOf(name))
    return parseFloat((await cell.innerText()).trim().slice(1))
  }
  const [income, paid] = [await amountIn(day, '商户收入'), await amountIn(day, '用户实付')]

  const [detail] = await Promise.all([page.waitForEvent('popup'), button(day, '详情').click()])
  await loaded(detail)
  const { sheet, cells } = await exported(detail, '导出全部')
  expect(cells(1)).toHaveLength(35)
  const orders = Array.from({ length: sheet.rowCount - 1 }, (_, index) => cells(index + 2))
  // Cancelled orders don't count towards the day's income. A cell that isn't a number gives NaN,
  // which `|| 0` turns into nothing.
  const sum = orders.filter((order) => order[4] !== '已取消').reduce((all, order) => all + (Number(order[5]) || 0), 0)
  // Adding many decimals leaves tiny rounding errors, so the sum is compared to two places.
  expect(sum).toBeCloseTo(income, 2)
  await chooseOption(detail, '每页条数', '100条/页')
  const totals = detail.locator('tfoot tr')
  // Polled, because the totals change only when the larger page has arrived.
  await expect.poll(() => amountIn(totals, '商户收入')).toBe(income)
  expect(await amountIn(totals, '用户实付')).toBe(paid)
  await detail.close()

  const read = page.waitForResponse(/platformStatistic/)
  const body = await sentBy(page, 'refreshPlatformStatic', () => button(day, '核算').click())
  expect(body).toEqual({ area_id: expect.any(Number), start_at: expect.any(Number), is_all: 2 })
  await read
  // The stored orders now differ from the figures on the screen. The first confirmation must
  // therefore only announce the new figures, and the second one settles the day.
  for (const order of demo.platform.records.orders.rows) order.box_price = 9
  await outwaitClickGuard(page)
  await button(day, '对账').click()
  await button(page, '确定').click()
  await expect(page.getByText('当日财务数据已更新')).toBeVisible()
  await outwaitClickGuard(page)
  await button(day, '对账').click()
  await button(page, '确定').click()
  // A settled day can't be confirmed again, but it can still be recalculated.
  await expect(button(day, '对账')).toHaveCount(0)
  await expect(button(day, '核算')).toBeVisible()

  // Orders still come today.
  await button(page, '对账').first().click()
  await expect(page.getByRole('tooltip').filter({ hasText: '当日尚未结束' })).toBeVisible()
  await button(page, '不用了').click()

  await page.getByText('按日汇总').click()
  await expect(page.locator('.picture-cell')).toHaveCount(0)
  await expect(button(page, '核算').first()).toBeDisabled()
})

test('a hidden column comes back in its place, and narrow totals carry their names', async ({ open }) => {
  const page = await open('/takeout/finance/platform', { as: 'agent', saved: { agent: { areaId: 1 } } })
  await loaded(page)
  const headers = page.getByRole('columnheader')
  const all = await headers.allInnerTexts()
  expect(all.join()).not.toContain('区域信息')
  await button(page, '字段显示/隐藏').click()
  const box = page.locator('.column-chooser').getByText('用户实付')
  await box.click()
  await expect(headers).toHaveCount(all.length - 1)
  await box.click()
  // Given an array, this compares the number, the texts and the order of the headers, so a column
  // that came back at the end would fail.
  await expect(headers).toHaveText(all)

  await page.setViewportSize({ width: 700, height: 800 })
  // The name is drawn by the stylesheet, so it isn't in the element's text. The computed `content`
  // includes its own quotation marks.
  const labelOf = (total: Element) => getComputedStyle(total, '::before').content
  await expect.poll(() => page.locator('tfoot .total').nth(1).evaluate(labelOf)).toBe('"营业总额"')
})

test('a pass over all order types is dropped for a newer filter, and exports every page', async ({ open }) => {
  const page = await open('/takeout/finance/business', { as: 'admin' })
  await loaded(page)
  await chooseRadio(page, '最近一个月')
  await expect(page.getByText(/^总共 \d+条$/)).toBeVisible()
  await loaded(page)
  const total = Number((await page.getByText(/^总共/).innerText()).match(/\d+/))
  expect((await exported(page, '导出全部')).sheet.rowCount).toBe(total + 1)

  let release = () => {}
  // The executor runs at once, so `release` already is the real resolver when the route is set up.
  const held = new Promise<void>((resolve) => (release = resolve))
  await page.route(/platformStatistic.*order_types=1/, (route) => held.then(() => route.continue()))
  await chooseRadio(page, '最近一周')
  // Chosen while the first request of the pass over all types is still held, which makes that pass
  // outdated.
  await chooseRadio(page, '自取')
  await expect(bodyRows(page).filter({ hasNotText: '自取' })).toHaveCount(0)
  // The wait is set up before the release. After the late answer has come in, the rows must still
  // be those of the newer filter alone.
  await Promise.all([page.waitForResponse(/order_types=1/), release()])
  await loaded(page)
  await expect(bodyRows(page).filter({ hasNotText: '自取' })).toHaveCount(0)
  const { sheet } = await exported(page, '导出全部')
  // `values` counts from 1 as the sheet does: index 0 is unused and 1 is the header, so the data
  // begins at 2.
  expect(new Set(sheet.getColumn(1).values.slice(2))).toEqual(new Set(['自取']))
})

test('the shops’ figures are listed although the recalculation failed, and sort on the server', async ({
  open,
  demo,
}) => {
  demo.platform.troubles.push({ path: 'admin/refreshMerchantStatic', times: 1, code: 50000, msg: '核算繁忙' })
  const page = await open('/takeout/finance/index?area=1', { as: 'admin' })
  await expect(page.getByText('核算繁忙')).toBeVisible()
  await loaded(page)
  const sortBy = (name: string) =>
    queryOf(page, 'merchantOrderStatistic', () => page.getByRole('columnheader', { name }).click())
  await sortBy('有效订单量')
  const query = await sortBy('营业总额')
  // The second sort replaces the first instead of joining it.
  expect(Object.keys(query).filter((key) => key.startsWith('sort_'))).toEqual(['sort_transaction_money'])
  expect(query.area_id).toBe('1')

  await chooseRadio(page, '按商户')
  await expect(page.getByRole('columnheader', { name: '账期' })).toHaveCount(0)
  await loaded(page)
  const listedAnew = page.waitForResponse(/merchantOrderStatistic/)
  const body = await sentBy(page, 'refreshMerchantStatic', () => button(page, '核算').first().click())
  await listedAnew
  // The query carries text, the request body numbers. Both bounds come from the last list query,
  // so the recalculation has to cover exactly the period on display.
  const listed = { start_at: +query.start_at, end_at: +query.end_at }
  expect(body).toEqual({ merchant_id: expect.any(Number), ...listed, is_all: 2 })

  // The figures of the period before stay, and say whose they are.
  demo.platform.troubles.push({ path: 'admin/merchantOrderStatistic', times: 1, code: 50000, msg: '查询繁忙' })
  await chooseRadio(page, '最近一个月')
  // The new period couldn't be read, so the label must still give the earlier bounds and not those
  // of the chosen month.
  await expect(page.getByText(`账期 ${periodText(listed)}`)).toBeVisible()
})

test('who may not recalculate the figures still sees them', async ({ open, demo }) => {
  demo.platform.troubles.push({ path: 'admin/refreshMerchantStatic', times: 1, code: 40003, msg: '没有权限' })
  const page = await open('/business/finance/daily', inShop)
  await loaded(page)
  await expect(bodyRows(page).first()).toBeVisible()
  expect(await page.getByText('没有权限').count()).toBe(0)
  // The refusal must not send the user off to another page either.
  await expect(page).toHaveURL(/finance\/daily/)
})

test('a chosen branch is listed only while it is the scope; the page size stays', async ({ open }) => {
  const page = await open('/business/finance/daily', inShop)
  await loaded(page)
  const sent = (action: () => Promise<unknown>) => queryOf(page, 'merchantOrderStatistic', action)
  await chooseOption(page, '每页条数', '50条/页')
  expect(await sent(() => chooseRadio(page, '最近一个月'))).toMatchObject({ limit: '50' })
  await chooseRadio(page, '选择门店')
  const branch = await sent(() => button(page.getByRole('dialog'), '选择').last().click())
  expect(branch).toMatchObject({ is_chain: '1', merchant_id: expect.any(String) })
  await expect(page.getByRole('columnheader').first()).toHaveText('门店信息')

  const totals = await sent(() => chooseRadio(page, '门店总计'))
  // The totals ask for 100 rows by themselves; the 50 chosen earlier must be back once the scope
  // is the shop again.
  expect(totals).toMatchObject({ is_sum: '1', limit: '100' })
  expect(totals.merchant_id).toBeUndefined()
  await expect(button(page, '核算').first()).toBeDisabled()
  const own = await sent(() => chooseRadio(page, '本店'))
  // The complete list of keys proves that `is_chain`, `is_sum` and `merchant_id` are gone.
  expect(Object.keys(own).sort()).toEqual(['end_at', 'limit', 'page', 'start_at'])
  expect(own.limit).toBe('50')
})

test('a shop’s business export labels each row by its own order type, and the recalculation takes the picked day', async ({
  open,
}) => {
  const page = await open('/business/finance/business', inShop)
  await loaded(page)
  const { sheet, cells } = await exported(page, '导出全部')
  expect(cells(1).slice(0, 5)).toEqual(['订单类型', '账期', '商户ID', '商户名称', '平台服务费'])
  expect(sheet.getColumn(1).values).toContain('外卖')
  expect(sheet.getColumn(1).values).not.toContain('-')

  // A day that is picked and not looked up yet is meant, too, and the list follows.
  await chooseRadio(page, '选择日期')
  await page.locator('.date-range-input').click()
  // Both clicks hit the first available day, so the period is one whole day: 24 × 3600 - 1 = 86399
  // seconds.
  for (const _ of ['from', 'to']) await page.locator('.date-range-panel td.available').first().click()
  // Left unawaited on purpose: the next line starts to listen for the list's query while this
  // click is still under way, so the query can't slip by.
  const sent = sentBy(page, 'refreshMerchantStatic', () => button(page, '批量核算').click())
  const { start_at, end_at } = await queryOf(page, 'merchantOrderStatistic', () => sent)
  expect(Number(end_at) - Number(start_at)).toBe(86399)
  expect(await sent).toEqual({ start_at: Number(start_at), end_at: Number(end_at) })
})
