import type { DispatchRider } from '@/api/DeliveryApi'
import type { TagType } from '@/core/codeTable'
import { add } from '@/core/money'

export interface Point {
  lat: number | string
  lng: number | string
}

/** The back end puts riders whose position nobody knows here. */
export const nowhere = { lat: 39.909187, lng: 116.397451 }
const degrees = (value: number | string) => Number(value).toFixed(6)
const isAt = (rider: Point, part: 'lat' | 'lng') => degrees(rider[part]) === degrees(nowhere[part])

/** A rider with what the dispatcher needs to know besides. */
export interface ListedRider extends DispatchRider {
  /** His position isn't known. */
  none: boolean
  /** Orders on his back. */
  task_number: number
}

export const isOnline = ({ status }: Pick<DispatchRider, 'status'>) => !!status
const carried = ({ processing_number, ready_number }: DispatchRider) =>
  Number(processing_number || 0) + Number(ready_number || 0)

function listed(rider: DispatchRider): ListedRider {
  const none = isAt(rider, 'lat') && isAt(rider, 'lng')
  return { ...rider, none, task_number: none ? 0 : carried(rider) }
}

interface Choice {
  showOfflineDeliverer: boolean
  /** The rider that is looked at stays, whatever his state. */ focused?: number
}

/** Of the riders that were found: who is listed, and who is drawn on the map. `lost` are those without a position. */
export function chooseRiders(found: DispatchRider[], lost: DispatchRider[], { showOfflineDeliverer, focused }: Choice) {
  const kept = found.filter(
    (rider) =>
      Number(rider.lat) && Number(rider.lng) && (showOfflineDeliverer || isOnline(rider) || rider.id === focused),
  )
  const known = new Set(kept.map(({ id }) => id))
  return {
    listed: [...kept, ...lost.filter(({ id }) => !known.has(id))].map(listed),
    mapped: kept.filter((rider) => !isAt(rider, 'lat') && !isAt(rider, 'lng')).map(listed),
  }
}

/** The same question answered again: riders stay where they stand in the list, so that nobody presses the wrong one. */
export function keepPlaces<Row extends { id: number }>(shown: readonly Row[], next: readonly Row[]): Row[] {
  const fresh = new Map(next.map((row) => [row.id, row]))
  const stayed = shown.flatMap(({ id }) => fresh.get(id) ?? [])
  const known = new Set(stayed.map(({ id }) => id))
  return [...stayed, ...next.filter(({ id }) => !known.has(id))]
}

const mostCarried = 24
/** Where riders could carry more. An idle one counts fully. */
export const spareCapacity = (riders: readonly ListedRider[]) =>
  riders.filter(isOnline).map(({ lat, lng, processing_number, ready_number }) => ({
    lat: Number(lat),
    lng: Number(lng),
    count: Math.max(0, mostCarried - (2 * (processing_number || 0) + (ready_number || 0))),
  }))

interface RiderState {
  text: string
  type: TagType
}
export function delivererStatus(rider: ListedRider): RiderState {
  if (isOnline(rider))
    return rider.task_number > 0 ? { text: '在线', type: 'success' } : { text: '空闲', type: 'warning' }
  return { text: rider.none ? '无定位' : '离线', type: 'info' }
}

/** What he has to do, and what he did today. */
export const riderCounts = (rider: ListedRider) =>
  [
    ['待确认', rider.dispatch_number || 0],
    ['待取货', rider.ready_number || 0],
    ['配送中', rider.processing_number || 0],
    ['背单数', rider.task_number || 0],
    ['今日完成', rider.success_number || 0],
    ['今日收益', add(rider.price)],
  ] as const
