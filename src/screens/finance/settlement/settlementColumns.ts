/*
 * Defines the columns of an order's settlement, for the list on the screen and for the exported
 * sheet. `settlementColumns` pairs a key and a title with a function that reads the amount from an
 * order. `settlementSheet` looks up most of its money cells there by key, so a changed amount
 * reaches both. `settlementState` words the state of an order, and `isCounted` tells whether its
 * amounts belong in the totals.
 */
import type { Order, OrderSettlement } from '@/api/OrderApi'
import { SettlementStatus } from '@/api/codes/money'
import { cancelledStatuses, DeliveryMethod, RefundStatus, unpaidStatuses } from '@/api/codes/order'
import type { OfferedColumn } from '@/components/list/columns'
import type { SubsidyKind } from '@/components/statistics/subsidies'
import { codeEntry, codeTitle, type CodeEntry, type CodeTable } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { add, multiply, subtract, type Amount } from '@/core/money'
import { parseTime } from '@/core/time'
import { listPayTypes, splitSettleStatuses } from '@/screens/orders/shared/codes'
import { refunded } from '@/screens/orders/shared/offers'

/**
 * The result may be undefined, as when an order has no `item`; whoever uses it must cope with
 * that.
 */
type AmountOf = (order: Order) => Amount

/** All the money went back after the meal. */
const isRefunded = ({ refund_status }: Order) => refund_status === RefundStatus.approved

/**
 * The first match wins, so the order of the checks matters. A cancelled order whose split still
 * awaits settlement reads 已取消, not 待结算, and a refunded one reads 已退款 whatever its split says.
 */
export function settlementState(order: Order): CodeEntry {
  const { status, is_split_success } = order
  if (cancelledStatuses.includes(status)) return { title: '已取消', type: 'danger' }
  if (isRefunded(order)) return { title: '已退款', type: 'danger' }
  if (unpaidStatuses.includes(status)) return { title: '未付款', type: 'info' }
  if (is_split_success === SettlementStatus.awaiting) return { title: '待结算', type: 'danger' }
  const settled = codeEntry(splitSettleStatuses, is_split_success)
  // The type comes after the spread, so it replaces the one from the table. A code that the table
  // doesn't know gives a dash without a type.
  return settled ? { ...settled, type: 'success' } : { title: '-' }
}

/** Whether the statistics count an order. */
export const isCounted = (order: Order) =>
  ![...unpaidStatuses, ...cancelledStatuses].includes(order.status) && !isRefunded(order)

/**
 * An order with no `type_number` and a `merchant_number` of 12 reads "#12"; with neither, a bare
 * "#" is left.
 */
export const serialNumber = (order: Order) => order.type_number || `#${order.merchant_number ?? ''}`

/**
 * Makes a reader for one field of `item`. The type keeps out `pull_order_number`, so no money
 * column can name it.
 */
const settled =
  (field: Exclude<keyof OrderSettlement, 'pull_order_number'>): AmountOf =>
  (order) =>
    order.item?.[field]
/**
 * Adds the platform's and the agent's share of one kind: 'red' reads `red_platform` and
 * `red_agent`. A new kind needs both fields in `item`.
 */
const subsidy =
  (kind: Exclude<SubsidyKind, 'full_send'>): AmountOf =>
  ({ item }) =>
    add(item?.[`${kind}_platform`], item?.[`${kind}_agent`])
/**
 * Uses the two stored totals rather than adding up the kinds.
 */
const allSubsidies: AmountOf = ({ item }) => add(item?.platform_subsidy_price, item?.agent_subsidy_price)

/**
 * A lookup by key that goes on to use `amount` must name a column that has one.
 */
export interface SettlementColumn extends OfferedColumn {
  /** The columns without one show a code, which has no total. */
  amount?: AmountOf
}
/**
 * Access fields that `money` spreads into a column. A column made without them names no source.
 */
const staff = { source: ['SYS', 'AGENT'] }
const staffWithAgents = { ...staff, mod: ['agent'] }
const shop = { source: ['MERCHANT'] }
const money = (key: string, title: string, amount: AmountOf, access = {}): SettlementColumn => ({
  key,
  title,
  amount,
  ...access,
})

/**
 * Keys must stay unique, since lookups take the first match, and a key needn't name the field it
 * reads: `platform_subsidy_price` shows `platform_price`. Two columns are titled 平台收入: the one for
 * shops adds the agent's share, the one for staff doesn't. Signs matter too: a delivery of 5 shows
 * as -5 when the platform delivers and as 5 otherwise. A price of 100 with 30 still owed counts as
 * 70 paid. Goods bought at 3 twice and at 4 once cost 10. A full refund or a cancelled order
 * counts 0 as a partial refund.
 */
export const settlementColumns: SettlementColumn[] = [
  { key: 'merchant_number', title: '订单序号' },
  { key: 'delivery_method', title: '订单类型' },
  { key: 'pay_types', title: '支付方式' },
  { key: 'is_split_success', title: '结算状态' },
  // An open table still owes a part of its price.
  money('pay_price', '用户实付', ({ pay_price, behind_pay_price }) => subtract(pay_price, behind_pay_price)),
  money('platform_subsidy_price', '平台收入', settled('platform_price'), staffWithAgents),
  money('agent_income', '代理收入', settled('platform_agent_price'), staffWithAgents),
  money('chain_balance', '总店收入', settled('chain_balance')),
  money('merchant_income', '商户收入', settled('balance')),
  money('delivery_income', '配送收入', settled('platform_delivery_balance'), staffWithAgents),
  money('platform_income', '平台收入', ({ item }) => add(item?.platform_price, item?.platform_agent_price), shop),
  money('goods_original_price', '商品原价', settled('goods_original_price')),
  money('goods_activity_price', '商品特价', (order) => order.goods_activity_price),
  money('goods_price', '商品价格', (order) => order.goods_price),
  money('purchase_price', '采购价', ({ goods }) =>
    add(...(goods ?? []).map((line) => multiply(line.purchase_price, line.goods_count))),
  ),
  money('package_price', '包装费', (order) => order.package_price),
  money('platform_package_price', '平台包装费(平台收入)', settled('platform_package_price')),
  money('box_price', '餐盒费', (order) => order.box_price),
  money('order_price', '订单总额', (order) => order.order_price),
  money('refund_part_price', '部分退款金额', (order) =>
    cancelledStatuses.includes(order.status) || isRefunded(order) ? 0 : refunded(order),
  ),
  money('delivery_pay_price', '用户支付配送费', (order) => order.delivery_pay_price),
  money('delivery_fee', '配送费', (order) =>
    multiply(order.item?.delivery, order.delivery_method === DeliveryMethod.platform ? -1 : 1),
  ),
  money('platform_delivery_price', '平台补贴配送费', settled('platform_delivery_price')),
  money('merchant_mul_delivery', '商家补贴配送费', ({ item }) => multiply(item?.merchant_mul_delivery, -1)),
  money('discounted_price', '活动总优惠', (order) => order.discounted_price),
  money('full_reduction_price', '满减活动', (order) => order.full_reduction_price),
  money('new_user_platform_price', '平台新用户', subsidy('platform_new_member')),
  money('new_user_price', '门店新客活动', (order) => order.new_user_price),
  money('platform_rake_price', '订单抽成', settled('platform_rake_price')),
  money('platform_purchase_price', '采购商品平台增值', settled('platform_purchase_price')),
  money('goods_rake_price', '商品抽成', settled('goods_rake_price')),
  money('package_rake_price', '包装费抽成', settled('package_rake_price')),
  money('box_rake_price', '餐盒费抽成', settled('box_rake_price')),
  money('delivery_rake_price', '自配送费抽成', settled('delivery_rake_price')),
  money('platform_subsidy', '平台补贴', allSubsidies, shop),
  money('agent_subsidy', '代理补贴', settled('agent_subsidy_price'), staff),
  money('full_reduction_subsidy', '满减活动补贴', subsidy('full_reduction'), shop),
  money('bargain_goods_subsidy', '商品活动补贴', subsidy('bargain_goods'), shop),
  money('platform_new_user_subsidy', '平台新人活动补贴', subsidy('platform_new_member'), shop),
  money('merchant_new_user_subsidy', '门店新客活动补贴', subsidy('merchant_new_member'), shop),
  money('red_activity_subsidy', '红包活动补贴', subsidy('red'), shop),
]

/** The sheet words two of them unlike the screen. */
const exportedMethods: CodeTable = {
  [DeliveryMethod.platform]: { title: '平台配送' },
  [DeliveryMethod.shop]: { title: '店内自配' },
  [DeliveryMethod.pickup]: { title: '用户自取' },
  [DeliveryMethod.aggregated]: { title: '聚合配送' },
}

/**
 * A cell that comes out as 0 or empty becomes a dash.
 */
const orDash = (amountOf: AmountOf) => (order: Order) => amountToCell(amountOf(order)) || '-'
function asOnScreen(key: string, header?: string): Column<Order> {
  // The sheet is built as the module loads, so an unknown key fails right then. A key without an
  // amount fails only when a cell is made.
  const { title, amount } = settlementColumns.find((column) => column.key === key)!
  return [header ?? title, orDash(amount!)]
}
/**
 * The arrow keeps `map` from passing the index on as the header.
 */
const allAsOnScreen = (...keys: string[]) => keys.map((key) => asOnScreen(key))

/**
 * The sheet's own cells differ from the screen's in places. 商品原价 shows only where it differs from
 * the goods price: 25 against 20 gives 25, while 20 against 20 gives a dash. A 配送费 of zero leaves
 * the cell empty instead.
 */
export const settlementSheet: Column<Order>[] = [
  ['下单时间', (order) => parseTime(order.order_time)],
  ['订单序号', serialNumber],
  ['订单类型', (order) => codeTitle(exportedMethods, order.delivery_method)],
  ['支付方式', (order) => codeTitle(listPayTypes, order.pay_types)],
  ['结算状态', (order) => settlementState(order).title],
  asOnScreen('merchant_income'),
  ['交易手续费', orDash(settled('rec_fee'))],
  asOnScreen('delivery_income'),
  [
    '商品原价',
    orDash(({ item, goods_price }) =>
      add(item?.goods_original_price) === add(goods_price) ? 0 : item?.goods_original_price,
    ),
  ],
  ...allAsOnScreen('goods_activity_price', 'goods_price', 'package_price'),
  asOnScreen('platform_package_price', '平台包装费（平台收入）'),
  asOnScreen('box_price'),
  asOnScreen('order_price', '商户营业额'),
  ...allAsOnScreen('delivery_pay_price', 'pay_price'),
  [
    '配送费',
    ({ item, delivery_method }) => multiply(item?.delivery, delivery_method === DeliveryMethod.platform ? -1 : 1) || '',
  ],
  ...allAsOnScreen('platform_delivery_price', 'merchant_mul_delivery', 'discounted_price', 'full_reduction_price'),
  ...allAsOnScreen('new_user_price', 'platform_rake_price', 'chain_balance', 'platform_purchase_price'),
  ...allAsOnScreen('goods_rake_price', 'package_rake_price', 'box_rake_price', 'delivery_rake_price'),
  ['平台补贴', allSubsidies],
  ...allAsOnScreen(
    'full_reduction_subsidy',
    'platform_new_user_subsidy',
    'merchant_new_user_subsidy',
    'red_activity_subsidy',
  ),
]
