/** Who can subsidise a goods, with the fields for the percentage and for its cap or fixed amount. */
export const subsidyPayers = [
  { payer: 'platform', name: '平台', percent: 'platform_subsidy', most: 'platform_subsidy_max' },
  { payer: 'agent', name: '代理', percent: 'agent_subsidy', most: 'agent_subsidy_max' },
] as const
export type SubsidyPayer = (typeof subsidyPayers)[number]
