/*
 * Lists the order menus of takeout, a single shop and in-store dining, and a separate record for
 * the dispatch map. The takeout menu only points at the map: its shortcut redirects to the address
 * that `dispatchCenter` defines, so the two must change together.
 */
import { page, shopMenu, shortcut, storeMenu, takeoutMenu } from './rows'

/**
 * The shortcut has a title, so the menu shows it although it has no screen:
 * /takeout/order/dispatch leads to /dispatch/index. The detail page is written out in full because
 * it also sets `noCache`.
 */
export const takeoutOrders = takeoutMenu('/takeout/order', { title: '订单', icon: 'order' }, [
  page('list', 'OrderList', '订单列表', { roles: ['GetOrderList'] }),
  page('refundList', 'RefundOrderList', '退款订单', { name: 'TakeoutRefundList', roles: ['RefundFilter'] }),
  shortcut('dispatch', '/dispatch/index', { title: '调度中心' }),
  page('detail', 'OrderDetailPage', '订单详情', {
    name: 'TakeoutOrderDetail',
    roles: ['GetOrderDetail'],
    hidden: true,
    activeMenu: '/takeout/order/list',
    noCache: true,
  }),
])

/**
 * `frame` replaces the `ModuleLayout` that `takeoutMenu` would give. The record is hidden because
 * the shortcut in the order menu already shows the entry.
 */
export const dispatchCenter = takeoutMenu(
  '/dispatch',
  { name: 'DispatchCenter', frame: 'WindowLayout', title: '调度中心', hidden: true },
  [page('index', 'Dispatch', '地图调度', { name: 'DispatchCenterIndex', noCache: true })],
)

/**
 * The detail page marks the list in the menu, even when it is opened from another page such as
 * order handling.
 */
export const shopOrders = shopMenu('/business/order', { title: '订单', icon: 'order' }, [
  page('handle', 'BusinessOrderHandle', '订单处理', { roles: ['GetOrderList'] }),
  page('list', 'OrderList', '订单列表', { name: 'BusinessOrderList', roles: ['GetOrderList'] }),
  page('refundList', 'RefundOrderList', '退款订单', { name: 'BusinessRefundList', roles: ['RefundFilter'] }),
  page('delivery', 'DeliveryOrderList', '配送订单', {
    name: 'BusinessDeliveryOrderList',
    roles: ['GetDeliveryOrderListByAdmin'],
  }),
  page('appraise', 'MerchantAppraiseList', '顾客评价', {
    name: 'BusinessAppraiseList',
    roles: ['GetMerchantAppraiseListByAdmin'],
  }),
  page('detail', 'OrderDetailPage', '订单详情', {
    name: 'BusinessOrderDetail',
    roles: ['GetOrderDetail'],
    hidden: true,
    activeMenu: '/business/order/list',
    noCache: true,
  }),
])

/**
 * Handling and querying have screens of their own here; only the refund screen is shared with the
 * other two menus.
 */
export const storeOrders = storeMenu(
  '/store/order',
  { name: 'StoreOrder', title: '订单', icon: 'order', roles: ['GetOrderList'] },
  [
    page('handle', 'OrderHandleBoard', '订单处理', { name: 'StoreOrderHandle', roles: ['GetOrderList'] }),
    page('list', 'OrderQueryList', '订单查询', { name: 'StoreOrderList', roles: ['GetOrderList'] }),
    page('refundList', 'RefundOrderList', '退款订单', { name: 'StoreRefundList', roles: ['RefundFilter'] }),
  ],
)
