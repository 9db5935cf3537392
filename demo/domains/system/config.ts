import { readFile } from 'node:fs/promises'
import type { TodoItem } from '@/api/ConfigApi'
import { TodoStatus } from '@/api/codes/system'
import {
  many,
  now,
  number,
  page,
  Refusal,
  keptSettings,
  settings,
  Table,
  text,
  withoutSignIn,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import { storageOf } from '../../storage'
import { logOperation } from './accounts'

/** Without a shop it concerns the whole side. */
type Todo = TodoItem & { source: Call['source']; merchant_id?: number }
declare module '../../platform' {
  interface Records {
    todos: Table<Todo>
  }
}

const system = settings('baseConfig', {
  sys_title: 'Lumaro外卖',
  sys_icon: '/logo.svg',
  sys_front_logo: 'assets/ui/logo.svg',
  sys_base_copyright: '© 2026 Lumaro外卖',
  sys_icp: '云ICP备20260001号-1',
  sys_internet_register: '云B2-20260001',
  sys_gw: '云公网安备53090002000001号',
  sys_food: '云食网备20260001号',
  help_sys: '',
  help_agent: '',
  help_merchant: '',
  amap_key: '',
  amap_code: '',
  score_label: '积分',
  balance_label: '余额',
  sys_login_video: 'assets/ui/login.mp4',
  sys_login_poster: '/login-poster.webp',
  sys_merchant_poster: 'assets/ui/merchant.png',
  sys_agent_poster: 'assets/ui/agent.png',
})

const ofPlatform = keptSettings({
  'config/device': { feie_user: 'printer@lumaro.example', feie_user_key: 'demo-feie-key' },
  'config/sms': {
    id: 6,
    code_template: '您的验证码是${code}，五分钟内有效。',
    kovra_mch_id: '100086',
    kovra_sms_id: 'DEMO-SMS-ACCOUNT-01',
    kovra_sms_key: '0'.repeat(32),
    kovra_msms_id: '',
    kovra_msms_key: '',
    kovra_vms_id: 'DEMO-VMS-ACCOUNT-01',
    kovra_vms_key: '0'.repeat(32),
  },
  'config/deliveryStyle': {
    platform_title: '平台专送',
    platform_bg_color: 'linear-gradient(45deg, #FEAD00, #FED000)',
    platform_color: '#333333',
    team_title: '聚合配送',
    team_bg_color: '#1d66d1',
    team_color: '#ffffff',
    merchant_title: '商家自送',
    merchant_bg_color: '#13ce66',
    merchant_color: '#ffffff',
    fee_percent: 100,
    fee_min: 3,
    fee_max: 20,
  },
  'config/qxConfig': { is_auth: 2, app_id: '', app_secret: '' },
})
/** Each area takes and dispatches its orders by its own. */
const ofArea = keptSettings(
  {
    'config/order': { disable_delivery_merchant: 20, is_merchant_member_balance: 1 },
    'config/merchantPermission': {
      is_forbid_alter_merchant_info: 2,
      allow_alter_merchant_info_items: [],
      is_forbid_alter_goods: 2,
      is_forbid_alter_goods_items: [],
      is_forbid_alter_goods_type: 2,
      is_forbid_delete_goods_type: 2,
      is_forbid_alter_attach_fee: 2,
      is_forbid_add_activity: 2,
      hide_pending_amount: 2,
      is_transfer_balance: 1,
    },
    'config/deliveryOrder': {
      dispatch_order: 1,
      dispatch_max_num: 3,
      dispatch_time: 2,
      dispatch_reject_order: 2,
      mandatory_dispatch: 2,
      grab_order: 1,
      grab_order_look: 1,
      is_floor: 2,
    },
  },
  'area',
)
const privateNumbers = keptSettings({
  'config/axn': {
    types: 1,
    access_key_id: 'demo-access-key',
    access_key_secret: '',
    pool_key: 'FC100000000001',
    is_recording_enabled: 2,
  },
})

const ownTodos = ({ records, source, merchantId }: Call) =>
  records.todos.rows.filter((row) => row.source === source && (!row.merchant_id || row.merchant_id === merchantId))

const assetPaths = [
  'assets/ui/emptyPic.png',
  'assets/ui/emptyImage.png',
  'assets/ui/merchant.png',
  'assets/ui/shop.png',
  'assets/map/deliverer.png',
  'assets/map/location.png',
  'assets/takeout/vip.png',
  'assets/takeout/redBg.png',
  'assets/takeout/point.png',
  'assets/takeout/pay-success.png',
  'assets/activity/coupon.png',
]
const replaced = ({ platform }: Call) => platform.settings.get('assets') ?? {}
const setReplaced = (call: Call, is: boolean) => {
  const path = text(call.input.path)
  call.platform.settings.set('assets', { ...replaced(call), [path]: is })
  return { path }
}

export const config: Domain = {
  seed(records) {
    const todo = (
      source: Call['source'],
      level: number,
      hoursAgo: number,
      title: string,
      desc: string,
      solution: string,
      status = 0,
    ) => ({
      source,
      level,
      status,
      title,
      desc: `<p>${desc}</p>`,
      solution,
      thumb: '',
      created_at: now() - hoursAgo * 3600,
      updated_at: now() - hoursAgo * 3600,
    })
    records.todos = new Table<Todo>([
      todo(
        'SYS',
        4,
        2,
        '短信余额不足，请及时充值',
        '短信账户余额低于 50 元，余额用尽后验证码将无法发出。',
        '请在 系统设置 - 短信/语音服务 中充值。\n计费说明：https://help.example.com/sms',
      ),
      todo(
        'SYS',
        3,
        9,
        '有商户等待入驻审核',
        '三家商户提交了入驻申请，已等待超过一天。',
        '请在 商户入驻 - 入驻列表 中处理。',
      ),
      todo(
        'SYS',
        2,
        30,
        '接口证书即将过期',
        '接口域名的证书将在 20 天后到期。',
        '请在 系统信息 - 域名管理 中查看。',
        1,
      ),
      todo('SYS', 4, 1, '云打印机连接异常', '两台云打印机已离线超过一小时。', '请联系商户检查电源和网络。'),
      todo('SYS', 0, 44, '请完善分享设置', '还没有设置分享标题和图片。', '', 1),
      todo('SYS', 1, 52, '新版本可以更新', '外卖模块有新版本可用。', '请在 系统信息 中更新。', 2),
      todo(
        'AGENT',
        3,
        5,
        '晚高峰运力紧张',
        '青禾城东昨日 18 点至 19 点有 12 单配送超时。',
        '建议为该时段安排更多骑手。',
      ),
      todo('AGENT', 2, 26, '提现申请已处理', '您上周提交的提现申请已到账。', '可在 账单 中查看。', 2),
      ...[
        todo('MERCHANT', 3, 1, '有商品已售罄', '售罄商品不会展示给顾客。', '请在 商品管理 中补充库存。'),
        todo('MERCHANT', 2, 8, '有新评价待回复', '及时回复评价有助于提升店铺评分。', '请在 评价 中回复顾客。'),
        todo('MERCHANT', 1, 40, '健康证即将到期', '店员周雨桐的健康证将在 30 天后到期。', '请提醒店员更新。', 1),
      ].map((one) => ({ ...one, merchant_id: 1 })),
    ])
  },
  alsoWithoutShop: {
    'GET config/baseConfig': withoutSignIn((call) => {
      const stored = (key: string) => call.platform.settings.get(key)
      const { item: sys } = system.read(call) as { item: Fields }
      return {
        sys,
        storage: { id: 0, url: `${call.platform.origin}/storage`, bucket: '', ...stored('config/storage') },
        audio: {
          merchant_new_order: '',
          merchant_accept: '',
          merchant_reminder: '',
          merchant_refund: '',
          ...stored('takeout/audioConfig'),
        },
        layout: { markDeliverer: '', markUser: '', markMerchant: '', ...stored('diy/diyLayout') },
      }
    }),
    'GET config/domain': ({ platform }) => {
      const { hostname } = new URL(platform.origin)
      const entry = (age: number, left: number, CDN = '') => ({
        domain: hostname,
        CDN,
        CNAME: CDN && 'zur.lumaro.cdn.example',
        notBefore: now() - age * 86400,
        notAfter: now() + left * 86400,
        issuer: { CommonName: 'Demo Town CA' },
      })
      return {
        apiURL: platform.origin,
        appURL: `${platform.origin}/app`,
        data: { api: entry(345, 20), admin: entry(355, 10, '青禾云加速'), h5: entry(30, 60) },
      }
    },
    'GET config/todo': (call) => {
      const { status, ...query } = call.input
      return page(
        ownTodos(call)
          // Without a status only the open ones are listed.
          .filter((row) => status !== undefined || row.status !== TodoStatus.handled)
          .sort((a, b) => b.created_at - a.created_at),
        { ...query, status: number(status) === -1 ? '' : status },
      )
    },
    'PUT config/todo': (call) => {
      const ids = many(call.input.ids ?? call.input.id).map(number)
      const changed = ownTodos(call).filter(({ id }) => ids.includes(id))
      for (const todo of changed) Object.assign(todo, { status: number(call.input.status), updated_at: now() })
      return { item: changed[0] }
    },
  },
  forEverybody: ofArea.reads,
  forAgentsAndPlatform: {
    ...ofPlatform.reads,
    ...ofPlatform.writes,
    ...ofArea.writes,
    'PUT config/baseConfig': system.write,
    'GET config/storage': ({ platform }) => ({
      item: { id: 0, url: `${platform.origin}/storage`, bucket: '', ...platform.settings.get('config/storage') },
    }),
    'PUT config/storage': settings('config/storage').write,

    'GET config/buckets': ({ input }) => ({ items: input.AK && input.SK ? ['lumaro-demo', 'lumaro-static'] : [] }),
    'GET config/assets': (call) => ({
      assets: { ...Object.fromEntries(assetPaths.map((path) => [path, false])), ...replaced(call) },
    }),
  },
  forPlatform: {
    ...privateNumbers.reads,
    ...privateNumbers.writes,
    'DELETE config/cache': (call) => {
      logOperation(call, '清理缓存')
    },
    'POST config/assets': async (call) => {
      const { path, file } = call.input
      if (!(file instanceof Blob) || !assetPaths.includes(text(path))) throw new Refusal('请选择要替换的图片')
      const replacement = {
        type: /^image\/(png|jpeg|gif|webp)$/.test(file.type) ? file.type : 'application/octet-stream',
        body: Buffer.from(await file.arrayBuffer()),
      }
      const builtIn = { type: 'image/png', body: await readFile(new URL(`../../${text(path)}`, import.meta.url)) }
      storageOf(call.platform)
        .files.set(text(path).replace('assets/', 'zozadize/assets/def/'), builtIn)
        .set(`zozadize/${text(path)}`, replacement)
        .set(text(path), replacement)
      return setReplaced(call, true)
    },
    'DELETE config/assets': (call) => {
      for (const folder of ['', 'zozadize/']) storageOf(call.platform).files.delete(folder + text(call.input.path))
      return setReplaced(call, false)
    },
  },
}
