import { useRouter } from 'vue-router'
import { clearTable, fetchTable } from '@/api/StoreApi'
import { Flag } from '@/api/codes/flag'
import { SettleMode, TableOrderStatus, TableState } from '@/api/codes/merchant'
import { canOpen } from '@/core/canOpen'
import { notifyError, notifyWarning } from '@/core/notice'
import { answerOrNotice } from '@/core/request'
import { store } from '@/store'
import type { CartState } from '../cart/useCart'
import { confirmWhile } from '../order/confirmWhile'
import { isEmptied, settledTitle } from '../order/orderedLines'
import type { OrderState } from '../order/useOrder'
import { beginWith } from '../served'
import type { Session } from '../session'
import { useElsewhere } from './elsewhere'
import { useNeighbours } from './neighbours'
import type { PaymentState } from './usePayment'

const tableBoard = '/business/store/table/board'
const counter = '/business/store/cashier/order/0'

/**
 * Decides when a table is cleared. Before a payment `suggest` ticks "结算后清台", or not, and the clerk may change it. A ticked
 * table is cleared with the payment, as `flag` asks, or else by `afterPayment`, and the cashier leaves it. It is kept while
 * somebody there owes or orders more, or where cash was taken at another till, whose clerk decides. Where nothing is to be
 * paid, `ask` leaves it to the clerk.
 */
export function useClearing(session: Session, order: OrderState, cart: CartState, payment: PaymentState) {
  const { dialogs, isOpen } = session
  const { served } = order
  const router = useRouter()
  const neighbours = useNeighbours(order)
  const { elsewhere, tellFailure } = useElsewhere(session, order, payment)

  const tick = (clear: boolean) => void store.dispatch('merchant/setPayOrderClearTable', clear)
  const isTicked = () => !!order.tableId && store.state.merchant.payOrderClearTable
  /** Guests who pay first still wait for their meal. */
  const payBeforeMeal = () => store.state.merchant.merchantStoreConfig.settle_mode === SettleMode.beforeMeal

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
    tick(!!order.tableId && !payBeforeMeal() && isAlone && !cart.newGoodsList.value.length)
    return true
  }

  /** Travels with the payment. A shared table is cleared after it, if nobody else owes anything. */
  const flag = () => (store.state.merchant.payOrderClearTable && !order.isShared() ? Flag.on : Flag.off)

  const clear = () => clearTable({ id: order.tableId }).catch((error) => tellFailure(error, '清台'))
  function leaveTable() {
    if (!isOpen()) return
    // Somebody would look for them in vain.
    if (cart.newGoodsList.value.length) notifyWarning('购物车里的商品已挂单')
    // What is still told of the order concerns nobody here.
    beginWith(served, 'none')
    if ((history.state as { back?: string } | null)?.back) router.back()
    else void router.replace(canOpen(router, tableBoard) ? tableBoard : counter)
  }

  /**
   * A charge by code can't ask for the table to be cleared. A push may tell of one guest's pocket, and guests may have
   * ordered more since. Resolves with whether the table was left.
   */
  async function afterPayment(isTakenElsewhere = false): Promise<boolean> {
    const [id, own, inCart] = [order.tableId, served.order?.id, cart.newGoodsList.value.length]
    const table = (await answerOrNotice(fetchTable({ id })))?.item
    // Not where the payment has cleared it. A shared table needn't name any of its orders.
    const isSeated = order.isShared()
      ? table?.table_status === TableState.inUse
      : !!table?.order_id && table.order_id === own
    if (isSeated && isTakenElsewhere) return false
    const isPartyOwing = isSeated && !order.isShared() && table?.order_status === TableOrderStatus.ordered
    const reason = isPartyOwing ? '该桌台还有未支付的商品' : await neighbours.reasonToStay(own)
    if (reason) {
      notifyWarning(`${reason}，未清台`, elsewhere())
      return false
    }
    const ordersMore = dialogs.showGoodsDialog || cart.newGoodsList.value.length > inCart
    if (isSeated && isOpen() && ordersMore) return false
    if (isSeated) await answerOrNotice(clear())
    leaveTable()
    return true
  }

  async function mayClear() {
    const reason = await neighbours.reasonToStay()
    // The cashier has gone on to another table.
    if (!isOpen()) return false
    if (reason) notifyWarning(`${reason}，不能清台`)
    return !reason
  }
  /** Never over a debt: the guests, or others at a shared table, may have ordered since the question. */
  async function askWhile(holds: () => unknown, question: () => string, title: string) {
    if (!neighbours.isKnown()) await neighbours.look()
    if (!(await mayClear())) return
    if (!(await confirmWhile(session, order, holds, question(), title)) || !(await mayClear())) return
    await clear()
    leaveTable()
  }

  /** When nothing is owed: the order is settled, as its title says, or nothing is on it. */
  function ask(title?: string) {
    const unseen = () => (neighbours.isKnown() ? '' : '看不到同桌的其他订单，')
    if (title) {
      const isSettled = () => settledTitle(served.order, order.tableInfo.value)
      const others = () => (neighbours.hasAny() ? '同桌的订单也已支付，' : unseen())
      return askWhile(isSettled, () => `${title}，无需结算，${others()}是否确认清台？`, title)
    }
    // The wrong table, or guests who leave again without an order.
    const isUnused = () =>
      (!served.order || isEmptied(served.order)) && order.tableInfo.value?.table_status === TableState.inUse
    if (!isUnused()) return notifyError('请先下单再进行结算～')
    const reason = () => (neighbours.hasAny() ? '同桌的订单都已支付，' : unseen() || '这桌还没有下单，')
    return askWhile(isUnused, () => `${reason()}是否确认清台？`, '清台')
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
