/*
 * Drives the order lists of the takeout, business and store pages in a browser and compares what
 * they show with the requests they send and with the records of the demo platform. A test opens a
 * page under a role, acts on its cards or filters, and often reads the query of the next
 * order/orderFilter request. A request is heard only while something listens, so asked() is called
 * before the step that causes it and awaited afterwards. Faults pushed onto demo.platform.troubles
 * delay or refuse a coming call, so they are pushed ahead of the step they are meant for.
 */
import type { Page } from '@playwright/test'
import ExcelJS from 'exceljs'
import { chooseOption, expect, goTo, test } from '../fixtures'
import { confirm } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

const cards = (page: Page) => page.getByRole('article')
const card = (page: Page, number: string) => page.getByRole('article', { name: number })
const isThere = (page: Page) => expect(cards(page).first()).toBeVisible()
const search = (page: Page) => page.getByRole('button', { name: '查找' }).click()
/** What the next reading of the list asks for. */
const asked = async (page: Page) =>
  new URL((await page.waitForRequest((request) => request.url().includes('order/orderFilter'))).url()).searchParams
const shop = { merchant: { merchantId: 1 } }

test('a new order shows by itself and is accepted once', async ({ open, demo }) => {
  const page = await open('/business/order/list', { as: 'merchant', saved: shop })
  await isThere(page)
  // The page has to be connected before the order is placed, or the news of it would find no
  // listener and the card might never show.
  await expect.poll(() => demo.realtime.of('/merchant').sockets.size).toBe(1)
  const { data: _, ...placed } = (await (
    await fetch(`${demo.origin}/demo/order`, { method: 'POST', body: '{"merchant_id":1}' })
  ).json()) as { data?: unknown; order_number: string }
  const order = card(page, placed.order_number)
  await expect(order).toContainText('待接单')

  // The delayed answer leaves the first click unanswered while the second one of the double click
  // lands, which is the moment when a second request could slip out.
  demo.platform.troubles.push({ path: 'order/merchantAccept', times: 1, delay: 400 })
  await order.getByRole('button', { name: '确认接单' }).dblclick()
  await expect(page.getByText('修改成功')).toBeVisible()
  await expect(order).toContainText('待出餐')
  expect(demo.platform.seen.filter(({ path }) => path === 'order/merchantAccept')).toHaveLength(1)

  await outwaitClickGuard(page)
  // The refusal is used up by the first press, so the second goes through, which also shows that
  // the button stays usable after an error.
  demo.platform.troubles.push({ path: 'order/merchantFinish', times: 1, code: 50000, msg: '稍后再试' })
  await order.getByRole('button', { name: '出餐' }).click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await order.getByRole('button', { name: '出餐' }).click()
  await expect(order).toContainText('待配送')
})

test('filters: a link presets them, the newest search counts, a lost page leads to the last one', async ({
  page,
  open,
  demo,
}) => {
  // Listens before the page opens, as the reading with the link's filters goes out while it loads.
  // The promise can be awaited twice below because it settles once and keeps its value.
  const first = asked(page)
  await open('/takeout/order/list?types=2&status=2&noGoBack=true', { as: 'admin' })
  expect(Object.fromEntries(await first)).toMatchObject({ types: '2', status: '2', page: '1' })
  expect((await first).has('noGoBack')).toBe(false)
  await isThere(page)
  await expect(page.locator('.order-list-filters').getByText('自取')).toBeVisible()
  await expect(cards(page).first()).toContainText('待接单')
  const narrowed = asked(page)
  await search(page)
  expect((await narrowed).get('status')).toBe('2')

  // The search for 已完成 is held for 1200, the one for 待出餐 is not, so the older answer comes in
  // last.
  demo.platform.troubles.push({ path: 'order/orderFilter', times: 1, delay: 1200 })
  // 已完成 is asked for as status 8 and 9, so status=8 followed by & picks out the slow reading.
  const late = page.waitForResponse(/orderFilter.*[?&]status=8&/)
  await chooseOption(page, '订单状态', '已完成')
  await search(page)
  await chooseOption(page, '订单状态', '待出餐')
  const newest = asked(page)
  await search(page)
  expect((await newest).getAll('delivery_status')).toEqual(['0', '1', '3'])
  // Without this wait the checks below could pass before the outdated answer has had its chance to
  // overwrite the list.
  await late
  await expect(cards(page).first()).toContainText('待出餐')
  await expect(cards(page).getByText('已完成', { exact: true })).toHaveCount(0)

  // Behind another tab it stays as it was left.
  await page.getByRole('link', { name: '退款订单' }).click()
  await expect(page).toHaveURL(/refundList/)
  await page.goBack()
  await expect(cards(page).first()).toContainText('待出餐')

  // The lookahead skips the readings of page 1 and page 400: page=400& does not match, page=12&
  // would. What is waited for is a reading of some other page, to which the list has turned by
  // itself.
  const lastPage = page.waitForResponse(/orderFilter.*[?&]page=(?!1&|400&)/)
  await page.goto(`${demo.origin}/#/takeout/order/list?page=400`)
  await lastPage
  await expect(cards(page).first()).toBeVisible()
  await page.getByRole('combobox', { name: '搜索类型' }).press('Enter')
  await page.getByRole('option', { name: '订单号' }).click()
  await page.getByPlaceholder('请输入订单号').fill('1'.repeat(23))
  await page.getByPlaceholder('请输入订单号').press('Enter')
  await expect(page.getByText('请输入正确的订单号')).toBeVisible()
  await expect(cards(page).first()).toBeVisible()
})

test('a chosen state counts beside the settlement, and none is shown that does not', async ({ open }) => {
  const page = await open('/takeout/order/list', { as: 'admin' })
  await isThere(page)
  // Searches and returns the repeated status values joined, with split beside them:
  // status=8&status=9&split=2 becomes ['8,9', '2']. A missing split and an empty one both give ''.
  const statuses = async () => {
    const query = asked(page)
    await search(page)
    return [(await query).getAll('status').join(), (await query).get('split') || '']
  }
  await chooseOption(page, '订单状态', '已完成')
  await chooseOption(page, '结算状态', '待结算')
  expect(await statuses()).toEqual(['8,9', '2'])
  const filters = page.locator('.order-list-filters')
  // 待接单 and 待结算 do not go together, so the later choice drops the earlier one. Further down, the
  // settlement chosen last drops the state in the same way.
  await chooseOption(page, '订单状态', '待接单')
  await expect(filters).not.toContainText('待结算')
  expect(await statuses()).toEqual(['2', ''])
  await chooseOption(page, '结算状态', '已结算')
  await expect(filters).not.toContainText('待接单')
  expect(await statuses()).toEqual(['3,4,5,8,9', '1'])
  await expect(filters).toContainText('订单状态')
})

test('a link that is followed again shows what it names, and a tab what was chosen last', async ({ open }) => {
  const page = await open('/takeout/order/list?status=2', { as: 'admin' })
  const filters = page.locator('.order-list-filters')
  await expect(filters).toContainText('待接单')
  await chooseOption(page, '订单状态', '已取消')
  await search(page)
  await goTo(page, '/takeout/member/list')
  await page.locator('.tags-view').getByRole('link', { name: '订单' }).click()
  await expect(filters).toContainText('已取消')
  await page.goBack()
  await expect(page).toHaveURL(/member/)
  await page.goForward()
  await expect(page).toHaveURL(/order/)
  await expect(filters).toContainText('已取消')
  await goTo(page, '/takeout/member/list')
  // Going to the same address again counts as following a new link: its status=2 wins over the
  // choice that the tab had kept.
  await goTo(page, '/takeout/order/list?status=2')
  await expect(filters).toContainText('待接单')
})

test('one order with a broken form leaves the others on the page, and so does a failed reading', async ({
  open,
  demo,
}) => {
  const newest = demo.platform.records.orders.rows.at(-1)!
  // scene_form breaks off in the middle of its JSON, so it can't be parsed for this one order. The
  // count of ten below shows that it does not take the other cards along.
  Object.assign(newest, {
    scene_id: 4,
    scene_info: { title: '跑腿', component: [{ key: 'form-input', prop: 'a', label: '物品' }] },
    scene_form: '{"a":',
  })
  demo.platform.troubles.push({ path: 'order/orderFilter', times: 1, status: 500 })
  const page = await open('/takeout/order/list', { as: 'admin' })
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(cards(page)).toHaveCount(10)
  // This time there are cards on the page, and they stay beside the message. The failure before it
  // hit the first reading, where 重新加载 is offered instead.
  demo.platform.troubles.push({ path: 'order/orderFilter', times: 1, status: 500, msg: '服务器繁忙' })
  await search(page)
  await expect(page.getByText('服务器繁忙')).toBeVisible()
  await expect(cards(page)).toHaveCount(10)
})

test('the query list confirms payments, forces arrivals and keeps its area', async ({ open, demo }) => {
  const { orders } = demo.platform.records
  const page = await open('/store/order/list', { as: 'admin' })
  await isThere(page)
  await chooseOption(page, '订单状态', '待支付')
  await search(page)
  // The rows are the platform's own records, changed in place by the requests, so unpaid.status
  // can be read after the confirmation without looking the order up again.
  const unpaid = orders.rows.filter(({ status, types }) => status === 1 && types === 1).at(-1)!
  await card(page, unpaid.order_number).getByRole('button', { name: '确认支付' }).click()
  await confirm(page)
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(unpaid.status).toBe(2)

  await chooseOption(page, '订单状态', '配送中')
  await search(page)
  const underWay = orders.rows
    .filter(({ status, types, delivery_status }) => status === 4 && types === 1 && delivery_status === 4)
    .at(-1)!
  await card(page, underWay.order_number).getByRole('button', { name: '强制送达' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('修改成功')).toBeVisible()
  expect(underWay.status).toBe(5)

  await page.getByText('选择区域').click()
  const chooser = page.getByRole('dialog', { name: '选择代理/区域' })
  // One locator serves both steps of the chooser, as it is looked up anew for each click. The
  // exact name keeps out 重新选择, which contains 选择 too.
  const pick = chooser.getByRole('button', { name: '选择', exact: true }).first()
  await pick.click()
  await expect(chooser.getByRole('button', { name: '重新选择' })).toBeVisible()
  const inArea = asked(page)
  await pick.click()
  const area = (await inArea).get('area_id')
  expect(Number(area)).toBeGreaterThan(0)
  await page.getByRole('radiogroup', { name: '区域' }).getByText('重新选择').click()
  await chooser.getByRole('button', { name: /关闭|close/i }).click()
  const again = asked(page)
  await search(page)
  expect((await again).get('area_id')).toBe(area)

  // A building that is chosen, but not searched for, holds for the file too.
  await page.getByPlaceholder(/楼宇/).click()
  for (const name of ['市民中心', '政务大厅', '2层']) await page.getByRole('menuitem', { name }).click()
  const exported = asked(page)
  await page.getByRole('button', { name: '导出全部' }).click()
  expect(Number((await exported).get('floor_id'))).toBeGreaterThan(0)
})

test('an export holds every order of the filters, also when there are none', async ({ open }) => {
  const page = await open('/takeout/order/list', { as: 'admin' })
  await isThere(page)
  const total = Number((await page.getByText(/^共 \d+ 条$/).textContent())!.match(/\d+/))
  // Downloads a file through the named button and returns name, column count and row count for
  // each sheet. The download is awaited from before the click, as it may start at once.
  const rows = async (button: string) => {
    // The list of options lay over the buttons.
    await outwaitClickGuard(page)
    const download = page.waitForEvent('download')
    await page.getByRole('button', { name: button }).click()
    const workbook = new ExcelJS.Workbook()
    await workbook.xlsx.readFile(await (await download).path())
    return workbook.worksheets.map((sheet) => [sheet.name, sheet.columnCount, sheet.rowCount])
  }
  // The header takes one row, so 37 orders make 38 rows.
  expect(await rows('导出所筛选数据')).toEqual([['Sheet', 46, total + 1]])
  expect((await rows('备货清单')).map(([name]) => name)).toEqual(['商品备货', '地址备货', '订单备货'])
  // A state that is chosen, but not searched for: list and file hold the same orders.
  await chooseOption(page, '订单状态', '已完成')
  const finished = Number((await rows('导出所筛选数据'))[0]![2]) - 1
  expect(finished).toBeLessThan(total)
  // Exporting has applied the chosen state to the list too, so its total equals the orders in the
  // file.
  await expect(page.getByText(`共 ${finished} 条`)).toBeVisible()
  await page.getByPlaceholder('请输入日单号').fill('没有')
  await search(page)
  await expect(page.getByText('暂无数据')).toBeVisible()
  expect(await rows('导出所筛选数据')).toEqual([['Sheet', 46, 1]])
})

test('the order list fits a window of 1024', async ({ open, page }) => {
  await page.setViewportSize({ width: 1024, height: 600 })
  await open('/business/order/list', { as: 'merchant', saved: shop })
  await isThere(page)
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(1024)
})

for (const speed of answerSpeeds) {
  test(`two clicks, ${speed} answer: an accepted order is not also reported ready`, async ({ open, demo }) => {
    await fetch(`${demo.origin}/demo/order`, { method: 'POST', body: '{"merchant_id":1}' })
    const page = await open('/business/order/list', { as: 'merchant', saved: shop })
    // After the first click 出餐 may stand where 确认接单 was, so both paths are watched: a second click
    // that lands on the new button would show as merchantFinish.
    const accept = cards(page).first().getByRole('button', { name: '确认接单' })
    await expectOneAction(demo, accept, ['order/merchantAccept', 'order/merchantFinish'], speed)
  })

  test(`two clicks, ${speed} answer: the next card is not marked as paid too`, async ({ open, demo }) => {
    // Two unpaid orders are needed: once the first is paid and leaves the list, the next card can
    // move up under the pointer.
    for (let placed = 0; placed < 2; placed++) {
      await fetch(`${demo.origin}/demo/order`, { method: 'POST', body: '{"merchant_id":1}' })
      Object.assign(demo.platform.records.orders.rows.at(-1)!, { status: 1, delivery_status: 0 })
    }
    const page = await open('/store/order/list', { as: 'admin' })
    await isThere(page)
    await chooseOption(page, '订单状态', '待支付')
    await search(page)
    await expect(cards(page).filter({ hasNotText: '待支付' })).toHaveCount(0)
    await cards(page).first().getByRole('button', { name: '确认支付' }).click()
    const confirm = page.getByRole('tooltip').getByRole('button', { name: '确定' })
    await expectOneAction(demo, confirm, ['order/orderStatus'], speed)
  })
}
