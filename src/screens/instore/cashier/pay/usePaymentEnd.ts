import { onBeforeUnmount, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { fetchOrder } from '@/api/OrderApi'
import { clearTable, fetchTable } from '@/api/StoreApi'
import { onConnectedAgain } from '@/core/connection'
import { replaceOwnQuery } from '@/core/keptScreen'
import { decimal } from '@/core/money'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { store } from '@/store'
import type { FacePayment } from '@/store/merchant'
import type { CartState } from '../cart/useCart'
import type { OrderState } from '../order/useOrder'
import { unlessRefused, type Session } from '../session'
import type { PaymentState } from './usePayment'

/** In milliseconds: the notice appears before the screen opens anew; a paid order is shown before the reset. */
const delays = { reopen: 200, reset: 2000 }
const tableBoard = '/business/store/table/board'
/** The `order_status` of a table whose guests still owe something. */
const unpaidTable = 1

const isPaidFaceToFace = ({ status, types }: Partial<FacePayment>) => status === 5 && types === 4
const isPaidInStore = ({ status = 0, types, pay_at = 0 }: Partial<FacePayment>) =>
  [2, 3, 8].includes(status) && types === 3 && pay_at > 0

/** What follows a payment. It ends by the answer, by a push, or by both in either order. */
export function usePaymentEnd(
  { dialogs, isOpen, publish }: Session,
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

  /** The table is read again: the next goods belong to the order that still stands on it. */
  function resetCashier() {
    order.forgetOrder()
    cart.setLines([])
    if (!payment.isFaceToFace.value) publish({ payment: {} })
    void order.getTableInfo()
    // Or a reload would bring the paid order back, and the next customer's goods would join it.
    if (route.query.order_id) void replaceOwnQuery(router, { ...route.query, order_id: undefined })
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
    const id = order.tableId.value
    const table = (await unlessRefused(fetchTable({ id })))?.item
    const isSeated = !!table?.order_id && table.order_id === order.orderInfo.value?.id
    if (isSeated && table.order_status === unpaidTable) {
      isLeaving = false
      notifyWarning('该桌台还有未支付的商品，未清台')
      return void (await order.load())
    }
    if (isSeated) await unlessRefused(clearTable({ id }))
    leaveTable()
  }

  /** Without the order's id in the address, or the next customer's goods would join it. */
  function reopen() {
    isLeaving = true
    const query = { ...route.query, order_id: undefined }
    later(() => router.replace({ path: `/redirect${route.path}`, query }), delays.reopen)
  }

  const clearsTable = () => !!order.tableId.value && store.state.merchant.payOrderClearTable

  async function finishPayment(wasFaceToFace: boolean) {
    notifySuccess('已确认付款')
    if (!isOpen()) return
    const wasBatch = payment.isPayGoods.value
    void store.$serial?.closeScale()
    if (wasFaceToFace) return closeFaceToFace()
    closePayDialog()
    if (isLeaving) return
    if (clearsTable()) await clearAndLeave()
    else if (order.tableId.value || wasBatch) await order.load()
    else reopen()
  }

  function followPaidOrder() {
    const paidId = order.orderInfo.value?.id
    const wasByBox = !!payment.boxPayForm.value?.order_number
    payment.boxPayForm.value = undefined
    if (isLeaving) return
    if (clearsTable() && dialogs.showPayOrderDialog) {
      closePayDialog()
      return void clearAndLeave()
    }
    function end() {
      if (!payment.isFaceToFace.value) closePayDialog()
      // The next customer may have begun meanwhile.
      if (order.orderInfo.value?.id === paidId && !cart.newGoodsList.value.length) resetCashier()
    }
    if (wasByBox) return end()
    void order.getOrderInfo()
    later(end, delays.reset)
  }

  watch(
    () => store.state.merchant.fPayOrder,
    (push) => {
      const isOf = (other: { order_number?: string } | undefined) =>
        !!push.order_number && [other?.order_number, payment.boxPayForm.value?.order_number].includes(push.order_number)
      if (isPaidFaceToFace(push) && isOf(payment.fPayForm.order)) {
        notifySuccess('用户支付成功')
        payment.boxPayForm.value = undefined
        closeFaceToFace()
      } else if (isPaidInStore(push) && isOf(order.orderInfo.value)) {
        notifySuccess('用户支付成功')
        followPaidOrder()
      }
    },
  )

  // A payment that was announced while the connection was down is found in its order.
  onConnectedAgain(async () => {
    const awaited = [
      payment.fPayForm.order,
      payment.boxPayForm.value,
      dialogs.showPayOrderDialog && order.orderInfo.value,
    ]
    const order_number = awaited.map((one) => one && one.order_number).find(Boolean)
    const item = order_number && (await unlessRefused(fetchOrder({ order_number }, true)))?.item
    if (!item || !decimal(item.behind_pay_price).eq(0)) return
    const { status, types, pay_at } = item
    void store.dispatch('merchant/setFPayOrder', { order_number, status, types, pay_at, time: Date.now() })
  })

  async function handleClearTable() {
    if (!order.tableId.value) return reopen()
    await clearTable({ id: order.tableId.value })
    leaveTable()
  }

  return { finishPayment, closeFaceToFace, handleClearTable, reopen }
}
