import { confirmBox } from '@/core/confirm'
import { notifyWarning } from '@/core/notice'
import type { Session } from '../session'
import type { OrderState } from './useOrder'

/** Asks, and then reads the order again: guests may have ordered more since the question, which nobody has paid. */
export async function confirmWhile(
  { isOpen }: Session,
  order: OrderState,
  holds: () => unknown,
  question: string,
  title: string,
) {
  if (!(await confirmBox(question, { title }))) return false
  await order.load()
  // The guests were moved in another window.
  if (!isOpen()) return false
  // Or the next guests sit here, whose table must not be cleared.
  const haveLeft = order.isRead.value && order.hasLeftTable()
  if (haveLeft) await order.serveNext()
  else if (order.isRead.value && (await holds())) return true
  notifyWarning('订单有变化，请核对后重新结算')
  return false
}
