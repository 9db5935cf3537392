/*
 * Declares the takeout modules and the full-window tools that belong with them. Ordinary modules
 * go through the local group helper, while tools that need a name, a redirect or the WindowLayout
 * frame are written out as records. The section's settings tree is declared elsewhere, but its
 * delivery group redirects to a page held here.
 */
import type { RouteRecord } from './types'

/**
 * Builds a module record without a name, a redirect or roles, so a module that needs any of these
 * has to be written as a literal. The default children array is created anew on each call, so
 * modules declared without children, such as goods and member, do not share one list.
 */
const group = (path: string, title: string, icon: string, children: RouteRecord[] = []): RouteRecord => ({
  path,
  frame: 'ModuleLayout',
  meta: { title, icon, mod: 'takeout' },
  children,
})

/**
 * The path config/index under /takeout/delivery is the redirect target of the delivery settings
 * group, and its name differs from that of the settings entry showing the same screen. The diy and
 * poster tools share the app diy and the key takeout_diy, while scene has its own pair. Those
 * three hide the inner page, whereas the dispatch center hides the outer record.
 */
export const takeoutRoutes: RouteRecord[] = [
  group('/takeout', '概况', 'computer', [
    { path: 'index', name: 'TakeoutDashboard', screen: 'TakeoutDashboard', meta: { title: '外卖首页' } },
  ]),
  group('/takeout/order', '订单', 'order', [
    { path: 'list', name: 'OrderList', screen: 'OrderList', meta: { title: '订单列表', roles: ['GetOrderList'] } },
    {
      path: 'refundList',
      name: 'TakeoutRefundList',
      screen: 'RefundOrderList',
      meta: { title: '退款订单', roles: ['RefundFilter'] },
    },
    {
      path: 'detail',
      name: 'TakeoutOrderDetail',
      screen: 'OrderDetailPage',
      hidden: true,
      meta: { title: '订单详情', roles: ['GetOrderDetail'], noCache: true },
    },
  ]),
  group('/takeout/merchant', '商户', 'store'),
  group('/takeout/goods', '商品', 'goods'),
  group('/takeout/delivery', '配送', 'delivery', [
    {
      path: 'config/index',
      name: 'TakeoutDeliverySettings',
      screen: 'TakeoutDeliveryConfigIndex',
      meta: { title: '骑手批量设置' },
    },
    {
      path: 'station/locker',
      name: 'PickupCabinetList',
      screen: 'PickupCabinetList',
      meta: { title: '取货柜', roles: ['UpdateHub', 'BoxGetDeviceInfo'] },
    },
  ]),
  group('/takeout/marketing', '营销', 'marketing'),
  group('/takeout/finance', '财务', 'finance'),
  group('/takeout/member', '会员', 'member'),
  group('/takeout/data', '数据', 'data'),
  group('/takeout/app', 'APP', 'app', [
    { path: 'list', name: 'AppList', screen: 'AppList', meta: { title: '应用中心' } },
  ]),
  {
    path: '/takeout/diy',
    name: 'TakeoutDiy',
    frame: 'WindowLayout',
    redirect: '/takeout/diy/index',
    meta: { mod: 'takeout', app: 'diy', keys: ['takeout_diy'] },
    children: [
      {
        path: 'index',
        name: 'TakeoutDiyIndex',
        screen: 'DiyDesigner',
        hidden: true,
        meta: { title: 'DIY编辑', noCache: true },
      },
    ],
  },
  {
    path: '/takeout/scene',
    name: 'TakeoutScene',
    frame: 'WindowLayout',
    redirect: '/takeout/scene/index',
    meta: { mod: 'takeout', app: 'scene', keys: ['takeout_scene'] },
    children: [
      {
        path: 'index',
        name: 'TakeoutSceneIndex',
        screen: 'SceneDesigner',
        hidden: true,
        meta: { title: '场景编辑', noCache: true },
      },
    ],
  },
  {
    path: '/takeout/poster',
    name: 'TakeoutPoster',
    frame: 'WindowLayout',
    redirect: '/takeout/poster/index',
    meta: { mod: 'takeout', app: 'diy', keys: ['takeout_diy'] },
    children: [
      {
        path: 'index',
        name: 'TakeoutPosterIndex',
        screen: 'PosterDiy',
        hidden: true,
        meta: { title: '超级海报', noCache: true },
      },
    ],
  },
  {
    path: '/dispatch',
    name: 'DispatchCenter',
    frame: 'WindowLayout',
    hidden: true,
    redirect: '/dispatch/index',
    meta: { title: '调度中心', mod: 'takeout' },
    children: [
      { path: 'index', name: 'DispatchCenterIndex', screen: 'Dispatch', meta: { title: '地图调度', noCache: true } },
    ],
  },
]
