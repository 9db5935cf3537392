import type { Socket } from 'socket.io-client'
import { watch } from 'vue'
import type { ImMessage } from '@/api/ImApi'
import type { Order } from '@/api/OrderApi'
import {
  announceConnectedAgain,
  connectionCount,
  heardPeriod,
  isConnectionLost,
  NoAnswerError,
} from '@/core/connection'
import { apiHost } from '@/core/environment'
import { notifyLasting, notifySuccess, notifyWarning } from '@/core/notice'
import { responseCodes } from '@/core/request'
import { sleep } from '@/core/tools'
import type { store as consoleStore } from './index'
import type { SocketMsgEvent } from './messages'
import { isQueueWall } from './ownWindow'
import { reconnectWhenDropped } from './reconnect'

/** The answer to every acknowledged event; 20000 is success. */
export interface SocketAck<Data = unknown> {
  code: number
  data?: Data
  msg?: string
}
/** An order as it is announced; an MP3 may come with it. */
export type OrderEvent = Order & { tts?: string }

/** What the back end pushes, with its payload. */
export interface PushedEvents {
  order: OrderEvent | null
  /** The order's id. */
  accept: number
  /** The order's id. */
  refund: number
  reminder: unknown
  msg: SocketMsgEvent | null
  /** An MP3 as Base64. */
  tts: string
}
const pushedEvents = ['order', 'accept', 'refund', 'reminder', 'msg', 'tts'] as const

export interface RealtimeSocket {
  /** Hears what the back end pushes, over every connection to come. */
  on<Event extends keyof PushedEvents>(event: Event, listener: (payload: PushedEvents[Event]) => void): void
  /** Sends one event, at the latest when a connection exists. */
  emit(event: string, payload?: unknown): void
  /** Sends one event and waits for its acknowledgement. If none comes in time, the code is no success. */
  ask<Data>(event: string, timeLimit?: number): Promise<SocketAck<Data>>
  /** Sends a typed message and resolves with the answer's data. It rejects without a notice: show the reason. */
  msgHandler<Data = unknown>(data?: unknown, types?: string | number): Promise<Data>
  /** Whether this window has sent the message. */
  hasSent(message: Pick<ImMessage, 'client_msg_id'>): boolean
}

const connectTimeout = 6000
/** A first connection that takes longer is like one that was lost. */
const longestStart = 5000
const answerTimeout = 15_000
const statusTimeout = 6000
const noAnswer = '实时连接未响应，请稍后重试'
const clientLoadRetryDelay = 5000
const typesWithPlainData = new Set(['1004', '3002', '3003', '3004', '3005'])
const typeWithoutData = '3001'

interface Target {
  namespace: string
  /** The shop or area whose events come. */
  side: Record<string, string>
}

/** Keeps one connection to the back end while someone is signed in, and announces what it pushes. */
export function socketPlugin(store: typeof consoleStore) {
  const { state } = store
  const listeners = Object.fromEntries(pushedEvents.map((event) => [event, []])) as unknown as {
    [Event in keyof PushedEvents]: ((payload: PushedEvents[Event]) => void)[]
  }

  let connection: Socket | undefined
  let connectedAs = ''
  const sentMessageIds = new Set<string>()
  let stopRetrying: (() => void) | undefined
  let closeLossNotice: (() => void) | undefined
  let opening: Promise<void> = Promise.resolve()
  /** Every message so far has its answer, or has failed. */
  let answered: Promise<unknown> = Promise.resolve()
  /** Former connections whose messages are still on their way. */
  const leaving = new Set<Socket>()
  /** The shop or area whose events come. Up to `startsUntil` (ms) a connection is its first, before which nothing was missed. */
  let heard = { side: '', startsUntil: 0 }

  function announce<Event extends keyof PushedEvents>(event: Event, payload: PushedEvents[Event]) {
    for (const listener of listeners[event]) listener(payload)
  }

  function endLoss() {
    isConnectionLost.value = false
    closeLossNotice?.()
    closeLossNotice = undefined
  }

  function close() {
    stopRetrying?.()
    endLoss()
    connection?.close()
    connection = undefined
    connectedAs = ''
    heardPeriod.value = undefined
  }

  /** For another shop or area. What is being sent in the former one still arrives there. */
  function leave() {
    const former = connection
    connection = undefined
    close()
    if (!former) return
    former.off()
    leaving.add(former)
    void answered.then(() => {
      former.close()
      leaving.delete(former)
    })
  }

  /** 'keep': no shop or area is chosen yet, so an earlier connection stays open. */
  function connectionTarget(): Target | 'keep' | 'close' {
    const { source } = state.app
    if (source === 'SYS') return { namespace: 'platform', side: {} }
    if (source === 'AGENT')
      return state.agent.areaId ? { namespace: 'platform', side: { 'X-Area': String(state.agent.areaId) } } : 'keep'
    if (source === 'MERCHANT')
      return state.merchant.merchantId
        ? { namespace: 'merchant', side: { 'Merchant-ID': String(state.merchant.merchantId) } }
        : 'keep'
    return 'close'
  }

  function connect(): Promise<void> {
    const target = state.admin.token ? connectionTarget() : 'close'
    if (target === 'keep') return opening
    if (target === 'close') {
      close()
      return opening
    }
    const { source, mod } = state.app
    const headers = { 'X-Token': state.admin.token, 'X-Module': mod, 'X-Source': source, ...target.side }
    const key = JSON.stringify([target.namespace, headers])
    if (key === connectedAs) return opening
    leave()
    if (!('WebSocket' in window)) {
      notifyWarning('您的浏览器不支持socket')
      return opening
    }
    connectedAs = key
    const side = JSON.stringify([target.namespace, target.side])
    if (heard.side !== side) heard = { side, startsUntil: Date.now() + longestStart }
    opening = open(target, headers, key)
    return opening
  }

  /** Retries the download of the socket library: without it no order arrives. */
  async function loadClient(key: string) {
    while (connectedAs === key) {
      const client = await import('socket.io-client').catch(() => undefined)
      if (client) return client
      await sleep(clientLoadRetryDelay)
    }
  }

  async function open({ namespace }: Target, headers: Record<string, string>, key: string) {
    const client = await loadClient(key)
    // Another shop was chosen, or the user signed out, while the library loaded.
    if (!client || connectedAs !== key) return
    const socket = client.io(`${apiHost()}/${namespace}`, {
      path: '/ws',
      transports: ['polling', 'websocket'],
      extraHeaders: headers,
      timeout: connectTimeout,
      forceNew: true,
    })
    connection = socket
    stopRetrying = reconnectWhenDropped(socket, {
      lost() {
        isConnectionLost.value = true
        if (isQueueWall.value) return
        closeLossNotice = notifyLasting('实时连接已断开，正在重新连接，期间收不到新订单提醒')
        void store.dispatch('admin/checkSignIn')
      },
      restored() {
        endLoss()
        if (!isQueueWall.value) notifySuccess('实时连接已恢复')
      },
    })
    socket.on('connect', () => {
      console.log('[ws] connect')
      connectionCount.value++
      const now = Date.now()
      heardPeriod.value = { since: now, until: now }
      if (now > heard.startsUntil) announceConnectedAgain()
      heard.startsUntil = 0
    })
    socket.on('connect_error', (error: Error) => console.warn('[ws] connect_error', error.message))
    for (const event of ['reconnect_error', 'reconnect_failed', 'error'] as const)
      socket.io.on(event as 'reconnect_error', (error?: Error) => console.warn(`[ws] ${event}`, error?.message))
    // A network that fails silently is noticed late: until the last sign of life nothing was missed.
    socket.io.on('ping', () => {
      if (heardPeriod.value && socket === connection) heardPeriod.value = { ...heardPeriod.value, until: Date.now() }
    })
    for (const event of pushedEvents) socket.on(event as string, (payload) => announce(event, payload))
  }

  /** The socket buffers events that are sent before it is connected. */
  async function ensureConnection(): Promise<Socket | undefined> {
    if (!connection?.connected) await connect()
    return connection
  }

  async function send<Data>(data: unknown, types: string | number): Promise<Data> {
    const frame: { types: string | number; data?: unknown } = { types }
    if (typesWithPlainData.has(String(types))) frame.data = data
    else if (String(types) !== typeWithoutData) frame.data = JSON.stringify(data)
    const socket = await ensureConnection()
    if (!socket) throw new Error(connectionTarget() === 'keep' ? '请先选择商户或区域' : '实时连接不可用，请稍后重试')
    const sentId = (data as Partial<ImMessage> | undefined)?.client_msg_id
    if (sentId) sentMessageIds.add(sentId)
    // With a time limit the socket also takes the frame out of its buffer, so a failed one never goes out later.
    const answer = await new Promise<SocketAck<Data>>((resolve, reject) => {
      socket
        .timeout(answerTimeout)
        .emit('msg', frame, (error: Error | null, ack: SocketAck<Data>) =>
          error ? reject(new NoAnswerError(noAnswer)) : resolve(ack),
        )
    })
    if (answer.code !== responseCodes.success) throw new Error(answer.msg || 'Error')
    return answer.data as Data
  }

  store.$ws = {
    on: (event, listener) => void listeners[event].push(listener),
    emit: (event, payload) =>
      void ensureConnection().then((socket) =>
        payload === undefined ? socket?.emit(event) : socket?.emit(event, payload),
      ),
    ask: (event, timeLimit = statusTimeout) =>
      new Promise((resolve) => {
        store.$ws.emit(event, resolve)
        setTimeout(() => resolve({ code: 0, msg: noAnswer }), timeLimit)
      }),
    msgHandler<Data>(data?: unknown, types: string | number = '1003') {
      const answer = send<Data>(data, types)
      answered = Promise.allSettled([answered, answer]).then(() => {})
      return answer
    },
    hasSent: ({ client_msg_id }) => sentMessageIds.has(client_msg_id),
  }

  watch(
    () => state.admin.token,
    (token) => {
      if (token) return void connect()
      close()
      for (const former of leaving) former.close()
      heard = { side: '', startsUntil: 0 }
    },
    { immediate: true },
  )
  watch(
    () => [state.merchant.merchantId, state.agent.areaId],
    () => void connect(),
    { immediate: true },
  )
}
