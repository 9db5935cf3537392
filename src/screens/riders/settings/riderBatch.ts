import type { DelivererSettingsBatch } from '@/api/DeliveryApi'
import { shownInBatch, tickKeys } from '@/components/batch/batchSettings'
import { incomeAmounts, withIncomeRule } from '../shared/riderSettings'

export const RiderBatchScope = { riders: 0, areas: 3, teams: 4 } as const

const keyGroups = { delivery_type: incomeAmounts, withdraw_fee_min: ['withdraw_fee_max'] }
const wholeDay = () => [{ s: '00:00', e: '23:59' }]

/** What the form holds where the platform has no default settings yet. */
export const blankBatch = (): DelivererSettingsBatch => ({
  types: 1,
  delivery_type: 1,
  free_status: 2,
  free_pay: 1,
  select: RiderBatchScope.riders,
  withdraw_min: 1,
  area_list: [],
  transfer_times: 2,
  weights_limit: 0,
  is_tip: 1,
  tip_percent: 100,
  keys: [],
  is_default: 1,
})

/** The pickers start empty, whatever an earlier save left in the record. */
export const batchForm = (stored: DelivererSettingsBatch, scopes: number[]): DelivererSettingsBatch => ({
  ...withIncomeRule(stored),
  select: scopes.includes(stored.select) ? stored.select : RiderBatchScope.riders,
  is_default: 1,
  delivery_work_at: stored.delivery_work_at?.length ? stored.delivery_work_at : wholeDay(),
  delivery_ids: [],
  area_ids: [],
  team_ids: [],
})

/** Keys that follow a group's key have no tick of their own: they are applied exactly when it is. */
const withGroups = (ticked: string[]) =>
  Object.entries(keyGroups).reduce((keys, [key, followers]) => tickKeys(keys, followers, keys.includes(key)), ticked)

export const shownInRiderBatch = ({ keys }: DelivererSettingsBatch) => [
  ...shownInBatch({ keys: withGroups(keys ?? []) }),
  'delivery_ids',
  'team_ids',
]

/** The picked riders travel with every scope; areas and teams only with their own. */
export function batchBody({ area_ids, team_ids, ...form }: DelivererSettingsBatch): DelivererSettingsBatch {
  return {
    ...form,
    keys: withGroups([...new Set(form.keys)]),
    ...(form.select === RiderBatchScope.areas && { area_ids }),
    ...(form.select === RiderBatchScope.teams && { team_ids }),
  }
}
