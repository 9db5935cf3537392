import type { Order, OrderGoodsLine } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'
import { ComboType, OrderGoodsStatus, OrderStatus, SetMealSource } from '@/api/codes/order'
import { gramsOf, isWeighed, lineTotal } from '@/components/codes/orderedQuantity'
import { add, decimal, divide, multiply, round, subtract } from '@/core/money'
import { orderedAmount } from '../../shared/orderedAmount'
import { newKey, withSpecifications, type CartLine } from '../cart/cartLines'

export const isCancelled = ({ status }: Pick<Order, 'status'>) =>
  status >= OrderStatus.cancelledByCustomer && status <= OrderStatus.paymentTimedOut
/** Its guests have eaten, and their table waits to be cleared. */
export const isCompleted = ({ status }: Pick<Order, 'status'>) =>
  status === OrderStatus.completed || status === OrderStatus.closed
export const isOver = (order: Pick<Order, 'status'>) => isCompleted(order) || isCancelled(order)
/** Nothing is owed any more. An order that was never paid may have no due amount either. */
export const isPaid = ({ pay_at, behind_pay_price }: Pick<Order, 'pay_at' | 'behind_pay_price'>) =>
  pay_at > 0 && decimal(behind_pay_price).eq(0)

export const isUnpaid = ({ status }: OrderGoodsLine) => !status || status === OrderGoodsStatus.unpaid
const isVoucher = ({ types }: OrderGoodsLine) => types === ComboType.voucher
/** Those that went back count, too. */
export const countVouchers = (order: Order | undefined) =>
  add(...(order?.goods ?? []).filter(isVoucher).map(({ goods_count }) => goods_count))
export const kindTag = ({ types }: Pick<OrderGoodsLine, 'types'>) =>
  types === ComboType.groupBuy ? '套餐' : types === ComboType.timesCard ? '次卡' : ''
/** What went back of a line: the money, or its price if it hadn't been paid. */
export function returnedAmount(line: OrderGoodsLine) {
  const { status, refund_price, refund_num, goods_count } = line
  if (status === OrderGoodsStatus.refunded || status === OrderGoodsStatus.partlyRefunded) return refund_price
  const total = lineTotal(line)
  return total === undefined ? undefined : round(divide(multiply(total, refund_num), goods_count))
}

/** Lines that were ordered together. In a pocket order each pocket is paid on its own. */
export interface Pocket {
  label?: string
  pay_id?: number
  lines: OrderGoodsLine[]
  unpaid: OrderGoodsLine[]
  /** Nothing where nobody can tell it. */
  pocket_price?: number
}

/** Pockets are cut before lines are left out: the line that carries the label may have been refunded. */
function pocketsOf(all: OrderGoodsLine[], shown: OrderGoodsLine[], owed: OrderGoodsLine[]): Pocket[] {
  const starts = all.flatMap(({ pocket }, index) => (pocket || !index ? index : []))
  return starts
    .map((start, place) => {
      const first = all[start]!
      const lines = all.slice(start, starts[place + 1]).filter((line) => shown.includes(line))
      const unpaid = lines.filter((line) => owed.includes(line))
      const amounts = unpaid.map(orderedAmount)
      const pocket_price = amounts.includes(undefined) ? undefined : add(...amounts)
      const label = kindTag(first) ? undefined : first.pocket
      return { label, pay_id: first.pay_id, lines, unpaid, pocket_price }
    })
    .filter(({ lines }) => lines.length)
}

/** An order's lines as the cashier lists them, with counts net of refunds. */
export function filterOldGoodsList(order: Order | undefined, wantsPaidOnly: boolean) {
  const delivered = order?.goods ?? []
  const isPocketOrder = order?.is_auto_orders === Flag.on
  const paidOnly = isPocketOrder && wantsPaidOnly
  const all = delivered.map((line) => ({ ...line, goods_count: Math.round(line.goods_count - (line.refund_num ?? 0)) }))
  const goods = all.filter((line) => !isVoucher(line) && line.goods_count > 0)
  const oldGoodsList = goods.filter(({ status }) => !paidOnly || status === OrderGoodsStatus.paid)
  const notPaymentGoodsList = order && isCancelled(order) ? [] : goods.filter(isUnpaid)
  const vouchers = all.filter(
    (line) =>
      isVoucher(line) &&
      (paidOnly ? line.status === OrderGoodsStatus.paid : (line.status ?? 0) <= OrderGoodsStatus.paid),
  )
  return {
    isPocketOrder,
    oldGoodsList,
    pockets: pocketsOf(all, oldGoodsList, notPaymentGoodsList),
    notPaymentGoodsList,
    refundedGoodsList: delivered.filter(
      (line) => !isVoucher(line) && (!!line.refund_num || (line.status > OrderGoodsStatus.paid && !isUnpaid(line))),
    ),
    oldVoucherList: vouchers.filter(({ set_meal_source }) => set_meal_source !== SetMealSource.douyin),
    oldDouYinVoucherList: vouchers.filter(({ set_meal_source }) => set_meal_source === SetMealSource.douyin),
  }
}

const leftOn = (order: Order | undefined) =>
  (order?.goods ?? []).filter(({ goods_count, refund_num }) => goods_count > (refund_num ?? 0))

/** The coupons paid for everything that is left of the order. */
export function needsNoPayment(order: Order | undefined): boolean {
  const left = leftOn(order)
  return left.length > 0 && left.every((line) => !!kindTag(line) && line.status === OrderGoodsStatus.paid)
}

/** A list of orders may come without their goods. */
export const isOwed = (order: Order) => !isPaid(order) && (!order.goods?.length || leftOn(order).some(isUnpaid))

/** Every dish went back. Vouchers may be left. */
export const isEmptied = (order: Order) => !!order.goods?.length && leftOn(order).every(isVoucher)

/** An ordered line back in the cart. Of a weighed one only the whole weight and its amount are known. */
export function cartLineOf(line: OrderGoodsLine): CartLine {
  const { title, thumb, pay_by_weight } = line
  const weight = isWeighed(line) ? gramsOf(line) : line.weight
  return {
    cart_key: newKey(),
    id: line.goods_id || line.id,
    is_type: line.sku_id ? withSpecifications : 1,
    sku_id: line.sku_id || 0,
    title,
    thumb,
    price: isWeighed(line) && line.total_price ? subtract(line.total_price, line.attach_price) : line.price,
    goods_count: line.goods_count || 1,
    pay_by_weight,
    goods_weight: isWeighed(line) ? weight : 0,
    weight,
    standard: line.standard ?? '',
    attach: line.attach ?? '',
    attach_price: line.attach_price ?? 0,
    attach_ids_list: line.attach_ids_list ?? [],
  }
}
