/*
 * Drives the dispatch screen in a browser against a demo platform whose records the tests read and
 * change directly. Small locators find the order list, the rider list and the tray of chosen
 * orders; most tests choose orders, assign them to a rider and compare the stored rows with the
 * page. The rows that `waiting` returns are the stored objects themselves, so an assertion after
 * an assignment sees what the platform wrote into them. Pick those rows before the page acts,
 * because a later call leaves out whatever is no longer in status 1.
 */
import type { Page } from '@playwright/test'
import { DelivererWorkState } from '@/api/codes/rider'
import { expectCalm } from '../calm'
import { chooseOption, expect, test } from '../fixtures'
import { withoutRegularReads } from '../page'
import type { Demo } from '../signIn'

const orders = (page: Page) => page.getByRole('region', { name: '配送订单' })
/**
 * Without `exact`, a region whose name merely contains these characters would match as well.
 */
const riders = (page: Page) => page.getByRole('region', { name: '配送员', exact: true })
const tray = (page: Page) => page.getByRole('region', { name: '已选择的订单' })
const chooseOrder = (page: Page, place: number) =>
  orders(page).getByRole('button', { name: '选择', exact: true }).nth(place).click()

/** Orders in a table, as long as a test isn't about the map: the page is ready sooner. */
const withoutMap = { as: 'admin', saved: { dispatch: { showMap: false } } } as const

/** Deliveries that wait for a rider, the most urgent first. */
const waiting = ({ platform: { records } }: Demo) =>
  records.deliveryOrders.rows
    .filter((row) => row.status === 1 && [1, 4].includes(records.orders.get(row.order_id).delivery_method))
    .sort((a, b) => records.orders.get(a.order_id).scheduled_time - records.orders.get(b.order_id).scheduled_time)
/** More of them, each due a minute after the one before. */
function addWaiting(demo: Demo, count: number, firstDue: number) {
  const { orders, deliveryOrders } = demo.platform.records
  // The most urgent waiting delivery serves as the template, so the demo must hold at least one.
  const [delivery] = waiting(demo)
  const { id: _, ...order } = orders.get(delivery!.order_id)
  return Array.from({ length: count }, (_, index) => {
    // `firstDue` counts minutes from now and also shapes the order number. With 60 and a count of
    // 14, the orders are due in 60 to 73 minutes and their numbers end in 900060 to 900073. Two
    // calls in one test need ranges that don't overlap, or order numbers repeat. `platform_number`
    // depends on the index alone, so the first order of each call is 90.
    const { id } = orders.add({
      ...order,
      order_number: `${order.order_number.slice(0, -6)}${900000 + index + firstDue}`,
      platform_number: `9${index}`,
      scheduled_time: Math.floor(Date.now() / 1000) + (firstDue + index) * 60,
    })
    // The stored row is handed back, so a test can still change its status or rider before the
    // page reads it.
    return deliveryOrders.add({ ...delivery!, id: 0, order_id: id })
  })
}

/**
 * Confirms the assignment but doesn't wait for its outcome: the caller has to wait for the tray, a
 * notice or the stored row. `count` must equal the number of chosen orders, since it is part of
 * the question looked for. `taken` is the sentence that precedes the question when a chosen order
 * already belongs to a rider.
 */
async function assignToFirstIdle(page: Page, count: number, taken = '') {
  const cards = riders(page).getByRole('article')
  const idle = cards.filter({ hasText: '空闲' }).first()
  const name = (await idle.getByRole('button', { pressed: false }).first().textContent())!.trim()
  // By name: the riders may still be sorted anew, by their distance from the chosen order.
  await cards.filter({ hasText: name }).getByRole('button', { name: '指派' }).click()
  // The question may come as a tooltip or as a dialog, so either role will do. Its text ties the
  // answer to the right count and the right rider.
  const question = page
    .getByRole('tooltip')
    .or(page.getByRole('dialog'))
    .filter({ hasText: `${taken}确定要将选择的${count}单指派给TA吗？（${name}）` })
  await question.getByRole('button', { name: '确定' }).click()
  return name
}

test('orders leave the list when they go to a rider, or are taken back in their detail', async ({
  demo,
  open,
  page,
}) => {
  // An init script runs only in pages loaded after it was added, so this has to precede `open`.
  await page.addInitScript(withoutRegularReads)
  const [first, second] = waiting(demo)
  await open('/dispatch/index', withoutMap)
  await chooseOrder(page, 0)
  // The order chosen before still counts among these buttons, so place 1 is the second most urgent
  // one. The double click must leave it chosen, and the tray then counts 2.
  await orders(page).getByRole('button', { name: '选择', exact: true }).nth(1).dblclick()
  await expect(tray(page)).toContainText('已选择 2 单')
  const name = await assignToFirstIdle(page, 2)
  await expect(tray(page)).toBeHidden()
  const { deliverers } = demo.platform.records
  for (const row of [first!, second!]) {
    expect(row).toMatchObject({ status: 2, appoint_type: 3 })
    expect(deliverers.get(row.deliverer_id).real_name).toBe(name)
    await expect(orders(page)).not.toContainText(demo.platform.records.orders.get(row.order_id).order_number)
  }

  // What is done in an order's detail shows beneath it, before anybody can point at another order.
  const { order_number } = demo.platform.records.orders.get(waiting(demo)[0]!.order_id)
  // `waiting` was evaluated anew just above: the two assigned rows are in status 2 by now, so its
  // first row is the one that tops the list.
  await orders(page).getByRole('button', { name: '详细' }).first().click()
  await page.getByRole('button', { name: '取消配送' }).click()
  await page.getByRole('tooltip').getByRole('button', { name: '确定' }).click()
  await expect(orders(page).first()).not.toContainText(order_number)
  // The order has left the list although its detail is still open, so the list didn't wait for the
  // dialog to close.
  await expect(page.getByRole('dialog', { name: '订单详细' })).toBeVisible()
})

test('an order that somebody else took meanwhile is asked about again, then handed on', async ({
  demo,
  open,
  page,
}) => {
  const [row] = waiting(demo)
  await open('/dispatch/index', withoutMap)
  await chooseOrder(page, 0)
  const other = demo.platform.records.deliverers.rows.find(({ is_rest }) => is_rest === 1)!.id
  // Changed only after the order was chosen, so the page still believes that it waits for a rider.
  Object.assign(row!, { status: 2, deliverer_id: other })
  await riders(page).getByText('空闲').first().waitFor()
  await assignToFirstIdle(page, 1)
  await expect(page.getByText('订单状态发生变化 请再次确认')).toBeVisible()
  await expect(tray(page)).toContainText('待取货')
  // The first confirmation must change nothing: it only brings the new state to the page. The
  // second question then names the present rider, and only its answer moves the order.
  expect(row!.deliverer_id).toBe(other)
  await assignToFirstIdle(page, 1, `有1单由${demo.platform.records.deliverers.get(other).names}配送，`)
  await expect(tray(page)).toBeHidden()
  expect(row!.deliverer_id).not.toBe(other)
})

test('orders go to the rider whose card was pressed, whoever is looked at, and their list stays where it is', async ({
  demo,
  open,
  page,
}) => {
  const { deliverers } = demo.platform.records
  const rows = addWaiting(demo, 14, 60)
  const [first, second] = deliverers.rows.filter(({ is_rest }) => is_rest === DelivererWorkState.working)
  // All 14 go to one rider and into the state that is opened below. Row 12 is due in 72 minutes,
  // far enough down that the list must be scrolled to reach it.
  for (const row of rows) Object.assign(row, { status: 2, deliverer_id: first!.id })
  await page.setViewportSize({ width: 1920, height: 800 })
  await open('/dispatch/index', withoutMap)
  await orders(page).getByText('待取货', { exact: true }).click()
  const last = orders(page)
    .locator('.el-table-v2__row')
    .filter({ hasText: demo.platform.records.orders.get(rows[12]!.order_id).order_number })
  // The wheel turns whatever lies under the pointer, so the pointer has to rest on the list first.
  await orders(page).getByRole('button', { name: '选择', exact: true }).first().hover()
  await expect(async () => {
    // A step up before the long way down lets each retry move the list, even if it already stands
    // at its end.
    await page.mouse.wheel(0, -200)
    await page.mouse.wheel(0, 2000)
    await expect(last).toBeVisible({ timeout: 500 })
  }).toPass()
  await last.click()
  const cardOf = (name: string) => riders(page).getByRole('article').filter({ hasText: name })
  await expect(cardOf(first!.real_name).getByRole('button', { pressed: true })).toBeVisible()

  // The first rider is still the one looked at, which must not decide who receives the order.
  await cardOf(second!.real_name).getByRole('button', { name: '指派' }).click()
  await expect(page.getByText(`确定要将选择的1单指派给TA吗？（${second!.real_name}）`)).toBeVisible()
  await page.getByRole('tooltip').getByRole('button', { name: '确定' }).click()
  await expect(tray(page)).toBeHidden()
  expect(rows[12]!.deliverer_id).toBe(second!.id)
  // The same row is still rendered after the assignment, so the list neither jumped to its top nor
  // dropped what was loaded.
  await expect(last).toContainText(second!.names)
  await cardOf(first!.real_name).getByRole('button', { pressed: true }).click()
  await expect(riders(page).getByRole('button', { pressed: true })).toHaveCount(0)
})

test('the first page stays up to date however many orders wait; further down the list stands still', async ({
  demo,
  open,
  page,
}) => {
  addWaiting(demo, 14, 60)
  // The clock is replaced before the page loads, so the page's timers obey `runFor` from the
  // start.
  await page.clock.install()
  await open('/dispatch/index', { as: 'admin' })
  const cards = orders(page).getByRole('article')
  await expect(cards).toHaveCount(10)
  await expect(riders(page).getByRole('article').first()).toBeVisible()

  // Due in one minute, this order belongs above the ones due in 60 minutes and later. It is number
  // 90 again, as the index starts at 0 in each call.
  addWaiting(demo, 1, 1)
  await page.clock.runFor(16_000)
  await expect(cards.first()).toContainText('#90')
  await expect(cards).toHaveCount(10)

  // Reaching the tenth card loads ten more, and from then on the list no longer refreshes by
  // itself.
  await cards.last().scrollIntoViewIfNeeded()
  await expect(cards).toHaveCount(20)
  await expect(orders(page)).toContainText('列表已停止自动刷新')
  await orders(page).getByRole('button', { name: '回到最新' }).click()
  await expect(cards).toHaveCount(10)
  await expect(cards.first()).toBeInViewport()
})

test('an emptied search shows all waiting orders again, what was only typed reads nothing', async ({
  demo,
  open,
  page,
}) => {
  const { order_number } = demo.platform.records.orders.get(waiting(demo)[0]!.order_id)
  await open('/dispatch/index', withoutMap)
  await expect(orders(page)).toContainText(order_number)
  const search = orders(page).getByRole('textbox', { name: '请输入商户名称' })
  const reads = () => demo.platform.seen.filter(({ path }) => path === 'delivery/orderList').length
  const before = reads()
  await search.fill('没打完')
  await search.clear()
  await search.fill('没有这家店')
  await search.press('Enter')
  await expect(orders(page)).toContainText('没有找到订单')
  // Text that was typed and cleared without Enter sends nothing; the one added read belongs to the
  // search that Enter started. Clearing that search afterwards brings the orders back without
  // Enter.
  expect(reads()).toBe(before + 1)
  await search.clear()
  await expect(orders(page)).toContainText(order_number)
})

test('an order is found by either number on its card', async ({ demo, open, page }) => {
  const { platform_number, type_number, order_number } = demo.platform.records.orders.get(waiting(demo)[0]!.order_id)
  await open('/dispatch/index', withoutMap)
  await chooseOption(page, '搜索类型', '日单号')
  const search = orders(page).getByRole('textbox', { name: '请输入日单号' })
  for (const number of [`#${platform_number}`, type_number]) {
    // A search without results empties the list first, so the order found by the previous number
    // can't pass for a hit of the next one.
    await search.fill('没有')
    await search.press('Enter')
    await expect(orders(page)).toContainText('没有找到订单')
    await search.fill(number)
    await search.press('Enter')
    await expect(orders(page)).toContainText(order_number)
  }
})

test('a late answer for another state does not show under the chosen one', async ({ demo, open, page }) => {
  // Only the first answer is held back, for 1.5 seconds, so it arrives after the other state was
  // chosen.
  demo.platform.troubles.push({ path: 'delivery/orderList', times: 1, delay: 1500 })
  const late = page.waitForResponse((response) => /orderList.*status=1(&|$)/.test(response.url()))
  await open('/dispatch/index', withoutMap)
  await orders(page).getByText('待取货', { exact: true }).click()
  const states = orders(page).locator('.order-tags')
  await expect(states.first()).toHaveText('待取货')
  await late
  // One more frame gives the page the chance to draw the late answer, without which the check
  // below could pass too early.
  await page.evaluate(() => new Promise(requestAnimationFrame))
  expect(new Set(await states.allTextContents())).toEqual(new Set(['待取货']))
})

test('a scanned order is chosen, one that is not delivered yet is told', async ({ demo, open, page }) => {
  const { records } = demo.platform
  const scan = (code: string) =>
    page.evaluate((keys) => {
      // The characters go out in one loop with no pause between them, and Enter ends the code.
      for (const key of [...keys, 'Enter'])
        document.body.dispatchEvent(
          new KeyboardEvent('keydown', {
            key,
            keyCode: key === 'Enter' ? 13 : key.charCodeAt(0),
            bubbles: true,
          } as KeyboardEventInit),
        )
    }, code)
  await open('/dispatch/index', withoutMap)
  await orders(page).getByRole('button', { name: '选择', exact: true }).first().waitFor()
  const order = records.orders.get(waiting(demo)[0]!.order_id)
  await scan(`https://a.test/?order_number=${order.order_number}`)
  await expect(tray(page)).toContainText(`#${order.platform_number}`)
  await scan(records.orders.rows.find(({ status, types }) => status === 3 && types === 1)!.pick_up_code.slice(0, 6))
  await expect(page.getByText('此单未到配送流程').first()).toBeVisible()
  // The refused scan neither adds an order nor clears the one chosen before.
  await expect(tray(page)).toContainText('已选择 1 单')
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 800 } })
  test('riders come up when orders are chosen', async ({ demo, open, page }) => {
    // The agent's page is limited to area 1, so the row for place 0 is the most urgent one of that
    // area, not of the whole demo.
    const row = waiting(demo).find(({ area_id }) => area_id === 1)
    await open('/dispatch/index', { as: 'agent', saved: { agent: { areaId: 1 } } })
    await chooseOrder(page, 0)
    await page.getByRole('button', { name: '选择配送员' }).click()
    await assignToFirstIdle(page, 1)
    await expect(riders(page)).toBeHidden()
    await expect(tray(page)).toBeHidden()
    expect(row!.status).toBe(2)
  })
})

test('a table too short to scroll offers more, and opens a hub order as one', async ({ demo, open, page }) => {
  addWaiting(demo, 14, 60)
  const { orders: all } = demo.platform.records
  // Every waiting order becomes a hub order, so it doesn't matter which one ends up in the first
  // row.
  for (const row of waiting(demo)) Object.assign(all.get(row.order_id), { shop_type: 2 })
  await page.setViewportSize({ width: 1920, height: 1400 })
  await open('/dispatch/index', withoutMap)
  const details = orders(page).getByRole('button', { name: '详细' })
  await expect(details).toHaveCount(10)
  await expect(async () => {
    await orders(page).getByRole('button', { name: '加载更多' }).click()
    // Index 10 is the eleventh row, the first one beyond the initial ten.
    await expect(details.nth(10)).toBeVisible({ timeout: 2000 })
  }).toPass()
  await details.first().click()
  await expect(page.getByRole('dialog', { name: '订单详细' })).toContainText('聚合配送订单')
})

test('the regular refresh moves no order from under the pointer', async ({ demo, open, page }) => {
  await page.clock.install()
  await open('/dispatch/index', withoutMap)
  await expectCalm(demo, {
    button: orders(page).getByRole('button', { name: '选择', exact: true }).first(),
    field: page.getByPlaceholder('请输入商户名称'),
    path: 'delivery/orderList',
    async news() {
      // Due 600 to 598 minutes ago, these would go to the very top and push the order under the
      // pointer down.
      addWaiting(demo, 3, -600)
      // The first answer still counts as loading for a moment, which would skip this refresh.
      await page.clock.runFor(500)
      // `fastForward` fires a due timer at most once, unlike `runFor`, which would run through
      // each repetition.
      await page.clock.fastForward(15_000)
    },
  })
})

test('the map tells the weather of the town that it opens with', async ({ open }) => {
  const page = await open('/dispatch/index', { as: 'admin' })
  await expect(page.getByText(/ \d+℃（明天 /)).toBeVisible()
})

test('whoever may not read the dispatch rules hands out orders all the same', async ({ demo, open, page }) => {
  demo.platform.troubles.push({ path: 'config/deliveryOrder', times: 9, code: 40003, msg: '没有权限' })
  const [row] = waiting(demo)
  await open('/dispatch/index', withoutMap)
  await chooseOrder(page, 0)
  await assignToFirstIdle(page, 1)
  // The page isn't awaited after the confirmation, so the stored row is polled.
  await expect.poll(() => row!.status).toBe(2)
  await expect(page.getByRole('button', { name: '派单设置' })).not.toContainText('自动派单')
})
