import type { MerchantSubsidySplit, ReductionTier } from '@/api/MarketingApi'
import { add, divide, multiply, round, subtract, yuan, type Amount } from '@/core/money'

/** Who bears how much of a discount, in per cent. An emptied input is null. */
export type Shares = Partial<Pick<MerchantSubsidySplit, 'platform_subsidy' | 'agent_subsidy' | 'merchant_subsidy'>>
export type Payer = keyof Shares

export const wholeShare = 100
const tooMuch = `总补贴比例不能超过${wholeShare}%哦~`
const tooLittle = `平台、代理和商户补贴合计应为${wholeShare}%`

/** The merchant bears what the platform and the agent leave. */
export const withMerchantShare = ({ platform_subsidy, agent_subsidy }: Shares): Required<Shares> => ({
  platform_subsidy: platform_subsidy || 0,
  agent_subsidy: agent_subsidy || 0,
  merchant_subsidy: subtract(wholeShare, platform_subsidy, agent_subsidy),
})

/** Changed shares of a stored row. A merchant's share that nobody typed makes room for the others. */
export const changedShares = (stored: Shares, changes: Shares): Shares =>
  'merchant_subsidy' in changes ? { ...stored, ...changes } : withMerchantShare({ ...stored, ...changes })

/** What the platform and the agent bear of an activity, of one of its tiers or of a goods. */
export interface Subsidies {
  platform_subsidy?: Amount
  agent_subsidy?: Amount
}

/**
 * What special merchants start with: the activity's own shares. An offer for new users has amounts instead, which are parts
 * of its `reduction`.
 */
export function startShares({ platform_subsidy, agent_subsidy }: Subsidies, reduction?: Amount) {
  const share = (subsidy: Amount) =>
    Number(reduction) ? round(divide(multiply(subsidy, wholeShare), reduction)) : Number(subsidy) || 0
  return { platform: share(platform_subsidy), agent: share(agent_subsidy) }
}

/** A negative subsidy doesn't make room for the other. */
export const totalSubsidy = ({ platform_subsidy, agent_subsidy }: Subsidies) =>
  add(...[platform_subsidy, agent_subsidy].filter((subsidy) => Number(subsidy) > 0))

/** What a tier takes off at most. A percentage of the delivery fee has no bound unless one is set. */
export const largestReduction = ({ reduction, reduction_percent }: Partial<ReductionTier>): Amount =>
  Number(reduction_percent) && !Number(reduction) ? Infinity : reduction

/**
 * More than the customer gets off would be paid out to the merchant. In yuan, `reduction` is what the customer gets off at
 * most.
 */
export function subsidyProblem(
  { platform_subsidy, agent_subsidy }: Subsidies,
  unit: '元' | '%',
  reduction?: Amount,
): string | undefined {
  const total = totalSubsidy({ platform_subsidy, agent_subsidy })
  if (unit === '%') return total > wholeShare ? tooMuch : undefined
  if (total <= Number(reduction ?? 0)) return undefined
  return Number(reduction) ? `平台和代理补贴合计不能超过优惠金额${yuan(reduction)}元` : '没有填写优惠金额，不能设置补贴'
}

/** A negative merchant share means that the other two exceed the whole. Nobody would bear what is missing. */
export function sharesProblem({ platform_subsidy, agent_subsidy, merchant_subsidy }: Shares) {
  const total = add(platform_subsidy, agent_subsidy, merchant_subsidy)
  if (Number(merchant_subsidy) < 0 || total > wholeShare) return tooMuch
  return total < wholeShare ? tooLittle : undefined
}

/** Takes back the last characters typed until the share is possible: 150 becomes 15. */
export function cutShare(share?: number | null): number {
  let text = String(share ?? 0)
  while (Number(text) > wholeShare) text = text.slice(0, -1)
  return Number(text)
}
