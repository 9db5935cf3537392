/*
 * Decides which activity kinds the platform's centre offers and which path a click on a card
 * opens, both from the kind's number.
 */
import type { ActivityTypeEntry } from '@/api/MarketingApi'
import { ActivityType } from '@/api/codes/marketing'
import { createPath, luckyDrawListPaths, marketingPath } from '../shared/activityRoutes'

/** Kinds from this number on are still in development. */
const firstDraftType = 19

/**
 * Both conditions must hold: kind 19 needs isDev, while deliveryReduction needs isSys even when
 * its number is below 19.
 */
export const isOfferedOnPlatform = (types: number, { isDev, isSys }: { isDev: boolean; isSys: boolean }) =>
  (types < firstDraftType || isDev) && (types !== ActivityType.deliveryReduction || isSys)

const { redPacket, firstOrderPacket, returnedPacket, sharedPacket, expandingPacket, pointCard, scoreExchange } =
  ActivityType
const claimedPackets = [redPacket, firstOrderPacket, returnedPacket, sharedPacket]
const ownEditors = [expandingPacket, pointCard, scoreExchange]

/** Where a click on a card of the platform's centre leads. */
export function platformCardPath({ types, keys }: Pick<ActivityTypeEntry, 'types' | 'keys'>) {
  // These kinds share one editor, which learns from the query which of them to create. A kind in
  // none of the lists falls through to the entry's own keys.
  if (claimedPackets.includes(types)) return marketingPath('platform', `red_packet/addRedPacket?types=${types}`)
  if (ownEditors.includes(types)) return createPath('platform', types)
  return types === ActivityType.luckyDraw ? luckyDrawListPaths.platform : keys
}
