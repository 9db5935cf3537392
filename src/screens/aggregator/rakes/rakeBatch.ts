import { fetchPullRakeConfig, fetchPushRakeConfig, updatePullRakeList, updatePushRakeList } from '@/api/RakeApi'
import { RakeScope } from '@/api/codes/reach'
import type { ReachScopes } from '@/components/batch/reach'

/** On orders that come in through an app, and on those handed to a delivery team. */
export const rakeBatches = {
  pull: { field: 'pull_rake', caption: 'App抽成', read: fetchPullRakeConfig, write: updatePullRakeList },
  push: { field: 'push_rake', caption: '团队配送抽成', read: fetchPushRakeConfig, write: updatePushRakeList },
} as const

export const rakeScopes: ReachScopes = {
  [RakeScope.all]: { title: '全部商户', overwrites: '全部商户' },
  [RakeScope.merchants]: { title: '指定商户', picks: 'merchant_ids' },
  [RakeScope.areas]: { title: '指定区域', picks: 'area_ids', overwrites: '所选区域的商户' },
}

/** Written together with the method, or not at all. */
export const methodKeys = ['rake_fix', 'rake_min', 'rake_max', 'rake_delivery_percent', 'area_list']
