import { computed, watch } from 'vue'
import { fetchOrder, fetchOrderFilter, type Order, type OrderFilter } from '@/api/OrderApi'
import { ClientChannel } from '@/api/codes/channel'
import { Flag } from '@/api/codes/flag'
import { OrderStatus, OrderType } from '@/api/codes/order'
import { desktopNotify } from '@/core/browser'
import { connectionCount, heardUntil, isConnectionLost, onConnectedAgain } from '@/core/connection'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { RequestError } from '@/core/request'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import { systemIcon } from '@/store/globalState'
import { announceOrderNews, onHandledElsewhere, orderHandled } from '@/store/orderNews'
import { isQueueWall } from '@/store/ownWindow'
import type { OrderEvent } from '@/store/socket'
import { initSounds, onSoundOver, playSound, stopSound } from '@/store/sounds'
import { createOrderDuty } from './orderDuty'
import { acceptPrintedOrder, loadLocalPrinters, printOrderTicket } from './printing'
import { leaveToReload, takeFromReload } from './reloadedWindow'

// What happens when an order comes, from top to bottom: it rings, is printed, is accepted, and falls silent.

/** Sounds and notices of one kind are throttled to one in this many milliseconds. */
const throttleInterval = 500
/** Awaiting payment, cancelled, or paying just now. */
const withoutWork = [
  OrderStatus.toPay,
  OrderStatus.cancelledByCustomer,
  OrderStatus.cancelledByShop,
  OrderStatus.paymentTimedOut,
  OrderStatus.paying,
]
/** The `status` of a queue's number until it is called. */
const waitsInQueue = 1
/** In seconds. The clocks of shop and server may differ by as much. */
const stalePaymentSeconds = 300
/** In seconds. An order comes when it is paid, which may be so long after it was placed. */
const longestPayment = 3600
/** In seconds. A scheduled order comes so long before it is due, at most, whenever it was placed. */
const longestNotice = 7200
const ordersPerRead = 100
/** In milliseconds: the other windows may hear sooner that an order was handled than that it came. */
const forgetDelay = 1000
const readAgainDelay = { first: 2000, longest: 60_000 }

/** Of the windows that show a shop, one handles its orders. */
let duty: ReturnType<typeof createOrderDuty>
/** Every order that has come here, and those that this window has printed or is printing and accepting right now. */
const known = new Set<number>()
const printed = new Set<number>()
const inHand = new Set<number>()
/** Those that ring until somebody handles them. The others are heard once. */
const insistent = new Set<number>()
/** Accepted on a phone, and left to another window's printer. It may have gone since. */
const leftToPrint = new Set<number>()
/** Told to be accepted. An answer that was under way may still call them waiting. */
const accepted = new Set<number>()
/** Since when (ms) orders of each shop may have been missed, until they were read. */
const missedSince = new Map<number, number>()
const earliestMissed = (shop: number, since: number) => Math.min(missedSince.get(shop) ?? Infinity, since)
/** What rang in each shop until another one was chosen. */
const leftRinging = new Map<number, readonly number[]>()
/** When (ms) this window first showed each shop. Nobody expects it to handle what came earlier. */
const openedAt = new Map<number, number>()

export function handleIncomingOrders() {
  duty = createOrderDuty(() => {
    void printWhatIsLeft()
    if (!store.state.merchant.orderChannel.length) return
    ringOn()
    void settleRinging()
  })
  onSoundOver(ringOn)
  onHandledElsewhere(async ({ shop, id }) => {
    await sleep(forgetDelay)
    if (shop === store.state.merchant.merchantId) void silence(id)
  })

  store.$ws.on('order', receive)
  store.$ws.on('accept', (id) => {
    accepted.add(id)
    announceOrderNews(id)
    void fallSilent(id, 1000, 'accept')
  })
  store.$ws.on('refund', (id) => {
    announceOrderNews(id)
    void fallSilent(id, 6000, 'refund')
  })
  store.$ws.on('reminder', () => {
    if (mayRing() && !store.state.merchant.orderChannel.length) void playSound('reminder')
  })
  store.$ws.on('tts', (speech) => {
    if (speech && maySpeak()) void playSound(speechAddress(speech))
  })
  onConnectedAgain((downSince) => void catchUp(downSince))

  const chosenShop = () => store.state.merchant.merchantId
  watch(
    chosenShop,
    (shop, left) => {
      if (!openedAt.has(shop)) openedAt.set(shop, Date.now())
      if (left !== undefined) leaveShop(left)
    },
    { immediate: true, flush: 'sync' },
  )
  watch(chosenShop, returnToShop)
  goOnAfterReload()

  /** The shop whose orders this window handles, alone or in turn with others. Without a connection another one does. */
  const shop = computed(() =>
    isQueueWall.value || !store.state.admin.token || isConnectionLost.value ? 0 : store.state.merchant.merchantId,
  )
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
    () => [
      store.state.admin.token,
      store.state.merchant.merchantId,
      store.state.agent.areaId,
      store.state.config.sysConfig.storage,
    ],
    () => {
      if (!store.state.admin.token) return
      void initSounds(store.state.config.sysConfig).catch((error: unknown) => console.warn('[铃声]', error))
    },
    { immediate: true },
  )
  // Synchronous, so that the sound played after the last order's removal isn't stopped along with the ring. An order that
  // was only heard once may stay there for long.
  watch(
    () => store.state.merchant.orderChannel.length && (hasInsistent() ? 2 : 1),
    (ringing, before) => {
      if (ringing < before) stopSound()
    },
    { flush: 'sync' },
  )
}

/** A reloaded window takes up what came while it was away. What rang in it rings on. */
function goOnAfterReload() {
  // The wall would take it away from the window that handles orders.
  const left = isQueueWall.value ? undefined : takeFromReload(store.state.merchant.merchantId)
  if (left) {
    openedAt.set(left.shop, left.openedAt)
    // A restart may lead to the choice of shops before there is a connection.
    missedSince.set(left.shop, left.heardUntil)
    for (const id of left.known) known.add(id)
    for (const id of left.printed) printed.add(id)
    for (const id of left.ringing) {
      insistent.add(id)
      void store.dispatch('merchant/setOrderChannel', { mode: 'add', id })
    }
    watch(connectionCount, () => void catchUp(left.heardUntil), { once: true })
  }
  window.addEventListener('pagehide', () => {
    const { merchantId } = store.state.merchant
    if (!merchantId || isQueueWall.value) return
    const handover = {
      shop: merchantId,
      openedAt: openedAt.get(merchantId)!,
      heardUntil: earliestMissed(merchantId, left && !connectionCount.value ? left.heardUntil : heardUntil.value),
      known: [...known],
      printed: [...printed],
      ringing: store.state.merchant.orderChannel.filter((id) => insistent.has(id)),
    }
    // Without a connection nobody has the duty.
    const isOnDuty = duty.held || isConnectionLost.value
    leaveToReload(handover, isOnDuty && store.state.app.source === 'MERCHANT')
  })
}

/** Whoever works for shops goes from one to another, or to the choice between them. Operators only look into them. */
function leaveShop(shop: number) {
  if (store.state.app.source !== 'MERCHANT') return
  const { orderChannel } = store.state.merchant
  if (shop) {
    leftRinging.set(
      shop,
      orderChannel.filter((id) => insistent.has(id)),
    )
    missedSince.set(shop, earliestMissed(shop, Date.now()))
  } else {
    // Heard while no shop was chosen, and handled by none.
    for (const id of orderChannel) known.delete(id)
  }
}
function returnToShop(shop: number) {
  for (const id of leftRinging.get(shop) ?? []) void store.dispatch('merchant/setOrderChannel', { mode: 'add', id })
  leftRinging.delete(shop)
  if (missedSince.has(shop)) void catchUp(Date.now())
}

function receive(order: OrderEvent | null) {
  if (!order?.id) return
  announceOrderNews(order.id, order.order_number)
  if (isOurs(order) && !isStale(order)) take(order)
}

function take(order: OrderEvent, wasPrinted = false) {
  known.add(order.id)
  if (isAnnounced(order) && ringsOn(order)) insistent.add(order.id)
  const isNew = (order.types !== OrderType.queue || order.status === waitsInQueue) && !isRinging(order.id)
  if (isNew) {
    void store.dispatch('merchant/setOrderChannel', { mode: 'add', id: order.id })
    if (mayRing() && isAnnounced(order)) showOnDesktop(order)
    if (duty.held) void printAndAccept(order, wasPrinted)
  }
  if (store.state.merchant.merchantId) tellScreens(order)
  ring(order)
}

const isRinging = (id: number) => store.state.merchant.orderChannel.includes(id)
const hasInsistent = () => store.state.merchant.orderChannel.some((id) => insistent.has(id))
/** A platform operator hears of every shop. */
function isOurs({ merchant_id }: OrderEvent) {
  const { merchantId } = store.state.merchant
  return merchantId ? merchant_id === merchantId : store.state.config.notice
}
const isStale = ({ types, is_scheduled, pay_at }: OrderEvent) =>
  [OrderType.takeout, OrderType.pickup, OrderType.facePay].includes(types) &&
  is_scheduled !== Flag.on &&
  pay_at + stalePaymentSeconds < Date.now() / 1000
/** Besides none at all. */
const announcedSource = 4
/** The cashier's own orders, and those that other platforms announce, come quietly. */
const isAnnounced = ({ channel, source }: OrderEvent) =>
  channel !== ClientChannel.cashier && (!Number(source) || Number(source) === announcedSource)

const ringsOn = ({ types }: OrderEvent) =>
  (store.state.app.source === 'MERCHANT' && types === OrderType.takeout) || types === OrderType.pickup

/** Only one window of a shop plays speech, or the voices would overlap. */
const maySpeak = () => isQueueWall.value || !store.state.merchant.merchantId || duty.held
const mayRing = () => store.state.config.notice && !isQueueWall.value && maySpeak()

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
  const { tts, status } = order
  if (tts && maySpeak() && (store.state.config.notice || isQueueWall.value))
    throttle('sound', () => void playSound(speechAddress(tts)))
  else if (
    mayRing() &&
    store.state.merchant.orderChannel.length &&
    isAnnounced(order) &&
    status !== OrderStatus.completed
  ) {
    throttle('sound', () => {
      // It may have been accepted by now: nobody would end its ring.
      if (store.state.merchant.orderChannel.length) void playSound('order', ringsOn(order) && isRinging(order.id))
    })
  }
}
/** Of several orders one may be accepted, or somebody pays meanwhile: the shop's others still wait. */
function ringOn() {
  if (store.state.merchant.merchantId && mayRing() && hasInsistent()) void playSound('order', true)
}
const speechAddress = (speech: string) => `data:audio/mp3;base64,${speech}`

/** An order that isn't printed or accepted rings on until somebody handles it. */
async function printAndAccept(order: OrderEvent, wasPrinted: boolean) {
  if (inHand.has(order.id)) return
  inHand.add(order.id)
  let problem = ''
  try {
    if (!wasPrinted) await print(order)
    if (!(await acceptPrintedOrder(order))) problem = '新订单已打印'
  } catch (reason) {
    problem = reason instanceof Error ? reason.message : String(reason)
  } finally {
    inHand.delete(order.id)
  }
  if (problem) {
    if (isAnnounced(order)) throttle(problem, () => notifyWarning(`${problem}，请手动确认订单`))
    return
  }
  orderHandled(order.id, order.merchant_id)
  if (!isAnnounced(order)) return
  throttle('accepted', () => notifySuccess('您有新的订单，系统已为您自动接单'))
  if (!store.state.merchant.orderChannel.length) void playSound('accept')
}
async function print(order: OrderEvent) {
  await printOrderTicket({ order, handle: false })
  printed.add(order.id)
}

/** Boards and the wall follow tables and queues. */
function tellScreens({ types, status, order_number, type_number, table }: OrderEvent) {
  if (types === OrderType.queue && type_number) {
    const number = String(type_number)
    if (status > waitsInQueue) void store.dispatch('merchant/setQueueCall', number)
    void store.dispatch('merchant/setQueueRefresh', number)
  } else if (table?.id) void store.dispatch('merchant/setTableOrder', { order_number, status, table_id: table.id })
}

const silence = (id: number) => store.dispatch('merchant/setOrderChannel', { mode: 'remove', id })
/** Somebody else accepted the order or gave its money back. */
async function fallSilent(id: number, wait: number, sound: 'accept' | 'refund') {
  if (!store.state.merchant.merchantId && !store.state.config.notice) return
  await sleep(wait)
  const ringing = await silence(id)
  if (mayRing() && (sound === 'accept' || !ringing.length)) void playSound(sound)
}

/** The connection is back: what came meanwhile is taken like new, and what somebody else handled falls silent. */
async function catchUp(downSince: number) {
  if (isQueueWall.value) return
  // An operator only hears of orders. Those from before the drop may be handled by now.
  const { merchantId } = store.state.merchant
  if (!merchantId) return void store.dispatch('merchant/setOrderChannel', { mode: 'clear' })
  const since = earliestMissed(merchantId, downSince)
  missedSince.set(merchantId, since)
  const orders = await untilAnswered(() => ordersSince(since))
  if (orders) missedSince.delete(merchantId)
  orders?.forEach(settle)
  await settleRinging(orders)
}

/** Reads what rings here, except what was just read. */
async function settleRinging(except: readonly Order[] = []) {
  for (const id of store.state.merchant.orderChannel.filter((one) => !except.some((order) => order.id === one))) {
    const order = (await untilAnswered(() => fetchOrder({ id }, true)))?.item
    if (order) settle(order)
  }
}

/** Does what is still to be done with an order as it stands now. */
function settle(order: Order) {
  const { id, types, status } = order
  const wasRinging = isRinging(id)
  if (!isOurs(order) || (known.has(id) && !wasRinging)) return
  known.add(id)
  const wasPrinted = printed.has(id) || order.print_num > 0
  // Nobody accepts what is eaten in the shop or paid face to face: its ticket is all there is to do.
  const wasHandled = [OrderType.takeout, OrderType.pickup].includes(types)
    ? status !== OrderStatus.toAccept || accepted.has(id)
    : wasPrinted
  if (withoutWork.includes(status)) return void silence(id)
  if (!wasHandled) {
    if (!wasRinging) take(order, wasPrinted)
    else if (duty.held) void printAndAccept(order, wasPrinted)
    return
  }
  void silence(id)
  if (!wasPrinted && !inHand.has(id)) printHandled(order)
}

/** Accepted on a phone, which has no printer. What was cooked without a ticket needs none any more. */
function printHandled(order: Order) {
  if (order.status > OrderStatus.preparing) return
  if (duty.held) print(order).catch((reason: unknown) => console.warn('[打印]', reason))
  else leftToPrint.add(order.id)
}
async function printWhatIsLeft() {
  const ids = [...leftToPrint]
  leftToPrint.clear()
  for (const id of ids) {
    const order = (await untilAnswered(() => fetchOrder({ id }, true)))?.item
    if (order && !order.print_num && isOurs(order)) printHandled(order)
  }
}

/** The shop's orders that came after this time (ms), the oldest first. */
async function ordersSince(time: number): Promise<Order[]> {
  const since = Math.max(time - stalePaymentSeconds * 1000, openedAt.get(store.state.merchant.merchantId)!)
  // The back end knows a range only by both of its ends. Its clock may be ahead.
  const range = { start: since - longestPayment * 1000, end: Date.now() + stalePaymentSeconds * 1000 }
  const placed = (await everyOrder(range)).filter(
    // What is paid after the meal may come without a time of payment.
    ({ order_time, pay_at }) => Math.max(order_time, pay_at || 0) * 1000 >= since,
  )
  const due = await everyOrder({
    status: [OrderStatus.toAccept],
    is_scheduled: 1,
    scheduled_start: since,
    scheduled_end: Date.now() + longestNotice * 1000,
  })
  return [...placed, ...due.filter(({ id }) => !placed.some((order) => order.id === id))].reverse()
}
async function everyOrder(filter: OrderFilter): Promise<Order[]> {
  const orders: Order[] = []
  for (let page = 1; ; page++) {
    const answer = await fetchOrderFilter({ ...filter, page, limit: ordersPerRead }, true)
    const items = answer?.items ?? []
    orders.push(...items)
    if (!items.length || orders.length >= (answer?.total ?? 0)) return orders
  }
}

/** Asks until there is an answer, unless that is a refusal or another shop is chosen meanwhile. */
async function untilAnswered<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  const { merchantId } = store.state.merchant
  for (let delay = readAgainDelay.first; ; delay = Math.min(delay * 2, readAgainDelay.longest)) {
    try {
      const answer = await ask()
      return merchantId === store.state.merchant.merchantId ? answer : undefined
    } catch (error) {
      if (!(error instanceof RequestError) || error.code) return undefined
      await sleep(delay)
      if (merchantId !== store.state.merchant.merchantId) return undefined
    }
  }
}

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
