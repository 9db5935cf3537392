import type { DelivererSettingsBatch } from '@/api/DeliveryApi'
import { Flag } from '@/api/codes/flag'
import { RiderBatchScope } from '@/api/codes/reach'
import { DelivererIncomeRule } from '@/api/codes/rider'
import { noKeysReminder, shownInBatch, tickKeys, withEmptyTicked } from '@/components/batch/batchSettings'
import { overwriteQuestion } from '@/components/batch/reach'
import { incomeAmounts, withIncomeRule } from './riderSettings'

const keyGroups = { delivery_type: incomeAmounts, withdraw_fee_min: ['withdraw_fee_max'] }
const wholeDay = () => [{ s: '00:00', e: '23:59' }]

/** Whom one save reaches. The picked riders travel with every scope; areas and teams only with their own. */
export const noRiders = () => ({
  select: RiderBatchScope.riders as number,
  delivery_ids: [] as number[],
  area_ids: [] as number[],
  team_ids: [] as number[],
})
export type RiderReach = ReturnType<typeof noRiders>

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
  keys: [],
  is_default: 1,
})

export const batchForm = (stored: DelivererSettingsBatch): DelivererSettingsBatch => ({
  ...withIncomeRule(stored),
  is_default: 1,
  delivery_work_at: stored.delivery_work_at?.length ? stored.delivery_work_at : wholeDay(),
})

/** Keys that follow a group's key have no tick of their own: they are applied exactly when it is. */
const withGroups = (ticked: string[]) =>
  Object.entries(keyGroups).reduce((keys, [key, followers]) => tickKeys(keys, followers, keys.includes(key)), ticked)

export const shownInRiderBatch = ({ keys }: DelivererSettingsBatch) => shownInBatch({ keys: withGroups(keys ?? []) })

export function batchBody(form: DelivererSettingsBatch, reach: RiderReach): DelivererSettingsBatch {
  const { select, delivery_ids, area_ids, team_ids } = reach
  return {
    ...withEmptyTicked({ ...form, keys: withGroups([...new Set(form.keys)]) }),
    select,
    delivery_ids,
    area_ids: select === RiderBatchScope.areas ? area_ids : undefined,
    team_ids: select === RiderBatchScope.teams ? team_ids : undefined,
  }
}

/** What a batch still lacks to reach anybody. */
export function riderReminder({ keys }: DelivererSettingsBatch, reach: RiderReach): string | undefined {
  if (!keys?.length) return noKeysReminder
  if (reach.delivery_ids.length) return undefined
  if (reach.select === RiderBatchScope.areas) return reach.area_ids.length ? undefined : '尚未选择区域'
  if (reach.select === RiderBatchScope.teams) return reach.team_ids.length ? undefined : '尚未选择团队'
  return '尚未选择骑手'
}

export function riderQuestion(form: DelivererSettingsBatch, reach: RiderReach): string | undefined {
  if (riderReminder(form, reach)) return undefined
  if (reach.select === RiderBatchScope.areas && reach.area_ids.length) return overwriteQuestion('所选区域的骑手')
  if (reach.select === RiderBatchScope.teams && reach.team_ids.length) return overwriteQuestion('所选团队的骑手')
  return undefined
}
