/*
 * Builds the `/takeout/app` menu, in which each app is a group of pages under its own key. The
 * builders stack: `appPages` makes the group and stamps `app` on its pages, `clientApp` adds the
 * admin restriction, and the three builders that take a side fill in paths, names and titles for
 * one client. Apps that do not come in three sides call `clientApp` or `appPages` directly.
 * Everything runs once, at import, and yields plain route records.
 */
import { anyRightTo } from './rights'
import { group, page, shortcut, takeoutMenu } from './rows'
import type { RouteRecord } from './types'

type Side = 'user' | 'merchant' | 'delivery'

/** The pages of one app, at its key. The menu shows only pages with the `app` of the open one. */
const appPages = (key: string, title: string, pages: RouteRecord[], app = key) =>
  group(
    key,
    { title, app, keys: [key], alwaysShow: true },
    pages.map((route) => ({ ...route, meta: { ...route.meta, app } })),
  )

/** A client's keys and builds are the platform's alone. */
function clientApp(key: string, title: string, pages: RouteRecord[], app = key): RouteRecord {
  const route = appPages(key, title, pages, app)
  // The restriction lands on the group and leaves the pages' own meta alone. Both spreads matter:
  // without the inner one the group would lose its `title`, `app`, `keys` and `alwaysShow`.
  return { ...route, meta: { ...route.meta, roles: ['admin'] } }
}

/**
 * These words become part of route names, so changing one renames routes: `user` gives
 * `TakeoutAppUserBaseConfig`.
 */
const sideNames = { user: 'User', merchant: 'Merchant', delivery: 'Delivery' }
/** A page's title names its client: the forms look alike, and only the title tells their tabs apart. */
const sideTitles = { user: '用户端', merchant: '商户端', delivery: '配送端' }

/**
 * The same three screens serve each side and learn which one from `props.side`; the side in the
 * name keeps the routes apart. For `delivery` the key is `takeout_app_delivery` and the push page
 * is named `TakeoutDeliveryPushConfig`, without the `App` that the other two names contain.
 */
const nativeApp = (side: Side, title: string) =>
  clientApp(`takeout_app_${side}`, title, [
    page('base', 'NativeAppConfig', `${sideTitles[side]}打包`, {
      name: `TakeoutApp${sideNames[side]}BaseConfig`,
      props: { side },
    }),
    page('version', 'AppVersionList', `${sideTitles[side]}版本`, {
      name: `TakeoutApp${sideNames[side]}VersionList`,
      props: { side },
    }),
    page('push', 'AppPushConfig', `${sideTitles[side]}推送`, {
      name: `Takeout${sideNames[side]}PushConfig`,
      props: { side },
    }),
  ])

function webClient(side: Side, title: string) {
  const name = `TakeoutH5${sideNames[side]}BaseConfig`
  // The last argument parts `app` from the key. For `user`, path and `keys` hold
  // `takeout_h5_user`, but the group and its page get `app: 'user'`.
  return clientApp(
    `takeout_h5_${side}`,
    title,
    [page('base', 'TakeoutH5BaseConfig', `${sideTitles[side]}发布`, { name, props: { side } })],
    side,
  )
}

/**
 * With no fourth argument `app` falls back to the key, so the merchant program has
 * `takeout_mp_wx_merchant` for both.
 */
const wechatProgram = (side: Side, title: string) =>
  clientApp(`takeout_mp_wx_${side}`, title, [
    page('base', 'MpWxConfig', `${sideTitles[side]}设置`, {
      name: `TakeoutMpWx${sideNames[side]}BaseConfig`,
      props: { side },
    }),
  ])

/**
 * Groups made by `appPages` directly have no `roles` of their own, so each page in them states its
 * right; a page added there needs one too. The station shortcut leads into the delivery menu, and
 * its address must follow any change of path there.
 */
export const takeoutApps = takeoutMenu('/takeout/app', { title: 'APP', icon: 'app' }, [
  page('list', 'AppList', '应用中心', { subHidden: true }),

  nativeApp('user', '用户端APP'),
  nativeApp('merchant', '商户端APP'),
  nativeApp('delivery', '配送端APP'),
  webClient('user', '用户端H5'),
  webClient('merchant', '商户端H5'),
  webClient('delivery', '配送端H5'),
  wechatProgram('user', '用户端小程序'),
  wechatProgram('merchant', '商户端小程序'),
  wechatProgram('delivery', '配送端小程序'),
  clientApp('takeout_h5_wx_user', '微信公众号', [
    page('base', 'TakeoutWxUserBaseConfig', '公众号设置'),
    page('menu', 'WxMenu', '自定义菜单'),
  ]),
  clientApp('takeout_mp_ali_user', '支付宝小程序', [
    page('base', 'TakeoutAliUserBaseConfig', '支付宝设置'),
    page('open', 'TakeoutAliOpenBaseConfig', '第三方应用'),
  ]),
  clientApp('takeout_mp_tt_user', '抖音小程序', [
    page('base', 'ShortVideoConfig', '抖音设置', { name: 'TakeoutTtUserBaseConfig', props: { platform: 'tt' } }),
  ]),
  clientApp('takeout_mp_ks_user', '快手小程序', [
    page('base', 'ShortVideoConfig', '快手设置', { name: 'TakeoutKsUserBaseConfig', props: { platform: 'ks' } }),
  ]),
  clientApp('takeout_mp_qq_user', 'QQ小程序', [page('base', 'TakeoutQQUserBaseConfig', 'QQ设置')]),
  clientApp('takeout_mag_user', '马甲APP', [page('base', 'TakeoutMagUserBaseConfig', '马甲设置')]),
  clientApp('takeout_dingtalk_user', '钉钉微应用', [page('base', 'DingTalkBaseConfig', '钉钉设置')]),

  appPages('takeout_diy', '页面装修', [
    page('pages', 'DiyPageList', '页面列表', { roles: ['DeleteDiyPages'] }),
    page('posters', 'PosterList', '超级海报', { roles: ['DeleteDiyPages'] }),
    page('tabbar', 'Tabbar', '底部导航', { roles: ['GetTakeoutBaseConfig'], noCache: true }),
    page('theme', 'AppThemeConfig', '主题风格', { roles: ['admin'], noCache: true }),
    page('assets', 'TakeoutDiyAssets', '静态素材', { roles: ['admin'] }),
  ]),
  appPages('takeout_scene', '场景设计', [page('pages', 'ScenePageList', '场景列表', { roles: ['DeleteDiyPages'] })]),
  appPages('takeout_transfer_station', '中转站', [
    page('base', 'StationConfig', '基础设置', { name: 'TakeoutTransferStationBase', roles: ['UpdateHubConfig'] }),
    shortcut('list', '/takeout/delivery/station/list', { title: '中转站列表', roles: anyRightTo.stations }),
  ]),
  appPages('takeout_combo_purchase', '商圈店', [
    page('base', 'StationConfig', '基础设置', {
      name: 'TakeoutComboPurchaseBase',
      roles: ['UpdateHubConfig'],
      props: { mode: 'district' },
    }),
  ]),
  appPages('takeout_vip', '超级会员', [
    page('base', 'VipSetting', '会员设置', { roles: anyRightTo.superMembers }),
    page('orderList', 'VipOrderList', '购买记录', { roles: anyRightTo.superMembers }),
    page('addHistory', 'VipOrderList', '加量包记录', {
      name: 'TakeoutVipAddHistory',
      roles: anyRightTo.superMembers,
      props: { addOns: true },
    }),
  ]),
  appPages('takeout_recommend', '付费推广', [
    page('types', 'PromotionTypeConfig', '产品中心', { roles: ['UpdatePromotion'] }),
    page('products', 'PromotionProductList', '批量抽成', { roles: ['admin'] }),
    page('logList', 'PromotionLogList', '推广账单', {
      name: 'TakeoutPromotionLogList',
      roles: anyRightTo.promotion,
    }),
  ]),
  appPages('short_link', '链接/活码', [page('list', 'Links', '链接/活码管理', { roles: anyRightTo.links })]),
])
