/*
 * Describes the spreadsheet export of orders as a list of columns, each a title with a function
 * that writes the cell from an order, and for some a number format. Small factories build most of
 * these functions from a field name and settle how nothing is written: as an empty cell or as
 * zero. `orderColumns` puts them together for one of the two list forms, with extra columns for
 * the search and, on request, the shares. The writers hold no state, so a column can be moved or
 * reused freely.
 */
import type { Order, OrderGoodsLine, OrderSettlement } from '@/api/OrderApi'
import { DeliveryMethod } from '@/api/codes/order'
import { lineTotal, orderedQuantity } from '@/components/codes/orderedQuantity'
import { codeTitle } from '@/core/codeTable'
import type { Cell } from '@/core/excel'
import { amountToCell, signedFormat, type Column } from '@/core/export'
import { decimal, multiply, type Amount } from '@/core/money'
import { parseTime } from '@/core/time'
import { cardStatus, type OrderListForm } from '../cards/cardStatus'
import { readSceneForm } from '../shared/record'
import { sceneRows } from '../shared/sceneAnswers'
import { listRefundStatus } from '../shared/status'
import { orderFilters } from './orderFilters'

/**
 * The names of the fields whose type fits a cell as it is; objects and lists become `never` and
 * drop out of the union. Without `-?` the optional fields would add undefined to it.
 */
type Field = { [Name in keyof Order]-?: Order[Name] extends Cell ? Name : never }[keyof Order]
type Write = (order: Order) => Cell

/**
 * Anything falsy becomes an empty cell, so a `uid` of 0 isn't written as a number. Amounts where
 * zero means something need `amountOrZero`.
 */
const plain =
  (field: Field): Write =>
  (order) =>
    order[field] || ''
/**
 * Keeps a zero visible, for totals and payments where an empty cell would look like missing data.
 */
const amountOrZero =
  (field: Field): Write =>
  (order) =>
    amountToCell(order[field])
/** An amount of nothing leaves its cell empty. */
const amount = (value: Amount): Cell => (decimal(value).eq(0) ? '' : amountToCell(value))
/**
 * For what is taken off: '3' is written as -3. Zero still leaves the cell empty, because `amount`
 * compares after the sign was turned.
 */
const less = (value: Amount) => amount(multiply(value, -1))
const plus = (title: string, field: Field): Column<Order> => [title, (order) => amount(order[field]), signedFormat]
const minus = (title: string, field: Field): Column<Order> => [title, (order) => less(order[field]), signedFormat]
/**
 * Reads from the order's settlement in `item`, which an order may lack, hence the optional access.
 */
const settled =
  (field: keyof OrderSettlement): Write =>
  ({ item }) =>
    amount(item?.[field])
const ordered =
  (format: string): Write =>
  ({ order_time }) =>
    parseTime(order_time, format)

/**
 * A pickup order without a pickup number falls back on the ordinary one; for other methods a
 * pickup number is ignored.
 */
export const receiverPhone: Write = ({ delivery_method, pick_up_mobile, mobile }) =>
  delivery_method === DeliveryMethod.pickup && pick_up_mobile ? pick_up_mobile : mobile
/**
 * Unlike the phone, a pickup time has no fallback to the scheduled one. An empty or zero time is
 * passed on as undefined.
 */
export const expectedAt: Write = ({ delivery_method, pick_up_time, scheduled_time }) =>
  parseTime((delivery_method === DeliveryMethod.pickup ? pick_up_time : scheduled_time) || undefined, '{m}-{d} {h}:{i}')
export const orderedAt = ordered('{y}-{m}-{d} {h}:{i}:{s}')

/** The state as the card tells it, the refund's in brackets behind it. */
export function statusText(form: OrderListForm, order: Order): string {
  // Some refund states replace the order's own: a pending refund gives just 退款待审核. Otherwise the
  // title follows in brackets, as in 已完成(退款已驳回), and an empty title adds none.
  const { title, showOrderStatus } = listRefundStatus(order)
  if (!showOrderStatus) return title
  return cardStatus[form](order).status + (title && `(${title})`)
}

/**
 * Empty parts are filtered out before joining, so a dish without variants gets no stray dashes:
 * 面-大-加蛋 x2 20, but 汤 x1 0.1. Every line ends with a line break, the last one too.
 */
const lineText = (line: OrderGoodsLine) =>
  `${[line.title, line.standard, line.attach].filter(Boolean).join('-')} ${orderedQuantity(line)} ${lineTotal(line) ?? '-'}\n`

function goodsText({ goods, scene_info, scene_form }: Order): string {
  // Goods take precedence over a scene form. An empty list of goods also ends here and gives an
  // empty text.
  if (goods) return goods.map(lineText).join('')
  if (!scene_info) return ''
  // Uploaded files can't be told in a cell and are skipped. A question with choices yields one
  // answer for each chosen label, any other its text.
  const answers = sceneRows(scene_info.component, readSceneForm(scene_form)).flatMap(({ files, choices, text }) =>
    files ? [] : (choices?.map(({ label }) => label) ?? [text]),
  )
  return `超级场景(${scene_info.title ?? ''})${answers.map((answer) => `[${answer}]`).join('')}`
}

/** One row for each order. What platform and agents earn is not for shops. */
export function orderColumns(form: OrderListForm, withShares: boolean): Column<Order>[] {
  const isQuery = form === 'query'
  // Spread into the lists below, this adds its columns in place for the search and nothing for the
  // list, so the others keep their order.
  const onlyQuery = (...columns: Column<Order>[]) => (isQuery ? columns : [])
  const shares: Column<Order>[] = [
    ['配送收入', (order) => amount(order.platform_delivery_balance)],
    ...onlyQuery(['代理补贴', settled('agent_subsidy_price')], ['平台补贴', settled('platform_subsidy_price')]),
    ['代理收入', settled('platform_agent_price')],
    ['平台收入', settled('platform_price')],
  ]
  // The order here is the order in the sheet, and the export tests check the number of columns and
  // some of their places. 订单配送费 turns its sign with the delivery method: a fee of 4 is written as
  // -4 for platform delivery and as 4 for the others.
  return [
    ['订单编号', plain('order_number')],
    ['订单号', plain('merchant_number')],
    ['交易单号A', plain('pay_transaction_id')],
    ['交易单号B', plain('platform_pay_transaction_id')],
    ...onlyQuery(['下单日期', ordered('{y}-{m}-{d}')]),
    ['下单时间', isQuery ? ordered('{h}:{i}:{s}') : orderedAt],
    ['店铺ID', ({ merchant }) => merchant?.id || '-'],
    ['店铺名称', ({ merchant }) => merchant?.title || '-'],
    ['用户ID', plain('uid')],
    ['用户名称', ({ member }) => (member ? member.user_name : '-')],
    ...onlyQuery(['支付方式', ({ pay_types }) => codeTitle(orderFilters.query.payTypes, pay_types)]),
    ['收货人', plain('name')],
    ['收货人电话', receiverPhone],
    ['收货地址', plain('address')],
    ['配送员ID', plain('deliverer_id')],
    ['配送员姓名', plain('deliverer_name')],
    ['配送员电话', plain('deliverer_mobile')],
    ['订单状态', (order) => statusText(form, order)],
    ['退款说明', plain('refund_reason')],
    ['商品信息', goodsText],
    ['订单备注', plain('remark')],
    ...onlyQuery(['订单来源', plain('source')]),
    plus('商品价格', 'goods_price'),
    plus('包装费', 'package_price'),
    ['平台包装费（平台收入）', settled('platform_package_price')],
    plus('餐盒费', 'box_price'),
    ['订单总额', amountOrZero('order_price')],
    ['用户支付配送费', amountOrZero('delivery_pay_price')],
    ['活动总优惠', amountOrZero('discounted_price')],
    minus('满减活动', 'full_reduction_price'),
    minus('门店新客活动', 'new_user_price'),
    minus('商品特价活动', 'goods_activity_price'),
    ['用户实付', amountOrZero('pay_price')],
    ['商家承担满减活动', settled('full_reduction_activity')],
    ['商家承担门店新客活动', settled('new_user_activity')],
    plus('平台补贴配送费', 'platform_delivery_price'),
    minus('商家补贴配送费', 'merchant_mul_delivery'),
    [
      '订单配送费',
      ({ item, delivery_method }) => (delivery_method === DeliveryMethod.platform ? less : amount)(item?.delivery),
    ],
    ['订单总抽成', settled('platform_rake_price')],
    minus('商品抽成', 'goods_rake_price'),
    minus('包装费抽成', 'package_rake_price'),
    minus('餐盒费抽成', 'box_rake_price'),
    minus('配送费抽成', 'delivery_rake_price'),
    ['总店收入', settled('chain_balance')],
    ['商户收入', settled('balance')],
    ['交易手续费', settled('rec_fee')],
    ...(withShares ? shares : []),
  ]
}
