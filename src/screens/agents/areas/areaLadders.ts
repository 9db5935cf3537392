import type { AgentArea, AreaRake } from '@/api/AgentApi'
import { AreaRakeKind } from '@/api/codes/money'
import { areaRakes, hasLadderGap, hasNoFigure, type RakeScheme } from '@/components/rakes/rakeSchemes'
import { isSame } from '@/core/merge'
import { isMissing } from '@/core/money'

type AreaRakes = AreaRake & { store_rake?: AreaRake | null; scrm_rake?: AgentArea['scrm_rake'] | null }

/** A step that doesn't lie above the one before would never count. */
function hasLostStep({ rake_type, ladder_list }: AreaRake) {
  const prices = (ladder_list ?? []).map(({ price }) => Number(price))
  return rake_type === AreaRakeKind.ladder && prices.some((price, at) => at > 0 && price <= prices[at - 1]!)
}

/** What is wrong with an area's ladders. One that is stored out of order may stay so. */
export function areaLadderProblem(rakes: AreaRakes, stored?: AreaRakes): string | undefined {
  if (hasLadderGap(areaRakes.takeout, rakes)) return '外卖阶梯抽成不能为空'
  if (hasLadderGap(areaRakes.inStore, rakes.store_rake)) return '店内阶梯抽成不能为空'
  const terms = ({ rake_type, ladder_list }: AreaRake) => [rake_type, ladder_list]
  const isOutOfOrder = (now?: AreaRake | null, before?: AreaRake | null) =>
    !!now && hasLostStep(now) && !isSame(terms(now), terms(before ?? {}))
  if (isOutOfOrder(rakes, stored)) return '外卖抽成阶梯请递增添加'
  if (isOutOfOrder(rakes.store_rake, stored?.store_rake)) return '店内抽成阶梯请递增添加'
  return undefined
}

/** What was chosen or emptied here and so would earn nothing. What was stored without a figure may stay. */
export function areaFigureProblem(rakes: AreaRakes, stored?: AreaRakes): string | undefined {
  const isEmptied = (scheme: RakeScheme, now?: AreaRake | null, before?: AreaRake | null) =>
    !!now && hasNoFigure(scheme, now) && !(now.rake_type === before?.rake_type && hasNoFigure(scheme, before!))
  if (isEmptied(areaRakes.takeout, rakes, stored)) return '外卖抽成不能为空'
  if (isEmptied(areaRakes.inStore, rakes.store_rake, stored?.store_rake)) return '店内抽成不能为空'
  const isGone = (field: 'merchant_fix' | 'cycle') =>
    isMissing(rakes.scrm_rake?.[field]) && !isMissing(stored?.scrm_rake?.[field])
  if (rakes.scrm_rake && isGone('merchant_fix')) return 'SCRM商户开通费用不能为空'
  if (rakes.scrm_rake && isGone('cycle')) return 'SCRM计费周期不能为空'
  return undefined
}
