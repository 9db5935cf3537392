/*
 * Decides how a promoter's withdrawal is labelled and lays out the columns for exporting such
 * withdrawals. The status column uses the title of the same tag, so the export agrees with
 * `promoterWithdrawTag`.
 */
import type { DistributorWithdrawal } from '@/api/DistributionApi'
import { WithdrawMethod, WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { codeEntry, codeTitle, type CodeEntry, type TagType } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { parseTime } from '@/core/time'
import {
  payoutColumn,
  payoutOf,
  withdrawMethods,
  withdrawStatuses,
  withdrawTag,
  type WithdrawState,
} from '@/screens/finance/shared/withdrawals'

/**
 * Stands in for the nickname when a withdrawal comes without its member.
 */
export const closedAccount = '用户已注销'

/**
 * Payouts in any other state keep the colour of their tag.
 */
const endedPayouts: Record<number, TagType> = {
  [WithdrawPayoutStatus.arrived]: 'success',
  [WithdrawPayoutStatus.failed]: 'danger',
}

/** Only WeChat payouts and approved bank payouts show how far they are. */
export function promoterWithdrawTag(row: WithdrawState): CodeEntry | undefined {
  const payout = payoutOf(row)
  const showsPayout =
    row.source === WithdrawMethod.wechat
      ? !!payout
      : row.source === WithdrawMethod.bank && row.status === WithdrawStatus.approved
  // Other methods, and bank withdrawals that aren't approved, show the plain status even if a
  // payout state is stored.
  if (!showsPayout) return codeEntry(withdrawStatuses, row.status)
  const tag = withdrawTag(row)
  // Only the colour is replaced, on a copy, so the entry that `withdrawTag` returned stays as it
  // was.
  return tag && { ...tag, type: endedPayouts[payout] ?? tag.type }
}

/**
 * The review time is left blank unless the status is marked as a decision.
 */
export const withdrawalColumns: Column<DistributorWithdrawal>[] = [
  ['提现编号', 'order_number'],
  ['用户ID', ({ member }) => member?.id],
  ['用户昵称', ({ member }) => (member ? member.user_name : closedAccount)],
  ['手机号', ({ member }) => member?.mobile],
  ['提现金额', (row) => amountToCell(row.balance)],
  ['提现方式', (row) => codeTitle(withdrawMethods, row.source)],
  ['状态', (row) => promoterWithdrawTag(row)?.title ?? '-'],
  payoutColumn,
  ['申请时间', (row) => parseTime(row.created_at)],
  ['审核时间', (row) => (codeEntry(withdrawStatuses, row.status)?.decision ? parseTime(row.updated_at || null) : '')],
  ['备注', 'remark'],
  ['驳回理由', 'reject_remark'],
]
