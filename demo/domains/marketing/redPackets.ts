import type { RedPacketLog } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import {
  ActivityStatus,
  ActivityType,
  HeldPacketStatus,
  LimitPeriod,
  PacketAmountKind,
  PacketOrigin,
} from '@/api/codes/marketing'
import { OrderStatus } from '@/api/codes/order'
import {
  many,
  now,
  number,
  page,
  Refusal,
  Table,
  text,
  type Call,
  type Dice,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { bySegment, membersHere } from '../members/members'
import { inSight, person, read, write, type ActivityRow } from './marketing'

/** Who holds or bought something, and whose books it is in. */
export type Holder = { uid: number; area_id: number; merchant_id: number }
type LogRow = Omit<RedPacketLog, 'member' | 'inviter'> & Holder & { inviter_uid?: number }

declare module '../../platform' {
  interface Records {
    redPacketLogs: Table<LogRow>
  }
}

const lastSegment = 8

export function issue(records: Records, activity: ActivityRow, uid: number, more: Partial<LogRow> = {}) {
  activity.limit_num_now = number(activity.limit_num_now) + 1
  const { id, title, types, use_end_at, merchant_id, area_id, values } = activity
  return records.redPacketLogs.add({
    red_id: id,
    title,
    money: number(
      number(values.red_money_types) === PacketAmountKind.random ? values.random_min_money : values.fixed_money,
    ),
    red_type: types,
    status: HeldPacketStatus.unused,
    is_sys: Flag.on,
    sys_type: PacketOrigin.byHand,
    uid,
    merchant_id,
    area_id: area_id || (records.members.find(uid)?.area_id ?? 0),
    created_at: now(),
    use_end_at,
    use_at: 0,
    end_at: use_end_at,
    ...more,
  })
}

export function spendPacket(records: Records, packet: LogRow, order_number: string, use_at = now()) {
  Object.assign(packet, { status: used, use_at, order_number })
  const activity = records.activities.get(packet.red_id)
  activity.use_num = number(activity.use_num) + 1
}

export function returnPacket(records: Records, packet: LogRow) {
  Object.assign(packet, { status: unused, use_at: 0, order_number: '' })
  const activity = records.activities.find(packet.red_id)
  if (activity) activity.use_num = Math.max(0, number(activity.use_num) - 1)
}

/** Also the platform's are handed out. */
export function runningPacket({ readable }: Call, id: unknown) {
  const activity = readable('activities', id)
  if (activity.status !== ActivityStatus.running) throw new Refusal('活动已结束，无法发放')
  return activity
}

/** A notification that carries a red packet: `red_type` is a customer segment, or from 11 on everybody. */
export function issueWithNotice(call: Call, { red_id, red_type, area_id }: Fields) {
  const activity = runningPacket(call, red_id)
  const segment = number(red_type) <= lastSegment ? number(red_type) : 0
  const members = segment ? bySegment(call).filter((one) => one.types === segment) : membersHere(call)
  for (const member of members)
    if (!number(area_id) || member.area_id === number(area_id))
      issue(call.records, activity, member.id, { sys_type: segment || PacketOrigin.byHand })
}

/** Gives the seeded sign-in its days, and adds packets with a random amount, of one area, and withdrawn. */
function seedVariants({ activities }: Records) {
  const first = (types: number) => activities.rows.find((one) => one.types === types && !one.merchant_id)!
  const vary = (types: number, fields: Partial<ActivityRow>, values: Fields) => {
    const model = structuredClone(first(types))
    activities.add({ ...model, id: 0, limit_num_now: 0, use_num: 0, ...fields, values: { ...model.values, ...values } })
  }
  const days = [0.5, 0.5, 1, 1, 2, 2, 5].map((price, index) => ({
    day: index + 1,
    price,
    score: 10,
    get: index % 3 ? 2 : 1,
  }))
  Object.assign(first(ActivityType.signIn).values, {
    sign_in_type: 1,
    ladder_list: Object.fromEntries(days.map((one) => [one.day, one])),
  })
  const local = { area_id: 1, is_all: Flag.off, select: 2 }
  vary(
    ActivityType.redPacket,
    { ...local, title: '午间手气红包', limit_type: LimitPeriod.day, limit_times: 1 },
    { red_money_types: PacketAmountKind.random, random_min_money: 1, random_max_money: 6 },
  )
  vary(ActivityType.memberPacket, { ...local, title: '本地会员红包' }, { fixed_money: 5 })
  vary(
    ActivityType.memberDeliveryPacket,
    { ...local, title: '本地会员配送红包', status: ActivityStatus.revoked, requirement: 2 },
    { fixed_money: 2, delivery_requirement_money: 3 },
  )
}

const { byHand, recharge, order, douyin, package: fromPackage } = PacketOrigin
const origins = [byHand, recharge, 3, order, byHand, douyin, 5, fromPackage, 2]
const { unused, used, expired, paying, revoked } = HeldPacketStatus
const fates = [unused, unused, unused, used, used, used, used, expired, paying, revoked]
const issuedTypes = [
  ActivityType.redPacket,
  ActivityType.firstOrderPacket,
  ActivityType.returnedPacket,
  ActivityType.sharedPacket,
  ActivityType.memberPacket,
  ActivityType.memberUpgradePacket,
]
const count = 180
const between = 9000
/** Of some packets the time was short. */
const shortLife = 3 * 86400

/** Claimed in the last weeks, or in the last ones of an activity that is over. */
function claims(records: Records, dice: Dice) {
  const packets = records.activities.rows.filter((one) => issuedTypes.includes(one.types))
  return Array.from({ length: count }, (_, index) => {
    const activity = dice.of(packets)
    const last = activity.status === ActivityStatus.running ? now() : number(activity.end_at)
    return { activity, created_at: last - (count - index) * between }
  }).sort((a, b) => a.created_at - b.created_at)
}

/** Whoever used a packet ordered within its time. */
function seed(records: Records, dice: Dice) {
  records.redPacketLogs = new Table()
  const completed = records.orders.rows.filter((order) => order.status === OrderStatus.completed)
  const anyMember = () => dice.whole(1, records.members.rows.length)
  for (const [index, { activity, created_at }] of claims(records, dice).entries()) {
    const isGiven = index % 3 === 0
    const fate = activity.status === ActivityStatus.running ? dice.of(fates) : expired
    const shortEnd = created_at + shortLife
    const end_at = fate === expired ? Math.min(shortEnd, activity.use_end_at) : activity.use_end_at
    const orders = completed.filter(
      ({ order_time, merchant_id }) =>
        order_time > created_at &&
        order_time < shortEnd &&
        (!activity.merchant_id || activity.merchant_id === merchant_id),
    )
    const spentOn = fate === used && orders.length ? dice.of(orders) : undefined
    const row = issue(records, activity, spentOn?.uid ?? anyMember(), {
      created_at,
      is_sys: isGiven ? Flag.on : Flag.off,
      // 1 to 8 also stand for the customer segment that a packet was sent to.
      sys_type: isGiven ? origins[(index / 3) % 9]! : 0,
      status: fate === used || (fate === expired && end_at > now()) ? unused : fate,
      use_end_at: end_at,
      end_at,
      inviter_uid: activity.types === ActivityType.sharedPacket ? anyMember() : undefined,
    })
    if (spentOn) spendPacket(records, row, spentOn.order_number, spentOn.order_time)
  }
  seedVariants(records)
}

function redLogList(call: Call) {
  const { records, input } = call
  const { is_platform, is_merchant_vip, is_combo, types: _, merchant_keyword, user_name, mobile, ...query } = input
  const { status, is_sys, sys_type, red_id, area_id } = query
  const isOwnersPacket = (one: LogRow) =>
    (!number(is_platform) || (number(is_platform) === Flag.on) === !one.merchant_id) &&
    (!call.merchantId || (number(is_merchant_vip) === Flag.on) === (one.red_type === ActivityType.memberUpgradePacket))
  const rows = records.redPacketLogs.rows
    .filter((one) => inSight(call, one) && (number(red_id) || isOwnersPacket(one)))
    .filter((one) => !number(is_combo) || one.sys_type === PacketOrigin.package)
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
  forEverybody: {
    'GET merchant/redActivity': read(
      ActivityType.redPacket,
      ActivityType.firstOrderPacket,
      ActivityType.returnedPacket,
      ActivityType.sharedPacket,
      ActivityType.signIn,
      ActivityType.expandingPacket,
    ),
    'PUT merchant/redActivity': (call) => {
      if (!text(call.input.title)) throw new Refusal('请输入活动名称')
      return write(ActivityType.redPacket)(call)
    },
    'GET merchant/shareActivity': ({ records, input }) => {
      const log = records.redPacketLogs.get(input.id)
      const sharers = [1, 2, 3]
        .slice(0, log.id % 4)
        .map((step) => 1 + ((log.uid + step * 41) % records.members.rows.length))
      return { share_items: sharers.length ? sharers.map((uid) => ({ member: person(records, uid) })) : null }
    },
    'POST merchant/activityLog': (call) => {
      const { records, input } = call
      const activity = runningPacket(call, input.activity_id)
      const members = [...many(input.member_id), ...many(input.member_ids)].map((uid) => records.members.get(uid))
      if (!members.length) throw new Refusal('请选择发放用户')
      for (const { id } of members)
        for (let count = 0; count < (number(input.red_num) || 1); count++)
          issue(records, activity, id, { sys_type: number(input.sys_type) || PacketOrigin.byHand })
    },
    'GET merchant/redLogList': redLogList,
    'POST merchant/banRedLog': ({ own, input }) => {
      const logs = many(input.ids).map((id) => own('redPacketLogs', id))
      if (logs.some((log) => log.status === HeldPacketStatus.used)) throw new Refusal('已使用的红包无法撤销')
      for (const log of logs) log.status = HeldPacketStatus.revoked
    },
    'GET merchant/redPacketLog': ({ records, input }) => {
      const log = records.redPacketLogs.find(input.id)
      if (!log) return {}
      const { id, merchant_id, uid, title, money, red_id } = log
      return { item: { id, merchant_id, uid, title, money, scene: records.activities.find(red_id)?.scene ?? [1] } }
    },
  },
}
