import { onBeforeUnmount, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { fetchOrder, type Order } from '@/api/OrderApi'
import { clearTable, fetchTable } from '@/api/StoreApi'
import { TableOrderMode, TableOrderStatus } from '@/api/codes/merchant'
import { onConnectedAgain } from '@/core/connection'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { keepFresh } from '@/core/read'
import { onRefusal } from '@/core/refusals'
import { store } from '@/store'
import { onOrderNews } from '@/store/orderNews'
import { orderModeOf } from '../../shared/storeCodes'
import type { CartState } from '../cart/useCart'
import { takeAlong } from '../customer'
import { isCancelled, isOver, isPaid } from '../order/orderedLines'
import type { OrderState } from '../order/useOrder'
import { unlessRefused, type Session } from '../session'
import type { PaymentState } from './usePayment'

/** In milliseconds: the notice appears before the screen opens anew; a paid order is shown before the reset. */
const delays = { reopen: 200, reset: 2000 }
const tableBoard = '/business/store/table/board'

/** What follows a payment. It ends by the answer, by a push, or by both in either order. */
export function usePaymentEnd(
  { dialogs, busy, isOpen, publish }: Session,
  order: OrderState,
  cart: CartState,
  payment: PaymentState,
) {
  const route = useRoute()
  const router = useRouter()
  let isLeaving = false
  let timer: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => clearTimeout(timer))

  function later(run: () => unknown, delay: number) {
    clearTimeout(timer)
    timer = setTimeout(run, delay)
  }

  function closePayDialog() {
    dialogs.showPayOrderDialog = dialogs.showScanBalancePayDialog = false
    payment.isPayGoods.value = false
  }

  function closeFaceToFace() {
    closePayDialog()
    dialogs.showFPayDialog = false
    order.numbers.currentPayNumber = ''
    Object.assign(payment.fPayForm, { amount: '', order: undefined })
  }

  /**
   * The table is read again: the next goods belong to the order that still stands on it. A shared one may name another
   * guest's, so the order that was opened with the table stays until it is over.
   */
  function resetCashier(paid: Order) {
    const staysOpen = order.isShared() && !order.isForOneGuest() && !isOver(paid)
    void (staysOpen ? order.getTableInfo() : order.serveTable())
    cart.dropCustomer()
    if (!payment.isFaceToFace.value) publish({ payment: {} })
  }

  function leaveTable() {
    if (!isOpen()) return
    isLeaving = true
    if ((history.state as { back?: string } | null)?.back) router.back()
    else void router.replace(tableBoard)
  }

  /**
   * A charge by code can't ask for the table to be cleared, so that is done here unless it has happened.
   * Never over a debt: a push may tell of one guest's pocket, and guests may have ordered more meanwhile.
   */
  async function clearAndLeave() {
    if (isLeaving) return
    isLeaving = true
    const id = order.tableId
    const table = (await unlessRefused(fetchTable({ id })))?.item
    const isSeated = !!table?.order_id && table.order_id === order.orderInfo.value?.id
    if (isSeated && table.order_status === TableOrderStatus.ordered) {
      isLeaving = false
      notifyWarning('该桌台还有未支付的商品，未清台')
      return void (await order.load())
    }
    if (isSeated) await unlessRefused(clearTable({ id }))
    leaveTable()
  }

  /** Without the order's id in the address, or the next customer's goods would join it. */
  const openAnew = () =>
    router.replace({ path: `/redirect${route.path}`, query: { ...route.query, order_id: undefined } })
  function reopen() {
    isLeaving = true
    later(openAnew, delays.reopen)
  }

  /** What was scanned since the payment is the next customer's, and would be left among the held orders. */
  function serveNext() {
    isLeaving = true
    later(async () => {
      await cart.isComplete()
      if (!isOpen()) return
      if (cart.newGoodsList.value.length) takeAlong(cart.customer, order.tableId)
      await openAnew()
    }, delays.reopen)
  }

  const clearsTable = () => !!order.tableId && store.state.merchant.payOrderClearTable

  async function finishPayment(wasFaceToFace: boolean) {
    notifySuccess('已确认付款')
    if (!isOpen()) return
    const wasBatch = payment.isPayGoods.value
    void store.$serial?.closeScale()
    if (wasFaceToFace) return closeFaceToFace()
    closePayDialog()
    if (isLeaving) return
    if (clearsTable()) await clearAndLeave()
    else if (order.tableId || wasBatch) await order.load()
    else serveNext()
  }

  /** A payment is being taken here, and its answer ends it: what the socket tells of it is no news. */
  let isTaking = false
  async function withoutNews(run: () => Promise<unknown>) {
    isTaking = true
    try {
      await run()
    } finally {
      isTaking = false
    }
  }
  const settle = (pay: () => Promise<unknown>) =>
    withoutNews(async () => {
      const wasFaceToFace = payment.isFaceToFace.value
      await pay()
      await finishPayment(wasFaceToFace)
    })

  function followPaidOrder() {
    notifySuccess('用户支付成功')
    const paidId = order.orderInfo.value?.id
    const wasByBox = !!payment.boxPayForm.value?.order_number
    const hadGoods = cart.newGoodsList.value.length > 0
    const isForOneGuest = order.isForOneGuest()
    payment.boxPayForm.value = undefined
    if (clearsTable() && dialogs.showPayOrderDialog) {
      closePayDialog()
      return void clearAndLeave()
    }
    if (!payment.isFaceToFace.value) closePayDialog()
    function end() {
      const current = order.orderInfo.value
      if (!current || current.id !== paidId || !isPaid(current)) return
      if (!cart.newGoodsList.value.length) resetCashier(current)
      // The next customer has begun meanwhile, whose goods must not join the paid order.
      else if (isForOneGuest && !hadGoods) void order.serveTable()
    }
    if (wasByBox) return end()
    later(end, delays.reset)
    // Somebody may order for the next customer before that.
    if (isForOneGuest && !hadGoods) watch(cart.newGoodsList, end, { once: true, flush: 'sync' })
  }

  /** Seen with something to pay. */
  let owingId: number | undefined
  order.onLoaded(() => {
    const current = order.orderInfo.value
    if (!current) return
    const wasOwing = owingId === current.id
    owingId = isPaid(current) ? undefined : current.id
    if (isTaking || isLeaving) return
    const isPaying = dialogs.showPayOrderDialog && !payment.isFaceToFace.value
    if (isPaid(current) ? isPaying || wasOwing : isPaying && payment.isBatchPaid()) followPaidOrder()
    else if (isPaying && isCancelled(current)) {
      closePayDialog()
      notifyWarning('订单已取消，无需收款')
    }
  })

  async function followFaceToFace() {
    const order_number = payment.fPayForm.order?.order_number
    const item = order_number && (await unlessRefused(fetchOrder({ order_number }, true)))?.item
    if (!item || !isPaid(item) || isTaking || payment.fPayForm.order?.order_number !== order_number) return
    notifySuccess('用户支付成功')
    payment.boxPayForm.value = undefined
    closeFaceToFace()
  }

  /** Whatever happened to the open order, it tells itself how it stands. An action that runs here reads it at its end. */
  let hasNews = false
  function readNews() {
    hasNews = busy.value
    if (!hasNews) void order.getOrderInfo()
  }
  watch(busy, () => hasNews && readNews())
  onOrderNews((id, order_number) => {
    if (id === order.orderInfo.value?.id) readNews()
    else if (order_number && order_number === payment.fPayForm.order?.order_number) void followFaceToFace()
  })
  // Guests who share an order may begin it by phone before the cashier does.
  watch(
    () => store.state.merchant.tableOrder,
    ({ table_id }) => {
      const table = order.tableInfo.value
      if (!table || table.id !== table_id || orderModeOf(table) !== TableOrderMode.together) return
      if (!order.orderInfo.value && !busy.value) void order.getTableInfo()
    },
  )
  // What was told while the connection was down has not arrived.
  onConnectedAgain(followFaceToFace)
  keepFresh({ data: order.orderInfo, failed: order.failed, refresh: async () => readNews() })
  // After a lost answer a new order is known by its table alone, and an amount face to face may be paid.
  onRefusal(() => Promise.all([order.load(), followFaceToFace()]))

  async function handleClearTable() {
    if (!order.tableId) return reopen()
    await clearTable({ id: order.tableId })
    leaveTable()
  }

  return { settle, withoutNews, closeFaceToFace, handleClearTable, reopen }
}
