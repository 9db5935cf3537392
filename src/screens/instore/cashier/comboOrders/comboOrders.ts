/*
 * Supplies a set-meal order list with its filter choices, its search check, its status wording and
 * its export columns. The tables are plain constants, and the functions work only from their
 * arguments, so nothing here depends on the order of calls. An exported row passes through the
 * columns: one asks for the status wording, which joins the order's own state with its refund
 * state, and the money columns share a helper that leaves zero amounts blank.
 */
import type { Order, OrderSettlement } from '@/api/OrderApi'
import { cancelledStatuses, DeliveryStatus, OrderStatus } from '@/api/codes/order'
import { payTypes } from '@/components/codes/payTypes'
import { codeTitle } from '@/core/codeTable'
import { amountToCell, signedFormat, type Column } from '@/core/export'
import { decimal, multiply, type Amount } from '@/core/money'
import { parseTime } from '@/core/time'
import { listRefundStatus, stateReader } from '@/screens/orders/shared/status'

/**
 * A status is a list even where it holds a single code, so the tab for cancelled orders fits the
 * same shape. The first tab has undefined and so names no status at all.
 */
export const statusTabs = [
  { name: '不限', status: undefined },
  { name: '待使用', status: [OrderStatus.delivered] },
  { name: '已使用', status: [OrderStatus.completed] },
  { name: '待支付', status: [OrderStatus.toPay] },
  { name: '已退款/取消', status: cancelledStatuses },
  { name: '支付中', status: [OrderStatus.paying] },
]

/**
 * Being constant, the keywords keep their literal types, so a misspelt one fails at compile time
 * where these types are used.
 */
export const keywordKinds = [
  { name: '订单号', keyword: 'order_number' },
  { name: '商户名称', keyword: 'merchant_title' },
  { name: '交易单号', keyword: 'transaction_id' },
  { name: '用户ID', keyword: 'uid' },
  { name: '订单ID', keyword: 'order_id' },
] as const

export const timeKinds = [
  { name: '下单时间', prefix: '' },
  { name: '预计送达时间', prefix: 'scheduled_' },
]

const longestOrderNumber = 22
/**
 * Gives the message to show, or undefined when the search may go ahead. Empty or absent fields
 * pass, and the user ID is tested first, so one problem is told at a time.
 */
export function keywordProblem({ uid, order_number = '' }: { uid?: string; order_number?: string }) {
  if (uid && !/^\d+$/.test(uid)) return '用户ID必须为数字'
  // Only the length counts: 22 characters pass, 23 don't.
  return order_number.length > longestOrderNumber ? '请输入正确的订单号' : undefined
}

/** A set-meal order's state, and the caption and target status of its next step. */
export const orderStatus = stateReader({ status: '', option: '', param: 0 }, [
  [{ status: OrderStatus.toPay }, { status: '待支付', option: '确认支付', param: OrderStatus.toAccept }],
  [{ status: OrderStatus.toAccept }, { status: '待接单', option: '确认接单', param: OrderStatus.preparing }],
  [{ status: OrderStatus.preparing }, { status: '待{dining}', option: '{dining}', param: OrderStatus.inDelivery }],
  [{ status: OrderStatus.delivered }, { status: '待使用' }],
  [{ status: OrderStatus.completed }, { status: '已使用' }],
  [{ status: OrderStatus.closed }, { status: '已完成' }],
  [{ status: OrderStatus.cancelledByCustomer }, { status: '已退款' }],
  [{ status: OrderStatus.cancelledByShop, delivery: DeliveryStatus.neverSent }, { status: '超时未发单取消' }],
  [{ status: OrderStatus.cancelledByShop }, { status: '已取消(商家取消)' }],
  [{ status: OrderStatus.paymentTimedOut }, { status: '已取消(支付超时)' }],
  [{ status: OrderStatus.paying }, { status: '支付中', option: '确认支付', param: OrderStatus.toAccept }],
])

/**
 * Words for the export's status column. A completed order without a refund title reads 已使用; with a
 * title T it reads 已使用(T); when the refund state hides the order's own status, T stands alone.
 */
function statusText(order: Order) {
  const { title, showOrderStatus } = listRefundStatus(order)
  return showOrderStatus ? orderStatus(order).status + (title && `(${title})`) : title
}

/**
 * Zero becomes an empty cell here. The order total and the amount paid bypass this helper, so a
 * zero stays visible in them.
 */
const amount = (value: Amount) => (decimal(value).eq(0) ? '' : amountToCell(value))
/**
 * Builds a column from one settlement field. An order without `item` yields undefined for the
 * field instead of throwing.
 */
const settled = (title: string, field: keyof OrderSettlement): Column<Order> => [
  title,
  ({ item }) => amount(item?.[field]),
]

/** What platform and agents earn is not for shops. */
export const exportColumns = (withShares: boolean): Column<Order>[] => [
  ['订单编号', 'order_number'],
  ['订单号', ({ merchant_number }) => merchant_number || ''],
  ['下单日期', ({ order_time }) => parseTime(order_time, '{y}-{m}-{d}')],
  ['下单时间', ({ order_time }) => parseTime(order_time, '{h}:{i}:{s}')],
  ['店铺ID', ({ merchant }) => merchant?.id || '-'],
  ['店铺名称', ({ merchant }) => merchant?.title || '-'],
  ['用户ID', ({ uid }) => uid || ''],
  ['支付方式', ({ pay_types }) => codeTitle(payTypes, pay_types)],
  ['订单状态', statusText],
  ['套餐信息', ({ set_meal, goods_num }) => (set_meal ? `${set_meal.set_meal_title} x${goods_num}` : '')],
  ['订单备注', 'remark'],
  ['订单来源', ({ source }) => source || ''],
  ['套餐价格', ({ goods_price }) => amount(goods_price), signedFormat],
  ['订单总额', ({ order_price }) => amountToCell(order_price)],
  ['用户实付', ({ pay_price }) => amountToCell(pay_price)],
  settled('订单配送费', 'delivery'),
  settled('订单总抽成', 'platform_rake_price'),
  ['商品抽成', ({ goods_rake_price }) => amount(multiply(goods_rake_price, -1)), signedFormat],
  settled('总店收入', 'chain_balance'),
  settled('商户收入', 'balance'),
  settled('交易手续费', 'rec_fee'),
  ...(withShares
    ? [
        settled('代理补贴', 'agent_subsidy_price'),
        settled('平台补贴', 'platform_subsidy_price'),
        settled('代理收入', 'platform_agent_price'),
        settled('平台收入', 'platform_price'),
      ]
    : []),
]
