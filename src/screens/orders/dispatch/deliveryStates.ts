import type { DeliveryOrder } from '@/api/DeliveryApi'
import { deliveryStatuses } from '../shared/codes'
import type { CodeTable } from '@/core/codeTable'

const refundReview = 8
/** The dispatcher's words for where a delivery stands; other screens know more states. */
export const dispatchStatuses: CodeTable = {
  ...Object.fromEntries(Object.entries(deliveryStatuses).filter(([code]) => Number(code) < refundReview)),
  [refundReview]: { title: '退款待审核', color: '#ff4040' },
}
/** Those that a rider can still be found for. */
export const openStatuses = [1, 2, 3, 4, 7]

export const refundStatus = ({ refund_status }: Pick<DeliveryOrder, 'refund_status'>) =>
  refund_status === 1 ? '退款审核通过' : ''
