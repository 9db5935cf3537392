/*
 * Declares two menus of the shop console as data: the home page under `/business` and the settings
 * under `/business/config`. The helpers from `./rows` nest the entries: a menu holds groups and
 * pages, and a page pairs a path with a component name and a title. Rights stand beside the entry
 * they concern, as `roles`, `keys` or `types`, on a whole group or on a single page.
 */
import { shopRiders } from './riders'
import { anyRightTo } from './rights'
import { group, openedFrom, page, shopMenu, shortcut } from './rows'

/**
 * The single page names no roles or keys, so nothing in this entry itself narrows who sees it.
 */
export const shopHome = shopMenu('/business', { title: '概况', icon: 'computer' }, [
  page('index', 'BusinessIndex', '首页'),
])

/**
 * Some addresses are written out in full and must follow the nesting:
 * `/business/config/clerk/list` is this menu's base, the group `clerk` and its page `list`, so
 * renaming one part means changing `openedFrom` too. The same holds for the shortcut to
 * `surcharge/service`. `MerchantSurchargeList` serves two pages, told apart by their own `name`
 * and by the `kind` prop.
 */
export const shopSettings = shopMenu('/business/config', { title: '设置', icon: 'setting' }, [
  group('index', { title: '店铺设置', roles: anyRightTo.ownShop }, [
    page('baseConfig', 'MerchantBaseConfig', '基础信息'),
    page('entrance', 'MerchantEntrance', '链接与二维码'),
    page('chain', 'TakeoutMerchantChain', '连锁门店', { roles: ['GetMerchantChain'] }),
    page('webview', 'TakeoutMpWebviewBaseConfig', '独立小程序'),
  ]),
  group('pageConfig', { title: '店铺装修', roles: anyRightTo.ownShop }, [
    page('index', 'ShopDecoration', '装修中心'),
    page('style', 'MerchantStyle', '店铺风格'),
    page('diy', 'DiyPageList', '首页装修', {
      name: 'BusinessDiyPageList',
      roles: ['DeleteDiyPages'],
      keys: ['takeout_diy'],
    }),
    page('posters', 'PosterList', '超级海报', {
      name: 'BusinessPosterList',
      roles: ['DeleteDiyPages'],
      keys: ['takeout_diy'],
    }),
    page('scene', 'ScenePageList', '场景设计', {
      name: 'BusinessScenePageList',
      roles: ['DeleteDiyPages'],
      keys: ['takeout_scene'],
    }),
    page('banner', 'TakeoutBannerList', '轮播/相册', { props: { withType: true } }),
  ]),
  page('inform/list', 'MerchantInformList', '公告管理', { roles: anyRightTo.ownShop, types: 1 }),
  group('clerk', { title: '店员管理', roles: ['SelectClerkList'] }, [
    page('list', 'MerchantClerkList', '店员列表'),
    page('entrance', 'ClerkEntrance', '店员入口'),
    ...openedFrom('/business/config/clerk/list', [
      page('edit', 'ClerkEdit', '编辑店员', {
        name: 'BusinessClerkEdit',
        roles: ['AddMerchantClerk', 'UpdateMerchantClerk'],
        noCache: true,
      }),
    ]),
  ]),
  shopRiders,
  group('surcharge', { title: '附加费用', roles: ['UpdateAttachFee'] }, [
    page('service', 'MerchantSurchargeList', '附加服务', {
      name: 'MerchantSurchargeServiceList',
      props: { kind: 'service' },
    }),
    page('tip', 'MerchantSurchargeList', '附加小费', { name: 'MerchantSurchargeTipList', props: { kind: 'tip' } }),
    shortcut('/takeout/config/merchant/surchargeList', '/business/config/surcharge/service'),
  ]),
  group('printer', { title: '打印与设备' }, [
    page('list', 'MerchantDeviceList', '云设备'),
    page('template', 'Printer', '打印模板', { name: 'BusinessPrinter', roles: anyRightTo.printing, noCache: true }),
  ]),
])
