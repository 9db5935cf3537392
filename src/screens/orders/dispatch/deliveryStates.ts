import type { DeliveryOrder } from '@/api/DeliveryApi'
import { DeliveryStatus, HubRefundStatus } from '@/api/codes/order'
import { deliveryStatuses } from '../shared/codes'
import { codeTitle, type CodeTable } from '@/core/codeTable'

/** The dispatcher's words for where a delivery stands. */
export const dispatchStatuses: CodeTable = {
  ...deliveryStatuses,
  [DeliveryStatus.cancelled]: { title: '退款待审核', color: '#ff4040' },
}
/** Those that a rider can still be found for. */
export const openStatuses = [
  DeliveryStatus.toAccept,
  DeliveryStatus.toCollect,
  DeliveryStatus.atShop,
  DeliveryStatus.onTheWay,
  DeliveryStatus.failed,
]

export const refundStatus = ({ refund_status }: Pick<DeliveryOrder, 'refund_status'>) =>
  refund_status === HubRefundStatus.approved ? '退款审核通过' : ''
/** Where it stands, also once its refund needs no review any more. */
export const dispatchStatus = (order: Pick<DeliveryOrder, 'status' | 'refund_status'>) =>
  order.status === DeliveryStatus.cancelled && refundStatus(order)
    ? '已取消'
    : codeTitle(dispatchStatuses, order.status)
