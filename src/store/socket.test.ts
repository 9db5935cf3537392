import { beforeEach, expect, it, vi } from 'vitest'
import { isReactive, watch } from 'vue'
import { printing, shownPath } from './hooks'
import { store } from './index'
import { socketPlugin } from './socket'

const heard = vi.hoisted(() => [] as string[])
vi.mock('./sounds', () => ({
  initSounds: async () => {},
  playSound: async (what: string, loop = false) => {
    heard.push(what.replace('data:audio/mp3;base64,', 'says ') + (loop ? ' again and again' : ''))
  },
  stopSound: () => {
    heard.push('silence')
  },
}))
vi.mock('@/core/notice', () =>
  Object.fromEntries(
    ['Success', 'Warning', 'Error', 'Message'].map((kind) => [
      `notify${kind}`,
      (text: string | { text: string }) => {
        heard.push(typeof text === 'string' ? text : text.text)
      },
    ]),
  ),
)
vi.mock('@/core/browser', () => ({
  desktopNotify: async (title: string) => {
    heard.push(title)
  },
}))
vi.mock('@/core/request', async (original) => ({ ...(await original<object>()), request: async () => undefined }))

const handlers = vi.hoisted(() => new Map<string, (payload: unknown) => void>())
const emit = vi.hoisted(() =>
  vi.fn((_event: string, _frame: unknown, ack: (error: Error | null, answer?: object) => void) =>
    ack(null, { code: 20000 }),
  ),
)
vi.mock('socket.io-client', () => ({
  io: () => ({
    timeout: () => ({ emit }),
    io: { on: () => {} },
    close: () => {},
    on: (event: string, handler: () => void) => handlers.set(event, handler),
  }),
}))

const now = 1_800_000_000
let opened = 0
const order = (more: object = {}) => ({
  id: 5,
  order_number: 'D5',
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
vi.stubGlobal('WebSocket', class {})
socketPlugin(store)

/** A window of shop 1, unless told otherwise. */
async function openWindow({
  source = 'MERCHANT',
  merchantId = 1,
  notice = true,
  path = '/business/index',
  ringing = [] as number[],
} = {}) {
  const { admin, app, config, merchant } = store.state
  handlers.clear()
  shownPath.value = path
  Object.assign(admin, { token: `t${++opened}` })
  Object.assign(app, { source })
  Object.assign(config, { notice })
  Object.assign(merchant, { merchantId, orderChannel: ringing, queueCall: '', queueRefresh: '' })
  await vi.waitFor(() => {
    expect(handlers.size).toBeGreaterThan(0)
  })
  await vi.advanceTimersByTimeAsync(1000)
  heard.length = 0
}
async function push(event: string, payload: unknown, wait = 10) {
  handlers.get(event)!(payload)
  await vi.advanceTimersByTimeAsync(wait)
  return heard.splice(0)
}
beforeEach(() => {
  vi.setSystemTime(now * 1000)
  printing.printOrderTicket = async () => {
    throw new Error('没有打印机')
  }
})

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

it('prints and accepts a new order once, also with notices off, and falls silent before it says so', async () => {
  const print = vi.fn(async () => {})
  printing.printOrderTicket = print
  for (const notice of [true, false]) {
    await openWindow({ notice })
    const sounds = await push('order', order())
    expect(sounds.slice(-3)).toEqual(['silence', '您有新的订单，系统已为您自动接单', 'accept'])
    expect(sounds.includes('新订单来啦~')).toBe(notice)
    expect(store.state.merchant.orderChannel).toEqual([])
  }
  expect(print).toHaveBeenCalledTimes(2)
  await openWindow({ ringing: [5] })
  expect(await push('order', order())).toEqual([rings])
  expect(print).toHaveBeenCalledTimes(2)
})

it.each([
  ['accept', 5, 1000, [5, 6], ['accept'], [6]],
  ['refund', 5, 6000, [5, 6], [], [6]],
  ['refund', 5, 6000, [5], ['silence', 'refund'], []],
  ['reminder', 5, 10, [], ['reminder'], []],
  ['reminder', 5, 10, [6], [], [6]],
])('"%s" of order %s after %s ms while %j ring', async (event, id, wait, ringing, sounds, left) => {
  await openWindow({ ringing })
  expect(await push(event, id, wait - 1)).toEqual(wait > 10 ? [] : sounds)
  await vi.advanceTimersByTimeAsync(1)
  if (wait > 10) expect(heard).toEqual(sounds)
  expect(store.state.merchant.orderChannel).toEqual(left)

  await openWindow({ ringing, notice: false })
  expect(await push(event, id, wait)).toEqual([])
  expect(store.state.merchant.orderChannel).toEqual(ringing)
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
  const print = vi.fn()
  printing.printOrderTicket = print
  await openWindow({ source: 'SYS', merchantId: 0, path: '/dashboard' })
  expect(await push('order', order({ merchant_id: 9 }))).toEqual(['新订单来啦~', 'order'])
  expect(print).not.toHaveBeenCalled()
})

it('the wall speaks and calls numbers, but handles no orders', async () => {
  const print = vi.fn()
  printing.printOrderTicket = print
  await openWindow({ path: '/business/store/queue/process' })
  expect(await push('order', order())).toEqual([])
  expect(await push('order', order({ id: 6, tts: 'abc' }))).toEqual(['says abc'])
  expect(await push('tts', 'def')).toEqual(['says def'])
  expect(await push('msg', { msg: { content_type: 101, content: '你好' } })).toEqual([])
  expect(await push('order', order({ id: 7, types: 101, status: 2, type_number: 'A7' }))).toEqual([])
  expect([store.state.merchant.queueCall, store.state.merchant.queueRefresh]).toEqual(['A7', 'A7'])
  expect(print).not.toHaveBeenCalled()
})

it.each([
  ['1003', '{"a":1}'],
  [1004, { a: 1 }],
  ['3001', undefined],
  [3002, { a: 1 }],
  [3005, { a: 1 }],
  [4711, '{"a":1}'],
])('a message of type %j carries %j', async (types, data) => {
  await openWindow()
  await store.$ws.msgHandler({ a: 1 }, types)
  expect(emit.mock.lastCall![1]).toEqual({ types, data })
})

it('a message is rejected when no answer comes, and when no connection can be made', async () => {
  await openWindow()
  emit.mockImplementationOnce((_event, _frame, ack) => ack(new Error('operation has timed out')))
  await expect(store.$ws.msgHandler({})).rejects.toThrow('实时连接没有响应')
  store.state.admin.token = ''
  await expect(store.$ws.msgHandler({})).rejects.toThrow('实时连接不可用')
  const question = store.$ws.ask('server', 1000)
  await vi.advanceTimersByTimeAsync(1000)
  expect((await question).code).not.toBe(20000)
})

it('streamed frames reach watchers without the list being copied or made reactive', async () => {
  await openWindow()
  const lists: unknown[][] = []
  const stop = watch(
    () => store.getters.getMsgList,
    ({ ai }) => lists.push(ai!),
  )
  for (const content of ['一', '二']) await push('msg', { conversation: 'ai', msg: { content_type: 10601, content } })
  stop()
  expect(lists).toHaveLength(2)
  expect(lists[1]).toBe(lists[0])
  expect(lists[1]).toMatchObject([{ content: { content: '一' } }, { content: { content: '二' } }])
  expect([lists[1], lists[1]![0]].some(isReactive)).toBe(false)
})
