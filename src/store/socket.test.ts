// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { isReactive, watch } from 'vue'
import { heardPeriod, onConnectedAgain } from '@/core/connection'
import { receiveMessages } from './incomingMessages'
import { store } from './index'
import { socketPlugin } from './socket'

/**
 * Calls of vi.mock are moved above the imports, so what their factories use must be hoisted too.
 */
const notices = vi.hoisted(() => [] as string[])
// Every kind of notice ends up in one list as plain text, whether it was given as a string or as
// an object.
vi.mock('@/core/notice', () =>
  Object.fromEntries(
    ['Success', 'Warning', 'Lasting', 'Message'].map((kind) => [
      `notify${kind}`,
      (text: string | { text: string }) => void notices.push(typeof text === 'string' ? text : text.text),
    ]),
  ),
)
// The rest of the module stays real; only the request itself is replaced, and answers undefined.
vi.mock('@/core/request', async (original) => ({ ...(await original<object>()), request: async () => undefined }))

const handlers = vi.hoisted(() => new Map<string, ((payload?: unknown) => void)[]>())
/**
 * Unless a test overrides it, each message is acknowledged at once with the code of success.
 */
const emit = vi.hoisted(() =>
  vi.fn((_event: string, _frame: unknown, ack: (error: Error | null, answer?: object) => void) =>
    ack(null, { code: 20000 }),
  ),
)
const close = vi.hoisted(() => vi.fn())
vi.mock('socket.io-client', () => ({
  io: () => ({
    active: true,
    // All sockets share one emit, so its calls are recorded across reconnections.
    timeout: () => ({ emit }),
    io: { on: () => {} },
    close,
    // Handlers are not removed here; openWindow empties the map instead.
    off: () => {},
    on: (event: string, handler: () => void) => handlers.set(event, [...(handlers.get(event) ?? []), handler]),
  }),
}))

vi.useFakeTimers()
vi.stubGlobal('WebSocket', class {})
vi.spyOn(console, 'log').mockImplementation(() => {})
vi.spyOn(console, 'warn').mockImplementation(() => {})
socketPlugin(store)
receiveMessages()

let opened = 0
/**
 * The new token makes the plugin connect anew. The handlers are cleared before that, so the wait
 * ends only when the new socket has registered its own.
 */
async function openWindow(merchantId = 1) {
  const { admin, app, merchant } = store.state
  handlers.clear()
  Object.assign(admin, { token: `t${++opened}` })
  Object.assign(app, { source: 'MERCHANT' })
  Object.assign(merchant, { merchantId })
  await vi.waitFor(() => expect(handlers.size).toBeGreaterThan(0))
}
/**
 * An event without a handler throws, so a test can't pass by firing into the void.
 */
const fire = (event: string, payload?: unknown) => handlers.get(event)!.forEach((handler) => handler(payload))

it("says when it is back, but not at a window's or a shop's first connection; a long drop is told", async () => {
  const again = vi.fn()
  onConnectedAgain(again)
  await openWindow()
  fire('connect')
  const since = Date.now()
  expect(again).not.toHaveBeenCalled()
  // The clock has not moved since the connection, so the period is still empty.
  expect(heardPeriod.value).toEqual({ since, until: since })

  fire('disconnect')
  await vi.advanceTimersByTimeAsync(2000)
  fire('connect')
  expect(again).toHaveBeenCalledTimes(1)
  // The period begins again at the second connection, 2 seconds later, because nothing was heard
  // in between.
  expect(heardPeriod.value?.since).toBe(since + 2000)
  expect(notices).toEqual([])

  fire('disconnect')
  // Sixty failures, one second apart, must lead to a single notice of the loss.
  for (let seconds = 0; seconds < 60; seconds++) {
    fire('connect_error', new Error('offline'))
    await vi.advanceTimersByTimeAsync(1000)
  }
  fire('connect')
  expect(notices).toEqual(['实时连接已断开，正在重新连接，期间收不到新订单提醒', '实时连接已恢复'])
  expect(again).toHaveBeenCalledTimes(2)

  // A renewed token is the same window; another shop isn't.
  await openWindow()
  fire('connect')
  expect(again).toHaveBeenCalledTimes(3)
  await openWindow(2)
  // The period of the previous shop must not be taken for this one's, even before the new socket
  // connects.
  expect(heardPeriod.value).toBeUndefined()
  fire('connect')
  expect(again).toHaveBeenCalledTimes(3)
})

// The payload is the same each time; the type decides whether it travels as JSON text, as an
// object or not at all. The type itself keeps its form, string or number.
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
  // The frame is the second argument of emit.
  expect(emit.mock.lastCall![1]).toEqual({ types, data })
})

it('a message is rejected when no answer comes, and when no connection can be made', async () => {
  await openWindow()
  // Only the next message fails this way; later ones get the default answer again.
  emit.mockImplementationOnce((_event, _frame, ack) => ack(new Error('operation has timed out')))
  await expect(store.$ws.msgHandler({})).rejects.toThrow('实时连接未响应')
  store.state.admin.token = ''
  await expect(store.$ws.msgHandler({})).rejects.toThrow('实时连接不可用')
  // Unlike msgHandler, ask doesn't reject without a connection: it resolves after its time limit
  // with a code other than 20000.
  const question = store.$ws.ask('server', 1000)
  await vi.advanceTimersByTimeAsync(1000)
  expect((await question).code).not.toBe(20000)
})

it('what is on its way when another shop is chosen is still answered', async () => {
  await openWindow()
  let answer: Parameters<typeof emit>[2]
  // The acknowledgement is kept back, so the message stays under way while the shop changes.
  emit.mockImplementationOnce((_event, _frame, ack) => void (answer = ack))
  const sent = store.$ws.msgHandler({})
  // Connecting in openWindow may have closed an earlier socket, so counting starts here.
  close.mockClear()
  store.state.merchant.merchantId = 2
  await vi.advanceTimersByTimeAsync(1000)
  expect(close).not.toHaveBeenCalled()
  answer!(null, { code: 20000, data: 'arrived' })
  expect(await sent).toBe('arrived')
  // The old socket is closed only once its last answer has come.
  await vi.waitFor(() => expect(close).toHaveBeenCalledTimes(1))
})

it('streamed frames reach watchers without the list being copied or made reactive', async () => {
  await openWindow()
  const lists: unknown[][] = []
  const stop = watch(
    () => store.getters.getMsgList,
    ({ si_ai }) => lists.push(si_ai!),
  )
  // The pause lets the watcher run between the frames; otherwise both could be handled in one run.
  for (const content of ['一', '二']) {
    fire('msg', { conversation: 'si_ai', msg: { content_type: 10601, content } })
    await vi.advanceTimersByTimeAsync(10)
  }
  stop()
  expect(lists).toHaveLength(2)
  // Identity, not equality: both runs got the same array, so the first entry shows the second
  // message too.
  expect(lists[1]).toBe(lists[0])
  expect(lists[1]).toMatchObject([{ content: { content: '一' } }, { content: { content: '二' } }])
  // Neither the list nor a message in it may be a reactive proxy.
  expect([lists[1], lists[1]![0]].some(isReactive)).toBe(false)
})
