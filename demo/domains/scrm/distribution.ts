/*
 * Keeps a promoter programme and a fan-group membership in in-memory tables and answers the routes
 * that read and change them, grouped by who may call. An order's shares are promised first, then
 * paid out, then charged back on a refund; payment and charge both go through one ledger function
 * that moves the balance and logs it together. Promoters are looked up by member id rather than by
 * their own row id. Group memberships are prolonged through a shared renewal that takes the
 * payment from a callback before it touches the group. Seeding must create promoters before
 * booking shares, and book shares before withdrawals, since each step feeds on the one before.
 */
import type {
  DistributeConfig,
  Distributor,
  DistributorLevel,
  DistributorWithdrawal,
  ScrmChat,
  ScrmDepartment,
  ScrmGroupChat,
  WxKfAccount,
} from '@/api/DistributionApi'
import { Flag } from '@/api/codes/flag'
import { PromotionFeeStatus, WithdrawMethod, WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { OrderStatus, RefundStatus } from '@/api/codes/order'
import { ScrmScope } from '@/api/codes/reach'
import { CommissionStatus, FanChatKind, PromoterBillType, PromoterStatus } from '@/api/codes/scrm'
import {
  inTimeOrder,
  many,
  now,
  number,
  page,
  Refusal,
  remove,
  save,
  settings,
  Table,
  text,
  yuan,
  type Call,
  type Dice,
  type Domain,
  type Fields,
} from '../../kit'
import { areaOfAgent, isOthers } from '../../rights'
import type { Records } from '../../platform'
import { bookArea } from '../agents/agentRecords'
import { lineAmount, sum } from '../instore/bills'
import { book } from '../merchants/merchantRecords'
import { isOver } from '../orders/orderEffects'
import { visible, type OrderRow } from '../orders/orderRecords'

/**
 * The stored form keeps a level_id and a plain balance; show() swaps the level_id for a nested
 * level when a row goes out to the client.
 */
type DistributorRow = Pick<
  Distributor,
  'id' | 'member_id' | 'real_name' | 'status' | 'created_at' | 'ali_account' | 'bank_code' | 'bank_account'
> & { balance: number; level_id: number }
declare module '../../platform' {
  interface Records {
    distributors: Table<DistributorRow>
    distributorLevels: Table<DistributorLevel & { id: number }>
    /**
     * One row per balance movement. The field mid holds a member id, and balance is the signed
     * change, so before_balance plus balance gives after_balance.
     */
    distributorLogs: Table<{
      id: number
      mid: number
      order_number: string
      balance: number
      before_balance: number
      after_balance: number
      types: number
      remark: string
      created_at: number
    }>
    /**
     * Drops the nested member and keeps mid instead; the list route joins the member's data in
     * again at reading time.
     */
    distributorWithdrawals: Table<Omit<DistributorWithdrawal, 'member'> & { mid: number }>
    scrmChats: Table<ScrmChat & { merchant_id: number; area_id: number }>
    wxAccounts: Table<WxKfAccount & { id: number }>
  }
}

/**
 * In seconds, the unit of now() and of the timestamps below.
 */
const day = 86400
const config: DistributeConfig = {
  is_distribute: Flag.on,
  title: '推广',
  distributor_title: '推广员',
  fee_title: '推广金',
  level: 2,
  product_select_page: 0,
  condition_type: 0,
  is_distribute_order: Flag.off,
  condition_time_type: 1,
  condition_time: 90,
  distributor_condition_type: 0,
  is_distribute_purchase: Flag.off,
  is_check: Flag.on,
  give_out_time: 7,
}
const distribute = settings('distribute', { ...config })
const scrmRake = {
  rake_fix: 69,
  distributor_fix: 99,
  merchant_fix: 59.9,
  rake_merchant: 20,
  cycle: 30,
  area_article_id: 1,
  merchant_article_id: 4,
  distributor_article_id: 1,
}
/**
 * Key 0 holds the platform's own prices, which rakeOf falls back to. The fallback works on whole
 * records: an area with a saved record gets nothing filled in from the platform's for a field it
 * lacks.
 */
const rakeKey = (area: unknown) => `scrmRake:${number(area)}`
/** An area's own prices, or else the platform's. */
const rakeOf = ({ platform }: Call, area: number): Fields =>
  platform.settings.get(rakeKey(area)) ?? platform.settings.get(rakeKey(0)) ?? scrmRake
/**
 * A shop's area comes from its merchant record, and a caller without a known shop keeps the area
 * of the call.
 */
const areaOf = ({ records, merchantId, areaId }: Call) => records.merchants.find(merchantId)?.area_id ?? areaId

/**
 * Index 7 gets an empty name on purpose of the data, so a client also meets a group without a
 * title. Sizes are spread by a formula: index 7 gives 86 + (329 % 320) = 95.
 */
const groupChats: ScrmGroupChat[] = [
  '学府路',
  '科创中心',
  '海棠苑',
  '文昌小区',
  '江畔雅居',
  '梧桐里',
  '星河湾',
  '锦绣花园',
  '钟楼大厦',
  '青云公寓',
  '松涛新村',
  '枫林国际',
].map((place, index) => ({
  id: `wr5309${String(index + 1).padStart(10, '0')}`,
  name: index === 7 ? '' : `${place}外卖福利群`,
  len: 86 + ((index * 47) % 320),
}))
/**
 * The second value is the parent's id, and ids are positions counted from 1. Both stations at the
 * end point to 5, the fifth entry; 0 marks the root. Inserting a row in the middle shifts the ids
 * and breaks these links.
 */
const departments = [
  ['青禾外卖', 0],
  ['管理中心', 1],
  ['运营部', 1],
  ['商户服务部', 1],
  ['配送部', 1],
  ['城西配送站', 5],
  ['城东配送站', 5],
] as const

/**
 * Gives undefined for an unknown member, so callers can pass 0 for "nobody". The invite code is
 * the id in base 36, padded with L to six characters: id 100 becomes 2S and then LLLL2S.
 */
const person = (records: Records, uid: number) => {
  const member = records.members.find(uid)
  return (
    member && {
      id: member.id,
      avatar: member.avatar,
      user_name: member.user_name,
      real_name: member.real_name,
      mobile: member.mobile,
      invite_code: member.id.toString(36).toUpperCase().padStart(6, 'L'),
    }
  )
}

/**
 * Takes level_id out of the row so it isn't sent. A level_id without a matching level, such as the
 * 0 given to one seeded promoter, leaves level undefined.
 */
function show(records: Records, { level_id, ...row }: DistributorRow): Distributor {
  const level = records.distributorLevels.find(level_id)
  const inviter = person(records, records.members.find(row.member_id)?.inviter_id ?? 0)
  return {
    ...row,
    member: person(records, row.member_id)!,
    level: level && { id: level.id, title: level.title },
    inviter_info: inviter,
  }
}

/** Moves a promoter's balance and writes it into his ledger. */
function bookPromoter(
  records: Records,
  mid: number,
  amount: number,
  entry: { types: number; order_number?: string; remark: string; created_at?: number },
) {
  // The search is by member id, so mid must never be a distributors row id. Refusing here, before
  // the balance changes, keeps ledger and balance in step.
  const promoter = records.distributors.rows.find((one) => one.member_id === mid)
  if (!promoter) throw new Refusal('推广员不存在')
  const before = promoter.balance
  promoter.balance = yuan(before + amount)
  // The order of the spread matters: entry may replace the empty order number and the current
  // time, while the three balance fields come after it and always reflect the movement just made.
  // A negative amount takes money out.
  records.distributorLogs.add({
    mid,
    order_number: '',
    created_at: now(),
    ...entry,
    balance: yuan(amount),
    before_balance: before,
    after_balance: promoter.balance,
  })
}

/** Orders that promoters brought, and who earns on which level. */
const promoted = (records: Records) => records.orders.rows.filter((order) => order.distribute_status)
/**
 * Picks earners by arithmetic on the buyer's uid instead of following inviter_id. With 13 rows to
 * choose from, uid 6 takes the row at index 6 and, being divisible by 3, a second earner at index
 * 9; uid 7 gets a first earner only.
 */
function promotersOf(records: Records, order: OrderRow) {
  const active = records.distributors.rows.filter((one) => one.id <= 13)
  const earner = (place: number, step: 'first_percent' | 'second_percent') => {
    const { member_id, level_id } = active[place % active.length]!
    return { member_id, percent: number(records.distributorLevels.find(level_id)?.[step]) }
  }
  // The result is stored on the order, percentages included. A later change of a promoter's level
  // therefore doesn't alter who earns on this order or at what rate.
  return (order.promoters ??= [
    earner(order.uid, 'first_percent'),
    ...(order.uid % 3 ? [] : [earner(order.uid + 3, 'second_percent')]),
  ])
}

/** The platform pays its promoters out of its own part, for the goods that are still sold. */
export function promisePromoters(records: Records, order: OrderRow) {
  // Orders without a distribute_status stay untouched, so their promoted field remains unset and
  // later readers have to allow for that.
  if (!order.distribute_status) return
  const goods = sum(order.goods, lineAmount)
  // Shares line up by index with the promoters: goods of 50 at 3 and 1 percent give 1.5 and 0.5.
  order.promoted = promotersOf(records, order).map(({ percent }) => yuan((goods * percent) / 100))
  // Subtracts from the current platform_price, so with the shares above it falls by 2. Calling
  // this again without first setting platform_price anew would take the shares off twice.
  order.item.platform_price = yuan(number(order.item.platform_price) - sum(order.promoted, Number))
}

/**
 * Acts on the toPay state alone and leaves it at once, so a second call for the same order books
 * nothing.
 */
export function payPromoters(records: Records, order: OrderRow) {
  if (order.distribute_status !== PromotionFeeStatus.toPay) return
  order.distribute_status = PromotionFeeStatus.paid
  bookShares(records, order, order.promoted, { remark: '推广收益' })
}

/** What went back brings its promoters nothing. */
export function chargePromoters(records: Records, order: OrderRow, left: number[] = []) {
  // The difference between what remains and what was promised, hence negative: a share of 1.5 with
  // 0.5 left gives -1. order.promoted must still hold the old shares at this point, or the
  // difference would vanish. Shares not yet paid out need no booking, because no balance has
  // received them.
  const returned = order.promoted?.map((share, level) => number(left[level]) - share)
  if (order.distribute_status === PromotionFeeStatus.paid) bookShares(records, order, returned, { remark: '订单退款' })
}

/**
 * Serves payments and charges alike, the sign of the share deciding the direction. Zero shares
 * write no ledger row, and a member who is no longer a promoter is passed over, because
 * bookPromoter would otherwise throw and stop the whole order action.
 */
function bookShares(
  records: Records,
  order: OrderRow,
  shares: number[] = [],
  entry: { remark: string; created_at?: number },
) {
  const income = { types: PromoterBillType.income, order_number: order.order_number, ...entry }
  for (const [level, { member_id }] of promotersOf(records, order).entries())
    if (shares[level] && records.distributors.rows.some((one) => one.member_id === member_id))
      bookPromoter(records, member_id, shares[level], income)
}

function showOrder(records: Records, order: OrderRow) {
  const [first, second] = promotersOf(records, order)
  // An order whose shares haven't been promised shows zeros instead of failing.
  const [one = 0, two = 0] = order.promoted ?? []
  const area = records.areas.find(order.area_id)
  return {
    id: order.id,
    order_number: order.order_number,
    order_created_at: order.order_time,
    area_id: order.area_id,
    area: area && { id: area.id, title: area.title, thumb: area.thumb },
    first_member: first && person(records, first.member_id),
    second_member: second && person(records, second.member_id),
    distribute_first: one,
    distribute_second: two,
    distribute_third: 0,
    distributor_first_price: one,
    distributor_second_price: two,
    distributor_third_price: 0,
    platform_red_distributor: order.id % 5 ? 0 : 1.5,
    status:
      order.refund_status === RefundStatus.approved
        ? CommissionStatus.refunded
        : order.distribute_status === PromotionFeeStatus.paid
          ? CommissionStatus.paid
          : order.status >= OrderStatus.completed
            ? CommissionStatus.toPay
            : CommissionStatus.underWay,
    remark: order.refund_status === RefundStatus.approved ? '订单已全额退款，推广金不再发放' : '',
  }
}

/**
 * Fills the four promoter tables. Levels come first because promoters refer to them by id, and the
 * percentages are read from them when shares are worked out.
 */
function seedPromoters(records: Records, dice: Dice) {
  const level = (title: string, rank: number, percents: [number, number], conditions: [number, number][]) => ({
    title,
    level: rank,
    status: 1,
    is_condition_all: Flag.off,
    condition_list: conditions.map(([distributor_condition, condition_num]) => ({
      distributor_condition,
      condition_num,
    })),
    first_percent: percents[0],
    second_percent: percents[1],
    third_percent: 0,
  })
  records.distributorLevels = new Table<Records['distributorLevels']['rows'][number]>([
    level('普通推广员', 1, [3, 1], []),
    level('银牌推广员', 2, [4, 1.5], [[3, 30]]),
    level(
      '金牌推广员',
      3,
      [5, 2],
      [
        [3, 100],
        [7, 50],
      ],
    ),
    { ...level('城市合伙人', 4, [6, 2.5], [[6, 5000]]), status: Flag.off },
  ])
  records.distributors = new Table()
  records.distributorLogs = new Table()
  records.distributorWithdrawals = new Table()
  for (let index = 0; index < 18; index++) {
    const member = records.members.get(12 + index * 9)
    // Index 0 has been added by the time index 1 needs it as inviter. An inviter the member
    // already has is kept.
    if (index % 4 === 1) member.inviter_id ||= records.distributors.rows[0]!.member_id
    // Indexes 0 to 12 become active, 13 disabled and 14 to 17 pending. Those first 13 rows are the
    // ones promotersOf chooses from, so its limit and this loop must change together. Pending
    // applications date from 1 to 4 days ago, the others from at least 90 days.
    records.distributors.add({
      member_id: member.id,
      real_name:
        member.real_name || `${'赵钱孙李周吴'[index % 6]}${['文静', '志远', '晓梅', '建国', '雨欣'][index % 5]}`,
      balance: 0,
      level_id: index === 11 ? 0 : index % 6 === 0 ? 3 : index % 3 === 0 ? 2 : 1,
      status: index < 13 ? PromoterStatus.active : index === 13 ? PromoterStatus.disabled : PromoterStatus.pending,
      created_at: now() - (index < 14 ? 90 + dice.whole(0, 90) : index - 13) * day,
      ali_account: member.mobile,
      bank_code: 1002,
      bank_account: '',
    })
  }
  // Every promised share lowers the platform's part, but only orders already marked as paid reach
  // a balance. Their booking is dated an hour after arrive_at, capped at the present so no entry
  // lies in the future.
  for (const order of promoted(records)) {
    if (isOver(order)) continue
    promisePromoters(records, order)
    if (order.distribute_status === PromotionFeeStatus.paid)
      bookShares(records, order, order.promoted, {
        remark: '推广收益',
        created_at: Math.min(order.arrive_at + 3600, now()),
      })
  }
  // Withdrawals halve existing balances, so they have to follow the income. Sorting comes last,
  // since the bookings were added order by order and not by their dates.
  seedWithdrawals(records)
  inTimeOrder(records.distributorLogs, 'mid')
}

const { pending, approved, failed, rejected } = WithdrawStatus
const { alipay, wechat, bank } = WithdrawMethod
/** One of each state, the oldest first. */
const withdrawalStates: Partial<DistributorWithdrawal>[] = [
  { source: alipay, status: approved },
  { source: wechat, status: approved, receipt_status: WithdrawPayoutStatus.arrived },
  { source: wechat, status: approved, receipt_status: WithdrawPayoutStatus.failed, remark: '收款人未实名认证' },
  { source: alipay, status: failed, remark: '支付宝账号不存在' },
  { source: bank, status: approved, receipt_status: WithdrawPayoutStatus.arrived },
  { source: bank, status: rejected, reject_remark: '银行卡户名与真实姓名不符' },
  { source: wechat, status: approved, receipt_status: WithdrawPayoutStatus.running, package: 'demo-package' },
  { source: wechat, status: approved, receipt_status: WithdrawPayoutStatus.running },
  { source: bank, status: pending },
  { source: alipay, status: pending },
  { source: wechat, status: pending },
]

function seedWithdrawals(records: Records) {
  for (const [index, state] of withdrawalStates.entries()) {
    // Choosing the largest balance anew for each request spreads the requests over promoters, as
    // each one takes half: 80 drops to 40, and someone holding 50 is next. On a tie the earlier
    // row wins.
    const richest = records.distributors.rows.reduce((one, other) => (other.balance > one.balance ? other : one))
    const { member_id: mid } = richest
    const balance = yuan(richest.balance / 2)
    // Eleven states at steps of 300 seconds put the first request 55 minutes back and the last one
    // 5 minutes back, matching the order of the list.
    const created_at = now() - (withdrawalStates.length - index) * 300
    const order_number = `TG${created_at}${mid}`
    bookPromoter(records, mid, -balance, {
      types: PromoterBillType.withdrawal,
      order_number,
      remark: '提现',
      created_at,
    })
    const updated_at = state.status === pending ? 0 : created_at + 120
    // The money left the balance with the request, so a rejected or failed one puts the same
    // amount back under the same order number. Such a promoter ends with two ledger rows that
    // cancel out.
    if (state.status === rejected || state.status === failed)
      bookPromoter(records, mid, balance, {
        types: PromoterBillType.rejection,
        order_number,
        remark: state.status === failed ? '提现失败退回' : '提现驳回',
        created_at: updated_at,
      })
    const amounts = { balance, money: balance, fee: 0, arrive_money: balance }
    records.distributorWithdrawals.add({
      mid,
      order_number,
      ...amounts,
      status: pending,
      source: alipay,
      receipt_status: 0,
      remark: '',
      created_at,
      updated_at,
      ...state,
    })
  }
  // The request of an account that has since been closed.
  const { id: _, ...paid } = records.distributorWithdrawals.get(1)
  // The id is dropped so that the copy becomes a row of its own. No promoter is booked for it, as
  // mid 0 belongs to nobody and bookPromoter would refuse.
  records.distributorWithdrawals.add({
    ...paid,
    mid: 0,
    order_number: `TG${now()}0`,
    created_at: now() - 200,
    updated_at: now() - 60,
  })
}

/** The fan group of the shop, the area or the platform, whoever asks. */
function chatOf({ records, merchantId, areaId }: Call) {
  // A shop's group is stored with area 0, even though the shop lies in an area; without that the
  // area's own group could be mixed up with it. The promoters' group has the same zero owner as
  // the platform's, so it must be excluded by its type.
  const [merchant_id, area_id] = merchantId ? [merchantId, 0] : [0, areaId]
  return records.scrmChats.rows.find(
    (one) => one.merchant_id === merchant_id && one.area_id === area_id && one.types !== FanChatKind.promotion,
  )
}
function saveChat(call: Call, sent: Fields) {
  const stored = chatOf(call)
  // Clients send back the whole group they read. Id and owner are stripped so that a save can't
  // move a group to someone else, and chat_people because the read route works it out.
  const { id: _, merchant_id: __, area_id: ___, chat_people: ____, ...chat } = sent as Fields & Partial<ScrmChat>
  if (stored) return Object.assign(stored, chat)
  // Runs when the owner has no group yet. What was sent overrides the defaults, while the owner is
  // set last from the call. An expiration_time of 0 means renew counts from the present.
  return call.records.scrmChats.add({
    title: '业务群',
    types: call.merchantId ? FanChatKind.merchant : FanChatKind.area,
    chat_id: '',
    expiration_time: 0,
    is_auto_renew: Flag.off,
    values: {},
    ...chat,
    merchant_id: call.merchantId,
    area_id: call.merchantId ? 0 : call.areaId,
  })
}
/** Takes the money first; then the membership goes on from where it ends. */
function renew(call: Call, pay: (cost: number) => void) {
  // A shop pays the merchant price of its own area, whereas an area pays the platform's price. The
  // cycle length comes from the same record as the price.
  const price = rakeOf(call, call.merchantId ? areaOf(call) : 0)
  const periods = number(call.input.num) || 1
  // At the default prices a shop buying 2 periods pays 59.9 × 2 = 119.8. If pay throws, neither
  // the group nor its end date has changed.
  pay(yuan(number(call.merchantId ? price.merchant_fix : price.rake_fix) * periods))
  const chat = saveChat(call, { is_auto_renew: number(call.input.is_auto_renew) })
  // Counting from the later of now and the current end keeps days already paid for: 46 days left
  // plus 2 periods of 30 make 106. A lapsed membership starts from now, so the gap isn't charged.
  chat.expiration_time = Math.max(now(), chat.expiration_time) + periods * number(price.cycle) * day
}

const departmentsKey = (area: unknown) => `scrmDepartment:${number(area)}`

export const distribution: Domain = {
  seed(records, dice) {
    seedPromoters(records, dice)
    // Builds a group with 46 days left; more is spread last, so each entry below can set its own
    // owner, type or end date.
    const chat = (title: string, more: Partial<Records['scrmChats']['rows'][number]>) => ({
      title,
      types: FanChatKind.area,
      chat_id: `wrBIZ${title.length}${more.merchant_id ?? 0}`,
      expiration_time: now() + 46 * day,
      is_auto_renew: Flag.on,
      merchant_id: 0,
      area_id: 0,
      values: {
        chat_id_list: groupChats.slice(0, 2).map((one) => one.id),
        room_base_name: `${title}粉丝福利群`,
        remark: '',
        auto_create_room: 1,
        poster: null,
      },
      ...more,
    })
    records.scrmChats = new Table<Records['scrmChats']['rows'][number]>([
      chat('Lumaro外卖', { expiration_time: 0 }),
      chat('青禾城西', { area_id: 1 }),
      chat('老街牛肉面', { types: FanChatKind.merchant, merchant_id: 1 }),
      chat('推广员交流', { types: FanChatKind.promotion }),
    ])
    records.wxAccounts = new Table<Records['wxAccounts']['rows'][number]>(
      ['平台客服小禾', '商户服务小青', '骑手服务小风'].map((name, index) => ({
        open_kfid: `wkDEMO${1000 + index}`,
        name,
        avatar: `demo/avatar-${31 + index}.webp`,
      })),
    )
  },
  alsoWithoutShop: {
    'GET scrm/getWxWorkId': ({ platform, records, input }) => {
      const known = records.accounts.rows.find((one) => one.mobile === input.mobile && one.wx_work_id)
      return known
        ? { user_id: known.wx_work_id }
        : { url: `${platform.origin}/demo/wxwork?mobile=${encodeURIComponent(text(input.mobile))}` }
    },
  },
  forEverybody: {
    'GET config/distribute': distribute.read,
    'GET member/distributorList': ({ records, input: { status_list, ...query } }) => {
      // An empty list, or one holding just zeros, means no filter. status_list is used up here and
      // isn't passed on to page with the rest of the query.
      const states = many(status_list).map(number).filter(Boolean)
      return page(
        records.distributors.rows
          .filter((one) => !states.length || states.includes(one.status))
          .reverse()
          .map((one) => show(records, one)),
        query,
      )
    },
    'GET config/scrmRake': (call) => ({ item: rakeOf(call, number(call.input.is_sys) ? 0 : areaOf(call)) }),
    'GET scrm/scrmChat': (call) => ({ item: chatOf(call), chat_people: chatOf(call)?.chat_id ? 268 : 0 }),
    'POST scrm/scrmChat': (call) => {
      // The new chat_id stands after the item and so replaces one sent by the client. Until a
      // group has a chat_id, the read route reports 0 people.
      saveChat(call, { ...(call.input.item as Fields), chat_id: `wrBIZ${now()}` })
    },
    'PUT scrm/scrmChat': (call) => {
      saveChat(call, call.input.item as Fields)
    },
    'POST scrm/scrmGroupChat': (call) => {
      saveChat(call, call.input)
    },
    'GET scrm/scrmGroupChatList': ({ input }) => {
      const limit = number(input.limit) || 10
      // A cursor takes precedence over the page number. With the 12 groups and a limit of 10, the
      // first answer carries cursor 10, and the next returns the last two with an empty cursor,
      // which marks the end.
      const from = number(input.cursor) || (Math.max(1, number(input.page)) - 1) * limit
      return {
        items: groupChats.slice(from, from + limit),
        total: groupChats.length,
        cursor: from + limit < groupChats.length ? String(from + limit) : '',
      }
    },
    'GET scrm/scrmChatList': ({ allReadable, input }) => {
      const chats = allReadable('scrmChats')
      return number(input.id) ? { item: chats.find(({ id }) => id === number(input.id)) } : page(chats, input)
    },
    'POST scrm/scrmMerchantRecharge': (call) =>
      renew(call, (cost) => book(call.records, call.merchantId, -cost, { types: 12, remark: '开通SCRM' })),
  },
  forAgentsAndPlatform: {
    'PUT config/distribute': distribute.write,
    'GET member/distributorLevelList': ({ records, input }) =>
      page(records.distributorLevels.rows, { ...input, status: '' }),
    'GET member/distributorOrderList': (call) => {
      const { mid, status, ...query } = call.input
      // Rows are converted before the member and status filters run, because both compare values
      // that showOrder derives. A member matches as first or as second earner, and a mid of 0
      // means everyone.
      const rows = promoted(call.records)
        .filter((order) => visible(call, order))
        .reverse()
        .map((order) => showOrder(call.records, order))
      return page(
        rows.filter(
          (row) =>
            (!number(mid) || row.first_member?.id === number(mid) || row.second_member?.id === number(mid)) &&
            (text(status) === '' || row.status === number(status)),
        ),
        query,
        'order_created_at',
      )
    },
    'GET member/distributorBalanceLogList': ({ records, input: { mid, sort: _, ...query } }) =>
      page(
        records.distributorLogs.rows
          .filter((one) => !number(mid) || one.mid === number(mid))
          .reverse()
          .map((one) => ({ ...one, member: person(records, one.mid) })),
        query,
      ),
    'GET member/distributorBalanceOrderList': ({ records, input }) =>
      page(records.distributorWithdrawals.rows.map((one) => ({ ...one, member: person(records, one.mid) })).reverse(), {
        ...input,
        status: number(input.status) || '',
        source: number(input.source) || '',
      }),
    'GET scrm/scrmDepartment': ({ platform, input }) =>
      platform.settings.get(departmentsKey(input.area_id)) ?? {
        // Only the platform and the first area have bound theirs.
        info:
          number(input.area_id) > 1
            ? null
            : [2, 3, 4, 5].map((party_id, kind): ScrmDepartment => ({
                area_id: number(input.area_id),
                party_id,
                webhook: '',
                kf_id: kind === 2 ? 'wkDEMO1001' : '',
              })),
      },
    'PUT scrm/scrmDepartment': (call) => {
      // Object.values accepts a list as well as an object with keys. An agent's own area takes
      // precedence over the one named in the entries, and the whole stored record is replaced.
      const info = Object.values(call.input.info ?? {}) as ScrmDepartment[]
      call.platform.settings.set(departmentsKey(areaOfAgent(call) || info[0]?.area_id), { info })
    },
    'GET scrm/wxDeptList': () => ({
      list: departments.map(([name, parent_id], index) => ({ id: index + 1, name, parent_id, order: 100 - index })),
    }),
    'PUT config/scrmRake': (call) => {
      const { item, select, area_ids, is_default } = call.input
      const allAreas = call.records.areas.rows.filter(({ id }) => !isOthers(call, { area_id: id })).map(({ id }) => id)
      const synced =
        number(select) === ScrmScope.all ? allAreas : number(select) === ScrmScope.areas ? many(area_ids) : []
      // The caller's own record is skipped when is_default is off, so prices can be handed to
      // other areas without changing one's own. For a caller with area 0 it is the record that
      // other areas fall back to.
      const own = number(is_default) === Flag.off ? [] : [areaOfAgent(call) || call.areaId]
      // Each area gets its own copy, so a later change to one record's fields doesn't show up in
      // another's.
      for (const area of [...own, ...synced]) call.platform.settings.set(rakeKey(area), { ...(item as Fields) })
    },
    'GET scrm/wxAccountList': ({ records, input }) => ({ list: page(records.wxAccounts.rows, input).items }),
    'POST agent/scrmRecharge': (call) => {
      const area = call.records.areas.find(call.areaId)
      if (!area) throw new Refusal('请先选择区域')
      renew(call, (cost) => {
        // area.mod and area.mod_list run in parallel, so the position in one finds the account in
        // the other. An unknown mod gives index -1 and no account, which is refused just like a
        // balance below the cost.
        const paying = area.mod_list?.[area.mod.indexOf(number(call.input.mod))]
        if (!paying || number(paying.balance) < cost) throw new Refusal('余额不足')
        bookArea(call.records, area, -cost, { types: 26, source: 2, remark: '开通SCRM' }, paying.id)
      })
    },
  },
  forPlatform: {
    'PUT member/inviter': ({ records, input }) => {
      if (number(input.id) === number(input.inviter_id)) throw new Refusal('不能邀请自己')
      records.members.get(input.id).inviter_id = records.members.get(input.inviter_id).id
    },
    'POST member/distributor': ({ records, input }) => {
      const member = records.members.get(input.member_id)
      // A member may have one promoter row at most, since bookPromoter takes the first row that
      // matches a member id.
      if (records.distributors.rows.some((one) => one.member_id === member.id)) throw new Refusal('该用户已是推广员')
      records.distributors.add({
        member_id: member.id,
        real_name: text(input.real_name),
        balance: 0,
        level_id: 1,
        status: number(input.status) || PromoterStatus.active,
        created_at: now(),
        ali_account: text(input.ali_account),
        bank_code: number(input.bank_code),
        bank_account: text(input.bank_account),
      })
    },
    'PUT member/distributor': ({ records, input }) => {
      // Copies just these fields, so balance, level_id and member_id sent along by a client have
      // no effect here.
      const { id, real_name, status, ali_account, bank_code, bank_account } = (input.item ?? input) as Distributor
      Object.assign(records.distributors.get(id), { real_name, status, ali_account, bank_code, bank_account })
    },
    'DELETE member/distributor': remove('distributors'),
    'POST member/checkDistributor': ({ records, input }) => {
      const application = records.distributors.get(input.id)
      // An application can be decided once; a later change of status goes through the general
      // update route.
      if (application.status !== PromoterStatus.pending) throw new Refusal('该申请已处理')
      application.status = number(input.status)
    },
    'PUT member/setDistributorLevel': ({ records, input }) => {
      records.distributors.get(input.distributor_id).level_id = number(input.level_id)
    },
    'POST member/distributorLevel': save('distributorLevels'),
    'PUT member/distributorLevel': save('distributorLevels'),
    'DELETE member/distributorLevel': ({ records, input }) => {
      const { id, level } = records.distributorLevels.get(input.id)
      // Tests the rank, not the id. New promoters start with level_id 1, the first seeded level,
      // which has rank 1, so this level has to stay.
      if (level === 1) throw new Refusal('默认等级不可删除')
      // Deleting a level in use would leave promoters pointing to nothing, and their percentage
      // could no longer be looked up.
      if (records.distributors.rows.some((one) => one.level_id === id)) throw new Refusal('仍有推广员使用该等级')
      records.distributorLevels.remove(input.id)
    },
    'POST member/checkWithdrawDistributor': ({ records, input }) => {
      for (const id of many(input.list)) {
        const request = records.distributorWithdrawals.get(id)
        // Guards against deciding twice, as a second rejection would credit the balance again.
        if (request.status !== WithdrawStatus.pending) throw new Refusal('该提现申请已处理')
        // First the money: a promoter who is gone can't get it back.
        if (number(input.status) === WithdrawStatus.rejected)
          bookPromoter(records, request.mid, number(request.balance), {
            types: PromoterBillType.rejection,
            order_number: request.order_number,
            remark: '提现驳回',
          })
        // Approval moves no balance, because the amount was taken when the request was booked, as
        // in seedWithdrawals; it merely starts the payout. Other outcomes reset receipt_status to
        // 0.
        Object.assign(request, {
          status: number(input.status),
          reject_remark: text(input.reject_remark),
          updated_at: now(),
          receipt_status: number(input.status) === WithdrawStatus.approved ? WithdrawPayoutStatus.running : 0,
        })
      }
    },
    'POST scrm/wxAccount': ({ records, input }) => {
      records.wxAccounts.add({ open_kfid: `wkDEMO${now()}`, name: text(input.name), avatar: text(input.avatar) })
    },
    'PUT scrm/wxAccount': ({ records, input }) => {
      // Accounts are matched by open_kfid, not by table id, and kf_id is preferred if both are
      // sent. For an unknown one the values go into a throwaway object, so the call ends without
      // an error and changes nothing.
      Object.assign(records.wxAccounts.rows.find((one) => one.open_kfid === (input.kf_id ?? input.open_kfid)) ?? {}, {
        name: text(input.name),
        avatar: text(input.avatar),
      })
    },
    'DELETE scrm/wxAccount': ({ records, input }) => {
      // Filters by open_kfid for the same reason; an unknown kf_id leaves the list as it was.
      records.wxAccounts.rows = records.wxAccounts.rows.filter((one) => one.open_kfid !== input.kf_id)
    },
  },
}
