/*
 * Builds the in-store routes: a home menu, and the counter of a shop with its two displays.
 * Counter and displays draw on one set of meta, so they agree on module, app, key and accepted
 * sources.
 */
import { anyRightTo } from './rights'
import { everybody, menusWith, openedFrom, page, shortcut, storeMenu } from './rows'
import type { RouteMeta } from './types'

export const storeHome = storeMenu('/store', { name: 'Store', title: '概况', icon: 'computer' }, [
  page('index', 'StoreIndex', '店内首页'),
])

/**
 * The displays stand outside the counter menu and inherit nothing from it, so they spread this in
 * themselves. `frame` is left out here and added for the menu alone, as the displays have none.
 */
const inShop = { mod: 'store', app: 'business', keys: ['store'], sources: everybody } satisfies RouteMeta
const counterMenu = menusWith({ ...inShop, frame: 'StoreLayout' })
/**
 * The shortcut and `openedFrom` both use this address. It matches `cashier/order/:tableId` with
 * `tableId` equal to `0`, so it must keep the shape of that path.
 */
const newOrder = '/business/store/cashier/order/0'

/** A shop's counter, and its displays, which fill their window without a frame. */
export const shopCounter = [
  counterMenu('/business/store', { title: '店内', icon: 'store' }, [
    page('table/board', 'TableBoard', '桌台', { icon: 'table', roles: ['GetOrderList', ...anyRightTo.tables] }),
    shortcut('cashier', newOrder, { title: '收银', icon: 'cashier' }),
    ...openedFrom(newOrder, [page('cashier/order/:tableId', 'Cashier', '收银', { noCache: true })]),
    page('order/handle', 'BusinessOrderHandle', '订单处理', {
      name: 'BusinessStoreOrderHandle',
      icon: 'order',
      roles: ['GetOrderList'],
    }),
    page('queue/board', 'Queue', '叫号', { icon: 'queue', roles: ['GetOrderList'] }),
    page('table/list', 'TableList', '桌台管理', { icon: 'store-tableManager', roles: anyRightTo.tables }),
    page('table/types', 'TableGroupList', '桌台类型', {
      name: 'TableTypeList',
      props: { kind: 'type' },
      icon: 'tags',
      roles: anyRightTo.tables,
    }),
    page('table/areas', 'TableGroupList', '桌台区域', {
      name: 'TableAreaList',
      props: { kind: 'area' },
      icon: 'grid',
      roles: anyRightTo.tables,
    }),
    page('config', 'StoreSettings', '店内设置', { icon: 'setting' }),
  ]),
  page('/business/store/secondaryScreen', 'SecondaryScreen', '副屏客显', { ...inShop, hidden: true, noCache: true }),
  page('/business/store/queue/process', 'QueueProcess', '排队大屏', { ...inShop, hidden: true, noCache: true }),
]
