import { expect, it } from 'vitest'
import { OrderStatus } from '@/api/codes/order'
import type { Order } from '@/api/OrderApi'
import type { AwaitOrder } from '@/store/merchant'
import { questionBefore, takenBack, type Seat } from './heldOrder'

const counter: Seat = { table_id: 0 }
const shared: Seat = { table_id: 3, table_title: 'A3' }
const party: Seat = { table_id: 5, table_title: 'B5', party: { orderId: 7 } }
const nextParty: Seat = { ...party, party: { orderId: 8 } }

interface Held {
  at: Seat
  /** Where its guest's order 7 is by now, if he has one that can be read. */
  orderAt?: Seat
  isCancelled?: boolean
  /** The goods came back from that order. */
  isReturned?: boolean
}
interface Expected {
  asks?: string
  refuses?: true
  /** The order that they join. */
  joins?: number
  /** The order stays where it is, and what was noted on it goes along. */
  leaves?: true
}

it.each<[string, Held, Seat, Expected]>([
  ['before he has ordered', { at: shared }, shared, {}],
  ['with his order', { at: shared, orderAt: shared }, shared, { joins: 7 }],
  ['with goods that came back', { at: counter, orderAt: counter, isReturned: true }, counter, { joins: 7 }],
  ['who was moved here', { at: party, orderAt: shared }, shared, { joins: 7 }],
  ['who was moved away', { at: shared, orderAt: party }, shared, { asks: '挂在“B5”，确定取到“A3”' }],
  ['of a table, at the counter', { at: shared }, counter, { asks: '挂在“A3”，确定取到“柜台”' }],
  [
    'of the counter, whose order is at this table',
    { at: counter, orderAt: shared },
    shared,
    { asks: '挂在“柜台”，确定取到“A3”', joins: 7 },
  ],
  [
    'of a table, with goods that came back',
    { at: shared, orderAt: shared, isReturned: true },
    counter,
    { asks: '挂在“A3”，确定取到“柜台”', leaves: true },
  ],
  [
    'whose order can not be read',
    { at: shared, isReturned: true },
    counter,
    { asks: '挂在“A3”，确定取到“柜台”', refuses: true },
  ],
  ['of the party', { at: party, orderAt: party }, party, { joins: 7 }],
  ['of the party, with goods that came back', { at: party, orderAt: party, isReturned: true }, party, { joins: 7 }],
  [
    'of the party before',
    { at: party, orderAt: party, isReturned: true },
    nextParty,
    { asks: '属于这桌之前的订单，确定取到“B5”', joins: 8, leaves: true },
  ],
  [
    'of a party that has ordered anew, since its order was cancelled',
    { at: party, orderAt: party, isCancelled: true },
    nextParty,
    { joins: 8 },
  ],
])('a held order is taken back for a guest %s', (_, { at, orderAt, isCancelled, isReturned }, seat, expected) => {
  const line = { cart_key: 'a', id: 1, from: isReturned ? { id: 7 } : undefined }
  const held = { ...at, goods_list: [line], remark: '不要葱' } as unknown as AwaitOrder
  const own = orderAt && {
    id: 7,
    status: isCancelled ? OrderStatus.cancelledByShop : OrderStatus.toPay,
    remark: '少盐',
    table: orderAt.table_id ? { id: orderAt.table_id, title: orderAt.table_title } : undefined,
  }
  const { asks, refuses, joins, leaves } = expected
  expect(questionBefore(seat, held, own as Order | undefined)).toBe(asks && `这单${asks}吗？`)
  const taken = takenBack(seat, held, own as Order | undefined)
  if (refuses) return expect(taken).toBeUndefined()
  expect(taken!.orderId).toBe(joins)
  expect(taken!.lines).toEqual([leaves ? { ...line, from: undefined } : line])
  expect(taken!.notes).toEqual(leaves ? ['少盐', '不要葱'] : ['不要葱'])
})
