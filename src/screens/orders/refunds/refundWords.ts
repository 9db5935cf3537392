/*
 * Words the state of a refund and of the order behind it. Refund states are a plain table by code,
 * while an order's wording also depends on its delivery state and, for one rule, on the delivery
 * method. The exported reader renames order_status to the status that the rules ask for and passes
 * the rest on, the merchant included, whose labels fill the braces.
 */
import type { RefundOrder } from '@/api/OrderApi'
import { DeliveryMethod, DeliveryStatus, OrderStatus, RefundStatus } from '@/api/codes/order'
import { stateReader } from '../shared/status'
import type { CodeTable } from '@/core/codeTable'

export const refundAuditStatuses: CodeTable = {
  [RefundStatus.pending]: { title: '待审核', type: 'primary' },
  [RefundStatus.approved]: { title: '审核通过', type: 'success' },
  [RefundStatus.failed]: { title: '退款失败', type: 'danger' },
  [RefundStatus.rejected]: { title: '已驳回', type: 'warning' },
}

/**
 * A combination without a rule keeps the empty status given first, such as a delivered order with
 * delivery state none that isn't a pickup. Rules that name no delivery state or method hold
 * whatever these are. With the deliverer label "骑手", "待{deliverer}{pick}" can read "待骑手取餐".
 */
const orderState = stateReader({ status: '' }, [
  [{ status: OrderStatus.toPay }, { status: '待支付' }],
  [{ status: OrderStatus.toAccept }, { status: '待接单' }],
  [{ status: OrderStatus.preparing }, { status: '待{dining}' }],
  [{ status: OrderStatus.inDelivery, delivery: [DeliveryStatus.none, DeliveryStatus.toAccept] }, { status: '待配送' }],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.toCollect, DeliveryStatus.atShop] },
    { status: '待{deliverer}{pick}' },
  ],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.onTheWay }, { status: '配送中' }],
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
  [{ status: OrderStatus.delivered, delivery: DeliveryStatus.cancelled }, { status: '配送取消' }],
  [{ status: [OrderStatus.completed, OrderStatus.closed] }, { status: '已完成' }],
  [{ status: OrderStatus.cancelledByCustomer }, { status: '已取消(用户取消)' }],
  [{ status: OrderStatus.cancelledByShop }, { status: '已取消(商家取消)' }],
  [{ status: OrderStatus.paymentTimedOut }, { status: '已取消(支付超时)' }],
  [{ status: OrderStatus.paying }, { status: '支付中' }],
])
/** How the order stands whose money is asked back. */
export const orderStatus = ({
  order_status,
  ...order
}: Pick<RefundOrder, 'order_status' | 'delivery_status' | 'delivery_method' | 'merchant'>) =>
  orderState({ ...order, status: order_status }).status
