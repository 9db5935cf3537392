import type { AppVersion } from '@/api/ModApi'
import { Flag } from '@/api/codes/flag'
import { list, now, remove, save, Table, withoutSignIn, type Call, type Domain } from '../../kit'

declare module '../../platform' {
  interface Records {
    appVersions: Table<AppVersion>
  }
}

const version = '3.6.2'
export const modules = [
  { id: 1, keys: 'sys', title: '主系统', description: '用户、内容、权限与系统设置' },
  { id: 2, keys: 'takeout', title: '外卖', description: '订单、商户、骑手与营销' },
  { id: 3, keys: 'store', title: '店内', description: '点餐、收银、排队与桌台' },
  { id: 4, keys: 'agent', title: '代理', description: '区域代理与代理结算' },
  { id: 5, keys: 'scrm', title: 'SCRM', description: '推广员、客户群与客服' },
  { id: 6, keys: 'sv', title: 'Sorvina', description: '聚合配送与开放应用' },
  { id: 7, keys: 'im', title: '消息', description: '会话、知识库与智能客服' },
].map((one) => ({ ...one, version, thumb: `assets/app/${one.keys}.png` }))

const client = (keys: string, title: string, channel: number, description: string, cd_key = '') => ({
  keys,
  title,
  channel,
  description,
  types: 1,
  cd_key,
})
const addOn = (keys: string, title: string, types: number, description: string) => ({
  keys,
  title,
  channel: 0,
  description,
  types,
  cd_key: '',
})

/** Types: 1 client apps, 2 operations, 3 marketing, 4 tools. */
const apps = [
  client('takeout_app_user', '用户端', 4, 'APP'),
  client('takeout_h5_user', '用户端', 3, 'H5'),
  client('takeout_h5_wx_user', '用户端', 1, '微信公众号', 'wx53090000demo01'),
  client('takeout_mp_wx_user', '用户端', 2, '微信小程序', 'wx53090000demo02'),
  client('takeout_mp_ali_user', '用户端', 8, '支付宝小程序', '2021000000000001'),
  client('takeout_mp_tt_user', '用户端', 9, '抖音小程序', 'tt53090000demo03'),
  client('takeout_mp_ks_user', '用户端', 10, '快手小程序', 'ks53090000demo04'),
  client('takeout_mp_qq_user', '用户端', 6, 'QQ小程序', '1100000001'),
  client('takeout_app_merchant', '商户端', 4, 'APP'),
  client('takeout_h5_merchant', '商户端', 3, 'H5'),
  client('takeout_mp_wx_merchant', '商户端', 2, '微信小程序', 'wx53090000demo05'),
  client('takeout_app_delivery', '配送端', 4, 'APP'),
  client('takeout_h5_delivery', '配送端', 3, 'H5'),
  client('takeout_mp_wx_delivery', '配送端', 2, '微信小程序', 'wx53090000demo06'),
  addOn('takeout_diy', '页面装修', 4, '拖拽设计首页、活动页与海报'),
  addOn('takeout_scene', '场景设计', 4, '互动场景与活动页面'),
  addOn('takeout_transfer_station', '中转站', 2, '校园与园区接力配送'),
  addOn('takeout_vip', '超级会员', 3, '付费会员与专属红包'),
  addOn('takeout_recommend', '智能推荐', 3, '推荐位与竞价推广'),
  addOn('takeout_combo_purchase', '商圈店', 2, '商圈内多店合并下单'),
  client('mag_app', '用户端', 7, '马甲APP'),
  client('ding_talk', '用户端', 5, '钉钉微应用'),
].map((one, at) => ({ id: at + 1, ...one, version, thumb: `assets/app/${one.keys.replaceAll('_', '-')}.png` }))

const forAgents = [
  'takeout_mp_wx_merchant',
  'takeout_diy',
  'takeout_scene',
  'takeout_transfer_station',
  'takeout_vip',
  'takeout_recommend',
  'takeout_combo_purchase',
]
const forShops = [
  'takeout_mp_wx_merchant',
  'takeout_mp_ks_user',
  'takeout_diy',
  'takeout_scene',
  'takeout_vip',
  'takeout_recommend',
  'takeout_combo_purchase',
]

/** An agent has what his area uses, a shop what it was opened for; both can chat. */
function modulesFor({ source, areaId, merchantId, records }: Call) {
  if (source === 'SYS') return modules
  const shop = records.merchants.find(merchantId)
  const area = records.areas.find(source === 'AGENT' ? areaId : shop?.area_id)
  const open = modules.filter(({ id }) => (area ? area.mod : [2, 3, 5]).includes(id)).map(({ keys }) => keys)
  const keys =
    source === 'AGENT' ? ['agent', 'im', ...open] : ['im', ...open.filter((key) => key !== 'store' || shop?.id !== 3)]
  return modules.filter((one) => keys.includes(one.keys))
}

export const mod: Domain = {
  seed(records) {
    const notes = ['修复已知问题，提升稳定性', '新增订单备注快捷短语', '优化首页加载速度']
    records.appVersions = new Table(
      ['user', 'merchant', 'delivery'].flatMap((channel, side) =>
        notes.map((desc, at) => ({
          id: side * 10 + at + 1,
          keys: `takeout_app_${channel}`,
          version: `3.${at + 4}.0`,
          desc,
          android_url: `https://download.example.com/${channel}-3.${at + 4}.0.apk`,
          ios_url: side ? '' : 'https://apps.example.com/lumaro',
          release: at < 2 ? Flag.on : Flag.off,
          forcibly: Flag.off,
          updated_at: now() - (3 - at) * 40 * 86400,
        })),
      ),
    )
  },
  alsoWithoutShop: {
    'GET mod/modList': withoutSignIn((call) => {
      const installed = call.platform.settings.get('installation')?.version ?? version
      return { items: modulesFor(call).map((one) => ({ ...one, version: installed })) }
    }),
    'GET mod/modAppList': withoutSignIn(({ source }) => ({
      items:
        source === 'SYS' ? apps : apps.filter(({ keys }) => (source === 'AGENT' ? forAgents : forShops).includes(keys)),
    })),
  },
  forAgentsAndPlatform: {
    'GET mod/appVersionList': list('appVersions', { newestFirst: true }),
    'GET mod/appCurVersion': ({ records, input }) => ({
      item: records.appVersions.rows.filter((one) => one.keys === input.keys && one.release === Flag.on).at(-1),
    }),
  },
  forPlatform: {
    'POST mod/appVersion': save('appVersions', () => ({ release: Flag.off })),
    'PUT mod/appVersion': save('appVersions'),
    'DELETE mod/appVersion': remove('appVersions'),
  },
}
