/*
 * Builds the takeout home page and the statistics menus for the takeout and shop sections, sharing
 * screens between the last two through a scope prop.
 */
import { anyRightTo } from './rights'
import { group, page, shopMenu, takeoutMenu } from './rows'

/**
 * The dashboard sets noCache, which none of the statistics pages below do.
 */
export const takeoutHome = takeoutMenu('/takeout', { title: '概况', icon: 'computer' }, [
  page('index', 'TakeoutDashboard', '外卖首页', { noCache: true }),
])

/**
 * Groups carry the rights for their pages here, so the pages list none; only the error page, which
 * sits outside any group, names its own.
 */
export const takeoutStatistics = takeoutMenu('/takeout/data', { title: '数据', icon: 'data' }, [
  group('operation', { title: '经营分析', roles: ['GetPlatformStatistic'] }, [
    page('index', 'OperationStatistics', '运营统计'),
    page('goods', 'GoodsSalesStatistics', '商品销量', { props: { scope: 'platform' } }),
    page('payType', 'PayTypeStatistics', '支付统计', { props: { scope: 'platform' } }),
    page('source', 'OrderSource', '订单来源'),
    page('fee', 'OrderFeeAnalysis', '订单费用'),
  ]),
  group('member', { title: '用户分析', roles: ['GetPlatformStatistic'] }, [
    page('index', 'MemberStatistics', '用户统计'),
    page('flow', 'CityCustomerFlow', '客流分析'),
    page('retention', 'Retention', '用户留存'),
    page('page', 'PageStatistics', '页面统计'),
  ]),
  group('delivery', { title: '配送分析', roles: anyRightTo.riderStatistics }, [
    page('index', 'DelivererStatistics', '骑手统计'),
    page('team', 'TeamStatistics', '团队统计'),
    page('building', 'BuildingStatistics', '楼宇统计'),
  ]),
  page('error', 'ClientErrorStatistics', '错误统计', { roles: ['admin'] }),
])

/**
 * GoodsSalesStatistics and PayTypeStatistics also appear in takeoutStatistics with scope platform.
 * Here they pass scope merchant and a Merchant-prefixed name, so both menus can hold the same
 * screen without sharing a route name.
 */
export const shopStatistics = shopMenu(
  '/business/data',
  { title: '数据', icon: 'data', roles: ['GetMerchantOrderStatistic'] },
  [
    page('index', 'MerchantBusinessStatistics', '经营统计'),
    page('goods', 'GoodsSalesStatistics', '商品销量', {
      name: 'MerchantGoodsSalesStatistics',
      props: { scope: 'merchant' },
    }),
    page('payType', 'PayTypeStatistics', '支付统计', {
      name: 'MerchantPayTypeStatistics',
      props: { scope: 'merchant' },
    }),
    page('flow', 'MerchantCustomerFlow', '客流分析'),
    page('retention', 'MerchantRetention', '顾客留存'),
  ],
)
