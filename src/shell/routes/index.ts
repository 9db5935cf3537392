import { agentRoutes } from './agent'
import { businessRoutes } from './business'
import { imRoutes } from './im'
import { platformRoutes } from './platform'
import { scrmRoutes } from './scrm'
import { sorvinaRoutes } from './sorvina'
import { storeRoutes } from './store'
import { takeoutRoutes } from './takeout'
import { takeoutConfigRoutes } from './takeoutConfig'
import type { RouteRecord } from './types'

export { constantRoutes } from './constant'

/** What an account may reach once signed in. The menus follow this order. */
export const asyncRoutes: RouteRecord[] = [
  ...platformRoutes,
  ...takeoutRoutes,
  ...takeoutConfigRoutes,
  ...businessRoutes,
  ...scrmRoutes,
  ...storeRoutes,
  ...agentRoutes,
  ...sorvinaRoutes,
  ...imRoutes,
  { path: '/:path(.*)', redirect: '/404', hidden: true },
]
