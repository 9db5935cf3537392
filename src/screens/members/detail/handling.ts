import type { Order } from '@/api/OrderApi'
import { parseTime } from '@/core/time'
import { deliveryMethod, orderWords, type DeliveryMethodTag } from '@/screens/orders/shared/status'

const customerPicksUp = 3
const atTable = 3
const minute = '{y}-{m}-{d} {h}:{i}'
const paidOnTheSpot: Record<number, string> = { 4: '当面付', 5: '套餐', 105: 'CPS' }
const undelivered: Record<number, string> = { 3: '店内', 4: '当面付', 105: 'CPS' }

export const isDelivered = (order: Order) => order.delivery_method !== customerPicksUp

/** Who gets the order, or where and when it is handed over. */
export function handlingLines(order: Order): string[] {
  const { types, table, pay_at } = order
  if (isDelivered(order)) return [order.name, order.mobile, ...(order.axn_mobile ? [`隐私号 ${order.axn_mobile}`] : [])]
  if (types === atTable)
    return table ? [`${table.area_type?.title || '-'} ${table.type?.title || '-'}`, table.title || '-'] : ['店内']
  const kind = paidOnTheSpot[types]
  if (kind) return pay_at > 0 ? [kind, parseTime(pay_at, minute)] : [kind]
  return [`${orderWords(order.merchant).pick}时间`, order.pick_up_time ? parseTime(order.pick_up_time, minute) : '-']
}

export const deliveryTag = ({ types, delivery_method }: Order): DeliveryMethodTag =>
  types < atTable ? deliveryMethod(delivery_method) : { tagText: undelivered[types] ?? '', tagType: 'warning' }
