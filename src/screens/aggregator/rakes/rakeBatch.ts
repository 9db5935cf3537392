import {
  fetchPullRakeConfig,
  fetchPushRakeConfig,
  updatePullRakeList,
  updatePushRakeList,
  type RakeBatchConfig,
} from '@/api/RakeApi'
import { fetchSvAppList } from '@/api/SvTeamApi'
import type { RakeRule } from '@/api/records/delivery'
import { RakeScope } from '@/api/codes/reach'
import { isTicked, type BatchChoice, type Terms } from '@/components/batch/batch'
import { createReach, pickedShops } from '@/components/batch/reach'
import { rakeFigures, rakeRule } from '@/components/rakes/rakeSchemes'
import { rowsIn } from '@/core/list'
import { elSource } from '@/store/access'

const rakeTerms = (rule: object): Terms => ({ 抽成方式: rakeFigures(rakeRule, rule) })
/** As they stand in each of a shop's apps. */
async function pullTermsOf(merchant_id: number) {
  const apps = await fetchSvAppList({ merchant_id })
  return apps && rowsIn(apps).map(({ pull_rake }) => rakeTerms(pull_rake ?? {}))
}

/** On orders that come in through an app, and on those handed to a delivery team. */
export const rakeBatches = {
  pull: {
    field: 'pull_rake',
    caption: 'App抽成',
    read: fetchPullRakeConfig,
    write: updatePullRakeList,
    termsOf: pullTermsOf,
  },
  push: {
    field: 'push_rake',
    caption: '团队配送抽成',
    read: fetchPushRakeConfig,
    write: updatePushRakeList,
    termsOf: undefined,
  },
} as const
type RuleField = (typeof rakeBatches)[keyof typeof rakeBatches]['field']

export const rakeReach = createReach({
  [RakeScope.all]: { title: '全部商户', whom: '全部商户' },
  [RakeScope.merchants]: { title: '指定商户', picks: 'merchant_ids', whom: pickedShops, byName: true },
  [RakeScope.areas]: {
    title: '指定区域',
    picks: 'area_ids',
    whom: (areas) => `所选${areas}个区域的商户`,
    isOffered: () => elSource(['SYS']),
  },
})

/** Written together with the method, or not at all. */
export const methodKeys = ['rake_fix', 'rake_min', 'rake_max', 'rake_delivery_percent', 'area_list']

/** The figures that are written together. */
export const batchTerms = (form: RakeBatch): Terms => (isTicked(form, 'rake_method') ? rakeTerms(form) : {})

/** The ticks name parts of the rule, so these stand in the form itself. */
export interface RakeBatch extends RakeRule, BatchChoice, Pick<RakeBatchConfig, 'area_list' | 'app_bind_area_id'> {
  stored: RakeBatchConfig
}

export const rakeForm = (field: RuleField, stored: RakeBatchConfig = {}): RakeBatch => ({
  ...stored[field],
  area_list: stored.area_list ?? [],
  stored,
})

export function rakeBody(field: RuleField, form: RakeBatch): RakeBatchConfig {
  const { stored, keys, is_default, select, merchant_ids, area_ids, area_list, app_bind_area_id, ...rule } = form
  const batch = { keys, is_default, select, merchant_ids, area_ids, area_list, app_bind_area_id }
  return { ...stored, ...batch, [field]: rule }
}
