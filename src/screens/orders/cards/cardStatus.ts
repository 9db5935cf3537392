/*
 * Turns the codes of an order into the words on its card and the one step offered next. Two tables
 * hold pairs of a condition and a view, and `stateReader` makes a function of each that takes the
 * order's codes. Narrow conditions stand before broad ones for the same status, such as a shop's
 * cancellation with `neverSent` before any other cancellation by the shop; keep that order when
 * adding rows. Words in braces are filled in from the order, so one row serves several kinds of
 * order. The tables share most rows but are kept apart, so a change of wording often has to be
 * made in both.
 */
import { DeliveryMethod, DeliveryStatus, OrderStatus, OrderType } from '@/api/codes/order'
import { stateReader } from '../shared/status'

/** What a card says of its order, and which step is next. What else may be done is told by `offersOf`. */
export interface CardStatusView {
  /**
   * Arrives with its braces already filled: "待{dining}" reads "待出餐" for an order with status 3 and
   * type 1. It is empty when no row fits, as for status 5 with delivery status 4, where the order
   * counts as delivered while its delivery is still under way.
   */
  status: string
  /** Caption of the next step. */
  option: string
  /** The status that the next step sets. */
  param: number | ''
}
/**
 * What a row leaves out is taken from here, so most rows name a status alone and offer no step. An
 * order that fits no row gets just this: no words, no caption and nothing to set. `param` is an
 * empty string rather than a number then, which sets "no step" apart from every real status.
 */
const nothingNext: CardStatusView = { status: '', option: '', param: '' }

/** The order list's words: for those who make the orders. */
const listOrderStatus = stateReader(nothingNext, [
  [{ status: OrderStatus.toPay }, { status: '待支付' }],
  [{ status: OrderStatus.toAccept, types: OrderType.combo }, { status: '待使用' }],
  [{ status: OrderStatus.toAccept }, { status: '待接单', option: '确认接单', param: OrderStatus.preparing }],
  [{ status: OrderStatus.preparing }, { status: '待{dining}', option: '{dining}', param: OrderStatus.inDelivery }],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.none, DeliveryStatus.toAccept] },
    { status: '待{delivery}' },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.toCollect, DeliveryStatus.atShop] },
    { status: '待{deliverer}{pick}' },
  ],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.onTheWay }, { status: '{delivery}中' }],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.arrived, DeliveryStatus.completed] },
    { status: '已送达' },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.failed, DeliveryStatus.cancelled] },
    { status: '配送取消' },
  ],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.toAcceptByCarrier }, { status: '第三方配送待接单' }],
  [{ status: OrderStatus.delivered, types: OrderType.combo }, { status: '待使用' }],
  [
    {
      status: OrderStatus.delivered,
      delivery: [DeliveryStatus.none, DeliveryStatus.toAccept],
      method: DeliveryMethod.pickup,
    },
    { status: '待用户{pick}' },
  ],
  [{ status: OrderStatus.delivered, delivery: DeliveryStatus.arrived }, { status: '已送达' }],
  [{ status: OrderStatus.delivered, delivery: DeliveryStatus.completed }, { status: '待确认收货' }],
  [{ status: OrderStatus.completed, types: OrderType.combo }, { status: '已使用' }],
  [{ status: [OrderStatus.completed, OrderStatus.closed] }, { status: '已完成' }],
  [{ status: OrderStatus.cancelledByCustomer }, { status: '已取消(用户取消)' }],
  [{ status: OrderStatus.cancelledByShop, delivery: DeliveryStatus.neverSent }, { status: '超时未发单取消' }],
  [{ status: OrderStatus.cancelledByShop }, { status: '已取消(商家取消)' }],
  [{ status: OrderStatus.paymentTimedOut }, { status: '已取消(支付超时)' }],
  [{ status: OrderStatus.paying }, { status: '支付中' }],
  [{ status: OrderStatus.completedUnsent }, { status: '未发单已完成' }],
])

/** The order query's words: for those who look after many shops. */
const queryOrderStatus = stateReader(nothingNext, [
  [{ status: OrderStatus.toPay }, { status: '待支付', option: '确认支付', param: OrderStatus.toAccept }],
  [{ status: OrderStatus.toAccept }, { status: '待接单', option: '确认接单', param: OrderStatus.preparing }],
  [{ status: OrderStatus.preparing }, { status: '待{dining}', option: '{dining}', param: OrderStatus.inDelivery }],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.none, DeliveryStatus.toAccept] },
    { status: '待{delivery}' },
  ],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.toAcceptByCarrier }, { status: '第三方配送待接单' }],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.toCollect, DeliveryStatus.atShop] },
    { status: '待{deliverer}{pick}' },
  ],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.onTheWay }, { status: '{delivery}中' }],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.arrived, DeliveryStatus.completed] },
    { status: '已送达' },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.failed, DeliveryStatus.cancelled] },
    { status: '配送取消' },
  ],
  [{ status: OrderStatus.delivered, types: OrderType.combo }, { status: '待使用' }],
  [
    {
      status: OrderStatus.delivered,
      delivery: [DeliveryStatus.none, DeliveryStatus.toAccept],
      method: DeliveryMethod.pickup,
    },
    { status: '待{pick}' },
  ],
  [{ status: OrderStatus.delivered, delivery: DeliveryStatus.arrived }, { status: '已送达' }],
  [{ status: OrderStatus.delivered, delivery: DeliveryStatus.completed }, { status: '待确认收货' }],
  [{ status: [OrderStatus.completed, OrderStatus.closed] }, { status: '已完成' }],
  [{ status: OrderStatus.cancelledByCustomer }, { status: '已取消(用户取消)' }],
  [{ status: OrderStatus.cancelledByShop, delivery: DeliveryStatus.neverSent }, { status: '超时未发单取消' }],
  [{ status: OrderStatus.cancelledByShop }, { status: '已取消(商家取消)' }],
  [{ status: OrderStatus.paymentTimedOut }, { status: '已取消(支付超时)' }],
  [{ status: OrderStatus.paying }, { status: '支付中', option: '确认支付', param: OrderStatus.toAccept }],
  [{ status: OrderStatus.completedUnsent }, { status: '未发单已完成' }],
])

/** The two forms of an order list and of its cards. */
export type OrderListForm = 'list' | 'query'
/**
 * The keys match `OrderListForm`, so a form can pick its reader directly, and a third form would
 * need a table here as well. The choice matters beyond wording: for status 13 both say "支付中", but
 * only the query offers "确认支付", which sets `toAccept`. A combo with status 2 reads "待使用" without a
 * step in the list, and "待接单" with "确认接单" in the query.
 */
export const cardStatus = { list: listOrderStatus, query: queryOrderStatus }
