import { RechargeStatus, WithdrawMethod, WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { DeliveryMethod } from '@/api/codes/order'
import { now, yuan } from '../../kit'
import type { Records } from '../../platform'
import { ownerOf } from '../merchants/clerks'
import { accountOf, book, bookDelivery, payCarrier } from '../merchants/merchantRecords'
import { withdrawalStates } from './payouts'
import { giveBack, stamp, withdraw } from './shopWithdrawals'

/** The id of a shop and of a clerk that no longer exist. */
const gone = 9999

function withdrawals(records: Records, start: number) {
  const states = [...withdrawalStates, { status: WithdrawStatus.pending, source: WithdrawMethod.douyin }]
  for (const [index, state] of states.entries()) {
    const shop = index % 2 ? index + 1 : 1
    const request = withdraw(records, shop, 10.5 + index, 1, state.source!, start + index * 60, state.status)
    Object.assign(
      request,
      { receipt_status: state.status === WithdrawStatus.approved ? WithdrawPayoutStatus.arrived : 0 },
      state,
    )
    if (request.status >= WithdrawStatus.failed)
      giveBack(records, request, request.reject_remark || request.remark, request.created_at + 30)
  }
}

/** Old requests whose clerk or shop was deleted since. Their money has left the books with them. */
function orphans(records: Records) {
  const [paid] = records.merchantWithdrawals.rows
  const [recharge] = records.merchantRecharges.rows
  if (!paid || !recharge) return
  Object.assign(paid, { source: WithdrawMethod.bank, clerk_id: gone })
  Object.assign(recharge, { pay_types: 3, clerk_id: gone })
  const lost = { merchant_id: gone, clerk_id: 0 }
  const withdrawal = { ...paid, ...lost, id: paid.id - 1, order_number: `TX${stamp(paid.created_at)}999` }
  records.merchantWithdrawals.rows.unshift(withdrawal)
  records.merchantRecharges.add({ ...recharge, ...lost, id: 0, order_number: `CZ${stamp(recharge.created_at)}999` })
}

function recharges(records: Records, start: number) {
  const states = [
    {
      status: RechargeStatus.failed,
      pay_types: WithdrawMethod.bank,
      remark: '支付超时',
      reject_remark: '银行未返回支付结果，款项已原路退回',
    },
    { status: RechargeStatus.failed, pay_types: WithdrawMethod.douyin, remark: '用户取消支付' },
    { status: RechargeStatus.paying, pay_types: WithdrawMethod.alipay, remark: '' },
  ]
  for (const [index, state] of states.entries()) {
    const [merchant_id, money, created_at] = [index + 1, 100 * (index + 1), start + index * 60]
    const order_number = `CZ${stamp(created_at)}00${merchant_id}`
    const clerk_id = ownerOf(records, merchant_id)
    const amounts = { money, fee: 0, arrive_money: money }
    records.merchantRecharges.add({ merchant_id, clerk_id, order_number, created_at, ...amounts, ...state })
  }
}

function deliveryCharges(records: Records, until: number) {
  const charged = records.orders.rows.filter(
    (order) => order.delivery_method === DeliveryMethod.aggregated && order.finish_at && order.finish_at < until,
  )
  for (const order of charged.sort((a, b) => a.finish_at - b.finish_at)) payCarrier(records, order)
}

/** Entries of the rarer kinds, in both ledgers of the first shop. */
function rareEntries(records: Records, created_at: number) {
  const order = records.orders.rows.filter((one) => one.merchant_id === 1 && one.finish_at).at(-1)
  if (!order) return
  const { order_number, type_number, merchant_number: merchant_num, pay_types } = order
  const ofOrder = { order_number, type_number, merchant_num, created_at }
  book(records, 1, 20, { types: 3, remark: '开业奖励', created_at })
  book(records, 1, 1.5, { ...ofOrder, pay_types, types: 6, remark: '平台补差' })
  book(records, 1, 0, { ...ofOrder, pay_types, types: 13, remark: '已通过分账结算' })
  records.merchantLogs.rows.at(-1)!.is_log = 1
  bookDelivery(records, 1, 30, { types: 10, remark: '后台充值', created_at })
  bookDelivery(records, 1, -0.1, { ...ofOrder, types: 17, remark: 'App服务费' })
  bookDelivery(records, 1, -yuan(accountOf(records, 1).delivery_balance * 0.02), {
    types: 15,
    remark: '配送保险',
    created_at,
  })
}

/** Every state that the shops' reviews and ledgers can show. They are the newest records, so they come first. */
export function seedMoneyStates(records: Records) {
  const start = now() - 3000
  orphans(records)
  deliveryCharges(records, start)
  rareEntries(records, start)
  recharges(records, start)
  withdrawals(records, start + 60)
}
