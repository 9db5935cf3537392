import type { Activity, MerchantSubsidySplit, PresentTier, RedPacket } from '@/api/MarketingApi'
import type { ActivityTerms } from '@/api/records/marketing'
import { Flag } from '@/api/codes/flag'
import {
  ActivityStatus,
  ActivityType,
  Crowd,
  HelperReward,
  LimitPeriod,
  PacketAmountKind,
  PresentKind,
} from '@/api/codes/marketing'
import {
  change,
  many,
  now,
  number,
  page,
  Refusal,
  remove,
  Table,
  text,
  type Answer,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { briefMerchant } from '../merchants/merchantRecords'
import { areaOfAgent, isOthers } from '../../rights'
import { visible } from '../orders/orderRecords'

/** Activities of all kinds; a `merchant_id` of 0 marks the platform's own. */
export type ActivityRow = Omit<RedPacket, 'values' | 'merchant_id' | 'area_id'> & {
  merchant_id: number
  area_id: number
  values: Fields
  /** When somebody made it, unless the town began with it. */
  created_at?: number
}

declare module '../../platform' {
  interface Records {
    activities: Table<ActivityRow>
    subsidySplits: Table<MerchantSubsidySplit & { id: number; activity_id: number }>
  }
}

const day = 86400
export const always = {
  is_week: Flag.off,
  week_list: [],
  is_period: Flag.off,
  period_at: [{ s: '00:00', e: '23:59' }],
  channel: [],
}
const kinds: [types: number, title: string, desc: string, path: string, only?: 'platform' | 'shop'][] = [
  [ActivityType.fullReduction, '满减活动', '满额立减，提升客单价', 'full_reduction/addFullReduction'],
  [ActivityType.shopNewUser, '门店新客', '吸引第一次光顾的顾客', 'new_user/addNewUser'],
  [ActivityType.platformNewUser, '平台新用户', '第一次在平台下单立减', 'new_user_platform/addNewUser', 'platform'],
  [ActivityType.bargainGoods, '折扣活动', '单品特价，带动人气', 'bargain_price/addBargainPrice'],
  [ActivityType.fullPresent, '满赠活动', '满额送小菜、送余额', 'full_present/addFullPresent', 'shop'],
  [ActivityType.redPacket, '普通红包', '顾客领取后下单可用', 'red_packet/addRedPacket'],
  [ActivityType.firstOrderPacket, '首单红包', '只有第一单可用的红包', 'red_packet/addRedPacket'],
  [ActivityType.sharedPacket, '分享红包', '分享给好友，一起领红包', 'red_packet/addRedPacket', 'platform'],
  [ActivityType.signIn, '签到活动', '连续签到领红包和积分', 'sign_in/addSignIn', 'platform'],
  [ActivityType.deliveryReduction, '配送费减免', '替顾客承担一部分配送费', 'delivery_reduction/addDeliveryReduction'],
  [ActivityType.pointCard, '集点卡', '每单集一点，集满有礼', 'point_card/add'],
  [ActivityType.scoreExchange, '积分抵现', '积分当钱花', 'score_exchange/add'],
  [ActivityType.luckyDraw, '幸运抽奖', '大转盘、九宫格等小游戏', 'lucky/add'],
  [ActivityType.memberPacket, '会员红包', '超级会员专享红包', 'vip_order_platform/addVipOrderPlatform', 'platform'],
  [
    ActivityType.memberDeliveryPacket,
    '会员配送红包',
    '超级会员专享配送费红包',
    'vip_delivery_platform/addVipDeliveryPlatform',
    'platform',
  ],
  [
    ActivityType.memberUpgradePacket,
    '会员升级红包',
    '让会员红包在本店更值钱',
    'vip_order_merchant/updateVipOrderMerchant',
    'shop',
  ],
  [ActivityType.expandingPacket, '膨胀红包', '分享好友，红包变大', 'expand_red/addExpandRed', 'platform'],
]
/** Kinds that use another kind's picture. */
const borrowedPictures: Record<number, number> = {
  [ActivityType.firstOrderPacket]: ActivityType.redPacket,
  [ActivityType.sharedPacket]: ActivityType.expandingPacket,
  [ActivityType.signIn]: ActivityType.pointCard,
  [ActivityType.platformNewUser]: ActivityType.shopNewUser,
  [ActivityType.memberDeliveryPacket]: ActivityType.deliveryReduction,
}
const looks = {
  bg_color: 'linear-gradient(45deg, #FC6E26, #FF3938)',
  icon_bg_color: 'linear-gradient(45deg, #FEAD00, #FED000)',
  color: '#fff',
  price_color: '#fff',
  border_color: '#fff',
  pre_icon: '',
  page_bg_color: '#feac62',
  page_price_color: 'linear-gradient(180deg, #f86e51, #f6251b)',
  page_btn_bg: 'linear-gradient(180deg, #fffad8, #fea354)',
  page_bg_img: 'assets/takeout/redBg.png',
  show_desc: true,
  crowd: Crowd.everybody,
  crowd_types: 1,
  chat_list: [],
}
const packet = (fixed_money: number, requirement_money: number) => ({
  ...looks,
  red_money_types: PacketAmountKind.fixed,
  fixed_money,
  requirement_money,
  random_math: 0,
  share_types: HelperReward.none,
})
const tiers = (...steps: [number, number][]) => ({
  items: steps.map(([fulfill, reduction]) => ({ fulfill, reduction, platform_subsidy: 0, agent_subsidy: 0 })),
})
const deliveryTier = (fulfill: number, reduction_percent: number, reduction: number) => ({
  fulfill,
  reduction_percent,
  reduction,
  platform_subsidy: 1,
  agent_subsidy: 0.5,
})
export const mealTimes = {
  is_week: Flag.on,
  week_list: [1, 3, 5],
  is_period: Flag.on,
  period_at: [
    { s: '10:30', e: '13:30' },
    { s: '17:00', e: '20:00' },
  ],
}

/**
 * Whether an activity runs at this moment, for this kind of order. Without an end it runs until it is withdrawn, and one that
 * names no kinds holds for all.
 */
export function isOnNow(
  { status, start_at, end_at, scene, is_week, week_list, is_period, period_at }: ActivityTerms & { status: number },
  orderType: number,
) {
  const time = new Date()
  const clock = time.toTimeString().slice(0, 5)
  const isWithin = ({ s, e }: { s: string; e: string }) =>
    s <= e ? s <= clock && clock <= e : s <= clock || clock <= e
  return (
    status === ActivityStatus.running &&
    number(start_at) <= now() &&
    (!number(end_at) || now() <= number(end_at)) &&
    (!many(scene).length || many(scene).map(number).includes(orderType)) &&
    (is_week !== Flag.on ||
      many(week_list)
        .map(number)
        .includes(time.getDay() || 7)) &&
    (is_period !== Flag.on || period_at?.some(isWithin))
  )
}

const seeds: [types: number, title: string, merchant_id: number, values: Fields, more?: Partial<ActivityRow>][] = [
  [ActivityType.redPacket, '周末红包雨', 0, packet(5, 30)],
  [ActivityType.firstOrderPacket, '首单立减红包', 0, packet(12, 20)],
  [ActivityType.returnedPacket, '下单返红包', 0, packet(3, 25)],
  [ActivityType.sharedPacket, '分享有礼', 0, { ...packet(8, 38), share_num: 3 }],
  [ActivityType.expandingPacket, '膨胀红包', 0, { ...packet(3, 20), boost_fee: 5 }],
  [ActivityType.signIn, '每日签到', 0, { ...packet(1, 0), signin_list: [] }],
  [
    ActivityType.platformNewUser,
    '平台新人礼',
    0,
    { sub_min: 20, sub_price: 10 },
    { platform_subsidy: 6, agent_subsidy: 2 },
  ],
  [ActivityType.memberPacket, '超级会员红包', 0, packet(6, 0), { is_vip: Flag.on, tag: '超级会员', limit_times: 6 }],
  [ActivityType.memberDeliveryPacket, '超级会员配送红包', 0, packet(3, 0), { is_vip: Flag.on }],
  [
    ActivityType.deliveryReduction,
    '夏日免配送费',
    0,
    { items: [deliveryTier(25, 50, 2), deliveryTier(45, 100, 4)] },
    { is_all: Flag.off, select: 3, area_ids: [3] },
  ],
  [
    ActivityType.scoreExchange,
    '积分抵现',
    0,
    {},
    {
      score: {
        unit: 100,
        max_balance: 10,
        items: [{ fulfill: 20, percent: 10, platform_subsidy: 100, agent_subsidy: 0 }],
        types: 1,
        crowd: Crowd.everybody,
      },
    } as Partial<ActivityRow>,
  ],
  [ActivityType.fullReduction, '开业满减', 1, tiers([30, 4], [60, 8], [100, 18])],
  [ActivityType.shopNewUser, '门店新客立减', 1, { sub_min: 12, sub_price: 3 }],
  [ActivityType.redPacket, '老街回头客红包', 1, packet(4, 28)],
  [ActivityType.memberUpgradePacket, '会员升级红包', 1, packet(9, 0), { tag: '会员商户红包' }],
  [
    ActivityType.fullPresent,
    '满 50 送酸梅汤',
    1,
    {
      items: [
        {
          fulfill: 50,
          full_type: PresentKind.described,
          red_id: 0,
          goods_ids: [],
          quantity_list: [],
          balance: 0,
          score: 0,
          platform_subsidy: 0,
          agent_subsidy: 0,
          desc: '赠冰镇酸梅汤一份',
        },
      ],
    },
  ],
  [ActivityType.fullReduction, '下午茶满减', 2, tiers([25, 3], [50, 8])],
  [
    ActivityType.pointCard,
    '第八杯免费',
    2,
    {},
    {
      point_card: { title: '第八杯免费', times: 8, use_num: 0, bonus: { bonus_id: [14], types: 1 }, values: '{}' },
    } as Partial<ActivityRow>,
  ],
  [ActivityType.fullReduction, '买菜满减', 3, tiers([39, 5], [79, 12])],
  [ActivityType.redPacket, '中秋红包', 0, packet(8, 50), { status: ActivityStatus.ended }],
  [
    ActivityType.fullReduction,
    '工作餐满减',
    0,
    { items: [{ fulfill: 35, reduction: 5, platform_subsidy: 1.1, agent_subsidy: 0.2 }, ...tiers([60, 10]).items] },
    { ...mealTimes, is_merchant: Flag.on, level_id: 2, goods_share: 2, is_show: 3, is_all: 2, select: 2 },
  ],
  [ActivityType.fullReduction, '国庆满减', 0, tiers([40, 6]), { status: ActivityStatus.revoked, is_show: 2 }],
  [ActivityType.deliveryReduction, '满 30 减配送费', 1, tiers([30, 2], [50, 5])],
  [ActivityType.fullReduction, '店庆满减', 1, tiers([50, 10]), { status: ActivityStatus.ended }],
  [
    ActivityType.fullPresent,
    '下单有礼',
    1,
    {
      items: [
        { fulfill: 60, full_type: PresentKind.goods, goods_ids: [1], quantity_list: [2], platform_subsidy: 10 },
        { fulfill: 100, full_type: PresentKind.shopCredit, balance: 5, score: 100 },
      ],
    },
    { status: ActivityStatus.revoked },
  ],
]

function seedActivities(records: Records) {
  records.activities = new Table()
  for (const [index, [types, title, merchant_id, values, more]] of seeds.entries()) {
    const over = more?.status === ActivityStatus.ended
    const start_at = now() - (over ? 60 : 12 + index) * day
    const end_at = over ? now() - 40 * day : now() + (20 + index) * day
    records.activities.add({
      types,
      title,
      merchant_id,
      values,
      desc: '',
      status: ActivityStatus.running,
      area_id: records.merchants.find(merchant_id)?.area_id ?? 0,
      start_at,
      end_at,
      use_start_at: start_at,
      use_end_at: end_at + 7 * day,
      ...always,
      scene: [1, 2],
      goods_share: 1,
      is_merchant: Flag.off,
      is_join: Flag.off,
      is_show: 1,
      is_all: merchant_id ? 2 : 1,
      select: merchant_id ? 2 : 1,
      platform_subsidy: merchant_id ? 0 : 60,
      agent_subsidy: merchant_id ? 0 : 20,
      limit_num: 1000,
      limit_type: LimitPeriod.none,
      limit_times: 0,
      limit_num_now: 0,
      use_num: 0,
      compete_activity: [2],
      ...('requirement_money' in values && { requirement: values.requirement_money ? 2 : 1 }),
      ...more,
    })
  }
  records.subsidySplits = new Table<Records['subsidySplits']['rows'][number]>(
    records.merchants.rows.slice(0, 5).map(({ id, title, thumb }) => ({
      merchant_id: id,
      activity_id: 1,
      platform_subsidy: 50,
      agent_subsidy: 20,
      merchant_subsidy: 30,
      is_join: id === 4 ? Flag.off : Flag.on,
      merchant: { title, thumb },
    })),
  )
  const special = records.activities.rows.find((one) => one.is_merchant === Flag.on)!
  for (const split of records.subsidySplits.rows.slice(0, 3))
    records.subsidySplits.add({ ...split, id: 0, activity_id: special.id })
}

export const person = (records: Records, uid: number) => {
  const member = records.members.find(uid)
  return (
    member && {
      id: member.id,
      avatar: member.avatar,
      user_name: member.user_name,
      real_name: member.real_name,
      mobile: member.mobile,
      is_vip: member.is_vip,
    }
  )
}
export const areaItem = (records: Records, id: number) => {
  const area = records.areas.find(id)
  return area && { id, title: area.title, thumb: area.thumb }
}

const packetTypes = [
  ActivityType.redPacket,
  ActivityType.firstOrderPacket,
  ActivityType.returnedPacket,
  ActivityType.sharedPacket,
  ActivityType.signIn,
  ActivityType.memberDeliveryPacket,
  ActivityType.memberUpgradePacket,
  ActivityType.expandingPacket,
]
export const showActivity = (records: Records, row: ActivityRow): Activity => {
  const { values, ...rest } = row
  const merchant = briefMerchant(records, row.merchant_id)
  const red = packetTypes.includes(row.types)
    ? { red_activity: values }
    : row.types === ActivityType.memberPacket
      ? { vip_order: values }
      : {}
  return { ...rest, values, merchant, area: areaItem(records, row.area_id), ...red } as Activity
}

/** The platform's marketing shows shops' activities too; a shop sees its own. */
export const inSight = (call: Call, row: { merchant_id: number; area_id: number }) =>
  call.merchantId ? row.merchant_id === call.merchantId : row.merchant_id ? visible(call, row) : !isOthers(call, row)

function runningOf(call: Call, types: number) {
  const { luckyDraws, bargainPrices, activities } = call.records
  if (types === ActivityType.luckyDraw) return luckyDraws.rows.filter((one) => one.status === ActivityStatus.running)
  if (types === ActivityType.bargainGoods)
    return bargainPrices.rows.filter((one) => one.item.status === ActivityStatus.running)
  return activities.rows.filter(
    (one) => one.types === types && one.status === ActivityStatus.running && one.merchant_id === call.merchantId,
  )
}

/** Each side is offered the kinds that it can create. */
function activityTypesList(call: Call) {
  const side = call.merchantId ? 'shop' : 'platform'
  const items = kinds
    .filter(([, , , , only = side]) => only === side)
    .map(([types, title, desc, path]) => ({
      types,
      title,
      desc,
      thumb: `assets/activity/type-${borrowedPictures[types] ?? types}.png`,
      keys: `${side === 'shop' ? '/business/marketing/merchant' : '/takeout/marketing/platform'}/${path}`,
      total: runningOf(call, types).filter((one) => inSight(call, one)).length,
    }))
  return { items }
}

/** Each goods entry is listed as a goods activity of the same id. */
const goodsActivities = ({ bargainPrices }: Records) =>
  bargainPrices.rows.map(({ id, title, sku, merchant_id, area_id, item }): ActivityRow => {
    const unused = { use_start_at: 0, use_end_at: 0, limit_num: 0, values: {} }
    const listed = {
      title: sku ? `${title} - ${sku}` : title,
      types: ActivityType.bargainGoods,
      is_show: 1,
      is_all: Flag.off,
    }
    return { ...item, ...unused, ...listed, id, merchant_id, area_id }
  })
const termsOf = ({ own, records, input: { id } }: Call) =>
  records.bargainPrices.find(id) ? own('bargainPrices', id).item : own('activities', id)

function activityList(call: Call) {
  const { is_platform, is_merchant, pid, is_vip, merchant, area_id, merchant_id, types, status, ...query } = call.input
  const rows = [...goodsActivities(call.records), ...call.records.activities.rows].filter(
    (row) =>
      // Inside a shop the platform's own activities are listed only on request.
      (number(pid) ? row.merchant_id === number(pid) : number(is_platform) === Flag.on || inSight(call, row)) &&
      (number(is_merchant) !== Flag.on || !!row.merchant_id) &&
      (!number(is_platform) || (number(is_platform) === Flag.on) === !row.merchant_id) &&
      (!number(is_vip) || row.is_vip === Flag.on) &&
      (!number(area_id) || row.area_id === number(area_id)) &&
      (!number(merchant_id) || row.merchant_id === number(merchant_id)) &&
      (!number(types) || row.types === number(types)) &&
      (!number(status) || row.status === number(status)),
  )
  return page(
    rows
      .reverse()
      .map((row) => showActivity(call.records, row))
      .filter((row) => !text(merchant) || row.merchant?.title.includes(text(merchant))),
    query,
  )
}

/** Reads one activity of a kind as it is; id 0 means the one that runs. */
export const read =
  (...types: number[]): Answer =>
  ({ readable, records, input, merchantId }) =>
    number(input.id)
      ? readable('activities', input.id)
      : ([...records.activities.rows]
          .reverse()
          .find(
            (row) =>
              types.includes(row.types) && row.status === ActivityStatus.running && row.merchant_id === merchantId,
          ) ?? {})

/** Fields that the form holds beside the others, and the record in its `values`. */
const besides = ['items', 'sub_min', 'sub_price']
export const write =
  (types: number): Answer =>
  (call) => {
    const { own, records, input, merchantId, areaId } = call
    const sent = (input.item ?? input) as Fields
    const values = {
      ...(sent.values as Fields),
      ...Object.fromEntries(besides.filter((key) => key in sent).map((key) => [key, sent[key]])),
    }
    const {
      values: _,
      merchant: __,
      area: ___,
      ...form
    } = Object.fromEntries(Object.entries(sent).filter(([key]) => !besides.includes(key)))
    const stored = number(form.id) ? own('activities', form.id) : undefined
    if (stored) {
      // A save replaces the record: what the form dropped is gone.
      const dropped = { area_ids: undefined, level_id: undefined, tag_id: undefined }
      Object.assign(stored, dropped, form, { id: stored.id, values: { ...stored.values, ...values } })
      return { id: stored.id }
    }
    const title = kinds.find(([kind]) => kind === types)?.[1] ?? '营销活动'
    return {
      id: records.activities.add({
        types,
        status: ActivityStatus.running,
        is_show: 1,
        use_start_at: 0,
        use_end_at: number(form.end_at),
        start_at: 0,
        end_at: 0,
        limit_num: 0,
        limit_num_now: 0,
        use_num: 0,
        platform_subsidy: 0,
        agent_subsidy: 0,
        ...form,
        title: text(form.title) || title,
        created_at: now(),
        id: 0,
        merchant_id: merchantId,
        area_id: number(form.area_id) || areaId || areaOfAgent(call),
        values,
      }).id,
    }
  }
const asItem =
  (answer: Answer): Answer =>
  (call) => ({ item: answer(call) })

/** A present's tiers come with the goods and the red packet that they give. */
function readPresent(call: Call) {
  const { goods, activities } = call.records
  const present = read(ActivityType.fullPresent)(call) as Partial<ActivityRow>
  const items = (many(present.values?.items) as PresentTier[]).map((tier) => {
    const red = activities.find(tier.red_id)
    const given = (tier.goods_ids ?? []).flatMap((id) => goods.find(id) ?? [])
    return {
      ...tier,
      red: red && { id: red.id, title: red.title },
      goods: given.map(({ id, title, thumb, price }) => ({ id, title, thumb, price })),
    }
  })
  return { ...present, values: { items } }
}

function splits({ records, input }: Call) {
  return page(
    records.subsidySplits.rows.filter((one) => one.activity_id === number(input.activity_id)),
    { keyword: input.keyword, page: input.page, limit: number(input.limit) || 100 },
  )
}

export const marketing: Domain = {
  seed: seedActivities,
  forEverybody: {
    'GET merchant/activityTypesList': activityTypesList,
    'GET merchant/activityList': activityList,
    'GET merchant/disableActivity': (call) => {
      const activity = termsOf(call)
      if (activity.status !== ActivityStatus.running) throw new Refusal('活动已结束或已撤销')
      activity.status = ActivityStatus.revoked
    },
    'GET merchant/activitySubsidyList': splits,
    'POST merchant/activitySubsidyList': ({ records, input }) => {
      for (const one of many(input.items) as MerchantSubsidySplit[]) {
        const activity_id = records.activities.get(one.activity_id).id
        const joined = records.subsidySplits.rows.find(
          (row) => row.activity_id === activity_id && row.merchant_id === one.merchant_id,
        )
        if (joined) Object.assign(joined, one)
        else records.subsidySplits.add({ ...one, activity_id, id: 0 })
      }
    },
    'PUT merchant/activitySubsidy': change(
      'subsidySplits',
      'platform_subsidy',
      'agent_subsidy',
      'merchant_subsidy',
      'is_join',
    ),
    'DELETE merchant/activitySubsidy': remove('subsidySplits'),
    'PUT merchant/subsidy': ({ own, input }) => {
      own('activities', input.id).values.items = input.items ?? input.delivery_items
    },
    'PUT merchant/subsidyByPlatform': (call) => {
      const { platform_subsidy, agent_subsidy } = call.input
      Object.assign(termsOf(call), { platform_subsidy, agent_subsidy })
    },

    'GET merchant/fullReduction': read(ActivityType.fullReduction),
    'PUT merchant/fullReduction': (call) => {
      const steps = many(call.input.items) as Fields[]
      if (steps.some((step) => !number(step.fulfill) || !number(step.reduction)))
        throw new Refusal('请填写门槛金额和优惠金额')
      return write(ActivityType.fullReduction)(call)
    },
    'GET merchant/newUser': read(ActivityType.shopNewUser, ActivityType.platformNewUser),
    'PUT merchant/newUser': write(ActivityType.shopNewUser),
    'GET merchant/deliveryReduction': read(ActivityType.deliveryReduction),
    'PUT merchant/deliveryReduction': write(ActivityType.deliveryReduction),
    'GET merchant/fullSend': readPresent,
    'PUT merchant/fullSend': write(ActivityType.fullPresent),
    'GET merchant/score': asItem(read(ActivityType.scoreExchange)),
    'PUT merchant/score': write(ActivityType.scoreExchange),
    'GET merchant/pointCard': asItem(read(ActivityType.pointCard)),
    'PUT merchant/pointCard': write(ActivityType.pointCard),
  },
  forAgentsAndPlatform: {
    'PUT merchant/newUserPlatform': write(ActivityType.platformNewUser),
  },
}
