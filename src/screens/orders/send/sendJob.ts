import type { TeamQuote } from '@/api/DeliveryApi'
import type { Order } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'
import { DeliveryStatus, OrderStatus } from '@/api/codes/order'
import { confirmBox } from '@/core/confirm'
import { add, decimal, yuan, type Amount } from '@/core/money'
import { orderRecord } from '../shared/record'
import type { Carrier } from '../shared/trip'

/** What has to be carried, and in which way it is given away. */
export interface SendJob {
  merchantId?: number
  /** The delivery order that the host acts on. Without it, those of `orderNumber` are looked up. */
  orderId?: string | number
  /** Riders are looked for around the shop: [lng, lat]. */
  merchantLocation: (number | undefined)[]
  orderNumber?: string
  transactionId?: string
  /** A rider has it already and hands it to another one. */
  isTransfer?: boolean
  deliveryMethod?: number
  /** The delivery fee, in yuan. */
  money?: number
  /** The transfer station that the order goes through; 0 for none. */
  hubId?: number
  /** Sends through the aggregated delivery service. */
  isQx?: boolean
  /** Who carries it, where the host shows that; empty where it shows that nobody does. */
  carrier?: Carrier
}

const waiting = [DeliveryStatus.none, DeliveryStatus.toAccept, DeliveryStatus.failed, DeliveryStatus.toAcceptByCarrier]
const carried = [DeliveryStatus.toCollect, DeliveryStatus.atShop, DeliveryStatus.onTheWay]
type Delivered = Pick<Order, 'status' | 'delivery_status'>
/** Nobody carries it yet, or nobody any more. A state of 0 may be left out. */
export const waitsForCarrier = ({ status, delivery_status }: Delivered) =>
  status === OrderStatus.inDelivery && waiting.includes(delivery_status || DeliveryStatus.none)
export const isCarried = ({ status, delivery_status }: Delivered) =>
  status === OrderStatus.inDelivery && carried.includes(delivery_status)

export const sendJobOf = (order: Order): SendJob => ({
  merchantId: order.merchant_id || order.merchant?.id,
  merchantLocation: [order.merchant?.lng, order.merchant?.lat],
  orderNumber: order.order_number,
  transactionId: order.transaction_id,
  isTransfer: isCarried(order),
  deliveryMethod: order.delivery_method,
  money: add(order.delivery_price),
  hubId: order.hub_id ?? 0,
})

/** The order that is acted on, as far as the job names it. */
export const sendRecord = ({ orderNumber, orderId }: Pick<SendJob, 'orderNumber' | 'orderId'>) =>
  orderNumber ? orderRecord({ order_number: orderNumber }) : `delivery:${orderId}`

/** The id that stands for the platform's own delivery among the teams. */
export const platformDelivery = -1

/** The teams that are ticked after another tick. The platform's own delivery and teams exclude each other: the newer choice stays. */
export function tickTeam(ids: readonly number[], id: number): number[] {
  if (ids.includes(id)) return ids.filter((one) => one !== id)
  return id === platformDelivery ? [id] : [...ids.filter((one) => one !== platformDelivery), id]
}

/** Whether a transfer may pay its two riders so much: more than the delivery brings is asked about, and a ride for nothing. */
export async function mayPayRiders(shares: { before_price: Amount; price: Amount }, fee: Amount): Promise<boolean> {
  const both = add(shares.before_price, shares.price)
  const problem = decimal(both).gt(decimal(fee))
    ? `两位配送员的收益合计￥${yuan(both)}，超过订单配送费￥${yuan(fee)}`
    : both && !add(shares.price)
      ? '后配送员收益为￥0.00'
      : undefined
  return !problem || confirmBox(`${problem}，确定转单吗？`, { title: '转单收益' })
}

/** A team's price with what comes on top of it, "￥2+5"; nothing for one that can't take the order. */
export function quoteText({
  price,
  other_fee,
  is_not_work,
}: Pick<TeamQuote, 'price' | 'other_fee' | 'is_not_work'>): string {
  const parts = [other_fee, price].filter((amount) => !decimal(amount).eq(0)).map((amount) => add(amount))
  return parts.length && is_not_work !== Flag.on ? `￥${parts.join('+')}` : '-'
}
