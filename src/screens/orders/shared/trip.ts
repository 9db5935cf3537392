import type { DeliveryOrder } from '@/api/DeliveryApi'
import { StationLeg, StationService } from '@/api/codes/delivery'
import { DeliveryStatus } from '@/api/codes/order'
import { refuseOutdated } from '@/core/request'

/** "850m", "1.2km". */
export const distanceText = (metres: number | undefined) =>
  !metres || metres < 1000 ? `${Math.round(metres ?? 0)}m` : `${(metres / 1000).toFixed(1)}km`

/** "1.2km (需8分钟)"; without the time where nobody reckoned it. */
export const rideText = ({ distance, duration }: Partial<Pick<DeliveryOrder, 'distance' | 'duration'>>) =>
  distanceText(distance) + (duration ? ` (需${duration}分钟)` : '')

const legs: Record<number, string> = { [StationService.locker]: '取货柜', [StationService.direct]: '专送' }
/** Which stretch of its way the trip is; empty for one straight from the shop. */
export function legTitle({
  loc_type,
  hub,
  hub_types,
  box,
}: Pick<DeliveryOrder, 'loc_type' | 'hub' | 'hub_types' | 'box'>): string {
  if (loc_type === StationService.secondRider) return hub ? '中转站-用户' : '商户-用户'
  if (loc_type) return legs[loc_type] ?? '固定点'
  if (!hub) return ''
  if (hub_types === StationLeg.toStation) return `商户-${box ? '取货柜' : '中转站'}`
  return hub_types === StationLeg.betweenStations ? '中转站-中转站' : '中转站-用户'
}

const lostStates = [DeliveryStatus.failed, DeliveryStatus.cancelled]
/** Given up: nobody waits for it any more. */
export const isLost = ({ status }: Pick<DeliveryOrder, 'status'>) => lostStates.includes(status)

/** An outside team was asked, and hasn't named anybody yet. */
const askedTeam = '配送团队'
/**
 * Who has the trip: a rider of the platform by his id, one of an outside team by his name, or a team that was asked; empty
 * for nobody. The name of a team's rider stays after the trip was given up.
 */
export const carrierOf = (trip: Pick<DeliveryOrder, 'deliverer' | 'operator_name' | 'status'>) =>
  trip.deliverer?.id ||
  (!isLost(trip) && trip.operator_name) ||
  (trip.status === DeliveryStatus.toAcceptByCarrier ? askedTeam : '')
export type Carrier = ReturnType<typeof carrierOf>
/** Only somebody who has set out can share the fee with the next one. */
export const mayShare = (carrier: Carrier | undefined) => carrier !== '' && carrier !== askedTeam
/** The same in words. */
export const carrierName = (trip: Pick<DeliveryOrder, 'deliverer' | 'operator_name' | 'status'>) =>
  carrierOf(trip) ? trip.deliverer?.names || trip.operator_name || '' : ''
/** For whoever has seen another carrier, or none. */
export const refuseOtherCarrier = (trip: DeliveryOrder) =>
  refuseOutdated(
    carrierOf(trip) === askedTeam
      ? '订单已发给配送团队，请核对后再操作'
      : `配送员已变为${carrierName(trip) || '无'}，请核对后再操作`,
  )
const arrivedStates = [DeliveryStatus.arrived, DeliveryStatus.completed, DeliveryStatus.arrivedByCarrier]
export const hasArrived = ({ status }: Pick<DeliveryOrder, 'status'>) => arrivedStates.includes(status)

/** The number that is called out: the pick number, else the shop's daily one. */
export const pickNumber = ({ type_number, merchant_number }: { type_number?: string; merchant_number?: number }) =>
  type_number || (merchant_number ? `#${merchant_number}` : '-')
/** The daily number that is looked for by what stands on a card, such as "#237" or "W056". */
export const dailyNumber = (typed: string) => typed.replace(/^[#＃]?[a-z]*0*(\d{1,6})$/i, '$1')
