import type { MerchantSubsidySplit } from '@/api/MarketingApi'
import { add, subtract } from '@/core/money'

/** Who bears how much of a discount, in per cent. An emptied input is null. */
export type Shares = Partial<Pick<MerchantSubsidySplit, 'platform_subsidy' | 'agent_subsidy' | 'merchant_subsidy'>>
export type Payer = keyof Shares

export const wholeShare = 100

/** The merchant bears what the platform and the agent leave. */
export const withMerchantShare = ({ platform_subsidy, agent_subsidy }: Shares): Required<Shares> => ({
  platform_subsidy: platform_subsidy || 0,
  agent_subsidy: agent_subsidy || 0,
  merchant_subsidy: subtract(wholeShare, platform_subsidy, agent_subsidy),
})

/** A negative merchant share means that the other two exceed the whole. */
export function sharesProblem({ platform_subsidy, agent_subsidy, merchant_subsidy = 0 }: Shares) {
  const isTooMuch = merchant_subsidy < 0 || add(platform_subsidy, agent_subsidy, merchant_subsidy) > wholeShare
  return isTooMuch ? '总补贴比例不能超过100%哦~' : undefined
}

/** Takes back the last characters typed until the share is possible: 150 becomes 15. */
export function cutShare(share?: number | null): number {
  let text = String(share ?? 0)
  while (Number(text) > wholeShare) text = text.slice(0, -1)
  return Number(text)
}
