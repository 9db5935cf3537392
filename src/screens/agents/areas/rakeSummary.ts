import type { AreaRake } from '@/api/AgentApi'
import { AreaRakeKind } from '@/api/codes/money'
import { areaRakeKinds } from '@/components/rakes/rakeSchemes'
import { codeTitle } from '@/core/codeTable'

function amountLines({ rake_type, rake_fix, ladder_list, rake_agent_percent, rake_pay_percent }: AreaRake) {
  if (rake_type === AreaRakeKind.fixed) return [`固定金额${rake_fix || 0}元`]
  if (rake_type === AreaRakeKind.ladder)
    return (ladder_list ?? []).map(({ price, percent }) => `入账${price || 0}元内 抽成${percent || 0}%`)
  if (rake_type === AreaRakeKind.paidByMember) return [`抽成${rake_agent_percent || 0}%`]
  return rake_type === AreaRakeKind.merchantOrder ? [`抽成${rake_pay_percent || 0}%`] : []
}

/** An area's takeout commission in a few lines; none while no kind is chosen. */
export const rakeSummary = (rake: AreaRake) =>
  rake.rake_type
    ? [
        `外卖模块 ${codeTitle(areaRakeKinds, rake.rake_type)}方式`,
        ...amountLines(rake),
        `至低抽成${rake.rake_agent_min || 0}元 至高抽成${rake.rake_agent_max || '-'}元`,
      ]
    : []
