import type { AttachFee, CloudPrinter, MerchantInform, RedPacketGift, StoredValueRule } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { DeviceState } from '@/api/codes/merchant'
import { ShopRakeMethod } from '@/api/codes/money'
import { MerchantBatchScope } from '@/api/codes/reach'
import { AttachFeeKind } from '@/api/codes/settings'
import {
  change,
  list,
  many,
  number,
  page,
  Refusal,
  remove,
  save,
  settings,
  Table,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { shortVideoVersion } from '../settings/clientApps'
import { shopsInScope, tickedFields } from './batchScope'
import { accountOf, merchantOf, usualCommissions } from './merchantRecords'

type OfShop<Row> = Row & { merchant_id: number }
declare module '../../platform' {
  interface Records {
    attachFees: Table<OfShop<AttachFee> & { id: number; is_tip: number }>
    storedValueRules: Table<OfShop<StoredValueRule>>
    cloudPrinters: Table<OfShop<CloudPrinter>>
    merchantInforms: Table<OfShop<MerchantInform>>
  }
}

const atShop = { only: (row: Fields, call: Call) => row.merchant_id === call.merchantId }
const ofShop = (call: Call) => ({ merchant_id: merchantOf(call, call.merchantId).id })

const withArticle = (row: Fields, { records }: Call) => {
  const article = records.articles.find(row.article_id)
  return { ...row, article: article && { id: article.id, title: article.title } }
}

function withGifts(row: Fields, { records }: Call) {
  const named = (gifts: unknown) =>
    (many(gifts) as RedPacketGift[]).map((gift) => ({
      ...gift,
      activity: { id: gift.id, title: records.activities.find(gift.id)?.title },
    }))
  return {
    ...row,
    send_red: named(row.send_red),
    first_send_red: named(row.first_send_red),
    level: records.memberLevels.find(row.level_id),
    first_level: records.memberLevels.find(row.first_level_id),
  }
}

const takeout = settings(
  'merchantTakeout',
  {
    work_at: [{ s: '00:00', e: '23:59', week_list: [] }],
    virtual_sales_time: 0,
    free_pay_platform: 50,
    pick_up_address: '',
    pick_up_lat: 0,
    pick_up_lng: 0,
    package_portion: 1,
    package_fee: 1,
    platform_package_portion: 1,
    platform_package_fee: 0,
    is_scheduled: Flag.on,
    scheduled_min_day: 0,
    scheduled_max_day: 7,
    is_refund: Flag.on,
    lazy_loading: 1,
    keys: ['work_at'],
    select: MerchantBatchScope.all,
    is_default: Flag.on,
  },
  'area',
)

/** Only the ticked fields reach the shops, and the template only when it is to become the default. */
function applyTakeoutConfig(call: Call) {
  const fields = tickedFields(call)
  if (number(call.input.is_default) !== Flag.off)
    takeout.write({ ...call, input: { ...fields, keys: call.input.keys } })
  for (const shop of shopsInScope(call)) Object.assign(shop, structuredClone(fields))
}

const settle = settings(
  'merchantSettle',
  {
    rake_method: ShopRakeMethod.percentage,
    ...usualCommissions,
    select: MerchantBatchScope.all,
    is_default: Flag.on,
  },
  'area',
)

/** A shop's own record names the method of takeout orders `rake_type`. */
function applyCommissions(call: Call) {
  const { rake_method, ...terms } = Object.fromEntries(
    Object.entries(call.input).filter(([field]) => field.includes('rake')),
  )
  if (number(call.input.is_default) !== Flag.off) settle.write(call)
  for (const { id } of shopsInScope(call))
    Object.assign(call.records.merchantConfigs.get(id), structuredClone(terms), { rake_type: rake_method })
}

const dingTalk = settings('dingTalk', { corp_id: '', app_key: '', app_secret: '' })
const storedValue = settings(
  'storedValue',
  { is_recharge: 1, diy_recharge: 1, min_recharge: 50, recharge_type: 0, level: 0 },
  'merchant',
)
const memberScore = settings(
  'memberScore',
  {
    is_grow_score: 1,
    grow_score_type: 3,
    grow_score_unit: 1,
    is_score: 1,
    score_type: 3,
    score_unit: 1,
    score_expiration_time: 365,
  },
  'merchant',
)
const app = {
  app_id: '',
  bundle_id: '',
  sp_app_id: '',
  transaction_id: '',
  transaction_pwd: '',
  mch_id: '',
  sub_mch_id: '',
  limit_pay_way_list: [],
  goods_thumb: '',
}
const douyin = settings('mpDouyin', {
  ...app,
  app_title: 'Lumaro外卖',
  app_id: 'tt0a1b2c3d4e5f6071',
  mch_id: '7200000000000001',
})
const kuaishou = settings('mpKuaishou', { ...app, app_id: 'ks700000000000000001', mp_private_key: '' })

/** Tips and services that are handed out to shops: one document for each. */
const rule = (title: string, desc: string, fee: number, more: Partial<AttachFee> = {}): AttachFee => ({
  title,
  desc,
  fee,
  status: 1,
  types: AttachFeeKind.delivery,
  attach_types: 0,
  max_fee: 0,
  list: [],
  platform_percent: 0,
  chain_percent: 0,
  merchant_percent: 0,
  deliverer_percent: 100,
  action_type: ['d_platform'],
  work_at: [],
  is_required: Flag.off,
  loc_type: [],
  free_status: Flag.off,
  add_time: 0,
  link: '',
  ...more,
})
const rules = {
  tip: [
    rule('恶劣天气小费', '雨雪天气感谢骑手', 3, {
      initial: 1,
      types: AttachFeeKind.tip,
      is_required: Flag.on,
      platform_percent: 100,
      deliverer_percent: 0,
    }),
    rule('远距离小费', '超过五公里', 0, {
      types: AttachFeeKind.tip,
      is_required: Flag.on,
      platform_percent: 50,
      merchant_percent: 50,
      deliverer_percent: 0,
      attach_types: 4,
      list: [{ min: 5000, unit: 1000, unit_fee: 1 }],
    }),
  ],
  service: [
    rule('上楼服务', '无电梯楼宇送货上门', 2, {
      initial: 1,
      attach_types: 3,
      list: [{ min: 3, unit: 1, unit_fee: 0.5, add_time: 1 }],
    }),
    rule('大件搬运', '超过十公斤的订单', 5, {
      attach_types: 1,
      list: [{ min: 10000, unit: 1000, unit_fee: 0.5, add_time: 2 }],
    }),
  ],
}
const feeSettings = [
  undefined,
  settings('attachTip', { select: MerchantBatchScope.all, is_default: Flag.on, list: rules.tip }, 'area'),
  settings('attachService', { select: MerchantBatchScope.all, is_default: Flag.on, list: rules.service }, 'area'),
] as const
const feesOf = (call: Call) => feeSettings[number(call.input.is_tip) === Flag.on ? 1 : 2]!
const kindOf = ({ input }: Call) => (number(input.is_tip) === Flag.on ? 1 : 2)

/** The settings reach the shops that they are for, each with rules of its own. */
function handOut(call: Call) {
  const { records, input } = call
  if (number(input.is_default) === Flag.on) feesOf(call).write(call)
  const ids = new Set(shopsInScope(call).map((shop) => shop.id))
  records.attachFees.rows = records.attachFees.rows.filter(
    (fee) => fee.is_tip !== kindOf(call) || !ids.has(fee.merchant_id),
  )
  for (const id of ids)
    for (const fee of many(input.list) as AttachFee[])
      records.attachFees.add({ ...structuredClone(fee), id: 0, merchant_id: id, is_tip: kindOf(call) })
}

const deviceIds = ['922530118', '4004627738', '2110099120']

/** With the first shop's own red packet and level. */
const regularsGifts = { send_red: [{ id: 14, num: 2 }], is_first: Flag.on, first_send_balance: 10, first_level_id: 5 }

function seedShops(records: Records, origin: string) {
  for (const { id, title } of records.merchants.rows) {
    for (const [kind, fees] of [rules.tip, rules.service].entries())
      for (const fee of fees) records.attachFees.add({ ...fee, id: 0, merchant_id: id, is_tip: kind + 1 })
    if (id > 12) continue
    const printer = (name: string, brand: number, index: number, more: Partial<CloudPrinter['print_data']> = {}) =>
      records.cloudPrinters.add({
        merchant_id: id,
        title: name,
        brand,
        status: 1,
        work: id === 5 ? DeviceState.offline : DeviceState.working,
        message: '',
        print_data: {
          sn: deviceIds[index]! + id,
          key: `k${(id * 7919 + index * 104729).toString(36)}`,
          user: '',
          user_key: '',
          title: name,
          position: title,
          times: 1,
          action_type: [],
          goods_type: [],
          plan: 0,
          ...more,
        },
      })
    printer('前台小票机', 1, 0)
    if (id <= 6) printer('后厨小票机', 6, 1, { action_type: ['order', 'store'] })
    if (id === 2) printer('杯贴标签机', 8, 2, { action_type: ['order'] })
    if (id === 1) {
      const box = printer('收银台云盒', 108, 2, { action_type: ['fpay'], position: '收银台[非收银]' })
      box.message = JSON.stringify({
        imei: '867252060118340',
        imsi: '460081234506789',
        iccid: '89860411102270118340',
        verno: 'V3.1.8',
        ProdDate: '2025-08-21',
        batt: 3920,
        volume: '7（1-9）',
      })
      Object.assign(printer('后厨摄像头', 300, 2, { position: '后厨[禁用拍照]' }), {
        status: Flag.off,
        message: `${origin}/storage/assets/ui/login.mp4`,
      })
      Object.assign(printer('打包台音箱', 100, 2, { times: 6 }), {
        work: DeviceState.offline,
        message: '设备已离线 2 小时',
      })
    }
    if (id <= 3) {
      for (const [balance, gift] of [
        [100, 10],
        [200, 30],
        [500, 100],
      ] as const)
        records.storedValueRules.add({
          merchant_id: id,
          title: `充${balance}送${gift}`,
          balance,
          send_balance: gift,
          send_score: balance,
          send_red: [],
          is_first: Flag.off,
          first_send_red: [],
          status: balance === 500 && id === 1 ? Flag.off : Flag.on,
          ...(balance === 200 && id === 1 && regularsGifts),
        })
    }
  }
}

export const shopSettings: Domain = {
  seed(records, _dice, { origin }) {
    for (const name of ['attachFees', 'storedValueRules', 'cloudPrinters', 'merchantInforms'] as const)
      Object.assign(records, { [name]: new Table() })
    seedShops(records, origin)
  },

  forEverybody: {
    'GET merchant/fetchTakeoutConfig': takeout.read,
    'GET merchant/fetchTakeoutSettleConfig': settle.read,
    'GET merchant/fetchAttachFeeConfig': (call) => feesOf(call).read(call),
    'GET merchant/fetchAttachFeeList': (call) => ({
      list: call.records.attachFees.rows.filter(
        (fee) => fee.merchant_id === call.merchantId && fee.is_tip === kindOf(call),
      ),
    }),
    'PUT merchant/updateAttachFee': save('attachFees', (call) => ({ ...ofShop(call), is_tip: kindOf(call) })),
    'DELETE merchant/removeAttachFee': (call) => {
      if (call.own('attachFees', call.input.id).is_tip === kindOf(call)) call.records.attachFees.remove(call.input.id)
    },
    'GET merchant/fetchDingTalkConfig': dingTalk.read,

    'GET merchant/fetchMemberRechargeConfig': storedValue.read,
    'PUT merchant/updateMemberRechargeConfig': storedValue.write,
    'PUT merchant/updateMemberRechargeType': (call) => {
      if (accountOf(call.records, call.merchantId).frozen_balance > 0)
        throw new Refusal('商户会员余额不为0，不能切换模式')
      return storedValue.write(call)
    },
    'GET merchant/fetchMemberRechargeList': list('storedValueRules', { ...atShop, show: withGifts }),
    'PUT merchant/updateMemberRecharge': save('storedValueRules', ofShop),
    'DELETE merchant/removeMemberRecharge': remove('storedValueRules'),
    'GET merchant/fetchMemberScoreConfig': memberScore.read,
    'PUT merchant/updateMemberScoreConfig': memberScore.write,

    'GET merchant/fetchCloudPrinterList': (call) =>
      page(
        call.records.cloudPrinters.rows.filter((row) => row.merchant_id === call.merchantId),
        { ...call.input, brand: number(call.input.brand) || '' },
      ),
    'POST merchant/createCloudPrinter': save('cloudPrinters', (call) => ({
      ...ofShop(call),
      work: DeviceState.working,
      message: '',
    })),
    'PUT merchant/updateCloudPrinter': change('cloudPrinters', 'title', 'brand', 'status', 'print_data'),
    'PUT merchant/updateCloudPrinterStatus': change('cloudPrinters', 'status'),
    'DELETE merchant/unbindCloudPrinter': ({ own, input }) => {
      own('cloudPrinters', input.id).work = DeviceState.unknown
    },
    'DELETE merchant/removeCloudPrinter': remove('cloudPrinters'),

    'GET merchant/fetchMerchantInformList': list('merchantInforms', { ...atShop, show: withArticle }),
    'POST merchant/createMerchantInform': (call) => {
      const { id, merchant_id } = call.records.articles.get(call.input.article_id)
      if (merchant_id !== call.merchantId) throw new Refusal('只能发布本店的文档')
      return {
        item: withArticle(
          {
            ...call.records.merchantInforms.add({
              ...ofShop(call),
              article_id: id,
              types: number(call.input.types),
              status: 1,
              popup: 2,
            }),
          },
          call,
        ),
      }
    },
    'PUT merchant/updateMerchantInformStatus': change('merchantInforms', 'status', 'popup'),
    'DELETE merchant/removeMerchantInform': remove('merchantInforms'),

    'GET merchant/fetchDouyinMpConfig': (call) => ({
      ...(douyin.read(call) as object),
      tt_app_version: shortVideoVersion(call, 'tt'),
    }),
    'GET merchant/fetchKuaishouMpConfig': (call) => ({
      ...(kuaishou.read(call) as object),
      ks_app_version: shortVideoVersion(call, 'ks'),
    }),
    'GET merchant/fetchShopPoints': shopPoints,
    'GET merchant/fetchMerchantMpCodeList': (call) => {
      const { id, thumb } = merchantOf(call, call.input.merchant_id)
      return {
        items: Array.from({ length: 8 }, (_, index) => ({
          types: index + 1,
          code: index < 4 ? thumb : `${call.platform.origin}/follow?merchant=${id}&types=${index + 1}`,
        })),
      }
    },
  },
  forAgentsAndPlatform: {
    'PUT merchant/updateTakeoutConfig': applyTakeoutConfig,
    'PUT merchant/updateTakeoutSettleConfig': applyCommissions,
    'PUT merchant/updateAttachFeeConfig': handOut,
    'PUT merchant/updateDingTalkConfig': dingTalk.write,
    'PUT merchant/updateDouyinMpConfig': douyin.write,
    'PUT merchant/updateKuaishouMpConfig': kuaishou.write,
  },
}

function shopPoints(call: Call) {
  const shop = merchantOf(call, call.merchantId)
  const goods = call.records.goods.rows.filter((one) => one.merchant_id === shop.id)
  const described = goods.filter((one) => one.describe).length
  const part = (have: number, want: number) => Math.min(100, Math.round((have / want) * 100))
  const points = [
    {
      title: '店铺评分',
      score: part(number(shop.complex_score), 4.8),
      data: shop.complex_score ? `${shop.complex_score}分` : '暂无评分',
      requirement: '不低于4.8分',
      advice: '及时回复评价，提升出餐质量',
      router: '/business/order/appraise',
    },
    {
      title: '商品数量',
      score: part(goods.length, 10),
      data: `${goods.length}件`,
      requirement: '不少于10件',
      advice: '丰富商品品类',
      router: '/business/goods/list/allGoods',
    },
    {
      title: '商品描述',
      score: goods.length ? part(described, goods.length) : 0,
      data: `${described}/${goods.length}`,
      requirement: '全部商品填写描述',
      advice: '为商品补充描述',
      router: '/business/goods/list/allGoods',
    },
    {
      title: '营业时长',
      score: shop.work_at.length ? 100 : 0,
      data: shop.work_at.map(({ s, e }) => `${s}-${e}`).join('，'),
      requirement: '设置营业时间',
      advice: '设置营业时间',
      router: '/business/config/index/baseConfig',
    },
    {
      title: '证件信息',
      score: shop.license_no ? 100 : 0,
      data: shop.license_no ? '已上传' : '未上传',
      requirement: '上传有效营业执照',
      advice: '上传营业执照',
      router: '/business/config/index/baseConfig',
    },
  ]
  return { score: Math.round(points.reduce((sum, one) => sum + one.score, 0) / points.length), points }
}
