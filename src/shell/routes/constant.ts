import type { RouteRecord } from './types'

/** What every window has before anyone signs in. */
export const constantRoutes: RouteRecord[] = [
  // Never shown: the guard leads on to the address that follows.
  { path: '/redirect/:path(.*)', name: 'Redirect', hidden: true },
  { path: '/login', screen: 'SysLogin', hidden: true, meta: { white: true } },
  { path: '/agentLogin', screen: 'AgentLogin', hidden: true, meta: { white: true } },
  { path: '/merchant', screen: 'MerchantLogin', hidden: true, meta: { white: true } },
  { path: '/auth-redirect', screen: 'AuthRedirect', hidden: true, meta: { white: true } },
  { path: '/404', screen: 'Page404', hidden: true, meta: { white: true } },
  { path: '/401', screen: 'Page401', hidden: true, meta: { white: true } },
  {
    path: '/',
    frame: 'Layout',
    redirect: '/dashboard',
    children: [
      {
        path: 'dashboard',
        name: 'Dashboard',
        screen: 'Dashboard',
        meta: { title: '工作台', icon: 'dashboard', affix: true },
      },
    ],
  },
  {
    path: '/message',
    frame: 'WindowLayout',
    hidden: true,
    redirect: '/message/index',
    children: [
      { path: 'index', name: 'MessageCenter', screen: 'MessageCenter', hidden: true, meta: { title: '消息中心' } },
    ],
  },
  {
    path: '/operation',
    frame: 'WindowLayout',
    hidden: true,
    redirect: '/operation/list',
    children: [
      {
        path: 'list',
        name: 'operationLog',
        screen: 'OperationLog',
        meta: { title: '操作日志', icon: 'role', noCache: true },
      },
      {
        path: 'req',
        name: 'operationReqLog',
        screen: 'OperationReqLog',
        meta: { title: '审计日志', icon: 'role', roles: ['admin'], noCache: true },
      },
    ],
  },
  {
    path: '/profile',
    frame: 'WindowLayout',
    hidden: true,
    redirect: '/profile/index',
    children: [
      { path: 'index', name: 'Profile', screen: 'Profile', meta: { title: '账户信息', icon: 'role', noCache: true } },
    ],
  },
]
