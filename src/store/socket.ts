import type { Socket } from 'socket.io-client'
import { computed, watch } from 'vue'
import type { ImMessage } from '@/api/ImApi'
import type { Order } from '@/api/OrderApi'
import { desktopNotify, openOwnPage } from '@/core/browser'
import { apiHost } from '@/core/environment'
import { notifyMessage, notifySuccess, notifyWarning } from '@/core/notice'
import { sleep } from '@/core/tools'
import { systemIcon } from './globalState'
import { isQueueWall, printing } from './hooks'
import type { store as consoleStore } from './index'
import { readMessage, type SocketMsgEvent } from './messages'
import { createOrderDuty } from './orderDuty'
import { reconnectWhenDropped } from './reconnect'
import { initSounds, playSound, stopSound } from './sounds'

/** The answer to every acknowledged event; 20000 is success. */
export interface SocketAck<Data = unknown> {
  code: number
  data?: Data
  msg?: string
}
/** An order as it is announced; an MP3 may come with it. */
export type OrderEvent = Order & { tts?: string }

export interface RealtimeSocket {
  /** Sends one event, at the latest when a connection exists. */
  emit(event: string, payload?: unknown): void
  /** Sends one event and waits for its acknowledgement. If none comes in time, the code is no success. */
  ask<Data>(event: string, timeLimit?: number): Promise<SocketAck<Data>>
  /** Sends a typed message and resolves with the answer's data. It rejects without a notice: show the reason. */
  msgHandler<Data = unknown>(data?: unknown, types?: string | number): Promise<Data>
}

const connectTimeout = 6000
const answerTimeout = 15_000
const statusTimeout = 6000
const noAnswer = '实时连接没有响应，请稍后重试'
const clientLoadRetryDelay = 5000
/** Sounds and notices of one kind are throttled to one in this many milliseconds. */
const throttleInterval = 500
const orderTypes = { takeout: 1, pickup: 2, facePay: 4, inStore: 3, queue: 101 }
const stalePaymentSeconds = 300
const typesWithPlainData = new Set(['1004', '3002', '3003', '3004', '3005'])
const typeWithoutData = '3001'

/** Keeps one connection to the back end while someone is signed in, and turns what it pushes into state, sounds and notices. */
export function socketPlugin(store: typeof consoleStore) {
  const { state } = store
  /** The shop whose orders this window handles, alone or in turn with others. */
  const shop = computed(() => (isQueueWall.value || !state.admin.token ? 0 : state.merchant.merchantId))

  let connection: Socket | undefined
  let connectedAs = ''
  /** The back end echoes a chat message to its sender too, who needs no notice of it. */
  const sentMessageIds = new Set<string>()
  let stopRetrying: (() => void) | undefined
  let opening: Promise<void> = Promise.resolve()

  const duty = createOrderDuty({
    takeOver() {
      if (state.merchant.orderChannel.length && state.config.notice) void playSound('order', true)
    },
    forget: (id) => void store.dispatch('merchant/setOrderChannel', { mode: 'remove', id }),
  })

  function close() {
    stopRetrying?.()
    connection?.close()
    connection = undefined
    connectedAs = ''
  }

  /** Namespace and headers of the connection. 'keep': no shop or area is chosen yet, so an earlier one stays open. */
  function connectionTarget(): { namespace: string; headers: Record<string, string> } | 'keep' | 'close' {
    const { source, mod } = state.app
    const headers: Record<string, string> = { 'X-Token': state.admin.token, 'X-Module': mod, 'X-Source': source }
    if (source === 'SYS') return { namespace: 'platform', headers }
    if (source === 'AGENT')
      return state.agent.areaId
        ? { namespace: 'platform', headers: { ...headers, 'X-Area': String(state.agent.areaId) } }
        : 'keep'
    if (source === 'MERCHANT')
      return state.merchant.merchantId
        ? { namespace: 'merchant', headers: { ...headers, 'Merchant-ID': String(state.merchant.merchantId) } }
        : 'keep'
    return 'close'
  }

  const startSounds = () =>
    void initSounds(state.config.sysConfig).catch((error: unknown) => console.warn('[铃声]', error))

  function connect(): Promise<void> {
    startSounds()
    const target = state.admin.token ? connectionTarget() : 'close'
    if (target === 'keep') return opening
    if (target === 'close') {
      close()
      return opening
    }
    const key = JSON.stringify(target)
    if (key === connectedAs) return opening
    close()
    if (!('WebSocket' in window)) {
      notifyWarning('您的浏览器不支持socket')
      return opening
    }
    connectedAs = key
    opening = open(target, key)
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

  async function open({ namespace, headers }: { namespace: string; headers: Record<string, string> }, key: string) {
    const client = await loadClient(key)
    // Meanwhile another shop may have been chosen, or the user signed out.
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
        if (!isQueueWall.value) notifyWarning('实时连接已断开，正在重新连接，期间收不到新订单提醒')
      },
      restored() {
        if (!isQueueWall.value) notifySuccess('实时连接已恢复，请查看期间是否有新订单')
      },
    })
    socket.on('connect', () => console.log('[ws] connect'))
    socket.on('connect_error', (error: Error) => console.warn('[ws] connect_error', error.message))
    for (const event of ['reconnect_error', 'reconnect_failed', 'error'] as const)
      socket.io.on(event as 'reconnect_error', (error?: Error) => console.warn(`[ws] ${event}`, error?.message))
    socket.on('order', receiveOrder)
    socket.on('accept', (id: number) => void leaveChannel(id, 1000, 'accept'))
    socket.on('refund', (id: number) => void leaveChannel(id, 6000, 'refund'))
    socket.on('reminder', () => {
      if (mayRing() && !state.merchant.orderChannel.length) void playSound('reminder')
    })
    socket.on('msg', (event: SocketMsgEvent) => void receiveMessage(event))
    socket.on('tts', (speech: string) => {
      if (speech && maySpeak()) void playSound(speechAddress(speech))
    })
  }

  const speechAddress = (speech: string) => `data:audio/mp3;base64,${speech}`
  /** Only one window of a shop plays speech, or the voices would overlap. */
  const maySpeak = () => isQueueWall.value || !state.merchant.merchantId || duty.held
  const mayRing = () => state.config.notice && !isQueueWall.value && maySpeak()

  const throttled = new Map<string, (() => void) | undefined>()
  /** Runs the first call of a burst at once and the last one at its end; running all would block the page. */
  function throttle(kind: string, run: () => void) {
    if (throttled.has(kind)) return void throttled.set(kind, run)
    throttled.set(kind, undefined)
    run()
    setTimeout(() => {
      const newest = throttled.get(kind)
      throttled.delete(kind)
      if (newest) throttle(kind, newest)
    }, throttleInterval)
  }

  function receiveOrder(order: OrderEvent | null) {
    const { merchantId, orderChannel } = state.merchant
    const { notice } = state.config
    if (!order?.id || (!merchantId && !notice)) return
    if (merchantId && order.merchant_id !== merchantId) return
    const paidLongAgo = order.pay_at + stalePaymentSeconds < Date.now() / 1000
    if (
      [orderTypes.takeout, orderTypes.pickup, orderTypes.facePay].includes(order.types) &&
      order.is_scheduled !== 1 &&
      paidLongAgo
    )
      return

    const announced = order.channel !== 0 && (!Number(order.source) || Number(order.source) === 4)
    const isNew = (order.types !== orderTypes.queue || order.status === 1) && !orderChannel.includes(order.id)
    if (isNew) {
      void store.dispatch('merchant/setOrderChannel', { mode: 'add', id: order.id })
      if (mayRing() && announced)
        throttle(
          'notice',
          () =>
            void desktopNotify('新订单来啦~', {
              body: `您有新的订单，赶紧处理吧，订单号${order.order_number}`,
              icon: systemIcon(),
              tag: 'order',
            }),
        )
      if (merchantId) {
        if (
          (order.types === orderTypes.facePay && order.status === 5) ||
          (order.types === orderTypes.inStore && [3, 8].includes(order.status))
        )
          rememberFacePayment(order)
        if (duty.held) void printAndAccept(order, announced)
      }
    }
    if (merchantId) followTablesAndQueues(order, isNew)
    if (order.tts && maySpeak() && (notice || isQueueWall.value))
      throttle('sound', () => void playSound(speechAddress(order.tts!)))
    else if (mayRing() && state.merchant.orderChannel.length && announced && order.status !== 8) {
      const loop =
        (state.app.source === 'MERCHANT' && order.types === orderTypes.takeout) || order.types === orderTypes.pickup
      throttle('sound', () => {
        if (state.merchant.orderChannel.length) void playSound('order', loop)
      })
    }
  }

  function rememberFacePayment({ order_number, status, types, pay_at }: OrderEvent) {
    void store.dispatch('merchant/setFPayOrder', { order_number, status, types, time: Date.now(), pay_at })
  }

  async function printAndAccept(order: OrderEvent, announced: boolean) {
    if (!printing.printOrderTicket) return
    try {
      await printing.printOrderTicket({ order, handle: false })
    } catch (reason) {
      const text = reason instanceof Error ? reason.message : String(reason ?? '')
      if (text && announced) throttle(text, () => notifyWarning(`${text}，请手动确认订单`))
      return
    }
    const channel = await store.dispatch('merchant/setOrderChannel', { mode: 'remove', id: order.id })
    duty.broadcastHandled({ shop: order.merchant_id, id: order.id })
    if (!announced) return
    throttle('accepted', () => notifySuccess('您有新的订单，系统已为您自动接单'))
    if (!channel.length) void playSound('accept')
  }

  function followTablesAndQueues(order: OrderEvent, isNew: boolean) {
    if (order.types === orderTypes.queue && order.type_number) {
      const number = String(order.type_number)
      if (order.status > 1) void store.dispatch('merchant/setQueueCall', number)
      void store.dispatch('merchant/setQueueRefresh', number)
    } else if (order.table?.id) {
      void store.dispatch('merchant/setTableOrder', {
        order_number: order.order_number,
        status: order.status,
        table_id: order.table.id,
      })
    } else if (order.types === orderTypes.inStore && !isNew) rememberFacePayment(order)
  }

  async function leaveChannel(id: number, wait: number, sound: 'accept' | 'refund') {
    if (!state.config.notice) return
    await sleep(wait)
    const channel = await store.dispatch('merchant/setOrderChannel', { mode: 'remove', id })
    if (mayRing() && (sound === 'accept' || !channel.length)) void playSound(sound)
  }

  async function receiveMessage(event: SocketMsgEvent | null) {
    if (!event?.msg) return
    const message = readMessage(event)
    const { conversation, url } = event
    if (conversation) {
      // Append in place: a streamed AI reply has thousands of frames, and copying the list for each is quadratic.
      const messages = state.im.getMsgList[conversation] ?? []
      messages.push(message.record as ImMessage)
      store.commit('im/SET_GET_MSG_LIST', { [conversation]: messages })
      const { showScreenCompanion, screenCompanionOptions } = state.settings
      const isOpen = showScreenCompanion && screenCompanionOptions.conversationId === conversation
      if (message.isFrame || isOpen || location.href.includes('/message/index')) return
    }
    if (message.isReceipt || isQueueWall.value || sentMessageIds.has(message.record.client_msg_id)) return
    const title = message.record.sender_names || '您有一条新消息'
    const html = await message.html().catch(() => undefined)
    notifyMessage({
      type: conversation ? 'info' : 'warning',
      title,
      text: message.preview,
      html,
      open() {
        if (conversation)
          void store.dispatch('settings/changeSetting', {
            key: 'screenCompanionOptions',
            value: { conversationId: conversation },
          })
        else if (url) openOwnPage(url)
      },
    })
    if (!conversation)
      void desktopNotify(title, {
        body: message.text,
        icon: systemIcon(),
        tag: 'msg',
        data: { url },
      })
  }

  /** The socket buffers events that are sent before it is connected. */
  async function ensureConnection(): Promise<Socket | undefined> {
    if (!connection?.connected) await connect()
    return connection
  }

  store.$ws = {
    emit: (event, payload) =>
      void ensureConnection().then((socket) =>
        payload === undefined ? socket?.emit(event) : socket?.emit(event, payload),
      ),
    ask: (event, timeLimit = statusTimeout) =>
      new Promise((resolve) => {
        store.$ws.emit(event, resolve)
        setTimeout(() => resolve({ code: 0, msg: noAnswer }), timeLimit)
      }),
    async msgHandler<Data>(data?: unknown, types: string | number = '1003') {
      const frame: { types: string | number; data?: unknown } = { types }
      if (typesWithPlainData.has(String(types))) frame.data = data
      else if (String(types) !== typeWithoutData) frame.data = JSON.stringify(data)
      const socket = await ensureConnection()
      if (!socket) throw new Error('实时连接不可用，请稍后重试')
      const sentId = (data as Partial<ImMessage> | undefined)?.client_msg_id
      if (sentId) sentMessageIds.add(sentId)
      // With a time limit the socket also takes the frame out of its buffer, so a failed one never goes out later.
      const answer = await new Promise<SocketAck<Data>>((resolve, reject) => {
        socket
          .timeout(answerTimeout)
          .emit('msg', frame, (error: Error | null, ack: SocketAck<Data>) =>
            error ? reject(new Error(noAnswer)) : resolve(ack),
          )
      })
      if (answer.code !== 20000) throw new Error(answer.msg || 'Error')
      return answer.data as Data
    },
  }

  // On the first start the storage settings, which locate the sound files, arrive after connecting.
  watch(
    () => state.config.sysConfig.storage,
    () => {
      if (state.admin.token) startSounds()
    },
  )
  watch(
    () => state.admin.token,
    (token) => (token ? void connect() : close()),
    { immediate: true },
  )
  watch(
    () => [state.merchant.merchantId, state.agent.areaId],
    () => void connect(),
    { immediate: true },
  )
  watch(
    shop,
    (merchantId) => {
      duty.claim(merchantId)
      if (merchantId) printing.loadLocalPrinters?.().catch(() => {})
    },
    { immediate: true },
  )
  // Synchronous, so that the sound played after the last order's removal isn't stopped along with the ring.
  watch(
    () => state.merchant.orderChannel.length,
    (ringing) => {
      if (!ringing) stopSound()
    },
    { flush: 'sync' },
  )
}
