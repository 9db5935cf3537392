import type { OrderGoodsLine } from '@/api/OrderApi'
import type { Merchant } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { ActivityType, Crowd } from '@/api/codes/marketing'
import type { ReductionTier } from '@/api/records/marketing'
import { many, number, yuan } from '../../kit'
import type { Records } from '../../platform'
import type { Reduction } from '../orders/orderMoney'
import { isOnNow, type ActivityRow } from './marketing'

/** A shop's own activity, an agent's for his area, or the platform's for all, for some areas, or for shops without an agent. */
export function reaches({ merchant_id, area_id, area_ids, is_all }: ActivityRow, shop: Merchant) {
  if (merchant_id) return merchant_id === shop.id
  if (is_all === Flag.on) return true
  // Made by an operator who has an area open, it still holds where he said.
  return (area_ids?.length ? area_ids.map(number) : [area_id]).includes(shop.area_id)
}

/** What a shop agreed on with the platform for this activity. */
export const splitOf = ({ subsidySplits }: Records, { id, is_merchant }: ActivityRow, shop: Merchant) =>
  is_merchant === Flag.on
    ? subsidySplits.rows.find(({ activity_id, merchant_id }) => activity_id === id && merchant_id === shop.id)
    : undefined

/** Shops with terms of their own are named one by one. The others within reach take part too, unless shops must register. */
function takesPart(records: Records, activity: ActivityRow, shop: Merchant) {
  const split = splitOf(records, activity, shop)
  if (split) return split.is_join !== Flag.off
  return reaches(activity, shop) && (activity.is_merchant !== Flag.on || activity.is_join !== Flag.on)
}

/** The activities of a kind that hold for everybody at a shop now. */
export const activitiesAt = (records: Records, shop: Merchant, kind: number, orderType: number) =>
  records.activities.rows.filter(
    (one) =>
      one.types === kind &&
      isOnNow(one, orderType) &&
      (one.crowd ?? Crowd.everybody) === Crowd.everybody &&
      takesPart(records, one, shop),
  )

/** Whether a customer has this level, the platform's or a shop's, or a higher one. */
function hasLevel({ memberLevels, members, memberships }: Records, uid: number, levelId: number) {
  const wanted = memberLevels.find(levelId)
  if (!wanted) return true
  const { level_id } =
    (wanted.merchant_id
      ? memberships.rows.find(({ user_id, merchant_id }) => user_id === uid && merchant_id === wanted.merchant_id)
      : members.find(uid)) ?? {}
  return number(memberLevels.find(level_id)?.level) >= wanted.level
}

interface Purchase {
  types: number
  uid: number
  lines: OrderGoodsLine[]
  delivery: number
}

/** The highest tier that the goods reach, shared as the activity or the shop's own agreement says. */
function reductionBy(records: Records, activity: ActivityRow, shop: Merchant, goods: number, delivery: number) {
  const tier = (many(activity.values.items) as ReductionTier[])
    .filter(({ fulfill }) => number(fulfill) <= goods)
    .sort((a, b) => number(b.fulfill) - number(a.fulfill))[0]
  if (!tier) return []
  const upTo =
    activity.types === ActivityType.deliveryReduction ? (delivery * (tier.reduction_percent ?? 100)) / 100 : goods
  const amount = yuan(Math.min(number(tier.reduction), upTo))
  const split = splitOf(records, activity, shop)
  const part = (payer: 'platform_subsidy' | 'agent_subsidy') =>
    split ? yuan((amount * number(split[payer])) / 100) : number(tier[payer])
  const platform = Math.min(part('platform_subsidy'), amount)
  const agent = Math.min(part('agent_subsidy'), yuan(amount - platform))
  return [{ activity: activity.id, amount, platform, agent }]
}

/** Of all activities of a kind that hold now, a customer gets the one that takes most off. */
export function bestReduction(
  records: Records,
  shop: Merchant,
  kind: number,
  { types, uid, lines, delivery }: Purchase,
): Reduction | undefined {
  const goods = lines.reduce((sum, line) => sum + number(line.total_price), 0)
  const hasSpecialPrice = lines.some(({ activity_types }) => activity_types)
  return activitiesAt(records, shop, kind, types)
    .filter(({ goods_share }) => goods_share !== Flag.off || !hasSpecialPrice)
    .filter(({ level_id }) => !level_id || hasLevel(records, uid, number(level_id)))
    .flatMap((one) => reductionBy(records, one, shop, goods, delivery))
    .filter(({ amount }) => amount)
    .sort((a, b) => b.amount - a.amount)[0]
}
