/*
 * Declares the route tree of the /store section as literal records, from the home page through
 * orders and merchants to settings. Modules use ModuleLayout with an absolute path, inner groups
 * use NestedRouteView with a relative one, and leaves name a screen, so the levels join into paths
 * such as /store/merchant/clerk/list. Each module carries the store key and the store mod. Every
 * redirect is a full path to the first child of its record, so reordering children alone changes
 * nothing about where a parent lands, but renaming the target segment breaks the redirect unless
 * both are edited.
 */
import type { RouteRecord } from './types'

/**
 * Opening /store/merchant lands on /store/merchant/base and from there on
 * /store/merchant/base/list, so both redirects have to stay valid. Pages that add, bind or edit
 * something, or show the detail of one account, are hidden but keep their own roles, because they
 * are still reachable by path. accountConfig/:id takes its id from the path:
 * /store/merchant/base/accountConfig/42 gives the id 42. Several screens, such as
 * OrderHandleBoard, RefundOrderList and ClerkAccountList, are also used by sorvinaRoutes, so the
 * names here start with Store to keep the two sets apart. The same goes for the payment screens
 * shared with the takeout settings.
 */
export const storeRoutes: RouteRecord[] = [
  {
    path: '/store', name: 'Store', frame: 'ModuleLayout', redirect: '/store/index', meta: { title: '概况', icon: 'computer', mod: 'store', keys: ['store'] },
    children: [
      { path: 'index', name: 'StoreIndex', screen: 'StoreIndex', meta: { title: '店内首页' } },
    ],
  },
  {
    path: '/store/order', name: 'StoreOrder', frame: 'ModuleLayout', redirect: '/store/order/handle', meta: { title: '订单', icon: 'order', roles: ['GetOrderList'], mod: 'store', keys: ['store'] },
    children: [
      { path: 'handle', name: 'StoreOrderHandle', screen: 'OrderHandleBoard', meta: { title: '订单处理', roles: ['GetOrderList'] } },
      { path: 'list', name: 'StoreOrderList', screen: 'OrderQueryList', meta: { title: '订单查询', roles: ['GetOrderList'] } },
      { path: 'refundList', name: 'StoreRefundList', screen: 'RefundOrderList', meta: { title: '退款订单', roles: ['RefundFilter'] } },
    ],
  },
  {
    path: '/store/merchant', name: 'StoreMerchant', frame: 'ModuleLayout', redirect: '/store/merchant/base', meta: { title: '商户', icon: 'store', roles: ['GetMerchantList'], mod: 'store', keys: ['store'] },
    children: [
      {
        path: 'base', name: 'StoreMerchantBase', frame: 'NestedRouteView', redirect: '/store/merchant/base/list', meta: { title: '商户管理', roles: ['GetMerchantList'], mod: 'store' },
        children: [
          { path: 'list', name: 'StoreMerchantList', screen: 'MerchantList', meta: { title: '商户列表', roles: ['GetMerchantList'] } },
          { path: 'account', name: 'StoreMerchantAccountList', screen: 'StoreMerchantAccountList', meta: { title: '商户账户', roles: ['GetMerchantAccountList'] } },
          { path: 'merchantTypes', name: 'StoreMerchantTypesList', screen: 'StoreMerchantTypesList', meta: { title: '商户分类', roles: ['GetMerchantType'] } },
          { path: 'merchantTags', name: 'StoreMerchantTagsList', screen: 'StoreMerchantTagsList', meta: { title: '商户标签', roles: ['GetMerchantTagList'] } },
          { path: 'accountConfig/:id', name: 'StoreUpdateAccountConfig', screen: 'StoreUpdateAccountConfig', hidden: true, meta: { title: '商户设置', roles: ['GetAccountDetail'] } },
          { path: 'add', name: 'StoreAddMerchant', screen: 'AddMerchantForm', hidden: true, meta: { title: '添加商户', roles: ['AddMerchant'] } },
          { path: 'bind', name: 'StoreBindMerchant', screen: 'StoreBindMerchant', hidden: true, meta: { title: '绑定商户', roles: ['BindMerchant'] } },
          { path: 'logList', name: 'StoreAccountOrderList', screen: 'StoreAccountOrderList', hidden: true, meta: { title: '商户明细', roles: ['AccountLogFilter'] } },
          { path: 'logDetail', name: 'StoreAccountOrderDetail', screen: 'OrderDetail', hidden: true, meta: { title: '详细信息', roles: ['GetOrderDetail'] } },
          { path: 'recycle', name: 'StoreMerchantRecycleList', screen: 'StoreMerchantRecycleList', meta: { title: '商户回收站', roles: ['admin'] } },
        ],
      },
      {
        path: 'settled', name: 'StoreMerchantSettled', frame: 'NestedRouteView', redirect: '/store/merchant/settled/list', meta: { title: '商户入驻', roles: ['GetEnterMerchantAccountList'], mod: 'store' },
        children: [
          { path: 'list', name: 'StoreMerchantSettledList', screen: 'StoreMerchantSettledList', meta: { title: '入驻列表', roles: ['GetEnterMerchantAccountList'] } },
        ],
      },
      {
        path: 'appraise', name: 'StoreMerchantAppraise', frame: 'NestedRouteView', redirect: '/store/merchant/appraise/list', meta: { title: '商户评价', roles: ['GetMerchantAppraiseListByAdmin'], mod: 'store' },
        children: [
          { path: 'list', name: 'StoreMerchantAppraiseList', screen: 'StoreMerchantAppraiseList', meta: { title: '商户评价', roles: ['GetMerchantAppraiseListByAdmin'] } },
        ],
      },
      {
        path: 'clerk', name: 'StoreMerchantClerk', frame: 'NestedRouteView', redirect: '/store/merchant/clerk/list', meta: { title: '店员管理', roles: ['SelectClerkList'], mod: 'store' },
        children: [
          { path: 'list', name: 'StoreMerchantClerkList', screen: 'ClerkAccountList', meta: { title: '店员账号', roles: ['SelectClerkList'] } },
          { path: 'edit', name: 'StoreEditMerchantClerkAccount', screen: 'ClerkEdit', hidden: true, meta: { title: '编辑店员', roles: ['UpdateMerchantClerk'] } },
        ],
      },
      { path: 'merchantEntrance', name: 'StoreMerchantEntrance', screen: 'MerchantConsoleEntrance', meta: { title: '商户入口' } },
    ],
  },
  {
    path: '/store/config', name: 'StoreConfig', frame: 'ModuleLayout', redirect: '/store/config/base', meta: { title: '设置', icon: 'setting', roles: ['GetStoreBaseConfig'], mod: 'store', keys: ['store'] },
    children: [
      { path: 'base', name: 'StoreBaseConfig', screen: 'TakeoutBaseConfig', meta: { title: '基础设置', roles: ['GetStoreBaseConfig'] } },
      {
        path: 'pay', name: 'StorePayConfig', frame: 'NestedRouteView', redirect: '/store/config/pay/config', meta: { title: '支付设置', roles: ['GetPaymentConfig'] },
        children: [
          { path: 'config', name: 'StorePayNotify', screen: 'PayConfigForm', meta: { title: '支付设置', roles: ['admin'], help: { SYS: '/docs/payment-settings' } } },
          { path: 'receivers', name: 'StorePayReceivers', screen: 'PayReceiverList', hidden: true, meta: { title: '分账接收方', roles: ['admin'] } },
          { path: 'special', name: 'StoreSuixingPaySpecial', screen: 'SuixingPaySpecial', hidden: true, meta: { title: '随行付特殊申请', roles: ['admin'] } },
        ],
      },
    ],
  },
]
