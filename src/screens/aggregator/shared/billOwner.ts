import type { SvStatisticFilter } from '@/api/OrderApi'
import { SvBillOwnerKind } from '@/api/codes/aggregator'

/** In this order: the last one given decides the kind. */
const owners = [
  ['appId', 'app_id', SvBillOwnerKind.app],
  ['teamType', 'team_type', SvBillOwnerKind.teamType],
  ['teamId', 'team_id', SvBillOwnerKind.team],
  ['merchantId', 'merchant_id', SvBillOwnerKind.merchant],
  ['areaId', 'area_id', SvBillOwnerKind.area],
] as const

/** Whose bills to ask for; nothing when no id is given. */
export function billOwnerQuery(ids: Partial<Record<(typeof owners)[number][0], number>>) {
  let query: SvStatisticFilter | undefined
  for (const [name, field, types] of owners) if (ids[name]) query = { ...query, [field]: ids[name], types }
  return query
}
