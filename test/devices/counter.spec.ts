/*
 * Checks how the cash drawer, customer display and scale are bound, read and opened again, in a
 * browser, in the Android application and in a second window. The simulated `counter` is the far
 * end: tests put weights on it or unplug it, and read back what it shows and how often the drawer
 * opened. The page's side is read from its own store through `inStore`. Most steps build on the
 * bindings made before them, so their order matters.
 */
import type { Page } from '@playwright/test'
import type { DeviceId } from '../../demo/devices/counter'
import { orderNow } from '../../demo/domains/orders/orderSeed'
import type { store as consoleStore } from '../../src/store'
import { goTo } from '../fixtures'
import { expect, test } from '../printing/fixtures'

type Store = typeof consoleStore
/**
 * The function travels as source text and runs in the page, so it can't use variables of the test
 * around it, and its result must be serialisable. A returned promise is awaited there.
 */
const inStore = <Result>(page: Page, act: (store: Store) => Result): Promise<Awaited<Result>> =>
  page.evaluate(
    `(${String(act)})(document.querySelector('#app').__vue_app__.config.globalProperties.$store)`,
  ) as Promise<Awaited<Result>>

const openDrawer = (page: Page) => page.getByRole('button', { name: '本地设备' }).click()
const device = (page: Page, title: string) => page.getByRole('group', { name: title })

async function bind(page: Page, title: string, port: string) {
  await device(page, title).getByRole('button').click()
  await page.getByRole('dialog', { name: '选择串口设备' }).getByRole('button', { name: port }).click()
  await expect(device(page, title)).toContainText('已绑定')
}
/**
 * Hears only messages that come after the call, so it has to be called before the step that
 * connects.
 */
const connection = (page: Page) => page.waitForEvent('console', (message) => message.text() === '[ws] connect')
const weight = (page: Page) => inStore(page, (store) => store.state.merchant.scaleValue)
const shop = { merchantId: 1, lodopBaseURL: 'localhost:9', lodopStatus: false }

// Runs at every page load, before the page's own scripts.
test.beforeEach(({ page }) => page.addInitScript('delete window.Notification'))

test("in a browser the counter's devices are bound once and work from then on", async ({
  openShop,
  demo: { counter },
}) => {
  const page = await openShop([])
  await openDrawer(page)
  // Closing the choice of ports without picking one must leave the scale unbound.
  await device(page, '电子秤').getByRole('button', { name: '选择串口' }).click()
  await page.getByRole('dialog', { name: '选择串口设备' }).getByRole('button', { name: '取消' }).click()
  await expect(device(page, '电子秤')).toContainText('未绑定')
  await bind(page, '钱箱', '钱箱')
  await bind(page, '客显屏', '客显屏')
  await bind(page, '电子秤', '电子秤')

  counter.weigh(1001)
  await expect.poll(() => weight(page)).toBe(1001)
  // A weight below zero, as from a scale whose tare was lifted off, reaches the store as 0.
  counter.weigh(-20)
  await expect.poll(() => weight(page)).toBe(0)
  // The display gets the price with two decimals: 12.5 becomes '12.50'.
  await inStore(page, (store) => store.dispatch('merchant/setPendingOrder', { payPrice: 12.5 }))
  await expect.poll(() => counter.shown).toBe('12.50')
  expect(await inStore(page, (store) => store.$serial!.triggerCashBox())).toBe(true)
  expect(counter.openings).toBe(1)
  counter.shut()
  expect(await inStore(page, (store) => store.$serial!.triggerCashBoxByDisplay())).toBe(true)
  expect(counter.openings).toBe(2)

  // Both waits start before the device is unplugged, since a message logged earlier would be
  // missed. Awaiting `gone` before plugging in again keeps the two changes apart.
  const replug = async (id: DeviceId) => {
    const [gone, back] = [`断开`, `连接`].map((word) =>
      page.waitForEvent('console', (message) => message.text().includes(word)),
    )
    counter.plug(id, false)
    await gone
    counter.plug(id, true)
    await back
  }
  await replug('scale')
  counter.weigh(350)
  await expect.poll(() => weight(page)).toBe(350)
  // Emptied first, so that '12.50' can only come from the page writing it again after the display
  // is back.
  counter.shown = ''
  await replug('display')
  await expect.poll(() => counter.shown).toBe('12.50')
  // A read error must not end the reading: the next weight still has to arrive.
  counter.emit('fault', 'scale', 'Buffer overrun')
  counter.weigh(360)
  await expect.poll(() => weight(page)).toBe(360)

  // After a restart the drawer opens them again, the display first.
  counter.weigh(2480)
  // As the display is opened before the scale, it has been written to once the weight is in; that
  // is why it is checked below without polling.
  counter.shown = ''
  await page.reload()
  await openDrawer(page)
  await expect.poll(() => weight(page)).toBe(2480)
  expect(counter.shown).toBe('12.50')
  await inStore(page, (store) => store.$serial!.closeScale())
  await bind(page, '电子秤', '电子秤')
  counter.weigh(5)
  await expect.poll(() => weight(page)).toBe(5)
  // Reconnecting must also work after moving to another page, not just where the scale was bound.
  await goTo(page, '/business/store/table/board')
  await replug('scale')
  counter.weigh(15)
  await expect.poll(() => weight(page)).toBe(15)

  // A second window that looks at the devices neither unbinds them nor takes them over.
  const second = await page.context().newPage()
  // Listens before the page loads, so the refusal can't slip by. Both windows share one browser
  // context and with it the saved bindings, but the first one holds the port.
  const refused = second.waitForEvent('console', (message) => message.text().startsWith('[电子秤] 打开失败'))
  await second.goto(page.url())
  await openDrawer(second)
  await refused
  // With the port free for a moment, the first window has to get it back, though the second one
  // wanted it too.
  await replug('scale')
  counter.weigh(25)
  await expect.poll(() => weight(page)).toBe(25)
  await expect(device(second, '电子秤')).toContainText('已绑定')
  // It may hold one that is free until somebody needs it.
  await inStore(page, (store) => store.$serial!.closeScale())
  await second.reload()
  await openDrawer(second)
  await expect.poll(() => weight(second)).toBe(25)
  // `void` drops the promise, so the test doesn't wait for the scale to open but polls the
  // outcome: the first window reads 25 and the second falls back to 0.
  await inStore(page, (store) => void store.$serial!.initScale())
  await expect.poll(() => weight(page)).toBe(25)
  await expect.poll(() => weight(second)).toBe(0)
})

test('in the Android application the devices are at hand from the start', async ({
  open,
  demo: { counter, origin, platform },
  page,
}) => {
  // The first visit stores the shop and the pending order that the application finds on the next
  // one. The wait runs beside `open`, because the connection may come while the page is still
  // loading.
  await Promise.all([
    connection(page),
    open('/business/index', {
      as: 'merchant',
      saved: { merchant: shop, shops: { 1: { pendingOrder: { payPrice: 8 } } } },
    }),
  ])
  counter.weigh(750)
  const connected = connection(page)
  await page.goto(`${origin}/demo/app#/business/index`)
  await expect.poll(() => counter.shown).toBe('8.00')
  await expect.poll(() => weight(page)).toBe(750)
  expect(await inStore(page, (store) => store.$serial!.triggerCashBox())).toBe(true)
  await expect.poll(() => counter.openings).toBe(1)
  await openDrawer(page)
  for (const title of ['钱箱', '客显屏', '电子秤']) await expect(device(page, title)).toContainText('已绑定')

  // The order is placed only after the new page's socket is connected, so that its announcement
  // finds a listener and a ticket is printed.
  await connected
  const { order_number } = orderNow(platform)
  await expect.poll(() => counter.tickets).toMatchObject([{ order_number }])
})

test("the customer display's window has no devices of its own", async ({ open }) => {
  const page = await open('/business/store/secondaryScreen?type=1&mid=1&source=MERCHANT', { as: 'merchant' })
  expect(await inStore(page, (store) => '$serial' in store)).toBe(false)
})
