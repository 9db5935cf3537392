import { WithdrawMethod, WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { many, now, number, Refusal, text, yuan, type Call } from '../../kit'
import type { Records } from '../../platform'
import { ownerOf } from '../merchants/clerks'
import { accountOf, book } from '../merchants/merchantRecords'
import { checkReviewable } from './payouts'

type Request = Records['merchantWithdrawals']['rows'][number]

/** Above the riders' ids: one endpoint confirms the receipts of both. */
const firstId = 100001
const reviewTime = 20

export const stamp = (seconds: number) => new Date(seconds * 1000).toLocaleString('sv').replace(/\D/g, '')

/** A shop's money at the provider of a channel: WeChat's e-commerce service, or Douyin. */
const heldFor = (records: Records, merchantId: number, source: number) =>
  accountOf(records, merchantId)[source === WithdrawMethod.douyin ? 'tt_balance' : 'wx_balance']

/** Files a request and takes its money off the balance. */
export function withdraw(...request: Parameters<typeof fileRequest>) {
  const [records, merchantId, money] = request
  const filed = fileRequest(...request)
  const { order_number, source: pay_types, created_at } = filed
  book(records, merchantId, -money, { order_number, types: 4, pay_types, remark: '商户提现', created_at })
  return filed
}

/** Money at a provider never passes the shop's balance, so its ledger gets no entry. */
export function withdrawHeld(records: Records, merchantId: number, money: number, fee: number, source: number) {
  const held = heldFor(records, merchantId, source)
  if (!held || money > number(held.available_amount)) throw new Refusal('可提现余额不足')
  held.available_amount = yuan(number(held.available_amount) - money)
  fileRequest(records, merchantId, money, fee, source, now()).isHeld = true
}

function fileRequest(
  records: Records,
  merchantId: number,
  money: number,
  fee: number,
  source: number,
  created_at: number,
  status = WithdrawStatus.pending,
) {
  const order_number = `TX${stamp(created_at)}${String(merchantId).padStart(3, '0')}`
  return records.merchantWithdrawals.add({
    id: firstId + records.merchantWithdrawals.rows.length,
    merchant_id: merchantId,
    order_number,
    money,
    fee,
    arrive_money: yuan(money - fee),
    status,
    receipt_status: status === WithdrawStatus.approved ? WithdrawPayoutStatus.arrived : 0,
    source,
    remark: '',
    created_at,
    updated_at: created_at,
    verified_at: status === WithdrawStatus.pending ? 0 : created_at + reviewTime,
    clerk_id: ownerOf(records, merchantId),
  })
}

export function giveBack(records: Records, request: Request, reason: string, created_at = now()) {
  if (request.isHeld) {
    const held = heldFor(records, request.merchant_id, request.source)!
    held.available_amount = yuan(number(held.available_amount) + number(request.money))
    return
  }
  const entry = { order_number: request.order_number, types: 5, remark: reason || '提现驳回', created_at }
  book(records, request.merchant_id, number(request.money), entry)
}

/** Approves or rejects one request or several. A WeChat payout then waits for its receipt. */
export function reviewWithdrawals({ own, records, input }: Call) {
  const status = number(input.status)
  const reject_remark = text(input.reject_remark)
  const requests = many(input.list).map((id) => own('merchantWithdrawals', id))
  checkReviewable(requests, status)
  for (const request of requests) {
    const receipt_status =
      status !== WithdrawStatus.approved
        ? 0
        : request.source === WithdrawMethod.wechat
          ? WithdrawPayoutStatus.running
          : WithdrawPayoutStatus.arrived
    Object.assign(request, { status, reject_remark, receipt_status, updated_at: now(), verified_at: now() })
    request.package = undefined
    if (status === WithdrawStatus.rejected) giveBack(records, request, reject_remark)
  }
}
