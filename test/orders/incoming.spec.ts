/*
 * Follows an arriving order through ringing, printing and acceptance, in one window, in several
 * and after interruptions. Before each test the seeded orders that wait at status 2 are moved to
 * 3, so a ring stems from what the test itself sends. A script put into the pages ahead of their
 * own code keeps track of looping sounds, and `rings` asks it whether one is playing. Tickets are
 * counted in the job list of the print service, which some tests stop, restart or rob of a
 * printer, and acceptance is read from the platform's rows.
 */
import type { Page } from '@playwright/test'
import { showOrder } from '../../demo/domains/orders/orderRecords'
import { startPrintService } from '../../demo/printing/service'
import { connected } from '../connection'
import { goTo } from '../fixtures'
import { button, drawer, notice } from '../page'
import { expect, narrow, placeOrder, test, wide } from '../printing/fixtures'

interface Sounds {
  /** The ring that plays now, again and again. */
  ring?: AudioBufferSourceNode
}
/**
 * Playwright sends this function to the browser as source text, so it may use browser globals and
 * its own variables but nothing else from the module.
 */
const listen = () => {
  const { start, stop } = AudioBufferSourceNode.prototype
  const sounds = window as Sounds
  // A plain function is needed, as `this` has to be the source being started. An arrow function
  // would not receive it.
  AudioBufferSourceNode.prototype.start = function (...args) {
    // One-shot sounds pass through unrecorded, so a short signal does not count as ringing.
    if (this.loop) sounds.ring = this
    return start.apply(this, args)
  }
  AudioBufferSourceNode.prototype.stop = function (...args) {
    // Stopping another source must not clear the ring that is still playing.
    if (sounds.ring === this) sounds.ring = undefined
    return stop.apply(this, args)
  }
}
/**
 * An audio node cannot be handed from the page to the test, so it is turned into a boolean there.
 */
const rings = (page: Page) => page.evaluate(() => !!(window as Sounds).ring)
const byHand = { automaticOrder: false }

/** The shop's seeded orders have been taken: only those of the test ring. */
function takeAll({ records }: Parameters<typeof placeOrder>[0]) {
  for (const order of records.orders.rows) if (order.status === 2) order.status = 3
}
// The rows are changed before a window opens. The script belongs to the context and thus also runs
// in windows opened later and after reloads, and the returned promise makes the runner wait for
// it.
test.beforeEach(({ demo, context }) => {
  takeAll(demo.platform)
  return context.addInitScript(listen)
})

test('an order rings on in the next window, after a look elsewhere and a reload there, until somebody takes it', async ({
  demo: { platform, origin },
  openShop,
  page,
  context,
}) => {
  await openShop([], page, byHand)
  const order = placeOrder(platform)
  await expect.poll(() => rings(page)).toBe(true)
  await expect(page.getByRole('link', { name: /待接单/ })).toContainText('1')
  const next = await openShop([], await context.newPage(), byHand)
  // The order is still waiting, but one window already rings for it. The second takes over when
  // the first is closed.
  expect(await rings(next)).toBe(false)
  await page.close()
  await expect.poll(() => rings(next)).toBe(true)

  // The other shop has no waiting order, so the ring stops there. It has to come back with the
  // first shop, even after a reload in between.
  await next.goto(`${origin}/#/business/index?mid=2`)
  await expect.poll(() => rings(next)).toBe(false)
  await next.reload()
  await next.goto(`${origin}/#/business/index?mid=1`)
  await expect.poll(() => rings(next)).toBe(true)

  await goTo(next, '/business/order/handle')
  const card = next.getByRole('article', { name: order.order_number })
  // Somebody has only looked at it.
  await button(card, '取消订单').click()
  const dialog = drawer(next, '取消订单')
  await expect(dialog).toBeVisible()
  // The open dialog shows that somebody attends to the order. Leaving it without cancelling starts
  // the ring again.
  expect(await rings(next)).toBe(false)
  await button(dialog, '不用了').click()
  await expect.poll(() => rings(next)).toBe(true)
  await button(card, '确认接单').click()
  await expect.poll(() => rings(next)).toBe(false)
})

test('an order that nobody would notice in a muted, hidden window rings in the next one', async ({
  demo: { platform },
  openShop,
  page,
  context,
}) => {
  // The script is added to this page and not to the context, so the next window stays visible and
  // audible.
  await page.addInitScript(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    Object.defineProperty(AudioContext.prototype, 'state', { value: 'suspended' })
  })
  await openShop([], page, byHand)
  const next = await openShop([], await context.newPage(), byHand)
  placeOrder(platform)
  await expect.poll(() => rings(next)).toBe(true)
  expect(await rings(page)).toBe(false)
  await next.close()
  // With the other window gone the muted one must take over. Its ring starts but may not be heard,
  // hence the notice.
  await expect.poll(() => rings(page)).toBe(true)
  await expect(notice(page, '浏览器已将本页静音')).toBeVisible()
})

test('an order that rang while all windows were muted and hidden rings where somebody clicks', async ({
  demo: { platform },
  openShop,
  page,
  context,
}) => {
  await context.addInitScript(() => {
    // `state` is inherited from `BaseAudioContext`. The real getter is kept, because the property
    // defined on `AudioContext` below hides it.
    const state = Object.getOwnPropertyDescriptor(BaseAudioContext.prototype, 'state')!
    // This is evaluated at each reading, so setting `isSeen` later changes visibility and sound of
    // that window together.
    const isMuted = () => !('isSeen' in window)
    Object.defineProperty(document, 'hidden', { get: isMuted })
    Object.defineProperty(AudioContext.prototype, 'state', {
      get(this: AudioContext) {
        return isMuted() ? 'suspended' : (state.get!.call(this) as string)
      },
    })
  })
  await openShop([], page, byHand)
  const others = [
    await openShop([], await context.newPage(), byHand),
    await openShop([], await context.newPage(), byHand),
  ]
  const seen = others[1]!
  placeOrder(platform)
  await expect(notice(page, '浏览器已将本页静音')).toBeVisible()
  await seen.evaluate(() => Object.assign(window, { isSeen: true }))
  // The click is the user gesture that browsers want before a page may play sound. The other two
  // windows must then stay silent.
  await seen.getByText('今日订单').first().click()
  await expect.poll(() => rings(seen)).toBe(true)
  expect([await rings(page), await rings(others[0]!)]).toEqual([false, false])
})

test('counter and kitchen each print every order once, also one that came while the kitchen was reloaded', async ({
  demo: { platform },
  service,
  openShop,
  browser,
}) => {
  await openShop([narrow])
  // Port 0 asks the system for a free one, so the second service does not collide with the first.
  // Its `origin` tells which it got.
  const kitchenService = await startPrintService({ ports: [0] })
  // A context of its own has separate storage, which makes the kitchen a second computer and not
  // just another window.
  const kitchen = await openShop([wide], await (await browser.newContext()).newPage(), {
    ...byHand,
    lodopBaseURL: new URL(kitchenService.origin).host,
  })
  const tickets = () => [service.jobs.length, kitchenService.jobs.length]
  placeOrder(platform)
  await expect.poll(tickets).toEqual([1, 1])
  // The reload is started but not awaited, so the next order comes while the kitchen is away.
  const reloaded = kitchen.reload()
  const missed = placeOrder(platform)
  // The counter has accepted the order by now. The kitchen must print it all the same when it is
  // back.
  await expect.poll(() => missed.status).toBe(3)
  await reloaded
  await expect.poll(tickets).toEqual([2, 2])
  placeOrder(platform)
  await expect.poll(tickets).toEqual([3, 3])
  await kitchen.close()
  await kitchenService.close()
})

test('what came while the print service was stopped is printed when it is back, and then accepted', async ({
  demo: { platform },
  service,
  openShop,
  page,
}) => {
  await openShop([narrow])
  await service.close()
  const orders = [placeOrder(platform, { type_number: 'W101' }), placeOrder(platform, { type_number: 'W102' })]
  await expect(notice(page, 'W101、W102')).toContainText('打印错误 请确认打印机状态')
  // An order that could not be printed stays unaccepted, or nobody would notice the missing
  // ticket.
  expect(orders.map(({ status }) => status)).toEqual([2, 2])
  // The service returns on its old port because the window goes on using the address it was opened
  // with.
  const again = await startPrintService({ ports: [Number(new URL(service.origin).port)] })
  // The last four characters of a job title are the order's short number. Sorting keeps the check
  // independent of which ticket is printed first.
  await expect.poll(() => again.jobs.map(({ title }) => title.slice(-4)).sort()).toEqual(['W101', 'W102'])
  await expect.poll(() => orders.map(({ status }) => status)).toEqual([3, 3])
  await expect(notice(page, 'W101')).toHaveCount(0)
  await again.close()
})

test('a ticket that one of two printers owes is told until it is printed, and the order goes on', async ({
  demo: { platform },
  service,
  openShop,
  page,
}) => {
  await openShop([narrow, wide])
  // The service no longer knows the wide printer, while the shop's window still has it in its
  // list.
  service.printers.splice(service.printers.indexOf(wide.title), 1)
  const order = placeOrder(platform, { type_number: 'W103' })
  // One printed ticket is enough to accept the order. The missing one is told in a notice.
  await expect.poll(() => order.status).toBe(3)
  await expect(notice(page, 'W103')).toContainText(wide.title)
  // That is for a dialog.
  await page.keyboard.press('Escape')
  await expect(notice(page, 'W103')).toBeVisible()
  service.printers.push(wide.title)
  // The narrow ticket and the late wide one make two. Printing the whole order again would give
  // three.
  await expect.poll(() => service.jobs.length).toBe(2)
  await expect(notice(page, 'W103')).toHaveCount(0)
})

test('an order that comes while the first connection is made is taken like any other', async ({
  demo: { platform },
  service,
  open,
  page,
}) => {
  // The empty function gives the variable a value until the promise below puts its resolver there.
  let admit = () => {}
  const held = new Promise<void>((resolve) => (admit = resolve))
  await page.route('**/ws/?*', async (route) => {
    await held
    await route.continue()
  })
  const merchant = {
    merchantId: 1,
    lodopBaseURL: new URL(service.origin).host,
    automaticOrder: true,
    printerList: [narrow],
  }
  await open('/business/index', { as: 'merchant', saved: { merchant } })
  await expect(page.getByText('今日订单').first()).toBeVisible()
  const order = placeOrder(platform)
  // Listening starts before the connection is admitted. The order already exists then, so the
  // window has to catch up on it.
  const connection = connected(page)
  admit()
  await connection
  await expect.poll(() => [order.status, service.jobs.length]).toEqual([3, 1])
})

test('what is eaten in the shop waits for nobody, also without a printer', async ({
  demo: { platform },
  openShop,
  page,
}) => {
  await openShop([], page, byHand)
  const eaten = platform.records.orders.rows.find(({ merchant_id, types }) => merchant_id === 1 && types === 3)!
  // The message alone carries status 3 and a fresh payment time; the row of the platform stays as
  // it was.
  const payload = { ...showOrder(platform.records, eaten), status: 3, pay_at: Math.floor(Date.now() / 1000) }
  await goTo(page, '/business/order/list')
  await expect(page.getByRole('article').first()).toBeVisible()
  const read = page.waitForResponse(/orderFilter/)
  platform.push({ event: 'order', merchantId: 1, payload })
  // The list's new reading shows that the message has arrived. Without this wait the two checks
  // for silence could pass too early.
  await read
  expect(await rings(page)).toBe(false)
  await expect(page.getByText('请手动确认订单')).toHaveCount(0)
})

test('dishes that a table adds are printed alone, also after a cut', async ({
  demo: { platform },
  service,
  openShop,
  page,
}) => {
  await openShop([narrow])
  const order = placeOrder(platform, { types: 3, status: 3 })
  await expect.poll(() => service.jobs.length).toBe(1)
  const add = (title: string) => {
    // The new line gets an id above the highest so far: 11 and 14 lead to 15. It copies the first
    // line and differs otherwise in its title.
    const line = { ...order.goods[0]!, id: Math.max(...order.goods.map(({ id }) => id)) + 1, title }
    order.goods = [...order.goods, line]
    // The message holds the added line alone, although the row now has the whole order.
    const payload = { ...showOrder(platform.records, order), types: 100, goods: [line] }
    platform.push({ event: 'order', merchantId: 1, payload })
  }
  add('拍黄瓜')
  await expect.poll(() => service.jobs.length).toBe(2)
  const connection = connected(page)
  platform.cut(1)
  // The second dish is added while the line is down, so the window has to learn of it after
  // reconnecting.
  add('酸梅汤')
  await connection
  await expect.poll(() => service.jobs.length).toBe(3)
  const dishes = service.jobs.map((job) => ['拍黄瓜', '酸梅汤'].filter((dish) => JSON.stringify(job).includes(dish)))
  // The first ticket has neither added dish and the later ones have one each, so no earlier
  // addition is printed twice.
  expect(dishes).toEqual([[], ['拍黄瓜'], ['酸梅汤']])
})

test('a computer prints for the shop in which it was set up, and for another one when its people say so', async ({
  demo: { platform },
  service,
  openShop,
  page,
}) => {
  await openShop([narrow])
  await goTo(page, '/business/index?mid=4')
  const connection = connected(page)
  await page.reload()
  await connection
  const place = () => placeOrder(platform, { merchant_id: 4 })
  // Two orders wait before anybody has agreed. They ring here instead of being printed, and
  // agreeing has to cover them too.
  const missed = [place(), place()]
  const offer = notice(page, '本机的打印机还没有用于本店')
  await expect.poll(() => rings(page)).toBe(true)
  await button(offer, '也用于本店').click()
  await expect.poll(() => missed.map(({ status }) => status)).toEqual([3, 3])
  expect(service.jobs).toHaveLength(2)
  await expect(offer).toBeHidden()

  await button(page, '本地设备').click()
  const devices = drawer(page, '本地设备')
  await button(devices, '不再用于本店').click()
  await expect(button(devices, '也用于本店')).toBeVisible()
  place()
  await expect.poll(() => rings(page)).toBe(true)
  // The ring proves that the order has arrived. Only then do a missing offer and an unchanged
  // count of two jobs mean anything.
  await expect(offer).toBeHidden()
  expect(service.jobs).toHaveLength(2)
})

test('whoever closes the offer to print for a shop is not asked again', async ({
  demo: { platform },
  openShop,
  page,
}) => {
  // The computer's printers are set to serve shop 2, so an order in the shop that is open brings
  // up the offer.
  await openShop([narrow], page, { automaticShops: [2] })
  placeOrder(platform)
  const offer = notice(page, '本机的打印机还没有用于本店')
  await offer.locator('.el-notification__closeBtn').click()
  await expect(offer).toBeHidden()
  const connection = connected(page)
  await page.reload()
  await connection
  placeOrder(platform)
  // The second order is known to have arrived once it rings, so the offer had its chance to come
  // back after the reload.
  await expect.poll(() => rings(page)).toBe(true)
  await expect(offer).toBeHidden()
})

test('whoever signs out in one window has signed out in all of them', async ({ openShop, page, context }) => {
  await openShop([])
  const other = await openShop([], await context.newPage())
  await button(page, '账户').click()
  await page.getByRole('menuitem', { name: '注销' }).click()
  // Nothing is done in the second window; it has to leave for the login page by itself.
  await expect(other).toHaveURL(/#\/merchant/)
})

test('a session that ended while nobody looked leads to the login page', async ({ demo, openShop, page, context }) => {
  await context.clock.install()
  await openShop([])
  demo.platform.sessions.clear()
  // The sessions are gone, but an open connection need not notice. Cutting it makes the page
  // connect anew, and the clock then runs its timers six seconds forward.
  demo.platform.cut(0)
  await page.clock.runFor(6000)
  await expect(page).toHaveURL(/#\/merchant/)
})

test('in a page without locks each order is printed once, too, and the next window takes over', async ({
  demo: { platform },
  service,
  openShop,
  page,
  context,
}) => {
  // The windows then have no Web Locks API with which to agree on who prints. The script is added
  // before the first one opens and holds for both.
  await context.addInitScript(() => Object.defineProperty(Navigator.prototype, 'locks', { value: undefined }))
  await openShop([narrow])
  await openShop([narrow], await context.newPage())
  const orders = [placeOrder(platform), placeOrder(platform)]
  await expect.poll(() => orders.map(({ status }) => status)).toEqual([3, 3])
  await page.close()
  const next = placeOrder(platform)
  await expect.poll(() => next.status).toBe(3)
  // Two orders with both windows open and one after the first was closed make three tickets.
  expect(service.jobs).toHaveLength(3)
})
