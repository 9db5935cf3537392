/*
 * Cuts the line between the shop's windows and the demo platform and checks that orders placed or
 * changed meanwhile are handled once. The function given to `cut` does the placing or changing,
 * and `cut` resolves to what that function returns, so a test can go on with the same order
 * objects. Printing is judged by the service's job list, acceptance by the platform's order rows
 * and by the cards on the page. The last test cuts nothing and follows an acceptance from one
 * window to another.
 */
import type { BrowserContext, Page } from '@playwright/test'
import { connected, cut } from '../connection'
import { goTo } from '../fixtures'
import { expect, narrow, placeOrder, test } from '../printing/fixtures'

/** Two windows of the first shop. */
async function twoWindows(context: BrowserContext, openShop: (printers: object[], page?: Page) => Promise<Page>) {
  // The clock has to be in place before the windows load, so that their timers run on it from the
  // start.
  await context.clock.install()
  // Both pages belong to one context and so share cookies and storage, as two windows of one
  // browser do.
  return [await openShop([narrow]), await openShop([narrow], await context.newPage())]
}

/**
 * Order times are Unix seconds, not milliseconds: 1,700,000,000,000 from `Date.now()` becomes
 * 1,700,000,000, and a day less is 1,699,913,600.
 */
const yesterday = Math.floor(Date.now() / 1000) - 86_400

for (const seconds of [2, 60]) {
  test(`a cut of ${seconds} seconds loses no order and no ticket in two windows of a shop`, async ({
    demo: { platform },
    service,
    openShop,
    context,
  }) => {
    const windows = await twoWindows(context, openShop)
    const before = placeOrder(platform)
    // Status and print count are awaited together, so the first ticket is done before the cut
    // begins and counts as one job below.
    await expect.poll(() => [before.status, before.print_num]).toEqual([3, 1])
    const orders = await cut(platform, windows, seconds, () => [
      placeOrder(platform),
      placeOrder(platform, { types: 2 }),
      // Accepted on the owner's phone, which has no printer.
      placeOrder(platform, { status: 3 }),
      // Another computer has printed it, in another room.
      placeOrder(platform, { print_num: 1 }),
      placeOrder(platform, { status: 11 }),
      // Placed yesterday for now.
      placeOrder(platform, { is_scheduled: 1, order_time: yesterday, pay_at: yesterday }),
    ])
    // The statuses are compared by position. The fifth order came with 11 and has to keep it,
    // while the others end at 3.
    await expect.poll(() => orders.map(({ status }) => status)).toEqual([3, 3, 3, 3, 11, 3])
    // One ticket from before the cut and five from it make six, so one of the six orders brings
    // none.
    await expect.poll(() => service.jobs.length).toBe(6)
    // The next order is printed once, too, and nothing else came after the six.
    const next = placeOrder(platform)
    // `toHaveLength` does not retry, so the acceptance is awaited first. A late duplicate of an
    // earlier ticket would make the count eight instead of seven.
    await expect.poll(() => next.status).toBe(3)
    expect(service.jobs).toHaveLength(7)
  })
}

test('a window that is reloaded while the connection is down handles what came meanwhile, once', async ({
  demo: { platform },
  service,
  openShop,
}) => {
  const page = await openShop([narrow])
  const before = placeOrder(platform)
  await expect.poll(() => before.status).toBe(3)
  // The platform is cut directly, without the helper, because the reload has to fall inside the
  // cut. `cut(0)` below ends the wait.
  platform.cut(60)
  const missed = placeOrder(platform)
  await page.reload()
  await expect(page.getByText('今日订单').first()).toBeVisible()
  // The wait for the connection starts before the line is restored, or a quick reconnection could
  // be missed.
  const again = connected(page)
  platform.cut(0)
  await again
  await expect.poll(() => [missed.status, missed.print_num]).toEqual([3, 1])
  const next = placeOrder(platform)
  await expect.poll(() => next.status).toBe(3)
  // One ticket each for `before`, `missed` and `next`: neither the reload nor the reconnection
  // printed one again.
  expect(service.jobs).toHaveLength(3)
})

test('accepted by hand, an order that came during a cut is printed once and stands on the board until it is taken', async ({
  demo: { platform },
  service,
  openShop,
  context,
}) => {
  await context.clock.install()
  // With automatic acceptance off the order is still printed, but it keeps its place on the board.
  const page = await openShop([narrow], undefined, { automaticOrder: false })
  await goTo(page, '/business/order/handle')
  await expect(page.getByRole('article').first()).toBeVisible()
  const order = await cut(platform, [page], 2, () => placeOrder(platform))
  const card = page.getByRole('article', { name: order.order_number })
  await expect(card.getByText('新', { exact: true })).toBeVisible()
  await expect.poll(() => order.print_num).toBe(1)
  const reconnected = connected(page)
  await page.reload()
  await reconnected
  await expect(card.getByText('新', { exact: true })).toBeVisible()

  // The same row is changed in place during the cut, so the board has to find out after
  // reconnecting that the order was taken.
  await cut(platform, [page], 2, () => Object.assign(order, { status: 3 }))
  await expect(card).toHaveCount(0)
  expect([service.jobs.length, order.print_num]).toEqual([1, 1])
})

test('a half-typed search waits, though the order list is read again after a cut and after a change', async ({
  demo: { platform },
  openShop,
  context,
}) => {
  await context.clock.install()
  const page = await openShop([])
  await goTo(page, '/business/order/list')
  await expect(page.getByRole('article').first()).toBeVisible()
  // The text is typed but not submitted. If the reading after the cut used it, the new order would
  // not match and its card would be missing.
  await page.getByPlaceholder('请输入日单号').fill('没有')
  const order = await cut(platform, [page], 2, () => placeOrder(platform))
  const card = page.getByRole('article', { name: order.order_number })
  await expect(card).toBeVisible()
  const again = page.waitForResponse(/orderFilter/)
  await card.getByRole('button', { name: '确认接单' }).click()
  // The list must have been read completely before the card is checked, since this second reading
  // could apply the unsent search as well.
  await (await again).finished()
  await expect(card).toContainText('待出餐')
})

test('an order that another window takes is no longer offered where it is in sight', async ({
  demo: { platform },
  open,
  context,
}) => {
  const saved = { merchant: { merchantId: 1 }, config: { notice: false } }
  const place = (type_number: string) => placeOrder(platform, { types: 2, type_number })
  const [first, second] = [place('Q1'), place('Q2')]
  const board = await open('/business/store/queue/board?mid=1', { as: 'merchant', saved })
  const card = (number: string) => board.getByRole('article', { name: number })
  const detail = await open(`/business/order/detail?order_id=${first.id}&mid=1`, {
    as: 'merchant',
    saved,
    page: await context.newPage(),
  })
  const accept = { name: '确认接单' }
  await expect(detail.getByRole('button', accept)).toBeVisible()
  await card('Q1').getByRole('button', accept).click()
  await expect(detail.getByRole('button', accept)).toBeHidden()

  // Accepted on a phone.
  await expect(card('Q2').getByRole('button', accept)).toBeVisible()
  second.status = 3
  // The row was changed behind the app's back, so the event is what tells the shop's windows about
  // it.
  platform.push({ event: 'accept', payload: second.id, merchantId: 1 })
  await expect(card('Q2').getByRole('button', accept)).toBeHidden()
})
