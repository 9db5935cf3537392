import type { OrderGoodsLine } from '@/api/OrderApi'
import { StockLimit } from '@/api/codes/goods'
import { HeldPacketStatus } from '@/api/codes/marketing'
import { cancelledStatuses, OrderGoodsStatus, OrderStatus, RefundStatus } from '@/api/codes/order'
import { number, yuan } from '../../kit'
import type { Records } from '../../platform'
import { isUnpaid } from '../instore/bills'
import { returnCoupons } from '../instore/comboCoupons'
import { returnPacket } from '../marketing/redPackets'
import { countPurchase, earnScore } from '../members/memberRecords'
import { stillPaid } from './orderPayments'
import type { OrderRow } from './orderRecords'

export const isCancelled = ({ status }: OrderRow) => cancelledStatuses.includes(status)
/** Nobody owes or earns anything for it any more. */
export const isOver = (order: OrderRow) => isCancelled(order) || order.refund_status === RefundStatus.approved
const isPurchase = (order: OrderRow) => order.pay_at > 0 && !isOver(order)
const paid = (order: OrderRow) => (isPurchase(order) ? stillPaid(order) : 0)
const isCompleted = ({ status }: OrderRow) => status === OrderStatus.completed || status === OrderStatus.closed
const scoreOf = (order: OrderRow) => (isCompleted(order) ? Math.floor(paid(order)) : 0)

/** How much of a line has left the stock. */
function sold(order: OrderRow, { id }: OrderGoodsLine) {
  const line = order.goods.find((one) => one.id === id)
  if (!line || isUnpaid(line) || line.status === OrderGoodsStatus.returned || !isPurchase(order)) return 0
  return line.goods_count - number(line.refund_num)
}

function moveStock(records: Records, { goods_id, sku_id }: OrderGoodsLine, count: number) {
  const goods = records.goods.find(goods_id)
  if (!goods || !count) return
  goods.sales = Math.max(0, number(goods.sales) + count)
  const size = goods.sku_list?.find((one) => one.id === sku_id)
  for (const stock of size ? [goods, size] : [goods])
    if (stock.limit === StockLimit.counted) stock.inventory = Math.max(0, number(stock.inventory) - count)
}

/** What was used on an order can be used again. */
function returnAll(records: Records, { id, order_number, counter, goods }: OrderRow) {
  const onBill = Object.values(counter?.redPackets ?? {}).map((packet) => packet?.id)
  for (const packet of records.redPacketLogs.rows) {
    if (packet.order_number !== order_number && !onBill.includes(packet.id)) continue
    if (packet.status === HeldPacketStatus.used) returnPacket(records, packet)
  }
  for (const line of goods) returnCoupons(records, id, line.id, line.goods_count)
}

/** An order's part in what its member has bought: orders, money and points. */
const meritsOf = (order: OrderRow) => [Number(isPurchase(order)), paid(order), scoreOf(order)] as const

function credit(records: Records, order: OrderRow, [orders, money, score]: readonly [number, number, number]) {
  countPurchase(records, order, orders, money)
  earnScore(records, order, score)
}

/** What a change of an order means for its member, the stock of its goods and its coupons. */
export function followOrder(records: Records, before: OrderRow, order: OrderRow) {
  // Eaten or opened goods don't return to the shelf.
  if (!isCompleted(before))
    for (const line of order.goods) moveStock(records, line, sold(order, line) - sold(before, line))
  const [orders, money, score] = meritsOf(order)
  const [ordersBefore, moneyBefore, scoreBefore] = meritsOf(before)
  if (order.uid === before.uid)
    credit(records, order, [orders - ordersBefore, yuan(money - moneyBefore), score - scoreBefore])
  else {
    credit(records, before, [-ordersBefore, -moneyBefore, -scoreBefore])
    credit(records, order, [orders, money, score])
  }
  if (isOver(order) && !isOver(before)) returnAll(records, order)
}
