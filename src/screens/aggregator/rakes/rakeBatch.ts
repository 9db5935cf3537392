import {
  fetchPullRakeConfig,
  fetchPushRakeConfig,
  updatePullRakeList,
  updatePushRakeList,
  type RakeBatchConfig,
} from '@/api/RakeApi'
import { noMethodProblem } from '@/components/rakes/rakeSchemes'
import type { CodeTable } from '@/core/codeTable'
import type { RecordProblem } from '@/core/record'

/** On orders that come in through an app, and on those handed to a delivery team. */
export const rakeBatches = {
  pull: { field: 'pull_rake', caption: 'App抽成', read: fetchPullRakeConfig, write: updatePullRakeList },
  push: { field: 'push_rake', caption: '团队配送抽成', read: fetchPushRakeConfig, write: updatePushRakeList },
} as const

export const RakeScope = { all: 1, merchants: 2, areas: 3 } as const
export const rakeScopes: CodeTable = {
  [RakeScope.all]: { title: '全部商户' },
  [RakeScope.merchants]: { title: '指定商户' },
  [RakeScope.areas]: { title: '指定区域' },
}

/** Written together with the method, or not at all. */
export const methodKeys = ['rake_fix', 'rake_min', 'rake_max', 'rake_delivery_percent', 'area_list']

export function rakeBatchProblem(form: RakeBatchConfig, field: 'pull_rake' | 'push_rake'): RecordProblem | undefined {
  if (!form[field]?.rake_method) return noMethodProblem
  if (form.select === RakeScope.merchants && !form.merchant_ids?.length) return { type: 'info', message: '请选择商户' }
  if (form.select === RakeScope.areas && !form.area_ids?.length) return { type: 'info', message: '请选择区域' }
}

/** Merchants and areas travel only with their own scope. */
export const rakeBatchBody = (form: RakeBatchConfig): RakeBatchConfig => ({
  ...form,
  merchant_ids: form.select === RakeScope.merchants ? form.merchant_ids : undefined,
  area_ids: form.select === RakeScope.areas ? form.area_ids : undefined,
})
