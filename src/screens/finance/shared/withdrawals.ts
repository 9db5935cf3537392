import type { Withdrawal } from '@/api/records/money'
import { codeEntry, type CodeEntry, type CodeTable, type IconEntry } from '@/core/codeTable'
import { add, round, type Amount } from '@/core/money'

export const WithdrawStatus = { pending: 1, approved: 2, failed: 3, rejected: 4 } as const
export const WithdrawMethod = { alipay: 1, wechat: 2, bank: 3, douyin: 6 } as const
/** `unconfirmed` is the console's own: see `payoutOf`. */
export const WithdrawPayoutStatus = { unconfirmed: -1, running: 1, arrived: 2, failed: 3, byHand: 4 } as const

export interface ReviewStatus extends CodeEntry {
  /** The word before the time of the review. */
  decision?: string
}

export const withdrawStatuses: CodeTable<ReviewStatus> = {
  1: { title: '待审核', type: 'primary' },
  2: { title: '审核通过', type: 'success', decision: '通过' },
  3: { title: '提现失败', type: 'danger' },
  4: { title: '已驳回', type: 'warning', decision: '驳回' },
}

export const rechargeStatuses: CodeTable<ReviewStatus> = {
  1: { title: '充值中', type: 'primary' },
  2: { title: '充值成功', type: 'success', decision: '通过' },
  3: { title: '充值失败', type: 'danger' },
}

export const withdrawMethods: CodeTable<IconEntry> = {
  1: { title: '支付宝', icon: 'alipay' },
  2: { title: '微信支付', icon: 'wxpay' },
  3: { title: '银行卡', icon: 'bank' },
  6: { title: '抖音', icon: 'tiktok' },
}
/** Riders and promoters can't withdraw to Douyin. */
export const personalMethods: number[] = [WithdrawMethod.alipay, WithdrawMethod.wechat, WithdrawMethod.bank]

const paidByHand: CodeEntry = { title: '已打款', type: 'success' }
const bankPayouts: CodeTable = {
  1: { title: '处理中', type: 'primary' },
  2: { title: '已到账', type: 'success' },
  3: { title: '提现失败', type: 'danger' },
  4: paidByHand,
}
const wechatPayouts: CodeTable = {
  [-1]: { title: '待确认', type: 'primary' },
  1: { title: '打款中', type: 'primary' },
  2: { title: '已到账', type: 'primary' },
  3: { title: '失败', type: 'primary' },
  4: paidByHand,
}

export type WithdrawState = Pick<Withdrawal, 'status' | 'source' | 'receipt_status' | 'package'>

/** How far the payout is. Use it in place of `receipt_status`: a payout with a package waits for its payee. */
export const payoutOf = (row: WithdrawState) =>
  row.package ? WithdrawPayoutStatus.unconfirmed : (row.receipt_status ?? 0)

export const isPending = ({ status }: { status: number }) => status === WithdrawStatus.pending
export const awaitsReceipt = (row: WithdrawState) =>
  row.source === WithdrawMethod.wechat && payoutOf(row) === WithdrawPayoutStatus.running
export const hasFailedPayout = (row: WithdrawState) =>
  row.status === WithdrawStatus.approved && payoutOf(row) === WithdrawPayoutStatus.failed

/** The tag of a request. The agents' lists pass `wechatPayout: false`, their recharges also their own `statuses`. */
export function withdrawTag(
  row: WithdrawState,
  { statuses = withdrawStatuses, wechatPayout = true } = {},
): CodeEntry | undefined {
  const payout = payoutOf(row)
  const review = codeEntry(statuses, row.status)
  if (wechatPayout && row.source === WithdrawMethod.wechat && payout) return codeEntry(wechatPayouts, payout)
  if (row.source === WithdrawMethod.bank && row.status === WithdrawStatus.approved)
    return review && { title: review.title, type: codeEntry(bankPayouts, payout)?.type ?? 'primary' }
  return payout === WithdrawPayoutStatus.byHand ? paidByHand : review
}

export type WithdrawAmounts = Partial<Record<'money' | 'fee' | 'arrive_money', Amount>>

export const sumOf = (rows: readonly WithdrawAmounts[], field: keyof WithdrawAmounts) =>
  rows.reduce((sum, row) => round(add(sum, row[field])), 0)
