/*
 * Works out what the table board shows: the state of a table, its name, the time since serving
 * began, and the lines still standing on its order. `TableStatus` holds both the look of a state
 * and its filter, and `statusOf` searches those same filters to name a table. `linesLeft` takes
 * off what was refunded or returned, and `standingLines` narrows that result further.
 */
import type { OrderGoodsLine } from '@/api/OrderApi'
import type { DiningTable, StoreStatistics, TableCounts, TableFilter } from '@/api/StoreApi'
import { Flag } from '@/api/codes/flag'
import { TableOrderStatus, TableState } from '@/api/codes/merchant'
import { ComboType, OrderGoodsStatus } from '@/api/codes/order'

const { free, clearing, inUse, combined } = TableState

/**
 * `statusOf` reads these filters too, so changing one also changes how tables are named. The entry
 * for tables in use without `order_status` stands for order state 0 there.
 */
export const TableStatus: Record<keyof TableCounts, { title: string; color: string; filter: TableFilter }> = {
  count: { title: '全部', color: '#fff', filter: {} },
  idle: { title: '空闲中', color: '#13ce66', filter: { table_status: free } },
  to_be_ordered: {
    title: '待下单',
    color: '#909399',
    filter: { table_status: inUse, is_order_status: TableOrderStatus.ordered },
  },
  ordered: {
    title: '服务中',
    color: '#ff4949',
    filter: { table_status: inUse, order_status: TableOrderStatus.ordered },
  },
  pay: { title: '已预付', color: '#ffba00', filter: { table_status: inUse, order_status: TableOrderStatus.paid } },
  clear: { title: '清台中', color: '#2979FF', filter: { table_status: clearing } },
  combine: { title: '并台中', color: '#000000', filter: { table_status: combined } },
}

/** A disabled table is offered to nobody, though it is free. */
export const isOffered = ({ table_status, status }: Pick<DiningTable, 'table_status' | 'status'>) =>
  table_status !== free || status === Flag.on
const disabled = { title: '已禁用', color: '#c0c4cc' }

export function statusOf(table: Pick<DiningTable, 'table_status' | 'order_status' | 'status'>) {
  const { table_status, order_status } = table
  // Has to come first, since a disabled table is also free and would otherwise read as 空闲中. A
  // table in use keeps its real state even when disabled.
  if (!isOffered(table)) return disabled
  // Without the `!!table_status` test a table lacking a state would match the empty filter of
  // `count`. The order state matters for tables in use alone.
  const fitting = Object.values(TableStatus).find(
    ({ filter }) =>
      !!table_status &&
      filter.table_status === table_status &&
      (table_status !== inUse || (filter.order_status ?? 0) === (order_status ?? 0)),
  )
  // When no filter fits, an order state above none reads as being served, the rest as idle.
  return fitting ?? (order_status > TableOrderStatus.none ? TableStatus.ordered : TableStatus.idle)
}

/**
 * Missing parts, and the area when it isn't wanted, are filtered out so that no stray blanks
 * remain.
 */
export const tableName = ({ area_type, type, title }: DiningTable, withArea = true) =>
  [withArea && area_type?.title, type?.title, title].filter(Boolean).join(' ')

/** How long the guests have been served. */
export function getInterval(seconds: number) {
  const hours = Math.floor(seconds / 3600)
  const minutes = Math.floor((seconds % 3600) / 60)
  // The fallback applies to the joined text, as `+` binds tighter than `||`. 3700 seconds give
  // 1时1分, 7200 give 2时, and less than a minute gives 1分.
  return (hours > 0 ? `${hours}时` : '') + (minutes > 0 ? `${minutes}分` : '') || '1分'
}

/** The back end's `order_num` counts paid orders only. */
export function withUnpaidOrders(figures: StoreStatistics): StoreStatistics {
  // Must run once per answer: 10 paid and 2 unpaid orders become 10 and 12, but a second run would
  // take the 12 as paid and make 14.
  const pay_num = figures.order_num || figures.pay_num || 0
  return { ...figures, pay_num, order_num: pay_num + (figures.start_num ?? 0) }
}

/**
 * `standingLines` turns a missing or 0 status into `toPay` before looking here, so lines not yet
 * marked as paid stay on the table.
 */
const isStanding = [
  OrderGoodsStatus.toPay,
  OrderGoodsStatus.paid,
  OrderGoodsStatus.partlyRefunded,
  OrderGoodsStatus.refunded,
]
/** What is still to be made and served: without what went back. */
export const linesLeft = (lines: OrderGoodsLine[] | undefined) =>
  (lines ?? [])
    .filter(({ status, weight, is_refund }) => status !== OrderGoodsStatus.returned && !(weight && is_refund))
    .map((line) => ({ ...line, goods_count: line.goods_count - (line.refund_num ?? 0) }))
    .filter(({ goods_count }) => goods_count > 0)
/** What is on the table: without vouchers, too. Lines paid after the meal have status 0, or none. */
export const standingLines = (lines: OrderGoodsLine[]) =>
  linesLeft(lines).filter(
    ({ status, types }) => isStanding.includes(status || OrderGoodsStatus.toPay) && types !== ComboType.voucher,
  )
