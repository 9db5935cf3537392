import type { AreaRake } from '@/api/AgentApi'
import { areaRakes, hasLadderGap } from '@/components/rakes/rakeSchemes'

/** What an area's ladders lack. */
export function areaLadderProblem(rakes: AreaRake & { store_rake?: AreaRake | null }): string | undefined {
  if (hasLadderGap(areaRakes.takeout, rakes)) return '外卖阶梯抽成不能为空'
  if (hasLadderGap(areaRakes.inStore, rakes.store_rake)) return '店内阶梯抽成不能为空'
  return undefined
}
