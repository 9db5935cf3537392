import { computed, watch } from 'vue'
import { desktopNotify } from '@/core/browser'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import { systemIcon } from '@/store/globalState'
import { isQueueWall } from '@/store/ownWindow'
import type { OrderEvent } from '@/store/socket'
import { initSounds, playSound, stopSound } from '@/store/sounds'
import { createOrderDuty } from './orderDuty'
import { acceptPrintedOrder, loadLocalPrinters, printOrderTicket } from './printing'

/** Sounds and notices of one kind are throttled to one in this many milliseconds. */
const throttleInterval = 500
const orderTypes = { takeout: 1, pickup: 2, facePay: 4, inStore: 3, queue: 101 }
const stalePaymentSeconds = 300

/** What happens when an order comes, in this order: it rings, is printed, is accepted, and falls silent. */
export function handleIncomingOrders() {
  const { state } = store
  /** The shop whose orders this window handles, alone or in turn with others. */
  const shop = computed(() => (isQueueWall.value || !state.admin.token ? 0 : state.merchant.merchantId))
  const duty = createOrderDuty({
    takeOver() {
      if (state.merchant.orderChannel.length && state.config.notice) void playSound('order', true)
    },
    forget: (id) => void silence(id),
  })
  /** Only one window of a shop plays speech, or the voices would overlap. */
  const maySpeak = () => isQueueWall.value || !state.merchant.merchantId || duty.held
  const mayRing = () => state.config.notice && !isQueueWall.value && maySpeak()
  const silence = (id: number) => store.dispatch('merchant/setOrderChannel', { mode: 'remove', id })

  function receive(order: OrderEvent | null) {
    if (!order?.id || !isOurs(order) || isStale(order)) return
    const isNew =
      (order.types !== orderTypes.queue || order.status === 1) && !state.merchant.orderChannel.includes(order.id)
    if (isNew) {
      void store.dispatch('merchant/setOrderChannel', { mode: 'add', id: order.id })
      if (mayRing() && isAnnounced(order)) showOnDesktop(order)
      if (duty.held) void printAndAccept(order)
    }
    if (state.merchant.merchantId) tellScreens(order)
    ring(order)
  }

  function isOurs({ merchant_id }: OrderEvent) {
    const { merchantId } = state.merchant
    return merchantId ? merchant_id === merchantId : state.config.notice
  }
  const isStale = ({ types, is_scheduled, pay_at }: OrderEvent) =>
    [orderTypes.takeout, orderTypes.pickup, orderTypes.facePay].includes(types) &&
    is_scheduled !== 1 &&
    pay_at + stalePaymentSeconds < Date.now() / 1000
  /** The cashier's own orders, and those that other platforms announce, come quietly. */
  const isAnnounced = ({ channel, source }: OrderEvent) => channel !== 0 && (!Number(source) || Number(source) === 4)

  const showOnDesktop = ({ order_number }: OrderEvent) =>
    throttle(
      'notice',
      () =>
        void desktopNotify('新订单来啦~', {
          body: `您有新的订单，赶紧处理吧，订单号${order_number}`,
          icon: systemIcon(),
          tag: 'order',
        }),
    )

  function ring(order: OrderEvent) {
    const { tts, types, status } = order
    if (tts && maySpeak() && (state.config.notice || isQueueWall.value))
      throttle('sound', () => void playSound(speechAddress(tts)))
    else if (mayRing() && state.merchant.orderChannel.length && isAnnounced(order) && status !== 8) {
      const loop = (state.app.source === 'MERCHANT' && types === orderTypes.takeout) || types === orderTypes.pickup
      throttle('sound', () => {
        if (state.merchant.orderChannel.length) void playSound('order', loop)
      })
    }
  }

  /** An order that isn't printed or accepted rings on until somebody handles it. */
  async function printAndAccept(order: OrderEvent) {
    try {
      await printOrderTicket({ order, handle: false })
      await acceptPrintedOrder(order)
    } catch (reason) {
      const text = reason instanceof Error ? reason.message : String(reason ?? '')
      if (text && isAnnounced(order)) throttle(text, () => notifyWarning(`${text}，请手动确认订单`))
      return
    }
    const ringing = await silence(order.id)
    duty.broadcastHandled({ shop: order.merchant_id, id: order.id })
    if (!isAnnounced(order)) return
    throttle('accepted', () => notifySuccess('您有新的订单，系统已为您自动接单'))
    if (!ringing.length) void playSound('accept')
  }

  /** The cashier waits for payments; boards and the wall follow tables and queues. */
  function tellScreens({ types, status, order_number, type_number, pay_at, table }: OrderEvent) {
    // Also of an order that rings already: the cashier that has it open waits for its payment.
    if ([orderTypes.facePay, orderTypes.inStore].includes(types))
      void store.dispatch('merchant/setFPayOrder', { order_number, status, types, time: Date.now(), pay_at })
    if (types === orderTypes.queue && type_number) {
      const number = String(type_number)
      if (status > 1) void store.dispatch('merchant/setQueueCall', number)
      void store.dispatch('merchant/setQueueRefresh', number)
    } else if (table?.id) void store.dispatch('merchant/setTableOrder', { order_number, status, table_id: table.id })
  }

  /** Somebody else accepted the order or gave its money back. */
  async function fallSilent(id: number, wait: number, sound: 'accept' | 'refund') {
    if (!state.config.notice) return
    await sleep(wait)
    const ringing = await silence(id)
    if (mayRing() && (sound === 'accept' || !ringing.length)) void playSound(sound)
  }

  store.$ws.on('order', receive)
  store.$ws.on('accept', (id) => void fallSilent(id, 1000, 'accept'))
  store.$ws.on('refund', (id) => void fallSilent(id, 6000, 'refund'))
  store.$ws.on('reminder', () => {
    if (mayRing() && !state.merchant.orderChannel.length) void playSound('reminder')
  })
  store.$ws.on('tts', (speech) => {
    if (speech && maySpeak()) void playSound(speechAddress(speech))
  })

  watch(
    shop,
    (merchantId) => {
      duty.claim(merchantId)
      if (merchantId) loadLocalPrinters().catch(() => {})
    },
    { immediate: true },
  )
  // On the first start the storage settings, which locate the sound files, come after the sign-in.
  watch(
    () => [state.admin.token, state.merchant.merchantId, state.agent.areaId, state.config.sysConfig.storage],
    () => {
      if (!state.admin.token) return
      void initSounds(state.config.sysConfig).catch((error: unknown) => console.warn('[铃声]', error))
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

const speechAddress = (speech: string) => `data:audio/mp3;base64,${speech}`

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
