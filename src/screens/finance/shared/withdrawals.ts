import type { Withdrawal } from '@/api/records/money'
import { RechargeStatus, WithdrawMethod, WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { nameOf } from '@/components/actions/actingControl'
import { codeEntry, type CodeEntry, type CodeTable, type IconEntry } from '@/core/codeTable'
import type { Column } from '@/core/export'
import { add, round, yuan, type Amount } from '@/core/money'

export interface ReviewStatus extends CodeEntry {
  /** The word before the time of the review. */
  decision?: string
}

export const withdrawStatuses: CodeTable<ReviewStatus> = {
  [WithdrawStatus.pending]: { title: '待审核', type: 'primary' },
  [WithdrawStatus.approved]: { title: '审核通过', type: 'success', decision: '通过' },
  [WithdrawStatus.failed]: { title: '提现失败', type: 'danger' },
  [WithdrawStatus.rejected]: { title: '已驳回', type: 'warning', decision: '驳回' },
}

export const rechargeStatuses: CodeTable<ReviewStatus> = {
  [RechargeStatus.paying]: { title: '充值中', type: 'primary' },
  [RechargeStatus.done]: { title: '充值成功', type: 'success', decision: '通过' },
  [RechargeStatus.failed]: { title: '充值失败', type: 'danger' },
}

export const withdrawMethods: CodeTable<IconEntry> = {
  [WithdrawMethod.alipay]: { title: '支付宝', icon: 'alipay' },
  [WithdrawMethod.wechat]: { title: '微信支付', icon: 'wxpay' },
  [WithdrawMethod.bank]: { title: '银行卡', icon: 'bank' },
  [WithdrawMethod.douyin]: { title: '抖音', icon: 'tiktok' },
}
/** Riders and promoters can't withdraw to Douyin. */
export const personalMethods = [WithdrawMethod.alipay, WithdrawMethod.wechat, WithdrawMethod.bank]

const paidByHand: CodeEntry = { title: '已打款', type: 'success' }
const bankPayouts: CodeTable = {
  [WithdrawPayoutStatus.running]: { title: '处理中', type: 'primary' },
  [WithdrawPayoutStatus.arrived]: { title: '已到账', type: 'success' },
  [WithdrawPayoutStatus.failed]: { title: '提现失败', type: 'danger' },
  [WithdrawPayoutStatus.byHand]: paidByHand,
}
const wechatPayouts: CodeTable = {
  [WithdrawPayoutStatus.unconfirmed]: { title: '待确认', type: 'primary' },
  [WithdrawPayoutStatus.running]: { title: '打款中', type: 'primary' },
  [WithdrawPayoutStatus.arrived]: { title: '已到账', type: 'primary' },
  [WithdrawPayoutStatus.failed]: { title: '失败', type: 'primary' },
  [WithdrawPayoutStatus.byHand]: paidByHand,
}

export type WithdrawState = Pick<Withdrawal, 'status' | 'source' | 'receipt_status' | 'package'>

/** How far the payout is. Use it in place of `receipt_status`: a payout with a package waits for its payee. */
export const payoutOf = (row: WithdrawState) =>
  row.package ? WithdrawPayoutStatus.unconfirmed : (row.receipt_status ?? 0)

interface Requested {
  title?: string
  money?: Amount
  /** The amount of a promoter's request. */
  balance?: Amount
}
/** A `balance` may come with either sign. */
const requestedAmount = ({ balance, money }: Requested) => Math.abs(Number(balance ?? money) || 0)
/** A shop may have several requests. */
export const requestTitle = (row: Requested) => `${nameOf(row)} 提现金额 ￥${yuan(requestedAmount(row))}`.trim()
export const pendingTitle = (rows: readonly Requested[]) =>
  `${rows.length}项待审核，共￥${yuan(add(...rows.map(requestedAmount)))}`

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

/** How far the payout of an approved request is: "审核通过" doesn't say whether anybody was paid. */
export const payoutTag = (row: WithdrawState): CodeEntry | undefined =>
  row.status === WithdrawStatus.approved
    ? codeEntry(row.source === WithdrawMethod.wechat ? wechatPayouts : bankPayouts, payoutOf(row))
    : undefined
/** For exports, beside the state of the request. */
export const payoutColumn: Column<WithdrawState> = ['打款状态', (row) => payoutTag(row)?.title ?? '-']

export type WithdrawAmounts = Partial<Record<'money' | 'fee' | 'arrive_money', Amount>>

export const sumOf = (rows: readonly WithdrawAmounts[], field: keyof WithdrawAmounts) =>
  rows.reduce((sum, row) => round(add(sum, row[field])), 0)
