/*
 * Plays a shop's work on its order board in a browser, from accepting and cancelling to refunds,
 * searches and scanned codes, against a demo platform. Tests pick or place an order, act on its
 * card, then check what the page shows and often which calls the platform heard. The rows in
 * `demo.platform.records` are shared state: the platform changes them when the page acts, and
 * tests write to them to change an order behind the page's back. Whether such a write comes before
 * or after the page has read its list is therefore part of the test.
 */
import type { Page } from '@playwright/test'
import { startOfDay } from '../../src/core/dateRange'
import { expectCalm } from '../calm'
import { expect, test } from '../fixtures'
import { button, confirm, holdAnswer, notice } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

/**
 * With overloads, `Parameters` reads the last signature, whose third parameter is the test body;
 * `demo` is taken from the fixtures it receives.
 */
type Demo = Parameters<Parameters<typeof test>[2]>[0]['demo']

const shop = (merchantId: number) => ({ as: 'merchant', saved: { merchant: { merchantId } } }) as const
const cards = (page: Page) => page.getByRole('article')
/**
 * A string name matches as part of the accessible name, so the number alone finds a card called
 * “订单 …”.
 */
const card = (page: Page, { order_number }: { order_number: string }) =>
  page.getByRole('article', { name: order_number })
const tab = (page: Page, name: string) => page.getByRole('tab', { name }).click()
const heard = (demo: Demo, path: string) => demo.platform.seen.filter((call) => call.path === path)
/** Orders that are placed before the window is connected are not announced to it. */
const isConnected = (demo: Demo) => expect.poll(() => demo.realtime.of('/merchant').sockets.size).toBe(1)
const placeOrder = async (demo: Demo, merchant_id: number) =>
  (
    await fetch(`${demo.origin}/demo/order`, { method: 'POST', body: JSON.stringify({ merchant_id }) })
  ).json() as Promise<{ id: number; order_number: string }>

/** What a scanner types, as fast as it does. */
const scan = (page: Page, code: string) =>
  page.evaluate((text) => {
    // The keys go out within one evaluate, with no round trip between them, and straight to the
    // body, wherever the focus is. Only Enter has its own keyCode, 13; the others share 65, so
    // `key` alone tells the characters apart.
    for (const key of [...text, 'Enter'])
      document.body.dispatchEvent(
        new KeyboardEvent('keydown', { key, keyCode: key === 'Enter' ? 13 : 65, bubbles: true }),
      )
  }, code)

test('a new order stands first, is accepted once for two clicks, and goes on to the kitchen', async ({
  demo,
  open,
}) => {
  const page = await open('/business/order/handle', shop(1))
  await expect(cards(page).first()).toBeVisible()
  await isConnected(demo)
  const placed = await placeOrder(demo, 1)
  await expect(cards(page).first()).toHaveAccessibleName(`订单 ${placed.order_number}`)
  await expect(cards(page).first().getByText('新', { exact: true })).toBeVisible()

  await card(page, placed).getByRole('button', { name: '确认接单' }).dblclick()
  await expect(notice(page, '修改成功')).toBeVisible()
  await expect(card(page, placed)).toHaveCount(0)
  // Counted once the card has left the tab. The second click may neither repeat the acceptance nor
  // count as a press on the step that follows it.
  expect(heard(demo, 'order/merchantAccept')).toHaveLength(1)
  expect(heard(demo, 'order/merchantFinish')).toHaveLength(0)
  await tab(page, '待出餐')
  await card(page, placed).getByRole('button', { name: '出餐' }).click()
  await tab(page, '待配送')
  await expect(card(page, placed)).toContainText('平台配送')
  await expect(card(page, placed)).toContainText(demo.platform.records.orders.get(placed.id).address)
})

test('the tab that was clicked last counts, and a broken order leaves the others', async ({ demo, open }) => {
  const page = await open('/business/store/order/handle', shop(2))
  await expect(cards(page).first()).toBeVisible()
  // Planned after the first list has arrived, so the one slow answer falls to 待支付, and 待出餐
  // overtakes it.
  demo.platform.troubles.push({ path: 'order/orderFilter', times: 1, delay: 1000 })
  // Listens before the click, since only responses from now on are seen. The ampersand keeps
  // status=10 or status=11 from passing for status=1.
  const late = page.waitForResponse(
    (response) => response.url().includes('order/orderFilter') && response.url().includes('status=1&'),
  )
  await tab(page, '待支付')
  await tab(page, '待出餐')
  await expect(cards(page).filter({ hasText: '同城跑腿' })).toHaveCount(2)
  await late
  await expect(cards(page).filter({ hasText: '送货上楼' })).toContainText('待出餐')
  // The same count as before the late answer, which must not replace the list of the newer tab.
  await expect(cards(page).filter({ hasText: '同城跑腿' })).toHaveCount(2)
})

test('new orders show after a search, and other tabs say what they were searched for', async ({ demo, open }) => {
  const order = demo.platform.records.orders.rows.find((one) => one.merchant_id === 1 && one.status === 3)!
  const page = await open('/business/order/handle', shop(1))
  await isConnected(demo)
  const keyword = page.getByPlaceholder('请输入日单号')
  await keyword.fill(order.type_number)
  await keyword.press('Enter')
  await expect(page.getByText(`日单号“${order.type_number}”`)).toBeVisible()
  const placed = await placeOrder(demo, 1)
  await tab(page, '待接单')
  await expect(card(page, placed)).toBeVisible()

  // Typed without Enter: changing the tab is enough to search for it.
  await keyword.fill('W999')
  await tab(page, '待出餐')
  await expect(page.getByText('日单号“W999”')).toBeVisible()
  await expect(keyword).toHaveValue('W999')
  await page.getByRole('button', { name: '清除搜索条件' }).click()
  await expect(card(page, order)).toBeVisible()

  await page.getByRole('combobox', { name: '开始日期' }).click()
  await button(page, '昨天').click()
  await button(page, '查找').click()
  // The Swedish format gives year-month-day with hyphens, in local time, where toISOString could
  // name the neighbouring day. Both ends are the same, as 昨天 covers one day.
  const yesterday = new Date(startOfDay(1)).toLocaleDateString('sv')
  await expect(page.getByText(`${yesterday} 至 ${yesterday}下单`)).toBeVisible()
})

test('what is still to be paid keeps the goods in the shop', async ({ demo, open }) => {
  const order = demo.platform.records.orders.rows.find(
    (one) => one.merchant_id === 2 && one.status === 5 && one.types === 2,
  )!
  // Set before the page opens, so the first list is read with the amount already owed. The refusal
  // comes after the confirmation, yet before pickUpOrder is called.
  order.behind_pay_price = 3
  const page = await open('/business/order/handle', shop(2))
  await tab(page, '待取餐')
  await card(page, order).getByRole('button', { name: '取餐' }).click()
  await confirm(page)
  await expect(notice(page, '当前订单含待支付金额，无法取餐')).toBeVisible()
  expect(heard(demo, 'order/pickUpOrder')).toHaveLength(0)
})

test('a shop cancels orders and decides on refunds where they stand', async ({ demo, open }) => {
  const { orders } = demo.platform.records
  const order = orders.rows.find((one) => one.merchant_id === 2 && one.status === 2)!
  const page = await open('/business/order/handle', shop(2))
  await card(page, order).getByRole('button', { name: '取消订单' }).click()
  const dialog = page.getByRole('dialog', { name: '取消订单' })
  // The typing below goes to whatever has the focus, so the dialog has to give it to this field
  // first.
  await expect(dialog.getByPlaceholder('请输入退款说明')).toBeFocused()
  await page.keyboard.type('食材用完了')
  await dialog.getByRole('button', { name: '取消订单' }).click()
  await expect(card(page, order)).toHaveCount(0)
  expect(order.status).toBe(11)

  const asked = orders.rows.find((one) => one.merchant_id === 2 && one.refund_status === 1)!
  await tab(page, '全部')
  await page.getByPlaceholder('请输入日单号').fill(asked.type_number)
  await page.getByRole('button', { name: '查找' }).click()
  await expect(card(page, asked)).toContainText('退款待审核')
  await card(page, asked).getByRole('button', { name: '通过退款' }).click()
  await confirm(page)
  await expect(notice(page, '操作成功')).toBeVisible()
  await expect.poll(() => asked.refund_status).toBe(2)
})

test('an order that was cancelled elsewhere while the reason was typed closes the dialog', async ({ demo, open }) => {
  const order = demo.platform.records.orders.rows.find((one) => one.merchant_id === 2 && one.status === 2)!
  const page = await open('/business/order/handle', shop(2))
  await card(page, order).getByRole('button', { name: '取消订单' }).click()
  const dialog = page.getByRole('dialog', { name: /取消订单|订单退款/ })
  await dialog.getByPlaceholder('请输入退款说明').fill('食材用完了')
  // Changes the row under the open dialog, which was opened for the order as it stood before. The
  // click must find this out and send no cancellation.
  Object.assign(order, { status: 11, refund_status: 2, refund_price: order.pay_price })
  await dialog.getByRole('button', { name: '取消订单' }).click()
  await expect(notice(page, '请核对后再操作')).toBeVisible()
  await expect(dialog).toBeHidden()
  expect(heard(demo, 'order/cancelOrder')).toEqual([])
})

test('a meal that was handed over while its refund was typed is paid back only after a word', async ({
  demo,
  open,
}) => {
  const order = demo.platform.records.orders.rows.find(
    (one) => one.merchant_id === 1 && one.status === 5 && one.types === 2 && !one.refund_status,
  )!
  const page = await open('/business/order/handle', shop(1))
  await tab(page, '待取餐')
  await card(page, order).getByRole('button', { name: '退款' }).click()
  const dialog = page.getByRole('dialog', { name: '订单退款' })
  await expect(dialog).toContainText('退款后订单将取消')
  // Nobody carries it.
  await expect(dialog).not.toContainText(/配送|小费/)
  await dialog.getByPlaceholder('请输入退款说明').fill('顾客没来')
  // The dialog was opened at status 5. The first click meets status 8 and only tells of it; the
  // second sends the one call. Checking for none in between proves which click sent it.
  order.status = 8
  const refund = dialog.getByRole('button', { name: '退款', exact: true })
  await refund.click()
  await expect(notice(page, '订单状态已变为“已完成”，请核对后再操作')).toBeVisible()
  expect(heard(demo, 'order/cancelOrder')).toEqual([])
  await refund.click()
  await expect(dialog).toBeHidden()
  expect(heard(demo, 'order/cancelOrder')).toHaveLength(1)
})

test('a scanned order is reported ready and opened, once', async ({ demo, open }) => {
  const order = demo.platform.records.orders.rows.find(
    (one) => one.merchant_id === 1 && one.status === 3 && one.types === 2,
  )!
  const page = await open('/business/order/handle', shop(1))
  await expect(cards(page).first()).toBeVisible()
  const code = `https://go.example/o?order_number=${order.order_number}&code=${order.pick_up_code}`
  await scan(page, code)
  await expect(notice(page, '出餐成功')).toBeVisible()
  const detail = page.getByRole('dialog', { name: '订单详细' })
  await expect(detail).toContainText(order.order_number)
  // The repeated code must not report the order again. The unreadable scan after it brings a
  // notice to wait for, so the count below is not taken at once.
  await scan(page, code)
  await scan(page, 'hello')
  await expect(notice(page, '未能识别到二维码，请重试')).toBeVisible()
  expect(heard(demo, 'order/merchantFinish')).toHaveLength(1)
})

test('no rider is called for an order whose goods all went back, by button or scan', async ({ demo, open }) => {
  const order = demo.platform.records.orders.rows.find(
    (one) => one.merchant_id === 1 && one.status === 3 && one.types === 1 && one.goods.length > 0,
  )!
  const page = await open('/business/order/handle', shop(1))
  await tab(page, '待出餐')
  const ready = card(page, order).getByRole('button', { name: '出餐', exact: true })
  await expect(ready).toBeVisible()
  // Each line is refunded in full: one priced 12 gets refund_price 12 and status 3. The order
  // itself keeps its status, so the goods alone must stop it from being reported ready.
  order.goods = order.goods.map((line) => ({ ...line, status: 3, refund_price: line.price }))
  await ready.click()
  const refusal = notice(page, `${order.type_number} 的商品已全部退回，请取消订单`)
  await expect(refusal).toBeVisible()
  await expect(ready).toHaveCount(0)
  await scan(page, `https://go.example/o?order_number=${order.order_number}&code=${order.pick_up_code}`)
  await expect(page.getByRole('dialog', { name: '订单详细' })).toContainText('已退款')
  expect(heard(demo, 'order/merchantFinish')).toEqual([])
})

test('a scanned meal whose refund waits for review is not reported ready, but opened', async ({ demo, open }) => {
  const order = demo.platform.records.orders.rows.find(
    (one) => one.merchant_id === 1 && one.status === 3 && one.types === 1 && one.goods.length > 0,
  )!
  const page = await open('/business/order/handle', shop(1))
  await expect(cards(page).first()).toBeVisible()
  order.refund_status = 1
  await scan(page, `https://go.example/o?order_number=${order.order_number}&code=${order.pick_up_code}`)
  await expect(notice(page, `${order.type_number} 的退款待审核，请先处理退款`)).toBeVisible()
  await expect(page.getByRole('dialog', { name: '订单详细' })).toContainText(order.order_number)
  expect(heard(demo, 'order/merchantFinish')).toEqual([])
})

// Makes one test for each speed; the speed in the title keeps the titles distinct, as Playwright
// demands.
for (const speed of answerSpeeds) {
  test(`two clicks, ${speed} answer: the next card is not accepted too`, async ({ demo, open }) => {
    await placeOrder(demo, 2)
    await placeOrder(demo, 2)
    const page = await open('/business/store/order/handle', shop(2))
    const accept = cards(page).first().getByRole('button', { name: '确认接单' })
    await expectOneAction(demo, accept, ['order/merchantAccept', 'order/merchantFinish'], speed)
  })
}

test('orders are accepted quickly one after another: the next card stays where it is', async ({ demo, open }) => {
  // Placed from left to right, and the newest stands first on the board: the last one placed is
  // the top card.
  const [third, second, first] = [await placeOrder(demo, 2), await placeOrder(demo, 2), await placeOrder(demo, 2)]
  const page = await open('/business/store/order/handle', shop(2))
  const accept = (order: typeof first) => card(page, order).getByRole('button', { name: '确认接单' })
  const statuses = () => [first, second, third].map(({ id }) => demo.platform.records.orders.get(id).status)
  await expect(accept(first)).toBeVisible()

  // Accepted before the pointer has moved on, the order would make way for the next one right there.
  let release = () => {}
  const isPointedAt = new Promise<void>((resolve) => (release = resolve))
  // Holds the acceptance back until the pointer rests on the second card. Later ones pass straight
  // through, as the promise stays resolved.
  await page.route(/order\/merchantAccept/, (route) => isPointedAt.then(() => route.continue()))
  await accept(first).click()
  await accept(second).hover()
  const accepted = page.waitForResponse(/order\/merchantAccept/)
  // Only a list read after the acceptance counts; an earlier answer could still show the old
  // cards.
  const listed = accepted.then(() => page.waitForResponse(/order\/orderFilter/))
  release()
  await (await listed).finished()
  // The first frame callback runs before the next paint, the second after it, so the new list has
  // been drawn.
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))))
  // Pressed with the bare mouse, where the pointer already is. A locator's click would follow the
  // card and hide that it had moved.
  await page.mouse.down()
  await page.mouse.up()
  // Status 2 waits for acceptance and 3 is accepted: the press took the second order and left the
  // third.
  await expect.poll(statuses).toEqual([3, 3, 2])
})

test('a slow list offers no next step of an order that was just accepted', async ({ demo, open }) => {
  for (let placed = 0; placed < 3; placed++) await placeOrder(demo, 1)
  const page = await open('/business/order/handle', shop(1))
  const accept = cards(page).first().getByRole('button', { name: '确认接单' })
  await accept.hover()
  demo.platform.troubles.push({ path: 'order/orderFilter', times: 9, delay: 800 })
  // Presses the same spot again after pauses of 700 ms, while a list takes 800 ms more, so presses
  // can fall between an acceptance and its new list. The block repeats as a whole until exactly
  // three acceptances were heard; a fourth would never let it pass.
  await expect(async () => {
    await page.mouse.down()
    await page.mouse.up()
    expect(heard(demo, 'order/merchantAccept')).toHaveLength(3)
  }).toPass({ intervals: [700] })
  expect(heard(demo, 'order/merchantFinish')).toEqual([])
})

test('an accepted order goes on to its next step, though the list could not be read again', async ({ demo, open }) => {
  const page = await open('/business/order/handle', shop(1))
  await tab(page, '全部')
  const order = card(page, await placeOrder(demo, 1))
  await expect(order).toBeVisible()
  // Fails one reading of the list with 502, the one that follows the acceptance. The card stays
  // under 全部 when its status changes, so its next step can be pressed there.
  demo.platform.troubles.push({ path: 'order/orderFilter', times: 1, status: 502 })
  await outwaitClickGuard(page)
  await button(order, '确认接单').click()
  await expect(page.getByText('订单加载失败')).toBeVisible()
  await outwaitClickGuard(page)
  // That of the next one waits again.
  const answer = await holdAnswer(page, 'order/orderFilter')
  const next = cards(page).filter({ has: button(page, '确认接单') })
  // Read before the click: `next` looks for cards that can be accepted, and afterwards would point
  // to another one.
  const number = await next.first().getAttribute('aria-label')
  await button(next.first(), '确认接单').click()
  // While the list is held back, the card just accepted keeps its next step disabled; the earlier
  // order's step works all the same.
  await expect(button(page.getByRole('article', { name: number! }), '出餐')).toBeDisabled()
  await button(order, '出餐').click()
  await expect.poll(() => heard(demo, 'order/merchantFinish')).toHaveLength(1)
  answer()
})

test('reason and bearer of a refund stay with their order', async ({ demo, open }) => {
  const [first, second] = [await placeOrder(demo, 1), await placeOrder(demo, 1)]
  const page = await open('/business/order/handle', shop(1))
  async function reasonOf(order: typeof first) {
    await card(page, order).getByRole('button', { name: '取消订单' }).click()
    return page.getByPlaceholder('请输入退款说明')
  }
  const leave = () => page.getByRole('dialog', { name: '取消订单' }).getByRole('button', { name: '不用了' }).click()
  await (await reasonOf(first)).fill('卖完了')
  await leave()
  await expect(await reasonOf(second)).toHaveValue('')
  await leave()
  await expect(await reasonOf(first)).toHaveValue('卖完了')
})

test("a card's bill adds up under its headings, and a phone shows every tab", async ({ demo, open, page }) => {
  const order = demo.platform.records.orders.get((await placeOrder(demo, 1)).id)
  const fees = Number(order.goods_price) + Number(order.box_price) + Number(order.package_price)
  const total = fees + Number(order.delivery_price)
  // The discounts 4 and 2 make the 6 taken off. With goods 20, box 1, package 2 and delivery 3 the
  // total is 26, and 20 is paid.
  Object.assign(order, { full_reduction_price: 4, new_user_price: 2, discounted_price: 6, pay_price: total - 6 })
  Object.assign(order, { delivery_pay_price: order.delivery_price })
  order.item.full_reduction_activity = 2.8
  await page.setViewportSize({ width: 390, height: 800 })
  await open('/business/order/handle', shop(1))
  await expect(card(page, order).getByRole('heading')).toHaveText(['其他', '优惠'])
  const rows = await card(page, order).locator('details dd').allTextContents()
  const amounts = rows.filter((row) => row.includes('￥')).map((row) => Number(row.replace(/[￥\s]/g, '')))
  // Goes on from the goods: 20 + 1 + 2 + 3 - 4 - 2 = 20. Close is enough, as sums of decimals are
  // not exact in floating point.
  expect(amounts.reduce((sum, one) => sum + one, Number(order.goods_price))).toBeCloseTo(Number(order.pay_price))
  for (const one of await page.getByRole('tablist', { name: '订单状态' }).getByRole('tab').all())
    await expect(one).toBeInViewport({ ratio: 1 })
})

test('a new order moves no card from under the pointer, and empties no list while somebody types', async ({
  demo,
  open,
  page,
}) => {
  for (const [address, field] of [
    ['/business/order/handle', '请输入日单号'],
    ['/business/order/list', '请输入日单号'],
  ] as const) {
    // Or the former screen's cards would pass for this one's.
    await page.goto('about:blank')
    await open(address, shop(1))
    await expect(cards(page).first()).toBeVisible()
    await isConnected(demo)
    let placed = { order_number: '' }
    await expectCalm(demo, {
      button: cards(page)
        .first()
        .getByRole('button', { name: /查看详细|打印/ })
        .first(),
      field: page.getByPlaceholder(field),
      path: 'order/orderFilter',
      // `expectCalm` is handed the placing of the order as a callback; the result is kept outside
      // for the check that follows.
      news: async () => (placed = await placeOrder(demo, 1)),
    })
    await expect(card(page, placed)).toBeVisible()
  }
})
