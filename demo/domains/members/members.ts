import type { Member, MemberLevel, MemberOrderStat } from '@/api/MemberApi'
import { Flag } from '@/api/codes/flag'
import { HeldPacketStatus } from '@/api/codes/marketing'
import { Gender, MemberRechargeStatus, MemberStatus } from '@/api/codes/member'
import { BalanceChangeType, PayType } from '@/api/codes/money'
import { OrderType } from '@/api/codes/order'
import { OperationLevel } from '@/api/codes/system'
import {
  change,
  Dice,
  inQuery,
  list,
  many,
  now,
  number,
  page,
  Refusal,
  remove,
  save,
  Table,
  text,
  yuan,
  type Call,
  type Domain,
} from '../../kit'
import { areaOfAgent } from '../../rights'
import type { Records } from '../../platform'
import { bookArea } from '../agents/agentRecords'
import { floorsIn } from '../delivery/buildings'
import { inAgentsAreas } from '../merchants/merchantRecords'
import { addressIn, mobileNumber, personName, town } from '../../town'
import { logOperation } from '../system/accounts'
import { modules } from '../system/mod'
import {
  bookMember,
  bookScore,
  joinShop,
  membershipOf,
  ownerOf,
  rechargeOf,
  showMember,
  type MemberRow,
  type Membership,
} from './memberRecords'
import { kilometres } from '../riders/riderMoves'
import { visible } from '../orders/orderRecords'

const nicknames = {
  first: [
    '爱吃',
    '半糖',
    '晚风',
    '橘子',
    '小满',
    '不加',
    '一只',
    '山里',
    '加班的',
    '慢慢',
    '西街',
    '周末',
    '早睡的',
    '微辣',
    '多云',
    '隔壁',
    '南方',
    '薄荷',
    '追光',
    '阿',
  ],
  second: [
    '辣椒',
    '奶茶',
    '香菜',
    '汽水',
    '猫',
    '小鹿',
    '老王',
    '青年',
    '团子',
    '冰块',
    '云朵',
    '豆浆',
    '先生',
    '小姐',
    '柚子',
    '土豆',
    '海风',
    '铃铛',
    '月亮',
    '树',
  ],
}

const level = (
  id: number,
  title: string,
  rank: number,
  grow_score: number,
  order_num: number,
  discount: number,
  merchant_id = 0,
): MemberLevel & { merchant_id: number } => ({
  id,
  merchant_id,
  title,
  icon: `demo/level-0${rank + 1}.webp`,
  level: rank,
  grow_score,
  order_num,
  order_money: grow_score,
  disabled: 2,
  score_mul: Math.max(1, rank),
  discount,
  is_week: Flag.off,
  week_list: [],
  is_period: Flag.off,
  period_at: [],
  scene: [OrderType.takeout, OrderType.pickup],
  upgrade_bonus: [],
})
const group = (title: string, at: number, merchant_id = 0) => ({
  id: merchant_id * 10 + at + 1,
  title,
  merchant_id,
  names: '',
  icon: `demo/group-0${at + 1}.webp`,
  order_price: 0,
  order_num: 0,
  score: 0,
  level: 0,
  disabled: 0,
})

function person(dice: Dice, id: number): MemberRow {
  const real = personName(dice)
  const vip = dice.chance(0.12)
  const onChannel = (share: number, key: string, prefix: string) =>
    dice.chance(share) ? { [key]: `${prefix}${id}` } : {}
  return {
    id,
    code: `02${String(id * 7919).padStart(16, '0')}`,
    user_name: dice.chance(0.2) ? real : dice.of(nicknames.first) + dice.of(nicknames.second),
    real_name: dice.chance(0.6) ? real : '',
    avatar: dice.chance(0.85) ? `demo/avatar-${String(dice.whole(1, 40)).padStart(2, '0')}.webp` : '',
    mobile: mobileNumber(dice),
    gender: dice.of([Gender.male, Gender.female, Gender.female, Gender.unknown]),
    status: dice.chance(0.985) ? MemberStatus.normal : MemberStatus.banned,
    balance: 0,
    swell_balance: 0,
    score: 0,
    // A silver card can be won, too.
    level_id: dice.chance(0.03) ? 2 : 1,
    group_id: dice.of([0, 0, 1, 2, 3, 4, 5]),
    area_id: dice.of([1, 1, 1, 2, 2, 2, 3]),
    is_vip: vip ? Flag.on : Flag.off,
    vip_end_at: vip ? now() + dice.whole(3, 300) * 86400 : 0,
    register_at: now() - Math.round(((500 - id) / 500) ** 2 * 700 * 86400) - dice.whole(0, 200),
    order_num: 0,
    order_money: 0,
    inviter_id: id > 20 && dice.chance(0.18) ? dice.whole(1, id - 1) : 0,
    entity_code: '',
    ...onChannel(0.25, 'cid', 'cid'),
    ...onChannel(0.75, 'mp_wx_openid', 'demo-mp-'),
    ...onChannel(0.35, 'h5_wx_openid', 'demo-h5-'),
    ...onChannel(0.12, 'ali_user_id', '2088'),
    ...onChannel(0.06, 'mp_tt_openid', 'demo-tt-'),
  }
}

/** A member as the shop of his membership sees him: his money and points there, and its own number for him. */
function atShop(
  records: Records,
  { id, user_id, balance, score, group_id, level_id, status, entity_code, order_num, order_money }: Membership,
) {
  const member = records.members.find(user_id)
  return (
    member && {
      ...showMember(records, member),
      id,
      user_id,
      balance,
      swell_balance: 0,
      score,
      group_id,
      level_id,
      status,
      entity_code,
      order_num,
      order_money,
    }
  )
}

const memberships = ({ records }: Call, merchantId: number) =>
  records.memberships.rows.filter((one) => one.merchant_id === merchantId).flatMap((one) => atShop(records, one) ?? [])

function memberPage(call: Call, isListed = (_member: MemberRow) => true) {
  const { merchant_id, area_id, is_wechat, keyword, ...query } = call.input
  const wanted = text(keyword).trim()
  const names = ({ id, user_name, real_name, mobile, entity_code }: Member) =>
    [id, user_name, real_name, mobile, entity_code].map(text)
  const shop = number(merchant_id) || call.merchantId
  const area = number(area_id) || (call.source === 'AGENT' ? call.areaId : 0)
  const rows = shop
    ? memberships(call, shop)
    : call.records.members.rows
        .filter((one) => isListed(one) && (!area || one.area_id === area))
        .map((one) => showMember(call.records, one))
  return page(
    rows.filter(
      (one) =>
        names(one).some((name) => name.includes(wanted)) &&
        (text(is_wechat) !== 'true' || one.mp_wx_openid || one.h5_wx_openid),
    ),
    { ...query, sort_id: query.sort_id || 1 },
    'register_at',
  )
}

const inShopOrderTypes = [OrderType.inStore, OrderType.facePay]

/** Tells who uses a module. Those without members of their own serve everybody. */
function usesModule(records: Records, moduleId: number): (member: MemberRow) => boolean {
  switch (modules.find(({ id }) => id === moduleId)?.keys) {
    case 'takeout':
      return (member) => !member.left_module
    case 'store': {
      const guests = new Set(
        records.orders.rows.flatMap(({ types, uid }) => (inShopOrderTypes.includes(types) ? uid : [])),
      )
      return (member) => guests.has(member.id)
    }
    case 'scrm':
      return (member) => !!member.inviter_id
    default:
      return () => true
  }
}

/** The rows of a ledger that the caller may see: an agent those of his area's members. */
const inArea = <Row extends { uid: number }>({ records, source, areaId, merchantId }: Call, rows: Row[]) =>
  source === 'AGENT' && areaId && !merchantId
    ? rows.filter(({ uid }) => records.members.find(uid)?.area_id === areaId)
    : rows

/** A shop reaches only its own memberships. */
function ownMembership(call: Call, id: unknown) {
  const { records, merchantId } = call
  const membership = records.memberships.get(id)
  if (merchantId ? membership.merchant_id !== merchantId : !inAgentsAreas(call, membership.merchant_id))
    throw new Refusal('该用户不是本店会员')
  return membership
}

/** The platform's member, or his membership where a shop asks. */
const holderOf = (call: Call, id: unknown): MemberRow | Membership =>
  call.merchantId ? ownMembership(call, id) : call.own('members', id)

/** What an agent gives members he pays from his area. */
function bookGift(call: Call, amount: number) {
  const { records, source, areaId, account } = call
  if (source === 'AGENT')
    bookArea(records, records.areas.get(areaId || account.area_ids[0]), -amount, {
      types: 13,
      source: 2,
      remark: '调整用户余额',
    })
}

/** The remark with which the till tells that the member paid there. */
const toppedUpInCash = '店内储值'

/** Corrects a balance or points by hand. */
function adjust(call: Call, holder: MemberRow | Membership) {
  const { records, input } = call
  const types = number(input.types)
  const moved = (wish: number, before: number) =>
    types === BalanceChangeType.add ? wish : types === BalanceChangeType.subtract ? -wish : yuan(wish - before)
  const remark = text(input.remark)
  if (text(input.balance) !== '') {
    const amount = moved(number(input.balance), holder.balance)
    if (holder.balance + amount < 0) throw new Refusal('余额不足')
    const isPaidInCash = remark === toppedUpInCash
    if (!isPaidInCash) bookGift(call, amount)
    bookMember(records, holder, amount, { types: 1, pay_types: 5, remark: remark || '后台充值' })
    const fromShop = isPaidInCash || call.source === 'MERCHANT' ? Math.max(0, amount) : 0
    holder.cash = Math.min(number(holder.cash) + fromShop, holder.balance)
  }
  if (text(input.score) !== '') {
    const amount = moved(number(input.score), holder.score)
    if (holder.score + amount < 0) throw new Refusal('积分不足')
    bookScore(records, holder, amount, { source: 0, remark: remark || '后台充值' })
  }
  logOperation(call, `调整用户 ${holder.id} 的余额或积分`, OperationLevel.urgent)
}

const profile = ['user_name', 'real_name', 'avatar', 'mobile', 'gender', 'status', 'level_id', 'group_id'] as const

function saveMember({ records, input }: Call, member: MemberRow) {
  for (const field of profile) if (field in input) Object.assign(member, { [field]: input[field] })
  if (records.members.rows.some((one) => one !== member && member.mobile && one.mobile === member.mobile))
    throw new Refusal('手机号已存在')
  return member
}

function saveLevel(call: Call) {
  const { records, input, merchantId } = call
  const isTaken = records.memberLevels.rows.some(
    (one) => one.merchant_id === merchantId && one.level === number(input.level) && one.id !== number(input.id),
  )
  if (isTaken) throw new Refusal('该用户等级已存在')
  return save('memberLevels', () => ({ merchant_id: merchantId }))(call)
}

/** An agent works with the members of his area. */
const isHere = ({ source, areaId }: Call, row: { area_id?: unknown }) =>
  source !== 'AGENT' || !areaId || row.area_id === areaId
/** A shop works with its own users. */
export function membersHere(call: Call) {
  const { records, merchantId } = call
  const users = new Set(
    records.memberships.rows.filter((one) => one.merchant_id === merchantId).map(({ user_id }) => user_id),
  )
  return records.members.rows.filter((one) => (merchantId ? users.has(one.id) : isHere(call, one)))
}

/** In the order of their numbers, 1 to 8: each kind of customer, and then those of that kind who stay away. */
const segments: (keyof MemberOrderStat)[] = [
  'high_count_high_price',
  'outflow_high_count_high_price',
  'low_count_high_price',
  'outflow_low_count_high_price',
  'high_count_low_price',
  'outflow_high_count_low_price',
  'low_count_low_price',
  'outflow_low_count_low_price',
]
export function bySegment(call: Call) {
  const { records } = call
  const last = new Map<number, number>()
  for (const order of records.orders.rows)
    if (order.pay_at) last.set(order.uid, Math.max(last.get(order.uid) ?? 0, order.pay_at))
  return membersHere(call)
    .filter((one) => one.order_num)
    .map((one) => {
      const last_order_time = last.get(one.id) ?? 0
      const [often, much, away] = [
        one.order_num >= 5,
        one.order_money >= one.order_num * 35,
        last_order_time < now() - 8 * 86400,
      ]
      return {
        ...one,
        names: one.user_name,
        pay_price: one.order_money,
        last_order_time,
        types: (much ? 1 : 5) + (often ? 0 : 2) + (away ? 1 : 0),
      }
    })
}

export const members: Domain = {
  seed(records) {
    const dice = new Dice(500)
    records.memberLevels = new Table([
      level(1, '普通会员', 0, 0, 0, 0),
      level(2, '银卡会员', 1, 100, 2, 9.8),
      level(3, '金卡会员', 2, 200, 4, 9.5),
      level(4, '黑卡会员', 3, 400, 6, 9),
      level(5, '老街熟客', 1, 100, 3, 9.5, 1),
    ])
    records.memberGroups = new Table([
      ...['新客', '学生', '上班族', '街坊邻居', '企业团餐'].map((title, at) => group(title, at)),
      ...[1, 2, 3].flatMap((shop) => ['常客', '团购客'].map((title, at) => group(title, at, shop))),
    ])
    // Members belong to their area and to every shop that they joined.
    const ownersOf = ({ id, area_id }: MemberRow, { memberships }: Records) => [
      { area_id },
      ...memberships.rows.filter(({ user_id }) => user_id === id),
    ]
    records.members = new Table([], ownersOf)
    records.addresses = new Table([], ({ uid }, records) => ownersOf(records.members.get(uid), records))
    for (let id = 1; id <= 500; id++) {
      const { area_id, mobile, gender } = records.members.add(person(dice, id))
      for (let nth = dice.of([1, 1, 2]); nth > 0; nth--) {
        const place = addressIn(dice, area_id)
        records.addresses.add({
          uid: id,
          area_id,
          name: personName(dice).slice(0, 1) + (gender === Gender.male ? '先生' : '女士'),
          mobile,
          gender,
          poi_address: place.quarter,
          address: place.door,
          province: town.province,
          city: town.city,
          district: '青禾区',
          longitude: place.lng,
          latitude: place.lat,
          floor_id: 0,
        })
      }
    }
    records.memberships = new Table()
    records.memberLogs = new Table()
    records.scoreLogs = new Table()
    records.memberRecharges = new Table()
  },

  forEverybody: {
    'GET member/memberFilter': (call) => memberPage(call, usesModule(call.records, number(call.input.mod_id))),
    'GET member/modMember': (call) => memberPage(call, (member) => !member.left_module),
    'GET member/selectMember': (call) => memberPage(call),
    'GET member/merchantMember': (call) => {
      const { records, input, merchantId } = call
      const found = number(input.member_id)
        ? membershipOf(records, number(input.member_id), merchantId)
        : ownMembership(call, input.id)
      if (!found) throw new Refusal('该用户不是本店会员')
      const { id, user_id, group_id, entity_code } = found
      return {
        item: {
          id,
          user_id,
          group_id,
          entity_code,
          balance: found.balance,
          user_info: { ...atShop(records, found), id: user_id },
        },
      }
    },
    'GET member/memberByCode': ({ records, input }) => {
      const code = text(input.code)
      const member = code
        ? records.members.rows.find((one) => one.code === code || one.entity_code === code)
        : undefined
      if (!member) throw new Refusal('没有找到该会员')
      return { member: showMember(records, member) }
    },
    'DELETE member/merchantMember': (call) => {
      if (call.merchantId) call.records.memberships.remove(ownMembership(call, call.input.id).id)
      else call.own('members', call.input.id).left_module = true
    },
    'POST member/banMerchantMember': ({ own, records, input, merchantId }) => {
      for (const id of many(input.ids).map(number))
        Object.assign((merchantId ? membershipOf(records, id, merchantId) : own('members', id)) ?? {}, {
          status: number(input.ban),
        })
    },
    'PUT member/groupMember': (call) => {
      for (const id of many(call.input.uid)) holderOf(call, id).group_id = number(call.input.gid)
    },
    'PUT member/merchantMemberBalanceScore': (call) => adjust(call, ownMembership(call, call.input.id)),
    'POST member/recharge': ({ records, input, merchantId }) => {
      const amount = number(input.balance)
      if (!(amount > 0)) throw new Refusal('请输入充值金额')
      const { id } = records.members.get(input.member_id)
      const holder = merchantId ? joinShop(records, id, merchantId, now()) : records.members.get(id)
      return {
        pay_number: rechargeOf(records, holder, amount, { created_at: now(), status: MemberRechargeStatus.paying })
          .pay_number,
      }
    },
    'PUT member/entityCode': inQuery((call) => {
      const { records, merchantId, input } = call
      const holder = holderOf(call, input.id)
      const code = text(input.entity_code)
      const holders: (MemberRow | Membership)[] = merchantId
        ? records.memberships.rows.filter((one) => one.merchant_id === merchantId)
        : records.members.rows
      if (code && holders.some((one) => one !== holder && one.entity_code === code))
        throw new Refusal('该卡已绑定其他会员')
      holder.entity_code = code
    }),
    'GET member/redMemberNum': ({ records, input }) => {
      const held = records.redPacketLogs.rows.filter(
        (one) => one.uid === number(input.uid) && one.status === HeldPacketStatus.unused,
      )
      return {
        merchant_red_num: held.filter((one) => one.merchant_id).length,
        platform_red_num: held.filter((one) => !one.merchant_id).length,
      }
    },
    'GET member/memberInviteList': ({ allReadable, records, input: { uid, ...query } }) =>
      page(
        allReadable('members')
          .filter((one) => one.inviter_id === number(uid))
          .map((one) => showMember(records, one)),
        query,
        'register_at',
      ),

    'GET member/levelList': (call) => {
      const shop = number(call.input.merchant_id) || call.merchantId
      const rows = call.records.memberLevels.rows.filter((one) => one.merchant_id === shop)
      return page(rows, { ...call.input, merchant_id: '', limit: call.input.limit ?? 100 })
    },
    'GET member/level': ({ records, input, merchantId }) => {
      const shop = number(input.merchant_id) || merchantId
      return {
        level: records.memberLevels.find(
          ((shop && membershipOf(records, number(input.member_id), shop)) || records.members.get(input.member_id))
            .level_id,
        ),
      }
    },
    'POST member/level': saveLevel,
    'PUT member/level': saveLevel,
    'DELETE member/level': remove('memberLevels'),
    'GET member/groupList': ({ records, merchantId }) => ({
      items: records.memberGroups.rows.filter((one) => one.merchant_id === merchantId),
    }),

    'GET member/logFilter': (call) => {
      const { records, merchantId } = call
      const { mid, ...query } = call.input
      const rows = inArea(call, records.memberLogs.rows).filter(
        (row) => row.merchant_id === merchantId && (!number(mid) || row.uid === number(mid)),
      )
      const { items, total } = page(
        rows.reverse().map((row) => ({ ...row, user_info: ownerOf(records, row.uid) })),
        query,
      )
      return { list: items, total }
    },
    'GET member/scoreLogList': (call) => {
      const { records, merchantId } = call
      const { mid, uid, is_platform: _, ...query } = call.input
      const wanted = number(mid) || number(uid)
      const rows = inArea(call, records.scoreLogs.rows).filter(
        (row) => row.merchant_id === merchantId && (!wanted || row.uid === wanted),
      )
      const { items, total } = page(
        rows.reverse().map((row) => ({ ...row, user_info: ownerOf(records, row.uid) })),
        query,
      )
      return { list: items, total }
    },
    'GET member/rechargeFilter': (call) => {
      const { records, merchantId } = call
      const { uid, merchant_id, is_platform, ...query } = call.input
      const shop = number(merchant_id) || merchantId
      const fits = (row: { merchant_id: number }) =>
        shop ? row.merchant_id === shop : !number(is_platform) || (number(is_platform) === Flag.on) === !row.merchant_id
      return page(
        inArea(call, call.allReadable('memberRecharges'))
          .filter((row) => fits(row) && (!number(uid) || row.uid === number(uid)))
          .reverse()
          .map((row) => ({ ...row, user_info: ownerOf(records, row.uid) })),
        query,
      )
    },
    'GET order/refundRecharge': (call) => {
      const { records, input } = call
      const recharge = records.memberRecharges.rows.find((one) => one.pay_number === input.pay_number)
      if (recharge?.status !== MemberRechargeStatus.done) throw new Refusal('该充值不能退款')
      const holder = recharge.merchant_id
        ? membershipOf(records, recharge.uid, recharge.merchant_id)
        : records.members.find(recharge.uid)
      if (!holder || holder.balance < number(recharge.balance)) throw new Refusal('用户余额不足，无法退款')
      bookMember(records, holder, -number(recharge.balance), {
        types: 5,
        pay_types: PayType.wechat,
        order_number: recharge.order_number,
        remark: '用户充值退款',
      })
      recharge.status = MemberRechargeStatus.refunded
    },

    'GET member/addressList': (call) =>
      list('addresses', {
        only: (row) => isHere(call, row),
        show: (row, { records }) => ({
          ...row,
          member: ownerOf(records, number(row.uid)),
          area_list: records.areas.rows
            .filter((area) => area.id === row.area_id)
            .map(({ id, title, thumb }) => ({ id, title, thumb })),
        }),
      })({
        ...call,
        input: {
          ...call.input,
          floor_id: number(call.input.floor_id) ? floorsIn(call.records, number(call.input.floor_id)) : '',
        },
      }),
    'GET member/addressListByMerchant': ({ records, input, merchantId }) => {
      const shop = records.merchants.get(number(input.merchant_id) || merchantId)
      // A shop names its member by the membership.
      const uid = merchantId ? records.memberships.find(input.uid)?.user_id : number(input.uid)
      return {
        items: records.addresses.rows
          .filter((one) => one.uid === uid)
          .map((one) => ({ ...one, is_able: kilometres(shop, { lng: one.longitude, lat: one.latitude }) < 6 })),
      }
    },
    'PUT member/address': change(
      'addresses',
      'name',
      'mobile',
      'gender',
      'poi_address',
      'address',
      'province',
      'city',
      'district',
      'longitude',
      'latitude',
      'floor_id',
    ),
    'DELETE member/address': remove('addresses'),
    'DELETE member/addressList': remove('addresses'),
    'GET member/memberRetention': (call) => {
      const { records, input } = call
      const inScope = (area: number) => number(input.select_type) !== Flag.on || area === number(input.area_id)
      const last = new Map<number, number>()
      for (const order of records.orders.rows)
        if (order.pay_at && visible(call, order) && inScope(order.area_id))
          last.set(order.uid, Math.max(last.get(order.uid) ?? 0, order.pay_at))
      const within = (from: number, to: number) =>
        [...last.values()].filter((at) => at > now() - to * 86400 && at <= now() - from * 86400).length
      return {
        items: [
          {
            active_member: within(0, 30),
            silent_member: within(30, 60),
            lost_member: within(60, 90),
            give_up_member: within(90, Infinity),
          },
        ],
      }
    },
    'GET member/oldNewMember': ({ records, input, merchantId }) => {
      const first = new Map<number, number>()
      const came = new Set<number>()
      for (const { uid, pay_at, merchant_id } of records.orders.rows) {
        if (!pay_at || (merchantId && merchant_id !== merchantId)) continue
        first.set(uid, Math.min(first.get(uid) ?? Infinity, pay_at))
        if (pay_at >= number(input.start_at) && pay_at <= (number(input.end_at) || now())) came.add(uid)
      }
      const fresh = [...came].filter((uid) => first.get(uid)! >= number(input.start_at)).length
      return { items: [{ old_member: came.size - fresh, new_member: fresh }] }
    },
  },
  forAgentsAndPlatform: {
    'POST member/group': save('memberGroups', ({ merchantId }) => ({ merchant_id: merchantId })),
    'PUT member/group': save('memberGroups'),
    'DELETE member/group': remove('memberGroups'),
    'GET member/info': ({ readable, records, input }) => ({
      user_info: showMember(records, readable('members', input.id)),
    }),
    'POST member/member': (call) => {
      const { records, input } = call
      const id = records.members.rows.length ? Math.max(...records.members.rows.map((one) => one.id)) + 1 : 1
      const someone = person(new Dice(id), id)
      const blank: MemberRow = {
        ...someone,
        area_id: areaOfAgent(call) || someone.area_id,
        user_name: '',
        real_name: '',
        avatar: '',
        mobile: '',
        status: MemberStatus.normal,
        is_vip: Flag.off,
        vip_end_at: 0,
        inviter_id: 0,
        register_at: now(),
      }
      const member = records.members.add(saveMember(call, blank))
      if (number(input.balance)) {
        bookMember(records, member, number(input.balance), { types: 1, pay_types: 5, remark: '后台充值' })
        bookGift(call, number(input.balance))
      }
      return { id: member.id, created_at: member.register_at }
    },
    'PUT member/member': (call) => {
      saveMember(call, call.own('members', call.input.user_id ?? call.input.id))
    },
    'DELETE member/member': (call) => {
      remove('members')(call)
      logOperation(call, '删除用户', OperationLevel.urgent)
    },
    'POST member/banMember': ({ own, input }) => {
      for (const id of many(input.ids)) own('members', id).status = number(input.ban)
    },
    'PUT member/balanceScore': (call) => adjust(call, call.own('members', call.input.id)),
    'GET member/count': ({ records }) => ({ total: records.members.rows.length }),

    'GET admin/memberStatistic': ({ records, input }) => {
      const end = Math.min(number(input.end_at) || Infinity, new Date().setHours(23, 59, 59, 0) / 1000)
      const days = Math.min(366, Math.ceil((end - (number(input.start_at) || end - 7 * 86400)) / 86400))
      return {
        items: Array.from({ length: days }, (_, ago) => {
          const till = end - ago * 86400
          const isThatDay = (time: number) => time > till - 86400 && time <= till
          const registered = records.members.rows.filter((one) => isThatDay(one.register_at)).map(({ id }) => id)
          const ordering = records.orders.rows.filter((one) => isThatDay(one.pay_at)).map(({ uid }) => uid)
          return {
            time: new Date(till * 1000).toLocaleDateString('sv').slice(5),
            new_member_num: registered.length,
            // Those who used the apps that day: the console adds up the days.
            member_num: new Set([...registered, ...ordering]).size,
          }
        }),
      }
    },
    'GET member/orderStatic': (call) => {
      const all = bySegment(call)
      return Object.fromEntries(segments.map((key, at) => [key, all.filter((one) => one.types === at + 1).length]))
    },
    'GET member/orderStaticList': (call) => page(bySegment(call), call.input),
  },
}
