/*
 * Checks what may be done with an order and how much money can go back, against the real
 * `orderStatus` and money helpers, with nothing mocked. Each case overrides a few fields of one
 * basic order that was paid with 20. The tables cover the offers first, then the aggregated
 * delivery with its own refund codes, whether a return ends the order, partial refunds, and what
 * is left against what went back.
 */
import { expect, it } from 'vitest'
import type { Order, OrderGoodsLine } from '@/api/OrderApi'
import { endsOrder, offersOf, partialRefund, refundable, refunded } from './offers'

/**
 * `fields` is spread last, so a case can replace any default. The cast hides what is missing: an
 * order made here has no `id`, fees or `behind_pay_price` unless the case gives them.
 */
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
/**
 * One line that carries only what the refund sums and `isEmptied` read. It has no count or price,
 * so it is of no use for `partialRefund` or `endsOrder`.
 */
const returned = (refund_price: number, status = 3) => [{ refund_price, status }] as OrderGoodsLine[]
/**
 * Joins the names of the offers that are truthy, in the order in which `offersOf` lists its
 * properties. Reordering that object breaks the expected strings even if no offer changes.
 */
const told = (one: Order, isHub = false) =>
  Object.entries(offersOf(one, isHub))
    .filter(([, offered]) => offered)
    .map(([name]) => name)
    .join(' ')

// A refund of all money and a return of all lines are separate conditions. With 20 returned but
// one line left, the order isn't emptied, so `step` and `refund` stay. With its only line returned
// for 17 of 20, `step` goes but `refund` stays, because 3 can still go back.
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

// The same `refund_status` means something else here: 1 is approved for the aggregated delivery,
// while in the table above it waits for review. Hence `isHub` must reach both `offersOf` and
// `refundable`.
it.each([
  ['given back', 1, 'step forceArrive cancel'],
  ['waiting for the carrier to confirm the refund', 2, 'step forceArrive cancel refund'],
])('of the aggregated delivery, %s', (_, refund_status, offers) => {
  const one = order({ status: 4, delivery_status: 4, refund_status })
  expect(told(one, true)).toBe(offers)
  expect(refundable(one, true)).toBe(refund_status === 1 ? 0 : 20)
})

/**
 * One piece is worth 12 / 3 = 4, the figure on which the partial refunds below are built.
 */
const dish = { id: 1, total_price: 12, goods_count: 3, status: 1, pay_id: 1 }
const soup = { id: 2, total_price: 8, goods_count: 1, status: 1, pay_id: 1 }
// The counts are keyed by line id and compared with what is left of each line. Two of three dishes
// fall short, so the order goes on; a table's order never ends this way, even when the counts
// cover everything.
it.each([
  ['the last dishes of an order at the shop', { status: 4, delivery_status: 3 }, { 1: 3, 2: 1 }, true],
  ['but one', { status: 4, delivery_status: 3 }, { 1: 2, 2: 1 }, false],
  ['the last ones on their way', { status: 4, delivery_status: 4 }, { 1: 3, 2: 1 }, false],
  ['the last ones of a table', { status: 3, types: 3 }, { 1: 3, 2: 1 }, false],
])('giving back %s ends it: %j %j %s', (_, fields, counts, ends) =>
  expect(endsOrder(order({ goods: [dish, soup] as OrderGoodsLine[], ...fields }), counts)).toBe(ends),
)

/**
 * Together 5, which `partialRefund` takes off the paid sum before it shares out the rest.
 */
const fees = { package_price: 1, delivery_pay_price: 4 }
// Each case gives back two of three dishes, worth 8 of 12 at full price. Paid 9, that makes 9 × 8
// / 12 = 6; paid 14 with fees of 5, again 9 is left for the goods and 6 goes back. In the third
// case one dish went back before for 3.33, so the remaining two take all of the 6.67 and no cent
// is lost to rounding.
it.each([
  ['part of a line', { pay_price: 12 }, 8],
  ['its share of what was paid', { pay_price: 9 }, 6],
  [
    'the rest with the last',
    { pay_price: 10, goods: [{ ...dish, status: 2, refund_num: 1, refund_price: 3.33 }] },
    6.67,
  ],
  ['no fees', { pay_price: 14, ...fees }, 6],
  ['no less for a red packet for the delivery', { pay_price: 13, ...fees, item: { delivery_red_price: 4 } }, 8],
  ['no more for one that exceeds the fees', { pay_price: 9, ...fees, item: { delivery_red_price: 8 } }, 6],
  ['nothing for what is still to be paid', { pay_price: 8, goods: [{ ...dish, status: 0 }, soup] }, 0],
  [
    'its share though a weighed dish went back before',
    { pay_price: 10, goods: [dish, { ...soup, status: 3, refund_price: 4 }] },
    4,
  ],
  [
    'its share though a voucher came later',
    { pay_price: 9, goods: [dish, { id: 3, total_price: 0, goods_count: 1, status: 1, pay_id: 2 }] },
    6,
  ],
  ['the price of what was ordered later', { pay_price: 20, goods: [dish, { ...soup, pay_id: 2 }] }, 8],
  ['add-ons, too', { pay_price: 16.5, goods: [{ ...dish, total_price: undefined, price: 4, attach_price: 1.5 }] }, 11],
  [
    'an unknown part beside a weighed dish without a total',
    { pay_price: 20, goods: [dish, { ...soup, total_price: undefined, price: 8, pay_by_weight: 1 }] },
    undefined,
  ],
  ['an unknown part of two payments', { pay_price: 14, goods: [dish, { ...soup, pay_id: 2 }] }, undefined],
  ['an unknown part where the till may have lowered the fees', { pay_price: 8, channel: 0, ...fees }, undefined],
  ['an unknown part of more than it costs', { pay_price: 40 }, undefined],
])('a partial refund gives back %s', (_, fields, amount) =>
  expect(partialRefund(order({ goods: [dish], ...fields } as Partial<Order>), { 1: 2 })).toBe(amount),
)

// In the first case only the line with status 2 counts: 20 - 5 = 15, as the line with status 5
// went back before it was paid. In the second, 8 is still owed, so 12 was paid and nothing has
// come back.
it.each([
  [{ goods: [...returned(5, 2), ...returned(3, 5)] }, 15, 5],
  [{ behind_pay_price: '8.00' }, 12, 0],
  [{ refund_status: 2 }, 0, 20],
])('gives back what is left of %o', (fields, left, back) => {
  const one = order(fields as Partial<Order>)
  expect([refundable(one), refunded(one)]).toEqual([left, back])
})
