import { computed, watch } from 'vue'
import { fetchOrder } from '@/api/OrderApi'
import { PayType } from '@/api/codes/money'
import { onConnectedAgain } from '@/core/connection'
import { yuan } from '@/core/money'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { keepFresh } from '@/core/read'
import { onRefusal } from '@/core/refusals'
import { ifPossible } from '@/core/request'
import { store } from '@/store'
import { onOrderNews } from '@/store/orderNews'
import type { CartState } from '../cart/useCart'
import type { Customer } from '../customer'
import type { GoodsState } from '../goods/useGoods'
import { isCancelled, isEmptied, isPaid } from '../order/orderedLines'
import type { OrderState } from '../order/useOrder'
import { endPaying, markPaid, startPaying, type Step } from '../served'
import type { Session } from '../session'
import type { ClearingState } from './clearing'
import { useElsewhere } from './elsewhere'
import type { FaceToFaceState } from './useFaceToFace'
import type { PaymentState } from './usePayment'

/** What follows a payment. It ends by the answer, by a push, or by both in either order. */
export function usePaymentEnd(
  session: Session,
  customer: Customer,
  order: OrderState,
  cart: CartState,
  goods: GoodsState,
  payment: PaymentState,
  faceToFace: FaceToFaceState,
  clearing: ClearingState,
) {
  const { dialogs, busy, isOpen, lockedDuring } = session
  const { served } = order
  const { placeIfLeft, tellFailure } = useElsewhere(session, order, payment)
  /** For the order, not for an amount without goods. */
  const isPayDialogOpen = () => dialogs.showPayOrderDialog && !payment.isFaceToFace.value

  /** With whatever it asks for. */
  function closePayDialog() {
    dialogs.showPayOrderDialog = dialogs.showScanBalancePayDialog = dialogs.showOrderDiscountLogDialog = false
    dialogs.showScanRedDialog = dialogs.showScanCouponDialog = dialogs.showScanDouYinCouponDialog = false
  }
  function closeFaceToFace() {
    closePayDialog()
    dialogs.showFPayDialog = false
    faceToFace.typed.value = ''
    served.bill = { of: 'order' }
  }

  /** Runs what collects money. */
  async function whileCollecting(run: () => unknown) {
    const before = { ...served }
    startPaying(served)
    try {
      await run()
    } catch (error) {
      tellFailure(error, '收款')
    } finally {
      // Unless it has settled the order.
      if (served.step === 'paying') {
        endPaying(served, before)
        followEnd(before.step)
      }
    }
  }

  /** Nothing is owed any more. A party keeps its table, and whoever has goods back in the cart stays. The others make room. */
  function endOrder() {
    if (!order.isPartyTable.value && !order.hasGoodsBack()) cart.makeRoom()
  }

  /** `request` takes the money. */
  async function collect(request: () => Promise<unknown>, done = '已确认付款') {
    const [wasFaceToFace, order_number] = [payment.isFaceToFace.value, payment.orderNumber()]
    // Another cashier that is opened meanwhile would tell it as paid by phone.
    const wasAsked = faceToFace.asked.delete(order_number)
    try {
      await request()
    } catch (error) {
      if (wasAsked) faceToFace.asked.add(order_number)
      throw error
    }
    notifySuccess(done, placeIfLeft())
    // The tick for clearing a table belongs to the next one by now.
    if (!isOpen()) return
    void store.$serial?.closeScale()
    if (wasFaceToFace) return closeFaceToFace()
    closePayDialog()
    if (clearing.isTicked() && (await clearing.afterPayment())) return
    if (!order.tableId) goods.showAll()
    served.bill = { of: 'order' }
    await order.load()
    if (!served.order || !isPaid(served.order)) return
    markPaid(served)
    endOrder()
  }

  /** The order was paid by phone, through a box or at another till. */
  async function endElsewhere() {
    const wasPayDialogOpen = isPayDialogOpen()
    notifySuccess('用户支付成功', dialogs.showFPayDialog ? '点餐订单（不是当面付）' : undefined)
    if (wasPayDialogOpen) closePayDialog()
    const isCash = served.order?.pay_types === PayType.cash
    const haveLeft =
      wasPayDialogOpen && clearing.isTicked() && (await lockedDuring(() => clearing.afterPayment(isCash)))
    if (!haveLeft) endOrder()
  }

  /** The order, or the part of it that is billed, may have been paid elsewhere, or nothing of it is left. */
  function followEnd(before: Step) {
    const { order: current } = served
    if (!current || served.step === 'paying') return
    if (before === 'owing' && served.step === 'paid') void endElsewhere()
    const isDialogOpen = isPayDialogOpen()
    const pocketEnd = payment.pocketEnd()
    const isReturned = pocketEnd === 'returned' || isEmptied(current)
    const nothingLeft = isCancelled(current) ? '订单已取消' : isReturned ? '商品已退回' : ''
    if (!pocketEnd && !(isDialogOpen && nothingLeft)) return
    // If a guest has paid his pocket by phone, what is still owed is the rest of the order.
    served.bill = { of: 'order' }
    if (!isDialogOpen) return
    closePayDialog()
    if (nothingLeft) notifyWarning(`${nothingLeft}，无需收款`)
    else notifySuccess('用户支付成功')
  }
  async function followOrder(before: Step) {
    followEnd(before)
    if (isPayDialogOpen()) await payment.getOrderPayPrice()
  }

  async function followAmount(order_number: string) {
    const item = (await ifPossible(fetchOrder({ order_number })))?.item
    // It may be what is being taken here.
    if (busy.value) return followNews()
    const hasPaid = !!item && isPaid(item) && !isCancelled(item)
    if (!item || (!hasPaid && !isCancelled(item)) || !faceToFace.asked.delete(order_number)) return
    if (hasPaid) notifySuccess('用户支付成功', `当面付 ￥${yuan(item.pay_price)}`)
    if (served.bill.of !== 'amount' || served.bill.order_number !== order_number) return
    const isOnScreen = faceToFace.isBilled()
    if (hasPaid && isOnScreen) return closeFaceToFace()
    if (isOnScreen) notifyWarning('订单已取消，请重新确认金额')
    closePayDialog()
    served.bill = { of: 'order' }
  }
  const followAmounts = () => Promise.all([...faceToFace.asked].map(followAmount))
  // Of those that were paid while no cashier was open, too.
  void followAmounts()

  const isOrderCancelled = () => !!served.order && isCancelled(served.order)
  /** What they still owe or have in the cart is told when it is paid or ordered. */
  const haveGone = () =>
    (served.step === 'paid' || isOrderCancelled()) && !customer.lines.length && !order.movedTo() && order.hasLeftTable()
  /** When this was opened, an order or a payment still ran for the table. It decides whom the cashier finds here. */
  const wasLocked = busy.value
  if (wasLocked) watch(busy, order.openAnew, { once: true })
  // The next guests sit here, or the same ones have ordered something else. At a shared table, an old order may be looked at.
  watch(
    () => !busy.value && order.isRead.value && (order.isPartyTable.value || wasLocked) && haveGone(),
    (haveLeft) => {
      if (!haveLeft) return
      if (!isOrderCancelled()) cart.dropCustomer()
      void order.serveNext()
    },
  )

  const readAgain = () => Promise.all([order.load(), followAmounts()])
  /** Whatever happened, order and amount tell themselves how they stand. An action that runs here reads them at its end. */
  let hasNews = false
  function followNews() {
    hasNews = busy.value
    if (hasNews) payment.followNews()
    else void readAgain()
  }
  watch(busy, () => hasNews && followNews())
  onOrderNews((id, order_number = '') => {
    if (id === served.order?.id || faceToFace.asked.has(order_number)) followNews()
  })
  // Guests who share an order may begin it by phone before the cashier does.
  watch(
    () => store.state.merchant.tableOrder,
    ({ table_id, order_number }) => {
      const isAnother = table_id === order.tableId && order_number !== served.order?.order_number
      if (order.isPartyTable.value && isAnother) followNews()
    },
  )
  // What was told while the connection was down has not arrived.
  onConnectedAgain(followAmounts)
  const known = computed(() => served.order ?? order.tableInfo.value)
  keepFresh({ data: known, failed: order.failed, refresh: async () => followNews() })
  // After a lost answer a new order is known by its table alone, and an amount face to face may be paid.
  onRefusal(readAgain)

  return { whileCollecting, collect, followOrder, closeFaceToFace }
}
