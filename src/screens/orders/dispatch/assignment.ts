import type { DeliveryOrder } from '@/api/DeliveryApi'
import { DeliveryStatus } from '@/api/codes/order'
import { carrierName, carrierOf, isLost } from '../shared/trip'

export const riderOf = ({ deliverer }: Pick<DeliveryOrder, 'deliverer'>) => deliverer?.id || 0

type Carried = Pick<DeliveryOrder, 'status' | 'deliverer'>
/** Delivered, completed, given back, or cancelled because nobody was sent. */
const over = [
  DeliveryStatus.arrived,
  DeliveryStatus.completed,
  DeliveryStatus.cancelled,
  DeliveryStatus.arrivedByCarrier,
  DeliveryStatus.neverSent,
]
export const isOver = ({ status }: Pick<DeliveryOrder, 'status'>) => over.includes(status)

/** What is to be done with a chosen order, given what it is now: it may have changed since it was chosen. */
export function nextStep(chosen: Carried, now: Carried, riderId: number): 'drop' | 'ask again' | 'assign' | 'transfer' {
  if (isOver(now) || riderOf(now) === riderId) return 'drop'
  if (now.status !== chosen.status || riderOf(now) !== riderOf(chosen)) return 'ask again'
  return now.status === DeliveryStatus.toAccept ? 'assign' : 'transfer'
}

/** Who has some of them already, for whoever is about to give them to this rider. */
export function takenText(orders: readonly DeliveryOrder[], riderId: number): string {
  const names = orders
    .filter((order) => carrierOf(order) && !isLost(order) && riderOf(order) !== riderId)
    .map((order) => carrierName(order) || '配送团队')
  const counts = [...new Set(names)].map((name) => `${names.filter((one) => one === name).length}单由${name}配送`)
  return counts.length ? `有${counts.join('、')}，` : ''
}

/** What a scanned code asks for; nothing when it names no order. */
export function scannedQuery(scanned: string, { order_number, code }: { order_number?: string; code?: string } = {}) {
  const short = /^.{5,6}$/su.test(scanned) ? scanned : code
  return order_number === undefined && short === undefined
    ? undefined
    : { scan: true, ...(order_number !== undefined && { order_number }), ...(short !== undefined && { code: short }) }
}
