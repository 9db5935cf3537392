import type { OrderGoodsLine } from '@/api/OrderApi'
import type { CashierPayment, DiningTable } from '@/api/StoreApi'
import { Flag } from '@/api/codes/flag'
import { TableOrderStatus, TableState } from '@/api/codes/merchant'
import { CounterDiscount } from '@/api/codes/money'
import { ComboType, OrderGoodsStatus, OrderType } from '@/api/codes/order'
import { number, yuan, type Table } from '../../kit'
import type { Records } from '../../platform'
import { returnPacket } from '../marketing/redPackets'
import { basketOf, reckon, sharesOf, type Subsidy } from '../orders/orderMoney'
import type { OrderRow } from '../orders/orderRecords'
import { promisePromoters } from '../scrm/distribution'
import { returnCoupons } from './comboCoupons'

export type TableRow = Omit<DiningTable, 'area_type' | 'type' | 'order' | 'order_num'>
declare module '../../platform' {
  interface Records {
    /** One placing of goods on an order. Pockets are paid by these numbers. */
    cashierPayments: Table<{ id: number; pay_number: string; order_id: number; amount: number }>
  }
}

export const idle = {
  table_status: TableState.free,
  order_status: TableOrderStatus.none,
  people_num: 0,
  order_id: 0,
  member_id: 0,
}
export const clear = (table: TableRow) => Object.assign(table, idle)

export const sum = <Row>(rows: Row[], amountOf: (row: Row) => unknown) =>
  yuan(rows.reduce((total, row) => total + number(amountOf(row)), 0))
export const isUnpaid = ({ status }: OrderGoodsLine) =>
  status === OrderGoodsStatus.toPay || status === OrderGoodsStatus.unpaid
/** What went back of a line, at the menu's price. With a discount less money was returned. */
export const returnedWorth = ({ total_price, goods_count, refund_num }: OrderGoodsLine) =>
  (number(total_price) * number(refund_num)) / goods_count
export const lineAmount = (line: OrderGoodsLine) => number(line.total_price) - returnedWorth(line)

/** What is left to pay of the whole order, what was paid, and the sum of both. */
export function owing(_records: Records, order: OrderRow): CashierPayment & { amount: number; have_paid: number } {
  const count_price = number(order.pay_price)
  const amount = order.transaction_id ? number(order.behind_pay_price) : count_price
  return {
    pay_number: `P${order.order_number}`,
    order_number: order.order_number,
    amount,
    have_paid: yuan(count_price - amount),
    count_price,
    time: order.order_time,
  }
}

/** The same of one pocket. */
export function owingForPocket(records: Records, payId: unknown): ReturnType<typeof owing> {
  const { id, order_id, pay_number } = records.cashierPayments.get(payId)
  const order = records.orders.get(order_id)
  const whole = owing(records, order)
  const lines = order.goods.filter(({ pay_id }) => pay_id === id)
  const amount = Math.min(whole.amount, sum(lines.filter(isUnpaid), lineAmount))
  const have_paid = sum(
    lines.filter((line) => !isUnpaid(line)),
    lineAmount,
  )
  return { ...whole, pay_number, amount, have_paid, count_price: yuan(amount + have_paid) }
}

/** Opens a payment for the lines that have none yet. */
export function bill(records: Records, order: OrderRow, amount: number) {
  const payment = records.cashierPayments.add({ pay_number: '', order_id: order.id, amount: yuan(amount) })
  payment.pay_number = `P${order.order_number}${String(payment.id).padStart(4, '0')}`
  const lines = order.goods.filter(({ pay_id }) => !pay_id)
  for (const line of lines) line.pay_id = payment.id
  if (order.is_auto_orders === Flag.on && lines[0])
    lines[0].pocket = `${order.goods.filter(({ pocket }) => pocket).length + 1}号口袋`
  if (order.types === OrderType.inStore) order.behind_pay_price = owing(records, order).amount
  return payment.id
}

interface UsedPacket {
  id: number
  title: string
  money: number
  /** What platform and agent bear of it, per cent. */
  platform: number
  agent: number
}

/** What the counter took off an order. The shop bears all but what was agreed for red packets. */
export interface CounterChanges {
  discount?: { types: number; price: number }
  /** Of what is owed now. Less than 0 where it was rounded up. */
  roundOff?: number
  /** The same of what is paid. */
  paidRoundOff?: number
  /** Goods that went back before they were paid. */
  returned?: number
  /** Money that went back for goods that were paid. */
  refunded?: number
  redPackets?: Record<string, UsedPacket | undefined>
  /** What platform and agent bear of them, in yuan. */
  subsidy?: Subsidy
  log?: { title: string; money: number }[]
}

/** Works out the price anew after lines, coupons or discounts changed. What was paid stays paid. */
export function reprice(records: Records, order: OrderRow) {
  const paid = owing(records, order).have_paid
  const changes = (order.counter ??= {})
  const { discount, redPackets = {}, refunded, paidRoundOff } = changes
  const { pay_price: before } = reckon({ ...basketOf(order), subsidy: order.subsidy })

  /** What is left to pay of so much, and what the discounts take off. */
  function discounted(price: number, have_paid: number) {
    const log: { title: string; money: number }[] = []
    function takeOff(title: string, wanted: number) {
      const money = yuan(Math.min(wanted, Math.max(0, price - have_paid)))
      if (money) log.push({ title, money })
      price = yuan(price - money)
      return money
    }
    if (discount?.types === CounterDiscount.rate)
      takeOff(`${discount.price}折`, price - yuan((price * discount.price) / 10 + 1e-9))
    else if (discount) takeOff('立减', discount.price)
    const subsidy: Subsidy = { kind: 'red', platform: 0, agent: 0 }
    for (const packet of Object.values(redPackets)) {
      const money = packet ? takeOff(packet.title, packet.money) : 0
      for (const payer of ['platform', 'agent'] as const)
        subsidy[payer] = yuan(subsidy[payer] + (money * number(packet?.[payer])) / 100)
    }
    for (const line of order.goods.filter((one) => one.types === ComboType.voucher))
      takeOff(line.title, number(line.original_price) * (line.goods_count - number(line.refund_num)))
    takeOff('抹零', number(changes.roundOff))
    return { log, subsidy, due: Math.max(0, yuan(price - have_paid)) }
  }
  // What was rounded off counts as paid, and goes back with that payment.
  const covered = yuan(paid + number(paidRoundOff))
  const kept = paid ? yuan(covered * (1 - number(refunded) / paid)) : covered
  // What went back after it was paid counts no more, nor does its money. Rounding must not leave a cent to pay.
  const all = discounted(yuan(before - number(changes.returned)), covered)
  const left = discounted(yuan(before - sum(order.goods, returnedWorth)), kept)
  const due = Math.abs(all.due - left.due) < 0.05 ? all.due : left.due
  const price = yuan(paid + due)
  changes.log = left.log
  changes.subsidy = all.subsidy

  const amounts = reckon({ ...basketOf(order), agreed: price })
  const used = Object.entries(redPackets).flatMap(([kind, packet]) =>
    packet
      ? [
          [`${kind}_red_log_id`, packet.id],
          [`${kind}_red_title`, packet.title],
          [`${kind}_red_price`, packet.money],
        ]
      : [],
  )
  Object.assign(order, amounts, {
    discounted_price: yuan(number(amounts.discounted_price) - number(changes.returned)),
    behind_pay_price: order.transaction_id || order.types === OrderType.inStore ? due : 0,
    item: { ...amounts.item, ...Object.fromEntries(used) },
  })
  Object.assign(order, sharesOf(order))
  promisePromoters(records, order)
}

/** Their members can use the red packets again. */
export function returnPackets(records: Records, order: OrderRow) {
  for (const packet of Object.values(order.counter?.redPackets ?? {}))
    if (packet) returnPacket(records, records.redPacketLogs.get(packet.id))
  order.counter = { ...order.counter, redPackets: {} }
}

/**
 * After a partial refund: goods that were not paid yet leave the bill, and a withdrawn voucher can be used again. With the last
 * dish go the red packets, and a discount that was paid with. Before the payment it stays: the dish is perhaps only corrected.
 */
export function followRefund(records: Records, order: OrderRow, before: OrderGoodsLine[]) {
  order.refund_part_price = sum(order.goods, returnedWorth)
  let isOpen = number(order.behind_pay_price) > 0
  for (const [index, line] of order.goods.entries()) {
    const old = before[index]!
    if (line === old) continue
    returnCoupons(records, order.id, line.id, number(line.refund_num) - number(old.refund_num))
    if (!isUnpaid(old) && line.types !== ComboType.voucher) continue
    const returned = yuan(number(order.counter?.returned) + returnedWorth(line) - returnedWorth(old))
    order.counter = { ...order.counter, returned, roundOff: 0 }
    isOpen = true
  }
  // A takeout order takes no more goods, and its delivery stays as it was paid.
  const isEmptied =
    order.types !== OrderType.takeout && order.goods.every(({ refund_num, goods_count }) => refund_num === goods_count)
  if (isEmptied) returnPackets(records, order)
  if (isOpen) reprice(records, order)
  if (!isEmptied) return
  const discount = order.transaction_id ? undefined : order.counter?.discount
  order.counter = { ...order.counter, discount, roundOff: 0, paidRoundOff: 0 }
}

/** Tables remember the order that stands on them. */
export function seat(records: Records, order: OrderRow, tableId: number) {
  const table = records.diningTables.find(tableId)
  if (!table) return
  Object.assign(table, { table_status: TableState.inUse, order_status: TableOrderStatus.ordered, order_id: order.id })
  const { id, title } = table
  order.table = {
    id,
    title,
    area_type: records.tableAreas.find(table.area_type_id),
    type: records.tableTypes.find(table.type_id),
  }
}
