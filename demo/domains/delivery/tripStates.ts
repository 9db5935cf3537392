import { DeliveryTeamType, StationLeg, StationService } from '@/api/codes/delivery'
import { DeliveryStatus, HubRefundStatus, RefundSource } from '@/api/codes/order'
import type { Records } from '../../platform'
import type { DeliveryRow } from '../orders/orderRecords'
import { setDelivery } from '../orders/orderStates'

/** Gives the newest deliveries the rarer states and details, so that each shows in the list. */
export function seedTripStates(records: Records) {
  const newest = [...records.deliveryOrders.rows].reverse()
  function give(fits: (row: DeliveryRow) => boolean, details: Partial<DeliveryRow>[]) {
    for (const [index, row] of newest.filter(fits).slice(0, details.length).entries())
      setDelivery(records, row, details[index]!)
  }

  for (const row of newest) if (row.team_id) row.team_order_id = `T${row.created_at}${row.id}`
  const sorvina = records.deliveryTeams.rows.find((team) => team.types === DeliveryTeamType.sorvina)
  if (sorvina)
    give(
      (row) => row.status === DeliveryStatus.toAcceptByCarrier,
      [{ team_id: sorvina.id, team_order_id: 'Q202600418' }],
    )

  give(
    (row) => row.status === DeliveryStatus.cancelled,
    [
      { refund_status: HubRefundStatus.approved, refund_source: RefundSource.merchant },
      { refund_status: HubRefundStatus.toConfirm },
      { refund_status: HubRefundStatus.pending, refund_source: RefundSource.deliverer },
      { status: DeliveryStatus.abnormal, abnormal_status: 2001, abnormal_content: '多次联系不上收货人' },
      { status: DeliveryStatus.neverSent },
    ],
  )
  give((row) => row.status === DeliveryStatus.completed && !!row.team_id, [{ status: DeliveryStatus.arrivedByCarrier }])

  const { id, title } = records.hubs.get(1)
  give(
    (row) => row.status === DeliveryStatus.completed && !!row.deliverer_id,
    [
      { hub: { id, title }, hub_types: StationLeg.toStation, attach: { attach_fee: 1.5 } },
      { hub: { id, title }, loc_type: StationService.secondRider },
      { loc_type: StationService.locker },
      { loc_type: StationService.direct },
    ],
  )
}
