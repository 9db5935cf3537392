import { expect, it } from 'vitest'
import { TableOrderStatus, TableState } from '@/api/codes/merchant'
import { ComboType, OrderGoodsStatus, OrderStatus } from '@/api/codes/order'
import type { Order } from '@/api/OrderApi'
import type { DiningTable } from '@/api/StoreApi'
import { billingOf, type Billing } from './billing'
import { paidTableState, type PaidTable } from './paidTable'

const { toPay, preparing, completed, cancelledByShop } = OrderStatus
const dish = { goods_count: 1, status: OrderGoodsStatus.toPay }
const owed = { status: toPay, pay_at: 0, goods: [dish] }
const paid = { status: preparing, pay_at: 1, behind_pay_price: 0, goods: [{ ...dish, status: OrderGoodsStatus.paid }] }
const byCoupon = { ...owed, goods: [{ ...dish, types: ComboType.groupBuy, status: OrderGoodsStatus.paid }] }
const returned = { ...owed, goods: [{ ...dish, refund_num: 1 }] }
const inUse = { table_status: TableState.inUse }

it.each<[string, Billing, object?, object?, boolean?]>([
  ['an order', 'owed', owed],
  ['an order, while there is more in the cart', 'unordered', owed, inUse, true],
  ['a paid order', 'paid', paid],
  ['a paid order whose guest wants more', 'unordered', paid, inUse, true],
  ['an order whose guests have eaten, whatever is in the cart', 'paid', { ...paid, status: completed }, inUse, true],
  ['a cancelled order', 'cancelled', { ...owed, status: cancelledByShop }],
  ['what coupons have paid for', 'free', byCoupon],
  ['what coupons have paid for, once it was completed', 'paid', { ...byCoupon, status: completed }],
  ['an order of which everything went back', 'nothing', returned],
  ['a table at which everything went back', 'unused', returned, inUse],
  ['a table at which nothing was ordered', 'unused', undefined, inUse],
  ['a free table', 'nothing', undefined, { table_status: TableState.free }],
  [
    'a table that waits to be cleared',
    'paid',
    undefined,
    { table_status: TableState.clearing, order_status: TableOrderStatus.paid },
  ],
  ['an empty cart at the counter', 'nothing'],
])('who bills %s finds: %s', (_, expected, order, table, hasCart = false) =>
  expect(billingOf(order as Order | undefined, table as DiningTable | undefined, hasCart)).toBe(expected),
)

const party = { ...inUse, order_id: 7, order_status: TableOrderStatus.paid }
const owes = '该桌台还有未支付的商品'
const reasonToStay = '同桌还有未支付的订单'

it.each<[string, string, object, Partial<PaidTable>?]>([
  ['of a party that has paid', 'to clear', party],
  ['that the payment has cleared', 'cleared', { table_status: TableState.free }],
  ['at which the next party sits', 'cleared', { ...party, order_id: 8 }],
  ['of a party that still owes a part', `kept: ${owes}`, { ...party, order_status: TableOrderStatus.ordered }],
  ['of a party that orders more', 'kept', party, { ordersMore: true }],
  ['whose cash another till has taken', 'kept', party, { isCashElsewhere: true }],
  ['that others have left', 'to clear', inUse, { isShared: true }],
  ['at which somebody else owes', `kept: ${reasonToStay}`, inUse, { isShared: true, reasonToStay }],
])('a table %s is %s', (_, expected, table, more) => {
  const state = paidTableState({ table: table as DiningTable, isShared: false, orderId: 7, ...more })
  expect(state).toEqual(
    expected.startsWith('kept') ? { is: 'kept', because: expected.split(': ')[1] } : { is: expected },
  )
})
