import { payOrder } from '@/api/OrderApi'
import { createBtocOrder, createFpayOrder, fetchAddOrder, payOrderOffline } from '@/api/StoreApi'
import { add, isMissing } from '@/core/money'
import { notifyWarning } from '@/core/notice'
import { refuseAnswer } from '@/core/request'
import { readMemberCode } from '@/devices/scanner'
import { store } from '@/store'
import type { CartState } from '../cart/useCart'
import type { GoodsState } from '../goods/useGoods'
import { confirmWhile } from '../order/confirmWhile'
import { isCompleted, isEmptied, needsNoPayment, settledTitle, type Pocket } from '../order/orderedLines'
import type { OrderState } from '../order/useOrder'
import type { Session } from '../session'
import { largestAmount } from './amounts'
import { useClearing } from './clearing'
import { givenUp } from './elsewhere'
import type { DiscountState } from './useDiscounts'
import type { PaymentState } from './usePayment'
import { usePaymentEnd } from './usePaymentEnd'

const cash = 9
const faceToFaceOrder = 4

/**
 * Asks guests for money, and collects it. `ask…` finds out what is owed and opens the pay dialog, which moves no money. `collect…`
 * takes the amount that stands there, each in one of the ways to pay.
 */
export function useCheckout(
  session: Session,
  order: OrderState,
  cart: CartState,
  goods: GoodsState,
  payment: PaymentState,
  discounts: DiscountState,
) {
  const { merchantId, dialogs, guarded, isOpen } = session
  const { served } = order
  const clearing = useClearing(session, order, cart, payment)
  const { whilePaying, settle, closeFaceToFace } = usePaymentEnd(session, order, cart, goods, payment, clearing)

  /** With the order and its table as they were just read. */
  async function askForOrderAsRead() {
    if (!(await clearing.suggest())) return
    const current = order.served.order
    const title = settledTitle(current, order.tableInfo.value)
    // Guests who have paid stay as long as they order more.
    const ordersMore = cart.newGoodsList.value.length > 0 && !!current && !isCompleted(current)
    if (title && !ordersMore) return order.tableId ? clearing.ask(title) : notifyWarning(`${title}，无需结算`)
    if (cart.newGoodsList.value.length) return notifyWarning('当前存在未下单商品')
    if (!current || isEmptied(current)) return clearing.ask()
    if (needsNoPayment(current)) {
      served.bill = { of: 'order' }
      const isFree = () => needsNoPayment(order.served.order)
      const question = '该订单无需付款，是否确认完成订单？'
      if (await confirmWhile(session, order, isFree, question, '套餐订单')) await whilePaying(settleInCash)
      return
    }
    if (payment.isPocket.value) clearing.untick()
    if (await payment.getOrderPayPrice()) dialogs.showPayOrderDialog = true
  }

  async function askForOrder() {
    if (!(await cart.isComplete())) return
    // Somebody may have looked at what a part of it costs.
    served.bill = { of: 'order' }
    const [hadOrder, goods] = [!!served.order, payment.owedGoods()]
    // Others may have ordered, paid or given back something on another device.
    await order.load()
    // An order that is gone after this read was paid on another device.
    if (isOpen() && (served.order || !hadOrder)) await askForOrderAsRead()
    if (hadOrder && dialogs.showPayOrderDialog) payment.compareWithCart(goods)
  }

  /** After ordering, where that is wanted. Goods that are still being added come first. */
  async function askAtOnce(): Promise<boolean> {
    if (!store.state.config.storeSpeedPay || !order.isRead.value || !(await cart.isComplete())) return false
    await askForOrderAsRead()
    return true
  }

  /** The kitchen waits for the end of an order, also when coupons have paid for all of it. */
  async function finishCombos() {
    if (cart.newGoodsList.value.length) return
    if (!store.state.config.storeSpeedPay || !needsNoPayment(order.served.order)) return void (await askAtOnce())
    clearing.untick()
    served.bill = { of: 'order' }
    await whilePaying(settleInCash)
  }

  async function askForPocket({ pay_id }: Pocket) {
    const answer = pay_id ? await fetchAddOrder({ id: pay_id }) : undefined
    if (!answer || isMissing(answer.amount)) throw refuseAnswer('未获取到待付金额')
    clearing.untick()
    payment.takePocket(answer, pay_id)
    // Perhaps it was paid on another device.
    if (!add(answer.amount)) await order.load()
    if (payment.isPocket.value) dialogs.showPayOrderDialog = true
    else notifyWarning('这批商品已支付')
  }

  /** In place of the pocket that the pay dialog shows. */
  async function askForWholeOrder() {
    if (!(await clearing.suggest())) return
    // The amount of the pocket stays until the other one is read.
    served.bill = { of: 'order', due: served.bill.due }
    await payment.getOrderPayPrice()
  }

  /** Makes an order of the typed amount. Resolves with whether it stands. */
  async function confirmAmount(): Promise<boolean> {
    const typed = payment.typed.value
    const fpay_amount = add(typed.text)
    if (fpay_amount <= 0 || fpay_amount > largestAmount) {
      notifyWarning(fpay_amount > 0 ? '金额错误' : '请输入消费金额')
      return false
    }
    const answer = await createFpayOrder({
      fpay_amount,
      merchant_id: merchantId,
      types: faceToFaceOrder,
      goods_ids: [],
      quantity_list: [],
      sku_list: [],
      attach_list: [],
      remark: '',
    })
    if (!answer) throw refuseAnswer('未获取到支付单号')
    if (!dialogs.showFPayDialog || payment.typed.value !== typed) return false
    clearing.untick()
    const { order_number, amount, count_price = amount } = answer
    payment.takeBill({ of: 'amount', order_number, typed, due: { ...answer, count_price } })
    return true
  }
  async function askForAmount() {
    if (payment.isTypedConfirmed() || (await confirmAmount())) dialogs.showPayOrderDialog = true
  }

  const collecting = <Args extends unknown[]>(run: (...args: Args) => unknown) =>
    guarded((...args: Args) => whilePaying(() => run(...args)))

  async function seenAmount() {
    const reason = discounts.unconfirmed()
    if (reason) throw refuseAnswer(reason)
    const asking = (['showPayOrderDialog', 'showScanBalancePayDialog'] as const).filter((name) => dialogs[name])
    const amount = await payment.seenAmount()
    // He has changed his mind, or the guest has paid by phone.
    if (asking.some((name) => !dialogs[name])) throw givenUp
    return amount
  }
  async function seenCharge() {
    await seenAmount()
    return payment.charge()
  }

  function settleInCash(clear_table = clearing.flag()) {
    const order_number = payment.orderNumber()
    const pocket = payment.isPocket.value && { pay_number: payment.charge().pay_number }
    return settle(() => payOrderOffline({ order_number, types: cash, clear_table, ...pocket }))
  }
  async function collectCash() {
    if (!dialogs.showPayOrderDialog) return
    // He may go on to another table meanwhile.
    const clear_table = clearing.flag()
    const amount = await seenAmount()
    const received = add(payment.actual_pay.value)
    if (received > 0 && received < amount) return notifyWarning('实收金额小于应收金额')
    // The digits of a slow scanner, which the pad took for typing.
    if (received > largestAmount) return notifyWarning('金额错误')
    return settleInCash(clear_table)
  }

  async function collectFromWallet(payer: { member_code: string } | { uid: number }) {
    const [types, clear_table] = [payment.balancePayTypes.value, clearing.flag()]
    const { pay_number, order_number } = await seenCharge()
    return settle(() => payOrder({ pay_number, order_number, types, clear_table, ...payer }))
  }
  function collectFromMember() {
    const member = order.member.value
    return member ? collectFromWallet({ uid: member.id }) : notifyWarning('当前订单未绑定用户')
  }
  function collectByMemberCode(code: string) {
    const member_code = readMemberCode(code)
    return member_code ? collectFromWallet({ member_code }) : notifyWarning('请扫描正确的会员码～')
  }
  function toggleBalanceScan() {
    dialogs.showScanBalancePayDialog = !dialogs.showScanBalancePayDialog
    notifyWarning(dialogs.showScanBalancePayDialog ? '请使用扫码枪扫描用户会员码～' : '已取消余额支付扫码～')
  }

  async function collectByCode(code: string, done?: string) {
    const charge = await seenCharge()
    await settle(() => createBtocOrder({ ...charge, acc_code: readMemberCode(code) ?? code }), done)
  }
  async function collectAmountByCode(code: string) {
    if (!add(payment.typedAmount.value)) return notifyWarning('请输入当面付金额')
    if (!payment.isTypedConfirmed() && !(await confirmAmount())) return
    // It was typed in the pay dialog, which has been closed since.
    if (discounts.unconfirmed()) dialogs.showPayOrderDialog = true
    await collectByCode(code, '收款成功')
  }

  return {
    askForOrder: guarded(askForOrder),
    askForPocket: guarded(askForPocket),
    askForWholeOrder: guarded(askForWholeOrder),
    askForAmount: guarded(askForAmount),
    askAtOnce,
    finishCombos,

    collectCash: collecting(collectCash),
    collectFromMember: collecting(collectFromMember),
    collectByMemberCode: collecting(collectByMemberCode),
    collectByCode: collecting((code: string) => collectByCode(code)),
    collectByBox: collecting(async () => payment.chargeByBox(await seenCharge())),
    collectAmountByCode: collecting(collectAmountByCode),

    toggleBalanceScan,
    closeFaceToFace,
  }
}
export type CheckoutState = ReturnType<typeof useCheckout>
