/*
 * Defines the sheet of delivery orders as pairs of a title and a cell, where the cell is a field
 * name or a function of the order. One full list serves both uses, and a box gets it with some
 * columns filtered out. Optional chaining lets an order without a rider, shop or receiver still
 * fill its row.
 */
import type { DeliveryOrder } from '@/api/DeliveryApi'
import { DeliveryMethod, RefundStatus } from '@/api/codes/order'
import { codeEntry, codeTitle } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { parseTime } from '@/core/time'
import { deliveryMethodTags, deliveryStatuses } from '@/screens/orders/shared/codes'
import { timeHandler } from '@/screens/orders/shared/status'
import { deliveryPayKinds, deliveryRefundStatuses } from './deliveryOrderCodes'
import { kilometres } from './deliveryOrderRules'

/**
 * These must equal the column titles below to the letter, since the filter compares text: a column
 * renamed only there would reappear in box exports.
 */
const notInBoxes = ['商户名称', '用户实付', '附加服务费']

/**
 * A time of 0, or a missing one, isn't a moment and shows as a dash.
 */
export const momentText = (time: number) => (time > 0 ? parseTime(time) : '-')

/**
 * A pickup leaves the cell empty, as does a method without a tag.
 */
function methodText({ order_detail }: DeliveryOrder) {
  const method = order_detail?.delivery_method
  return method === DeliveryMethod.pickup ? '' : (codeEntry(deliveryMethodTags, method)?.title ?? '')
}

/**
 * A refund status with a title replaces the delivery state in its cell. Outside a box, any refund
 * also turns the early or late text into a dash.
 */
export function exportColumns(inBox: boolean): Column<DeliveryOrder>[] {
  const columns: Column<DeliveryOrder>[] = [
    ['配送单号', 'order_number'],
    ['配送员ID', ({ deliverer }) => deliverer?.id || '-'],
    ['配送员姓名', ({ deliverer }) => deliverer?.names || '-'],
    ['配送员手机号', ({ deliverer }) => deliverer?.mobile || '-'],
    ['用户姓名', ({ receive }) => receive?.username],
    ['用户手机号', ({ receive }) => receive?.mobile],
    ['配送类型', methodText],
    ['商户名称', ({ merchant }) => merchant?.title],
    ['商户地点', ({ merchant }) => merchant?.address],
    ['用户地址', ({ receive }) => receive?.address],
    ['配送距离', ({ distance }) => kilometres(distance)],
    ['支付方式', ({ pay_type }) => codeTitle(deliveryPayKinds, pay_type)],
    [
      '状态',
      ({ refund_status, status }) =>
        codeEntry(deliveryRefundStatuses, refund_status)?.title ?? codeTitle(deliveryStatuses, status),
    ],
    ['要求送达', ({ scheduled_time }) => momentText(scheduled_time)],
    [
      '提前/超时',
      ({ refund_status, scheduled_time, arrive_at }) =>
        refund_status > RefundStatus.none && !inBox ? '-' : timeHandler(scheduled_time, arrive_at).time,
    ],
    ['接单时间', ({ confirm_at }) => momentText(confirm_at)],
    ['送达时间', ({ arrive_at }) => momentText(arrive_at)],
    ['预计收益', ({ fee }) => amountToCell(fee)],
    ['用户实付', ({ order_detail }) => amountToCell(order_detail?.user_money)],
    ['附加服务费', ({ attach }) => amountToCell(attach?.attach_fee || 0)],
  ]
  return inBox ? columns.filter(([title]) => !notInBoxes.includes(title)) : columns
}
