import { PayType, RechargeStatus } from '@/api/codes/money'
import { now, number } from '../../kit'
import type { Records } from '../../platform'
import { bookArea } from '../agents/agentRecords'
import { bookMember, membershipOf } from '../members/memberRecords'
import { book } from '../merchants/merchantRecords'

/** How long somebody takes to pay the code that the console shows him (ms). */
const phoneTime = 6000

/** The account's owner pays with his phone, unless another code has replaced this one. */
export function payByPhone(records: Records, payNumber: string, isNewest: () => boolean) {
  setTimeout(() => isNewest() && payRecharge(records, payNumber), phoneTime).unref()
}

/** The customer app pays a recharge that somebody asked for: of a member, an area or a shop. Tells whether it is paid. */
export function payRecharge(records: Records, payNumber: unknown): boolean {
  const recharge = [
    ...records.memberRecharges.rows,
    ...records.areaRecharges.rows,
    ...records.merchantRecharges.rows,
  ].find((one) => one.order_number === payNumber)
  if (recharge?.status !== RechargeStatus.paying) return recharge?.status === RechargeStatus.done
  // A member's recharge that is still open after a day was never paid.
  if ('uid' in recharge && recharge.created_at < now() - 86400) return false
  Object.assign(recharge, { status: RechargeStatus.done, verified_at: now() })
  const entry = { order_number: recharge.order_number, pay_types: PayType.wechat }
  if ('uid' in recharge) {
    const holder = recharge.merchant_id
      ? membershipOf(records, recharge.uid, recharge.merchant_id)
      : records.members.get(recharge.uid)
    if (holder) bookMember(records, holder, number(recharge.balance), { ...entry, types: 2, remark: '用户充值' })
  } else if ('merchant_id' in recharge)
    book(records, recharge.merchant_id, number(recharge.money), { ...entry, types: 14, remark: '商户充值' })
  else if (recharge.area_id)
    bookArea(records, records.areas.get(recharge.area_id), number(recharge.balance), {
      order_number: entry.order_number,
      types: 20,
      source: 2,
      remark: '代理充值',
    })
  return true
}
