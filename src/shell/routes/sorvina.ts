/*
 * Declares the route tree of the /sv section as plain nested records. A top-level record has an
 * absolute path and a frame, its children have relative paths, and a leaf names the screen to
 * show, so handle under /sv/order becomes /sv/order/handle. Every redirect is a full path to the
 * first child listed, so renaming or moving a first child means changing its parent's redirect
 * too. Entries are hidden in two ways: a literal true does not depend on the account, while
 * forPlatform looks at the account's source and hides the entry only when that is SYS.
 */
import type { RouteRecord } from './types'

/** A platform account finds these settings elsewhere in the menu, an agent only here. */
const forPlatform: RouteRecord['hidden'] = ({ source }) => source === 'SYS'

/**
 * Opening /sv/config takes two redirects, first to /sv/config/merchant and then to
 * /sv/config/merchant/pullRake. That page and /sv/config/pullRake show the same screen under
 * different names; the second is hidden for SYS accounts, which use the one in the merchant group.
 * Other screens repeat too: SVAppList gets types 1 under delivery and types 0 under app, and
 * SvDelivererTeam serves both add and edit/:id, where only the edit path carries an id. Names must
 * stay distinct even when the screen is the same, as with the two DeliveryOrderList entries, which
 * share a right but differ in name and title.
 */
export const sorvinaRoutes: RouteRecord[] = [
  {
    path: '/sv', name: 'Sv', frame: 'ModuleLayout', redirect: '/sv/index', meta: { title: '概况', icon: 'computer', mod: 'sv', keys: ['sv'] },
    children: [
      { path: 'index', name: 'SVIndex', screen: 'SVIndex', meta: { title: 'Sorvina首页' } },
    ],
  },
  {
    path: '/sv/order', name: 'SVOrder', frame: 'ModuleLayout', redirect: '/sv/order/handle', meta: { title: '订单', icon: 'order', roles: ['GetOrderList'], mod: 'sv' },
    children: [
      { path: 'handle', name: 'SVOrderHandle', screen: 'OrderHandleBoard', meta: { title: '订单处理', roles: ['GetOrderList'] } },
      { path: 'delivery', name: 'SVDeliveryOrderList', screen: 'DeliveryOrderList', meta: { title: '配送订单', roles: ['GetDeliveryOrderListByAdmin'], mod: 'sv' } },
      { path: 'list', name: 'SVOrderList', screen: 'OrderQueryList', meta: { title: '订单查询', roles: ['GetOrderList'] } },
      { path: 'refundList', name: 'SVOrderRefundList', screen: 'RefundOrderList', meta: { title: '退款订单', roles: ['RefundFilter'] } },
      { path: 'detail', name: 'SVOrderDetail', screen: 'OrderDetail', hidden: true, meta: { title: '订单详情', roles: ['GetOrderDetail'] } },
      { path: 'deliveryOverTimeOrder', name: 'SVOverTimeDeliveryOrderList', screen: 'DeliveryOrderList', meta: { title: '超时配送', roles: ['GetDeliveryOrderListByAdmin'], mod: 'sv' } },
    ],
  },
  {
    path: '/sv/merchant', name: 'SVMerchant', frame: 'ModuleLayout', redirect: '/sv/merchant/list', meta: { title: '商户', icon: 'store', mod: 'sv' },
    children: [
      { path: 'list', name: 'SVMerchantList', screen: 'SVMerchantList', meta: { title: '商户列表', roles: ['GetMerchantList'] } },
      { path: 'checkList', name: 'SVMerchantSettledList', screen: 'StoreMerchantSettledList', meta: { title: '入驻列表', roles: ['GetEnterMerchantAccountList'] } },
      { path: 'clerkList', name: 'SvMerchantClerkList', screen: 'ClerkAccountList', meta: { title: '店员账号', roles: ['SelectClerkList'] } },
      { path: 'merchantEntrance', name: 'SVMerchantEntrance', screen: 'MerchantConsoleEntrance', meta: { title: '商户入口', roles: ['GetTakeoutMpWXMerchantBaseConfig'] } },
    ],
  },
  {
    path: '/sv/delivery', name: 'SVDelivery', frame: 'ModuleLayout', redirect: '/sv/delivery/teamList', meta: { title: '配送', icon: 'delivery', mod: 'sv' },
    children: [
      { path: 'teamList', name: 'SVPlatformDeliveryTeamList', screen: 'PlatformDeliveryTeamList', meta: { title: '团队列表', roles: ['GetTeamList'] } },
      { path: 'appType', name: 'SVPlatformDeliveryTeamType', screen: 'PlatformDeliveryTeamList', hidden: forPlatform, meta: { title: '团队类型' } },
      { path: 'merchantList', name: 'SVPlatformDeliveryTeamBindMerchantList', screen: 'SVPlatformDeliveryTeamBindMerchantList', hidden: true, meta: { title: '绑定商户列表', roles: ['GetBindMerchantList'] } },
      { path: 'add', name: 'SVPlatformDeliveryTeamAdd', screen: 'SvDelivererTeam', hidden: true, meta: { title: '添加团队' } },
      { path: 'edit/:id', name: 'SVPlatformDeliveryTeamEdit', screen: 'SvDelivererTeam', hidden: true, meta: { title: '编辑团队' } },
      { path: 'typeList', name: 'SVAppList', screen: 'SVAppList', meta: { title: '团队类型', roles: ['admin'], mod: 'sv', types: 1 } },
    ],
  },
  {
    path: '/sv/app', name: 'SVApp', frame: 'ModuleLayout', redirect: '/sv/app/appList', meta: { title: 'APP', icon: 'app', mod: 'sv', keys: ['sv'] },
    children: [
      { path: 'appList', name: 'SVApplicationAppList', screen: 'SVApplicationAppList', meta: { title: 'APP列表', roles: ['AppFilterByArea'] } },
      { path: 'pullList', name: 'SVAppPullAllList', screen: 'SVAppList', meta: { title: 'APP类型', roles: ['admin'], types: 0 } },
    ],
  },
  {
    path: '/sv/isv', name: 'QXIsv', frame: 'ModuleLayout', redirect: '/sv/isv/list', meta: { title: 'ISV', icon: 'developer', roles: ['admin'], mod: 'sv' },
    children: [
      { path: 'list', name: 'IsvList', screen: 'IsvList', meta: { title: 'ISV列表' } },
      { path: 'pullList', name: 'SvAppPullList', screen: 'SvAppPullList', meta: { title: '应用类型', mod: 'qx', types: 0 } },
      { path: 'typeList', name: 'SvIsvAppList', screen: 'SvIsvAppList', meta: { title: '运力类型', mod: 'qx', types: 1 } },
    ],
  },
  {
    path: '/sv/finance', name: 'SVFinance', frame: 'ModuleLayout', redirect: '/sv/finance/agentRechargeList', meta: { title: '财务', icon: 'finance', roles: ['GetPlatformFinance'], mod: 'sv' },
    children: [
      { path: 'agentRechargeList', name: 'SVAgentRechargeList', screen: 'AgentRechargeList', meta: { title: '充值记录' } },
      { path: 'agentWithdrawList', name: 'SVAgentWithdrawList', screen: 'AgentWithdrawList', meta: { title: '提现记录' } },
    ],
  },
  {
    path: '/sv/config', name: 'SVConfig', frame: 'ModuleLayout', redirect: '/sv/config/merchant', meta: { title: '设置', icon: 'setting', mod: 'sv', keys: ['sv'] },
    children: [
      {
        path: 'merchant', name: 'QXMerchantConfig', frame: 'NestedRouteView', alwaysShow: true, redirect: '/sv/config/merchant/pullRake', meta: { title: '商户批量设置' },
        children: [
          { path: 'pullRake', name: 'QXBatchPullRakeListConfig', screen: 'QXPullRakeListConfig', meta: { title: 'App抽成', roles: ['GetPullRakeConfigByAdmin'] } },
          { path: 'pushRake', name: 'QXBatchPushRakeListConfig', screen: 'QXPushRakeListConfig', meta: { title: '团队配送抽成', roles: ['GetPushRakeConfigByAdmin'] } },
        ],
      },
      { path: 'pullRake', name: 'QXPullRakeListConfig', screen: 'QXPullRakeListConfig', hidden: forPlatform, meta: { title: 'App抽成', roles: ['GetPullRakeConfigByAdmin'] } },
      { path: 'pushRake', name: 'QXPushRakeListConfig', screen: 'QXPushRakeListConfig', hidden: forPlatform, meta: { title: '团队配送抽成', roles: ['GetPushRakeConfigByAdmin'] } },
      {
        path: 'agent', name: 'QXAgentConfig', frame: 'NestedRouteView', alwaysShow: true, redirect: '/sv/config/agent/pullRake', meta: { title: '代理批量设置', roles: ['UpdateOpenAppBindAreaList'] },
        children: [
          { path: 'pullRake', name: 'QXAgentPullRakeListConfig', screen: 'QXAgentPullRakeListConfig', meta: { title: 'App抽成', roles: ['UpdateOpenAppBindAreaList'] } },
          { path: 'pushRake', name: 'QXAgentPushRakeListConfig', screen: 'QXAgentPushRakeListConfig', meta: { title: '团队配送抽成', roles: ['UpdateOpenAppBindAreaList'] } },
        ],
      },
      {
        path: 'isv', name: 'QXIsvConfig', frame: 'NestedRouteView', alwaysShow: true, redirect: '/sv/config/isv/pullRake', meta: { title: 'ISV批量设置', roles: ['UpdateOpenAppBindAreaList'] },
        children: [
          { path: 'pullRake', name: 'QXIsvPullRakeListConfig', screen: 'QXIsvPullRakeListConfig', meta: { title: 'App抽成', roles: ['UpdateOpenAppBindAreaList'] } },
          { path: 'pushRake', name: 'QXIsvPushRakeListConfig', screen: 'QXIsvPushRakeListConfig', meta: { title: '团队配送抽成', roles: ['UpdateOpenAppBindAreaList'] } },
        ],
      },
    ],
  },
]
