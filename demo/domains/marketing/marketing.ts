import type { Activity, BargainPrice, MerchantSubsidySplit, RedPacket } from '@/api/MarketingApi'
import {
  change,
  inQuery,
  many,
  now,
  number,
  page,
  Refusal,
  remove,
  settings,
  Table,
  text,
  yuan,
  type Answer,
  type Call,
  type Dice,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { briefMerchant } from '../merchants/merchantRecords'
import { visible } from '../orders/orderRecords'

/** Activities of all kinds; a `merchant_id` of 0 marks the platform's own. */
export type ActivityRow = Omit<RedPacket, 'values' | 'merchant_id' | 'area_id'> & {
  merchant_id: number
  area_id: number
  values: Fields
}

declare module '../../platform' {
  interface Records {
    activities: Table<ActivityRow>
    subsidySplits: Table<MerchantSubsidySplit & { id: number; activity_id: number }>
    bargainPrices: Table<Omit<BargainPrice, 'merchant' | 'area_item'> & { merchant_id: number; area_id: number }>
  }
}

const day = 86400
const always = { is_week: 2, week_list: [], is_period: 2, period_at: [{ s: '00:00', e: '23:59' }], channel: [] }
const kinds: [types: number, title: string, desc: string, path: string, only?: 'platform' | 'shop'][] = [
  [2, '满减活动', '满额立减，提升客单价', 'full_reduction/addFullReduction'],
  [1, '门店新客', '吸引第一次光顾的顾客', 'new_user/addNewUser'],
  [9, '平台新用户', '第一次在平台下单立减', 'new_user_platform/addNewUser', 'platform'],
  [3, '折扣活动', '单品特价，带动人气', 'bargain_price/addBargainPrice'],
  [14, '满赠活动', '满额送小菜、送余额', 'full_present/addFullPresent', 'shop'],
  [4, '普通红包', '顾客领取后下单可用', 'red_packet/addRedPacket'],
  [5, '首单红包', '只有第一单可用的红包', 'red_packet/addRedPacket'],
  [7, '分享红包', '分享给好友，一起领红包', 'red_packet/addRedPacket', 'platform'],
  [8, '签到活动', '连续签到领红包和积分', 'sign_in/addSignIn', 'platform'],
  [13, '配送费减免', '替顾客承担一部分配送费', 'delivery_reduction/addDeliveryReduction'],
  [17, '集点卡', '每单集一点，集满有礼', 'point_card/add'],
  [18, '积分抵现', '积分当钱花', 'score_exchange/add'],
  [16, '幸运抽奖', '大转盘、九宫格等小游戏', 'lucky/add'],
  [10, '会员红包', '超级会员专享红包', 'vip_order_platform/addVipOrderPlatform', 'platform'],
  [11, '会员配送红包', '超级会员专享配送费红包', 'vip_delivery_platform/addVipDeliveryPlatform', 'platform'],
  [12, '会员升级红包', '让会员红包在本店更值钱', 'vip_order_merchant/updateVipOrderMerchant', 'shop'],
  [15, '膨胀红包', '分享好友，红包变大', 'expand_red/addExpandRed', 'platform'],
]
/** Kinds that use another kind's picture. */
const borrowedPictures: Record<number, number> = { 5: 4, 7: 15, 8: 17, 9: 1, 11: 13 }
const looks = {
  bg_color: 'linear-gradient(45deg, #FC6E26, #FF3938)',
  icon_bg_color: 'linear-gradient(45deg, #FEAD00, #FED000)',
  color: '#fff',
  price_color: '#fff',
  border_color: '#fff',
  pre_icon: '',
  show_desc: true,
  crowd: 1,
  crowd_types: 1,
  chat_list: [],
}
const packet = (fixed_money: number, requirement_money: number) => ({
  ...looks,
  red_money_types: 1,
  fixed_money,
  requirement_money,
  random_math: 0,
  share_types: 1,
})
const tiers = (...steps: [number, number][]) => ({
  items: steps.map(([fulfill, reduction]) => ({ fulfill, reduction, platform_subsidy: 0, agent_subsidy: 0 })),
})

const seeds: [types: number, title: string, merchant_id: number, values: Fields, more?: Partial<ActivityRow>][] = [
  [4, '周末红包雨', 0, packet(5, 30)],
  [5, '首单立减红包', 0, packet(12, 20)],
  [6, '下单返红包', 0, packet(3, 25)],
  [7, '分享有礼', 0, { ...packet(8, 38), share_num: 3 }],
  [15, '膨胀红包', 0, { ...packet(3, 20), boost_fee: 5 }],
  [8, '每日签到', 0, { ...packet(1, 0), signin_list: [] }],
  [9, '平台新人礼', 0, { sub_min: 20, sub_price: 10 }],
  [10, '超级会员红包', 0, packet(6, 0), { is_vip: 1, tag: '超级会员', limit_times: 6 }],
  [11, '超级会员配送红包', 0, packet(3, 0), { is_vip: 1 }],
  [13, '夏日免配送费', 0, tiers([25, 2], [45, 4])],
  [
    18,
    '积分抵现',
    0,
    {},
    {
      score: {
        unit: 100,
        max_balance: 10,
        items: [{ fulfill: 20, percent: 10, platform_subsidy: 100, agent_subsidy: 0 }],
        types: 1,
        crowd: 1,
      },
    } as Partial<ActivityRow>,
  ],
  [2, '开业满减', 1, tiers([30, 4], [60, 8], [100, 18])],
  [1, '门店新客立减', 1, { sub_min: 12, sub_price: 3 }],
  [4, '老街回头客红包', 1, packet(4, 28)],
  [12, '会员升级红包', 1, packet(9, 0), { tag: '会员商户红包' }],
  [
    14,
    '满 50 送酸梅汤',
    1,
    {
      items: [
        {
          fulfill: 50,
          full_type: 4,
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
  [2, '下午茶满减', 2, tiers([25, 3], [50, 8])],
  [
    17,
    '第八杯免费',
    2,
    {},
    {
      point_card: { title: '第八杯免费', times: 8, use_num: 0, bonus: { bonus_id: [14], types: 1 }, values: '{}' },
    } as Partial<ActivityRow>,
  ],
  [2, '买菜满减', 3, tiers([39, 5], [79, 12])],
  [4, '中秋红包', 0, packet(8, 50), { status: 2 }],
]

function seedActivities(records: Records) {
  records.activities = new Table()
  for (const [index, [types, title, merchant_id, values, more]] of seeds.entries()) {
    const over = more?.status === 2
    const start_at = now() - (over ? 60 : 12 + index) * day
    const end_at = over ? now() - 40 * day : now() + (20 + index) * day
    records.activities.add({
      types,
      title,
      merchant_id,
      values,
      desc: '',
      status: 1,
      area_id: records.merchants.find(merchant_id)?.area_id ?? 0,
      start_at,
      end_at,
      use_start_at: start_at,
      use_end_at: end_at + 7 * day,
      ...always,
      scene: [1, 2],
      goods_share: 1,
      is_merchant: 2,
      is_join: 2,
      is_show: 1,
      is_all: merchant_id ? 2 : 1,
      select: merchant_id ? 2 : 1,
      platform_subsidy: merchant_id ? 0 : 60,
      agent_subsidy: merchant_id ? 0 : 20,
      limit_num: 1000,
      limit_type: 0,
      limit_times: 0,
      limit_num_now: 0,
      use_num: 0,
      compete_activity: [2],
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
      is_join: id === 4 ? 2 : 1,
      merchant: { title, thumb },
    })),
  )
}

function seedBargains(records: Records, dice: Dice) {
  const offered = records.goods.rows.filter((goods) => goods.is_up === 1 && goods.id % 9 === 0)
  records.bargainPrices = new Table<Records['bargainPrices']['rows'][number]>(
    offered.map((goods, index) => ({
      goods_id: goods.id,
      merchant_id: goods.merchant_id,
      area_id: records.merchants.get(goods.merchant_id).area_id,
      title: goods.title,
      sku: goods.sku_list?.[0]?.standard ?? '',
      images: goods.thumb,
      price: goods.price,
      sales: dice.whole(80, 900),
      m_sales: dice.whole(5, 80),
      item: {
        types: 1 + (index % 3),
        discount: index % 3 === 0 ? 8 : index % 3 === 1 ? yuan(number(goods.price) * 0.7) : 2,
        limit_type: 0,
        limit_num: 0,
        max_number: 2,
        day_max_type: 0,
        day_max_number: 0,
        inventory: 100,
        inventory_types: 1,
        sort: index,
        subsidy_type: 1,
        platform_subsidy: 0,
        agent_subsidy: 0,
        status: index === 4 ? 3 : 1,
        start_at: now() - 6 * day,
        end_at: now() + 24 * day,
        ...always,
        crowd: 1,
        chat_list: [],
        scene: [1],
      },
    })),
  )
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

export const showActivity = (records: Records, row: ActivityRow): Activity => {
  const { values, ...rest } = row
  const merchant = briefMerchant(records, row.merchant_id)
  const red = [4, 5, 6, 7, 8, 11, 12, 15].includes(row.types)
    ? { red_activity: values }
    : row.types === 10
      ? { vip_order: values }
      : {}
  return { ...rest, values, merchant, area: areaItem(records, row.area_id), ...red } as Activity
}

/** The platform's marketing shows shops' activities too; a shop sees its own. */
export const inSight = (call: Call, row: { merchant_id: number; area_id: number }) =>
  call.merchantId ? row.merchant_id === call.merchantId : !row.merchant_id || visible(call, row)

function runningOf(call: Call, types: number) {
  const { luckyDraws, bargainPrices, activities } = call.records
  if (types === 16) return luckyDraws.rows.filter((one) => one.status === 1)
  if (types === 3) return bargainPrices.rows.filter((one) => one.item.status === 1)
  return activities.rows.filter((one) => one.types === types && one.status === 1 && one.merchant_id === call.merchantId)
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

function activityList(call: Call) {
  const { is_platform, is_merchant, pid, is_vip, merchant, area_id, merchant_id, types, status, ...query } = call.input
  const rows = call.records.activities.rows.filter(
    (row) =>
      // Inside a shop the platform's own activities are listed only on request.
      (number(pid) ? row.merchant_id === number(pid) : number(is_platform) === 1 || inSight(call, row)) &&
      (number(is_merchant) !== 1 || !!row.merchant_id) &&
      (!number(is_platform) || (number(is_platform) === 1) === !row.merchant_id) &&
      (!number(is_vip) || row.is_vip === 1) &&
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
  ({ records, input, merchantId }) =>
    number(input.id)
      ? records.activities.get(input.id)
      : (records.activities.rows.find(
          (row) => types.includes(row.types) && row.status === 1 && row.merchant_id === merchantId,
        ) ?? {})

/** Fields that the form holds beside the others, and the record in its `values`. */
const own = ['items', 'sub_min', 'sub_price']
export const write =
  (types: number): Answer =>
  ({ records, input, merchantId, areaId }) => {
    const sent = (input.item ?? input) as Fields
    const values = {
      ...(sent.values as Fields),
      ...Object.fromEntries(own.filter((key) => key in sent).map((key) => [key, sent[key]])),
    }
    const {
      values: _,
      merchant: __,
      area: ___,
      ...form
    } = Object.fromEntries(Object.entries(sent).filter(([key]) => !own.includes(key)))
    const stored = number(form.id) ? records.activities.get(form.id) : undefined
    if (stored)
      return { id: Object.assign(stored, form, { id: stored.id, values: { ...stored.values, ...values } }).id }
    const title = kinds.find(([kind]) => kind === types)?.[1] ?? '营销活动'
    return {
      id: records.activities.add({
        title,
        types,
        status: 1,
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
        id: 0,
        merchant_id: merchantId,
        area_id: number(form.area_id) || areaId,
        values,
      }).id,
    }
  }
const asItem =
  (answer: Answer): Answer =>
  (call) => ({ item: answer(call) })

function splits({ records, input }: Call) {
  return page(
    records.subsidySplits.rows.filter((one) => one.activity_id === number(input.activity_id)),
    { keyword: input.keyword, page: input.page, limit: number(input.limit) || 100 },
  )
}

function saveBargains({ records, input, merchantId }: Call) {
  const { list, week: _, order_limit_types: __, ...rule } = input
  for (const entry of many(list) as (Fields & { goods_id?: number; id?: number; sku?: string })[]) {
    const goods = records.goods.get(entry.goods_id ?? entry.id)
    if (records.bargainPrices.rows.some((one) => one.goods_id === goods.id && one.item.status === 1))
      throw new Refusal(`${goods.title}已参加其他商品活动`)
    records.bargainPrices.add({
      goods_id: goods.id,
      merchant_id: merchantId || goods.merchant_id,
      area_id: records.merchants.get(goods.merchant_id).area_id,
      title: goods.title,
      sku: text(entry.sku),
      images: goods.thumb,
      price: goods.price,
      sales: 0,
      m_sales: 0,
      item: { ...rule, ...entry, status: 1 } as BargainPrice['item'],
    })
  }
}
const showBargain = (records: Records, { merchant_id, area_id, ...row }: Records['bargainPrices']['rows'][number]) => ({
  ...row,
  merchant: briefMerchant(records, merchant_id),
  area_item: areaItem(records, area_id),
})

const goodsLimit = settings('goodsLimit', { order_limit: 0 }, 'merchant')

export const marketing: Domain = {
  seed(records, dice) {
    seedActivities(records)
    seedBargains(records, dice)
  },
  endpoints: {
    'GET merchant/activityTypesList': activityTypesList,
    'GET merchant/activityList': activityList,
    'GET merchant/disableActivity': ({ records, input }) => {
      records.activities.get(input.id).status = 3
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
    'PUT merchant/subsidy': ({ records, input }) => {
      records.activities.get(input.id).values.items = input.items ?? input.delivery_items
    },
    'PUT merchant/subsidyByPlatform': change('activities', 'platform_subsidy', 'agent_subsidy'),

    'GET merchant/fullReduction': read(2),
    'PUT merchant/fullReduction': (call) => {
      const steps = many(call.input.items) as Fields[]
      if (steps.some((step) => !number(step.fulfill) || !number(step.reduction)))
        throw new Refusal('请填写门槛金额和优惠金额')
      return write(2)(call)
    },
    'GET merchant/newUser': read(1, 9),
    'PUT merchant/newUser': write(1),
    'PUT merchant/newUserPlatform': write(9),
    'GET merchant/deliveryReduction': read(13),
    'PUT merchant/deliveryReduction': write(13),
    'GET merchant/fullSend': read(14),
    'PUT merchant/fullSend': write(14),
    'GET merchant/score': asItem(read(18)),
    'PUT merchant/score': write(18),
    'GET merchant/pointCard': asItem(read(17)),
    'PUT merchant/pointCard': write(17),

    'GET merchant/goodsActivity': ({ records, input }) => ({
      disable: !records.bargainPrices.rows.some((one) => one.goods_id === number(input.id) && one.item.status === 1),
    }),
    'POST merchant/goodsActivity': ({ records, input }) => {
      Object.assign(records.bargainPrices.get(input.id).item, input)
    },
    'PUT merchant/goodsActivity': saveBargains,
    'GET merchant/bargainPrice': (call) => {
      const { status, merchant, area_id, ...query } = call.input
      const rows = call.records.bargainPrices.rows.filter(
        (one) =>
          inSight(call, one) &&
          (!number(status) || one.item.status === number(status)) &&
          (!number(area_id) || one.area_id === number(area_id)),
      )
      return page(
        rows
          .map((one) => showBargain(call.records, one))
          .filter((one) => !text(merchant) || one.merchant?.title.includes(text(merchant))),
        query,
      )
    },
    'GET merchant/bargainPriceDetail': ({ records, input }) => ({
      item: showBargain(records, records.bargainPrices.get(input.id)),
    }),
    'DELETE merchant/bargainPrice': inQuery(({ records, input }) => {
      for (const one of records.bargainPrices.rows)
        if (many(input.ids).map(number).includes(one.id) || one.goods_id === number(input.goods_id)) one.item.status = 3
    }),
    'GET merchant/goodsLimit': (call) => (goodsLimit.read(call) as { item: unknown }).item,
    'PUT merchant/goodsLimit': goodsLimit.write,
  },
}
