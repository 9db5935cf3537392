import type { LocationQuery } from 'vue-router'
import type { OrderIdentity } from './useOrderDetail'

/** The platform's numbers begin with the year, or with one digit and the year; all others are those of the aggregated delivery service. */
const platformNumber = /^\d?20\d\d/
const text = (value: LocationQuery[string] | undefined) => [value].flat()[0] ?? ''

/** The order that an address names, if it names one. */
export function orderFromQuery(query: LocationQuery): OrderIdentity | undefined {
  const [orderId, orderNumber, hubOrderNumber, pickUpCode] = [
    'order_id',
    'order_number',
    'hub_order_number',
    'pick_up_code',
  ].map((key) => text(query[key])) as [string, string, string, string]
  if (Number(orderId)) return { orderId: Number(orderId) }
  if (orderNumber || hubOrderNumber)
    return { orderNumber, hubOrderNumber, ...(orderNumber && !platformNumber.test(orderNumber) && { shopType: 2 }) }
  return pickUpCode ? { pickUpCode } : undefined
}
