import { DeliveryTeamType } from '@/api/codes/delivery'
import { DeliveryStatus } from '@/api/codes/order'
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
      { refund_status: 1, refund_source: 3 },
      { refund_status: 2 },
      { refund_status: 3, refund_source: 5 },
      { status: 11, abnormal_status: 2001, abnormal_content: '多次联系不上收货人' },
      { status: 13 },
    ],
  )
  give((row) => row.status === DeliveryStatus.completed && !!row.team_id, [{ status: 12 }])

  const { id, title } = records.hubs.get(1)
  give(
    (row) => row.status === DeliveryStatus.completed && !!row.deliverer_id,
    [
      { hub: { id, title }, hub_types: 1, attach: { attach_fee: 1.5 } },
      { hub: { id, title }, loc_type: 1 },
      { loc_type: 2 },
      { loc_type: 4 },
    ],
  )
}
