/*
 * Declares the menus under `/sv` as plain data, built once when the module loads and spread into
 * `asyncRoutes` between the agent routes and the IM routes. Each menu goes through one preset
 * builder, and its pages are rows that pair a path with a screen. Several screens serve more than
 * one row, so what sets such rows apart is the route name, the `props` and sometimes `types`.
 * Access is narrowed at two levels, by `roles` on a menu or on a single page, while `hidden`
 * settles what the menu lists, either outright or by the source of the account.
 */
import { group, menusWith, operators, page } from './rows'
import type { RouteRecord } from './types'

/**
 * The preset gives each `/sv` menu the same module and the same accepted sources, so a change here
 * reaches the whole list below. The calls add just what differs: address, name, title, icon and,
 * for some, `roles` or `keys`. A page can still carry a `mod` of its own: the two `AppTypeList`
 * rows under `/sv/isv` set `qx`, while the one under `/sv/delivery` restates `sv`. Look at a row's
 * own `mod` before moving it to another menu.
 */
const svMenu = menusWith({ mod: 'sv', sources: operators })

/** A platform account finds these settings elsewhere in the menu, an agent only here. */
const forPlatform: RouteRecord['hidden'] = ({ source }) => source === 'SYS'

/**
 * `AppTypeList` serves four rows here, told apart by `variant` and `types` together: `team` with
 * 1, `app` with 0, `isvApp` with 0 and `isvCapacity` with 1. The merchant rake screen stands both
 * in the `merchant` group and directly under `/sv/config`. For an account whose source is `SYS`,
 * `forPlatform` returns true and hides `/sv/config/pullRake`, while `/sv/config/merchant/pullRake`
 * has no such rule; for another source it returns false. Both rows pass `direction: 'pull'` to the
 * same screen, so their route names must stay distinct, as must those of the `agent` and `isv`
 * groups.
 */
export const sorvinaRoutes = [
  svMenu('/sv', { name: 'Sv', title: '概况', icon: 'computer', keys: ['sv'] }, [
    page('index', 'SVIndex', 'Sorvina首页'),
  ]),
  svMenu('/sv/order', { name: 'SVOrder', title: '订单', icon: 'order', roles: ['GetOrderList'] }, [
    page('handle', 'OrderHandleBoard', '订单处理', { name: 'SVOrderHandle', roles: ['GetOrderList'] }),
    page('delivery', 'DeliveryOrderList', '配送订单', {
      name: 'SVDeliveryOrderList',
      roles: ['GetDeliveryOrderListByAdmin'],
      mod: 'sv',
    }),
    page('list', 'OrderQueryList', '订单查询', { name: 'SVOrderList', roles: ['GetOrderList'] }),
    page('refundList', 'RefundOrderList', '退款订单', { name: 'SVOrderRefundList', roles: ['RefundFilter'] }),
    page('detail', 'OrderDetailPage', '订单详情', {
      name: 'SVOrderDetail',
      roles: ['GetOrderDetail'],
      hidden: true,
      noCache: true,
    }),
    page('deliveryOverTimeOrder', 'DeliveryOrderList', '超时配送', {
      name: 'SVOverTimeDeliveryOrderList',
      roles: ['GetDeliveryOrderListByAdmin'],
      mod: 'sv',
      props: { overtime: true },
    }),
  ]),
  svMenu('/sv/merchant', { name: 'SVMerchant', title: '商户', icon: 'store' }, [
    page('list', 'SVMerchantList', '商户列表', { roles: ['GetMerchantList'] }),
    page('checkList', 'MerchantSettledList', '入驻列表', {
      name: 'SVMerchantSettledList',
      roles: ['GetEnterMerchantAccountList'],
    }),
    page('clerkList', 'ClerkAccountList', '店员账号', { name: 'SvMerchantClerkList', roles: ['SelectClerkList'] }),
    page('merchantEntrance', 'MerchantConsoleEntrance', '商户入口', {
      name: 'SVMerchantEntrance',
      roles: ['GetTakeoutMpWXMerchantBaseConfig'],
    }),
  ]),
  svMenu('/sv/delivery', { name: 'SVDelivery', title: '配送', icon: 'delivery' }, [
    page('teamList', 'DeliveryTeamList', '团队列表', {
      name: 'SVPlatformDeliveryTeamList',
      roles: ['GetTeamList'],
      props: { aggregated: true },
    }),
    page('appType', 'DeliveryTeamList', '团队类型', {
      name: 'SVPlatformDeliveryTeamType',
      hidden: forPlatform,
      props: { aggregated: true },
    }),
    page('merchantList', 'SVPlatformDeliveryTeamBindMerchantList', '绑定商户列表', {
      roles: ['GetBindMerchantList'],
      hidden: true,
      noCache: true,
    }),
    page('add', 'SvDelivererTeam', '添加团队', { name: 'SVPlatformDeliveryTeamAdd', hidden: true }),
    page('edit/:id', 'SvDelivererTeam', '编辑团队', { name: 'SVPlatformDeliveryTeamEdit', hidden: true }),
    page('typeList', 'AppTypeList', '团队类型', {
      name: 'SVAppList',
      roles: ['admin'],
      mod: 'sv',
      types: 1,
      props: { variant: 'team' },
    }),
  ]),
  svMenu('/sv/app', { name: 'SVApp', title: 'APP', icon: 'app', keys: ['sv'] }, [
    page('appList', 'SVApplicationAppList', 'APP列表', { roles: ['AppFilterByArea'] }),
    page('pullList', 'AppTypeList', 'APP类型', {
      name: 'SVAppPullAllList',
      roles: ['admin'],
      types: 0,
      props: { variant: 'app' },
    }),
  ]),
  svMenu('/sv/isv', { name: 'QXIsv', title: 'ISV', icon: 'developer', roles: ['admin'] }, [
    page('list', 'IsvList', 'ISV列表'),
    page('pullList', 'AppTypeList', '应用类型', {
      name: 'SvAppPullList',
      mod: 'qx',
      types: 0,
      props: { variant: 'isvApp' },
    }),
    page('typeList', 'AppTypeList', '运力类型', {
      name: 'SvIsvAppList',
      mod: 'qx',
      types: 1,
      props: { variant: 'isvCapacity' },
    }),
  ]),
  svMenu('/sv/finance', { name: 'SVFinance', title: '财务', icon: 'finance', roles: ['GetPlatformFinance'] }, [
    page('agentRechargeList', 'AgentRechargeList', '充值记录', { name: 'SVAgentRechargeList' }),
    page('agentWithdrawList', 'AgentWithdrawList', '提现记录', { name: 'SVAgentWithdrawList' }),
  ]),
  svMenu('/sv/config', { name: 'SVConfig', title: '设置', icon: 'setting', keys: ['sv'] }, [
    group('merchant', { name: 'QXMerchantConfig', title: '商户批量设置', alwaysShow: true }, [
      page('pullRake', 'QXRakeListConfig', 'App抽成', {
        name: 'QXBatchPullRakeListConfig',
        props: { direction: 'pull' },
        roles: ['GetPullRakeConfigByAdmin'],
      }),
      page('pushRake', 'QXRakeListConfig', '团队配送抽成', {
        name: 'QXBatchPushRakeListConfig',
        props: { direction: 'push' },
        roles: ['GetPushRakeConfigByAdmin'],
      }),
    ]),
    page('pullRake', 'QXRakeListConfig', 'App抽成', {
      name: 'QXPullRakeListConfig',
      props: { direction: 'pull' },
      roles: ['GetPullRakeConfigByAdmin'],
      hidden: forPlatform,
    }),
    page('pushRake', 'QXRakeListConfig', '团队配送抽成', {
      name: 'QXPushRakeListConfig',
      props: { direction: 'push' },
      roles: ['GetPushRakeConfigByAdmin'],
      hidden: forPlatform,
    }),
    group(
      'agent',
      { name: 'QXAgentConfig', title: '代理批量设置', roles: ['UpdateOpenAppBindAreaList'], alwaysShow: true },
      [
        page('pullRake', 'AppTypeRakeConfig', 'App抽成', {
          name: 'QXAgentPullRakeListConfig',
          roles: ['UpdateOpenAppBindAreaList'],
          props: { payee: 'agent', rake: 'pull' },
        }),
        page('pushRake', 'AppTypeRakeConfig', '团队配送抽成', {
          name: 'QXAgentPushRakeListConfig',
          roles: ['UpdateOpenAppBindAreaList'],
          props: { payee: 'agent', rake: 'push' },
        }),
      ],
    ),
    group(
      'isv',
      { name: 'QXIsvConfig', title: 'ISV批量设置', roles: ['UpdateOpenAppBindAreaList'], alwaysShow: true },
      [
        page('pullRake', 'AppTypeRakeConfig', 'App抽成', {
          name: 'QXIsvPullRakeListConfig',
          roles: ['UpdateOpenAppBindAreaList'],
          props: { payee: 'isv', rake: 'pull' },
        }),
        page('pushRake', 'AppTypeRakeConfig', '团队配送抽成', {
          name: 'QXIsvPushRakeListConfig',
          roles: ['UpdateOpenAppBindAreaList'],
          props: { payee: 'isv', rake: 'push' },
        }),
      ],
    ),
  ]),
]
