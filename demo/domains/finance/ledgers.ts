import { MemberRechargeStatus } from '@/api/codes/member'
import { PayType, RechargeStatus, WithdrawMethod, WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { OrderStatus, RefundStatus } from '@/api/codes/order'
import { OperationLevel, OperationType, OperatorType } from '@/api/codes/system'
import { Dice, inTimeOrder, now, number, yuan, type Domain } from '../../kit'
import type { Records } from '../../platform'
import { areaWithdrawal, bookArea, bookAreaIncome } from '../agents/agentRecords'
import {
  bookMember,
  countPurchase,
  earnScore,
  rechargeOf,
  type Membership,
  type MemberRow,
} from '../members/memberRecords'
import { seedMemberStates } from '../members/memberStates'
import type { OrderRow } from '../orders/orderRecords'
import { operatorTypes } from '../system/accounts'

const day = 86400
/** What members top up at once. */
const ladder = [50, 100, 200, 300, 500]

/** The areas earn from every settled order, and their agents draw the money on Mondays. */
function areaLedgers(records: Records, start: number) {
  for (const area of records.areas.rows) {
    bookArea(records, area, 2000, {
      types: 20,
      source: 2,
      order_number: `DC${start}${area.id}`,
      remark: '代理充值',
      created_at: start,
    })
    records.areaRecharges.add({
      area_id: area.id,
      order_number: `DC${start}${area.id}`,
      balance: 2000,
      pay_types: WithdrawMethod.alipay,
      source: WithdrawMethod.alipay,
      status: RechargeStatus.done,
      remark: '',
      created_at: start - 30,
      verified_at: start,
    })
  }
  const payOut = (at: number, share: number, status: number) => {
    for (const area of records.areas.rows)
      areaWithdrawal(records, area, Math.floor(number(area.mod_list?.[0]?.balance) * share), {
        created_at: at + area.id * 900,
        status,
        source: area.id % 2 ? WithdrawMethod.alipay : WithdrawMethod.wechat,
      })
  }
  let payday = start + 7 * day
  for (const order of records.orders.rows.filter((one) => one.finish_at).sort((a, b) => a.finish_at - b.finish_at)) {
    if (order.finish_at > payday) {
      payOut(payday, 0.4, WithdrawStatus.approved)
      payday += 7 * day
    }
    bookAreaIncome(records, order)
  }
  payOut(now() - 5400, 0.2, WithdrawStatus.pending)
  varyAreaRequests(records)
  inTimeOrder(records.areaLogs, 'area_id')
}

/** The rarer ends of a request: paid by hand, to a bank card, rejected; recharges still open or failed. */
function varyAreaRequests(records: Records) {
  const [byHand, toBank] = records.areaWithdrawals.rows
    .filter(({ status }) => status === WithdrawStatus.approved)
    .slice(-2)
  if (byHand) Object.assign(byHand, { receipt_status: WithdrawPayoutStatus.byHand, remark: '已线下转账' })
  if (toBank) toBank.source = WithdrawMethod.bank

  const area = records.areas.get(3)
  const created_at = now() - 1800
  const amount = Math.ceil(number(area.mod_list?.[0]?.balance) / 2)
  areaWithdrawal(records, area, amount, { created_at, status: WithdrawStatus.rejected, source: WithdrawMethod.alipay })
  const rejected = Object.assign(records.areaWithdrawals.rows.at(-1)!, {
    verified_at: 0,
    updated_at: created_at + 600,
    remark: '收款账号有误',
  })
  bookArea(records, area, amount, {
    types: 2,
    source: 2,
    order_number: rejected.order_number,
    remark: '提现驳回退回',
    created_at: created_at + 600,
  })
  for (const [status, remark] of [
    [RechargeStatus.failed, '支付超时'],
    [RechargeStatus.paying, ''],
  ] as const)
    records.areaRecharges.add({
      area_id: area.id,
      order_number: `DC${created_at}${status}`,
      balance: 500,
      pay_types: WithdrawMethod.wechat,
      source: WithdrawMethod.wechat,
      status,
      remark,
      created_at,
    })
}

const priceOf = (orders: OrderRow[]) => orders.reduce((sum, order) => sum + number(order.pay_price), 0)
/** What somebody tops up who wants to spend so much. */
const topUp = (needed: number) => ladder.find((one) => one >= needed) ?? Math.ceil(needed / 100) * 100

/** Orders that were paid from a balance, and refunds that returned to it. */
function spend(records: Records, holder: MemberRow | Membership, orders: OrderRow[]) {
  for (const { pay_price, pay_types, pay_at, order_number, refund_status } of orders) {
    const entry = { pay_types, order_number }
    const price = number(pay_price)
    bookMember(records, holder, -price, { ...entry, types: 3, remark: '订单支付', created_at: pay_at })
    if (refund_status === RefundStatus.approved)
      bookMember(records, holder, price, { ...entry, types: 4, remark: '订单退款', created_at: pay_at + 1200 })
  }
}

/** Top-ups before the orders that were paid from the balance, and the points of completed orders. */
function memberLedger(records: Records, dice: Dice, member: MemberRow, orders: OrderRow[], start: number) {
  // Nobody orders before he is registered.
  for (const order of orders) member.register_at = Math.min(member.register_at, order.order_time - 900)
  const paid = orders.filter((order) => order.pay_at)
  const fromBalance = paid.filter((order) => order.pay_types === PayType.balance)
  const needed = priceOf(fromBalance)
  if (needed || dice.chance(0.12))
    rechargeOf(records, member, topUp(needed), {
      created_at: start + dice.whole(0, 3000),
      status: MemberRechargeStatus.done,
    })
  spend(records, member, fromBalance)
  for (const order of paid) {
    if (order.refund_status === RefundStatus.approved) continue
    const money = yuan(number(order.pay_price) - number(order.counter?.refunded))
    countPurchase(records, order, 1, money)
    if (order.status === OrderStatus.completed)
      earnScore(records, order, Math.floor(money), order.delivery_time || order.pay_at + 2400)
  }
  const reached = records.memberLevels.rows.filter(
    ({ merchant_id, order_num, order_money }) =>
      !merchant_id && member.order_num >= order_num && member.order_money >= number(order_money),
  )
  member.level_id = Math.max(member.level_id, ...reached.map(({ id }) => id))
}

/** Regulars of some shops keep money there. */
function shopLedgers(records: Records, dice: Dice, ordersOf: Map<number, OrderRow[]>, start: number) {
  for (const membership of records.memberships.rows) {
    const fromWallet = (ordersOf.get(membership.user_id) ?? []).filter(
      ({ merchant_id, pay_types }) => merchant_id === membership.merchant_id && pay_types === PayType.merchantWallet,
    )
    if (fromWallet.length) {
      rechargeOf(records, membership, topUp(priceOf(fromWallet)), {
        created_at: start,
        status: MemberRechargeStatus.done,
      })
      spend(records, membership, fromWallet)
    }
    if (membership.merchant_id > 8 || membership.order_num < 2) continue
    if (dice.chance(0.5)) {
      const amount = dice.of(ladder)
      const created_at = start + dice.whole(0, 20 * day)
      if (!fromWallet.length) rechargeOf(records, membership, amount, { created_at, status: MemberRechargeStatus.done })
    }
    if (membership.merchant_id <= 3 && dice.chance(0.6))
      membership.group_id = membership.merchant_id * 10 + dice.whole(1, 2)
    if (membership.merchant_id === 1 && membership.order_num >= 3 && membership.order_money >= 100)
      membership.level_id = 5
  }
}

const deeds = {
  SYS: ['登录系统', '修改外卖基础设置', '审核商户入驻申请', '导出订单列表', '修改支付设置', '调整用户余额'],
  AGENT: ['登录系统', '绑定商户到区域', '修改骑手提现设置', '导出账单', '新增满减活动'],
  MERCHANT: ['登录系统', '修改商品价格', '上架商品', '修改营业时间', '同意退款申请', '打印订单小票', '新增店员'],
} as const

function operations(records: Records, dice: Dice, start: number) {
  for (let at = start; at < now() - 3600; at += dice.whole(2000, 16000)) {
    const account = dice.of(records.accounts.rows)
    const shop = account.source === 'MERCHANT' ? records.merchants.find(dice.of(account.merchant_ids)) : undefined
    const remark = dice.of(deeds[account.source])
    const who = { id: account.id, names: account.names, avatar: account.avatar, mobile: account.mobile }
    records.operateLogs.add({
      created_at: at,
      operator_type: operatorTypes[account.source],
      operate_type: shop ? OperationType.merchant : OperationType.system,
      level: /余额|支付设置/.test(remark)
        ? OperationLevel.urgent
        : /价格|提现|退款/.test(remark)
          ? OperationLevel.warning
          : OperationLevel.ordinary,
      ip: `10.20.${account.id}.${dice.whole(2, 250)}`,
      remark,
      ...(shop ? { clerk: { ...who, nick_name: account.names } } : { admin: who }),
      merchant_id: shop?.id ?? 0,
      merchant_title: shop?.title ?? '',
      clerk_id: shop ? account.id : 0,
      agent_id: number(account.agent_id),
    })
  }
  const { id, user_name, real_name, avatar, mobile } = records.members.rows[0]!
  const member = { id, user_name, real_name, avatar, mobile }
  const { admin: _admin, clerk: _clerk, ...last } = records.operateLogs.rows.at(-1)!
  const nobodyElse = {
    operator_type: OperatorType.system,
    merchant_id: 0,
    merchant_title: '',
    clerk_id: 0,
    agent_id: 0,
  }
  records.operateLogs.add({
    ...last,
    ...nobodyElse,
    id: 0,
    operate_type: OperationType.member,
    remark: '用户修改绑定手机号',
    member,
  })
}

/** What three weeks of orders left behind in the accounts of areas and members. Answers nothing itself. */
export const ledgers: Domain = {
  seed(records) {
    const dice = new Dice(33)
    const first = records.orders.rows.reduce((earliest, order) => Math.min(earliest, order.order_time), now())
    const start = first - day
    areaLedgers(records, start)
    const ordersOf = new Map<number, OrderRow[]>()
    for (const order of records.orders.rows) ordersOf.set(order.uid, [...(ordersOf.get(order.uid) ?? []), order])
    for (const member of records.members.rows) memberLedger(records, dice, member, ordersOf.get(member.id) ?? [], start)
    shopLedgers(records, dice, ordersOf, start)
    seedMemberStates(records)
    for (const table of [records.memberLogs, records.scoreLogs, records.memberRecharges])
      (table.rows as { created_at: number }[]).sort((a, b) => a.created_at - b.created_at)
    operations(records, dice, start)
  },
}
