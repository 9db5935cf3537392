/*
 * Holds the texts for the five ways to move a shop's money and decides whether one may be sent.
 * `movementProblem` returns the first obstacle as a message for the user, or `undefined` if there
 * is none. For withdrawals, `withdrawalLimit` picks the balance that the method draws on.
 */
import type { MerchantWallet } from '@/api/MerchantApi'
import { PaymentMode, WithdrawMethod } from '@/api/codes/money'
import { decimal, subtract, type Amount } from '@/core/money'

export type Movement = 'recharge' | 'withdraw' | 'toDelivery' | 'fromDelivery' | 'toOperating'

interface MovementTexts {
  title: '充值' | '提现'
  /** In "确认…" and "…金额". */
  verb: string
  placeholder: string
  tip?: string
}
/**
 * `as const` keeps the title a literal; as a plain string it wouldn't fit `MovementTexts`.
 */
const moneyIn = { title: '充值', placeholder: '请输入充值金额' } as const
export const movementTexts: Record<Movement, MovementTexts> = {
  recharge: { ...moneyIn, verb: '充值' },
  toDelivery: { ...moneyIn, verb: '转入', tip: '将从余额转入至配送余额' },
  toOperating: { ...moneyIn, verb: '转入', tip: '将余额从基本账户钱包转入运营账户钱包' },
  withdraw: { title: '提现', verb: '提现', placeholder: '请输入提现金额' },
  fromDelivery: { title: '提现', verb: '转出', placeholder: '请输入转出金额' },
}

/** What a movement is checked against. */
export interface Funds {
  wallet: MerchantWallet
  deliveryBalance: Amount
  /**
   * Compared with `PaymentMode`; it decides which balance a WeChat withdrawal is checked against.
   */
  payType: number
  /** The signed-in account's payout accounts. Only a shop's own people must have them. */
  payee?: { ali_account?: string; bank_account?: string }
}

export const usesWechatCommerce = (method: number | undefined, payType: number) =>
  method === WithdrawMethod.wechat && payType === PaymentMode.serviceProvider

/**
 * With 100.10 owned and 200 frozen, the difference of -99.90 becomes 0.
 */
export const unfrozenBalance = ({ balance, frozen_balance }: MerchantWallet) =>
  Math.max(0, subtract(balance, frozen_balance))

/** The frozen part isn't taken off: the back end decides about it. */
function withdrawalLimit({ wallet, payType }: Funds, method: number | undefined) {
  if (usesWechatCommerce(method, payType)) return wallet.wx_balance?.available_amount
  return method === WithdrawMethod.douyin ? wallet.tt_balance?.available_amount : wallet.balance
}

/** Why this movement can't be sent, if anything. */
export function movementProblem(movement: Movement, amount: number | undefined, funds: Funds, method?: number) {
  // Zero counts as no amount, for every movement.
  if (!amount) return `请输入${movementTexts[movement].title}金额`
  // Compares as decimals, because a balance may be text: 100.1 against "100.10" is equal and
  // passes, 100.11 doesn't.
  const exceeds = (limit: Amount) => decimal(amount).gt(decimal(limit))
  if (movement === 'recharge') return undefined
  if (movement === 'fromDelivery') return exceeds(funds.deliveryBalance) ? '已超出配送余额' : undefined
  // Leaves `toDelivery` and `toOperating`, which both take from the main balance.
  if (movement !== 'withdraw') return exceeds(funds.wallet.balance) ? '已超出商户余额' : undefined

  const { payee } = funds
  // Without a `payee`, the account checks are skipped.
  if (payee && method === WithdrawMethod.alipay && !payee.ali_account) return '请绑定支付宝账号'
  if (payee && method === WithdrawMethod.bank && !payee.bank_account) return '请绑定银行卡账号'
  // Runs before the method is required. Until one is chosen, the limit is the wallet's balance, so
  // too large an amount is reported at once.
  if (exceeds(withdrawalLimit(funds, method))) return '超出可提现金额'
  return method ? undefined : '请选择提现方式'
}
