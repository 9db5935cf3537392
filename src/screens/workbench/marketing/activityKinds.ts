/*
 * Sorts the marketing activity kinds into titled sections and works out the path that a card or
 * its list of running activities opens. Kinds are told apart by their numeric code, partly by
 * ranges of codes, so the order of the ActivityType values matters here.
 */
import type { ActivityTypeEntry } from '@/api/MarketingApi'
import { ActivityType } from '@/api/codes/marketing'
import {
  activityListPaths,
  createPath,
  luckyDrawListPaths,
  marketingPath,
} from '@/screens/marketing/shared/activityRoutes'
import { superMemberTypes } from '@/screens/marketing/shared/activityTables'

const firstUnreleasedKind = 19
const bargainList = 'bargain_price/getBargainPrice'
const redPacketEditor = 'red_packet/addRedPacket'

export function sectionsOf(kinds: ActivityTypeEntry[], withUnreleased: boolean) {
  const offered = kinds.filter(({ types }) => withUnreleased || types < firstUnreleasedKind)
  const vipList = offered.filter(({ types }) => superMemberTypes.includes(types))
  // The lookup compares object identity, which works because both lists are filtered from the same
  // entries. This section is returned even when it is empty, the other one only when it has
  // entries.
  const basic = { title: '基础营销活动', list: offered.filter((kind) => !vipList.includes(kind)) }
  return vipList.length ? [basic, { title: '超级会员活动', list: vipList }] : [basic]
}

/** Where a click on the card leads. */
export function entryPath({ types, keys }: Pick<ActivityTypeEntry, 'types' | 'keys'>) {
  // Every code between the two bounds opens the red packet editor. The range below works the same
  // way, and a kind outside both uses its own `keys` as the path.
  if (types >= ActivityType.redPacket && types <= ActivityType.signIn)
    return marketingPath('shop', `${redPacketEditor}?types=${types}`)
  return types >= ActivityType.luckyDraw && types <= ActivityType.scoreExchange ? createPath('shop', types) : keys
}

/** The list of a kind's running activities. */
export function runningPath(types: number) {
  if (types === ActivityType.bargainGoods) return marketingPath('shop', bargainList)
  return types === ActivityType.luckyDraw ? luckyDrawListPaths.shop : `${activityListPaths.shop}?types=${types}`
}

export const todayLinks = [
  { title: '门店新用户', path: 'new_user/getNewUser/0' },
  { title: '满减优惠', path: 'full_reduction/getFullReduction/0' },
  { title: '商品活动', path: `${bargainList}?today=true` },
  { title: '店铺红包', path: redPacketEditor },
]
