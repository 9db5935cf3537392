/*
 * Describes how an order is handed over, as lines of text and as a tag. The lines depend on the
 * delivery method first and on the order's type after that; the tag goes by the type first.
 */
import type { Order } from '@/api/OrderApi'
import { DeliveryMethod, OrderType } from '@/api/codes/order'
import { parseTime } from '@/core/time'
import { deliveryMethod, orderWords, type DeliveryMethodTag } from '@/screens/orders/shared/status'

const minute = '{y}-{m}-{d} {h}:{i}'
const paidOnTheSpot: Record<number, string> = {
  [OrderType.facePay]: '当面付',
  [OrderType.combo]: '套餐',
  [OrderType.cps]: 'CPS',
}
const undelivered: Record<number, string> = {
  [OrderType.inStore]: '店内',
  [OrderType.facePay]: '当面付',
  [OrderType.cps]: 'CPS',
}

export const isDelivered = (order: Order) => order.delivery_method !== DeliveryMethod.pickup

/** Who gets the order, or where and when it is handed over. */
export function handlingLines(order: Order): string[] {
  // The order of the checks matters: any method but pickup gives the recipient, whatever the type.
  // What passes all checks is an order to be picked up.
  const { types, table, pay_at } = order
  if (isDelivered(order)) return [order.name, order.mobile, ...(order.axn_mobile ? [`隐私号 ${order.axn_mobile}`] : [])]
  if (types === OrderType.inStore)
    return table ? [`${table.area_type?.title || '-'} ${table.type?.title || '-'}`, table.title || '-'] : ['店内']
  // Types outside the table give undefined and go on to the pickup time. A `pay_at` of 0 leaves
  // the kind without a time.
  const kind = paidOnTheSpot[types]
  if (kind) return pay_at > 0 ? [kind, parseTime(pay_at, minute)] : [kind]
  return [`${orderWords(order.merchant).pick}时间`, order.pick_up_time ? parseTime(order.pick_up_time, minute) : '-']
}

/**
 * From `inStore` on the delivery method is ignored, and a type without a word of its own gets an
 * empty text.
 */
export const deliveryTag = ({ types, delivery_method }: Order): DeliveryMethodTag =>
  types < OrderType.inStore
    ? deliveryMethod(delivery_method)
    : { tagText: undelivered[types] ?? '', tagType: 'warning' }
