import type { ActivityTypeEntry } from '@/api/MarketingApi'
import { ActivityType } from '@/api/codes/marketing'
import { createPath, luckyDrawListPaths, marketingPath } from '../shared/activityRoutes'

/** Kinds from this number on are still in development. */
const firstDraftType = 19

export const isOfferedOnPlatform = (types: number, { isDev, isSys }: { isDev: boolean; isSys: boolean }) =>
  (types < firstDraftType || isDev) && (types !== ActivityType.deliveryReduction || isSys)

/** Where a click on a card of the platform's centre leads. */
export function platformCardPath({ types, keys }: Pick<ActivityTypeEntry, 'types' | 'keys'>) {
  if ([4, 5, 6, 7].includes(types)) return marketingPath('platform', `red_packet/addRedPacket?types=${types}`)
  if ([15, 17, 18].includes(types)) return createPath('platform', types)
  return types === ActivityType.luckyDraw ? luckyDrawListPaths.platform : keys
}
