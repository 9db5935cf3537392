import type { ChainRake, RakeRecord } from '@/api/MerchantApi'
import { ShopRakeMethod } from '@/api/codes/money'
import type { RecordProblem } from '@/core/record'
import type { Terms } from '../batch/batch'
import { hasLadderGap, rakeFigures, shopRakes } from './rakeSchemes'

/** A shop's account names the method of takeout orders `rake_type`; all other records say `rake_method`. */
export type TakeoutMethodField = 'rake_method' | 'rake_type'
export type FurtherRakes = Omit<ChainRake, 'takeout_rake'>

/** For `blank` of `useRecord`: what stands in for the kinds that a record lacks. */
export const blankFurtherRakes = (): Required<FurtherRakes> => ({
  pick_up_rake: { rake_percent_types: [] },
  fpay_rake: { rake_method: ShopRakeMethod.fixed },
  store_rake: { rake_method: ShopRakeMethod.fixed },
})

/** The four kinds of order, each with its record. */
export const commissionKinds = (takeout: RakeRecord, further: FurtherRakes, methodField: TakeoutMethodField) => [
  { label: '外卖订单抽成', rake: takeout, scheme: { ...shopRakes.takeout, methodField } },
  { label: '自取订单抽成', rake: further.pick_up_rake, scheme: shopRakes.pickUp },
  { label: '当面付抽成', rake: further.fpay_rake, scheme: shopRakes.facePay },
  { label: '店内订单抽成', rake: further.store_rake, scheme: shopRakes.inStore },
]

/** The figures of each kind of order. */
export const commissionTerms = (...commissions: Parameters<typeof commissionKinds>): Terms =>
  Object.fromEntries(
    commissionKinds(...commissions).map(({ label, rake, scheme }) => [label, rakeFigures(scheme, rake ?? {})]),
  )

export function ladderProblem(
  takeout: RakeRecord,
  further: FurtherRakes,
  methodField: TakeoutMethodField = 'rake_method',
): RecordProblem | undefined {
  const hasGap = commissionKinds(takeout, further, methodField).some(({ scheme, rake }) => hasLadderGap(scheme, rake))
  return hasGap ? { type: 'error', message: '抽成不能为空' } : undefined
}
