import { elMod, elSource } from '@/store/access'
import type { Side } from '../shared/activityRoutes'
import type { Terms } from './activityTerms'
import { maySubsidize } from '../subsidies/subsidyAccess'

export const choosesAreas = (side: Side) => side === 'platform' && elSource(['SYS']) && elMod(['agent'])

function hiddenFields(side: Side) {
  const fields: (keyof Terms)[] = []
  if (!choosesAreas(side)) fields.push('select', 'is_all', 'area_ids')
  if (side === 'shop') fields.push('is_merchant', 'is_join', 'tag_id', 'merchant_article_id')
  if (!maySubsidize('platform')) fields.push('platform_subsidy')
  if (!maySubsidize('agent')) fields.push('agent_subsidy')
  return fields
}

/**
 * The form's values for what this account has no control for here. Laid over a preset, which may come from another
 * account or side, they keep it from setting areas and subsidies unseen.
 */
export const hiddenTerms = (form: Terms, side: Side): Terms =>
  Object.fromEntries(hiddenFields(side).map((field) => [field, form[field]]))
