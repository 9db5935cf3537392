import type { Money } from '@/core/request'

/** A request to be paid out. Amounts in yuan, times in Unix seconds; who is paid, each domain adds. */
export interface Withdrawal {
  id: number
  order_number: string
  money: Money
  fee: Money
  arrive_money: Money
  /** `WithdrawStatus`. */
  status: number
  /** How far the payout is; its codes differ between WeChat and the other ways. */
  receipt_status?: number
  /** A payout that its payee must still confirm carries this. */
  package?: string
  /** `WithdrawMethod`. */
  source: number
  remark: string
  reject_remark?: string
  created_at: number
  updated_at?: number
  verified_at?: number
}

export interface Recharge {
  id: number
  order_number: string
  /** The payment's number at the provider. */
  transation_id?: string
  money: Money
  fee: Money
  arrive_money: Money
  /** `RechargeStatus`. */
  status: number
  pay_types: number
  remark: string
  reject_remark?: string
  created_at: number
  verified_at?: number
}

/** A recharge that waits to be paid in the customer app. */
export interface RechargePayment {
  amount: Money
  pay_number: string
  time: number
}

/** One movement of an account: `after_balance` is `before_balance` plus `balance`. What `types` and `source` mean, each ledger says. */
export interface BalanceLog {
  id: number
  order_number: string
  balance: Money
  before_balance: Money
  after_balance: Money
  types: number
  source?: number
  pay_types?: number
  remark: string
  created_at: number
}
