import { Flag } from '@/api/codes/flag'
import type { Money } from '@/core/request'
import { activityListPaths, merchantSubsidyPath, type Side } from '../shared/activityRoutes'
import { startShares } from '../subsidies/shares'
import type { Terms } from './activityTerms'

export interface SavedActivity {
  /** 0 when the back end didn't tell a new activity's id. */
  id: number
  form: Terms
  side: Side
}
/** Where an editor goes after saving. Without an answer it stays. */
export type NextScreen = (saved: SavedActivity) => { path: string; query?: Record<string, string | number> } | undefined

export const toList: NextScreen = ({ side }) => ({ path: activityListPaths[side] })

/** On to the special merchants if the activity has them, else to the list. */
export const toSubsidies =
  ({ hideShares = false } = {}): NextScreen =>
  (saved) => {
    const { id, form, side } = saved
    if (side === 'shop' || form.is_merchant !== Flag.on || !id) return toList(saved)
    const { platform, agent } = startShares(form, (form as { sub_price?: Money }).sub_price)
    const query = { activityId: id, platformSubsidy: platform, agentSubsidy: agent }
    // That screen hides its shares for any value of `subsidy`.
    return { path: merchantSubsidyPath, query: hideShares ? { ...query, subsidy: 'false' } : query }
  }
