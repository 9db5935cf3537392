import type { Deliverer } from '@/api/DeliveryApi'
import { DeliveryStatus } from '@/api/codes/order'
import { DelivererScope, DelivererWorkState } from '@/api/codes/rider'
import { Dice } from '../../kit'
import type { Records } from '../../platform'
import { areas, pointAt, streets, swing, town, type Point } from '../../town'
import type { DeliveryRow } from '../orders/orderRecords'

/** Kilometres east and north of the town's centre. */
interface Spot {
  east: number
  north: number
}
interface Journey {
  stops: Spot[]
  begun: number
  ends: number
  errand?: DeliveryRow
}

const metresPerSecond = 5.5
const journeys = new WeakMap<Deliverer, Journey>()
/** What riders were sent for since the start, first come first served. What the town woke up with stays as it is. */
const errands = new WeakMap<Deliverer, DeliveryRow[]>()
/** A rider is where his delivery wanted him: at the shop, then at the customer. */
export const errandHooks = { arrived: (_records: Records, _delivery: DeliveryRow, _at: number): void => {} }

const onGround = ({ lat, lng }: Point): Spot => ({
  east: (lng - town.lng) * 111 * Math.cos((town.lat * Math.PI) / 180),
  north: (lat - town.lat) * 111,
})
const between = (a: Spot, b: Spot) => Math.hypot(a.east - b.east, a.north - b.north)
export const kilometres = (a: Point, b: Point) => between(onGround(a), onGround(b))

/** Where a point lies on the plan, whose streets are straight. */
function spotOf(point: Point): Spot {
  const ground = onGround(point)
  let spot = ground
  for (let step = 0; step < 8; step++) {
    const [aside, up] = swing(spot.east, spot.north)
    spot = { east: ground.east - aside, north: ground.north - up }
  }
  return spot
}

type Street = (typeof streets)[number]
const away = (street: Street, { east, north }: Spot) =>
  Math.abs('north' in street ? street.north - north : street.east - east)
const nearest = (spot: Spot, crossing?: Street) =>
  streets
    .filter((street) => !crossing || 'north' in street !== 'north' in crossing)
    .reduce((best, street) => (away(street, spot) < away(best, spot) ? street : best))
const onto = (street: Street, spot: Spot): Spot =>
  'north' in street ? { east: spot.east, north: street.north } : { east: street.east, north: spot.north }

/** From door to door: to the nearest street, along the streets, and off the last one. */
function way(from: Spot, to: Spot): Spot[] {
  const [first, last] = [nearest(from), nearest(to)]
  const start = onto(first, from)
  const end = onto(last, to)
  if (first === last) return [from, start, end, to]
  if ('north' in first !== 'north' in last) return [from, start, onto(last, start), end, to]
  const link = nearest(start, first)
  return [from, start, onto(link, start), onto(last, onto(link, start)), end, to]
}

const isOpen = (delivery: DeliveryRow, rider: Deliverer) =>
  delivery.deliverer_id === rider.id &&
  delivery.status >= DeliveryStatus.toCollect &&
  delivery.status <= DeliveryStatus.onTheWay
function goalOf(records: Records, { order_id, status }: DeliveryRow): Spot {
  const order = records.orders.get(order_id)
  return spotOf(status === DeliveryStatus.onTheWay ? order : (records.merchants.find(order.merchant_id) ?? order))
}

/** Sends a rider for a delivery: he turns around at once. */
export function sendRider(records: Records, rider: Deliverer, delivery: DeliveryRow, at = Date.now()) {
  const position = positionOf(records, rider, at)
  const waiting = (errands.get(rider) ?? []).filter((one) => one !== delivery && isOpen(one, rider))
  errands.set(rider, [...waiting, delivery])
  if (position && !waiting.length)
    journeys.set(rider, { ...travel(spotOf(position), goalOf(records, delivery), at), errand: delivery })
}

function finish(records: Records, rider: Deliverer, { errand, ends }: Journey) {
  if (errand && isOpen(errand, rider)) errandHooks.arrived(records, errand, Math.floor(ends / 1000))
}

/** Where a rider goes next: now and then to a shop or customer of his orders, otherwise somewhere in his area. */
function nextStop(records: Records, rider: Deliverer, from: Spot | undefined, begun: number): Spot {
  const dice = new Dice(rider.id * 7919 + Math.floor(begun / 1000))
  const carried = records.deliveryOrders.rows.filter(
    (one) =>
      one.deliverer_id === rider.id && one.status >= DeliveryStatus.toCollect && one.status <= DeliveryStatus.onTheWay,
  )
  if (carried.length && dice.chance(0.7)) {
    const { status, order_id } = dice.of(carried)
    const order = records.orders.get(order_id)
    const stop = spotOf(
      status === DeliveryStatus.onTheWay ? order : (records.merchants.find(order.merchant_id) ?? order),
    )
    if (!from || between(from, stop) > 0.1) return stop
  }
  const binding = records.delivererBindings.rows.find(
    (one) => one.deliverer_id === rider.id && one.types === DelivererScope.area,
  )
  const area = areas.find(({ id }) => id === binding?.team_id) ?? areas[0]
  return {
    east: area.west + dice.next() * (area.east - area.west),
    north: area.south + dice.next() * (area.north - area.south),
  }
}

function travel(from: Spot, to: Spot, begun: number): Journey {
  const stops = way(from, to)
  const length = stops.reduce((sum, stop, index) => sum + (index ? between(stops[index - 1]!, stop) : 0), 0)
  return { stops, begun, ends: begun + Math.max(1000, (length * 1e6) / metresPerSecond) }
}

/** Where a rider is: he rides along the streets as time goes by. One without the app has no known position. */
export function positionOf(records: Records, rider: Deliverer, at = Date.now()): Point | undefined {
  if (!rider.cid) return undefined
  let journey = journeys.get(rider)
  if (!journey) {
    const home = nextStop(records, rider, undefined, 0)
    journey = travel(home, nextStop(records, rider, home, 1000), at - 60_000)
  }
  while (rider.is_rest !== DelivererWorkState.resting && at > journey.ends) {
    // Where he has been since somebody last looked matters to nobody.
    const begun = Math.max(journey.ends, at - 600_000)
    const from: Spot = journey.stops.at(-1)!
    finish(records, rider, journey)
    const errand = errands.get(rider)?.find((one) => isOpen(one, rider))
    journey = {
      ...travel(from, errand ? goalOf(records, errand) : nextStop(records, rider, from, begun), begun),
      errand,
    }
  }
  journeys.set(rider, journey)
  return pointOn(journey, at)
}

function pointOn({ stops, begun }: Journey, at: number): Point {
  let left = ((at - begun) * metresPerSecond) / 1e6
  for (let index = 1; index < stops.length; index++) {
    const [from, to] = [stops[index - 1]!, stops[index]!]
    const length = between(from, to)
    if (left < length)
      return pointAt(
        from.east + ((to.east - from.east) * left) / length,
        from.north + ((to.north - from.north) * left) / length,
      )
    left -= length
  }
  return pointAt(stops.at(-1)!.east, stops.at(-1)!.north)
}
