import type { DeliveryZone } from '@/api/DeliveryApi'
import { DeliveryFeeType } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'

export type { DeliveryZone }
export interface RingPoint {
  lng: number
  lat: number
}

export const mostZones = 10
export const fewestPoints = 3
/** By the zone's place in the list. */
const colours = [
  '#0081ff',
  '#fe3f32',
  '#f37b1d',
  '#1cbbb4',
  '#6739b6',
  '#fead00',
  '#8dc63f',
  '#9c26b0',
  '#e03997',
  '#a5673f',
  '#2ec7c9',
  '#b6a2de',
  '#5ab1ef',
  '#ffb980',
  '#d87a80',
  '#8d98b3',
  '#e5cf0d',
  '#97b552',
  '#95706d',
  '#dc69aa',
  '#07a2a4',
  '#9a7fd1',
  '#588dd5',
  '#f5994e',
  '#c05050',
]
export const colourOf = (index: number) => colours[index % colours.length]!

/** Pixels left free above, below, left and right of what the map shows: the buttons and the compass on it lie there. */
export const fitMargins: [number, number, number, number] = [112, 90, 60, 60]

/** Stored points may be texts, with which the map can't reckon. */
export const pathOf = (ring: RingPoint[]) => ring.map(({ lng, lat }): [number, number] => [Number(lng), Number(lat)])
export const shapeLook = (ring: RingPoint[], index: number): AMap.PolygonOptions => ({
  path: pathOf(ring),
  strokeColor: colourOf(index),
  strokeWeight: 2,
  strokeStyle: 'solid',
  fillColor: colourOf(index),
  fillOpacity: 0.3,
})

export const newZone = (): DeliveryZone => ({
  id: 0,
  title: '',
  area: [],
  delivery_type: DeliveryFeeType.fixed,
  start_fee: 0,
  merchant_mul_delivery_fee: 0,
  free_status: Flag.off,
  free_delivery_fee: 0,
  sort: 0,
})

/** The figure that sets the price, by `delivery_type`. */
export const priceFields: Record<number, 'deliver_fee' | 'type_distance_min' | 'type_order_percent'> = {
  [DeliveryFeeType.fixed]: 'deliver_fee',
  [DeliveryFeeType.byDistance]: 'type_distance_min',
  [DeliveryFeeType.deliveryShare]: 'type_distance_min',
  [DeliveryFeeType.orderShare]: 'type_order_percent',
}
/** A new zone has no price until somebody types one, be it 0. */
export function lacksPrice(zone: DeliveryZone) {
  const field = priceFields[zone.delivery_type]
  return !zone.id && !!field && (zone[field] ?? '') === ''
}

/** Square metres as square kilometres, rounded down: a zone never looks larger than it is. */
export const squareKilometres = (metres: number) => Math.floor(metres / 1000) / 1000

type Path = RingPoint | readonly Path[]
/** The corners of a shape on the map, whose path may be a list of rings. */
export const pointsOf = (shape: AMap.Polygon): RingPoint[] =>
  [shape.getPath() as Path].flat(3).map((point) => ({ lng: (point as RingPoint).lng, lat: (point as RingPoint).lat }))

interface Plane {
  getZoom(): number
  getResolution(point?: AMap.LngLat): number
  lngLatToPixel(point: AMap.LngLat, zoom: number): { x: number; y: number }
  pixelToLngLat(pixel: [number, number], zoom: number): RingPoint
}
const corners = 18

/** A circle as a ring of 18 points, from due south over east. */
export function circleRing(map: Plane, centre: AMap.LngLat, kilometres: number): RingPoint[] {
  const zoom = map.getZoom()
  const pixels = (kilometres * 1000) / map.getResolution(centre)
  const { x, y } = map.lngLatToPixel(centre, zoom)
  return Array.from({ length: corners }, (_, index) => {
    const angle = (index * 2 * Math.PI) / corners
    const { lng, lat } = map.pixelToLngLat([x + pixels * Math.sin(angle), y + pixels * Math.cos(angle)], zoom)
    return { lng, lat }
  })
}
