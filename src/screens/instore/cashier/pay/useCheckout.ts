import { payOrder } from '@/api/OrderApi'
import { createBtocOrder, fetchAddOrder, payOrderOffline } from '@/api/StoreApi'
import { add, isMissing } from '@/core/money'
import { notifyError, notifyWarning } from '@/core/notice'
import { refuseAnswer } from '@/core/request'
import { readMemberCode } from '@/devices/scanner'
import { store } from '@/store'
import type { CartState } from '../cart/useCart'
import type { Customer } from '../customer'
import type { GoodsState } from '../goods/useGoods'
import { confirmWhile } from '../order/confirmWhile'
import { needsNoPayment, type Pocket } from '../order/orderedLines'
import type { OrderState } from '../order/useOrder'
import type { Session } from '../session'
import { largestAmount } from './amounts'
import { billingOf, type Billing } from './billing'
import { useClearing } from './clearing'
import { givenUp } from './elsewhere'
import type { DiscountState } from './useDiscounts'
import type { FaceToFaceState } from './useFaceToFace'
import type { PaymentState } from './usePayment'
import { usePaymentEnd } from './usePaymentEnd'

const cash = 9

/**
 * Bills guests, and collects the money. `bill…` finds out what is owed and opens the pay dialog, which moves no money; where
 * coupons have paid for everything, it completes the order, and where nothing is owed at a table, it offers to clear it.
 * `collect…` takes the amount that stands in the dialog, each in one of the ways to pay.
 */
export function useCheckout(
  session: Session,
  customer: Customer,
  order: OrderState,
  cart: CartState,
  goods: GoodsState,
  payment: PaymentState,
  faceToFace: FaceToFaceState,
  discounts: DiscountState,
) {
  const { dialogs, guarded, isOpen } = session
  const { served } = order
  const clearing = useClearing(session, order, customer, payment)
  const end = usePaymentEnd(session, customer, order, cart, goods, payment, faceToFace, clearing)
  const { whileCollecting, collect } = end

  const billing = () => billingOf(served.order, order.tableInfo.value, customer.lines.length > 0)

  function askToClear(title: string, holds: () => boolean) {
    return order.tableId ? clearing.ask(holds, title) : notifyWarning(`${title}，无需结算`)
  }
  /** The kitchen waits for the end of an order, also when coupons have paid for all of it. */
  async function completeFree() {
    served.bill = { of: 'order' }
    await whileCollecting(collectOffline)
  }
  async function openPayDialog() {
    if (payment.isPocket.value) clearing.untick()
    if (await payment.getOrderPayPrice()) dialogs.showPayOrderDialog = true
  }

  /** What is done about each billing. `holds` tells whether it is still the same. */
  const steps: Record<Billing, (holds: () => boolean) => unknown> = {
    cancelled: (holds) => askToClear('订单已取消', holds),
    paid: (holds) => askToClear('订单已支付', holds),
    unordered: () => notifyWarning('当前存在未下单商品'),
    unused: (holds) => clearing.ask(holds),
    nothing: () => notifyError('请先下单再进行结算～'),
    async free(holds) {
      const question = '该订单无需付款，是否确认完成订单？'
      if (await confirmWhile(session, order, holds, question, '套餐订单')) await completeFree()
    },
    owed: openPayDialog,
  }
  /** With the order and its table as they were just read. */
  async function billAsRead() {
    if (!(await clearing.suggest())) return
    const found = billing()
    await steps[found](() => billing() === found)
  }

  async function billOrder() {
    if (!(await cart.isComplete())) return
    // Somebody may have looked at what a part of it costs.
    served.bill = { of: 'order' }
    const [hadOrder, owedBefore] = [!!served.order, payment.owedGoods()]
    // Others may have ordered, paid or given back something on another device.
    await order.load()
    // An order that is gone after this read was paid on another device.
    if (isOpen() && (served.order || !hadOrder)) await billAsRead()
    if (hadOrder && dialogs.showPayOrderDialog) payment.compareWithShown(owedBefore)
  }

  /** After ordering, where that is wanted. Goods that are still being added come first. */
  async function billAtOnce(): Promise<boolean> {
    if (!store.state.config.storeSpeedPay || !order.isRead.value || !(await cart.isComplete())) return false
    await billAsRead()
    return true
  }

  async function finishCombos() {
    if (customer.lines.length) return
    if (!store.state.config.storeSpeedPay || !needsNoPayment(served.order)) return void (await billAtOnce())
    clearing.untick()
    await completeFree()
  }

  async function billPocket({ pay_id }: Pocket) {
    const answer = pay_id ? await fetchAddOrder({ id: pay_id }) : undefined
    if (!answer || isMissing(answer.amount)) throw refuseAnswer('未获取到待付金额')
    clearing.untick()
    payment.setPocket(answer, pay_id)
    // Perhaps it was paid on another device.
    if (!add(answer.amount)) await order.load()
    if (payment.isPocket.value) dialogs.showPayOrderDialog = true
    else notifyWarning('这批商品已支付')
  }

  /** In place of the pocket that the pay dialog shows. */
  async function billWholeOrder() {
    if (!(await clearing.suggest())) return
    // The amount of the pocket stays until the other one is read.
    served.bill = { of: 'order', due: served.bill.due }
    await payment.getOrderPayPrice()
  }

  async function billAmount() {
    if (!(await faceToFace.bill())) return
    clearing.untick()
    dialogs.showPayOrderDialog = true
  }

  const collecting = <Args extends unknown[]>(run: (...args: Args) => unknown) =>
    guarded((...args: Args) => whileCollecting(() => run(...args)))

  async function seenAmount() {
    const reason = discounts.unconfirmed()
    if (reason) throw refuseAnswer(reason)
    const asking = (['showPayOrderDialog', 'showScanBalancePayDialog'] as const).filter((name) => dialogs[name])
    const amount = await payment.seenAmount()
    // He has changed his mind, or the guest has paid by phone.
    if (asking.some((name) => !dialogs[name])) throw givenUp
    return amount
  }
  async function seenBill() {
    await seenAmount()
    return payment.billFields()
  }

  /** In cash, or nothing where coupons have paid. */
  function collectOffline(clear_table = clearing.flag()) {
    const order_number = payment.orderNumber()
    const pocket = payment.isPocket.value && { pay_number: payment.billFields().pay_number }
    return collect(() => payOrderOffline({ order_number, types: cash, clear_table, ...pocket }))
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
    return collectOffline(clear_table)
  }

  async function collectFromWallet(payer: { member_code: string } | { uid: number }) {
    const [types, clear_table] = [payment.balancePayTypes.value, clearing.flag()]
    const { pay_number, order_number } = await seenBill()
    return collect(() => payOrder({ pay_number, order_number, types, clear_table, ...payer }))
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
    const bill = await seenBill()
    await collect(() => createBtocOrder({ ...bill, acc_code: readMemberCode(code) ?? code }), done)
  }
  async function collectAmountByCode(code: string) {
    if (!add(faceToFace.typed.value)) return notifyWarning('请输入当面付金额')
    if (!(await faceToFace.bill())) return
    // It was typed in the pay dialog, which has been closed since.
    if (discounts.unconfirmed()) dialogs.showPayOrderDialog = true
    await collectByCode(code, '收款成功')
  }

  return {
    billOrder: guarded(billOrder),
    billPocket: guarded(billPocket),
    billWholeOrder: guarded(billWholeOrder),
    billAmount: guarded(billAmount),
    billAtOnce,
    finishCombos,

    collectCash: collecting(collectCash),
    collectFromMember: collecting(collectFromMember),
    collectByMemberCode: collecting(collectByMemberCode),
    collectByCode: collecting((code: string) => collectByCode(code)),
    collectByBox: collecting(async () => payment.sendToBox(await seenBill())),
    collectAmountByCode: collecting(collectAmountByCode),

    toggleBalanceScan,
    followOrder: end.followOrder,
    closeFaceToFace: end.closeFaceToFace,
  }
}
export type CheckoutState = ReturnType<typeof useCheckout>
