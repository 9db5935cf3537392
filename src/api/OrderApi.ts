/*
 * Holds the requests for orders, from finding them and moving them on to refunds, payment,
 * printing, ticket templates and statistics, and passes on the record types so that callers import
 * from one place. Queries that can contain lists are written into the address by `withQuery`; the
 * other GET requests hand their fields over as `params`. Some GET requests change something and
 * carry `acts: true`, the sign that they must not be treated as harmless reads. No state is kept
 * between calls, so after a change the caller has to fetch the order or the figures again.
 */
import { request, withQuery, type ItemResult, type ListResult, type Money, type Paging } from '@/core/request'
import type { ComboCoupon, DelivererAppraise, Order, OrderCoupon, OrderLog, OrderSplitReceiver } from './records/order'
import type {
  GoodsSalesStatisticRow,
  GoodsSalesTotals,
  MerchantStatisticRow,
  OrderSourceStatisticRow,
  PayTypeStatisticRow,
  PlatformStatisticRow,
  StatisticResult,
  SvOrderStatisticRow,
} from './records/statistics'

export * from './records/order'
export * from './records/statistics'

/** Unix seconds. */
export interface Period {
  /**
   * Both ends are optional, and the functions that default to `{}` then send no period of their
   * own. A value from `Date.now()` must be divided by 1000 and rounded first.
   */
  start_at?: number
  end_at?: number
}
/** Any one of them names the order. */
export interface OrderKey {
  /**
   * Since the three are optional, an empty object compiles too; it is up to the caller to fill in
   * at least one.
   */
  id?: number
  order_number?: string
  pick_up_code?: string
}

/** A list filters by "one of these"; times are milliseconds. */
export interface OrderFilter extends Paging {
  types?: number
  /**
   * A single value still needs its brackets: `[3]` for one status, `[3, 4]` for either of two.
   */
  status?: number[]
  delivery_status?: number[]
  delivery_method?: number[]
  refund_status?: number[]
  /** 1 the platform delivers, 2 the shop, 4 a team. */
  order_type?: number | null
  pay_types?: number
  /** 1 settled, 2 not yet. */
  split?: number
  is_scheduled?: number | null
  /** 1 orders at a table, 2 all others. */
  is_table?: number
  table_id?: number
  channel?: number
  area_id?: number
  merchant_id?: number
  floor_id?: number
  activity_id?: number
  activity_types?: number
  is_chain?: number
  sort?: string | null
  /**
   * These bounds differ from those of `Period` by a factor of 1000: midnight UTC on 1 January 2024
   * is 1704067200000 here and 1704067200 as `start_at`. Both are plain numbers, so the compiler
   * won't notice a mix-up.
   */
  start?: number
  end?: number
  scheduled_start?: number
  scheduled_end?: number
  finish_start?: number
  finish_end?: number
  order_id?: number | string
  order_number?: string
  merchant_number?: string
  pull_order_number?: string
  mch_id?: string
  transaction_id?: string
  merchant_title?: string
  name?: string
  mobile?: string
  address?: string
  deliverer_name?: string
  deliverer_mobile?: string
  goods_title?: string
  uid?: number | string
}

/**
 * The filter is already part of the address, so no `params` are given. It can hold lists such as
 * `status`, which is what sets it apart from the flat queries below.
 */
export const fetchOrderFilter = (query: OrderFilter = {}) =>
  request<ListResult<Order>>({ url: withQuery('order/orderFilter', query), method: 'GET' })
/** Answers the pick-up numbers alone. */
export const fetchOrderFilterByTypeNum = (query: OrderFilter = {}) =>
  request<ListResult<string>>({ url: withQuery('order/orderFilterByTypeNum', query), method: 'GET' })
export const fetchOrder = (query: OrderKey) =>
  request<ItemResult<Order>>({ url: 'order/order', method: 'GET', params: query })
export const fetchOrderCount = (query: Period = {}) =>
  request<{ count: number }>({ url: 'order/count', method: 'GET', params: query })

export interface OrderSurvey {
  wait_accept: number
  wait_meal_out: number
  wait_pick_up: number
  wait_delivery: number
  today: number
}
export const fetchOrderSurvey = (query: Period & { is_table?: number } = {}) =>
  request<OrderSurvey>({ url: 'order/survey', method: 'GET', params: query })

// What moves an order on. Several are GET requests that act: nothing may repeat them or send them ahead.
export const updateOrderStatus = (order: { order_id: number; status: number }) =>
  request({ url: 'order/orderStatus', method: 'PUT', data: order })
export const acceptMerchantOrder = (order: { order_id: number; status: number }) =>
  request({ url: 'order/merchantAccept', method: 'PUT', data: order })
/** A scanned order is named by what its code carries. */
export const finishMerchantOrder = (order: {
  /**
   * The id is called `order_id` here but `id` in `OrderKey`. A variable that holds `id` and
   * `status` still compiles, because the three names are optional, and the request would then go
   * out without an `order_id`.
   */
  order_id?: number
  order_number?: string
  pick_up_code?: string
  status: number
}) => request({ url: 'order/merchantFinish', method: 'PUT', data: order })
/**
 * Needs the transaction as well as the order number, unlike the two functions after it, which are
 * content with any `OrderKey`.
 */
export const completeOrder = (order: { order_number: string; transaction_id: string }) =>
  request({ url: 'order/orderSuccess', method: 'PUT', data: order })
export const completeOrderDelivery = (order: OrderKey) =>
  request({ url: 'order/deliverySuccess', method: 'PUT', data: order })
export const markOrderSuccess = (order: OrderKey) => request({ url: 'order/success', method: 'PUT', data: order })
/**
 * A GET that changes the order, hence `acts: true`. Without that mark it would look to `request`
 * like an ordinary read that may be sent again.
 */
export const pickUpOrder = (order: { order_id?: number; pick_up_code?: string }) =>
  request({ url: 'order/pickUpOrder', method: 'GET', params: order, acts: true })
export const sendTakeFoodNotify = (order: { order_id: number; pick_up_code: string }) =>
  request({ url: 'order/takeFoodNotify', method: 'PUT', data: order })
export const updateReceiverInfo = (receiver: { id: number; name: string; mobile: string; address: string }) =>
  request({ url: 'order/receiverInfo', method: 'PUT', data: receiver })
/**
 * Both times are required, so a caller who moves only one of them has to send the other along with
 * its present value.
 */
export const updateEstimateGetAt = (times: { id: number; estimate_get_at: number; estimate_arrival_at: number }) =>
  request({ url: 'order/estimateGetAt', method: 'PUT', data: times })
/**
 * Belongs to the `delivery/` addresses although it takes an `OrderKey`, as do the two functions
 * for cancelling a delivery.
 */
export const turnDelivery = (order: OrderKey) =>
  request({ url: 'delivery/turnDelivery', method: 'GET', params: order, acts: true })

/** `refund_source` says who bears the refund: 1 platform, 2 agent, 3 shop, 4 customer, 5 rider. */
export interface RefundOrderArguments {
  /**
   * Shared by `cancelOrder`, `refundOrderBySuccess` and `reverseOrder`, so a new required field
   * here affects the callers of all three.
   */
  id: number
  reason: string
  refund_source?: number
}
/**
 * The reason travels in the query, since a GET has no body here; `acts: true` keeps the
 * cancellation from being taken for a read.
 */
export const cancelOrder = (order: RefundOrderArguments) =>
  request({ url: 'order/cancelOrder', method: 'GET', params: order, acts: true })
export const refundOrderBySuccess = (order: RefundOrderArguments) =>
  request({ url: 'order/refundBySuccess', method: 'GET', params: order, acts: true })
/** `goods` holds the quantity under the id of its line. */
export const refundOrderPart = (order: { id: number; goods: Record<number, number> }) =>
  request({ url: 'order/partRefund', method: 'POST', data: order })
/**
 * A POST whose fields nevertheless go as `params`, not as a body. `reverseOrder` does the same
 * with PUT, whereas `refundOrderPart` sends `data`; the two forms aren't interchangeable for the
 * receiver.
 */
export const refundTip = (order: { id: number; reason: string }) =>
  request({ url: 'order/tipRefund', method: 'POST', params: order })
export const reverseOrder = (order: RefundOrderArguments) =>
  request({ url: 'order/reverseOrder', method: 'PUT', params: order })
/**
 * Only asks, and so has no `acts` mark: whether the delivery can be cancelled and what that costs.
 * Call it before `cancelDeliveryOrder` to show the fee. It insists on the order number, while the
 * cancellation accepts any `OrderKey`.
 */
export const prepareCancelDelivery = (order: { order_number: string }) =>
  request<{ could_cancel: boolean; cancel_fee: Money }>({ url: 'delivery/prepareCancel', method: 'GET', params: order })
export const cancelDeliveryOrder = (order: OrderKey & { reason?: string }) =>
  request({ url: 'delivery/cancelOrder', method: 'POST', data: order })

export const fetchOrderLog = (order: OrderKey) =>
  request<ListResult<OrderLog>>({ url: 'order/orderLog', method: 'GET', params: order })
/** A report on an order. `level` 1 is seen by everybody, 2 by the platform and the agent; `bell` 1 rings at the shop. */
export interface OrderReport {
  order_id: number
  content: string
  images?: string[]
  level: number
  bell: number
}
/**
 * Shares its address with `fetchOrderLog`: GET reads the entries, POST adds one. The log has to be
 * fetched again to show the new entry.
 */
export const createOrderLog = (report: OrderReport) => request({ url: 'order/orderLog', method: 'POST', data: report })
export const fetchOrderSplit = (order: { id: number }) =>
  request<ListResult<OrderSplitReceiver> & { msg?: string }>({ url: 'order/split', method: 'GET', params: order })
/** It ends the profit sharing of an order. */
export const fetchOrderSplitSuccess = (order: { id: number }) =>
  request({ url: 'order/splitSuccess', method: 'GET', params: order, acts: true })
export const fetchOrderDiscountLog = (order: OrderKey) =>
  request<ListResult<OrderCoupon>>({ url: 'order/orderDiscountLog', method: 'GET', params: order })

/** Pays from a member's balance. `clear_table`: 1 clears the table afterwards, 2 does not. */
export interface BalancePayment {
  /**
   * The member can be named by `member_code` or by `uid`. Both are optional in the type, so a
   * payment that names nobody compiles as well.
   */
  pay_number: string
  order_number: string
  types?: number
  clear_table?: number
  member_code?: string
  uid?: number
}
export const payOrder = (payment: BalancePayment) => request({ url: 'order/payOrder', method: 'POST', data: payment })
/**
 * The combo is looked up by its number or by its id. The answer is a list in either case, so the
 * caller must be ready for several coupons or none.
 */
export const fetchSetMeal = (query: { set_meal_number?: string; set_meal_id?: number; types?: number }) =>
  request<ListResult<ComboCoupon>>({ url: 'order/setMeal', method: 'GET', params: query })
/** `is_mandatory` 2 refunds only what the payment's way still allows. */
export const refundVip = (payment: { id: number; pay_number: string; reason: string; is_mandatory?: number }) =>
  request({ url: 'order/refundVip', method: 'GET', params: payment, acts: true })
export const replyAppraise = (reply: { id: number; types: number; content: string }) =>
  request({ url: 'order/appraiseReply', method: 'PUT', data: reply })

/**
 * Takes its period from `Period`, in seconds, and not in milliseconds as `OrderFilter` does.
 */
export interface DelivererAppraiseFilter extends Paging, Period {
  /** Only with pictures; none that the system gave. */
  pic?: boolean
  no_sys?: boolean
  score?: number
  order_number?: string
  keyword?: string
  deliverer_id?: number | string
  deliverer_keyword?: string
}
export const fetchDelivererAppraiseList = (query: DelivererAppraiseFilter = {}) =>
  request<ListResult<DelivererAppraise>>({ url: 'order/delivererAppraiseList', method: 'GET', params: query })
/** Where the rider is who carries the order. Any part of the answer may be missing. */
export const fetchDelivererLoc = (query: { id: number; order_number: string }) =>
  request<{ lat?: number; lng?: number; name?: string; mobile?: string }>({
    url: 'order/delivererLoc',
    method: 'GET',
    params: query,
  })

/** Without `goods_list` the whole order, without `printer_ids` all of the shop's printers. */
export interface PrintOrderArguments {
  /**
   * For example, `goods_list: [7, 9]` with `printer_ids: [3]` prints two lines of the order on one
   * printer. To get the whole order, leave `goods_list` out.
   */
  order_id: number
  merchant_id: number
  goods_list?: number[]
  printer_ids?: number[]
  printer_type?: number
  plan?: number
}
/**
 * Uses `withQuery` because goods and printers are lists. Another call means another print, so this
 * GET is marked with `acts: true`.
 */
export const printOrder = (order: PrintOrderArguments) =>
  request({ url: withQuery('order/print', order), method: 'GET', acts: true })
/** Nobody waits for it, or could do anything about a failure. */
export const addOrderPrintNum = (print: { id: number; remark: string }) =>
  request({ url: 'order/printNum', method: 'POST', params: print, quiet: true })

/** Which ticket: for which kind of printer, for which occasion, of which plan. */
export interface TicketTemplateKey {
  /**
   * A string here, though `PrintOrderArguments` has a number under the same name; a value taken
   * from one has to be converted for the other.
   */
  printer_type: string
  data_type: string
  plan?: number
}
/** The texts of all templates, by kind of printer and occasion. */
export const fetchOrderTmplList = () =>
  request<Record<string, Record<string, string>>>({ url: 'order/tmplList', method: 'GET' })
/**
 * `item` is the template's text itself, not an object around it. This function, `updateOrderTmpl`
 * and `removeOrderTmpl` share one address and differ by method, so the same key must be used
 * throughout, `plan` included.
 */
export const fetchOrderTmpl = (query: TicketTemplateKey) =>
  request<ItemResult<string>>({ url: 'order/tmpl', method: 'GET', params: query })
export const updateOrderTmpl = (template: TicketTemplateKey & { tmpl: string }) =>
  request({ url: 'order/tmpl', method: 'PUT', data: template })
export const removeOrderTmpl = (template: TicketTemplateKey) =>
  request({ url: 'order/tmpl', method: 'DELETE', data: template })

/** Whose days of the aggregated delivery service: `types` names the kind of owner. */
export interface SvStatisticFilter extends Paging {
  order_number?: string
  start?: number
  end?: number
  app_id?: number
  team_type?: number
  team_id?: number
  merchant_id?: number
  area_id?: number
  types?: number
}
export const fetchOrderStatistics = (query: SvStatisticFilter = {}) =>
  request<ListResult<SvOrderStatisticRow>>({ url: 'order/orderStatistics', method: 'GET', params: query })

export interface PlatformStatisticFilter extends Paging, Period {
  order_types?: number
  area_id?: number
  is_platform?: number
  is_sum?: number
}
export const fetchPlatformStatistic = (query: PlatformStatisticFilter = {}) =>
  request<ListResult<PlatformStatisticRow>>({ url: 'admin/platformStatistic', method: 'GET', params: query })
export const fetchOrderSourceStatistic = (query: Period = {}) =>
  request<ListResult<OrderSourceStatisticRow>>({ url: 'admin/orderSourceStatistic', method: 'GET', params: query })
/**
 * Answers the same shape as `fetchMerchantStatisticResult`, so one view can show either; only the
 * address decides whose figures they are.
 */
export const fetchStatisticResult = (query: Period = {}) =>
  request<ItemResult<StatisticResult>>({ url: 'admin/statisticResult', method: 'GET', params: query })
export const fetchMerchantStatisticResult = (query: Period = {}) =>
  request<ItemResult<StatisticResult>>({ url: 'admin/merchantStatisticResult', method: 'GET', params: query })
export const fetchPayTypesStatistic = (query: Period = {}) =>
  request<ListResult<PayTypeStatisticRow>>({ url: 'admin/payTypesStatistic', method: 'GET', params: query })
export const fetchPayTypesMerchantStatistic = (query: Period = {}) =>
  request<ListResult<PayTypeStatisticRow>>({ url: 'admin/payTypesMerchantStatistic', method: 'GET', params: query })

export interface GoodsSalesFilter extends Paging, Period {
  sort?: 'sales_money' | 'sales_num'
  is_chain?: number
  keyword?: string | number
  type_id?: number
}
export const fetchGoodsSalesStatistic = (query: GoodsSalesFilter = {}) =>
  request<ListResult<GoodsSalesStatisticRow>>({ url: 'admin/goodsSalesStatistic', method: 'GET', params: query })
/**
 * Takes the same filter as `fetchGoodsSalesStatistic`. Pass both the same period and keyword, or
 * the totals won't belong to the rows shown. The totals come bare, not under `item`.
 */
export const fetchGoodsSalesStatisticCount = (query: GoodsSalesFilter = {}) =>
  request<GoodsSalesTotals>({ url: 'admin/goodsSalesStatisticCount', method: 'GET', params: query })

/** One row a day, or with `is_group` 1 one a shop. Of the sort fields at most one: 1 falling, 2 rising. */
export interface MerchantStatisticFilter extends Paging, Period {
  merchant_id?: number
  area_id?: number
  is_group?: number
  is_chain?: number
  is_sum?: number
  order_types?: number
  order_types_list?: number[]
  /**
   * With `sort_order_num: 2` and the other four left out, the shops or days with the fewest orders
   * come first. The type doesn't prevent two sort fields at once, so clear the old one when the
   * column changes.
   */
  sort_transaction_money?: number
  sort_merchant_income?: number
  sort_platform_income?: number
  sort_agent_income?: number
  sort_order_num?: number
}
/**
 * `order_types_list` is a list, so this query goes through `withQuery`, unlike the other
 * statistics here, whose fields are single values.
 */
export const fetchMerchantOrderStatistic = (query: MerchantStatisticFilter = {}) =>
  request<ListResult<MerchantStatisticRow>>({ url: withQuery('admin/merchantOrderStatistic', query), method: 'GET' })

/** `is_all`: 1 every area, 2 just the one that is named. */
export interface RefreshStatistic extends Period {
  /**
   * With 2, `area_id` has to be given too, as in `{ is_all: 2, area_id: 7 }`; the type doesn't
   * demand it.
   */
  is_all?: number
  area_id?: number
}
/**
 * Declares no rows in its answer, so the new figures have to be read with
 * `fetchPlatformStatistic`. `refreshMerchantStatic` does declare a list of rows.
 */
export const refreshPlatformStatic = (scope: RefreshStatistic) =>
  request({ url: 'admin/refreshPlatformStatic', method: 'POST', data: scope })
export const refreshMerchantStatic = (scope: RefreshStatistic & { merchant_id?: number; is_chain?: number }) =>
  request<ListResult<MerchantStatisticRow>>({ url: 'admin/refreshMerchantStatic', method: 'POST', data: scope })
/**
 * Can be narrowed by period and `is_chain` only: there is no field for an area or a single shop.
 */
export const refreshMerchantGoodsStatic = (scope: Period & { is_chain?: number }) =>
  request({ url: 'admin/refreshMerchantGoodsStatic', method: 'POST', data: scope })
/**
 * Confirms one row by its id, and `confirmMerchantStatic` does so for a shop's row. The ids belong
 * to different statistics and look alike, so take care to pair row and function. Both are GET
 * requests that act.
 */
export const confirmPlatformStatic = (row: { id: number }) =>
  request({ url: 'admin/confirmPlatformStatic', method: 'GET', params: row, acts: true })
export const confirmMerchantStatic = (row: { id: number }) =>
  request({ url: 'admin/confirmMerchantStatic', method: 'GET', params: row, acts: true })
