import { useRouter } from 'vue-router'
import { clearTable, fetchTable } from '@/api/StoreApi'
import { Flag } from '@/api/codes/flag'
import { SettleMode } from '@/api/codes/merchant'
import { canOpen } from '@/core/canOpen'
import { notifyWarning } from '@/core/notice'
import { answerOrNotice, unlessForbidden } from '@/core/request'
import { store } from '@/store'
import type { Customer } from '../customer'
import { confirmWhile } from '../order/confirmWhile'
import type { OrderState } from '../order/useOrder'
import { beginWith } from '../served'
import type { Session } from '../session'
import { useElsewhere } from './elsewhere'
import { unseenNeighbours, useNeighbours } from './neighbours'
import { paidTableState } from './paidTable'
import type { PaymentState } from './usePayment'

const tableBoard = '/business/store/table/board'
const counter = '/business/store/cashier/order/0'

/**
 * Decides when a table is cleared. Before a payment `suggest` ticks "结算后清台", or not, and the clerk may change it. A ticked
 * table is cleared with the payment, as `flag` asks, or else by `afterPayment`, and the cashier leaves it, unless something
 * keeps it (`paidTableState`). Where nothing is to be paid, `ask` leaves it to the clerk.
 */
export function useClearing(session: Session, order: OrderState, customer: Customer, payment: PaymentState) {
  const { dialogs, isOpen } = session
  const { served } = order
  const router = useRouter()
  const neighbours = useNeighbours(order)
  const { placeIfLeft, tellFailure } = useElsewhere(session, order, payment)

  const tick = (clear: boolean) => void store.dispatch('merchant/setPayOrderClearTable', clear)
  const isTicked = () => !!order.tableId && store.state.merchant.payOrderClearTable
  /** Guests who pay first still wait for their meal. Not every clerk may read whether they do. */
  const payBeforeMeal = () =>
    (store.state.merchant.merchantStoreConfig.settle_mode ?? SettleMode.beforeMeal) === SettleMode.beforeMeal

  /**
   * Ticks "结算后清台", unless the guests or others at their table stay, or there is more to order. Tells whether the cashier
   * can go on.
   */
  async function suggest() {
    if (!order.isRead.value) {
      notifyWarning('订单尚未加载，请稍后再试')
      return false
    }
    const isAlone = await neighbours.look()
    // The tick belongs to the next table by now.
    if (!isOpen()) return false
    tick(!!order.tableId && !payBeforeMeal() && isAlone && !customer.lines.length)
    return true
  }

  /** Travels with the payment. A shared table is cleared after it, if nobody else owes anything. */
  const flag = () => (store.state.merchant.payOrderClearTable && !order.isShared() ? Flag.on : Flag.off)

  /** Resolves with whether the table was cleared. Not every clerk may do that. */
  async function clear() {
    const clearing = clearTable({ id: order.tableId }).then(() => true)
    const isCleared = await unlessForbidden(clearing).catch((error) => tellFailure(error, '清台'))
    if (!isCleared) notifyWarning('没有清台权限，未清台', placeIfLeft())
    return isCleared
  }
  function leaveTable() {
    if (!isOpen()) return
    // Somebody would look for them in vain.
    if (customer.lines.length) notifyWarning('购物车里的商品已挂单')
    // What is still told of the order concerns nobody here.
    beginWith(served, 'none')
    if ((history.state as { back?: string } | null)?.back) router.back()
    else void router.replace(canOpen(router, tableBoard) ? tableBoard : counter)
  }

  /**
   * A payment by code can't ask for the table to be cleared. A push may tell of one guest's pocket, and guests may have ordered
   * more since. Resolves with whether the table was left.
   */
  async function afterPayment(isCashElsewhere = false): Promise<boolean> {
    const [isShared, orderId, inCart] = [order.isShared(), served.order?.id, customer.lines.length]
    const [answer, reasonToStay] = await Promise.all([
      answerOrNotice(fetchTable({ id: order.tableId })),
      neighbours.reasonToStay(orderId),
    ])
    const ordersMore = isOpen() && (dialogs.showGoodsDialog || customer.lines.length > inCart)
    const table = answer?.item
    const state = paidTableState({ table, isShared, orderId, isCashElsewhere, reasonToStay, ordersMore })
    if (state.is === 'kept') {
      if (state.because) notifyWarning(`${state.because}，未清台`, placeIfLeft())
      return false
    }
    if (state.is === 'to clear' && !(await answerOrNotice(clear()))) return false
    leaveTable()
    return true
  }

  async function mayClear() {
    const reason = await neighbours.reasonToStay()
    // The cashier has gone on to another table.
    if (!isOpen()) return false
    // The question tells that he can't see them.
    if (!reason || reason === unseenNeighbours) return true
    notifyWarning(`${reason}，不能清台`)
    return false
  }
  /**
   * Where nothing is to be paid, as `settled` says, or nothing was ordered. Never over a debt: the guests, or others at a shared
   * table, may have ordered since the question, when `holds` fails.
   */
  async function ask(holds: () => boolean, settled?: string) {
    if (!neighbours.isKnown()) await neighbours.look()
    if (!(await mayClear())) return
    const unseen = neighbours.isKnown() ? '' : `${unseenNeighbours}，`
    const others = neighbours.hasAny() ? '同桌的订单都已支付，' : unseen
    const reason = settled ? `${settled}，无需结算，${others}` : others || '这桌还没有下单，'
    if (!(await confirmWhile(session, order, holds, `${reason}是否确认清台？`, settled ?? '清台'))) return
    if (!(await mayClear())) return
    if (await clear()) leaveTable()
  }

  return {
    suggest,
    /** For a payment after which the guests stay. */
    untick: () => tick(false),
    isTicked,
    flag,
    afterPayment,
    ask,
  }
}
export type ClearingState = ReturnType<typeof useClearing>
