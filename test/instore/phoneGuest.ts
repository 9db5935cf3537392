import { add } from '../../src/core/money'
import { bill, owing, owingForPocket, reprice, seat } from '../../demo/domains/instore/bills'
import type { OrderRow } from '../../demo/domains/orders/orderRecords'
import { addOrder, paidFields, tell } from '../../demo/domains/orders/orderStates'
import type { Demo } from '../signIn'

/** A guest orders one more by phone. The windows hear of it once somebody tells them. */
export function orderMore({ platform }: Demo, order: OrderRow) {
  const [line] = order.goods
  const more = { ...line!, id: order.goods.length + 1, status: 0, refund_num: 0, refund_price: 0 }
  order.goods = [...order.goods, more]
  reprice(platform.records, order)
}

/** Another guest at the same shared table orders as much, and pays at once. */
export function orderAndPayBeside(
  demo: Demo,
  { merchant_id, uid, types, delivery_method, channel, goods, table }: OrderRow,
) {
  const { records } = demo.platform
  const lines = goods.map((line) => ({ ...line }))
  const order = addOrder(records, { merchant_id, uid, types, delivery_method, channel, lines })
  seat(records, order, table!.id)
  bill(records, order, add(...lines.map(({ total_price }) => total_price)))
  payByPhone(demo, order)
  return order
}

/** One of several guests pays for what was ordered last. */
export function payLastBatch({ platform }: Demo, order: OrderRow) {
  const payId = order.goods.at(-1)!.pay_id
  const { amount } = owingForPocket(platform.records, payId)
  const left = owing(platform.records, order).amount - amount
  const goods = order.goods.map((line) => (line.pay_id === payId ? { ...line, status: 1 } : line))
  Object.assign(order, paidFields(order, 1), { goods, behind_pay_price: left })
  tell(platform, 'order', order)
}

export function payByPhone({ platform }: Demo, order: OrderRow) {
  Object.assign(order, paidFields(order, 1), { status: 3 })
  tell(platform, 'order', order)
}
