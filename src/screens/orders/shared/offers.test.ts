import { expect, it } from 'vitest'
import type { Order, OrderGoodsLine } from '@/api/OrderApi'
import { offersOf, partialRefund, refundable, refunded } from './offers'

const order = (fields: Partial<Order>) =>
  ({
    types: 1,
    channel: 2,
    delivery_status: 0,
    delivery_method: 1,
    refund_status: 0,
    pay_price: 20,
    goods: [],
    ...fields,
  }) as Order
const returned = (refund_price: number, status = 3) => [{ refund_price, status }] as OrderGoodsLine[]
const told = (one: Order, isHub = false) =>
  Object.entries(offersOf(one, isHub))
    .filter(([, offered]) => offered)
    .map(([name]) => name)
    .join(' ')

it.each<[string, Partial<Order>, string]>([
  ['on its way', { status: 4, delivery_status: 4 }, 'step forceArrive cancel refund'],
  ['on its way, with a refund to review', { status: 4, delivery_status: 4, refund_status: 1 }, 'cancel refund'],
  ['ready, with a refund to review', { types: 2, status: 5, delivery_method: 3, refund_status: 1 }, 'cancel refund'],
  ['ready', { types: 2, status: 5, delivery_method: 3 }, 'step pickUp cancel refund'],
  ['given up by its rider', { status: 4, delivery_status: 7 }, 'step cancel refund'],
  ['a table that owes', { types: 3, status: 3, behind_pay_price: '5.00' }, 'owes step cashier cancel refund'],
  ['ordered at the counter to be paid later', { types: 2, status: 1, channel: 0 }, 'step cashier cancel'],
  ['ordered by phone and not paid', { types: 2, status: 1 }, 'step cancel'],
  ['completed', { status: 8 }, 'step refund afterRefund'],
  ['completed and given back', { status: 8, refund_status: 2 }, 'step'],
  [
    'completed, with a line left',
    { status: 8, goods: [...returned(20), ...returned(0, 1)] },
    'step refund afterRefund',
  ],
  ['completed, with every line given back', { status: 8, goods: returned(20) }, ''],
  ['ready, with every line given back', { types: 2, status: 5, delivery_method: 3, goods: returned(20) }, 'cancel'],
  ['to be made, but for its delivery given back', { status: 3, goods: returned(17) }, 'cancel refund'],
])('%s', (_, fields, offers) => expect(told(order(fields))).toBe(offers))

it.each([
  ['given back', 1, 'step forceArrive cancel'],
  ['waiting for the carrier to confirm the refund', 2, 'step forceArrive cancel refund'],
])('of the aggregated delivery, %s', (_, refund_status, offers) => {
  const one = order({ status: 4, delivery_status: 4, refund_status })
  expect(told(one, true)).toBe(offers)
  expect(refundable(one, true)).toBe(refund_status === 1 ? 0 : 20)
})

it.each([
  ['part of a line', {}, 8],
  ['no more than was paid', { pay_price: 5 }, 5],
  ['nothing for what is still to be paid', { goods: [{ id: 1, total_price: 12, goods_count: 3, status: 0 }] }, 0],
])('a partial refund gives back %s', (_, fields, amount) => {
  const goods = [{ id: 1, total_price: 12, goods_count: 3, status: 1 }]
  expect(partialRefund(order({ goods, ...fields } as Partial<Order>), { 1: 2 })).toBe(amount)
})

it.each([
  [{ goods: [...returned(5, 2), ...returned(3, 5)] }, 15, 5],
  [{ behind_pay_price: '8.00' }, 12, 0],
  [{ refund_status: 2 }, 0, 20],
])('gives back what is left of %o', (fields, left, back) => {
  const one = order(fields as Partial<Order>)
  expect([refundable(one), refunded(one)]).toEqual([left, back])
})
