import type { Socket } from 'socket.io-client'
import { computed, watch } from 'vue'
import type { ImMessage } from '@/api/ImApi'
import type { Order } from '@/api/OrderApi'
import { desktopNotify, openOwnPage } from '@/core/browser'
import { apiHost } from '@/core/environment'
import { notifyMessage, notifySuccess, notifyWarning } from '@/core/notice'
import { sleep } from '@/core/tools'
import { isQueueWall, printing } from './hooks'
import type { store as consoleStore } from './index'
import { readMessage, type SocketMsgEvent } from './messages'
import { createOrderDuty } from './orderDuty'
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
  /** Sends one event and waits for its acknowledgement. */
  ask<Data>(event: string): Promise<SocketAck<Data>>
  /** Sends a typed message and resolves with the answer's data. */
  msgHandler<Data = unknown>(data?: unknown, types?: string | number): Promise<Data>
}

const connectTimeout = 6000
const clientRetry = 5000
/** News that follow each other this fast are one burst. */
const burst = 500
const orderTypes = { takeout: 1, pickup: 2, facePay: 4, inStore: 3, queue: 101 }
const stalePayment = 300
const sentUnchanged = new Set(['1004', '3003', '3004', '3005'])

/** Keeps one connection to the back end while someone is signed in, and turns what it pushes into state, sounds and notices. */
export function socketPlugin(store: typeof consoleStore) {
  const { state } = store
  /** The shop whose orders this window handles, alone or in turn with others. */
  const shop = computed(() => (isQueueWall.value || !state.admin.token ? 0 : state.merchant.merchantId))

  let connection: Socket | undefined
  let connectedAs = ''
  let opening: Promise<void> = Promise.resolve()

  const duty = createOrderDuty({
    takeOver() {
      if (state.merchant.orderChannel.length && state.config.notice) void playSound('order', true)
    },
    forget: (id) => void store.dispatch('merchant/setOrderChannel', { mode: 'remove', id }),
  })

  function close() {
    connection?.close()
    connection = undefined
    connectedAs = ''
  }

  /** Who this window is to the back end; nothing while it has no shop or area yet, which leaves an earlier connection open. */
  function identity(): { namespace: string; headers: Record<string, string> } | 'keep' | 'close' {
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
    const who = state.admin.token ? identity() : 'close'
    if (who === 'keep') return opening
    if (who === 'close') {
      close()
      return opening
    }
    const key = JSON.stringify(who)
    if (key === connectedAs) return opening
    close()
    if (!('WebSocket' in window)) {
      notifyWarning('您的浏览器不支持socket')
      return opening
    }
    connectedAs = key
    opening = open(who, key)
    return opening
  }

  /** Without a connection no order rings, so the client is asked for until it comes. */
  async function loadClient(key: string) {
    while (connectedAs === key) {
      const client = await import('socket.io-client').catch(() => undefined)
      if (client) return client
      await sleep(clientRetry)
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
  /** Several windows that say the same are not understood. */
  const maySpeak = () => isQueueWall.value || !state.merchant.merchantId || duty.held
  const mayRing = () => state.config.notice && !isQueueWall.value && maySpeak()

  const later = new Map<string, (() => void) | undefined>()
  /** Of a burst the first is heard and seen at once and the newest at its end: all of them would hold up the page. */
  function announce(kind: string, run: () => void) {
    if (later.has(kind)) return void later.set(kind, run)
    later.set(kind, undefined)
    run()
    setTimeout(() => {
      const newest = later.get(kind)
      later.delete(kind)
      if (newest) announce(kind, newest)
    }, burst)
  }

  function receiveOrder(order: OrderEvent | null) {
    const { merchantId, orderChannel } = state.merchant
    const { notice } = state.config
    if (!order?.id || (!merchantId && !notice)) return
    if (merchantId && order.merchant_id !== merchantId) return
    const paidLongAgo = order.pay_at + stalePayment < Date.now() / 1000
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
        announce(
          'notice',
          () =>
            void desktopNotify('新订单来啦~', {
              body: `您有新的订单，赶紧处理吧，订单号${order.order_number}`,
              icon: state.config.sysConfig.sys?.sys_icon,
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
      announce('sound', () => void playSound(speechAddress(order.tts!)))
    else if (mayRing() && state.merchant.orderChannel.length && announced && order.status !== 8) {
      const loop =
        (state.app.source === 'MERCHANT' && order.types === orderTypes.takeout) || order.types === orderTypes.pickup
      announce('sound', () => {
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
      if (text && announced) announce(text, () => notifyWarning(`${text}，请手动确认订单`))
      return
    }
    const channel = await store.dispatch('merchant/setOrderChannel', { mode: 'remove', id: order.id })
    duty.tellHandled({ shop: order.merchant_id, id: order.id })
    if (!announced) return
    announce('accepted', () => notifySuccess('您有新的订单，系统已为您自动接单'))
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
      const stored = state.im.getMsgList[conversation] ?? []
      store.commit('im/SET_GET_MSG_LIST', { [conversation]: [...stored, message.record as ImMessage] })
      const { showScreenCompanion, screenCompanionOptions } = state.settings
      const isOpen = showScreenCompanion && screenCompanionOptions.conversationId === conversation
      if (message.isFrame || isOpen || location.href.includes('/message/index')) return
    }
    if (message.isReceipt || isQueueWall.value) return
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
        icon: state.config.sysConfig.sys?.sys_icon,
        tag: 'msg',
        data: { url },
      })
  }

  /** The connection, once there is one; an event sent before it is connected waits in it. */
  async function reach(): Promise<Socket | undefined> {
    if (!connection?.connected) await connect()
    return connection
  }

  store.$ws = {
    emit: (event, payload) =>
      void reach().then((socket) => (payload === undefined ? socket?.emit(event) : socket?.emit(event, payload))),
    ask: (event) =>
      new Promise((resolve) => {
        store.$ws.emit(event, resolve)
      }),
    async msgHandler<Data>(data?: unknown, types: string | number = '1003') {
      const frame: { types: string | number; data?: unknown } = { types }
      if (sentUnchanged.has(String(types))) frame.data = data
      else if (String(types) === '1003') frame.data = JSON.stringify(data)
      const socket = await reach()
      // Without a connection nobody answers; the caller's own state shows that it still waits.
      const answer = await new Promise<SocketAck<Data>>((resolve) => {
        socket?.emit('msg', frame, resolve)
      })
      if (answer.code !== 20000) throw new Error(answer.msg || 'Error')
      return answer.data as Data
    },
  }

  // The first start knows where the sounds lie only after it has connected.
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
  // At once, so that a sound that follows the last order's removal isn't stopped with the ring.
  watch(
    () => state.merchant.orderChannel.length,
    (ringing) => {
      if (!ringing) stopSound()
    },
    { flush: 'sync' },
  )
}
