/*
 * Holds what the two order lists can be filtered by, and turns a person's choice into the fields
 * of a request. Tabs, keyword kinds and time kinds are built from shared definitions, but each
 * form arranges them in its own order. A choice stores only places in those lists, so it has to be
 * read with the form it was made for. `statesOf` supplies the states of a tab and `choiceInQuery`
 * the keyword and time, while `keywordFault` tells whether the keyword can be looked up at all.
 */
import type { OrderFilter } from '@/api/OrderApi'
import { cancelledStatuses, DeliveryMethod, DeliveryStatus, OrderStatus, RefundStatus } from '@/api/codes/order'
import type { KeywordKind } from '@/components/list/keyword'
import type { CodeTable } from '@/core/codeTable'
import { endOfDay, startOfDay, type DateRange } from '@/core/dateRange'
import type { OrderListForm } from '../cards/cardStatus'
import { listPayTypes } from '../shared/codes'
import { payTypes } from '@/components/codes/payTypes'

export type States = Pick<OrderFilter, 'status' | 'delivery_status' | 'delivery_method' | 'refund_status'>
export interface OrderStatusTab extends States {
  name: string
}
/**
 * `Extract` leaves the string keys alone, since a keyword's field name is used as a key of the
 * request.
 */
type KeywordField = Extract<keyof OrderFilter, string>
/**
 * Put before `start` and `end` to name the two bounds, so the empty prefix means plain `start` and
 * `end`.
 */
type TimePrefix = '' | 'scheduled_' | 'finish_'

interface FormOfFilters {
  tabs: OrderStatusTab[]
  keywords: (KeywordKind & { keyword: KeywordField })[]
  times: { name: string; prefix: TimePrefix }[]
  payTypes: CodeTable
}

/**
 * Every method here brings the order to the customer; pickup is left out on purpose of the tabs
 * that use this list.
 */
const delivered = [DeliveryMethod.platform, DeliveryMethod.shop, DeliveryMethod.aggregated]
/**
 * A list that is left out doesn't restrict anything. Several tabs share a status and differ in the
 * delivery status: 待配送, 待骑手取餐 and 配送中 all have `inDelivery`. `atShop` occurs under both 待出餐 and
 * 待骑手取餐, where the order's status tells them apart.
 */
const states: Record<string, States> = {
  不限: {},
  待支付: { status: [OrderStatus.toPay], delivery_status: [DeliveryStatus.none] },
  待接单: { status: [OrderStatus.toAccept], delivery_status: [DeliveryStatus.none, DeliveryStatus.arrived] },
  待出餐: {
    status: [OrderStatus.preparing],
    delivery_status: [DeliveryStatus.none, DeliveryStatus.toAccept, DeliveryStatus.atShop],
  },
  待配送: {
    status: [OrderStatus.inDelivery],
    delivery_status: [DeliveryStatus.none, DeliveryStatus.toAccept],
    delivery_method: delivered,
  },
  待骑手取餐: {
    status: [OrderStatus.inDelivery],
    delivery_status: [DeliveryStatus.toCollect, DeliveryStatus.atShop],
    delivery_method: delivered,
  },
  待用户取餐: { status: [OrderStatus.delivered], delivery_method: [DeliveryMethod.pickup] },
  配送中: { status: [OrderStatus.inDelivery], delivery_status: [DeliveryStatus.onTheWay] },
  已送达: {
    status: [OrderStatus.inDelivery, OrderStatus.delivered],
    delivery_status: [DeliveryStatus.arrived, DeliveryStatus.completed],
  },
  已完成: { status: [OrderStatus.completed, OrderStatus.closed] },
  退款中: { refund_status: [RefundStatus.pending] },
  已取消: { status: cancelledStatuses },
}
/**
 * The names must match the keys of `states` exactly. The compiler doesn't check it, and an unknown
 * name would give a tab that filters nothing, like 不限.
 */
const tabs = (...names: string[]): OrderStatusTab[] => names.map((name) => ({ name, ...states[name] }))

/**
 * The keys are the request's own field names. A link that carries one of the list's keys fills in
 * the keyword control instead of a hidden filter.
 */
const keywordNames = {
  merchant_number: '日单号',
  order_number: '订单号',
  mch_id: '子商户号',
  transaction_id: '交易单号',
  merchant_title: '商户名称',
  name: '收货人',
  mobile: '收货人手机号',
  address: '收货人地址',
  deliverer_name: '配送员姓名',
  deliverer_mobile: '配送员手机号',
  goods_title: '商品名称',
  uid: '用户ID',
  pull_order_number: '拉取订单号',
  order_id: '订单ID',
}
const keywords = (...fields: (keyof typeof keywordNames)[]) =>
  fields.map((keyword) => ({ name: keywordNames[keyword], keyword }))

/**
 * `as const` keeps the prefix a literal type; as a plain string it wouldn't fit `TimePrefix`.
 */
const placed = { name: '下单时间', prefix: '' } as const
const expected = { name: '预计送达时间', prefix: 'scheduled_' } as const

/** What the two order lists filter by. Shops think in daily numbers and next steps, the search over many shops in order numbers and outcomes. */
export const orderFilters: Record<OrderListForm, FormOfFilters> = {
  list: {
    tabs: tabs(
      '不限',
      '待支付',
      '待接单',
      '待出餐',
      '待配送',
      '待骑手取餐',
      '待用户取餐',
      '配送中',
      '已送达',
      '已完成',
      '退款中',
      '已取消',
    ),
    keywords: keywords(
      'merchant_number',
      'order_number',
      'mch_id',
      'transaction_id',
      'merchant_title',
      'name',
      'mobile',
      'address',
      'deliverer_name',
      'deliverer_mobile',
      'goods_title',
      'uid',
    ),
    times: [placed, expected],
    payTypes: listPayTypes,
  },
  query: {
    tabs: tabs(
      '不限',
      '已完成',
      '已送达',
      '配送中',
      '待配送',
      '待出餐',
      '待接单',
      '待骑手取餐',
      '待用户取餐',
      '待支付',
      '退款中',
      '已取消',
    ),
    keywords: keywords(
      'order_number',
      'merchant_title',
      'merchant_number',
      'mch_id',
      'transaction_id',
      'name',
      'mobile',
      'address',
      'deliverer_name',
      'deliverer_mobile',
      'goods_title',
      'uid',
      'pull_order_number',
      'order_id',
    ),
    times: [placed, expected, { name: '订单完成时间', prefix: 'finish_' }],
    payTypes,
  },
}

export const deliveryKinds: CodeTable = {
  0: { title: '-' },
  1: { title: '平台配送' },
  2: { title: '店内自配送' },
  4: { title: '团队配送' },
}
export const settlementStates: CodeTable = { 0: { title: '-' }, 1: { title: '已结算' }, 2: { title: '待结算' } }

/** What is typed and chosen beside the selects; kinds and tab by their places in the lists above. */
export interface OrderChoice {
  keyword: string
  /**
   * A place in the keywords of one form: 0 means 日单号 in the list but 订单号 in the search.
   */
  keywordType: number
  timeType: number
  /**
   * Start and end together, or null when time doesn't filter.
   */
  time: DateRange | null
  /**
   * Left undefined when no tab fits, as for a link whose status several tabs share.
   */
  tab?: number
}

/** Settled or not is only told of orders on their way to the money. */
const settling = [
  OrderStatus.preparing,
  OrderStatus.inDelivery,
  OrderStatus.delivered,
  OrderStatus.completed,
  OrderStatus.closed,
]

/**
 * A tab without a status, such as 不限 or 退款中, stands for every status, so the default puts the
 * whole settling set in its place. 待支付 has none of these and gives an empty list.
 */
const settlingIn = ({ status = settling }: States) => status.filter((code) => settling.includes(code))
/**
 * True for tabs like 待支付 and 待接单, where a settlement filter would leave no status to ask for.
 */
export const excludesSettlement = (shown: States) => !settlingIn(shown).length

/** The states that a search asks for. */
export function statesOf(shown: States, split: number | undefined): States {
  const { status, delivery_status, delivery_method, refund_status } = shown
  // A `split` of 0 or undefined leaves the statuses alone; otherwise 不限 becomes the five settling
  // ones. All four keys are returned even when undefined, so spreading the result over earlier
  // filters clears what another tab had set.
  return { status: split ? settlingIn(shown) : status, delivery_status, delivery_method, refund_status }
}

/** Keyword and time as they travel. The order list sends an empty keyword too. */
export function choiceInQuery(form: OrderListForm, { keyword, keywordType, timeType, time }: OrderChoice): OrderFilter {
  const { keywords: kinds, times } = orderFilters[form]
  // Read even without a time, so `timeType` must be a valid place in this form; 2 exists only in
  // the search.
  const { prefix } = times[timeType]!
  // With time [1, 2] and `timeType` 1 this gives `scheduled_start` 1 and `scheduled_end` 2.
  // `Number` leaves timestamps as they are and turns dates into milliseconds.
  return {
    ...(keyword || form === 'list' ? { [kinds[keywordType]!.keyword]: keyword } : {}),
    ...(time ? { [`${prefix}start`]: Number(time[0]), [`${prefix}end`]: Number(time[1]) } : {}),
  }
}

/**
 * The longest that is still accepted: 22 characters pass, 23 are refused.
 */
const longestOrderNumber = 22
/** Numbers of the aggregated delivery service are longer. */
const isServiceNumber = (text: string) => text.toUpperCase().startsWith('Q')

/** Why a keyword can't be looked up; empty when it can. */
export function keywordFault(form: OrderListForm, { keyword, keywordType }: OrderChoice): string {
  const field = orderFilters[form].keywords[keywordType]!.keyword
  // An empty keyword passes, because `Number('')` is 0. The list form doesn't check this, so 12a
  // goes through there.
  if (form === 'query' && field === 'uid' && Number.isNaN(Number(keyword))) return '用户ID必须为数字'
  return field === 'order_number' && keyword.length > longestOrderNumber && !isServiceNumber(keyword)
    ? '请输入正确的订单号'
    : ''
}

/** A week back to the end of today. */
export const usualWindow = (): DateRange => [startOfDay(7), endOfDay()]
