import { computed, watch } from 'vue'
import type { Order } from '@/api/OrderApi'
import { OrderStatus, OrderType } from '@/api/codes/order'
import { desktopNotify } from '@/core/browser'
import { ownComputer, thisComputer } from '@/core/computer'
import { heardPeriod, onConnectedAgain } from '@/core/connection'
import { notifyLasting, notifySuccess, notifyWarning } from '@/core/notice'
import { onEveryRefusal } from '@/core/refusals'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import { systemIcon } from '@/store/globalState'
import { announceOrderNews, orderHooks } from '@/store/orderNews'
import { isQueueWall } from '@/store/ownWindow'
import type { OrderEvent } from '@/store/socket'
import { initSounds, onSoundOver, onUnnoticedRing, playSound, stopSound } from '@/store/sounds'
import { loadLocalPrinters, ticketHooks } from '../printing'
import { acceptsByItself, continueAutomatic, isAutomatic, isShopStaff } from '../printing/automation'
import { ticketPrinters } from '../printing/ticketPrinters'
import { openOrderDesk, type OrderDesk, type ShopSignals, type UnprintedTickets } from './orderDesk'
import { openedShops, type OrderRecord } from './orderBook'
import { isAnnounced, isStale } from './orderRules'
import { heardOrders, shopOrders } from './orderSource'
import { missTicket, offerPrinting } from './printingOffer'

/** Sounds and notices of one kind are throttled to one in this many milliseconds. */
const throttleInterval = 500
/** In milliseconds: so long an order rings after the news that it was accepted or refunded. */
const lastRing = { accept: 1000, refund: 6000 }
/** The `status` of a queue's number until it is called. */
const waitsInQueue = 1

/** Handles the orders of the shop that this window shows. */
let desk: OrderDesk | undefined
let isRinging = false

/** Only one window of a shop speaks, or the voices would overlap. */
const maySpeak = () => isQueueWall.value || !!desk?.isOnDuty
const mayRing = () => store.state.config.notice && !!desk?.isOnDuty

/** Joins the orders that are pushed with the desk that handles them, and with what people see and hear of them. */
export function handleOrders() {
  store.$ws.on('order', receive)
  store.$ws.on('accept', async (id) => {
    const shop = desk
    announceOrderNews(id)
    await sleep(lastRing.accept)
    shop?.handled(id)
    if (mayRing()) void playSound('accept')
  })
  store.$ws.on('refund', async (id) => {
    const shop = desk
    announceOrderNews(id)
    await sleep(lastRing.refund)
    await shop?.refunded(id)
    if (mayRing() && !isRinging) void playSound('refund')
  })
  store.$ws.on('reminder', () => {
    if (mayRing() && !isRinging) void playSound('reminder')
  })
  store.$ws.on('tts', (speech) => {
    if (speech && maySpeak()) speak(speech)
  })

  orderHooks.handled = (id) => desk?.handled(id)
  orderHooks.pause = (id) => desk?.pause(id)
  orderHooks.resume = (id) => desk?.resume(id)
  ticketHooks.printed = (order, printer) => desk?.printed(order, printer)
  ticketHooks.owingPrinters = () => desk?.owingPrinters() ?? []

  /** None before the sign-in. The wall would take the orders away from a window that handles them. */
  const shop = computed(() =>
    store.state.admin.token && !isQueueWall.value ? store.state.merchant.merchantId : undefined,
  )
  watch([shop, isWorkingHere], () => openDesk(shop.value), { immediate: true })
  offerPrinting((order) => desk?.printToo(order))
  const { merchant } = store.state
  watch([heardPeriod, () => merchant.printerList, () => merchant.automaticShops, () => merchant.automaticOrder], hear)
  onEveryRefusal(() => shop.value && desk?.refused())
  // A window without a shop reads no orders, so it can't learn what was handled during the cut.
  onConnectedAgain(() => shop.value === 0 && openDesk(0))
  // The browser may bring a page back as it was left.
  window.addEventListener('pagehide', () => openDesk(undefined))
  window.addEventListener('pageshow', ({ persisted }) => persisted && openDesk(shop.value))

  onUnnoticedRing(() => {
    if (shop.value) openDesk(shop.value)
    return !!shop.value
  })
  onSoundOver(() => isRinging && store.state.config.notice && playSound('order', true))
  // On the first start the storage settings, which locate the sound files, come after the sign-in. What could not be loaded
  // is tried again with the next shop.
  watch(
    () => [store.state.admin.token, shop.value, store.state.config.sysConfig.storage],
    () => {
      if (!store.state.admin.token) return
      void initSounds(store.state.config.sysConfig).catch((error: unknown) => console.warn('[铃声]', error))
    },
    { immediate: true },
  )
}

/** Not only looking into a shop. */
const isWorkingHere = () => isShopStaff() || isAutomatic()

function openDesk(shop: number | undefined) {
  desk?.close()
  desk = undefined
  if (shop === undefined) return
  continueAutomatic(openedShops(thisComputer()))
  desk = openOrderDesk(shop, {
    // Whoever only looks must not take the orders away from the shop's own window on the same computer.
    computer: isWorkingHere() ? thisComputer() : ownComputer(),
    printers: ticketPrinters,
    orders: isWorkingHere() ? shopOrders : heardOrders,
    signals,
    isShopStaff: isShopStaff(),
    acceptsByItself,
  })
  hear()
  if (shop) loadLocalPrinters().catch(() => {})
}
function hear() {
  if (heardPeriod.value) desk?.hear(heardPeriod.value.since, heardPeriod.value.until)
}

function receive(order: OrderEvent | null) {
  if (!order?.id) return
  announceOrderNews(order.id, order.order_number)
  const { merchantId } = store.state.merchant
  // A window without a shop hears of the orders of all shops.
  if (merchantId ? order.merchant_id !== merchantId : !store.state.config.notice) return
  // This computer's clock may be wrong: what waits and hasn't come here yet is news, however old it seems.
  if (isStale(order) && (order.status !== OrderStatus.toAccept || desk?.knows(order.id))) return
  if (merchantId) tellScreens(order)
  if (order.types !== OrderType.queue) desk?.receive(order)
  else if (order.status === waitsInQueue && desk?.isOnDuty) void giveNumber(order)
  // In place of the ring, which goes on after it.
  if (order.tts && maySpeak() && (store.state.config.notice || isQueueWall.value))
    throttle('sound', () => speak(order.tts!))
}
const speak = (speech: string) => void playSound(`data:audio/mp3;base64,${speech}`)

/** Boards and the wall follow tables and queues. */
function tellScreens({ types, status, order_number, type_number, table }: OrderEvent) {
  if (types === OrderType.queue && type_number) {
    const number = String(type_number)
    if (status > waitsInQueue) void store.dispatch('merchant/setQueueCall', number)
    void store.dispatch('merchant/setQueueRefresh', number)
  } else if (table?.id) void store.dispatch('merchant/setTableOrder', { order_number, status, table_id: table.id })
}

/** Guests who wait for a table get their number on paper. It is no order, and can't be read again. */
async function giveNumber(number: OrderEvent) {
  signals.announce(number)
  try {
    await Promise.all(ticketPrinters.of(number).map((printer) => ticketPrinters.print(number, printer)))
  } catch (reason) {
    notifyWarning(`${number.type_number}：${String(reason)}`)
  }
}

const signals: ShopSignals = {
  showWaiting: (ids) => void store.dispatch('merchant/setOrderChannel', ids),

  ring(isOn) {
    if (isOn === isRinging) return
    isRinging = isOn
    if (!isOn) stopSound()
    else if (store.state.config.notice) void playSound('order', true)
  },

  announce(order: OrderEvent) {
    missTicket(order)
    if (!mayRing() || !isAnnounced(order)) return
    throttle('notice', () => showOnDesktop(order))
    const isHeard = !!order.tts || isRinging || order.status === OrderStatus.completed
    if (!isHeard) throttle('sound', () => void playSound('order'))
  },

  tellAccepted(order) {
    if (!isAnnounced(order)) return
    throttle('accepted', () => notifySuccess('您有新的订单，系统已为您自动接单'))
    if (!isRinging) void playSound('accept')
  },

  askToAccept(order, isPrinted) {
    if (!isAnnounced(order)) return
    const reason = isPrinted
      ? '新订单已打印'
      : store.state.merchant.printerList.some(({ status }) => status)
        ? '没有可打印此订单的打印机'
        : '没有启用的打印机'
    throttle(reason, () => notifyWarning(`${reason}，请手动确认订单`))
  },

  showUnprinted,
}

const showOnDesktop = ({ order_number }: Order) =>
  void desktopNotify('新订单来啦~', {
    body: `您有新的订单，赶紧处理吧，订单号${order_number}`,
    icon: systemIcon(),
    tag: 'order',
  })

const longestList = 6
function namesOf(orders: OrderRecord[]) {
  const names = orders.slice(0, longestList).map(({ number }) => number)
  return names.join('、') + (orders.length > longestList ? `等${orders.length}单` : '')
}

/** The notice about missing tickets stays until they are printed, or somebody closes it. */
let unprinted = { text: '', close: (): void => {} }
function showUnprinted(tickets: UnprintedTickets[]) {
  // Where the print service has stopped, all printers miss the same.
  const printers = new Map<string, string[]>()
  for (const { printer, reason, orders, needPeople } of tickets) {
    const trouble = `${reason}${needPeople ? '，请手动确认订单' : ''}。未打印：${namesOf(orders)}`
    printers.set(trouble, [...(printers.get(trouble) ?? []), ticketPrinters.find(printer)?.title || '打印机'])
  }
  const text = [...printers].map(([trouble, titles]) => `${trouble}（${titles.join('、')}）`).join('；')
  if (text === unprinted.text) return
  unprinted.close()
  unprinted = { text, close: (text && notifyLasting(text)) || (() => {}) }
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
