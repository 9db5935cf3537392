// @vitest-environment happy-dom
import type { VNode } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { heardPeriod } from '@/core/connection'
import { readServerTime } from '@/core/serverTime'
import { store } from '@/store'
import { orderHandled } from '@/store/orderNews'
import { shownPath } from '@/store/ownWindow'
import type { PushedEvents } from '@/store/socket'
import { printAndAccept, type PrintJob } from '../printing'
import { beginAutomatic } from '../printing/automation'
import { handleOrders } from './handleOrders'

/**
 * One log for sounds, desktop notices and messages alike, so that a test can compare their order
 * as well as their content. It has to be hoisted: vitest moves the vi.mock factories above the
 * imports, where an ordinary constant would not exist yet.
 */
const heard = vi.hoisted(() => [] as string[])
/**
 * Keeps the listener given to onSoundOver. A test calls it to play the moment when a sound ends,
 * which the mocked playSound doesn't bring about.
 */
const sounds = vi.hoisted(() => ({ over: (): unknown => undefined }))
vi.mock('@/store/sounds', () => ({
  initSounds: async () => {},
  playSound: async (what: string, loop = false) => {
    // The prefix of a speech address is cut, so a tts of 'abc' is logged as 'says abc'. A looped
    // 'order' becomes 'order again and again', which sets it apart from one that is heard once.
    heard.push(what.replace('data:audio/mp3;base64,', 'says ') + (loop ? ' again and again' : ''))
  },
  stopSound: () => {
    heard.push('silence')
  },
  onSoundOver: (listener: () => void) => void (sounds.over = listener),
  onUnnoticedRing: () => {},
}))
/** The latest notice that offers something. */
const offered = vi.hoisted(() => ({}) as { content: { children: [string, VNode] }; onClose: () => void })
// Builds notifySuccess, notifyWarning, notifyError and notifyLasting from one function. Each
// returns a function that takes the notice away, and that is logged too, as 'no more: ' and the
// text.
vi.mock('@/core/notice', () =>
  Object.fromEntries(
    ['Success', 'Warning', 'Error', 'Lasting'].map((kind) => [
      `notify${kind}`,
      (text: string, offer?: typeof offered) => {
        heard.push(text)
        // Copied into the hoisted object instead of replacing it, as the tests hold on to that
        // object. A later offer overwrites the earlier one.
        if (kind === 'Lasting') Object.assign(offered, offer)
        return () => heard.push(`no more: ${text}`)
      },
    ]),
  ),
)
vi.mock('@/core/browser', () => ({
  desktopNotify: async (title: string) => {
    heard.push(title)
  },
}))
/** What the back end knows by now. */
const stored = vi.hoisted(() => ({ orders: [] as ReturnType<typeof order>[], accepted: [] as number[] }))
// Only the request itself is replaced. The module's other exports stay real, and so do the API
// functions that call it.
vi.mock('@/core/request', async (original) => ({
  ...(await original<object>()),
  request: async ({ url, params, data }: { url: string; params?: { id: number }; data?: { order_id: number } }) => {
    if (url === 'order/order') return { item: stored.orders.find(({ id }) => id === params!.id) }
    if (url === 'order/orderStatus') {
      stored.accepted.push(data!.order_id)
      // Accepting changes the stored object itself, so later reads see status 3. An order that
      // isn't in stored.orders makes this throw, which is why push stores what it sends.
      stored.orders.find(({ id }) => id === data!.order_id)!.status = 3
    }
    // Whatever else is asked for gets an empty list, so a read in pages ends after the first one.
    return { items: [], total: 0 }
  },
}))
const print = vi.hoisted(() => vi.fn())
vi.mock('../printing/PrintEngine', () => ({
  printOrderTicket: print,
  reachPrinter: async () => {},
  loadLocalPrinters: async () => [],
}))

/**
 * In seconds, like the times of an order. The clock of the fake timers takes milliseconds, hence
 * the factor of 1000 wherever it is set.
 */
const now = 1_800_000_000
let opened = 0
/**
 * Ids go on counting through the whole run. The handler is started only once, so a repeated id
 * could meet what is still remembered from an earlier test.
 */
let last = 0
const order = (more: object = {}) => ({
  id: ++last,
  order_number: 'D5',
  type_number: 'W005',
  order_time: now,
  merchant_id: 1,
  types: 1,
  status: 2,
  channel: 1,
  source: '',
  is_scheduled: 0,
  pay_at: now,
  ...more,
})
const rings = 'order again and again'
const news = '新订单来啦~'
/**
 * An empty action_type leaves the printer open to the default order. With ['pickup'] the same
 * printer counts as none for that order, which the tests further down rely on.
 */
const printer = { id: 0, title: '前台', type: 'local', printer: 'ticket', status: true, action_type: [] as string[] }

// Comes before handleOrders, so that the timers it sets are under the tests' control.
vi.useFakeTimers()
const listeners = {} as Record<keyof PushedEvents, (payload: unknown) => void>
// Has to be in place before handleOrders subscribes. One listener is kept for each event: a second
// one for the same event would replace the first.
store.$ws = {
  on: (event: keyof PushedEvents, listener: (payload: never) => void) =>
    Object.assign(listeners, { [event]: listener }),
} as never
handleOrders()

/** A new window of shop 1, which accepts by hand and has no printer, unless told otherwise. */
async function openWindow({
  source = 'MERCHANT',
  merchantId = 1,
  notice = true,
  path = '/business/index',
  printerList = [] as object[],
  automaticOrder = false,
  automaticShops = [] as number[],
  manualShops = [] as number[],
} = {}) {
  const { admin, app, config, merchant } = store.state
  // Signing out first, and letting a second pass, makes the next sign-in a real change for
  // whatever watches the token. The settings are exchanged in between, so the new session starts
  // with all of them in place.
  Object.assign(admin, { token: '' })
  await vi.advanceTimersByTimeAsync(1000)
  localStorage.clear()
  shownPath.value = path
  Object.assign(app, { source })
  Object.assign(config, { notice })
  Object.assign(merchant, {
    merchantId,
    printerList,
    automaticOrder,
    automaticShops,
    manualShops,
    queueCall: '',
    queueRefresh: '',
  })
  // Each window gets a token of its own, t1, t2 and so on. An equal token would not trigger a
  // watcher.
  Object.assign(admin, { token: `t${++opened}` })
  await vi.advanceTimersByTimeAsync(1000)
  // Says that the connection has been heard from just now, and not before. With the waits around
  // it, opening takes three seconds, so an order paid at `now` is already three seconds old when
  // it is pushed.
  heardPeriod.value = { since: Date.now(), until: Date.now() }
  await vi.advanceTimersByTimeAsync(1000)
  // Empties the array in place, because the mocks write to this very one. What was heard while
  // opening doesn't count.
  heard.length = 0
}
async function push(event: keyof PushedEvents, payload: unknown, wait = 10) {
  // The back end knows an order before the window hears of it. It is the same object, so a test
  // that changes it later also changes what is read again.
  if (event === 'order' && payload) stored.orders.push(payload as never)
  listeners[event](payload)
  await vi.advanceTimersByTimeAsync(wait)
  // Hands over what was heard and empties the log, so each push shows only what came since the
  // last look.
  return heard.splice(0)
}
beforeEach(() => {
  vi.setSystemTime(now * 1000)
  // The reset also drops a rejection or an implementation that an earlier test has set. After it,
  // printing succeeds unless a test says otherwise.
  print.mockReset().mockResolvedValue(undefined)
  stored.orders = []
  stored.accepted = []
})

// The last column tells whether the order stays in orderChannel. This is apart from sound: the
// cashier's order waits in silence, while the one eaten in the shop is heard once and doesn't
// wait. Age counts only in the case with status 3; an order still at status 2 rings even after 600
// seconds.
it.each<[string, object | null, string[], boolean]>([
  ['a new order', {}, [rings, news], true],
  ['one of another shop', { merchant_id: 2 }, [], false],
  ['one accepted after it was paid five minutes ago', { status: 3, pay_at: now - 301 }, [], false],
  ['one that still waits after ten minutes', { pay_at: now - 600 }, [rings, news], true],
  ['one paid long ago for today', { pay_at: now - 301, is_scheduled: 1 }, [rings, news], true],
  ['one of the cashier', { channel: 0 }, [], true],
  ['one that speaks', { tts: 'abc' }, [rings, news, 'says abc'], true],
  ['one that is eaten in the shop', { types: 3, status: 3 }, [news, 'order'], false],
  ['nothing', null, [], false],
])('%s', async (_, more, expected, waits) => {
  await openWindow()
  const given = more && order(more)
  expect(await push('order', given)).toEqual(expected)
  expect(store.state.merchant.orderChannel).toEqual(waits ? [given!.id] : [])
})

it('a computer whose clock is ten minutes fast takes what is new, and only that', async () => {
  await openWindow()
  // The local clock runs 600 seconds ahead while the server's time is still `now`. Measured
  // locally the first order would look ten minutes old; by the server's time it is new, and the
  // second was paid 301 seconds ago.
  vi.setSystemTime((now + 600) * 1000)
  readServerTime(new Date(now * 1000).toUTCString())
  expect(await push('order', order())).toEqual([rings, news])
  expect(await push('order', order({ status: 3, pay_at: now - 301 }))).toEqual([])
  // Makes server and computer agree again. beforeEach resets only the clock, so the difference
  // would otherwise carry over into the tests that follow.
  readServerTime(new Date().toUTCString())
})

it('a printed order is accepted, also with notices off, and falls silent before that is said', async () => {
  for (const notice of [true, false]) {
    await openWindow({ notice, printerList: [printer], automaticOrder: true })
    const told = await push('order', order())
    // Only the end is compared, since the beginning depends on the notices: with them off, neither
    // the ring nor the desktop notice comes first.
    expect(told.slice(-3)).toEqual(['silence', '您有新的订单，系统已为您自动接单', 'accept'])
    expect([told.includes(news), told.includes(rings)]).toEqual([notice, notice])
    expect(store.state.merchant.orderChannel).toEqual([])
  }
  expect(print).toHaveBeenCalledTimes(2)
})

it('an order that somebody prints himself is accepted once, and not in the name of the computer', async () => {
  await openWindow({ automaticOrder: true })
  const waiting = order()
  await push('order', waiting, 2000)
  store.state.merchant.printerList = [printer] as never
  print.mockImplementation(async ({ printed }: PrintJob) => printed?.(printer))
  // The job gets a copy, so its status remains 2 when the back end sets the stored order to 3.
  expect(await printAndAccept({ order: { ...waiting } as never })).toBe(true)
  // Leaves time for a second, automatic acceptance. One id in the list and a mere 'silence' show
  // that none came, nor the message about automatic acceptance.
  await vi.advanceTimersByTimeAsync(5000)
  expect([stored.accepted, heard]).toEqual([[waiting.id], ['silence']])
})

it('an order that somebody printed before it was paid rings when it is', async () => {
  await openWindow({ printerList: [printer] })
  const unpaid = order({ status: 1, pay_at: 0 })
  stored.orders.push(unpaid)
  await printAndAccept({ order: { ...unpaid } as never })
  await vi.advanceTimersByTimeAsync(5000)
  // Same id, now paid. Having been printed earlier must not make it count as known or handled.
  expect(await push('order', { ...unpaid, status: 2, pay_at: now })).toEqual([rings, news])
})

it.each([
  ['it was printed', { printerList: [printer] }, []],
  ['it has no printer', { printerList: [{ ...printer, action_type: ['pickup'] }] }, []],
  [
    'it has no printer, but was to be accepted automatically',
    { printerList: [{ ...printer, action_type: ['pickup'] }], automaticOrder: true },
    ['没有可打印此订单的打印机，请手动确认订单'],
  ],
  ['there is no printer at all', { automaticOrder: true }, ['没有启用的打印机，请手动确认订单']],
])('somebody has to accept an order: %s', async (_, shop, told) => {
  await openWindow(shop)
  // Only messages that ask for handling by hand are compared. The ring and the desktop notice come
  // in these cases too and are of no interest here.
  expect((await push('order', order())).filter((text) => text.includes('手动'))).toEqual(told)
})

it('says which printer owes which tickets, until they are printed', async () => {
  print.mockRejectedValue('打印错误 请确认打印机状态')
  await openWindow({ printerList: [printer] })
  await push('order', order({ type_number: 'W001' }))
  // Two failures at one printer end in one message that lists both numbers and names the printer,
  // instead of two messages side by side.
  const both = '打印错误 请确认打印机状态，请手动确认订单。未打印：W001、W002（前台）'
  expect(await push('order', order({ type_number: 'W002' }))).toContain(both)
  print.mockResolvedValue(undefined)
  // Long enough for the tickets to be tried again without any new event. The message then has to
  // go, and no shorter one for a single ticket may be left over.
  await vi.advanceTimersByTimeAsync(70_000)
  expect(heard).toContain(`no more: ${both}`)
  expect(heard.filter((text) => text.includes('未打印') && !text.startsWith('no more'))).toEqual([])
})

it('an order falls silent a moment after the news that somebody took it; what waits rings on after other sounds', async () => {
  await openWindow()
  const [first, second] = [order(), order()]
  for (const one of [first, second]) await push('order', one, 1000)
  // The wait is exactly one second: nothing at 999 ms, the sound at 1000. The second order keeps
  // its place in the channel.
  expect(await push('accept', first.id, 999)).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(heard.splice(0)).toEqual(['accept'])
  expect(store.state.merchant.orderChannel).toEqual([second.id])
  sounds.over()
  expect(heard.splice(0)).toEqual([rings])
  // A reminder stays unheard while an order waits, and sounds once the channel is empty.
  expect(await push('reminder', 0)).toEqual([])
  // No timer is advanced before the next check, so the ring has to stop within this very call.
  orderHandled(second.id)
  expect(heard.splice(0)).toEqual(['silence'])
  expect(await push('reminder', 0)).toEqual(['reminder'])
})

it.each([
  ['was cancelled', 10, ['silence', 'refund']],
  ['gets no money back', 2, []],
])('an order that %s', async (_, status, told) => {
  await openWindow()
  const asked = order()
  await push('order', asked, 1000)
  // Changes the stored order before the event is sent. The event carries only the id, so the two
  // cases differ in nothing but what the back end knows.
  Object.assign(asked, { status })
  expect(await push('refund', asked.id, 5999)).toEqual([])
  await vi.advanceTimersByTimeAsync(10)
  expect(heard).toEqual(told)
})

it('a platform operator hears of every shop and prints nothing', async () => {
  await openWindow({ source: 'SYS', merchantId: 0, path: '/dashboard', printerList: [printer] })
  const heardOf = order({ merchant_id: 9 })
  // Without a chosen shop the sound is played once and not looped, yet the order stays in the
  // channel until it is accepted.
  expect(await push('order', heardOf)).toEqual([news, 'order'])
  expect(store.state.merchant.orderChannel).toEqual([heardOf.id])
  await push('accept', heardOf.id, 1000)
  expect(store.state.merchant.orderChannel).toEqual([])
  expect(print).not.toHaveBeenCalled()
})

const offer = '新订单没有打印，本机的打印机还没有用于本店。'
it.each([
  ['operators who look into a shop', { source: 'SYS' }, [news, 'order']],
  ['people whose computer works for another shop', { automaticShops: [2] }, [rings, news, offer]],
  ['people who want no tickets here', { automaticShops: [2], manualShops: [1] }, [rings, news]],
])('%s accept and print nothing by themselves', async (_, who, told) => {
  await openWindow({ printerList: [printer], automaticOrder: true, ...who })
  expect(await push('order', order({ types: 2 }))).toEqual(told)
  // Status 2 shows that nothing was accepted either, although automaticOrder is on.
  expect([print.mock.calls, stored.orders[0]!.status]).toEqual([[], 2])
})

it('the ticket that a shop has missed is printed when it takes the printers over; whoever declines is asked once', async () => {
  const { merchant } = store.state
  await openWindow({ printerList: [printer], automaticShops: [2] })
  expect(await push('order', order())).toContain(offer)
  // The first child is the text, the second the button that takes the printers over. The order
  // that came before the click is printed as well, and shop 1 joins the list behind shop 2.
  offered.content.children[1].props!.onClick()
  await vi.advanceTimersByTimeAsync(5000)
  expect([print.mock.calls.length, merchant.automaticShops]).toEqual([1, [2, 1]])
  expect(heard).toContain(`no more: ${offer}`)

  await openWindow({ printerList: [printer], automaticShops: [2] })
  expect(await push('order', order())).toContain(offer)
  offered.onClose()
  await vi.advanceTimersByTimeAsync(5000)
  heard.length = 0
  expect(await push('order', order())).not.toContain(offer)
  // Still the one ticket from the first half: declining prints nothing, neither the order at hand
  // nor the next.
  expect(print).toHaveBeenCalledTimes(1)
})

it('an operator who wants the tickets of a shop gets them, and keeps that for himself', async () => {
  const { admin, merchant } = store.state
  admin.id = 7
  await openWindow({ source: 'SYS', printerList: [printer] })
  beginAutomatic()
  await vi.advanceTimersByTimeAsync(1000)
  await push('order', order())
  expect(print).toHaveBeenCalledTimes(1)
  // Another account at the same computer and in the same shop. The count of prints stays at one,
  // so the consent given under id 7 doesn't hold for id 8.
  admin.id = 8
  await vi.advanceTimersByTimeAsync(1000)
  await push('order', order())
  expect(print).toHaveBeenCalledTimes(1)
  expect(merchant.automaticShops).toHaveLength(1)
})

it('printers that were set up long ago go on in all shops that were opened here', async () => {
  const { merchant } = store.state
  await openWindow({ printerList: [printer] })
  // An empty list beside an existing printer stands for a setup from before shops were listed. It
  // is filled with the current shop and the one opened earlier; shop 3 comes when the list already
  // has entries and isn't added.
  Object.assign(merchant, { merchantId: 2, automaticShops: [] })
  await vi.advanceTimersByTimeAsync(1000)
  expect(merchant.automaticShops).toEqual([2, 1])
  Object.assign(merchant, { merchantId: 3 })
  await vi.advanceTimersByTimeAsync(1000)
  expect(merchant.automaticShops).toEqual([2, 1])
})

it('what is set up counts at once, also for an order that rings', async () => {
  await openWindow({ printerList: [printer] })
  await push('order', order(), 2000)
  // No event follows. The changed setting alone has to get the ringing order printed and accepted.
  store.state.merchant.automaticOrder = true
  await vi.advanceTimersByTimeAsync(10)
  expect(heard).toEqual(['silence', '您有新的订单，系统已为您自动接单', 'accept'])
})

it('the wall speaks and calls numbers, but handles no orders', async () => {
  await openWindow({ path: '/business/store/queue/process', printerList: [printer] })
  expect(await push('order', order())).toEqual([])
  expect(await push('order', order({ tts: 'abc' }))).toEqual(['says abc'])
  expect(await push('tts', 'def')).toEqual(['says def'])
  // Without tts nothing is heard, but status 2 is past waiting, so the number is both called and
  // refreshed.
  expect(await push('order', order({ types: 101, status: 2, type_number: 'A7' }))).toEqual([])
  expect([store.state.merchant.queueCall, store.state.merchant.queueRefresh]).toEqual(['A7', 'A7'])
  expect(print).not.toHaveBeenCalled()
})

it('of a burst the first and the newest are told', async () => {
  await openWindow()
  const told: string[] = []
  // A hundred orders two milliseconds apart make a burst of 200 ms. The first is told at once and
  // the newest after the burst, hence two desktop notices; the ring is started once. No order is
  // lost by this: all hundred are in the channel.
  for (let count = 0; count < 100; count++) told.push(...(await push('order', order(), 2)))
  await vi.advanceTimersByTimeAsync(1000)
  told.push(...heard.splice(0))
  expect(told).toEqual([rings, news, news])
  expect(store.state.merchant.orderChannel).toHaveLength(100)
})
