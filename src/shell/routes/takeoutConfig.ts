/*
 * Declares the /takeout/config settings tree as one literal record whose children are either
 * single pages or NestedRouteView groups. Groups add a path segment and a title, and leaves name
 * the screen and usually the right it needs, so delivery inside merchant becomes
 * /takeout/config/merchant/delivery. A parent's redirect is written as a full path and is not
 * derived from its children, so it has to be edited together with the segment it points to. Rights
 * appear at several levels: the pay group lists GetPaymentConfig while the pages inside it list
 * admin.
 */
import type { RouteRecord } from './types'

/**
 * Opening /takeout/config lands on base, and the groups land on their first child, with one
 * exception: the config group redirects to /takeout/delivery/config/index, which belongs to
 * takeoutRoutes. Its own pages still have paths here, for example /takeout/config/config/style. A
 * segment called index is an ordinary path and not a default page: the order group redirects to
 * its index, but the pay group redirects to config, leaving /takeout/config/pay/index as a
 * separate page. The receivers and special pages are hidden but keep their admin role. The store
 * page under merchant is the only entry here with keys.
 */
export const takeoutConfigRoutes: RouteRecord[] = [
  {
    path: '/takeout/config', name: 'TakeoutConfig', frame: 'ModuleLayout', redirect: '/takeout/config/base', meta: { title: '设置', icon: 'setting', roles: ['GetTakeoutBaseConfig'], mod: 'takeout' },
    children: [
      { path: 'base', name: 'TakeoutBaseConfig', screen: 'TakeoutBaseConfig', meta: { title: '基础设置', roles: ['GetTakeoutBaseConfig'] } },
      {
        path: 'page', name: 'TakeoutPageConfig', frame: 'NestedRouteView', redirect: '/takeout/config/page/banner', meta: { title: '页面设置' },
        children: [
          { path: 'banner', name: 'TakeoutPageBanner', screen: 'TakeoutPageBanner', meta: { title: '轮播图', roles: ['GetAllPageBannerList'] } },
          { path: 'navigator', name: 'TakeoutPageNavigator', screen: 'TakeoutPageNavigator', meta: { title: '导航栏', roles: ['GetAllPageNavigatorList'] } },
          { path: 'activityGoodsList', name: 'TakeoutPageActivityGoodsList', screen: 'TakeoutPageActivityGoodsList', meta: { title: '活动商品推荐', roles: ['GetBargainPriceGoodsList'] } },
        ],
      },
      {
        path: 'order', name: 'TakeoutOrderConfig', frame: 'NestedRouteView', redirect: '/takeout/config/order/index', meta: { title: '流程设置', roles: ['GetTakeoutOrderConfig'] },
        children: [
          { path: 'index', name: 'TakeoutOrderConfigIndex', screen: 'TakeoutOrderConfigIndex', meta: { title: '基础设置', roles: ['GetTakeoutOrderConfig'] } },
          { path: 'merchantPermission', name: 'TakeoutOrderConfigMerchant', screen: 'TakeoutOrderConfigMerchant', meta: { title: '区域商户', roles: ['GetTakeoutOrderConfig'] } },
          { path: 'delivery', name: 'TakeoutOrderConfigDelivery', screen: 'DispatchSettings', meta: { title: '区域配送', roles: ['GetTakeoutOrderConfig'] } },
        ],
      },
      {
        path: 'notify', name: 'TakeoutNotify', frame: 'NestedRouteView', redirect: '/takeout/config/notify/messageNotify', meta: { title: '通知设置', roles: ['NotifyConfig'] },
        children: [
          { path: 'messageNotify', name: 'TakeoutMessageNotify', screen: 'TakeoutMessageNotify', meta: { title: '自定义通知' } },
          { path: 'audioNotify', name: 'TakeoutAudioNotify', screen: 'TakeoutAudioNotify', meta: { title: '铃声设置', roles: ['GetTakeoutAudioConfig'] } },
          { path: 'memberNotify', name: 'TakeoutMemberNotify', screen: 'TakeoutMemberNotify', meta: { title: '用户通知', roles: ['GetNotifyList'] } },
          { path: 'merchantNotify', name: 'TakeoutMerchantNotify', screen: 'TakeoutMerchantNotify', meta: { title: '商户通知', roles: ['GetNotifyList'] } },
          { path: 'deliveryNotify', name: 'TakeoutDeliveryNotify', screen: 'TakeoutDeliveryNotify', meta: { title: '配送通知', roles: ['GetNotifyList'] } },
          { path: 'systemNotify', name: 'TakeoutSystemNotify', screen: 'TakeoutSystemNotify', meta: { title: '系统通知', roles: ['admin'] } },
        ],
      },
      { path: 'axn', name: 'PrivacyNumber', screen: 'PrivacyNumber', meta: { title: '隐私保护', roles: ['GetAxnConfig', 'UpdateAxnConfig'] } },
      {
        path: 'pay', name: 'TakeoutPayConfig', frame: 'NestedRouteView', redirect: '/takeout/config/pay/config', meta: { title: '支付设置', roles: ['GetPaymentConfig'] },
        children: [
          { path: 'config', name: 'TakeoutPayNotify', screen: 'PayConfigForm', meta: { title: '支付设置', roles: ['admin'], help: { SYS: '/docs/payment-settings' } } },
          { path: 'receivers', name: 'TakeoutPayReceivers', screen: 'PayReceiverList', hidden: true, meta: { title: '分账接收方', roles: ['admin'] } },
          { path: 'special', name: 'SuixingPaySpecial', screen: 'SuixingPaySpecial', hidden: true, meta: { title: '随行付特殊申请', roles: ['admin'] } },
          { path: 'index', name: 'TakeoutPayIndex', screen: 'TakeoutPayIndex', meta: { title: '支付配置', roles: ['admin'] } },
          { path: 'withdraw', name: 'TakeoutWithdrawPay', screen: 'TakeoutWithdrawPay', meta: { title: '提现配置', roles: ['admin'] } },
        ],
      },
      {
        path: 'advertise', name: 'TakeoutAdvertise', frame: 'NestedRouteView', redirect: '/takeout/config/advertise/list', meta: { title: '广告设置' },
        children: [
          { path: 'list', name: 'TakeoutAdvertiseConfig', screen: 'AdvertiseList', meta: { title: '广告设置', roles: ['GetAdvertiseList'] } },
        ],
      },
      { path: 'share', name: 'TakeoutShareConfig', screen: 'TakeoutShareConfig', meta: { title: '分享设置', roles: ['GetTakeoutShareConfig'] } },
      { path: 'auth', name: 'AuthenticationConfig', screen: 'AuthenticationConfig', meta: { title: '授权设置', roles: ['admin'] } },
      {
        path: 'merchant', name: 'TakeoutMerchantConfig', frame: 'NestedRouteView', redirect: '/takeout/config/merchant/delivery', meta: { title: '商户批量设置' },
        children: [
          { path: 'delivery', name: 'TakeoutMerchantDelivery', screen: 'TakeoutMerchantDelivery', meta: { title: '配送设置', roles: ['GetTakeoutDeliveryConfig'] } },
          { path: 'takeout', name: 'TakeoutDeliveryTakeoutConfig', screen: 'TakeoutDeliveryTakeoutConfig', meta: { title: '外卖设置', roles: ['GetTakeoutConfig'] } },
          { path: 'store', name: 'TakeoutMerchantStoreConfig', screen: 'TakeoutMerchantStoreConfig', meta: { title: '店内设置', roles: ['GetMerchantStoreConfigByAdmin'], keys: ['store'] } },
          { path: 'percent', name: 'TakeoutMerchantPercent', screen: 'TakeoutMerchantPercent', meta: { title: '服务抽成', roles: ['GetTakeoutSettleConfig'] } },
          { path: 'withdraw', name: 'TakeoutMerchantWithdrawConfig', screen: 'TakeoutMerchantWithdrawConfig', meta: { title: '提现设置', roles: ['GetTakeoutMerchantWithdrawConfig'] } },
        ],
      },
      {
        path: 'config', name: 'TakeoutDeliveryConfig', frame: 'NestedRouteView', redirect: '/takeout/delivery/config/index', meta: { title: '配送设置' },
        children: [
          { path: 'style', name: 'TakeoutDeliveryConfigBasic', screen: 'TakeoutDeliveryConfigBasic', meta: { title: '基础设置' } },
          { path: 'index', name: 'TakeoutDeliveryConfigIndex', screen: 'TakeoutDeliveryConfigIndex', meta: { title: '骑手批量设置' } },
        ],
      },
      { path: 'surchargeList', name: 'TakeoutMerchantSurchargeConfigList', screen: 'TakeoutMerchantSurchargeConfigList', meta: { title: '附加服务设置' } },
      { path: 'surchargeTipList', name: 'TakeoutMerchantSurchargeTipConfigList', screen: 'TakeoutMerchantSurchargeTipConfigList', meta: { title: '附加小费设置' } },
    ],
  },
]
