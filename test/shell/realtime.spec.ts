/*
 * Runs real browser windows against the demo server and checks what they do with realtime events:
 * ringing for orders, showing messages as notices, and opening, renewing or ending their socket.
 * Most tests take a promise for the console line of a connection, open a page, await the promise
 * and only then push through `demo.platform`. Outcomes are read from the page's alerts, from a
 * count of started sounds, or from the sockets that the server holds.
 */
import { expect, test } from '../fixtures'

/**
 * `more` is spread last and so overrides the defaults: `{ pay_at: 1 }` turns an order paid just
 * now, in whole seconds, into one paid in 1970.
 */
const order = (id: number, more = {}) => ({
  id,
  order_number: `D${id}`,
  merchant_id: 1,
  types: 1,
  status: 2,
  channel: 1,
  source: '',
  is_scheduled: 0,
  pay_at: Math.floor(Date.now() / 1000),
  ...more,
})

interface Sounds {
  started: { loop: boolean }[]
}
/** What the window plays, told by its sound sources. */
const listen = () => {
  // This function runs inside the page as an init script, so it can use nothing of this module but
  // types. `Object.assign` returns the window itself, which makes this array the same one that
  // `rings` reads later.
  const started: Sounds['started'] = Object.assign(window, { started: [] as Sounds['started'] }).started
  const start = AudioBufferSourceNode.prototype.start
  AudioBufferSourceNode.prototype.start = function (...args) {
    // Sources without a buffer and sounds of 0.3 seconds or less are not counted. The real `start`
    // is still called, so playback goes on as usual.
    if (this.buffer && this.buffer.duration > 0.3) started.push({ loop: this.loop })
    return start.apply(this, args)
  }
}
const rings = (page: import('@playwright/test').Page) =>
  page.evaluate(() => (window as unknown as Sounds).started.length)
/**
 * Only events after the call are seen, so take this promise before the step that connects and
 * await it afterwards. The other way round, a quick connection would be missed and the wait would
 * time out.
 */
const connected = (page: import('@playwright/test').Page) =>
  page.waitForEvent('console', (message) => message.text() === '[ws] connect')

test('a new order rings in one window of the shop, and the next takes over', async ({ demo, open, page, context }) => {
  // Both pages belong to one context and therefore share the Web Locks of the origin. Pages of
  // separate contexts would not compete, and both could ring.
  const other = await context.newPage()
  for (const window of [page, other]) await window.addInitScript(listen)
  // One window is connected before the next is opened, so that `page` gets the lock and `other`
  // queues behind it.
  for (const window of [page, other]) {
    const connection = connected(window)
    await open('/business/index?mid=1', { as: 'merchant', page: window })
    await connection
  }
  const duties = () =>
    page.evaluate(async () => {
      // The query covers the whole origin, so asking in one window also shows the request of the
      // other: `[1, 1]` is one lock held and one waiting.
      const { held, pending } = await navigator.locks.query()
      return [held, pending].map((locks) => locks!.filter(({ name }) => name!.startsWith('orders-of-shop')).length)
    })
  await expect.poll(duties).toEqual([1, 1])
  demo.platform.push({ event: 'order', merchantId: 1, payload: order(900001) })
  await expect.poll(async () => [await rings(page), await rings(other)]).toEqual([1, 0])

  // Another shop's order, and one paid long ago, are none of this window's business.
  demo.platform.push({ event: 'order', payload: order(900002, { merchant_id: 2 }) })
  demo.platform.push({ event: 'order', payload: order(900003, { pay_at: 1 }) })
  // No order is pushed after this, so the single ring expected in the other window has to come
  // from what was pushed earlier.
  await page.close()
  await expect.poll(() => rings(other)).toBe(1)
})

test("a customer's text stays text, and a notice leads to its conversation", async ({ demo, open, page }) => {
  const connection = connected(page)
  await open('/dashboard', { as: 'admin' })
  await connection
  const msg = {
    content_type: 105,
    content: JSON.stringify({ content: '<img src=x onerror="document.title=1">' }),
    sender_names: '王伟',
  }
  // Here `msg` travels as JSON text, in the next push as an object, and both forms have to be
  // understood. The text of `content` is expected in the notice although `render` is given too.
  demo.platform.push({
    event: 'msg',
    payload: { msg: JSON.stringify(msg), conversation: 'si_1:0:1_4:0:2', render: '<b>x</b>' },
  })
  const notice = page.getByRole('alert').filter({ hasText: '王伟' })
  await expect(notice).toContainText('[订单消息]<img src=x')
  demo.platform.push({
    event: 'msg',
    payload: {
      msg: { ...msg, content_type: 101, sender_names: '李娜' },
      render: '<b onclick="alert(1)">粗体</b><script>alert(1)</script>',
    },
  })
  await expect(page.getByRole('alert').filter({ hasText: '李娜' }).locator('b')).toHaveText('粗体')
  // A count of zero would also hold on an empty page. It means something because the line before
  // has already found the notice with its `<b>` kept.
  await expect(page.locator('.el-notification script, .el-notification [onclick]')).toHaveCount(0)
})

test('a message can neither hide the next notice, cover the page, nor fetch a picture from a stranger', async ({
  demo,
  open,
  page,
}) => {
  // Recording starts before the page is opened, so no request of the page can slip by the final
  // check.
  const fetched: string[] = []
  page.on('request', (request) => fetched.push(request.url()))
  await page.clock.install()
  const connection = connected(page)
  await open('/dashboard', { as: 'admin' })
  await connection
  // On a slow machine the first notice would be gone before the last one is looked at.
  await page.clock.pauseAt(Date.now() + 5000)
  // Without `render` the notice has only the plain `content` to show.
  const say = (sender_names: string, content: string, render?: string, content_type = 101) =>
    demo.platform.push({ event: 'msg', payload: { msg: { content_type, content, sender_names }, render } })
  const notice = (text: string) => page.getByRole('alert').filter({ hasText: text })

  say('长篇'.repeat(500), '很长的消息\n'.repeat(5000))
  say('画家', '', '<div style="position:fixed;inset:0;height:5000px">盖住</div>')
  // The suffixes differ for each way of loading a picture, so a failure of the last comparison
  // names the one that was fetched.
  const stranger = 'https://stranger.example/told'
  const own = `${demo.origin}/storage/own.png`
  // Some values hold the own address beside the foreign one, so finding the own address somewhere
  // in a value is not enough to let it pass. The last picture is on the own origin, but its path
  // merely begins like `/storage`; it contains "stranger" and must not be requested either.
  say(
    '间谍',
    '',
    [
      `<img src="${stranger}-1" alt="图"><img srcset="${stranger}-2 1x" alt="">`,
      `<b style="background:u\\72l(${stranger}-3)">b</b><i style="background-image:image-set('${stranger}-4' 1x)">i</i>`,
      `<b style="${own};background:url(${stranger}-10)">b</b><b style="background:url(${own}),url(${stranger}-11)">b</b>`,
      `<table background="${stranger}-5"></table><video src="${stranger}-6" poster="${stranger}-7"></video>`,
      `<picture><source srcset="${stranger}-8"><img src="${own}" alt="own"></picture>`,
      `<img src="${demo.origin}/storage.stranger.example/9" alt="x">`,
    ].join(''),
  )
  await expect(notice('间谍').getByRole('link', { name: '图' })).toHaveAttribute('href', `${stranger}-1`)
  // The clock stands still, so timers in the page fire only while it is run by hand.
  await page.clock.runFor(1000)
  for (const name of ['长篇', '画家', '间谍']) await expect(notice(name)).toBeInViewport({ ratio: 0.9 })
  await expect(notice('间谍').getByRole('img', { name: 'own' })).toHaveAttribute('src', own)
  expect(fetched.filter((address) => address.includes('stranger'))).toEqual([])

  // Three notices are already up, so these two messages, the fourth and fifth, are expected as one
  // summary that counts 2.
  for (const name of ['甲', '乙']) say(name, '在吗')
  await expect(notice('还有 2 条')).toBeVisible()
  await page.clock.runFor(6000)
  await expect(page.getByRole('alert')).toHaveCount(0)
  say('标记', `${'一行\n\n'.repeat(500)}`, undefined, 106)
  await expect(notice('标记')).toHaveCount(1)
  await page.clock.runFor(1000)
  await expect(notice('标记')).toBeInViewport({ ratio: 0.9 })
})

test('one connection, renewed when another shop is chosen, and ended by signing out', async ({ demo, open, page }) => {
  const sockets = () => ['/merchant', '/platform'].map((name) => demo.realtime.of(name).sockets.size)
  await open('/business/index?mid=1', { as: 'merchant', saved: { merchant: { merchantId: 1 } } })
  await expect.poll(sockets).toEqual([1, 0])
  await page.getByRole('region', { name: '今日数据' }).waitFor()
  await page.goto(`${demo.origin}/#/dashboard`)
  await page.locator('.dashboard').waitFor()
  await page.goto(`${demo.origin}/#/business/index?mid=2`)
  // The whole list is compared: `[1, 2]` would mean that the connection of the former shop was
  // left open.
  await expect
    .poll(() => [...demo.realtime.of('/merchant').sockets.values()].map(({ data }) => data.merchantId))
    .toEqual([2])
  await page.getByRole('button', { name: '账户' }).click()
  await page.getByRole('menuitem', { name: '注销' }).click()
  await expect.poll(sockets).toEqual([0, 0])
  await expect(page).toHaveURL(/#\/merchant/)
})

test('a session that ended elsewhere leads to the login page', async ({ demo, open, page }) => {
  await open('/dashboard', { as: 'admin' })
  await expect(page.getByText('模块管理')).toBeVisible()
  // Any request may find it out. Were it an earlier one, the page would be left while it is told where to go.
  await page.route('**/sys/member/**', (route) => {
    demo.platform.sessions.clear()
    return route.continue()
  })
  await page.evaluate(() => {
    location.hash = '/member/group'
  })
  await expect(page).toHaveURL(/#\/login/)
})

test('a drop that lasts is told, and its end; a short one is not', async ({ demo, open, page }) => {
  await page.clock.install()
  const connection = connected(page)
  await open('/business/index?mid=1', { as: 'merchant', saved: { merchant: { merchantId: 1 } } })
  await connection
  const soonAgain = connected(page)
  demo.platform.cut(1)
  await soonAgain
  // The text is the common beginning of the notices for the loss and for the return, so one check
  // rules out both.
  await expect(page.getByText('实时连接已')).toHaveCount(0)

  const refused = page.waitForEvent('console', (message) => message.text().startsWith('[ws] connect_error'))
  demo.platform.cut(60)
  // The refusal is awaited first, so that the six seconds run only after the page has noticed the
  // drop.
  await refused
  await page.clock.runFor(6000)
  await expect(page.getByText('实时连接已断开')).toBeVisible()
  const again = connected(page)
  demo.platform.cut(0)
  await again
  await expect(page.getByText('实时连接已恢复')).toBeVisible()
  demo.platform.push({ event: 'msg', payload: { msg: { content_type: 101, content: '又连上了' } } })
  await expect(page.getByText('又连上了')).toBeVisible()
})

test('a connection that the server ends, and then refuses, comes back', async ({ demo, open, page }) => {
  const connection = connected(page)
  await open('/business/index?mid=1', { as: 'merchant', saved: { merchant: { merchantId: 1 } } })
  await connection
  const shops = demo.realtime.of('/merchant')
  let refusals = 1
  // With `refusals` at 1 the first attempt gets the error and leaves 0; the next one passes and
  // leaves -1. Middleware is asked only for new connections, so the open one is not touched.
  shops.use((_, next) => next(refusals-- > 0 ? new Error('busy') : undefined))
  const again = connected(page)
  // A Socket.IO client does not reconnect by itself after the server has disconnected it, nor
  // after middleware has refused it, so the page has to see to both.
  shops.disconnectSockets()
  await again
  expect(refusals).toBeLessThan(1)
})
