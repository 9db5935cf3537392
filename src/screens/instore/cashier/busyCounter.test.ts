// @vitest-environment happy-dom
import axios, { AxiosError, type InternalAxiosRequestConfig } from 'axios'
import fc from 'fast-check'
import { createApp, h, ref, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { beforeAll, expect, it, vi } from 'vitest'
import { CounterDiscount } from '@/api/codes/money'
import { OrderStatus } from '@/api/codes/order'
import { owing } from '../../../../demo/domains/instore/bills'
import type { OrderRow } from '../../../../demo/domains/orders/orderRecords'
import { tell } from '../../../../demo/domains/orders/orderStates'
import { Dice, type Fields } from '../../../../demo/kit'
import { Platform } from '../../../../demo/platform'
import type { CashierState } from './useCashier'

vi.mock('@/core/notice', () =>
  Object.fromEntries(['Success', 'Warning', 'Info', 'Error'].map((kind) => [`notify${kind}`, () => {}])),
)
/** Nobody repeats what was perhaps done, or clears a table in passing. */
vi.mock('@/core/confirm', () => ({ confirmBox: async () => false }))

const seed = 59
const stories = 60
const paymentCode = '134567890123456789'
const cashierPath = '/business/store/cashier/order'
const moment = 2500

/** Whoever pays one bill: somebody at the counter or at a shared table, or a whole party. Each dish is touched only once. */
interface Guest {
  name: string
  uid: number
  /** He got a discount. */
  isFavoured?: boolean
}
interface Dish {
  id: number
  price: number
  guest?: Guest
  isReturned?: boolean
}

let platform: Platform
let menu: Dish[]
let dishes: Dish[]
let devices: Device[]
/** One party sits here; at the other, everybody pays for himself. */
let party: { id: number; guest: Guest }
let shared: number
let guests = 0
/** The next answer to a change gets lost on its way. */
let losesAnswer = false
const records = () => platform.records
const wallets = () => records().memberships.rows.filter((one) => one.merchant_id === 1)
const comes = (): Guest => ({ name: `guest ${++guests}`, uid: wallets()[guests % wallets().length]!.user_id })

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
async function travel() {
  underWay++
  for (let turns = dice.whole(0, 4); turns > 0; turns--) await turn()
  underWay--
}

axios.defaults.adapter = async (config: InternalAxiosRequestConfig) => {
  const url = new URL(axios.getUri(config), 'http://localhost')
  const method = config.method!.toUpperCase()
  const sent = typeof config.data === 'string' ? JSON.parse(config.data) : Object.fromEntries(url.searchParams)
  await travel()
  const data = await ask(method, url.pathname.replace('/sys/', ''), sent)
  await travel()
  if (method === 'POST' && losesAnswer) {
    losesAnswer = false
    throw new AxiosError('lost', 'ERR_NETWORK')
  }
  return { data, status: 200, statusText: '', headers: {}, config }
}

/** A counter's computer: its own store, address and screen, and the guest who stands before its clerk. */
class Device {
  cashier!: CashierState
  guest = comes()
  at = 0
  private router!: Router
  private app?: App
  private modules!: {
    provideCashier: () => CashierState
    store: (typeof import('@/store'))['store']
    announceOrderNews: (id: number, order_number?: string) => void
    isChangingOwnQuery: () => boolean
  }

  async start() {
    vi.resetModules()
    this.modules = {
      ...(await import('./useCashier')),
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
    this.router.afterEach(() => void (this.modules.isChangingOwnQuery() || screens.value++))
    await this.router.push(address)
    this.app = createApp({ render: () => h(RouterView, { key: screens.value }) })
    this.app.use(this.router)
    this.app.mount(document.createElement('div'))
    await settle()
  }
  goTo(place: number, orderId?: number | 'new') {
    this.at = place
    return this.open(`${cashierPath}/${place}?order_id=${orderId ?? 0}`)
  }
  reload = () => this.open(this.router.currentRoute.value.fullPath)
  get hasLeft() {
    return !this.router.currentRoute.value.path.startsWith(cashierPath)
  }
  get lines() {
    return this.cashier.cart.newGoodsList.value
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
const orders = () => records().orders.rows.filter(({ id }) => id > firstOrder)
const dishOf = (id?: number) => dishes.find((dish) => dish.id === id)!
/** Without those that went back. */
const dishesOn = (order: OrderRow) =>
  order.goods.filter((line) => !line.refund_num).map((line) => dishOf(line.goods_id))
const guestOf = (order: OrderRow) => dishOf(order.goods[0]!.goods_id).guest!
const orderOf = (dish: Dish) => orders().find((order) => dishesOn(order).includes(dish))
/** Whoever gave everything back still has his order. */
const isOpen = (order: OrderRow) => !order.pay_at || owing(records(), order).amount > 0
const debtOf = (guest: Guest) => orders().filter((order) => guestOf(order) === guest && isOpen(order))

/** Whoever has paid and wants nothing more makes room for the next. A party stays until its table is cleared. */
async function makeRoom() {
  for (const device of devices.filter(({ hasLeft }) => hasLeft)) {
    if (device.at === party.id) await seatParty()
    await device.goTo(device.at, device.at === shared ? 'new' : 0)
  }
  for (const device of devices) {
    if (device.at === party.id) device.guest = party.guest
    else if (hasPaid(device.guest) && !device.lines.length) device.guest = comes()
  }
}
/** What the last party had not ordered yet is forgotten. */
async function seatParty() {
  const last = party.guest
  await ask('POST', 'merchant/clearTable', { id: party.id })
  party.guest = comes()
  await ask('POST', 'merchant/startTable', { id: party.id, people_num: 2 })
  for (const { at, hasLeft, cashier, store, held } of devices) {
    if (at === party.id && !hasLeft) await done(cashier.cart.handleClearUnOrderGoodsList())
    store.state.merchant.awaitOrderList = held.filter(({ table_id }) => table_id !== party.id)
  }
  for (const dish of dishes)
    if (dish.guest === last && !orderOf(dish) && !inCarts().includes(dish.id)) dish.isReturned = true
}
const inCarts = () =>
  devices.flatMap(({ held }) => held.flatMap(({ goods_list }) => goods_list as Dish[])).map(({ id }) => id)
const hasPaid = (guest: Guest) => dishes.some((dish) => dish.guest === guest && orderOf(dish)) && !debtOf(guest).length

function touchedBy(guest: Guest) {
  const dish = dishes.find((one) => !one.guest)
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
/** The cashier has gone from the table before the dish came: its guests had paid. */
function forgetLate({ hasLeft }: Device, dish: Dish | undefined) {
  if (dish && hasLeft && !inCarts().includes(dish.id)) dish.isReturned = true
}

async function order(device: Device) {
  if (!device.lines.length) await touch(device)
  // The first time it may say that the guests have changed.
  for (let press = 0; press < 2 && device.lines.length; press++) await done(device.cashier.placing.handleAddOrder())
  expect(device.lines, 'what could not be ordered').toEqual([])
}

async function pay(device: Device, take: (checkout: CashierState['checkout']) => unknown) {
  const { cashier } = device
  if (device.lines.length || !debtOf(device.guest).length) await order(device)
  const shown = orders().find(({ id }) => id === cashier.order.orderInfo.value?.id)
  if (!cashier.dialogs.showPayOrderDialog) await done(cashier.checkout.handlePay())
  if (!cashier.dialogs.showPayOrderDialog)
    return expect(shown && isOpen(shown), 'whether nobody asks for it').toBeFalsy()
  // Some stay for a while.
  device.store.state.merchant.payOrderClearTable &&= dice.chance(0.5)
  await done(take(cashier.checkout))
}

/** What guests do with their phones, also while the till is busy. */
const onPhones = {
  async payment(device: Device) {
    const shown = orders().find(({ id }) => id === device.cashier.order.orderInfo.value?.id)
    await travel()
    if (!shown || !owing(records(), shown).amount) return
    await ask('POST', 'order/offlinePayOrder', { order_number: shown.order_number, types: 1, clear_table: 2 })
  },
  async order() {
    await travel()
    const dish = touchedBy(party.guest)
    if (!dish) return
    await ask('POST', 'order/order', { type: 3, table_id: party.id, merchant_id: 1, goods_ids: [dish.id] })
    tell(platform, 'order', orderOf(dish)!)
  },
  async nothing() {},
}

const steps: Record<string, (device: Device) => unknown> = {
  touch,
  order,
  cash: (device) => pay(device, (checkout) => checkout.handleConfirmPayOrder()),
  code: (device) => pay(device, (checkout) => checkout.chargeByCode(paymentCode)),
  /** The next guest's first dish is touched before the till has answered. */
  rush: (device) =>
    pay(device, async (checkout) => {
      const paying = checkout.handleConfirmPayOrder()
      const { guest } = device
      if (device.at !== party.id) device.guest = comes()
      const dish = touchedBy(device.guest)
      if (dish) await device.cashier.goods.handleClickGoodsItem(dish)
      await paying
      forgetLate(device, dish)
      // He stays as long as another part of his order is owed.
      if (dish && debtOf(guest).length) dish.guest = device.guest = guest
    }),
  async balance(device) {
    if (device.lines.length || !debtOf(device.guest).length) await order(device)
    if (device.cashier.order.orderInfo.value) await done(device.cashier.member.signInById(device.guest.uid))
    await pay(device, (checkout) => checkout.payByBoundMember())
  },
  wait: () => settle(moment),
  reload: (device) => device.reload(),
  async hold(device) {
    if (!device.lines.length) await touch(device)
    await done(device.cashier.cart.addToAwait())
    if (device.at !== party.id) device.guest = comes()
  },
  async takeBack(device) {
    const { await_id } = device.cashier.customer
    const held = device.held.find((one) => one.await_id !== await_id && one.table_id === device.at)
    if (!held) return
    const { id } = held.goods_list[0] as { id: number }
    await done(device.cashier.cart.takeBack(held))
    device.guest = dishOf(id).guest!
  },
  async counter(device) {
    device.guest = comes()
    await device.goTo(0)
  },
  async atSharedTable(device) {
    device.guest = comes()
    await device.goTo(shared, 'new')
  },
  async atTable(device) {
    device.guest = party.guest
    await device.goTo(party.id)
  },
  /** Somebody who pays later is back; the order list leads to his order. */
  async fromOrderList(device) {
    const owed = orders().find(isOpen)
    if (!owed) return
    device.guest = guestOf(owed)
    await device.goTo(0, owed.id)
  },
  /** He pays later. */
  async payLater(device) {
    if (device.at === party.id || device.lines.length) return
    await done(device.cashier.checkout.serveNext())
    device.guest = comes()
  },
  /** Somebody looks at a paid order, and the next guest comes. */
  async lookAtPaid(device) {
    const paid = orders().find(
      (one) => !isOpen(one) && one.status < OrderStatus.completed && guestOf(one) !== party.guest,
    )
    if (!paid) return
    await device.goTo(paid.table?.id === shared ? shared : 0, paid.id)
    device.guest = comes()
  },
  /** As the dialog does: an order's remark is stored at once. */
  async note(device) {
    if (!device.lines.length) await touch(device)
    if (!device.lines.length) return
    const { order, customer } = device.cashier
    await done(order.load())
    const remark = device.guest.name
    if (order.noted.value) await ask('POST', 'order/remark', { id: order.noted.value.id, remark })
    else customer.remark = remark
    await done(order.load())
  },
  async discount(device) {
    if (device.lines.length || !debtOf(device.guest).length) await order(device)
    const { dialogs, checkout, payment, discounts } = device.cashier
    if (!dialogs.showPayOrderDialog) await done(checkout.handlePay())
    if (!dialogs.showPayOrderDialog || payment.isPocket.value) return
    if (!discounts.isOn(CounterDiscount.reduction)) discounts.handleSelectDiscountType(CounterDiscount.reduction, false)
    discounts.discount.value = 1
    // Not everybody confirms it.
    if (dice.chance(0.5)) return
    device.guest.isFavoured = true
    await done(discounts.updateOrderPayPrice())
  },
  async returnDish(device) {
    const shown = device.cashier.order.orderInfo.value
    const line = shown?.goods.find(({ refund_num }) => !refund_num)
    if (!line) return
    await ask('POST', 'order/partRefund', { id: shown!.id, goods: { [line.id]: 1 } })
    dishOf(line.goods_id).isReturned = true
    await done(device.cashier.order.getOrderInfo())
  },
  async backToCart(device) {
    const pocket = device.cashier.order.lines.value.pockets.find(({ unpaid }) => unpaid.length)
    if (pocket?.label) await done(device.cashier.placing.handleReturnPocketGoods(pocket))
  },
  /** On another device, the table is cleared for the next party. */
  async nextParty() {
    if (!debtOf(party.guest).length) await seatParty()
  },
  async lostOrder(device) {
    if (!device.lines.length) await touch(device)
    if (!device.lines.length) return
    losesAnswer = true
    const wanted = dishOf(device.lines[0]!.id)
    for (let press = 0; press < 3 && losesAnswer; press++) await done(device.cashier.placing.handleAddOrder())
    losesAnswer = false
    // The clerk looks whether the order has come.
    await done(device.cashier.cart.handleClearUnOrderGoodsList())
    await device.goTo(device.at, orderOf(wanted)!.id)
  },
  async lostPayment(device) {
    await pay(device, (checkout) => {
      losesAnswer = true
      return checkout.handleConfirmPayOrder()
    })
    losesAnswer = false
  },
}

function check() {
  for (const one of orders()) {
    const guest = guestOf(one)
    expect(new Set(one.goods.map((line) => dishOf(line.goods_id).guest)), `whose dishes ${guest.name} has`).toEqual(
      new Set([guest]),
    )
    const { amount, have_paid } = owing(records(), one)
    const discount = (one.counter?.log ?? []).reduce((sum, { money }) => sum + money, 0)
    expect(!discount || guest.isFavoured, `whose discount ${guest.name} has`).toBe(true)
    expect(one.remark.split('，').filter((remark) => remark && remark !== guest.name)).toEqual([])
    const worth = dishesOn(one).reduce((sum, { price }) => sum + price, 0) - discount
    expect(amount + have_paid - Number(one.counter?.refunded ?? 0), `what ${guest.name} pays`).toBe(worth)
  }
  const ordered = orders().flatMap(dishesOn)
  const known = [...ordered.map(({ id }) => id), ...inCarts()]
  const wanted = dishes.filter(({ guest, isReturned }) => guest && !isReturned).map(({ id }) => id)
  expect(known.sort(), 'every dish is ordered once, or waits for it').toEqual(wanted.sort())
  for (const { uid, order_number } of records().memberLogs.rows.slice(firstLog)) {
    const { name, uid: own } = guestOf(orders().find((one) => one.order_number === order_number)!)
    expect(uid, `whose wallet pays for ${name}`).toBe(own)
  }
}

beforeAll(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'] })
  platform = new Platform()
  platform.sessions.set('clerk', { accountId: 1 })
  const plain = records().goods.rows.find(({ title }) => title === '溏心卤蛋')!
  menu = Array.from({ length: 30 }, (_, at) => {
    const { id, price } = records().goods.add({
      ...plain,
      id: 0,
      title: `dish ${at}`,
      price: at + 2,
      inventory: 0,
      limit: 2,
    })
    return { id, price: Number(price) }
  })
  firstOrder = records().orders.rows.at(-1)!.id
  firstLog = records().memberLogs.rows.length
  devices = [new Device(), new Device()]
  for (const device of devices) await device.start()
  platform.push = ({ event, payload }) => {
    if (event !== 'order') return
    for (const device of devices) {
      underWay++
      void travel().then(() => {
        underWay--
        device.hear(payload as OrderRow)
      })
    }
  }
})

async function begin() {
  dice = new Dice(seed)
  for (const device of devices) device.reset()
  records().orders.remove(orders().map(({ id }) => id))
  records().memberLogs.rows.length = firstLog
  const tables = records().diningTables.rows.filter(({ merchant_id }) => merchant_id === 1)
  const [one, other] = [tables[0]!, tables[5]!]
  Object.assign(one, { order_mode: 1 })
  Object.assign(other, { order_mode: 2 })
  for (const { id } of [one, other]) {
    await ask('POST', 'merchant/clearTable', { id })
    await ask('POST', 'merchant/startTable', { id, people_num: 2 })
  }
  party = { id: one.id, guest: comes() }
  shared = other.id
  for (const wallet of wallets()) wallet.balance = 1000
  dishes = menu.map((dish) => ({ ...dish }))
  for (const device of devices) {
    device.guest = comes()
    await device.goTo(0)
  }
}

/** Most of the time somebody orders or pays. */
const often = ['order', 'order', 'cash', 'cash', 'balance', 'balance', 'code']
const anyStory = fc.array(
  fc.record({
    step: fc.constantFrom(...Object.keys(steps), ...often, ...often),
    at: fc.constantFrom(0, 0, 0, 1),
    onPhone: fc.constantFrom(...(['nothing', 'nothing', 'nothing', 'nothing', 'payment', 'order'] as const)),
    pause: fc.constantFrom(0, 0, moment),
  }),
  { minLength: 5, maxLength: 25 },
)

it(
  'serves everybody his own dishes, for his own money, however guests and devices mix',
  () =>
    fc.assert(
      fc.asyncProperty(anyStory, async (story) => {
        await begin()
        for (const { step, at, onPhone, pause } of story) {
          const device = devices[at]!
          const isSeated = step !== 'nextParty'
          await Promise.all([isSeated && onPhones[onPhone](device), steps[step]!(device)])
          await settle(pause)
          check()
          await makeRoom()
        }
      }),
      { seed, numRuns: stories },
    ),
  120_000,
)
