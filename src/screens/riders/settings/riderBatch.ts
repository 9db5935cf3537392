import type { DelivererSettingsBatch } from '@/api/DeliveryApi'
import { Flag } from '@/api/codes/flag'
import { RiderBatchScope } from '@/api/codes/reach'
import { DelivererIncomeRule } from '@/api/codes/rider'
import { createReach, type Reach } from '@/components/batch/reach'
import { elMod, elSource } from '@/store/access'
import { withIncomeRule } from './riderSettings'

const wholeDay = () => [{ s: '00:00', e: '23:59' }]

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
/** Riders who were picked one by one are reached with every scope. */
export const riderReach: Reach = {
  ...scopes,
  nobody: () => ({ ...scopes.nobody(), select: RiderBatchScope.riders }),
  isNobody: ({ select, delivery_ids }) => !select && !delivery_ids?.length,
  problem: (choice) => (choice.delivery_ids?.length ? undefined : scopes.problem(choice)),
}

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

export const batchForm = (stored: DelivererSettingsBatch): DelivererSettingsBatch => ({
  ...withIncomeRule(stored),
  delivery_work_at: stored.delivery_work_at?.length ? stored.delivery_work_at : wholeDay(),
})
