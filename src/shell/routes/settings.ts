/*
 * Builds the settings menus for the takeout and store sections by nesting page and group calls
 * inside takeoutMenu and storeMenu. A call's first argument is its own path segment, so banner
 * inside page inside /takeout/config stands for /takeout/config/page/banner. Rights are listed as
 * roles at menu, group and page level, and the printing page takes its list from anyRightTo.
 * Several screens serve more than one entry, and those entries are told apart by an explicit name
 * and, where the screen has variants, by props.
 */
import { anyRightTo } from './rights'
import { group, page, storeMenu, takeoutMenu } from './rows'

/**
 * NotifyConfigList backs four pages that differ in name, right and audience: memberNotify passes
 * member, while systemNotify passes system and asks for admin. SurchargeBatchConfig is shared the
 * same way, with kind service or tip. A new entry on a shared screen therefore needs its own name
 * as well as its props. The config group redirects out of this tree to
 * /takeout/delivery/config/index, a path declared in takeoutRoutes, so moving that route means
 * changing this string too. The hidden pay pages stay declared with a path, a name and roles.
 */
export const takeoutSettings = takeoutMenu(
  '/takeout/config',
  { name: 'TakeoutConfig', title: '设置', icon: 'setting', roles: ['GetTakeoutBaseConfig'] },
  [
    page('base', 'TakeoutBaseConfig', '基础设置', { roles: ['GetTakeoutBaseConfig'] }),
    group('page', { name: 'TakeoutPageConfig', title: '页面设置' }, [
      page('banner', 'TakeoutBannerList', '轮播图', { name: 'TakeoutPageBanner', roles: ['GetAllPageBannerList'] }),
      page('navigator', 'TakeoutPageNavigator', '导航栏', { roles: ['GetAllPageNavigatorList'] }),
      page('activityGoodsList', 'TakeoutPageActivityGoodsList', '活动商品推荐', {
        roles: ['GetBargainPriceGoodsList'],
      }),
    ]),
    group('order', { name: 'TakeoutOrderConfig', title: '流程设置', roles: ['GetTakeoutOrderConfig'] }, [
      page('index', 'TakeoutOrderConfigIndex', '基础设置', { roles: ['GetTakeoutOrderConfig'] }),
      page('merchantPermission', 'TakeoutOrderConfigMerchant', '区域商户', { roles: ['GetTakeoutOrderConfig'] }),
      page('delivery', 'DispatchSettings', '区域配送', {
        name: 'TakeoutOrderConfigDelivery',
        roles: ['GetTakeoutOrderConfig'],
      }),
    ]),
    group('notify', { name: 'TakeoutNotify', title: '通知设置', roles: ['NotifyConfig'] }, [
      page('messageNotify', 'TakeoutMessageNotify', '自定义通知'),
      page('audioNotify', 'TakeoutAudioNotify', '铃声设置', { roles: ['GetTakeoutAudioConfig'] }),
      page('memberNotify', 'NotifyConfigList', '用户通知', {
        name: 'TakeoutMemberNotify',
        roles: ['GetNotifyList'],
        props: { audience: 'member' },
      }),
      page('merchantNotify', 'NotifyConfigList', '商户通知', {
        name: 'TakeoutMerchantNotify',
        roles: ['GetNotifyList'],
        props: { audience: 'merchant' },
      }),
      page('deliveryNotify', 'NotifyConfigList', '配送通知', {
        name: 'TakeoutDeliveryNotify',
        roles: ['GetNotifyList'],
        props: { audience: 'delivery' },
      }),
      page('systemNotify', 'NotifyConfigList', '系统通知', {
        name: 'TakeoutSystemNotify',
        roles: ['admin'],
        props: { audience: 'system' },
      }),
    ]),
    page('axn', 'PrivacyNumber', '隐私保护', { roles: ['GetAxnConfig', 'UpdateAxnConfig'] }),
    group('pay', { name: 'TakeoutPayConfig', title: '支付设置', roles: ['GetPaymentConfig'] }, [
      page('config', 'PayConfigForm', '支付设置', {
        name: 'TakeoutPayNotify',
        roles: ['admin'],
        help: { SYS: '/docs/payment-settings' },
      }),
      page('receivers', 'PayReceiverList', '分账接收方', {
        name: 'TakeoutPayReceivers',
        roles: ['admin'],
        hidden: true,
      }),
      page('special', 'SuixingPaySpecial', '随行付特殊申请', { roles: ['admin'], hidden: true }),
      page('index', 'TakeoutPayIndex', '支付配置', { roles: ['admin'] }),
      page('withdraw', 'TakeoutWithdrawPay', '提现配置', { roles: ['admin'] }),
    ]),
    group('advertise', { name: 'TakeoutAdvertise', title: '广告设置' }, [
      page('list', 'AdvertiseList', '广告设置', { name: 'TakeoutAdvertiseConfig', roles: ['GetAdvertiseList'] }),
    ]),
    page('share', 'TakeoutShareConfig', '分享设置', { roles: ['GetTakeoutShareConfig'] }),
    page('auth', 'AuthenticationConfig', '授权设置', { roles: ['admin'] }),
    group('merchant', { name: 'TakeoutMerchantConfig', title: '商户批量设置' }, [
      page('delivery', 'TakeoutMerchantDelivery', '配送设置', { roles: ['GetTakeoutDeliveryConfig'] }),
      page('takeout', 'TakeoutDeliveryTakeoutConfig', '外卖设置', { roles: ['GetTakeoutConfig'] }),
      page('store', 'TakeoutMerchantStoreConfig', '店内设置', {
        roles: ['GetMerchantStoreConfigByAdmin'],
        keys: ['store'],
      }),
      page('percent', 'TakeoutMerchantPercent', '服务抽成', { roles: ['GetTakeoutSettleConfig'] }),
      page('withdraw', 'TakeoutMerchantWithdrawConfig', '提现设置', { roles: ['GetTakeoutMerchantWithdrawConfig'] }),
    ]),
    group('config', { name: 'TakeoutDeliveryConfig', title: '配送设置', redirect: '/takeout/delivery/config/index' }, [
      page('style', 'TakeoutDeliveryConfigBasic', '基础设置'),
      page('index', 'TakeoutDeliveryConfigIndex', '骑手批量设置'),
    ]),
    page('surchargeList', 'SurchargeBatchConfig', '附加服务设置', {
      name: 'TakeoutMerchantSurchargeConfigList',
      props: { kind: 'service' },
    }),
    page('surchargeTipList', 'SurchargeBatchConfig', '附加小费设置', {
      name: 'TakeoutMerchantSurchargeTipConfigList',
      props: { kind: 'tip' },
    }),
    page('printer', 'Printer', '打印模板', { roles: anyRightTo.printing, noCache: true }),
    page('box', 'DeliveryBoxConfig', '取货柜设置', { roles: ['UpdateDeliveryBoxConfig'] }),
  ],
)

/**
 * Each screen here is also used by takeoutSettings, so each page passes a Store-prefixed name to
 * keep the two entries distinct: SuixingPaySpecial goes without a name there but becomes
 * StoreSuixingPaySpecial here. Rights narrow on the way down, from GetStoreBaseConfig on the menu
 * to GetPaymentConfig on the pay group and admin on its pages. The help link is keyed by SYS, the
 * same value that forPlatform compares with an account's source.
 */
export const storeSettings = storeMenu(
  '/store/config',
  { name: 'StoreConfig', title: '设置', icon: 'setting', roles: ['GetStoreBaseConfig'] },
  [
    page('base', 'TakeoutBaseConfig', '基础设置', { name: 'StoreBaseConfig', roles: ['GetStoreBaseConfig'] }),
    group('pay', { name: 'StorePayConfig', title: '支付设置', roles: ['GetPaymentConfig'] }, [
      page('config', 'PayConfigForm', '支付设置', {
        name: 'StorePayNotify',
        roles: ['admin'],
        help: { SYS: '/docs/payment-settings' },
      }),
      page('receivers', 'PayReceiverList', '分账接收方', { name: 'StorePayReceivers', roles: ['admin'], hidden: true }),
      page('special', 'SuixingPaySpecial', '随行付特殊申请', {
        name: 'StoreSuixingPaySpecial',
        roles: ['admin'],
        hidden: true,
      }),
    ]),
  ],
)
