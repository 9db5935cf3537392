import { readFileSync } from 'node:fs'
import type {
  NotifyChannelConfig,
  NotifySetting,
  PaymentMethodGroup,
  TakeoutBanner,
  TakeoutNavigator,
} from '@/api/records/takeoutSettings'
import { Flag } from '@/api/codes/flag'
import { AppSide, BannerType, NotifyAudience, NotifyKind } from '@/api/codes/settings'
import { AbilityId, PartyKind } from '@/api/codes/system'
import {
  many,
  number,
  Refusal,
  remove,
  save,
  keptSettings,
  settings,
  Table,
  text,
  withoutSignIn,
  type Call,
  type Domain,
  type Endpoints,
  type Fields,
} from '../../kit'
import { payTypeOf } from '../merchants/merchantAccounts'

declare module '../../platform' {
  interface Records {
    banners: Table<TakeoutBanner>
    navigators: Table<TakeoutNavigator>
    /** `audience`: 0 the platform, 1 members, 2 shops, 3 riders. */
    notifySettings: Table<NotifySetting & { audience: number }>
  }
}

/** Settings that are only kept: what they start with, by their path. */
const kept: Record<string, Fields> = {
  'takeout/baseConfig': { privacy: '', user_protocol: '', merchant_protocol: '', delivery_protocol: '' },
  'takeout/shareConfig': {
    title: 'Lumaro外卖，好味道就在身边',
    thumb: '',
    cover: '',
    desc: '附近三十家小店，半小时送到家',
  },
  'takeout/audioConfig': {
    app: false,
    merchant_new_order: '',
    merchant_accept: '',
    merchant_reminder: '',
    merchant_refund: '',
    delivery_new_order: '',
    delivery_grab_order: '',
    delivery_refund: '',
    delivery_reminder: '',
  },
  'config/takeoutH5Base': {
    api_type: 'SFTP',
    app_user_title: 'Lumaro外卖',
    app_merchant_title: 'Lumaro商户',
    app_delivery_title: 'Lumaro骑手',
    amap_key: '',
    amap_code: '',
  },
  'config/takeoutWxUserBase': {
    app_id: 'wx53090000demo01',
    app_secret: '',
    token: 'demo',
    base64_AES_Key: '',
    is_sub_app: Flag.off,
    is_bind_mobile: Flag.off,
  },
  'config/takeoutMpWxUserBase': { app_title: 'Lumaro外卖', app_id: 'wx53090000demo02', app_secret: '', code: '' },
  'config/takeoutMpAliOpenBase': { app_id: '2021000000000002', params: '{}' },
  'config/takeoutMagUserBase': { url: '', secret: '' },
  'config/qqConfig': { app_title: 'Lumaro外卖', app_id: '1100000001', app_secret: '', review: 2 },
  'config/takeoutWithdraw': {
    merchant_aliPay: 1,
    merchant_weChat: 1,
    merchant_bank: 1,
    merchant_tiktok: 2,
    merchant_check: 0,
    merchant_auto: 2,
    delivery_aliPay: 1,
    delivery_weChat: 1,
    delivery_bank: 2,
    delivery_check: 0,
    member_aliPay: 1,
    member_weChat: 1,
    member_check: 0,
  },
  'config/recharge': {
    title: '充值有礼',
    is_open: Flag.on,
    agent_percent: 0,
    desc: '充值金额可用于平台内所有店铺。',
    list: [
      { balance: 100, swell_balance: 5, score: 100, red_id: 0 },
      { balance: 300, swell_balance: 20, score: 300, red_id: 1 },
    ],
    protocol: 0,
  },
  'config/box': { app_id: '', secret: '', baiwei_app_id: '', baiwei_secret: '' },
  'config/wxWorkBase': {
    wx_work_id: '',
    corp_id: '',
    corp_secret: '',
    agent_id: 0,
    ab_secret: '',
    token: '',
    base64_AES_Key: '',
  },
  'config/ai': {
    ability: { [AbilityId.sms]: 0.035, [AbilityId.voice]: 0.02 },
    voice: 'aiqi',
    volume: 100,
    speech_rate: 0,
    pitch_rate: 0,
    ali_id: '',
    ali_secret: '',
    ali_app_key: '',
    bce_api_key: '',
    bce_secret_key: '',
  },
}
const platformSettings = keptSettings(kept)
/** The mini-programs in which shops and riders work. */
const workApps = keptSettings({
  'config/takeoutMpWxMerchantBase': {
    app_title: 'Lumaro商户',
    app_id: 'wx53090000demo05',
    mp_wx_private_key: 'demo-upload-key',
    app_secret: '',
    code: 'assets/app/merchant-code.png',
  },
  'config/takeoutMpWxDeliveryBase': {
    app_title: 'Lumaro骑手',
    app_id: 'wx53090000demo06',
    app_secret: '',
    code: 'assets/app/merchant-code.png',
  },
})

/** Each ladder comes with the red packet of its `red_id`. */
function rechargeConfig(call: Call) {
  const { item } = settings('config/recharge', kept['config/recharge']).read(call) as { item: Fields }
  const list = (many(item.list) as Fields[]).map((ladder) => {
    const red = call.records.activities.find(ladder.red_id)
    return { ...ladder, red: red && { id: red.id, title: red.title } }
  })
  return { item: { ...item, list } }
}

/** One record for each value of `types`. */
function byTypes(path: string, defaults: Record<string, Fields>): Endpoints {
  const of = ({ input }: Call) => settings(`${path}:${text(input.types)}`, { ...defaults[text(input.types)] })
  return { [`GET ${path}`]: (call: Call) => of(call).read(call), [`PUT ${path}`]: (call: Call) => of(call).write(call) }
}

const nativeApp = (app_title: string, side: string) => ({
  app_title,
  app_icon: `assets/app/takeout-app-${side}.png`,
  transaction_id: 'apps@lumaro.example',
  transaction_pwd: 'demo-password',
  uni_id: '__UNI__DEMO001',
  package_name: `com.lumaro.${side}`,
})

const methods: [title: string, ways: string[]][] = [
  ['微信小程序', ['微信支付', '余额支付']],
  ['APP', ['微信支付', '支付宝', '余额支付', '数字人民币']],
  ['H5', ['支付宝', '余额支付']],
  ['店内收银', ['微信支付', '支付宝', '现金支付', '店铺钱包']],
]
const switches = ({ platform }: Call) =>
  (platform.settings.get('config/paymentConfigList') ?? {}) as Record<number, number>

const channel = (
  id: number,
  title: string,
  types: number,
  template_id: string,
  values?: object,
): NotifyChannelConfig => ({
  id,
  title,
  types,
  template_id,
  // One that was never set up is neither on nor off.
  status: template_id ? Flag.on : values ? Flag.off : 0,
  count: 1,
  blank: 1,
  desc: types === NotifyKind.webhook ? '粘贴企业微信群机器人的地址，或其他服务的 Webhook 地址' : `${title}的模板编号`,
  values: values ? JSON.stringify(values) : '',
})
/** The kind of notices that follow an order's payment. */
const orderNotice = 2
const notices: [audience: number, types: number, icon: string, titles: string[]][] = [
  [NotifyAudience.system, 8, 'setting', ['商户入驻申请', '提现申请', '系统余额不足']],
  [NotifyAudience.member, orderNotice, 'member', ['订单状态变更', '退款结果', '红包到账', '会员即将到期']],
  [NotifyAudience.merchant, 1, 'store', ['新订单提醒', '顾客催单', '退款申请', '商品售罄']],
  [NotifyAudience.delivery, 5, 'delivery', ['新配送订单', '订单改派', '配送超时']],
]

const homeLink = JSON.stringify({ type: 'home', title: '首页', path: 'pages/index/index', data: {} })

export const takeoutConfig: Domain = {
  seed(records) {
    records.banners = new Table<TakeoutBanner>(
      ['夏日奶茶第二杯半价', '老街牛肉面开新店', '充值有礼', '店内扫码点餐'].map((title, at) => ({
        id: at + 1,
        title,
        thumb: `demo/dish-${String(at * 9 + 1).padStart(2, '0')}.webp`,
        video: '',
        url: at === 0 ? homeLink : '',
        sort: at + 1,
        status: at === 2 ? 0 : 1,
        types: [BannerType.usual, BannerType.album, BannerType.usual, BannerType.advertisement][at],
        merchant_id: 0,
      })),
    )
    for (const { id, title } of records.merchants.rows)
      for (const [at, types] of [BannerType.usual, BannerType.album, BannerType.advertisement].entries())
        records.banners.add({
          title: [`${title}欢迎您`, '新鲜出锅', '店内扫码点餐'][at]!,
          thumb: `demo/dish-${String(((id + at * 9) % 40) + 1).padStart(2, '0')}.webp`,
          video: '',
          url: '',
          sort: at + 1,
          status: 1,
          types,
          merchant_id: id,
        })
    records.navigators = new Table<TakeoutNavigator>(
      ['美食', '奶茶咖啡', '超市便利', '生鲜果蔬', '鲜花', '医药', '店铺首页', '接单'].map((title, at) => ({
        id: at + 1,
        title,
        thumb: `demo/dish-${String(at * 4 + 1).padStart(2, '0')}.webp`,
        url: at === 0 ? homeLink : '',
        sort: at + 1,
        status: at === 5 ? 0 : 1,
        types: at === 6 ? PartyKind.merchant : at === 7 ? PartyKind.rider : 0,
      })),
    )
    records.notifySettings = new Table()
    for (const [audience, types, icon, titles] of notices)
      for (const title of titles) {
        const id = records.notifySettings.rows.length + 1
        records.notifySettings.add({
          id,
          audience,
          types,
          icon,
          thumb: '',
          title,
          config_list: [
            channel(id * 100 + 1, '公众号', NotifyKind.template, `TM${10000 + id}`, {
              action_type: types === orderNotice ? ['MemberPay'] : [],
            }),
            channel(id * 100 + 2, '短信', NotifyKind.sms, id % 2 ? `SMS_${5300 + id}` : '', {
              area: { 1: 'SMS_5399', 2: '' },
            }),
            channel(id * 100 + 3, 'APP', NotifyKind.app, 'default', {}),
            ...(audience >= NotifyAudience.merchant
              ? [
                  channel(id * 100 + 6, '电话', NotifyKind.voice, ''),
                  channel(id * 100 + 8, '云喇叭', NotifyKind.other, '', {}),
                ]
              : []),
            channel(
              id * 100 + 7,
              '群机器人',
              NotifyKind.webhook,
              id % 3 ? '' : '00000000-0000-4000-8000-000000005309',
              {},
            ),
            ...(audience === NotifyAudience.member ? [channel(id * 100 + 10, 'SCRM', NotifyKind.scrm, '')] : []),
          ],
        })
      }
  },
  alsoWithoutShop: {
    'GET takeout/banner': withoutSignIn(({ records, input, merchantId }) => ({
      items: records.banners.rows.filter(
        (one) => one.merchant_id === merchantId && (text(input.types) === '' || one.types === number(input.types)),
      ),
    })),
  },
  forEverybody: {
    ...workApps.reads,
    'POST takeout/banner': save('banners', ({ merchantId }) => ({ types: BannerType.usual, merchant_id: merchantId })),
    'PUT takeout/banner': save('banners'),
    'DELETE takeout/banner': remove('banners'),
    'GET config/checkWithdraw': (call) => {
      const { platform, input } = call
      const whose = Object.entries(AppSide).find(([, side]) => side === number(input.types))?.[0] ?? 'merchant'
      const stored: Fields = { ...kept['config/takeoutWithdraw'], ...platform.settings.get('config/takeoutWithdraw') }
      return {
        ...Object.fromEntries(
          ['aliPay', 'weChat', 'bank', 'tiktok'].map((way) => [way, stored[`${whose}_${way}`] ?? 2]),
        ),
        pay_type: payTypeOf(call),
      }
    },
  },
  forAgentsAndPlatform: {
    ...platformSettings.reads,
    ...platformSettings.writes,
    ...workApps.writes,
    'GET config/recharge': rechargeConfig,
    // Absent until it is first saved.
    'GET config/distributorWithdraw': ({ platform }) => ({ item: platform.settings.get('config/distributorWithdraw') }),
    'PUT config/distributorWithdraw': settings('config/distributorWithdraw').write,
    ...byTypes('takeout/pushConfig', {}),
    ...byTypes('takeout/appConfig', {
      [AppSide.member]: nativeApp('Lumaro外卖', 'user'),
      [AppSide.merchant]: nativeApp('Lumaro商户', 'merchant'),
    }),
    'GET config/paymentConfigList': (call) => ({
      items: methods.map(([title, ways], group): PaymentMethodGroup => ({
        title,
        config_list: ways.map((way, at) => ({
          id: group * 10 + at + 1,
          status: switches(call)[group * 10 + at + 1] ?? 1,
          payment: { title: way },
        })),
      })),
    }),
    'POST config/aiVoice': ({ input }) => {
      if (!text(input.text)) throw new Refusal('请输入试听内容')
      // Nobody here can speak: the chime is heard in the announcement's place.
      return { voice: readFileSync(new URL('../../assets/ding.mp3', import.meta.url)).toString('base64') }
    },
    'GET takeout/navigator': ({ records }) => ({ items: records.navigators.rows }),

    'GET takeout/notifyList': ({ records, input }) => ({
      items: records.notifySettings.rows.filter((one) => one.audience === number(input.channel)),
    }),
    'GET takeout/notify': ({ records, input }) => ({ item: records.notifySettings.get(input.notify_id) }),
  },
  forPlatform: {
    'PUT config/paymentConfigList': (call) => {
      const sent = many(call.input.items) as { id: number; status: number }[]
      call.platform.settings.set('config/paymentConfigList', {
        ...switches(call),
        ...Object.fromEntries(sent.map(({ id, status }) => [id, status])),
      })
    },
    'POST takeout/navigator': save('navigators'),
    'PUT takeout/navigator': save('navigators'),
    'DELETE takeout/navigator': remove('navigators'),
    'PUT takeout/notify': save('notifySettings'),
  },
}
