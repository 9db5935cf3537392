import type { Withdrawal } from '@/api/records/money'
import { WithdrawMethod, WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { now, Refusal } from '../../kit'

const { pending, approved, failed, rejected } = WithdrawStatus
const { alipay, wechat, bank } = WithdrawMethod
/** The states that a withdrawal can be in, for seeding a review: each of them shows differently. */
export const withdrawalStates: Partial<Withdrawal>[] = [
  { status: pending, source: alipay },
  { status: pending, source: wechat },
  { status: pending, source: bank },
  { status: approved, source: wechat, receipt_status: WithdrawPayoutStatus.running, remark: '微信零钱打款中' },
  {
    status: approved,
    source: wechat,
    receipt_status: WithdrawPayoutStatus.running,
    package: 'confirm-demo',
    remark: '等待收款人确认',
  },
  { status: approved, source: bank, receipt_status: WithdrawPayoutStatus.failed, remark: '银行卡户名不符' },
  { status: approved, source: alipay, receipt_status: WithdrawPayoutStatus.byHand },
  { status: failed, source: alipay, remark: '收款账户不存在' },
  { status: rejected, source: wechat, reject_remark: '收款账户与实名信息不一致，请修改后重新申请' },
]

const isWeChatRunning = (request: Withdrawal) =>
  request.source === WithdrawMethod.wechat && request.receipt_status === WithdrawPayoutStatus.running

/** Refuses the whole batch if one request has moved on. A payout that failed or hangs can still be rejected. */
export function checkReviewable(requests: Withdrawal[], status: number) {
  for (const request of requests) {
    const isStuck =
      request.status === WithdrawStatus.approved &&
      (request.receipt_status === WithdrawPayoutStatus.failed || isWeChatRunning(request))
    if (request.status !== WithdrawStatus.pending && !(status === WithdrawStatus.rejected && isStuck))
      throw new Refusal('该提现申请已处理')
  }
}

export function payByHand(request: Withdrawal) {
  checkReviewable([request], WithdrawStatus.approved)
  Object.assign(request, {
    status: WithdrawStatus.approved,
    receipt_status: WithdrawPayoutStatus.byHand,
    updated_at: now(),
    verified_at: now(),
  })
}

export function confirmReceipt(request: Withdrawal) {
  if (!isWeChatRunning(request)) throw new Refusal('该提现不在打款中')
  Object.assign(request, { receipt_status: WithdrawPayoutStatus.arrived, package: undefined })
}
