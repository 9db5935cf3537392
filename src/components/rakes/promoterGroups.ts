import type { DistributeRake } from '@/api/MerchantApi'

export type PromoterGroup = keyof DistributeRake

export const promoterGroupTitles: Record<PromoterGroup, string> = {
  delivery_rake: '配送订单',
  pick_up_rake: '自取订单',
  store_rake: '店内订单',
  fpay_rake: '当面付',
}
export const promoterGroups = Object.keys(promoterGroupTitles) as PromoterGroup[]

/** An empty group may arrive as null or as an empty list. */
export const withAllGroups = (rake: DistributeRake | undefined): DistributeRake =>
  Object.fromEntries(promoterGroups.map((group) => [group, { ...rake?.[group] }]))
