import { agentRoutes } from './agents'
import { sorvinaRoutes } from './aggregator'
import { takeoutApps } from './apps'
import { contentRoutes } from './content'
import { takeoutDelivery } from './delivery'
import { designerRoutes } from './designer'
import { shopFinance, takeoutFinance } from './finance'
import { shopGoods, takeoutGoods } from './goods'
import { shopCounter, storeHome } from './instore'
import { shopMarketing, shopPromotion, takeoutMarketing } from './marketing'
import { platformMembers, shopMembers, takeoutMembers } from './members'
import { storeMerchants, takeoutMerchants } from './merchants'
import { imRoutes } from './messaging'
import { dispatchCenter, shopOrders, storeOrders, takeoutOrders } from './orders'
import { scrmRoutes } from './scrm'
import { storeSettings, takeoutSettings } from './settings'
import { shopStatistics, takeoutHome, takeoutStatistics } from './statistics'
import { systemRoutes } from './system'
import type { RouteRecord } from './types'
import { shopHome, shopSettings } from './workbench'

export { constantRoutes } from './constant'

/** What an account may reach once signed in. The menus follow this order. */
export const asyncRoutes: RouteRecord[] = [
  platformMembers,
  ...contentRoutes,
  ...systemRoutes,

  takeoutHome,
  takeoutOrders,
  dispatchCenter,
  takeoutMerchants,
  takeoutGoods,
  takeoutDelivery,
  takeoutMarketing,
  takeoutFinance,
  takeoutMembers,
  takeoutStatistics,
  takeoutApps,
  ...designerRoutes,
  takeoutSettings,

  shopHome,
  shopOrders,
  shopGoods,
  shopMembers,
  shopMarketing,
  shopPromotion,
  shopFinance,
  shopStatistics,
  shopSettings,
  ...shopCounter,

  ...scrmRoutes,

  storeHome,
  storeOrders,
  storeMerchants,
  storeSettings,

  ...agentRoutes,
  ...sorvinaRoutes,
  ...imRoutes,
  { path: '/:path(.*)', redirect: '/404', hidden: true },
]
