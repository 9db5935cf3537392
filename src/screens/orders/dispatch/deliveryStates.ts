import type { DeliveryOrder } from '@/api/DeliveryApi'
import { DeliveryStatus, HubRefundStatus } from '@/api/codes/order'
import { deliveryStatuses } from '../shared/codes'
import type { CodeTable } from '@/core/codeTable'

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
