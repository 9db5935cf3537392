/*
 * Maps kinds of activity to the addresses of their screens, for the platform and for a shop. The
 * tables hold mostly relative paths by kind and side, and `marketingPath` puts the side's prefix
 * before them. `createPath` and `detailPath` return undefined where a table has no entry, so
 * callers have to handle a screen that doesn't exist.
 */
import { ActivityType } from '@/api/codes/marketing'

/** A screen is on the shop's side whenever a shop is chosen, whoever is signed in. */
export type Side = 'platform' | 'shop'

/**
 * Both prefixes end in a slash, so relative paths must not begin with one.
 */
const prefixes = { platform: '/takeout/marketing/platform/', shop: '/business/marketing/merchant/' }
/**
 * A leading slash marks a full address, which is returned unchanged. The platform's entry for
 * creating kind 16 relies on this, as it lies outside the prefix.
 */
export const marketingPath = (side: Side, path: string) => (path.startsWith('/') ? path : prefixes[side] + path)

export const activityListPaths = { platform: '/takeout/marketing/list', shop: '/business/marketing/list' }
export const merchantSubsidyPath = marketingPath('platform', 'merchantSubsidy')
export const luckyDrawListPaths = {
  platform: '/takeout/marketing/luckyDraw/list',
  shop: marketingPath('shop', 'lucky/list'),
}
/**
 * Only the closing "list" is swapped, so both sides work though their paths differ: id 5 gives
 * /takeout/marketing/luckyDraw/detail/5 on the platform. A list path must therefore keep ending in
 * "list".
 */
export const luckyDrawDetailPath = (side: Side, id: number) => luckyDrawListPaths[side].replace(/list$/, `detail/${id}`)

type Paths = Partial<Record<Side, string>>
const onBothSides = (path: string): Paths => ({ platform: path, shop: path })

/**
 * Keyed by the activity's `types`. Kinds 4, 5 and 7 share one editor and differ only in the query.
 * Kind 6 has no entry, so it can't be created from here.
 */
const createPaths: Record<number, Paths> = {
  1: onBothSides('new_user/addNewUser'),
  2: onBothSides('full_reduction/addFullReduction'),
  3: onBothSides('bargain_price/addBargainPrice'),
  4: onBothSides('red_packet/addRedPacket?types=4'),
  5: onBothSides('red_packet/addRedPacket?types=5'),
  7: { platform: 'red_packet/addRedPacket?types=7' },
  8: { platform: 'sign_in/addSignIn' },
  9: { platform: 'new_user_platform/addNewUser' },
  10: { platform: 'vip_order_platform/addVipOrderPlatform' },
  11: { platform: 'vip_delivery_platform/addVipDeliveryPlatform' },
  12: { shop: 'vip_order_merchant/updateVipOrderMerchant' },
  13: onBothSides('delivery_reduction/addDeliveryReduction'),
  14: { shop: 'full_present/addFullPresent' },
  15: { platform: 'expand_red/addExpandRed' },
  16: { platform: '/takeout/marketing/luckyDraw/add', shop: 'lucky/add' },
  17: { platform: 'pointCard/add', shop: 'point_card/add' },
  18: { platform: 'scoreExchange/add', shop: 'score_exchange/add' },
}

const redPacketDetail = onBothSides('red_packet/getRedPacket')
/**
 * Kind 16 is absent, since lucky draws get their address from `luckyDrawDetailPath`.
 */
const detailPaths: Record<number, Paths> = {
  1: { platform: 'new_user_platform/getNewUser', shop: 'new_user/getNewUser' },
  2: onBothSides('full_reduction/getFullReduction'),
  3: onBothSides('bargain_price/getBargainPriceDetail'),
  4: redPacketDetail,
  5: redPacketDetail,
  6: redPacketDetail,
  7: redPacketDetail,
  8: { platform: 'sign_in/getSignIn' },
  9: { platform: 'new_user_platform/getNewUser' },
  10: { platform: 'vip_order_platform/getVipOrderPlatform' },
  11: { platform: 'vip_delivery_platform/getVipDeliveryPlatform' },
  12: { shop: 'vip_order_merchant/getVipOrderMerchant' },
  13: onBothSides('delivery_reduction/getDeliveryReduction'),
  14: onBothSides('full_present/getFullPresent'),
  15: { platform: 'expand_red/getExpandRed' },
  17: { platform: 'pointCard/detail', shop: 'point_card/detail' },
  18: { platform: 'scoreExchange/detail', shop: 'score_exchange/detail' },
}

/** The editor of a new activity; undefined where that side can't create the kind. */
export function createPath(side: Side, types: number) {
  // The first `?.` covers an unknown kind; a known kind that lacks the side gives undefined as
  // well.
  const path = createPaths[types]?.[side]
  return path && marketingPath(side, path)
}

/** The screen of a stored activity; undefined where that side has none for the kind. */
export function detailPath(side: Side, { types, id }: { types: number; id: number }) {
  const path = detailPaths[types]?.[side]
  // The id is added first, then the prefix: kind 4 with id 9 gives
  // /business/marketing/merchant/red_packet/getRedPacket/9 for a shop.
  return path && marketingPath(side, `${path}/${id}`)
}

export const issuePath = (side: Side, id: number) => marketingPath(side, `red_packet/addRedLog/${id}`)

export const listPath = (side: Side, types: number) =>
  types === ActivityType.luckyDraw ? luckyDrawListPaths[side] : `${activityListPaths[side]}?types=${types}`
