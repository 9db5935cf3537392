// @vitest-environment happy-dom
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { announceConnectedAgain, heardUntil, isConnectionLost } from '@/core/connection'
import { store } from '@/store'
import { shownPath } from '@/store/ownWindow'
import type { PushedEvents } from '@/store/socket'
import { handleIncomingOrders } from './incomingOrders'

const heard = vi.hoisted(() => [] as string[])
const sounds = vi.hoisted(() => ({ ringOn: () => {} }))
vi.mock('@/store/sounds', () => ({
  initSounds: async () => {},
  playSound: async (what: string, loop = false) => {
    heard.push(what.replace('data:audio/mp3;base64,', 'says ') + (loop ? ' again and again' : ''))
  },
  stopSound: () => {
    heard.push('silence')
  },
  onSoundOver: (ringOn: () => void) => void (sounds.ringOn = ringOn),
}))
vi.mock('@/core/notice', () =>
  Object.fromEntries(
    ['Success', 'Warning', 'Error'].map((kind) => [`notify${kind}`, (text: string) => void heard.push(text)]),
  ),
)
vi.mock('@/core/browser', () => ({
  desktopNotify: async (title: string) => {
    heard.push(title)
  },
}))
/** What the back end knows by now. */
const stored = vi.hoisted(() => ({ orders: [] as ReturnType<typeof order>[], isReachable: true }))
const isScheduled = (one: ReturnType<typeof order>) => one.is_scheduled === 1 && one.status === 2
const wasPlacedLately = ({ order_time }: ReturnType<typeof order>) => order_time > now - 4000
vi.mock('@/core/request', async (original) => {
  const real = await original<typeof import('@/core/request')>()
  return {
    ...real,
    request: async ({ url, params }: { url: string; params?: { id: number } }) => {
      if (!stored.isReachable) throw new real.RequestError('offline')
      if (url.startsWith('order/orderFilter')) {
        const isWanted = url.includes('is_scheduled=1') ? isScheduled : wasPlacedLately
        const items = stored.orders.filter(isWanted)
        return { items, total: items.length }
      }
      if (url === 'order/order') return { item: stored.orders.find(({ id }) => id === params!.id) }
    },
  }
})
const { print, accept } = vi.hoisted(() => ({ print: vi.fn(), accept: vi.fn() }))
vi.mock('./printing', () => ({
  printOrderTicket: print,
  acceptPrintedOrder: accept,
  loadLocalPrinters: async () => [],
}))

const now = 1_800_000_000
let opened = 0
const order = (more: object = {}) => ({
  id: 5,
  order_number: 'D5',
  order_time: now,
  print_num: 0,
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
const announced = ['新订单来啦~', rings]

vi.useFakeTimers()
const listeners = {} as Record<keyof PushedEvents, (payload: unknown) => void>
store.$ws = {
  on: (event: keyof PushedEvents, listener: (payload: never) => void) =>
    Object.assign(listeners, { [event]: listener }),
} as never
handleIncomingOrders()

/** A window of shop 1, unless told otherwise. */
async function openWindow({
  source = 'MERCHANT',
  merchantId = 1,
  notice = true,
  path = '/business/index',
  ringing = [] as number[],
} = {}) {
  const { admin, app, config, merchant } = store.state
  shownPath.value = path
  Object.assign(admin, { token: `t${++opened}` })
  Object.assign(app, { source })
  Object.assign(config, { notice })
  Object.assign(merchant, { merchantId, orderChannel: ringing, queueCall: '', queueRefresh: '' })
  await vi.advanceTimersByTimeAsync(1000)
  heard.length = 0
}
async function push(event: keyof PushedEvents, payload: unknown, wait = 10) {
  listeners[event](payload)
  await vi.advanceTimersByTimeAsync(wait)
  return heard.splice(0)
}
beforeEach(() => {
  vi.setSystemTime(now * 1000)
  print.mockReset().mockRejectedValue(new Error('没有打印机'))
  accept.mockReset().mockResolvedValue(true)
  Object.assign(stored, { orders: [], isReachable: true })
})

// Each test has orders of its own: what came once is known.
let last = 1000
const missed = (more: object = {}) => order({ id: ++last, ...more })

it.each([
  ['a new order', {}, [...announced, '没有打印机，请手动确认订单'], [5]],
  ['one of another shop', { merchant_id: 2 }, [], []],
  ['one paid five minutes ago', { pay_at: now - 301 }, [], []],
  [
    'one paid long ago for today',
    { pay_at: now - 301, is_scheduled: 1 },
    [...announced, '没有打印机，请手动确认订单'],
    [5],
  ],
  ['one of the cashier', { channel: 0 }, [], [5]],
  ['one that speaks', { tts: 'abc' }, ['新订单来啦~', 'says abc', '没有打印机，请手动确认订单'], [5]],
  ['nothing', null, [], []],
])('%s', async (_, more, sounds, channel) => {
  await openWindow()
  expect((await push('order', more && order(more))).sort()).toEqual([...sounds].sort())
  expect(store.state.merchant.orderChannel).toEqual(channel)
})

it('says of a printed order in one sentence that it is to be accepted by hand', async () => {
  print.mockResolvedValue(undefined)
  accept.mockResolvedValue(false)
  await openWindow()
  expect(await push('order', order())).toContain('新订单已打印，请手动确认订单')
  expect(store.state.merchant.orderChannel).toEqual([5])
})

it('prints and accepts a new order once, also with notices off, and falls silent before it says so', async () => {
  print.mockResolvedValue(undefined)
  for (const notice of [true, false]) {
    await openWindow({ notice })
    const sounds = await push('order', order())
    expect(sounds.slice(-3)).toEqual(['silence', '您有新的订单，系统已为您自动接单', 'accept'])
    expect(sounds.includes('新订单来啦~')).toBe(notice)
    expect(store.state.merchant.orderChannel).toEqual([])
  }
  expect(print).toHaveBeenCalledTimes(2)
  expect(accept).toHaveBeenCalledTimes(2)
  await openWindow({ ringing: [5] })
  expect(await push('order', order())).toEqual([rings])
  expect(print).toHaveBeenCalledTimes(2)
})

it.each<['accept' | 'refund' | 'reminder', number, number, number[], string[], number[]]>([
  // Only order 5 rings until it is handled.
  ['accept', 5, 1000, [5, 6], ['silence', 'accept'], [6]],
  ['refund', 5, 6000, [5, 6], ['silence'], [6]],
  ['refund', 5, 6000, [5], ['silence', 'refund'], []],
  ['reminder', 5, 10, [], ['reminder'], []],
  ['reminder', 5, 10, [6], [], [6]],
])('"%s" of order %s after %s ms while %j ring', async (event, id, wait, ringing, sounds, left) => {
  await openWindow({ ringing })
  expect(await push(event, id, wait - 1)).toEqual(wait > 10 ? [] : sounds)
  await vi.advanceTimersByTimeAsync(1)
  if (wait > 10) expect(heard).toEqual(sounds)
  expect(store.state.merchant.orderChannel).toEqual(left)

  // Boards show what waits, also where nobody wants to hear it.
  await openWindow({ ringing, notice: false })
  expect((await push(event, id, wait)).filter((sound) => sound !== 'silence')).toEqual([])
  expect(store.state.merchant.orderChannel).toEqual(left)
})

it('what still waits rings on after another sound, in a shop', async () => {
  await openWindow()
  const [accepted, waiting, eaten] = [missed(), missed(), missed({ types: 3 })]
  for (const one of [accepted, waiting, eaten]) await push('order', one, 1000)
  const ringOn = async () => {
    sounds.ringOn()
    return heard.splice(0)
  }
  expect(await push('accept', accepted.id, 1000)).toEqual(['accept'])
  expect(await ringOn()).toEqual([rings])
  // Nobody accepts what is eaten in the shop.
  expect(await push('refund', waiting.id, 6000)).toEqual(['silence'])
  expect(await ringOn()).toEqual([])
  await openWindow({ source: 'SYS', merchantId: 0, ringing: [waiting.id] })
  expect(await ringOn()).toEqual([])
})

it('does not ring on for an order that was accepted before it was heard', async () => {
  await openWindow()
  await push('order', missed({ types: 3 }), 1000)
  print.mockResolvedValue(undefined)
  await push('order', missed())
  const sounds = await push('order', missed(), 1000)
  expect(sounds).toContain('order')
  expect(sounds).not.toContain(rings)
})

it('of a burst the first and the newest are heard', async () => {
  await openWindow()
  const sounds: string[] = []
  for (let id = 1; id <= 100; id++) sounds.push(...(await push('order', order({ id }), 2)))
  await vi.advanceTimersByTimeAsync(1000)
  sounds.push(...heard.splice(0))
  expect(sounds.filter((sound) => sound === rings)).toHaveLength(2)
  expect(sounds).toHaveLength(6)
  expect(store.state.merchant.orderChannel).toHaveLength(100)
})

it('a platform operator hears of every shop and prints nothing', async () => {
  await openWindow({ source: 'SYS', merchantId: 0, path: '/dashboard' })
  expect(await push('order', order({ merchant_id: 9 }))).toEqual(['新订单来啦~', 'order'])
  expect(print).not.toHaveBeenCalled()
})

it('the wall speaks and calls numbers, but handles no orders', async () => {
  await openWindow({ path: '/business/store/queue/process' })
  expect(await push('order', order())).toEqual([])
  expect(await push('order', order({ id: 6, tts: 'abc' }))).toEqual(['says abc'])
  expect(await push('tts', 'def')).toEqual(['says def'])
  expect(await push('order', order({ id: 7, types: 101, status: 2, type_number: 'A7' }))).toEqual([])
  expect([store.state.merchant.queueCall, store.state.merchant.queueRefresh]).toEqual(['A7', 'A7'])
  expect(print).not.toHaveBeenCalled()
})

const ids = (calls: unknown[][]) =>
  calls.map(([job]) => (job as { order?: { id: number }; id: number }).order?.id ?? (job as { id: number }).id)
async function comeBack(...orders: ReturnType<typeof order>[]) {
  stored.orders = orders
  announceConnectedAgain(now * 1000)
  await vi.advanceTimersByTimeAsync(10)
  return heard.splice(0)
}

it('what came while the connection was down rings, is printed and accepted once', async () => {
  await openWindow()
  print.mockResolvedValue(undefined)
  const [fresh, printedElsewhere, acceptedElsewhere] = [missed(), missed({ print_num: 1 }), missed({ status: 3 })]
  // The last one was accepted on a phone, and cooked without a ticket.
  const others = [
    ...[missed({ status: 11 }), missed({ status: 3, print_num: 1 }), missed({ merchant_id: 2 })],
    missed({ status: 5 }),
  ]
  const old = missed({ order_time: now - 1000, pay_at: now - 1000 })
  for (let times = 0; times < 2; times++) {
    const sounds = await comeBack(old, ...others, acceptedElsewhere, printedElsewhere, fresh)
    expect(sounds.includes('新订单来啦~')).toBe(!times)
    expect(ids(print.mock.calls)).toEqual([fresh.id, acceptedElsewhere.id])
    expect(ids(accept.mock.calls).sort()).toEqual([fresh.id, printedElsewhere.id])
  }
  expect(store.state.merchant.orderChannel).toEqual([])
})

it('what came in a cut rings also in a window that looked at another shop before the cut ended', async () => {
  await openWindow()
  const waiting = missed()
  for (const merchantId of [2, 1]) await openWindow({ merchantId })
  await comeBack(waiting)
  expect(store.state.merchant.orderChannel).toEqual([waiting.id])
})

it.each([
  ['another shop', 2],
  ['the choice of shops', 0],
])('what waits, and what comes during a look at %s, is printed and accepted at the return', async (_, elsewhere) => {
  await openWindow()
  const waiting = missed()
  await push('order', waiting)
  expect(store.state.merchant.orderChannel).toEqual([waiting.id])

  await openWindow({ merchantId: elsewhere })
  print.mockReset().mockResolvedValue(undefined)
  const fresh = missed()
  stored.orders = [{ ...waiting, order_time: now - 3600, pay_at: now - 3600 }, fresh]
  await push('order', fresh)
  expect(print).not.toHaveBeenCalled()

  await openWindow()
  const both = [waiting.id, fresh.id]
  expect(ids(print.mock.calls).sort()).toEqual(both)
  expect(ids(accept.mock.calls).sort()).toEqual(both)
  expect(store.state.merchant.orderChannel).toEqual([])
})

it('what the shop accepts by hand is printed once and rings on, until somebody accepts it', async () => {
  await openWindow()
  print.mockResolvedValue(undefined)
  accept.mockRejectedValue(new Error('您没有开启自动接单'))
  const waiting = missed()
  for (let times = 0; times < 2; times++) await comeBack(waiting)
  expect(print).toHaveBeenCalledOnce()
  expect(store.state.merchant.orderChannel).toEqual([waiting.id])
  expect(await comeBack({ ...waiting, status: 3, order_time: 0, pay_at: 0 })).toEqual(['silence'])
  expect(store.state.merchant.orderChannel).toEqual([])
})

it('a scheduled order that was announced meanwhile comes too, whenever it was placed', async () => {
  await openWindow()
  print.mockResolvedValue(undefined)
  const scheduled = missed({ is_scheduled: 1, order_time: now - 90_000, pay_at: now - 90_000 })
  for (let times = 0; times < 2; times++) await comeBack(scheduled)
  expect(ids(print.mock.calls)).toEqual([scheduled.id])
  expect(ids(accept.mock.calls)).toEqual([scheduled.id])
})

it('what is ordered during a cut and paid after the meal is printed', async () => {
  await openWindow()
  print.mockResolvedValue(undefined)
  const unpaid = missed({ types: 3, status: 3, pay_at: undefined })
  await comeBack(unpaid)
  expect(ids(print.mock.calls)).toEqual([unpaid.id])
})

it('an order that is accepted while the answer is under way is printed, but rings no more', async () => {
  await openWindow()
  print.mockResolvedValue(undefined)
  const waiting = missed()
  await push('accept', waiting.id, 1000)
  await comeBack(waiting)
  expect(ids(print.mock.calls)).toEqual([waiting.id])
  expect(accept).not.toHaveBeenCalled()
  expect(store.state.merchant.orderChannel).toEqual([])
})

it('prints what was accepted on a phone during a cut, also when the window that was to print it is gone', async () => {
  await openWindow()
  print.mockResolvedValue(undefined)
  isConnectionLost.value = true
  const accepted = missed({ status: 3 })
  await comeBack(accepted)
  expect(print).not.toHaveBeenCalled()
  isConnectionLost.value = false
  await vi.advanceTimersByTimeAsync(100)
  expect(ids(print.mock.calls)).toEqual([accepted.id])
})

it('an order that another window handles falls silent, also while the connection is down', async () => {
  await openWindow()
  const waiting = missed()
  await push('order', waiting)
  const otherWindow = new BroadcastChannel('handled-orders')
  otherWindow.postMessage({ shop: 1, id: waiting.id })
  await vi.waitFor(() => expect(store.state.merchant.orderChannel).toEqual([]), 3000)
  otherWindow.close()
})

it('asks again until the back end answers', async () => {
  await openWindow()
  stored.isReachable = false
  const waiting = missed()
  await comeBack(waiting)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(print).not.toHaveBeenCalled()
  stored.isReachable = true
  await vi.advanceTimersByTimeAsync(10_000)
  expect(ids(print.mock.calls)).toEqual([waiting.id])
})

/** Nothing of a reloaded window is left but what it wrote down. */
async function reload(isRestart = false, choosesShop = false) {
  window.dispatchEvent(new Event('pagehide'))
  if (isRestart) sessionStorage.clear()
  store.state.merchant.orderChannel = []
  store.state.merchant.merchantId = 0
  vi.resetModules()
  const fresh = await import('@/store')
  const { admin, app, config, merchant } = fresh.store.state
  onTestFinished(() => void (merchant.merchantId = 0))
  Object.assign(admin, { token: 'reloaded' })
  Object.assign(app, { source: 'MERCHANT' })
  Object.assign(config, { notice: true })
  Object.assign(merchant, { merchantId: 1 })
  fresh.store.$ws = { on: () => {} } as never
  heard.length = 0
  ;(await import('./incomingOrders')).handleIncomingOrders()
  if (choosesShop) merchant.merchantId = 0
  ;(await import('@/core/connection')).connectionCount.value++
  await vi.advanceTimersByTimeAsync(0)
  merchant.merchantId = 1
  await vi.advanceTimersByTimeAsync(1000)
  return fresh.store.state.merchant
}

it.each([
  ['an order', {}, true],
  ["a queue's number", { types: 101, status: 1, type_number: 'A7' }, false],
  ["the cashier's own order", { channel: 0 }, false],
])('after a restart, %s that waits rings on: %s', async (_, more, ringsOn) => {
  await openWindow()
  const waiting = missed(more)
  stored.orders = [waiting]
  await push('order', waiting)
  const { orderChannel } = await reload(true)
  expect(heard.includes(rings)).toBe(ringsOn)
  expect(orderChannel).toEqual(ringsOn ? [waiting.id] : [])
})

it('what came during a long restart is printed, though the shop is chosen anew before there is a connection', async () => {
  await openWindow()
  print.mockResolvedValue(undefined)
  heardUntil.value = Date.now()
  const waiting = missed()
  stored.orders = [waiting]
  vi.setSystemTime(Date.now() + 9 * 60_000)
  await reload(true, true)
  expect(ids(print.mock.calls)).toEqual([waiting.id])
})

it('looks after a reload for what could not be read before it', async () => {
  await openWindow()
  stored.isReachable = false
  const waiting = missed()
  await comeBack(waiting)
  vi.setSystemTime(Date.now() + 9 * 60_000)
  // The connection has been back for long.
  heardUntil.value = Date.now()
  await reload()
  expect(print).not.toHaveBeenCalled()
  stored.isReachable = true
  await vi.advanceTimersByTimeAsync(10_000)
  expect(ids(print.mock.calls)).toEqual([waiting.id])
})
