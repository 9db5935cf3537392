/*
 * Builds two finance menus, one for the platform and one for a shop. They share some screens, such
 * as `FinanceDetail` and `DeliveryAccountLogList`, under different paths and route names. In both,
 * the detail page is tied by `openedFrom` to the statistics page it belongs to.
 */
import { anyRightTo } from './rights'
import { group, openedFrom, page, shopMenu, takeoutMenu } from './rows'

/**
 * The wallet uses `onlyRoles` where its neighbours use `roles`, so keep the two apart when copying
 * a row. Merchant withdrawals and recharges ask for the same set of rights, and a change to that
 * set moves both pages.
 */
export const takeoutFinance = takeoutMenu('/takeout/finance', { title: '财务', icon: 'finance' }, [
  page('platform', 'PlatformFinanceStatistics', '财务统计', { roles: ['GetPlatformStatistic'] }),
  page('business', 'PlatformBusinessStatistics', '营业统计', { roles: ['GetPlatformStatistic'] }),
  page('index', 'MerchantFinanceStatistics', '商户财务', { roles: ['GetMerchantOrderStatistic'], noCache: true }),
  ...openedFrom('/takeout/finance/platform', [
    page('detail', 'FinanceDetail', '财务详情', { roles: ['GetPlatformStatistic'], noCache: true }),
  ]),
  page('wallet', 'AgentWallet', '我的钱包', { onlyRoles: ['agent'] }),
  group('review', { title: '提现与充值' }, [
    page('merchantWithdraw', 'MerchantWithdrawList', '商户提现', { roles: anyRightTo.merchantWithdrawals }),
    page('delivererWithdraw', 'DelivererWithdrawList', '骑手提现', { roles: ['CheckDeliveryWithdraw'] }),
    page('merchantRecharge', 'MerchantRechargeList', '商户充值', { roles: anyRightTo.merchantWithdrawals }),
  ]),
  group('account', { title: '商户资金' }, [
    page('deliveryLog', 'DeliveryAccountLogList', '配送户账单', { roles: ['AccountLogFilter'], noCache: true }),
    page('subMerchantBalance', 'SubMerchantBalanceList', '日终余额', { roles: ['admin'], noCache: true }),
  ]),
  group('report', { title: '涉税报送', roles: ['admin'] }, [
    page('income', 'IncomeReport', '收入信息'),
    page('operator', 'OperatorQuarterReport', '身份信息'),
    page('enterprise', 'EnterpriseInfoReport', '企业信息'),
  ]),
])

/**
 * The shop's versions of shared screens set names beginning with `Business`; without that they
 * could clash with the platform's routes, since both menus go into `asyncRoutes`.
 */
export const shopFinance = shopMenu('/business/finance', { title: '财务', icon: 'finance' }, [
  page('wallet', 'Wallet', '我的钱包', { roles: anyRightTo.wallet }),
  page('daily', 'MerchantDailyStatistics', '财务统计', { roles: ['GetMerchantOrderStatistic'] }),
  page('business', 'BusinessStatisticsList', '营业统计', { roles: ['GetMerchantOrderStatistic'] }),
  ...openedFrom('/business/finance/daily', [
    page('detail', 'FinanceDetail', '财务详情', {
      name: 'BusinessFinanceDetail',
      roles: ['GetMerchantOrderStatistic'],
      noCache: true,
    }),
  ]),
  page('logList', 'MerchantLogList', '账户明细', { name: 'BusinessAccountLog', roles: ['AccountLogFilter'] }),
  page('withdrawLog', 'WithdrawLog', '提现记录', { roles: anyRightTo.wallet }),
  page('deliveryAccountLog', 'DeliveryAccountLogList', '配送户账单', {
    name: 'BusinessDeliveryAccountLog',
    roles: ['AccountLogFilter'],
  }),
])
