import { add } from '@/core/money'
import type { StatisticRow } from './dayFigures'

export const subsidyTitles = {
  red: '红包补贴',
  platform_new_member: '平台新用户补贴',
  merchant_new_member: '门店新用户补贴',
  full_reduction: '满减补贴',
  bargain_goods: '特价商品补贴',
  full_send: '满赠商品补贴',
}
export type SubsidyKind = keyof typeof subsidyTitles
export type SubsidyPayer = 'platform' | 'agent'

export const subsidyKinds = Object.keys(subsidyTitles) as SubsidyKind[]
export const subsidyKindsWithout = (kind: SubsidyKind) => subsidyKinds.filter((other) => other !== kind)

/** What these kinds of subsidy cost one payer, or both. */
export function subsidyOf(row: StatisticRow, kinds: readonly SubsidyKind[] = subsidyKinds, payer?: SubsidyPayer) {
  const payers: SubsidyPayer[] = payer ? [payer] : ['platform', 'agent']
  return add(...kinds.flatMap((kind) => payers.map((one) => row[`${kind}_${one}`])))
}
