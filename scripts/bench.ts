/*
 * Measures the built console in a real browser against a demo server that runs in this same
 * process, and prints the median of five runs for each figure beside its limit. Build, demo and
 * browser are set up once and shared, while the page helpers work in a browser context of their
 * own and close it at the end. Several measures write straight into the demo's records before they
 * open a page, and what they write stays for later runs and figures, so the order of `figures`
 * matters. A missed limit shows only in the table; the exit code does not tell of it.
 */
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { gzipSync } from 'node:zlib'
import { chromium as browsers, type Browser, type Page } from '@playwright/test'
import playwright from '../playwright.config'
import { deliver, openChat, say } from '../demo/domains/messaging/chats'
import { largeMenu, sampleMenus } from '../demo/outside/sampleMenus'
import { outsideHost } from '../demo/outside/outsideHost'
import { startDemo } from '../demo/server'
import { persistedKey } from '../src/core/persistedKey'
import { eachRoute } from '../src/core/routeTree'
import { asyncRoutes } from '../src/shell/routes'
import { createVisitor } from '../test/walk/visitor'
import { scan } from '../test/instore/scan'
import { componentsList } from '../src/screens/designer/page/pagePalette'
import { posterPageTemplates } from '../src/screens/designer/poster/posterTemplates'
import { widgetOf } from '../src/screens/designer/shared/diyPage'
import { chatPanel } from '../test/messaging/chatPanel'
import { signIn, type AccountName } from '../test/signIn'
import { build, root, useDemoServices } from './prepare.mjs'

interface Figure {
  what: string
  unit: string
  /**
   * A median equal to this still counts as reached.
   */
  most: number
  /**
   * Is called anew for each run, so it has to bring about its own starting state.
   */
  measure: () => Promise<number>
}

/**
 * An odd number, so that the median is one of the measured values.
 */
const runs = 5
/**
 * Tested against file names in any case and at any place in them, so each name that merely
 * contains "map" is left out as well.
 */
const bigPieces = /editor|tinymce|map|chart|excel|workbook/i

useDemoServices()
build()
const demo = await startDemo()
/**
 * The browser's path and switches come from the tests' configuration. Importing it has also set
 * TEST_BROWSER and TZ for this process, before the demo starts.
 */
const { args = [], ...browserOptions } = playwright.use!.launchOptions!
// The tests' pages live too briefly to get fast code, which people's do get.
const browser: Browser = await browsers.launch({
  ...browserOptions,
  args: args.filter((arg) => !arg.startsWith('--js-flags')),
})

/**
 * Opens a route of the console in a fresh context, so no storage or cache is left from an earlier
 * page. With `as`, the session is planted in localStorage before the page's own scripts run, which
 * spares the login screen. `saved` adds further parts of the persisted state. The caller closes
 * the context, not just the page.
 */
async function open(address: string, as?: AccountName, saved: Record<string, object> = {}): Promise<Page> {
  const page = await (await browser.newContext({ viewport: { width: 1440, height: 900 } })).newPage()
  // tsx wraps named functions in this, also those that run in the page.
  await page.addInitScript('globalThis.__name = (named) => named')
  if (as) {
    const { token, source } = await signIn(demo, as)
    // Runs again for each newly loaded document, but not when only the hash changes. A saved
    // `admin` part is replaced by the token, whereas a saved `app` part may override the source.
    await page.addInitScript(
      ([key, text]) => localStorage.setItem(key!, text!),
      [persistedKey, JSON.stringify({ ...saved, admin: { token }, app: { source, ...saved.app } })],
    )
  }
  await page.goto(`${demo.origin}/#${address}`)
  return page
}

/** The longest task of the page while something happens in it. */
async function longestTask(page: Page, happen: () => Promise<unknown>): Promise<number> {
  // The browser reports only tasks longer than 50 ms. The leading 0 is the result when there was
  // none, so a limit of 50 means in effect that no long task may occur. The list lives on the
  // window, so `happen` must not load another document.
  await page.evaluate(() => {
    const tasks: number[] = Object.assign(window, { longTasks: [0] }).longTasks
    new PerformanceObserver((list) => tasks.push(...list.getEntries().map(({ duration }) => duration))).observe({
      entryTypes: ['longtask'],
    })
  })
  await happen()
  // Entries reach the observer after their task has ended, and work set off by `happen` may still
  // be running.
  await page.waitForTimeout(500)
  return page.evaluate(() => Math.max(...(window as unknown as { longTasks: number[] }).longTasks))
}

/** Gives the first shop so many orders, copies of those that it has. */
function fillOrders(count: number) {
  const { orders } = demo.platform.records
  // A copy of the list, so it does not grow while orders are added. It must hold at least one
  // order to copy from.
  const own = orders.rows.filter(({ merchant_id }) => merchant_id === 1)
  // Counting starts at what is there: with 40 own orders and a count of 10,000, indexes 40 to
  // 9,999 are added, the first as a copy of own[40 % 40], which is own[0]. Once the shop is full,
  // a further run adds nothing.
  for (let index = own.length; index < count; index++) orders.add({ ...own[index % own.length]!, id: 0 })
}

/** Lets so many orders wait for a rider, all over the town. */
function fillWaiting(count: number) {
  const { orders, deliveryOrders, merchants, addresses } = demo.platform.records
  // Status 1 is taken as waiting. The first such row is the pattern for all that are added, so
  // there must be one.
  const waiting = deliveryOrders.rows.filter(({ status }) => status === 1)
  const given = orders.get(waiting[0]!.order_id)
  for (let index = waiting.length; index < count; index++) {
    // Steps of seven keep neighbouring orders from going to neighbouring addresses: with ten
    // addresses, indexes 0 to 3 would take 0, 7, 4 and 1.
    const home = addresses.rows[(index * 7) % addresses.rows.length]!
    const merchant_id = merchants.rows[index % merchants.rows.length]!.id
    // The order comes first, because its delivery order refers to the id that adding it returns.
    const { id: order_id } = orders.add({
      ...given,
      id: 0,
      merchant_id,
      order_number: `${given.order_number}${index}`,
      lng: home.longitude,
      lat: home.latitude,
      scheduled_time: given.scheduled_time + index * 20,
    })
    deliveryOrders.add({ ...waiting[0]!, id: 0, merchant_id, order_id })
  }
}

/** The page designer on a page of 60 widgets, of every kind. */
async function openLargeDesign(): Promise<Page> {
  // The first stored page is overwritten each time, so every run starts from the same design
  // whatever an earlier one left.
  const stored = demo.platform.records.diyPages.rows[0]!
  // Goes through the kinds in turn and begins again at the end, so the first componentsList.length
  // widgets are one of each kind. The figure for the slowest editor relies on that.
  const widgets = Array.from({ length: 60 }, (_, index) => widgetOf(componentsList[index % componentsList.length]!))
  stored.component = JSON.stringify(widgets)
  const page = await open(`/takeout/diy/index?id=${stored.id}&type=1`, 'admin')
  // A save button that can be pressed is the sign that the design has been loaded; the second
  // after it lets the preview settle.
  await page.getByRole('button', { name: '保存', exact: true, disabled: false }).waitFor()
  await page.waitForTimeout(1000)
  return page
}

/** Streams a reply of 5,000 frames into a conversation of 2,000 messages. Costs are the page's busy time. */
async function streamLongReply() {
  const { platform } = demo
  // The time in the id gives each run a conversation of its own, without the messages of the run
  // before.
  const chat = openChat(platform.records, `si_0:0:${Date.now()}_1:0:1`)
  const [assistant = '', person = ''] = chat.parties
  // Person and assistant alternate, beginning with the person. Index 1999 is thus the assistant's
  // and carries the bold number 2000, which is awaited below as the sign that the history is
  // drawn.
  const history = Array.from({ length: 2000 }, (_, index) =>
    say(platform.records, chat, index % 2 ? assistant : person, `第 **${index + 1}** 条消息`, index % 2 ? 106 : 101),
  )
  const msgs = { [chat.conversation_id]: { is_end: true, msgs: history } }
  // Has to stand before the page opens, so that the answer with the whole history is ready when
  // the messages are pulled.
  platform.troubles.push({ path: 'im/pullMsgBySeq', times: 1, data: { code: 20000, data: { msgs } } })
  const page = await open('/dashboard', 'admin')
  const { show, log } = chatPanel(page)
  await show({ conversationId: chat.conversation_id })
  await log.locator('strong', { hasText: '2000' }).waitFor()
  await page.waitForTimeout(1000)

  const session = await page.context().newCDPSession(page)
  // Counts the thread's CPU time instead of the clock's, so the pauses between frames don't add to
  // the costs.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  // Otherwise garbage from loading the history could be swept up during the first thousand frames
  // and make them look dear.
  await session.send('HeapProfiler.collectGarbage')
  const busyTime = async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value
  // One entry for each thousand frames. If the first costs 0.4 seconds and the last 0.6, the
  // growth is 1.5; a reply whose frames cost the same at any length gives 1.
  const costs: number[] = []
  const longest = await longestTask(page, async () => {
    for (let thousand = 0; thousand < 5; thousand++) {
      const before = await busyTime()
      for (let index = 1; index <= 1000; index++) {
        // Every 25th frame ends a paragraph with a bold mark such as 0-25. As 1000 is a multiple
        // of 25, the last frame of each thousand carries one, which the wait below looks for.
        const content = JSON.stringify({ content: index % 25 ? '回答 ' : `**${thousand}-${index}**\n\n` })
        // All 5,000 frames share one client_msg_id, so they belong to a single message.
        deliver(platform, chat, { client_msg_id: 'reply', send_id: assistant, content_type: 10601, content })
        // A hundred pauses stretch a thousand frames over at least two seconds. They also give
        // this process, which is the demo server too, the chance to send what was delivered.
        if (index % 10 === 0) await sleep(20)
      }
      // The page must have caught up before the costs are read, or the rest of this thousand would
      // be charged to the next.
      await page.waitForFunction(
        (mark) => document.querySelector('.message-list > *')?.lastElementChild?.textContent?.includes(mark),
        `${thousand}-1000`,
      )
      costs.push((await busyTime()) - before)
    }
  })
  await page.context().close()
  return { longest, growth: costs[4]! / costs[0]! }
}

/** From a touch or the scanner's Enter until the goods is drawn in the cart, in a shop with 1,000 goods. */
async function timeIntoCart(way: 'touch' | 'scan') {
  const { goods } = demo.platform.records
  const isOwn = ({ merchant_id, is_up }: (typeof goods.rows)[number]) => merchant_id === 1 && is_up === 1
  const water = goods.rows.find((one) => isOwn(one) && one.bar_code)!
  // Fills up to 1,000 goods on sale; later runs find them there. Index 42 becomes 商品42 with the
  // bar code 69 followed by 00000000042, thirteen digits in all.
  for (let index = goods.rows.filter(isOwn).length; index < 1000; index++)
    goods.add({ ...water, id: 0, title: `商品${index}`, bar_code: `69${String(index).padStart(11, '0')}` })
  const page = await open('/business/store/cashier/order/0?mid=1', 'merchant', { merchant: { merchantId: 1 } })
  const cards = page.locator('.goods-card', { hasText: /商品\d/ })
  // This goods enters the cart before the clock runs. The measured one is another, so that it
  // comes into the list as a new child, the only kind of change the observer sees.
  await cards.first().click()
  await page.waitForLoadState('networkidle')
  await page.waitForTimeout(800)
  // The listeners run in the capture phase, before the app's own handlers further in, so their
  // work is part of the time. A click's own stamp also includes the time that it waited for a busy
  // page.
  await page.evaluate(() => {
    let start = 0
    addEventListener('click', ({ timeStamp }) => (start = timeStamp), true)
    // The scanner's keys are all stamped before the first is sent, so their stamps don't tell when Enter came.
    addEventListener('keydown', () => (start = performance.now()), true)
    // A frame callback runs before the browser paints and a timeout set in it runs after, so
    // `drawn` includes layout and painting. The other figures that nest the two do it for the same
    // reason.
    new MutationObserver(() =>
      requestAnimationFrame(() => setTimeout(() => Object.assign(window, { drawn: performance.now() - start }))),
    ).observe(document.querySelector('[aria-label=未下单商品]')!, { childList: true })
  })
  // A scan takes the last goods added above. That holds because the goods editor's figure, which
  // adds a goods of its own, comes later in `figures`.
  if (way === 'touch') await cards.nth(1).click()
  else await scan(page, goods.rows.at(-1)!.bar_code!)
  // Not at once: the script that waits for a function would itself delay what is measured.
  await page.waitForTimeout(500)
  // Waits until the page has set a value other than 0, then fetches the number through the handle.
  const time = await (await page.waitForFunction(() => (window as unknown as { drawn?: number }).drawn)).jsonValue()
  await page.context().close()
  return time!
}

/** Takes a text, a picture and a box in turn on a poster of 100 widgets, and drags each there and back. */
async function dragOnLargePoster() {
  // At least 100 samples must remain once the groups are gone, because places 97 to 99 are filled
  // in below.
  const samples = posterPageTemplates.flatMap(({ components }) => components).filter(({ type }) => type !== 'w-group')
  // Shallow copies, so that changing them leaves the templates as they are. The parent -1 takes
  // each out of its group.
  const widgets = samples.slice(0, 100).map((widget) => ({ ...widget, parent: '-1' }))
  // The last three places become a text, a picture and a box at tops 100, 400 and 700. Their type
  // serves as their uuid, by which the page's elements are found for dragging.
  const dragged = ['w-text', 'w-image', 'w-view'].map((type, index) =>
    Object.assign(
      widgets[97 + index]!,
      samples.find((one) => one.type === type),
      {
        uuid: type,
        parent: '-1',
        left: 100,
        top: 100 + index * 300,
      },
    ),
  )
  const stored = demo.platform.records.diyPages.rows.find(({ channel }) => channel === 2)!
  stored.component = JSON.stringify(widgets)
  const page = await open(`/takeout/poster/index?id=${stored.id}`, 'admin')
  // Index 99 is the hundredth element, so the whole poster stands before anything is measured.
  await page.locator('#poster-canvas [data-id]').nth(99).waitFor()
  await page.waitForTimeout(1500)
  // One measurement spans all three drags, so the worst task among them counts.
  const time = await longestTask(page, async () => {
    for (const { uuid } of dragged) {
      const { x, y } = (await page.locator(`[data-id=${uuid}]`).boundingBox())!
      await page.mouse.move(x + 20, y + 10)
      await page.mouse.down()
      // Each step is a mouse event of its own. The pointer goes from x + 20 to x + 160 and back to
      // x + 30, which leaves the widget about ten pixels right of its old place unless the editor
      // snaps it.
      await page.mouse.move(x + 160, y + 100, { steps: 40 })
      await page.mouse.move(x + 30, y + 10, { steps: 40 })
      await page.mouse.up()
      await page.waitForTimeout(500)
    }
  })
  await page.context().close()
  return time
}

interface MenuClick {
  /** A screen on which the menu shows the entry. */
  from: string
  as: AccountName
  entry: string
}

/**
 * `list` and `most` only describe the figure; the rest is handed to timeToFirstRow. The screen in
 * `from` may show a table itself, since its rows are told apart from the new ones.
 */
const menuClicks: (MenuClick & { list: string; most: number })[] = [
  { list: 'member groups', most: 100, from: '/member/level', as: 'admin', entry: '/member/group' },
  { list: 'members', most: 100, from: '/member/level', as: 'admin', entry: '/member/list' },
  { list: 'shops', most: 100, from: '/takeout/merchant/base/bind', as: 'admin', entry: '/takeout/merchant/base/list' },
  {
    list: 'goods',
    most: 100,
    from: '/business/goods/types/list?mid=1',
    as: 'merchant',
    entry: '/business/goods/list/allGoods',
  },
]

/**
 * Times a click in the menu up to the moment at which a new table row enters the document.
 * Painting is not included.
 */
async function timeToFirstRow({ from, as, entry }: MenuClick) {
  const page = await open(from, as, as === 'merchant' ? { merchant: { merchantId: 1 } } : {})
  // Compares only the start of the address, so a link with a query behind it is found too.
  const link = page.locator(`a[href^="#${entry}"]`).last()
  // Being attached is enough here, because the entry may sit in a folded group.
  await link.waitFor({ state: 'attached' })
  await page.waitForLoadState('networkidle')
  // Counted from the link outwards, the first li is its own entry and the second the group around
  // it, whose button unfolds it.
  if (!(await link.isVisible())) await link.locator('xpath=ancestor::li[2]/button').click()
  // Whoever clicks has pointed there first.
  await link.hover()
  await page.waitForTimeout(150)
  const time = await link.evaluate(
    (element: HTMLElement) =>
      new Promise<number>((resolve) => {
        // Rows of the screen being left may remain for a while and must not end the measurement.
        const before = new Set(document.querySelectorAll('.el-table__row'))
        const start = performance.now()
        const observer = new MutationObserver(() => {
          // Also true while there is no row at all, so an empty table keeps the clock running.
          if ([...document.querySelectorAll('.el-table__row')].every((row) => before.has(row))) return
          observer.disconnect()
          resolve(performance.now() - start)
        })
        observer.observe(document.body, { childList: true, subtree: true })
        // Clicked from within the page and only once the observer listens, so no message between
        // this process and the browser is counted.
        element.click()
      }),
  )
  await page.context().close()
  return time
}

/** What scripts, elements and buffers hold once so many of the takeout module's screens were opened in one window. */
async function memoryAfterScreens(count: number) {
  // Collects addresses that can be opened as they are: routes with a screen, shown in the menu and
  // without a parameter in the path.
  const addresses: string[] = []
  eachRoute(asyncRoutes, ({ screen, hidden }, path) => {
    if (screen && !hidden && path.startsWith('/takeout/') && !path.includes(':')) addresses.push(path)
  })
  // Fewer screens would give a smaller and seemingly better figure, so this fails instead.
  if (addresses.length < count) throw new Error(`There are only ${addresses.length} screens to visit`)
  const page = await open('/dashboard', 'admin')
  await page.locator('.dashboard').waitFor()
  const visitor = createVisitor(page)
  // All screens are opened in the same page, so whatever one of them leaves behind adds up.
  for (const address of addresses.slice(0, count)) await visitor.open(address)
  const session = await page.context().newCDPSession(page)
  // Without this, objects that nothing refers to any more would be counted as held.
  await session.send('HeapProfiler.collectGarbage')
  const { usedSize, embedderHeapUsedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage')
  await page.context().close()
  // The three parts are the script heap, the heap of the browser's own objects such as elements,
  // and the buffers outside both. Bytes become megabytes of a million.
  return (usedSize + embedderHeapUsedSize + backingStorageSize) / 1e6
}

/**
 * The figures run in this order on the same demo records, so one that adds many rows also affects
 * those after it.
 */
const figures: Figure[] = [
  { what: 'dragging on a poster of 100 widgets: longest task', unit: 'ms', most: 50, measure: dragOnLargePoster },
  {
    what: 'cashier, 1,000 goods: a touched goods stands in the cart after',
    unit: 'ms',
    most: 50,
    measure: () => timeIntoCart('touch'),
  },
  {
    what: 'cashier, 1,000 goods: a scanned goods stands in the cart after',
    unit: 'ms',
    most: 50,
    measure: () => timeIntoCart('scan'),
  },
  {
    what: 'a streamed reply of 5,000 frames after 2,000 messages: longest task',
    unit: 'ms',
    most: 100,
    measure: async () => (await streamLongReply()).longest,
  },
  {
    what: 'the same streamed reply: its last thousand frames against its first',
    unit: 'times',
    most: 1.5,
    // Streams the whole reply again for its own value; nothing is shared with the figure before.
    measure: async () => (await streamLongReply()).growth,
  },
  {
    what: 'login page: JavaScript until it can be used',
    unit: 'KiB gzip',
    most: 150,
    async measure() {
      const page = await open('about:blank')
      // What comes after the sign-in is fetched ahead when idle.
      await page.addInitScript('window.requestIdleCallback = () => 0')
      // Listening starts after `open` has loaded the console once, so the load that follows is the
      // one meant to be counted.
      let bytes = 0
      page.on('response', (response) => {
        if (response.url().endsWith('.js'))
          void response.body().then(
            (body) => {
              // The body arrives unpacked and is compressed here, so the figure doesn't depend on
              // how the server sends it.
              bytes += gzipSync(body).length
            },
            () => {},
          )
      })
      // The query makes this a new document. If only the hash differed, the browser would stay in
      // the loaded one and neither fetch its scripts again nor run the init script.
      await page.goto(`${demo.origin}/?again#/login`)
      await page.getByPlaceholder('请输入密码').waitFor()
      const used = bytes / 1024
      await page.context().close()
      return used
    },
  },
  {
    what: 'largest piece but editor, map, charts, spreadsheets',
    unit: 'kB',
    most: 500,
    async measure() {
      const folder = join(root, 'dist/assets')
      // The folder may still hold pieces of earlier builds. index.html names the current entry
      // script, and only files written within a minute of it are compared.
      const current = readFileSync(join(root, 'dist/index.html'), 'utf8').match(/index-[\w-]+\.js/)![0]
      const built = statSync(join(folder, current)).mtimeMs
      // These are sizes on disk, uncompressed, unlike the login page's figure.
      return Math.max(
        ...readdirSync(folder)
          .filter((name) => name.endsWith('.js') && !bigPieces.test(name))
          .map((name) => statSync(join(folder, name)))
          .filter(({ mtimeMs }) => Math.abs(mtimeMs - built) < 60_000)
          .map(({ size }) => size / 1000),
      )
    },
  },
  {
    what: 'login page can be used after',
    unit: 'ms',
    most: 500,
    async measure() {
      // `open` would already navigate, and the init script below has to be in place before the
      // first load.
      const page = await (await browser.newContext({ viewport: { width: 1440, height: 900 } })).newPage()
      // The moment at which the field has been painted, told by the page itself.
      await page.addInitScript(() => {
        // performance.now() counts from the start of the navigation, so `usableAt` is the whole
        // time from there to the painted field.
        const observer = new MutationObserver(() => {
          if (!document.querySelector('input[type=password]')) return
          observer.disconnect()
          requestAnimationFrame(() => setTimeout(() => Object.assign(window, { usableAt: performance.now() })))
        })
        // The document itself is observed, because its elements need not exist yet when an init
        // script runs.
        observer.observe(document, { childList: true, subtree: true })
      })
      await page.goto(`${demo.origin}/#/login`)
      const time = await page.waitForFunction(() => (window as unknown as { usableAt?: number }).usableAt)
      const value = await time.jsonValue()
      await page.context().close()
      return value!
    },
  },
  ...menuClicks.map(({ list, most, ...click }) => ({
    what: `from a click in the menu to the first row: ${list}`,
    unit: 'ms',
    most,
    measure: () => timeToFirstRow(click),
  })),
  { what: 'after 100 screens the page holds', unit: 'MB', most: 300, measure: () => memoryAfterScreens(100) },
  {
    what: 'an order page is drawn after its answer',
    unit: 'ms',
    most: 100,
    async measure() {
      // Two different orders are needed: the first is only the screen to leave, the second the one
      // that is timed.
      const [shown, next] = demo.platform.records.orders.rows
        .filter(({ status }) => status === 4)
        .slice(-2)
        .map(({ id }) => `/takeout/order/detail?order_id=${id}`)
      const page = await open(shown!, 'admin')
      await page.locator('.order-head').waitFor()
      await page.waitForLoadState('networkidle')
      const time = await page.evaluate(
        (address) =>
          new Promise<number>((resolve) => {
            const before = document.querySelector('.order-head')
            const observer = new MutationObserver(() => {
              // The page that leaves stays in the document while it fades.
              if ([...document.querySelectorAll('.order-head')].every((head) => head === before)) return
              // Reached once a head other than the old one stands, so later changes can't start a
              // second measurement.
              observer.disconnect()
              requestAnimationFrame(() =>
                setTimeout(() => {
                  const painted = performance.now()
                  // The entry for the answer may be recorded a little late. The moment of painting
                  // is already held, so this wait is not part of the figure.
                  setTimeout(() => {
                    const [answer] = performance
                      .getEntriesByType('resource')
                      .filter(({ name }) => name.includes('/order/order?')) as PerformanceResourceTiming[]
                    resolve(painted - answer!.responseEnd)
                  }, 200)
                }),
              )
            })
            observer.observe(document.body, { childList: true, subtree: true })
            // Leaves only requests made after the change of address, so the first match is the
            // next order's. The hash loads no new document, so the observer stays alive.
            performance.clearResourceTimings()
            location.hash = address
          }),
        next!,
      )
      await page.context().close()
      return time
    },
  },
  {
    what: 'the takeout home is drawn, charts and all, after its last answer',
    unit: 'ms',
    most: 300,
    async measure() {
      const page = await open('/dashboard', 'admin')
      await page.locator('.dashboard').waitFor()
      await page.waitForLoadState('networkidle')
      const time = await page.evaluate(
        () =>
          new Promise<number>((resolve) => {
            // Drawn means that all three charts have their canvas, the balance is there and no
            // placeholder is left.
            const isDrawn = () =>
              document.querySelectorAll('.home-page canvas').length === 3 &&
              document.querySelector('[aria-label=微信支付余额]') &&
              !document.querySelector('.home-page .el-skeleton')
            function report() {
              const answers = performance
                .getEntriesByType('resource')
                .filter(({ name }) => name.includes('/sys/')) as PerformanceResourceTiming[]
              // Counts from the end of the latest answer, so the time the server took is left out
              // and only the page's own work remains.
              resolve(performance.now() - Math.max(...answers.map(({ responseEnd }) => responseEnd)))
            }
            // Looks once per frame. The timeout puts the report behind the painting of the frame
            // in which all was found.
            const watch = () => (isDrawn() ? setTimeout(report) : requestAnimationFrame(watch))
            performance.clearResourceTimings()
            location.hash = '/takeout/index'
            watch()
          }),
      )
      await page.context().close()
      return time
    },
  },
  {
    what: 'goods editor, 500 combinations: a typed key is drawn after',
    unit: 'ms',
    most: 50,
    async measure() {
      // Ten by ten by five values make the 500 combinations. Value ids run from 100, 200 and 300
      // on, so no two specifications share one.
      const attr_list = [10, 10, 5].map((length, spec) => ({
        id: spec + 1,
        title: `规格${spec + 1}`,
        values: Array.from({ length }, (_, value) => ({ id: (spec + 1) * 100 + value, title: `值${value + 1}` })),
      }))
      const { goods } = demo.platform.records
      // Each run adds a goods of its own, so no prices from an earlier run are in it.
      const { id } = goods.add({ ...goods.get(1), id: 0, is_type: 2, attr_list, sku_list: [] })
      const page = await open(`/business/goods/list/edit/${id}?mid=1`, 'merchant', { merchant: { merchantId: 1 } })
      const price = page.locator('.sku-table').getByLabel('价格').first()
      await price.fill('')
      await page.waitForLoadState('networkidle')
      // The event's stamp and performance.now() share one time origin, so their difference is the
      // delay from the key to the painted frame.
      await price.evaluate((input) =>
        input.addEventListener('keydown', ({ timeStamp }) =>
          requestAnimationFrame(() =>
            setTimeout(() => Object.assign(window, { drawn: performance.now() - timeStamp })),
          ),
        ),
      )
      await price.press('7')
      const time = await (await page.waitForFunction(() => (window as unknown as { drawn?: number }).drawn)).jsonValue()
      await page.context().close()
      return time!
    },
  },
  {
    what: 'one mutation of a full store, without saving',
    unit: 'ms',
    most: 2,
    async measure() {
      const page = await open('/business/index?mid=1', 'merchant', { merchant: { merchantId: 1 } })
      await page.waitForLoadState('networkidle')
      const time = await page.evaluate(() => {
        // Vue leaves the mounted application on its root element, which gives access to the store
        // without any hook in the console's code.
        const app = (
          document.querySelector('#app') as unknown as {
            __vue_app__: { config: { globalProperties: { $store: { commit(name: string, payload: unknown): void } } } }
          }
        ).__vue_app__
        const { $store } = app.config.globalProperties
        const many = <T>(length: number, make: (index: number) => T) =>
          Array.from({ length }, (_, index) => make(index))
        // The store is filled first, as the cost of a mutation may depend on its size: 500 ids, 30
        // waiting orders with 12 goods each, and 20 conversations of 10 messages.
        $store.commit(
          'merchant/SET_ORDER_CHANNEL',
          many(500, (id) => id + 1_000_000),
        )
        $store.commit(
          'merchant/SET_AWAIT_ORDER_LIST',
          many(30, (await_id) => ({ await_id, goods_list: many(12, (id) => ({ id, title: '牛肉面', price: 18 })) })),
        )
        $store.commit(
          'im/SET_GET_MSG_LIST',
          Object.fromEntries(
            many(20, (index) => [`si_${index}`, many(10, (id) => ({ client_msg_id: id, content: '你好' }))]),
          ),
        )
        const start = performance.now()
        // A single commit is too short for the clock, so the mean of a hundred is taken. They run
        // in one task, which leaves out work put off until later, such as drawing. The value
        // differs each time, so none repeats the one before.
        for (let run = 0; run < 100; run++) $store.commit('merchant/SET_SCALE_VALUE', run)
        return (performance.now() - start) / 100
      })
      await page.context().close()
      return time
    },
  },
  {
    what: '1,000 new orders in a burst: longest task',
    unit: 'ms',
    most: 200,
    async measure() {
      const page = await open('/business/index?mid=1', 'merchant', { merchant: { merchantId: 1 } })
      // Orders pushed before the page's socket is connected would not reach it.
      while (!demo.realtime.of('/merchant').sockets.size) await page.waitForTimeout(50)
      await page.waitForLoadState('networkidle')
      const time = await longestTask(page, async () => {
        const order = {
          merchant_id: 1,
          types: 1,
          status: 2,
          channel: 1,
          source: '',
          is_scheduled: 0,
          pay_at: Math.floor(Date.now() / 1000),
        }
        // The loop never yields, so all orders leave in one burst. Their ids, 5,000,001 to
        // 5,001,000, lie far above those of the filled records.
        for (let id = 1; id <= 1000; id++)
          demo.platform.push({
            event: 'order',
            merchantId: 1,
            payload: { ...order, id: id + 5_000_000, order_number: String(id) },
          })
        // Pushing returns before the page has dealt with the orders; this keeps the measurement
        // open meanwhile.
        await page.waitForTimeout(3000)
      })
      await page.context().close()
      return time
    },
  },
  {
    what: 'export of 10,000 orders: longest task',
    unit: 'ms',
    most: 100,
    async measure() {
      // Done before the page opens, so that its list and the export find all the orders.
      fillOrders(10_000)
      const page = await open('/business/order/list?mid=1', 'merchant', { merchant: { merchantId: 1 } })
      await page.getByRole('article').first().waitFor()
      await page.getByRole('button', { name: '重置' }).click()
      await page.waitForTimeout(1000)
      const time = await longestTask(page, async () => {
        // Awaited from before the click, or a quick download could be missed. The long limit lets
        // a slow export end as a bad figure instead of an error.
        const file = page.waitForEvent('download', { timeout: 300_000 })
        await page.getByRole('button', { name: '导出所筛选数据' }).click()
        await file
      })
      await page.context().close()
      return time
    },
  },
  {
    what: 'a menu of 2,000 goods is pasted, parsed and listed: longest task',
    unit: 'ms',
    most: 200,
    async measure() {
      const page = await open('/business/goods/assistant/platform?mid=1', 'merchant', { merchant: { merchantId: 1 } })
      const input = page.getByRole('textbox', { name: '店铺数据' })
      await input.waitFor()
      // Without the permission the page's script could not write the clipboard below.
      await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
      const menu = sampleMenus(outsideHost(demo.origin), largeMenu(2000)).pastes.mt!
      // Filling the clipboard happens outside the measurement, which begins with the paste.
      await page.evaluate((text) => navigator.clipboard.writeText(text), menu)
      const time = await longestTask(page, async () => {
        await input.press('ControlOrMeta+V')
        await page.getByRole('button', { name: '解析数据' }).click()
        // The count shows that parsing is done, the first dish that the list is drawn as well.
        await page.getByText('0 / 2000 个商品').waitFor()
        await page.getByText('招牌菜1', { exact: true }).waitFor()
      })
      await page.context().close()
      return time
    },
  },
  {
    what: 'dispatch center, 500 orders: longest task while riders are read and the map is dragged',
    unit: 'ms',
    most: 100,
    async measure() {
      fillWaiting(500)
      const page = await open('/dispatch/index', 'admin')
      const list = page.locator('.order-panel-cards')
      const blocks = list.locator('.long-list-block')
      // The list grows when it is scrolled to its end, and its height with it, so the end is
      // sought anew each round until 50 blocks stand.
      while ((await blocks.count()) < 50) {
        await list.evaluate((element) => {
          element.scrollTop = element.scrollHeight
        })
        await page.waitForTimeout(100)
      }
      // Sweeping up after 500 cards is no part of what follows.
      await (await page.context().newCDPSession(page)).send('HeapProfiler.collectGarbage')
      const { x, y } = (await page.locator('.dispatch-map').boundingBox())!
      const time = await longestTask(page, async () => {
        // Each time that the map comes to rest, the riders around it are read.
        for (const side of [1, -1, 1, -1]) {
          await page.mouse.move(x + 350, y + 350)
          await page.mouse.down()
          // The map goes 180 pixels across and 90 down, then the same way back, so after four
          // turns it lies where it began.
          await page.mouse.move(x + 350 + side * 180, y + 350 + side * 90, { steps: 30 })
          await page.mouse.up()
          // The pause is inside the measurement on purpose: reading and drawing the riders happens
          // here.
          await page.waitForTimeout(3100)
        }
      })
      await page.context().close()
      return time
    },
  },
  {
    what: 'an audit log of 200,000 lines is opened and scrolled: longest task',
    unit: 'ms',
    most: 200,
    async measure() {
      const logs = Array.from({ length: 200_000 }, (_, index) =>
        JSON.stringify({ keys: { source: 1 + (index % 5), uid: index % 9000, channel: 2 }, path: '/api/order/list' }),
      )
      const page = await open('/operation/req', 'admin')
      const viewport = page.getByRole('region', { name: '审计日志内容' })
      await viewport.waitFor()
      await page.waitForLoadState('networkidle')
      // Placed only after the screen has come to rest, so that the request made by opening the
      // last tab gets the long log and not an earlier one.
      demo.platform.troubles.push({ path: 'system/logs', times: 1, data: { code: 20000, data: { logs } } })
      const time = await longestTask(page, async () => {
        await page.getByRole('tab').last().click()
        await page.getByText('共 200000 条').waitFor()
        await viewport.hover()
        // Forty turns of 100,000 pixels, four million in all, sent without pauses so that the list
        // has to draw far apart places in quick succession.
        for (let turn = 0; turn < 40; turn++) await page.mouse.wheel(0, 100_000)
      })
      await page.context().close()
      return time
    },
  },
  {
    what: 'designer with 60 widgets: the slowest editor stands after',
    unit: 'ms',
    most: 100,
    async measure() {
      const page = await openLargeDesign()
      const time = await page.evaluate(async (kinds) => {
        const times: number[] = []
        // The first blocks are one of each kind, as openLargeDesign lays them out, so further ones
        // would only repeat an editor.
        for (const block of [...document.querySelectorAll<HTMLElement>('.preview-blocks button')].slice(0, kinds)) {
          const start = performance.now()
          block.click()
          await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)))
          times.push(performance.now() - start)
          // What an editor still does after its first painting must not be charged to the next
          // one.
          await new Promise((rested) => setTimeout(rested, 400))
        }
        // The worst kind is the figure; a mean would hide one slow editor among many quick ones.
        return Math.max(...times)
      }, componentsList.length)
      await page.context().close()
      return time
    },
  },
  {
    what: 'designer with 60 widgets: a change is drawn in the preview after',
    unit: 'ms',
    most: 100,
    async measure() {
      const page = await openLargeDesign()
      await page.locator('.preview-blocks').getByRole('button', { name: '标题栏' }).first().click()
      await page.waitForTimeout(500)
      const time = await page.getByLabel('标题内容', { exact: true }).evaluate(async (input: HTMLInputElement) => {
        // The clock starts before the value is set, and the listener is in place before the event
        // goes out, so the report can't be missed.
        const start = performance.now()
        // The app reports its blocks once it has drawn them.
        const drawn = new Promise((reported) => addEventListener('message', reported, { once: true }))
        input.value = '限时好价'
        // Setting the value by script raises no event, so the form learns of the change only
        // through this one.
        input.dispatchEvent(new Event('input'))
        await drawn
        return performance.now() - start
      })
      await page.context().close()
      return time
    },
  },
]

const rows = []
// A word of its name measures one figure alone.
for (const { what, unit, most, measure } of figures.filter(({ what }) => what.includes(process.argv[2] ?? ''))) {
  const values: number[] = []
  // One after the other, since runs side by side would compete for the processor. A measure that
  // throws ends everything before the table is printed.
  for (let run = 0; run < runs; run++) values.push(await measure())
  // Sorts in place, so the line printed next lists the values from smallest to largest and not in
  // the order of the runs. The comparison is needed because the default one would put 10 before 9.
  // Of five values, index 2 is the middle.
  const median = values.sort((a, b) => a - b)[Math.floor(runs / 2)]!
  console.log(`${what}: ${values.map((value) => value.toFixed(1)).join(', ')}`)
  rows.push({
    figure: what,
    median: `${median.toFixed(median < 10 ? 2 : 0)} ${unit}`,
    'at most': `${most} ${unit}`,
    reached: median <= most ? 'yes' : 'NO',
  })
}
console.table(rows)
await browser.close()
await demo.close()
// Ends the process even if something still holds it open.
process.exit(0)
