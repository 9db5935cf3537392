/*
 * Describes the orders at the counter: the tabs that filter them, the number that is called out
 * and the label for the time left. Tabs pair a filter with the survey figures that belong to it,
 * while `counterNumber` and `timeHandler` turn a single order's values into text.
 */
import type { Order, OrderSurvey } from '@/api/OrderApi'
import { DeliveryMethod, OrderStatus, OrderType } from '@/api/codes/order'
import type { CodeTable } from '@/core/codeTable'
import { queueNumber } from '@/screens/instore/shared/storeCodes'

/**
 * The optional fields narrow the filter beyond the status, and `counts` names the fields of the
 * survey for the tab.
 */
interface OrderTab {
  title: string
  status: number[]
  types?: number
  delivery_method?: number[]
  counts: (keyof OrderSurvey)[]
}
/**
 * The first tab joins the statuses and counts of the other four, so a change to one of those
 * belongs here too.
 */
export const orderTabs: OrderTab[] = [
  {
    title: '全部',
    status: [OrderStatus.toAccept, OrderStatus.preparing, OrderStatus.inDelivery, OrderStatus.delivered],
    counts: ['wait_accept', 'wait_meal_out', 'wait_pick_up', 'wait_delivery'],
  },
  { title: '待接单', status: [OrderStatus.toAccept], counts: ['wait_accept'] },
  { title: '备餐中', status: [OrderStatus.preparing], counts: ['wait_meal_out'] },
  {
    title: '待取餐',
    status: [OrderStatus.delivered],
    delivery_method: [DeliveryMethod.pickup],
    counts: ['wait_pick_up'],
  },
  { title: '待配送', status: [OrderStatus.inDelivery], types: OrderType.takeout, counts: ['wait_delivery'] },
]

export const counterTypes: CodeTable<{ title: string; prefix: string; color?: string }> = {
  [OrderType.takeout]: { title: '外卖', prefix: 'W', color: 'var(--el-color-warning)' },
  [OrderType.pickup]: { title: '自取', prefix: 'Z', color: 'var(--color-purple)' },
  [OrderType.inStore]: { title: '店内', prefix: 'P', color: 'var(--el-color-primary)' },
  [OrderType.facePay]: { title: '当面付', prefix: 'F' },
}

/**
 * An existing `type_number` wins. Otherwise the prefix of the type, or '-' for an unknown one,
 * goes before the queue number, with 0 for a missing `merchant_number`.
 */
export const counterNumber = (order: Pick<Order, 'types' | 'type_number' | 'merchant_number'>) =>
  order.type_number || (counterTypes[order.types]?.prefix ?? '-') + queueNumber(order.merchant_number ?? 0)

const urgentMinutes = 15

/** The time left until an order is due. Both times are Unix seconds. */
export function timeHandler(due: number | undefined, now: number) {
  if (!due || due <= 0) return undefined
  // Rounds up, so 61 seconds left read as 2 minutes. For late orders this drops the started
  // minute: 90 seconds late gives -1, shown as 1.
  const minutes = Math.ceil((due - now) / 60)
  // An order due exactly now isn't late yet and reads 剩0分.
  if (due < now) return { text: `超时${Math.abs(minutes)}分`, type: 'danger' } as const
  // 14 minutes left are a warning, 15 are not.
  return { text: `剩${minutes}分`, type: minutes < urgentMinutes ? 'warning' : 'info' } as const
}
