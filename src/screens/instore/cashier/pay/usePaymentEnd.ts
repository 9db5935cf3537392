import { computed, watch } from 'vue'
import { useRouter } from 'vue-router'
import { fetchOrder } from '@/api/OrderApi'
import { clearTable, fetchTable } from '@/api/StoreApi'
import { TableOrderStatus } from '@/api/codes/merchant'
import { onConnectedAgain } from '@/core/connection'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { keepFresh } from '@/core/read'
import { onRefusal } from '@/core/refusals'
import { store } from '@/store'
import { onOrderNews } from '@/store/orderNews'
import type { CartState } from '../cart/useCart'
import type { GoodsState } from '../goods/useGoods'
import { isCancelled, isPaid } from '../order/orderedLines'
import type { OrderState } from '../order/useOrder'
import { beginWith, stepAfter } from '../served'
import { unlessRefused, type Session } from '../session'
import { isOwedAtTable } from './tableDebts'
import type { PaymentState } from './usePayment'

const tableBoard = '/business/store/table/board'

/** What follows a payment. It ends by the answer, by a push, or by both in either order. */
export function usePaymentEnd(
  { dialogs, busy, isOpen }: Session,
  order: OrderState,
  cart: CartState,
  goods: GoodsState,
  payment: PaymentState,
) {
  const router = useRouter()
  const { served } = order
  const isPaying = () => dialogs.showPayOrderDialog && !payment.isFaceToFace.value

  /** With whatever it asks for. */
  function closePayDialog() {
    dialogs.showPayOrderDialog = dialogs.showScanBalancePayDialog = dialogs.showOrderDiscountLogDialog = false
    dialogs.showScanRedDialog = dialogs.showScanCouponDialog = dialogs.showScanDouYinCouponDialog = false
  }
  function closeFaceToFace() {
    closePayDialog()
    dialogs.showFPayDialog = false
    payment.typedAmount.value = ''
    served.bill = { of: 'order' }
  }

  function leaveTable() {
    if (!isOpen()) return
    // What is still told of the order concerns nobody here. The address stays, or writing it would end the way out.
    Object.assign(served, beginWith(served.meant))
    if ((history.state as { back?: string } | null)?.back) router.back()
    else void router.replace(tableBoard)
  }

  const clearsTable = () => !!order.tableId && store.state.merchant.payOrderClearTable

  /**
   * A charge by code can't ask for the table to be cleared, so that is done here unless it has happened.
   * Never over a debt: a push may tell of one guest's pocket, and guests may have ordered more since.
   * Resolves with whether the table was left.
   */
  async function clearAndLeave(): Promise<boolean> {
    const id = order.tableId
    const table = (await unlessRefused(fetchTable({ id })))?.item
    const isSeated = !!table?.order_id && (order.isShared() || table.order_id === served.order?.id)
    const isOwed = order.isShared()
      ? async () => (await unlessRefused(isOwedAtTable(id))) ?? true
      : () => table?.order_status === TableOrderStatus.ordered
    if (isSeated && (await isOwed())) {
      notifyWarning('该桌台还有未支付的商品，未清台')
      return false
    }
    if (isSeated) await unlessRefused(clearTable({ id }))
    leaveTable()
    return true
  }

  /** Runs what takes money for the order. */
  async function take(run: () => unknown) {
    const before = { ...served }
    if (before.bill.of !== 'amount') served.step = 'paying'
    try {
      await run()
    } finally {
      if (served.step === 'paying') {
        served.step = before.step
        // The order may have been paid elsewhere while money was taken here.
        served.step = stepAfter(before, served.order)
      }
    }
  }

  /** Nothing is owed any more. A party keeps its table, everybody else makes room for the next. */
  function endOrder() {
    if (!order.isPartyTable.value) cart.makeRoom()
  }

  async function settle(pay: () => Promise<unknown>) {
    const wasFaceToFace = payment.isFaceToFace.value
    await pay()
    notifySuccess('已确认付款')
    if (!isOpen()) return
    void store.$serial?.closeScale()
    if (wasFaceToFace) return closeFaceToFace()
    closePayDialog()
    if (clearsTable() && (await clearAndLeave())) return
    if (!order.tableId) goods.showAll()
    served.bill = { of: 'order' }
    await order.load()
    if (!served.order || !isPaid(served.order)) return
    served.step = 'paid'
    endOrder()
  }

  // By phone, through a box or at another till.
  watch(
    () => served.step,
    (step, before) => {
      if (step !== 'paid' || before !== 'owing') return
      notifySuccess('用户支付成功')
      const wasPaying = isPaying()
      if (wasPaying) closePayDialog()
      if (wasPaying && clearsTable()) void clearAndLeave().then((haveLeft) => haveLeft || endOrder())
      else endOrder()
    },
    { flush: 'sync' },
  )

  order.onLoaded(() => {
    if (!served.order || served.step === 'paying') return
    if (payment.isPocketPaid()) {
      // Its guest has paid by phone: what is still owed is the rest of the order.
      if (isPaying()) {
        notifySuccess('用户支付成功')
        closePayDialog()
      }
      served.bill = { of: 'order' }
    } else if (isPaying() && isCancelled(served.order)) {
      closePayDialog()
      notifyWarning('订单已取消，无需收款')
    }
  })

  async function followFaceToFace() {
    const { bill } = served
    if (bill.of !== 'amount') return
    const item = (await unlessRefused(fetchOrder({ order_number: bill.order_number }, true)))?.item
    // It may be what is being taken here.
    if (busy.value) return followNews()
    if (!item || !isPaid(item) || served.bill.of !== 'amount' || served.bill.order_number !== bill.order_number) return
    notifySuccess('用户支付成功')
    closeFaceToFace()
  }

  // The next guests sit here. What the last ones owe or have in the cart is told when it is paid or ordered.
  const isOver = () => order.isPartyTable.value && served.step === 'paid' && !cart.newGoodsList.value.length
  watch(
    () => !busy.value && order.isRead.value && isOver() && !order.movedTo() && order.hasLeftTable(),
    (haveLeft) => {
      if (!haveLeft) return
      cart.dropCustomer()
      void order.serveNext()
    },
  )

  const readAgain = () => Promise.all([order.load(), followFaceToFace()])
  /** Whatever happened, order and amount tell themselves how they stand. An action that runs here reads them at its end. */
  let hasNews = false
  function followNews() {
    hasNews = busy.value
    if (!hasNews) void readAgain()
  }
  watch(busy, () => hasNews && followNews())
  onOrderNews((id, order_number) => {
    const { bill } = served
    if (id === served.order?.id || (bill.of === 'amount' && order_number === bill.order_number)) followNews()
  })
  // Guests who share an order may begin it by phone before the cashier does.
  watch(
    () => store.state.merchant.tableOrder,
    ({ table_id }) => {
      if (order.isPartyTable.value && table_id === order.tableId && !served.order) followNews()
    },
  )
  // What was told while the connection was down has not arrived.
  onConnectedAgain(followFaceToFace)
  const shown = computed(() => served.order ?? order.tableInfo.value)
  keepFresh({ data: shown, failed: order.failed, refresh: async () => followNews() })
  // After a lost answer a new order is known by its table alone, and an amount face to face may be paid.
  onRefusal(readAgain)

  async function handleClearTable() {
    await clearTable({ id: order.tableId })
    leaveTable()
  }

  return { take, settle, closeFaceToFace, handleClearTable }
}
