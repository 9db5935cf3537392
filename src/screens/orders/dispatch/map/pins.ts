import type { DeliveryOrder } from '@/api/DeliveryApi'

type Place = NonNullable<DeliveryOrder['start']>
export type LngLat = [lng: number, lat: number]
export const pointOf = (place: Place | undefined): LngLat | undefined =>
  place?.loc ? [Number(place.loc.lng), Number(place.loc.lat)] : undefined

/** So many orders get all their pins. */
const few = 60
/** Pixels that a pin covers, about. */
const room = 32

/**
 * The ends of orders that get a pin. Of hundreds, most would lie under others: the most urgent order takes the place, and the
 * others show when the map comes nearer. `always` names those that are drawn in any case.
 */
export function choosePins(orders: readonly DeliveryOrder[], zoom: number, always: (order: DeliveryOrder) => boolean) {
  const degrees = (room * 360) / (256 * 2 ** zoom)
  const taken = new Set<string>()
  function takes(end: 'start' | 'end', order: DeliveryOrder) {
    const point = pointOf(order[end])
    if (!point || orders.length <= few) return !!point
    const place = `${end} ${Math.round(point[0] / degrees)} ${Math.round(point[1] / degrees)}`
    const isFree = !taken.has(place)
    taken.add(place)
    return isFree || always(order)
  }
  return new Map(orders.map((order) => [order.id, { order, start: takes('start', order), end: takes('end', order) }]))
}
