// @vitest-environment happy-dom
import axios, { type InternalAxiosRequestConfig } from 'axios'
import fc from 'fast-check'
import { createApp, h } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { CounterDiscount, PayType } from '@/api/codes/money'
import { OrderStatus, OrderType } from '@/api/codes/order'
import { notifySuccess, notifyWarning } from '@/core/notice'
import type { OrderRow } from '../../../../../demo/domains/orders/orderRecords'
import { tell } from '../../../../../demo/domains/orders/orderStates'
import { queryOf, type Fields } from '../../../../../demo/kit'
import { Platform } from '../../../../../demo/platform'
import { editAmount } from '../../shared/padAmount'
import type { CashierState } from '../useCashier'

vi.mock('@/core/notice')
vi.mock('@/core/confirm')

const paymentCode = '134567890123456789'
const reduction = 5

let platform: Platform
const orders = () => platform.records.orders.rows.filter(({ types }) => types === OrderType.facePay)

async function ask(method: string, path: string, input: Fields) {
  const headers = { 'x-token': 'clerk', 'x-source': 'MERCHANT', 'merchant-id': '1' }
  return (await platform.answer({ method, path, query: input, body: input, headers })).body
}
const travel = () => new Promise((resolve) => setTimeout(resolve, 50))
axios.defaults.adapter = async (config: InternalAxiosRequestConfig) => {
  const url = new URL(axios.getUri(config), 'http://localhost')
  const sent = (typeof config.data === 'string' ? JSON.parse(config.data) : queryOf(url)) as Fields
  await travel()
  const data = await ask(config.method!.toUpperCase(), url.pathname.replace('/sys/', ''), sent)
  await travel()
  return { data, status: 200, statusText: '', headers: {}, config }
}

/** Loaded once the back end is in place. */
let provideCashier: () => CashierState
let createScanTaker: (typeof import('../scans'))['createScanTaker']
beforeAll(async () => {
  ;({ provideCashier } = await import('../useCashier'))
  ;({ createScanTaker } = await import('../scans'))
  const { store } = await import('@/store')
  const { announceOrderNews } = await import('@/store/orderNews')
  platform = new Platform()
  platform.sessions.set('clerk', { accountId: 1 })
  platform.push = ({ event, payload }) => {
    const { id, order_number } = payload as OrderRow
    if (event === 'order') void travel().then(() => announceOrderNews(id, order_number))
  }
  store.state.merchant.merchantId = 1
})
beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

async function openCounter() {
  let cashier!: CashierState
  const setup = () => {
    cashier = provideCashier()
    return () => h('i')
  }
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:tableId', component: { setup } }] })
  await router.push('/0')
  const app = createApp(RouterView)
  app.use(router).mount(document.createElement('div'))
  return { cashier, close: () => app.unmount() }
}

const kinds = ['type', 'bill', 'reduce', 'go back', 'scan', 'cash', 'close', 'go away'] as const
interface Act {
  what: (typeof kinds)[number]
  /** What the next guest owes. */
  amount: string
  /** What happens to an amount that was asked for before, in the same moment. */
  onPhone?: 'pays' | 'expires'
  which: number
}

/** Guests pay amounts without goods in turn, also by phone when the cashier has gone on to the next. */
async function play(acts: Act[]) {
  for (const order of orders()) if (!order.pay_at) order.status = OrderStatus.paymentTimedOut
  let { cashier, close } = await openCounter()
  await vi.advanceTimersByTimeAsync(3000)
  vi.mocked(notifySuccess).mockClear()
  /** What stands on the screen, and what its guest was promised for it. */
  let typed = { text: '', due: 0 }
  const charged: [number, number][] = []
  const paidByPhone: OrderRow[] = []
  let story = ''

  const type = (text: string) => {
    while (cashier.faceToFace.typed.value) cashier.faceToFace.typed.value = cashier.faceToFace.typed.value.slice(0, -1)
    for (const digit of text) cashier.faceToFace.typed.value = editAmount(cashier.faceToFace.typed.value, Number(digit))
    typed = { text, due: Number(text) }
  }
  async function reduce() {
    if (!cashier.discounts.isOn(CounterDiscount.reduction))
      void cashier.discounts.handleSelectDiscountType(CounterDiscount.reduction, false)
    cashier.discounts.discount.value = reduction
    await cashier.discounts.updateOrderPayPrice()
    typed.due = cashier.payment.amounts.value.payPrice
  }
  async function charge(take: () => unknown) {
    const unpaid = orders().filter(({ pay_at }) => !pay_at)
    const { due } = typed
    const known = new Set(orders())
    await take()
    for (const order of orders())
      if (order.pay_at && !paidByPhone.includes(order) && (unpaid.includes(order) || !known.has(order)))
        charged.push([Number(order.pay_price), due])
  }
  async function bill(amount: string) {
    if (!cashier.dialogs.showFPayDialog || !typed.text) type(amount)
    cashier.dialogs.showFPayDialog = true
    if (!cashier.dialogs.showPayOrderDialog) await cashier.checkout.billAmount()
  }
  const asCashier: Record<Act['what'], (amount: string) => unknown> = {
    type(amount) {
      cashier.dialogs.showPayOrderDialog = false
      cashier.dialogs.showFPayDialog = true
      type(amount)
    },
    bill,
    async reduce(amount) {
      await bill(amount)
      if (cashier.dialogs.showPayOrderDialog) await reduce()
    },
    'go back': () => (cashier.dialogs.showPayOrderDialog = false),
    scan: () =>
      cashier.dialogs.showFPayDialog &&
      charge(() =>
        cashier.dialogs.showPayOrderDialog
          ? cashier.checkout.collectByCode(paymentCode)
          : cashier.checkout.collectAmountByCode(paymentCode),
      ),
    async cash(amount) {
      await bill(amount)
      await charge(cashier.checkout.collectCash)
    },
    close() {
      cashier.dialogs.showPayOrderDialog = false
      if (cashier.dialogs.showFPayDialog) cashier.checkout.closeFaceToFace()
    },
    async 'go away'() {
      close()
      await travel()
      ;({ cashier, close } = await openCounter())
    },
  }
  async function byPhone({ onPhone, which }: Act) {
    const unpaid = orders().filter(({ pay_at, status }) => !pay_at && status < OrderStatus.completed)
    const order = unpaid[which % unpaid.length]
    if (!onPhone || !order) return
    await travel()
    if (order.pay_at) return
    if (onPhone === 'pays') {
      paidByPhone.push(order)
      await ask('POST', 'order/offlinePayOrder', { order_number: order.order_number, types: PayType.wechat })
    } else {
      order.status = OrderStatus.paymentTimedOut
      tell(platform, 'order', order)
    }
  }

  for (const act of acts) {
    story += ` ${act.what}${act.what === 'type' ? act.amount : ''}${act.onPhone ? `(${act.onPhone} ${act.which})` : ''}`
    const ended = Promise.all([asCashier[act.what](act.amount), byPhone(act)])
    await vi.advanceTimersByTimeAsync(3000)
    await ended
    const told = vi.mocked(notifySuccess).mock.calls.flatMap(([text, title]) => (text === '用户支付成功' ? title : []))
    const expected = paidByPhone.map(({ pay_price }) => `当面付 ￥${Number(pay_price).toFixed(2)}`)
    expect(told.sort(), `who is told to have paid:${story}`).toEqual(expected.sort())
    for (const [amount, due] of charged) expect(amount, `what is charged:${story}`).toBe(due)
    if (cashier.dialogs.showFPayDialog)
      expect(cashier.faceToFace.typed.value, `what is typed:${story}`).toBe(typed.text)
    else typed = { text: '', due: 0 }
    if (!cashier.faceToFace.isBilled()) typed.due = Number(typed.text)
  }
  close()
}

it('each guest is charged his own amount, and each payment by phone is told', async () => {
  const acts = fc.array(
    fc.record<Act>({
      what: fc.constantFrom(...kinds),
      amount: fc.constantFrom('20', '20', '35'),
      onPhone: fc.constantFrom(undefined, undefined, undefined, 'pays', 'expires'),
      which: fc.nat(2),
    }),
    { minLength: 3, maxLength: 14 },
  )
  await fc.assert(fc.asyncProperty(acts, play), { seed: 7, numRuns: 300 })
})

it('a code that is scanned while the amount is being confirmed is not lost without a word', async () => {
  const { cashier, close } = await openCounter()
  cashier.dialogs.showFPayDialog = true
  cashier.faceToFace.typed.value = '20'
  const confirmed = cashier.checkout.billAmount()
  await createScanTaker(cashier)(paymentCode)
  expect(notifyWarning).toHaveBeenLastCalledWith('上一步还没有完成，请稍后再扫一次')
  await vi.advanceTimersByTimeAsync(1000)
  await confirmed
  close()
})
