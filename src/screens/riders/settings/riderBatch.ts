/*
 * Prepares the form that changes the settings of many riders at once. `riderReach` adapts the
 * shared reach logic so that riders picked one by one count under every scope, `riderTerms` words
 * the ticked figures that belong together, and `blankBatch` or `batchForm` supplies the starting
 * values.
 */
import type { DelivererSettingsBatch } from '@/api/DeliveryApi'
import { Flag } from '@/api/codes/flag'
import { RiderBatchScope } from '@/api/codes/reach'
import { DelivererIncomeRule } from '@/api/codes/rider'
import { isTicked, type BatchChoice, type Terms } from '@/components/batch/batch'
import { createReach, type Reach, type ReachChoice } from '@/components/batch/reach'
import { feeBounds } from '@/components/money/feeBounds'
import { elMod, elSource } from '@/store/access'
import { incomeTerms, withIncomeRule, type RiderSettings } from './riderSettings'

/**
 * A function, so that each form gets an array of its own to edit.
 */
const wholeDay = () => [{ s: '00:00', e: '23:59' }]

/**
 * The list at the end names the picks that are sent whatever the scope.
 */
const scopes = createReach(
  {
    [RiderBatchScope.riders]: {
      title: '指定骑手',
      picks: 'delivery_ids',
      whom: (riders) => `所选${riders}名骑手`,
      byName: true,
    },
    [RiderBatchScope.areas]: {
      title: '指定区域',
      picks: 'area_ids',
      whom: (areas) => `所选${areas}个区域的骑手`,
      isOffered: () => elMod(['agent']) && elSource(['SYS']),
    },
    [RiderBatchScope.teams]: { title: '指定团队', picks: 'team_ids', whom: (teams) => `所选${teams}个团队的骑手` },
  },
  ['delivery_ids'],
)
/** Riders who were picked one by one are reached with every scope, also where that names nobody else. */
const reached = (choice: ReachChoice) =>
  scopes.problem(choice) ? { ...choice, select: RiderBatchScope.riders } : choice
/**
 * The overrides must follow the spread to take effect. The request body still comes from `scopes`
 * with the chosen scope.
 */
export const riderReach: Reach = {
  ...scopes,
  // With scope 4, no team and one picked rider, `scopes` finds a problem, so the choice is worded
  // as if it were for picked riders.
  named: (choice) => scopes.named(reached(choice)),
  question: (choice, unchanged) => scopes.question(reached(choice), unchanged),
  nobody: () => ({ ...scopes.nobody(), select: RiderBatchScope.riders }),
  // The scope for picked riders is 0, so `!select` holds for it alone among the three.
  isNobody: ({ select, delivery_ids }) => !select && !delivery_ids?.length,
  // One picked rider is enough, even if the chosen scope has no picks of its own.
  problem: (choice) => (choice.delivery_ids?.length ? undefined : scopes.problem(choice)),
}

/** The figures that are written together. */
export const riderTerms = (form: RiderSettings & BatchChoice): Terms => ({
  ...(isTicked(form, 'delivery_type') && { 配送收入规则: incomeTerms(form) }),
  ...(isTicked(form, 'withdraw_fee_min') && { 提现手续费: feeBounds(form) }),
})

/** What the form holds where the platform has no default settings yet. */
export const blankBatch = (): DelivererSettingsBatch => ({
  types: 1,
  delivery_type: DelivererIncomeRule.fixed,
  free_status: Flag.off,
  free_pay: 1,
  withdraw_min: 1,
  area_list: [],
  transfer_times: 2,
  weights_limit: 0,
  is_tip: 1,
  tip_percent: 100,
})

/**
 * An empty list of working hours is shown as the whole day, and a missing income rule as the fixed
 * one. The stored object itself isn't changed.
 */
export const batchForm = (stored: DelivererSettingsBatch): DelivererSettingsBatch => ({
  ...withIncomeRule(stored),
  delivery_work_at: stored.delivery_work_at?.length ? stored.delivery_work_at : wholeDay(),
})
