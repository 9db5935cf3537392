import type { RedPacketLog } from '@/api/MarketingApi'
import { many, now, number, page, Refusal, Table, text, type Call, type Dice, type Domain } from '../../kit'
import type { Records } from '../../platform'
import { inSight, person, read, write, type ActivityRow } from './marketing'

/** Who holds or bought something, and whose books it is in. */
export type Holder = { uid: number; area_id: number; merchant_id: number }
type LogRow = Omit<RedPacketLog, 'member' | 'inviter'> & Holder & { inviter_uid?: number }

declare module '../../platform' {
  interface Records {
    redPacketLogs: Table<LogRow>
  }
}

const byHand = 1
export const byPackage = 14
const shopMemberPacket = 12

export function issue(records: Records, activity: ActivityRow, uid: number, more: Partial<LogRow> = {}) {
  activity.limit_num_now = number(activity.limit_num_now) + 1
  const { id, title, types, use_end_at, merchant_id, area_id, values } = activity
  return records.redPacketLogs.add({
    red_id: id,
    title,
    money: number(number(values.red_money_types) === 2 ? values.random_min_money : values.fixed_money),
    red_type: types,
    status: 1,
    is_sys: 1,
    sys_type: byHand,
    uid,
    merchant_id,
    area_id,
    created_at: now(),
    use_end_at,
    use_at: 0,
    end_at: use_end_at,
    ...more,
  })
}

export function runningPacket(records: Records, id: unknown) {
  const activity = records.activities.get(id)
  if (activity.status !== 1) throw new Refusal('活动已结束，无法发放')
  return activity
}

function seed(records: Records, dice: Dice) {
  records.redPacketLogs = new Table()
  const packets = records.activities.rows.filter((one) => [4, 5, 6, 7, 10, shopMemberPacket].includes(one.types))
  const used = records.orders.rows.filter((order) => order.status === 8)
  const anyMember = () => dice.whole(1, records.members.rows.length)
  const count = 180
  for (let index = 0; index < count; index++) {
    const activity = dice.of(packets)
    const isGiven = index % 3 === 0
    const row = issue(records, activity, anyMember(), {
      created_at: now() - (count - index) * 9000,
      is_sys: isGiven ? 1 : 2,
      // 1 to 8 also stand for the customer segment that a packet was sent to.
      sys_type: isGiven ? [1, 9, 3, 10, 1, 13, 5, byPackage, 2][(index / 3) % 9]! : 0,
      status: activity.status === 1 ? dice.of([1, 1, 1, 2, 2, 2, 2, 3, 5, 6]) : 3,
      inviter_uid: activity.types === 7 ? anyMember() : undefined,
    })
    if (row.status !== 2) continue
    const order = used[(row.id * 37) % used.length]!
    Object.assign(row, { order_number: order.order_number, use_at: Math.max(order.order_time, row.created_at + 60) })
    activity.use_num = number(activity.use_num) + 1
  }
}

function redLogList(call: Call) {
  const { records, input } = call
  const { is_platform, is_merchant_vip, is_combo, types: _, merchant_keyword, user_name, mobile, ...query } = input
  const { status, is_sys, sys_type, red_id, area_id } = query
  const isOwnersPacket = (one: LogRow) =>
    (!number(is_platform) || (number(is_platform) === 1) === !one.merchant_id) &&
    (!call.merchantId || (number(is_merchant_vip) === 1) === (one.red_type === shopMemberPacket))
  const rows = records.redPacketLogs.rows
    .filter((one) => inSight(call, one) && (number(red_id) || isOwnersPacket(one)))
    .filter((one) => !number(is_combo) || one.sys_type === byPackage)
    .filter((one) => (records.merchants.find(one.merchant_id)?.title ?? '').includes(text(merchant_keyword)))
    .reverse()
    .map(({ inviter_uid = 0, ...one }) => ({
      ...one,
      member_id: one.uid,
      member: person(records, one.uid),
      inviter: person(records, inviter_uid),
    }))
    .filter(({ member }) => text(member?.mobile).includes(text(mobile)))
    .filter(({ member }) => text(member?.user_name).includes(text(user_name)))
  return page(rows, { ...query, ...withoutZeros({ status, is_sys, sys_type, red_id, area_id }) })
}

/** A filter of 0 means "any". */
export const withoutZeros = (filters: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(filters).map(([field, value]) => [field, number(value) || '']))

export const redPackets: Domain = {
  seed,
  endpoints: {
    'GET merchant/redActivity': read(4, 5, 6, 7, 8, 15),
    'PUT merchant/redActivity': write(4),
    'GET merchant/shareActivity': ({ records, input }) => {
      const log = records.redPacketLogs.get(input.id)
      const sharers = [1, 2, 3]
        .slice(0, log.id % 4)
        .map((step) => 1 + ((log.uid + step * 41) % records.members.rows.length))
      return { share_items: sharers.length ? sharers.map((uid) => ({ member: person(records, uid) })) : null }
    },
    'POST merchant/activityLog': ({ records, input }) => {
      const activity = runningPacket(records, input.activity_id)
      const members = [...many(input.member_id), ...many(input.member_ids)].map((uid) => records.members.get(uid))
      if (!members.length) throw new Refusal('请选择发放用户')
      for (const { id } of members)
        for (let count = 0; count < (number(input.red_num) || 1); count++)
          issue(records, activity, id, { sys_type: number(input.sys_type) || byHand })
    },
    'GET merchant/redLogList': redLogList,
    'POST merchant/banRedLog': ({ records, input }) => {
      const logs = many(input.ids).map((id) => records.redPacketLogs.get(id))
      if (logs.some((log) => log.status === 2)) throw new Refusal('已使用的红包无法撤销')
      for (const log of logs) log.status = 6
    },
    'GET merchant/redPacketLog': ({ records, input }) => {
      const log = records.redPacketLogs.find(input.id)
      if (!log) return {}
      const { id, merchant_id, uid, title, money, red_id } = log
      return { item: { id, merchant_id, uid, title, money, scene: records.activities.find(red_id)?.scene ?? [1] } }
    },
  },
}
