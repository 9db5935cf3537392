import fc from 'fast-check'
import { beforeAll, expect, it } from 'vitest'
import { CounterDiscount, PayType } from '@/api/codes/money'
import { ComboType, OrderType } from '@/api/codes/order'
import type { Order } from '@/api/OrderApi'
import { partialRefund } from '@/screens/orders/shared/offers'
import { number, yuan, type Fields } from '../../kit'
import { Platform } from '../../platform'
import { issue } from '../marketing/redPackets'
import { paymentsOf } from './orderPayments'
import type { OrderRow } from './orderRecords'

const shop = 1
const { reduction, rate, roundOff } = CounterDiscount
let platform: Platform
/** Dishes by their price. The one for 20 comes in a box for 1. */
let menu: Record<number, number>

async function ask(path: string, input: Fields) {
  const headers = { 'x-token': 'clerk', 'x-source': 'MERCHANT', 'merchant-id': String(shop) }
  const { body } = await platform.answer({ method: 'POST', path: `order/${path}`, query: {}, body: input, headers })
  expect((body as Fields).msg).toBe('ok')
  return (body as { data: Fields }).data
}

beforeAll(() => {
  platform = new Platform()
  platform.sessions.set('clerk', { accountId: 1 })
  const { goods } = platform.records
  const plain = goods.rows.find(({ title }) => title === '溏心卤蛋')!
  const add = (price: number) => goods.add({ ...plain, id: 0, price, limit: 2, box_fee: price === 20 ? 1 : 0 }).id
  menu = Object.fromEntries([3, 3.33, 10, 12.8, 20].map((price) => [price, add(price)]))
})

type Step = (order: OrderRow) => Promise<unknown>
const add =
  (price: number, count = 1): Step =>
  ({ id }) =>
    ask('addGoodsByOrder', { order_id: id, goods_ids: [menu[price]], quantity_list: [count] })
const discount =
  (types: number, price: number): Step =>
  ({ id }) =>
    ask('orderPayPrice', { id, types, price })
const cash: Step = ({ order_number }) => ask('offlinePayOrder', { order_number })
const wallet =
  (uid: number): Step =>
  ({ order_number }) =>
    ask('payOrder', { order_number, uid, types: PayType.balance })
const packet =
  (kind: string, money: number): Step =>
  ({ id, uid }) => {
    const { id: log } = issue(platform.records, platform.records.activities.get(1), uid, { merchant_id: shop, money })
    return ask('order', { order_id: id, [`${kind}_red_log_id`]: log })
  }
/** For 50. */
const voucher: Step = ({ id }) => {
  const { combos, comboCoupons } = platform.records
  const combo = combos.rows.find((one) => one.merchant_id === shop && one.set_meal_type === ComboType.voucher)!
  const { code } = comboCoupons.rows.find((one) => one.combo_id === combo.id && !one.times_used)!
  return ask('addGoodsByOrder', { order_id: id, set_meal_list: [{ set_meal_number: code }] })
}
/** By its place on the bill. */
const back =
  (line: number, count = 1): Step =>
  ({ id }) =>
    ask('partRefund', { id, goods: { [line]: count } })

async function begin(price: number, count: number, type: number) {
  const { order_number } = await ask('order', { goods_ids: [menu[price]], quantity_list: [count], type, uid: 2 })
  return platform.records.orders.rows.find((one) => one.order_number === order_number)!
}

const { pickup, takeout } = OrderType
it.each<[string, { first: number; count?: number; type?: number; steps: Step[]; returned: number[]; due?: number }]>([
  ['9折', { first: 12.8, steps: [add(3), discount(rate, 9), cash, back(1), back(2)], returned: [11.52, 2.7] }],
  [
    'a reduction doesn’t lower what was paid later',
    {
      first: 10,
      steps: [add(10), discount(reduction, 6), cash, add(10), cash, back(3), back(1), back(2)],
      returned: [7, 7, 10],
    },
  ],
  [
    'each guest gets back what he paid',
    { first: 10, steps: [wallet(2), add(10), discount(reduction, 5), wallet(3), back(1), back(2)], returned: [10, 5] },
  ],
  ['one of three', { first: 10, count: 3, steps: [discount(rate, 9), cash, back(1)], returned: [9] }],
  [
    'a percentage of the fees stays paid',
    { first: 10, type: takeout, steps: [discount(rate, 5), cash, back(1)], returned: [5] },
  ],
  ['a box stays paid', { first: 20, steps: [cash, back(1)], returned: [20] }],
  [
    'a red packet for the delivery',
    { first: 10, type: takeout, steps: [packet('delivery', 4), cash, back(1)], returned: [10] },
  ],
  ['a red packet of the shop', { first: 10, steps: [packet('merchant', 4), cash, back(1)], returned: [6] }],
  [
    'one went back before the payment',
    { first: 10, count: 3, steps: [back(1), discount(rate, 5), cash, back(1), back(1)], returned: [10] },
  ],
  [
    'a voucher goes back with the last dish, and nothing is owed for it',
    { first: 20, count: 3, steps: [voucher, cash, back(1, 3), add(3), voucher], returned: [10, 0, 0, 0], due: 0 },
  ],
  [
    'a rounded bill stays paid when more is ordered',
    {
      first: 12.8,
      steps: [discount(roundOff, 2), cash, add(3), add(10), back(2), add(10)],
      returned: [0, 0, 0, 0],
      due: 20,
    },
  ],
  [
    'what was rounded up is not owed again',
    { first: 12.8, steps: [discount(rate, 3), discount(roundOff, 2), cash, add(3), back(2)], returned: [0, 0] },
  ],
  [
    'a later percentage leaves out what went back',
    { first: 20, steps: [add(10), cash, back(1), add(10), discount(rate, 5)], returned: [20, 0, 0], due: 0 },
  ],
  [
    'a later percentage counts what is left',
    { first: 20, steps: [add(10), cash, back(1), add(10), discount(rate, 8)], returned: [20, 0, 0], due: 6 },
  ],
  [
    'nothing is owed for a discount that was given back',
    { first: 10, steps: [discount(reduction, 6), cash, back(1), add(3)], returned: [4, 0], due: 3 },
  ],
])('%s', async (_, { first, count = 1, type = pickup, steps, returned, due = 0 }) => {
  for (const member of platform.records.members.rows) member.balance = 500
  const order = await begin(first, count, type)
  for (const step of steps) await step(order)
  expect(order.goods.map((line) => number(line.refund_price))).toEqual(returned)
  expect(order.counter?.refunded).toBeCloseTo(
    returned.reduce((sum, money) => sum + money, 0),
    2,
  )
  expect(number(order.behind_pay_price)).toBe(due)
})

it('a clerk without the right to refund returns only what was not paid', async () => {
  const order = await begin(10, 2, pickup)
  const { records, sessions } = platform
  const returnOne = async () => {
    const headers = { 'x-token': 'beginner', 'merchant-id': String(shop) }
    const body = { id: order.id, goods: { 1: 1 } }
    return (await platform.answer({ method: 'POST', path: 'order/partRefund', query: {}, body, headers })).body
  }
  sessions.set('beginner', { accountId: records.accounts.rows.find(({ account }) => account === 'clerk')!.id })
  expect(await returnOne()).toMatchObject({ msg: 'ok' })
  await cash(order)
  expect(await returnOne()).toMatchObject({ msg: '没有权限' })
  expect(order.goods[0]!.refund_num).toBe(1)
})

const isOwed = ({ transaction_id, behind_pay_price, pay_price }: OrderRow) =>
  number(transaction_id ? behind_pay_price : pay_price) > 0
it('all goods of a payment return exactly what was paid for them, in any order, as the console tells', async () => {
  const step = fc.record({
    act: fc.constantFrom('add', 'back', 'back', 'discount', 'pay'),
    price: fc.constantFrom(3, 3.33, 10, 12.8),
    pick: fc.nat(8),
  })
  let told = 0
  await fc.assert(
    fc.asyncProperty(fc.array(step, { maxLength: 12 }), async (story) => {
      const order = await begin(10, 3, pickup)
      const left = () => order.goods.filter(({ goods_count, refund_num }) => goods_count > number(refund_num))
      async function giveBack(pick: number) {
        const line = left()[pick % left().length]
        if (!line) return
        const [expected, before] = [partialRefund(order as Order, { [line.id]: 1 }), number(order.counter?.refunded)]
        await back(line.id)(order)
        if (expected === undefined) return
        told++
        const returned = yuan(number(order.counter?.refunded) - before)
        // Two payments for one dish are rounded twice.
        expect(Math.abs(yuan(returned - expected)), 'beside what the console told').toBeLessThanOrEqual(0.01)
      }
      for (const { act, price, pick } of story) {
        if (act === 'add') await add(price, 1 + (pick % 3))(order)
        else if (act === 'back') await giveBack(pick)
        else if (isOwed(order)) await (act === 'pay' ? cash : discount(pick % 2, 1 + pick))(order)
      }
      while (left().length) await giveBack(story.length)
      const payments = paymentsOf(order)
      expect(payments.map(({ back: returned }) => returned)).toEqual(payments.map(({ money }) => money))
      expect(order.goods.reduce((sum, { refund_price }) => sum + number(refund_price), 0)).toBeCloseTo(
        payments.reduce((sum, { money }) => sum + money, 0),
        2,
      )
      expect(isOwed(order)).toBe(false)
    }),
    { seed: 59, numRuns: 300 },
  )
  expect(told).toBeGreaterThan(300)
})
