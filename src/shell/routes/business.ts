/*
 * Describes the console of one shop as route records written out by hand, with two small local
 * builders for the repeated parts. Sections share one frame and one module, and their pages add
 * screens, titles and rights. The in-store section is spelled out because it differs in frame,
 * module and keys, and the two displays stand beside it at the top level, so they take no frame
 * from it.
 */
import type { RouteRecord } from './types'

/**
 * A section called without pages gets an empty `children` list, as goods, member, marketing,
 * promotion and finance do. The meta set here belongs to the section; a page states its own title
 * and, where needed, `roles`.
 */
const group = (path: string, title: string, icon: string, children: RouteRecord[] = []): RouteRecord => ({
  path,
  frame: 'ModuleLayout',
  meta: { title, icon, mod: 'takeout', app: 'business' },
  children,
})

/** A display fills its window: it has no frame. */
const display = (path: string, screen: string, title: string): RouteRecord => ({
  path,
  name: screen,
  screen,
  hidden: true,
  meta: { title, mod: 'store', app: 'business', keys: ['store'], noCache: true },
})

/** The console of one shop. */
export const businessRoutes: RouteRecord[] = [
  group('/business', '概况', 'computer', [
    { path: 'index', name: 'BusinessIndex', screen: 'BusinessIndex', meta: { title: '首页' } },
  ]),
  group('/business/order', '订单', 'order', [
    {
      path: 'handle',
      name: 'BusinessOrderHandle',
      screen: 'BusinessOrderHandle',
      meta: { title: '订单处理', roles: ['GetOrderList'] },
    },
    {
      path: 'list',
      name: 'BusinessOrderList',
      screen: 'OrderList',
      meta: { title: '订单列表', roles: ['GetOrderList'] },
    },
    {
      path: 'refundList',
      name: 'BusinessRefundList',
      screen: 'RefundOrderList',
      meta: { title: '退款订单', roles: ['RefundFilter'] },
    },
    {
      path: 'detail',
      name: 'BusinessOrderDetail',
      screen: 'OrderDetailPage',
      hidden: true,
      meta: { title: '订单详情', roles: ['GetOrderDetail'], noCache: true },
    },
  ]),
  group('/business/goods', '商品', 'goods'),
  group('/business/member', '会员', 'member'),
  group('/business/marketing', '营销', 'marketing'),
  group('/business/promotion', '推广', 'zuzhi'),
  group('/business/finance', '财务', 'finance'),
  group('/business/config', '设置', 'setting', [
    { path: 'printer/list', name: 'MerchantDeviceList', screen: 'MerchantDeviceList', meta: { title: '云设备' } },
  ]),
  {
    path: '/business/store',
    frame: 'StoreLayout',
    meta: { title: '店内', icon: 'store', mod: 'store', app: 'business', keys: ['store'] },
    children: [
      {
        path: 'order/handle',
        name: 'BusinessStoreOrderHandle',
        screen: 'BusinessOrderHandle',
        meta: { title: '订单处理', icon: 'order', roles: ['GetOrderList'] },
      },
    ],
  },
  display('/business/store/secondaryScreen', 'SecondaryScreen', '副屏客显'),
  display('/business/store/queue/process', 'QueueProcess', '排队大屏'),
]
