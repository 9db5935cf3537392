import type { RefundOrder } from '@/api/OrderApi'
import { stateReader } from '../shared/status'
import type { CodeTable } from '@/core/codeTable'

export const refundAuditStatuses: CodeTable = {
  1: { title: '待审核', type: 'primary' },
  2: { title: '审核通过', type: 'success' },
  3: { title: '退款失败', type: 'danger' },
  4: { title: '已驳回', type: 'warning' },
}

const orderState = stateReader({ status: '' }, [
  [{ status: 1 }, { status: '待支付' }],
  [{ status: 2 }, { status: '待接单' }],
  [{ status: 3 }, { status: '待{dining}' }],
  [{ status: 4, delivery: [0, 1] }, { status: '待配送' }],
  [{ status: 4, delivery: [2, 3] }, { status: '待{deliverer}{pick}' }],
  [{ status: 4, delivery: 4 }, { status: '配送中' }],
  [{ status: 5, delivery: [0, 1], method: 3 }, { status: '待{pick}' }],
  [{ status: 5, delivery: 5 }, { status: '已送达' }],
  [{ status: 5, delivery: 6 }, { status: '待确认收货' }],
  [{ status: 5, delivery: 8 }, { status: '配送取消' }],
  [{ status: [8, 9] }, { status: '已完成' }],
  [{ status: 10 }, { status: '已取消(用户取消)' }],
  [{ status: 11 }, { status: '已取消(商家取消)' }],
  [{ status: 12 }, { status: '已取消(支付超时)' }],
  [{ status: 13 }, { status: '支付中' }],
])
/** How the order stands whose money is asked back. */
export const orderStatus = ({
  order_status,
  ...order
}: Pick<RefundOrder, 'order_status' | 'delivery_status' | 'delivery_method' | 'merchant'>) =>
  orderState({ ...order, status: order_status }).status
