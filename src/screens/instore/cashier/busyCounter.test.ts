// @vitest-environment happy-dom
import axios, { AxiosError, type InternalAxiosRequestConfig } from 'axios'
import fc from 'fast-check'
import { createApp, h, ref, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { beforeAll, expect, it, vi } from 'vitest'
import { TableState } from '@/api/codes/merchant'
import { CounterDiscount } from '@/api/codes/money'
import { cancelledStatuses, ComboType, OrderStatus } from '@/api/codes/order'
import type { OrderGoodsLine } from '@/api/OrderApi'
import { idle, owing } from '../../../../demo/domains/instore/bills'
import type { OrderRow } from '../../../../demo/domains/orders/orderRecords'
import { tell } from '../../../../demo/domains/orders/orderStates'
import { Dice, queryOf, yuan, type Fields } from '../../../../demo/kit'
import { Platform } from '../../../../demo/platform'
import { returnedFrom, type CartLine } from './cart/cartLines'
import type { CashierState } from './useCashier'

vi.mock('@/core/notice', () =>
  Object.fromEntries(['Success', 'Warning', 'Info', 'Error'].map((kind) => [`notify${kind}`, () => {}])),
)
/** Nobody repeats what was perhaps done, or clears a table in passing. */
let agrees = false
vi.mock('@/core/confirm', () => ({ confirmBox: async () => agrees }))

/**
 * How to read a story: 'atTable order order@1 cash' is played act by act. Each act names one of the `steps` below, at the first
 * device of the counter, or with "@1" at the second. It is done for whoever stands there: a guest at the counter or at a shared
 * table, who pays for himself, or the `party`, which has one bill. What a step lacks is done first: `cash` also orders.
 *
 * After each act, `check` compares the orders with what everybody wanted, and `makeRoom` lets the next guests come. When a random
 * story fails, its acts stand under "Counterexample", shortened already, with what guests do on their phones meanwhile (`onPhone`)
 * and how long (ms) nothing follows (`pause`). Requests travel as long as the dice say. A story that needs a quick answer names the
 * path that is answered at once.
 */
const seed = 59
const stories = 80
const paymentCode = '134567890123456789'
const cashierPath = '/business/store/cashier/order'
const moment = 2500

/** Whoever pays one bill: somebody at the counter or at a shared table, or a whole party. */
interface Guest {
  name: string
  uid: number
  /** His table, or the counter. */
  seat: number
  /** He got a discount. */
  isFavoured?: boolean
}
/** What can be ordered, each only once. A coupon was paid before: its code stands for a set meal or an amount. */
interface Dish {
  id: number
  title: string
  price: number
  bar_code: string
  coupon?: { code: string; kind: number }
  guest?: Guest
  isReturned?: boolean
}

let platform: Platform
let menu: Dish[]
let dishes: Dish[]
let devices: Device[]
/** Parties have tables with one bill; at the others, everybody pays for himself. The first of each is taken. */
let tables: { parties: number[]; shared: number[] }
let party: Guest
let guests = 0
/** The next answer to a change gets lost on its way. */
let losesAnswer = false
const records = () => platform.records
const wallets = () => records().memberships.rows.filter((one) => one.merchant_id === 1)
const comes = (seat: number): Guest => ({
  name: `guest ${++guests}`,
  uid: wallets()[guests % wallets().length]!.user_id,
  seat,
})
const isFree = (id: number) => records().diningTables.get(id).table_status === TableState.free

async function ask(method: string, path: string, input: Fields) {
  const answer = await platform.answer({
    method,
    path,
    query: input,
    body: input,
    headers: { 'x-token': 'clerk', 'x-source': 'MERCHANT', 'merchant-id': '1' },
  })
  return answer.body
}

/** Requests and answers take their time, and arrive in any order. */
let dice = new Dice(seed)
const turn = () => new Promise((resolve) => setImmediate(resolve))
let underWay = 0
/** What is sent to this path, and its answers, take no time. */
let quickPath = ''
async function travel(path?: string) {
  underWay++
  for (let turns = path === quickPath ? 0 : dice.whole(0, 4); turns > 0; turns--) await turn()
  underWay--
}

const charges = ['order/payOrder', 'order/offlinePayOrder', 'order/bTocOrder']
/** News of these orders are on their way. */
let unheard: number[] = []
let chargedUnseen: string[] = []
/** What is charged now, and what stood there when the clerk asked for it. News that have come must not be passed over. */
function watchCharge(order_number: unknown) {
  const order = orders().find((one) => one.order_number === order_number)
  const till = devices.find((one) => one.seen !== undefined && shownOn(one) === order)
  if (!order || !till || unheard.includes(order.id) || till.cashier.payment.isPocket.value) return
  const { amount } = owing(records(), order)
  if (amount > till.seen!) chargedUnseen.push(`${amount} in place of ${till.seen}`)
}

axios.defaults.adapter = async (config: InternalAxiosRequestConfig) => {
  const url = new URL(axios.getUri(config), 'http://localhost')
  const method = config.method!.toUpperCase()
  const sent = typeof config.data === 'string' ? JSON.parse(config.data) : queryOf(url)
  const path = url.pathname.replace('/sys/', '')
  if (charges.includes(path)) watchCharge(sent.order_number)
  await travel(path)
  const data = await ask(method, path, sent)
  await travel(path)
  if (method === 'POST' && losesAnswer) {
    losesAnswer = false
    throw new AxiosError('lost', 'ERR_NETWORK')
  }
  return { data, status: 200, statusText: '', headers: {}, config }
}

/** A counter's computer: its own store, address and screen, and the guest who stands before its clerk. */
class Device {
  cashier!: CashierState
  guest = comes(0)
  at = 0
  /** The amount that its clerk asks for right now. */
  seen?: number
  private router!: Router
  private app?: App
  private modules!: {
    provideCashier: () => CashierState
    createScanTaker: (typeof import('./scans'))['createScanTaker']
    store: (typeof import('@/store'))['store']
    announceOrderNews: (id: number, order_number?: string) => void
    isChangingOwnQuery: () => boolean
  }

  async start() {
    vi.resetModules()
    this.modules = {
      ...(await import('./useCashier')),
      ...(await import('./scans')),
      ...(await import('@/store')),
      ...(await import('@/store/orderNews')),
      ...(await import('@/core/keptScreen')),
    }
  }
  hear(order: { id: number; order_number: string; status: number; table?: { id: number } }) {
    const { id, order_number, status, table } = order
    if (table) void this.store.dispatch('merchant/setTableOrder', { order_number, status, table_id: table.id })
    this.modules.announceOrderNews(id, order_number)
  }
  scan = (code: string) => this.modules.createScanTaker(this.cashier)(code)
  get store() {
    return this.modules.store
  }
  get held() {
    return this.store.state.merchant.awaitOrderList
  }
  /** A new page, as after F5. */
  async open(address: string) {
    this.app?.unmount()
    this.store.state.merchant.merchantId = 1
    const screens = ref(0)
    const screen = {
      setup: () => {
        this.cashier = this.modules.provideCashier()
        return () => h('i')
      },
    }
    this.router = createRouter({
      history: createMemoryHistory(),
      routes: [
        { path: `${cashierPath}/:tableId`, component: screen },
        { path: '/business/store/table/board', component: { render: () => h('b') } },
      ],
    })
    this.router.afterEach(({ params }) => {
      if (!this.modules.isChangingOwnQuery()) screens.value++
      if (params.tableId) this.at = Number(params.tableId)
    })
    await this.router.push(address)
    this.app = createApp({ render: () => h(RouterView, { key: screens.value }) })
    this.app.use(this.router)
    this.app.mount(document.createElement('div'))
    await settle()
  }
  goTo = (table: number, orderId?: number | 'new') => this.open(`${cashierPath}/${table}?order_id=${orderId ?? 0}`)
  get servesParty() {
    return tables.parties.includes(this.at)
  }
  reload = () => this.open(this.router.currentRoute.value.fullPath)
  get hasLeft() {
    return !this.router.currentRoute.value.path.startsWith(cashierPath)
  }
  get lines() {
    return this.cashier.customer.lines
  }
  reset() {
    this.app?.unmount()
    this.app = undefined
    this.store.state.merchant.awaitOrderList = []
    localStorage.clear()
  }
}

/** Lets everything end that is under way, and so much time pass. */
async function settle(time = 0) {
  for (let quiet = 0; quiet < 3; quiet = underWay ? 0 : quiet + 1) await turn()
  if (time) await vi.advanceTimersByTimeAsync(time)
}
async function done(action: unknown) {
  await action
  await settle()
}

/** What was there before the story. */
let [firstOrder, firstLog] = [0, 0]
const allOrders = () => records().orders.rows.filter(({ id }) => id > firstOrder)
const orders = () => allOrders().filter(({ status }) => !cancelledStatuses.includes(status))
const dishOf = ({ title }: Pick<OrderGoodsLine, 'title'>) => dishes.find((dish) => dish.title === title)!
/** Without those that went back. */
const dishesOn = (order: OrderRow) => order.goods.filter((line) => !line.refund_num).map(dishOf)
const guestOf = (order: OrderRow) => (dishesOn(order)[0] ?? dishOf(order.goods.at(-1)!)).guest!
const orderOf = (dish: Dish) => orders().find((order) => dishesOn(order).includes(dish))
const shownOn = ({ cashier }: Device) => orders().find(({ id }) => id === cashier.order.served.order?.id)
/** Whoever gave everything back begins anew. */
const isOpen = (order: OrderRow) => dishesOn(order).length > 0 && (!order.pay_at || owing(records(), order).amount > 0)
const debtOf = (guest: Guest) => orders().filter((order) => guestOf(order) === guest && isOpen(order))

/** Whoever has paid and wants nothing more makes room for the next. A party stays until its table is cleared. */
async function makeRoom() {
  for (const device of devices.filter(({ hasLeft }) => hasLeft)) {
    // Unless they have just ordered more.
    if (device.servesParty && !debtOf(party).length) await seatParty()
    await device.goTo(device.servesParty ? party.seat : device.at, tables.shared.includes(device.at) ? 'new' : 0)
  }
  for (const device of devices) {
    if (device.servesParty) device.guest = party
    else if (hasPaid(device.guest) && !device.lines.length) device.guest = comes(device.at)
  }
}
/** What the last party had not ordered yet is forgotten, unless it is held for its order. */
async function seatParty() {
  const last = party
  await ask('POST', 'merchant/clearTable', { id: last.seat })
  party = comes(last.seat)
  await ask('POST', 'merchant/startTable', { id: party.seat, people_num: 2 })
  for (const device of devices) {
    const { at, hasLeft, cashier, store } = device
    if (at === last.seat && !hasLeft) await done(cashier.cart.handleClearUnOrderGoodsList())
    store.state.merchant.awaitOrderList = device.held.filter(
      ({ table_id, order_id }) => order_id || table_id !== last.seat,
    )
  }
  for (const dish of dishes)
    if (dish.guest === last && !orderOf(dish) && !inCarts().includes(dish)) dish.isReturned = true
}
const inCarts = () =>
  devices.flatMap(({ held }) => held.flatMap(({ goods_list }) => (goods_list as Dish[]).map(dishOf)))
const hasPaid = (guest: Guest) => dishes.some((dish) => dish.guest === guest && orderOf(dish)) && !debtOf(guest).length

function touchedBy(guest: Guest, kind = 0) {
  const dish = dishes.find((one) => !one.guest && (one.coupon?.kind ?? 0) === kind)
  if (dish) dish.guest = guest
  return dish
}

async function touch(device: Device) {
  // It stands before the goods.
  device.cashier.dialogs.showPayOrderDialog = false
  const dish = touchedBy(device.guest)
  if (dish) await done(device.cashier.goods.handleClickGoodsItem(dish))
  forgetLate(device, dish)
}
/** Its guests had paid, and the cashier has gone from their table before it came. */
function forgetLate({ hasLeft, servesParty }: Device, dish: Dish | undefined) {
  if (dish && (hasLeft || servesParty) && !inCarts().includes(dish) && !orderOf(dish)) dish.isReturned = true
}

async function order(device: Device) {
  if (!device.lines.length) await touch(device)
  // The first time it may say that the guests have changed.
  for (let press = 0; press < 2 && device.lines.length; press++) await done(device.cashier.placing.handleAddOrder())
  expect(device.lines, 'what could not be ordered').toEqual([])
}

type Take = (checkout: CashierState['checkout']) => unknown
async function pay(device: Device, then: 'and leaves' | 'and may stay', take: Take) {
  const { cashier } = device
  if (device.lines.length || !debtOf(device.guest).length) await order(device)
  const shown = shownOn(device)
  const owed = () => (shown ? owing(records(), shown).amount : 0)
  const before = owed()
  if (!cashier.dialogs.showPayOrderDialog) await done(cashier.checkout.billOrder())
  // Guests may pay or order meanwhile.
  if (!cashier.dialogs.showPayOrderDialog) return expect(before && owed(), 'what nobody asks for').toBe(0)
  if (then === 'and may stay') device.store.state.merchant.payOrderClearTable &&= dice.chance(0.5)
  device.seen = cashier.payment.amounts.value.payPrice
  const { atPayment } = onPhones
  onPhones.atPayment = onPhones.nothing
  await Promise.all([done(take(cashier.checkout)), atPayment()])
  device.seen = undefined
  // Where the other device had asked the party for the money, too, it may have cleared the table.
  const clears = device.store.state.merchant.payOrderClearTable
  if (clears && device.at && isFree(device.at)) expect(device.hasLeft, 'whether a cleared table is left').toBe(true)
}

/** Whoever shows their order follows when he looks at it. */
async function move(guest: Guest, among: number[], order_id?: number) {
  const [id, to] = [guest.seat, among.find(isFree)]
  if (!to) return
  await ask('GET', 'order/orderChangeTable', { id, change_id: to, order_id })
  guest.seat = to
  for (const device of devices) {
    if (device.at !== id || device.guest !== guest) continue
    await done(device.cashier.order.load())
    if (device.at === id) await device.goTo(to, order_id ?? 0)
  }
}

async function billPocket({ cashier: { order, checkout, dialogs }, lines }: Device) {
  const pocket = order.lines.value.pockets.find(({ unpaid, label }) => label && unpaid.length)
  if (!pocket || lines.length) return false
  dialogs.showPayOrderDialog = false
  await done(checkout.billPocket(pocket))
  return true
}

/** They go back with the last dish. */
function takeVouchers({ id }: Pick<OrderRow, 'id'>) {
  const returned = records()
    .orders.get(id)
    .goods.filter(({ refund_num }) => refund_num)
  for (const dish of returned.map(dishOf)) if (dish.coupon?.kind === ComboType.voucher) dish.isReturned = true
}

/** What guests do with their phones, also while the till is busy. */
const onPhones = {
  async payment(device: Device) {
    const shown = shownOn(device)
    await travel()
    if (!shown || !owing(records(), shown).amount) return
    await ask('POST', 'order/offlinePayOrder', { order_number: shown.order_number, types: 1, clear_table: 2 })
  },
  async order() {
    await travel()
    const dish = touchedBy(party)
    if (!dish) return
    await ask('POST', 'order/order', { type: 3, table_id: party.seat, merchant_id: 1, goods_ids: [dish.id] })
    tell(platform, 'order', orderOf(dish)!)
  },
  async nothing() {},
  /** They do it once money is taken. */
  async orderLate() {
    onPhones.atPayment = onPhones.order
  },
  async atPayment() {},
}

const steps: Record<string, (device: Device) => unknown> = {
  touch,
  order,
  cash: (device) => pay(device, 'and may stay', (checkout) => checkout.collectCash()),
  code: (device) => pay(device, 'and may stay', (checkout) => checkout.collectByCode(paymentCode)),
  /** The next guest's first dish is touched before the till has answered. What is scanned has to wait. */
  rush: (device) =>
    pay(device, 'and leaves', async (checkout) => {
      const paying = checkout.collectCash()
      await device.scan(menu[0]!.bar_code)
      const { guest } = device
      if (!device.servesParty) device.guest = comes(device.at)
      const dish = touchedBy(device.guest)
      if (dish) await device.cashier.goods.handleClickGoodsItem(dish)
      await paying
      forgetLate(device, dish)
      // He stays as long as another part of his order is owed.
      if (dish && debtOf(guest).length) dish.guest = device.guest = guest
    }),
  async balance(device) {
    if (device.lines.length || !debtOf(device.guest).length) await order(device)
    if (device.cashier.order.served.order) await done(device.cashier.member.signInById(device.guest.uid))
    await pay(device, 'and may stay', (checkout) => checkout.collectFromMember())
  },
  /** Nobody has asked who he is. */
  offeredWallet: (device) => pay(device, 'and may stay', (checkout) => checkout.collectFromMember()),
  wait: () => settle(moment),
  async reload(device) {
    await device.reload()
    const shown = shownOn(device)
    // His goods wait among the held ones, or he has gone.
    if (shown && !dishesOn(shown).length && !device.servesParty) device.guest = comes(device.at)
  },
  async hold(device) {
    if (!device.lines.length) await touch(device)
    await done(device.cashier.holding.addToAwait())
    if (!device.servesParty) device.guest = comes(device.at)
  },
  async takeBack(device) {
    const { await_id } = device.cashier.customer
    const others = device.held.filter((one) => one.await_id !== await_id)
    if (!others.length) return
    const held = dice.of(others)
    const { guest } = dishOf(held.goods_list[0] as Dish)
    device.cashier.dialogs.showPayOrderDialog = false
    const taking = device.cashier.holding.takeBack(held)
    const scanned = touchedBy(device.guest)
    if (scanned) await device.scan(scanned.bar_code)
    await done(taking)
    // At a table that was cleared, nobody can tell who orders by phone.
    const wasCleared = records().orders.find(held.order_id)?.status === OrderStatus.completed
    const isOwn = device.servesParty && guest === party && held.table_id === device.at && !wasCleared
    if (device.held.some((one) => one.await_id === held.await_id))
      return expect(isOwn, 'whether a party is asked about its own dish').toBe(false)
    if (device.servesParty) expect(guest, 'who is at the table').toBe(party)
    device.guest = guest!
    if (scanned) {
      scanned.guest = guest
      expect(device.lines.map(dishOf), 'what he has').toContain(scanned)
    }
    const from = returnedFrom(held.goods_list as CartLine[])
    const own = from && records().orders.get(from.id)
    if (own && own.status < OrderStatus.completed)
      expect(device.cashier.order.joined.value?.id, `the order of ${guest!.name}`).toBe(own.id)
  },
  async counter(device) {
    device.guest = comes(0)
    await device.goTo(0)
  },
  async atSharedTable(device) {
    const [table] = tables.shared
    device.guest = comes(table!)
    await device.goTo(table!, 'new')
  },
  async atTable(device) {
    device.guest = party
    await device.goTo(party.seat)
  },
  /** Somebody who pays later is back; the order list leads to his order. */
  async fromOrderList(device) {
    const owed = orders().find(isOpen)
    if (!owed) return
    device.guest = guestOf(owed)
    await device.goTo(0, owed.id)
    if (device.guest === party && isOpen(owed)) expect(device.at, 'where the party is served').toBe(party.seat)
  },
  /** He pays later. */
  async payLater(device) {
    if (device.servesParty || device.lines.length) return
    await done(device.cashier.holding.setAside())
    device.guest = comes(device.at)
  },
  /** Somebody looks at a paid order, and the next guest comes. */
  async lookAtPaid(device) {
    const paid = orders().find(
      (one) => one.pay_at && !isOpen(one) && one.status < OrderStatus.completed && guestOf(one) !== party,
    )
    if (!paid) return
    await device.goTo(guestOf(paid).seat, paid.id)
    device.guest = comes(device.at)
  },
  /** As the dialog does: an order's remark is stored at once. */
  async note(device) {
    if (!device.lines.length) await touch(device)
    if (!device.lines.length) return
    const { order, customer } = device.cashier
    await done(order.load())
    if (order.isPartyTable.value && order.hasLeftTable()) return order.serveNext()
    const remark = device.guest.name
    if (order.served.order) await ask('POST', 'order/remark', { id: order.served.order.id, remark })
    else customer.remark = remark
    await done(order.load())
  },
  async discount(device) {
    if (device.lines.length || !debtOf(device.guest).length) await order(device)
    const { dialogs, checkout, payment, discounts } = device.cashier
    if (!dialogs.showPayOrderDialog) await done(checkout.billOrder())
    if (!dialogs.showPayOrderDialog || payment.isPocket.value) return
    if (!discounts.isOn(CounterDiscount.reduction))
      void discounts.handleSelectDiscountType(CounterDiscount.reduction, false)
    discounts.discount.value = 1
    // Not everybody confirms it.
    if (dice.chance(0.5)) return
    device.guest.isFavoured = true
    await done(discounts.updateOrderPayPrice())
  },
  async returnDish(device) {
    const shown = device.cashier.order.served.order
    const line = shown?.goods.find(({ refund_num }) => !refund_num)
    if (!line) return
    await ask('POST', 'order/partRefund', { id: shown!.id, goods: { [line.id]: 1 } })
    dishOf(line).isReturned = true
    takeVouchers(shown!)
    await done(device.cashier.order.getOrderInfo())
  },
  async backToCart(device) {
    const { order, placing } = device.cashier
    const pocket = order.lines.value.pockets.find(({ unpaid }) => unpaid.length)
    if (!pocket?.label) return
    const shown = shownOn(device)!
    // What was paid with a discount has used it up.
    const discount = () => (shown.pay_at ? undefined : shown.counter?.discount)
    const before = discount()
    await done(placing.handleReturnPocketGoods(pocket))
    takeVouchers(shown)
    // He may have paid by phone meanwhile, or have got it back on another device.
    if (order.last.value?.order.id === shown.id || !device.lines.length) return
    const kept = [order.joined.value?.id, order.remark.value, order.member.value?.id ?? 0, discount()]
    expect(kept, `what ${device.guest.name} keeps`).toEqual([
      shown.id,
      shown.remark,
      shown.uid,
      shown.pay_at ? undefined : before,
    ])
  },
  /** He doesn't want it after all. */
  async dropReturned(device) {
    const line = device.lines.find(({ from }) => from)
    if (!line) return
    dishOf(line).isReturned = true
    await done(device.cashier.cart.handleGoodsNumChange(line, 0))
    if (device.lines.length || device.servesParty || debtOf(device.guest).length) return
    device.guest = comes(device.at)
    // The clerk sees what the last one had noted.
    device.cashier.customer.remark = ''
  },
  /** The scanner reads his code twice, perhaps over a bill. */
  async signIn(device) {
    const { order, dialogs } = device.cashier
    if (!order.joined.value || device.lines.length) return
    const { code } = records().members.get(device.guest.uid)
    const payments = records().memberLogs.rows.length
    await settle(2 * moment)
    dialogs.showScanMemberCodeDialog = true
    await done(device.scan(code))
    await done(device.scan(code))
    dialogs.showScanMemberCodeDialog = false
    expect(records().memberLogs.rows, 'what signing in costs').toHaveLength(payments)
  },
  /** Everything goes back, and he wants something else. Nobody else may be taken for a guest who had signed in. */
  async giveBack(device) {
    // Where another device has just given back a part, the clerk is refused, and then takes what is left.
    const shown = shownOn(device)
    const lines = shown?.goods.filter(({ refund_num }) => !refund_num) ?? []
    if (!shown || device.guest === party || device.lines.length || shown.pay_at) return
    await ask('POST', 'order/partRefund', { id: shown.id, goods: Object.fromEntries(lines.map(({ id }) => [id, 1])) })
    for (const line of lines) dishOf(line).isReturned = true
    await done(device.cashier.order.getOrderInfo())
    if (device.cashier.order.member.value) device.guest = comes(device.at)
  },
  /** The shop cancels everything, and he wants something else. */
  async cancel(device) {
    const shown = shownOn(device)
    if (!shown || shown.status >= OrderStatus.completed || device.lines.length) return
    const cancelled = dishesOn(shown)
    await ask('GET', 'order/cancelOrder', { id: shown.id })
    for (const dish of cancelled) dish.isReturned = true
    if (!device.servesParty || dice.chance(0.5)) return order(device)
    await onPhones.order()
    await settle(moment)
    expect(device.cashier.order.served.order?.id, 'what they ordered instead').toBe(debtOf(party)[0]?.id)
  },
  async setMeal(device) {
    const meal = touchedBy(device.guest, ComboType.groupBuy)
    if (!meal) return
    const { combos, dialogs } = device.cashier
    // The first time it may say that the guests have changed, or he has just paid what he had.
    const presses = device.servesParty || debtOf(device.guest).length ? 2 : 1
    for (let press = 0; press < presses && !orderOf(meal); press++) {
      dialogs.showMealComboDialog = true
      await done(combos.getMealComboInfo(meal.coupon!.code))
      await done(combos.handleSubmitMealCombo())
    }
    forgetLate(device, meal)
  },
  async voucher(device) {
    if (device.lines.length || !debtOf(device.guest).length) await order(device)
    const { dialogs, checkout, payment, vouchers, discounts } = device.cashier
    if (!dialogs.showPayOrderDialog) await done(checkout.billOrder())
    if (!dialogs.showPayOrderDialog || payment.isPocket.value) return
    const voucher = touchedBy(device.guest, ComboType.voucher)
    if (!voucher) return
    device.guest.isFavoured = true
    await done(vouchers.scan(voucher.coupon!.code, 'own'))
    const isListed = () => discounts.scanned.own.some((one) => one.set_meal_number === voucher.coupon!.code)
    const scanned = discounts.scanned.own.at(-1)
    losesAnswer = dice.chance(0.5)
    if (scanned) await done(vouchers.handleVerifyVoucher(scanned, 'own'))
    losesAnswer = false
    // He may have paid by phone meanwhile.
    if (!orderOf(voucher)) voucher.isReturned = true
    else expect(isListed(), 'whether a used voucher is still to be used').toBe(false)
  },
  /** One of several placings is paid alone. */
  async pocket(device) {
    if (await billPocket(device)) await done(device.cashier.checkout.collectCash())
  },
  async cancelledPocket(device) {
    if (!(await billPocket(device))) return
    const { checkout, dialogs, payment } = device.cashier
    dialogs.showPayOrderDialog = false
    await done(checkout.billOrder())
    expect(payment.isPocket.value, 'whether only a part is asked for').toBe(false)
  },
  /** The party changes tables, which another device tells. */
  async moveParty() {
    await move(party, tables.parties)
  },
  async moveGuest() {
    const seated = orders().filter(
      (one) => tables.shared.includes(one.table?.id ?? 0) && one.status < OrderStatus.completed,
    )
    if (!seated.length) return
    const moved = dice.of(seated)
    const guest = guestOf(moved)
    await move(guest, tables.shared, (debtOf(guest)[0] ?? moved).id)
  },
  /** Somebody takes the table for an empty one. */
  async clear(device) {
    if (device.lines.length || device.servesParty) return
    agrees = true
    await done(device.cashier.checkout.billOrder())
    agrees = false
  },
  /** On another device, the table is cleared for the next party. */
  async nextParty() {
    if (!debtOf(party).length) await seatParty()
  },
  async lostOrder(device) {
    if (!device.lines.length) await touch(device)
    if (!device.lines.length) return
    losesAnswer = true
    const wanted = dishOf(device.lines[0]!)
    for (let press = 0; press < 3 && losesAnswer; press++) await done(device.cashier.placing.handleAddOrder())
    losesAnswer = false
    // The clerk looks whether the order has come.
    await done(device.cashier.cart.handleClearUnOrderGoodsList())
    await device.goTo(device.at, orderOf(wanted)!.id)
  },
  async lostPayment(device) {
    await pay(device, 'and may stay', (checkout) => {
      losesAnswer = true
      return checkout.collectCash()
    })
    losesAnswer = false
  },
}

function check() {
  expect(chargedUnseen).toEqual([])
  for (const one of orders()) {
    const guest = guestOf(one)
    for (const dish of dishesOn(one)) expect(dish.guest, `whose ${dish.title} ${guest.name} has`).toBe(guest)
    // What guests of a shared table order more at the counter, once they have paid, has none.
    if ((one.table || guest === party) && owing(records(), one).amount) {
      expect(one.table?.id, `where ${guest.name} sits`).toBe(guest.seat)
      expect(isFree(guest.seat), `whether the table of ${guest.name} was cleared`).toBe(false)
    }
    const { amount, have_paid } = owing(records(), one)
    const discount = (one.counter?.log ?? []).reduce((sum, { money }) => sum + money, 0)
    expect(!discount || guest.isFavoured, `whose discount ${guest.name} has`).toBe(true)
    expect(one.remark.split('，').filter((remark) => remark && remark !== guest.name)).toEqual([])
    const worth = dishesOn(one).reduce((sum, { price }) => sum + price, 0)
    const refunded = Number(one.counter?.refunded ?? 0)
    const pays = yuan(amount + have_paid - refunded)
    // A paid dish takes its share of the discount along.
    expect(pays, `what ${guest.name} pays`).toBeGreaterThanOrEqual(Math.max(0, worth - discount))
    expect(pays, `what ${guest.name} pays`).toBeLessThanOrEqual(refunded ? worth : Math.max(0, worth - discount))
  }
  const ordered = orders().flatMap(dishesOn)
  const titles = (some: Dish[]) => some.map(({ title }) => title).sort()
  const wanted = dishes.filter(({ guest, isReturned }) => guest && !isReturned)
  expect(titles([...ordered, ...inCarts()]), 'every dish is ordered once, or waits for it').toEqual(titles(wanted))
  for (const { uid, order_number } of records().memberLogs.rows.slice(firstLog)) {
    const { name, uid: own } = guestOf(allOrders().find((one) => one.order_number === order_number)!)
    expect(uid, `whose wallet pays for ${name}`).toBe(own)
  }
}

beforeAll(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'] })
  platform = new Platform()
  platform.sessions.set('clerk', { accountId: 1 })
  const plain = records().goods.rows.find(({ title }) => title === '溏心卤蛋')!
  menu = Array.from({ length: 30 }, (_, at) => {
    const bar_code = String(6900000000000 + at)
    const { id, price } = records().goods.add({
      ...plain,
      id: 0,
      title: `dish ${at}`,
      price: at + 2,
      store_price: at + 2,
      inventory: 0,
      limit: 2,
      bar_code,
    })
    return { id, title: `dish ${at}`, price: Number(price), bar_code }
  })
  const { groupBuy, voucher } = ComboType
  for (const [at, kind] of [groupBuy, voucher, groupBuy, voucher, groupBuy, voucher, groupBuy].entries()) {
    const like = records().combos.rows.find((one) => one.merchant_id === 1 && one.set_meal_type === kind)!
    const title = `coupon ${at}`
    const { id } = records().combos.add({ ...like, id: 0, set_meal_title: title, set_meal_price: 3 })
    const code = `90000000000${at}`
    const unused = { times_count: 1, times_used: 0, uses: [] }
    records().comboCoupons.add({ combo_id: id, code, purchase: code, isDouyin: false, ...unused })
    menu.push({ id, title, price: 0, bar_code: '', coupon: { code, kind } })
  }
  firstOrder = records().orders.rows.at(-1)!.id
  firstLog = records().memberLogs.rows.length
  devices = [new Device(), new Device()]
  for (const device of devices) await device.start()
  platform.push = ({ event, payload }) => {
    if (event !== 'order') return
    const { id } = payload as OrderRow
    for (const device of devices) {
      underWay++
      unheard.push(id)
      void travel().then(() => {
        underWay--
        unheard.splice(unheard.indexOf(id), 1)
        device.hear(payload as OrderRow)
      })
    }
  }
})

async function begin() {
  dice = new Dice(seed)
  chargedUnseen = []
  unheard = []
  onPhones.atPayment = onPhones.nothing
  for (const device of devices) device.reset()
  records().orders.remove(allOrders().map(({ id }) => id))
  records().memberLogs.rows.length = firstLog
  const all = records().diningTables.rows.filter(({ merchant_id }) => merchant_id === 1)
  for (const [at, table] of all.entries()) Object.assign(table, idle, { order_mode: at < 2 ? 1 : 2 })
  const ids = all.map(({ id }) => id)
  tables = { parties: ids.slice(0, 2), shared: ids.slice(2, 5) }
  for (const id of [tables.parties[0], tables.shared[0]])
    await ask('POST', 'merchant/startTable', { id, people_num: 2 })
  party = comes(ids[0]!)
  for (const wallet of wallets()) wallet.balance = 1000
  for (const coupon of records().comboCoupons.rows) Object.assign(coupon, { times_used: 0, uses: [] })
  dishes = menu.map((dish) => ({ ...dish }))
  for (const device of devices) {
    device.guest = comes(0)
    device.store.state.config.storeSpeedPay = device === devices[0]
    await device.goTo(0)
  }
}

interface Act {
  step: string
  /** The device. */
  at: number
  onPhone: Exclude<keyof typeof onPhones, 'atPayment'>
  pause: number
}
async function play(story: Act[], answeredAtOnce = '') {
  await begin()
  quickPath = answeredAtOnce
  for (const { step, at, onPhone, pause } of story) {
    const device = devices[at]!
    const isSeated = !['nextParty', 'moveParty', 'moveGuest'].includes(step)
    await Promise.all([isSeated && onPhones[onPhone](device), steps[step]!(device)])
    await settle(pause)
    check()
    await makeRoom()
  }
}

/** Most of the time somebody orders or pays. */
const often = ['order', 'order', 'cash', 'cash', 'balance', 'balance', 'code']
const anyStory = fc.array(
  fc.record<Act>({
    step: fc.constantFrom(...Object.keys(steps), ...often, ...often),
    at: fc.constantFrom(0, 0, 0, 1),
    onPhone: fc.constantFrom('nothing', 'nothing', 'nothing', 'nothing', 'payment', 'order', 'orderLate'),
    pause: fc.constantFrom(0, 0, moment),
  }),
  { minLength: 5, maxLength: 25 },
)

it.each<[string, string, string?]>([
  ['a table is not cleared over what others owe', 'atSharedTable order payLater clear'],
  ['a cart stays when the guest of a paid order is moved', 'atSharedTable order cash lookAtPaid touch moveGuest order'],
  ['the whole order is asked for after a part was not paid', 'atSharedTable order order cancelledPocket'],
  ['a party whose bill the order list opens is served at its table', 'atTable order fromOrderList cash order'],
  ['what another device has added to a paid order is asked for', 'atTable order atTable@1 cash order@1 cash cash@1'],
  ['whoever gave everything back pays for nobody else', 'order signIn giveBack offeredWallet'],
  [
    'a dish that was paid with a discount goes back for its share',
    'order touch touch order discount discount discount cash lookAtPaid returnDish',
  ],
  [
    'goods that come back into the cart keep their order, with its remark, member and discount',
    'atSharedTable note order signIn discount discount discount backToCart order',
  ],
  [
    'a guest whose goods were put back finds his order again',
    'atSharedTable order backToCart reload order takeBack order',
  ],
  [
    'a cleared table is left, though the next dish is touched at once',
    'atSharedTable order moveGuest rush',
    'order/order',
  ],
  [
    'who takes nothing of what came back leaves his order to nobody',
    'atSharedTable note order signIn discount discount backToCart dropReturned offeredWallet',
  ],
  [
    'what is held for a party stays its own, whoever sits at its table now',
    'atTable hold order hold moveParty cash nextParty atTable takeBack takeBack order',
  ],
  [
    "a dish held for a party that has left is not the next one's, though its order is still shown",
    'atTable order cash hold nextParty takeBack',
  ],
  ['a party whose order was cancelled orders something else', 'atTable order hold cancel takeBack cash'],
  ['a set meal goes to the next guest, not to a paid order', 'atSharedTable order cash lookAtPaid moveGuest setMeal'],
])('%s', (_, story, answeredAtOnce) =>
  play(
    story.split(' ').map((act) => {
      const [step = '', at = 0] = act.split('@')
      return { step, at: Number(at), onPhone: 'nothing', pause: moment }
    }),
    answeredAtOnce,
  ),
)

it(
  'serves everybody his own dishes, for his own money, however guests and devices mix',
  () =>
    fc.assert(
      fc.asyncProperty(anyStory, (story) => play(story)),
      { seed, numRuns: stories },
    ),
  120_000,
)
