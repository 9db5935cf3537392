import { decimal, type Amount } from '@/core/money'

interface FeeBounds {
  withdraw_fee_min?: Amount
  withdraw_fee_max?: Amount
}

/** The least and the most that a withdrawal costs, in words. */
export const feeBounds = ({ withdraw_fee_min, withdraw_fee_max }: FeeBounds) => [
  `最低 ${decimal(withdraw_fee_min)}元`,
  Number(withdraw_fee_max) ? `最高 ${decimal(withdraw_fee_max)}元` : '最高不限',
]
