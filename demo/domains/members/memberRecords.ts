import type {
  Member,
  MemberAddress,
  MemberBalanceLog,
  MemberGroup,
  MemberLevel,
  MemberOwner,
  MemberRecharge,
  ScoreLog,
} from '@/api/MemberApi'
import { Flag } from '@/api/codes/flag'
import { MemberRechargeStatus } from '@/api/codes/member'
import { PayType } from '@/api/codes/money'
import { now, yuan, type Table } from '../../kit'
import type { Records } from '../../platform'
import type { OrderRow } from '../orders/orderRecords'

export type MemberRow = Omit<Member, 'inviter_info' | 'balance'> & {
  balance: number
  /** As in a `Membership`. The platform takes no cash. */
  cash?: number
  order_num: number
  order_money: number
  area_id: number
  inviter_id: number
  left_module?: boolean
  /** What the member's app shows to a scanner. */ code: string
}
type Of<Row> = Omit<Row, 'user_info'> & { uid: number; merchant_id: number }
export type MemberLogRow = Of<MemberBalanceLog> & { balance: number; after_balance: number }
export type ScoreLogRow = Of<ScoreLog>
/** What a member has at one shop. */
export interface Membership {
  id: number
  merchant_id: number
  user_id: number
  group_id: number
  level_id: number
  status: number
  balance: number
  /** What of the balance the shop has taken in cash, or given. It is spent first, and the platform never had it. */
  cash?: number
  score: number
  entity_code: string
  order_num: number
  order_money: number
  created_at: number
}

declare module '../../platform' {
  interface Records {
    members: Table<MemberRow>
    memberGroups: Table<MemberGroup & { merchant_id: number }>
    memberLevels: Table<MemberLevel & { merchant_id: number }>
    memberships: Table<Membership>
    /** A `merchant_id` of 0 stands for the balance at the platform. */
    memberLogs: Table<MemberLogRow>
    scoreLogs: Table<ScoreLogRow>
    memberRecharges: Table<Omit<MemberRecharge, 'user_info'> & { uid: number }>
    addresses: Table<Omit<MemberAddress, 'member' | 'area_list' | 'is_able'> & { uid: number; area_id: number }>
  }
}

export function ownerOf(records: Records, uid: number): MemberOwner | undefined {
  const member = records.members.find(uid)
  return (
    member && {
      id: member.id,
      user_name: member.user_name,
      real_name: member.real_name,
      mobile: member.mobile,
      avatar: member.avatar,
    }
  )
}

export function showMember(records: Records, { inviter_id, ...member }: MemberRow): Member & { user_id: number } {
  const inviter = records.members.find(inviter_id)
  return {
    ...member,
    user_id: member.id,
    inviter_info: inviter && { id: inviter.id, user_name: inviter.user_name, avatar: inviter.avatar },
  }
}

/** Moves a member's money, at the platform or at a shop, and writes it into the ledger. */
export function bookMember(
  records: Records,
  holder: MemberRow | Membership,
  amount: number,
  entry: Pick<MemberLogRow, 'types' | 'pay_types' | 'remark'> & Partial<MemberLogRow>,
) {
  const before = holder.balance
  holder.balance = yuan(before + amount)
  const whose =
    'user_id' in holder && 'merchant_id' in holder
      ? { uid: holder.user_id as number, merchant_id: holder.merchant_id }
      : { uid: holder.id, merchant_id: 0 }
  return records.memberLogs.add({
    order_number: '',
    created_at: now(),
    swell_balance: 0,
    is_log: Flag.off,
    ...entry,
    ...whose,
    balance: amount,
    before_balance: before,
    after_balance: holder.balance,
  })
}

export function bookScore(
  records: Records,
  holder: MemberRow | Membership,
  amount: number,
  entry: Pick<ScoreLogRow, 'source' | 'remark'> & Partial<ScoreLogRow>,
) {
  const before = holder.score
  holder.score = before + amount
  const moved = { score: amount, before_score: before, after_score: holder.score }
  const nothing = {
    score: 0,
    before_score: 0,
    after_score: 0,
    merchant_score: 0,
    before_merchant_score: 0,
    after_merchant_score: 0,
  }
  const shop = 'merchant_id' in holder && 'user_id' in holder
  return records.scoreLogs.add({
    order_number: '',
    created_at: now(),
    ...nothing,
    ...entry,
    uid: shop ? (holder.user_id as number) : holder.id,
    merchant_id: shop ? holder.merchant_id : 0,
    ...(shop
      ? {
          merchant_score: moved.score,
          before_merchant_score: moved.before_score,
          after_merchant_score: moved.after_score,
        }
      : moved),
  })
}

/** A member pays money into his balance, at the platform or at a shop. */
export function rechargeOf(
  records: Records,
  holder: MemberRow | Membership,
  amount: number,
  { created_at, status }: { created_at: number; status: number },
) {
  const shop = 'user_id' in holder && 'merchant_id' in holder ? holder.merchant_id : 0
  const uid = shop ? (holder as Membership).user_id : holder.id
  const pay_number = `YC${created_at}${String(uid).padStart(5, '0')}`
  if (status === MemberRechargeStatus.done)
    bookMember(records, holder, amount, {
      types: 2,
      pay_types: PayType.wechat,
      order_number: pay_number,
      remark: '用户充值',
      created_at,
    })
  return records.memberRecharges.add({
    uid,
    merchant_id: shop,
    order_number: pay_number,
    pay_number,
    created_at,
    types: 1,
    status,
    pay_price: amount,
    balance: amount,
    score: 0,
    remark: '',
  })
}

export const membershipOf = (records: Records, uid: number, merchantId: number) =>
  records.memberships.rows.find((one) => one.user_id === uid && one.merchant_id === merchantId)

/** Who orders at a shop is its member from then on. */
export const joinShop = (records: Records, uid: number, merchant_id: number, created_at: number) =>
  membershipOf(records, uid, merchant_id) ??
  records.memberships.add({
    merchant_id,
    user_id: uid,
    group_id: 0,
    level_id: 0,
    status: 1,
    balance: 0,
    score: 0,
    entity_code: '',
    order_num: 0,
    order_money: 0,
    created_at,
  })

/** Adds to what a member has bought, on the platform and at the shop; a refund takes it off again. */
export function countPurchase(
  records: Records,
  { uid, merchant_id, pay_at }: Pick<OrderRow, 'uid' | 'merchant_id' | 'pay_at'>,
  orders: number,
  money: number,
) {
  const member = records.members.find(uid)
  if (!member || (!orders && !money)) return
  for (const buyer of [member, joinShop(records, uid, merchant_id, pay_at)]) {
    buyer.order_num += orders
    buyer.order_money = yuan(buyer.order_money + money)
  }
}

/** The points of an order count on the platform and at the shop; a refund takes them off again. */
export function earnScore(
  records: Records,
  { uid, merchant_id, order_number }: Pick<OrderRow, 'uid' | 'merchant_id' | 'order_number'>,
  score: number,
  created_at = now(),
) {
  const remark = score > 0 ? '确认收货发放积分' : '订单退款扣回积分'
  const entry = { source: 8, order_number, remark, created_at }
  for (const holder of [records.members.find(uid), membershipOf(records, uid, merchant_id)])
    if (holder && score) bookScore(records, holder, score, entry)
}
