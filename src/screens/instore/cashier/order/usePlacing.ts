import { fetchOrder, refundOrderPart } from '@/api/OrderApi'
import { addGoodsByOrder, bindMemberCode, createOrder, type CashierOrder } from '@/api/StoreApi'
import { OrderType } from '@/api/codes/order'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { createRepeatGuard } from '@/core/repeatGuard'
import { answerOrNotice, LostAnswer } from '@/core/request'
import { goodsInRequest } from '../cart/cartLines'
import { whileOrdering } from '../cart/heldList'
import { titleOf } from '../cart/heldOrder'
import type { CartState } from '../cart/useCart'
import type { Customer } from '../customer'
import type { CheckoutState } from '../pay/useCheckout'
import type { DiscountState } from '../pay/useDiscounts'
import type { PaymentState } from '../pay/usePayment'
import type { Session } from '../session'
import { cartLineOf, filterOldGoodsList, type Pocket } from './orderedLines'
import { receiverOf, type CashierReceiver } from './receiver'
import type { OrderState } from './useOrder'

const { mayRepeat, send } = createRepeatGuard('下单', '订单处理')

/** Turns the cart into a new order, or adds it to the open one. */
export function usePlacing(
  { dialogs, isOpen, guarded }: Session,
  customer: Customer,
  order: OrderState,
  cart: CartState,
  payment: PaymentState,
  { usedCoupons }: DiscountState,
  checkout: CheckoutState,
) {
  async function create(body: CashierOrder, receiver?: CashierReceiver) {
    const table = order.tableInfo.value
    const uid = (order.isPartyTable.value && table?.member_id) || undefined
    const answer = await createOrder({
      ...body,
      ...(receiver && { address: receiver, uid: receiver.uid }),
      ...(table && { tableware_num: table.people_num, uid }),
    })
    dialogs.showReceiverAddressDialog = false
    if (answer?.pay_number && receiver?.uid) {
      const { pay_number, order_number } = answer
      // The order stands even if this is refused.
      await answerOrNotice(bindMemberCode({ pay_number, order_number, uid: receiver.uid }))
    }
    return answer
  }

  /** Whoever leaves at once would take it for ordered. */
  function tellIfLeft() {
    if (!isOpen() && cart.isLeftHere()) notifyWarning('下单未完成，请返回该单核对', titleOf(cart.here()))
  }

  async function place(receiver?: CashierReceiver) {
    if (!(await cart.isComplete())) return tellIfLeft()
    const lines = customer.lines
    if (!lines.length) return notifyWarning('请选择商品')
    if (!(await order.isStillSeated())) return tellIfLeft()
    if (!order.isRead.value) return notifyWarning('订单尚未加载，请稍后再试')
    const joined = order.joined.value
    if (order.orderType.value === OrderType.takeout && !receiver) {
      if (joined) return notifyWarning('外卖订单无法加购')
      dialogs.showReceiverAddressDialog = true
      return
    }
    const body = {
      ...goodsInRequest(lines),
      ...order.whereabouts(),
      remark: order.remarkToSend(),
      group_list: lines.map(() => ({ id: 0, types: 2 })),
    }
    const keys = lines.map(({ cart_key }) => cart_key)
    if (!(await mayRepeat(keys))) return
    const earlier = payment.payIds()
    const answer = await send(keys, () =>
      joined ? addGoodsByOrder({ ...body, order_id: joined.id }) : create(body, receiver),
    )
    if (!joined) order.serveOrder(answer)
    else order.refill(joined)
    // Before the payment starts, which refuses a cart with goods in it.
    cart.takeOut(lines)
    // The table too: one that was paid is so no longer.
    await order.load()
    // What is added to a pocket order is paid on its own.
    if (answer && joined && order.lines.value.isPocketOrder) payment.setAddedPocket(answer, earlier)
    // The pay dialog tells it as well, and a notice would lie over it.
    if (!(await checkout.billAtOnce())) notifySuccess('下单成功')
  }

  /** The goods leave the order before they come back into the cart, or they would be charged twice. */
  async function returnToCart({ unpaid }: Pocket) {
    // A set meal is no goods of the cart.
    const returned = unpaid.filter(({ types }) => !types)
    const id = order.served.order?.id
    if (!id || !returned.length) return
    const hadCoupons = usedCoupons.value > 0
    try {
      await refundOrderPart({ id, goods: Object.fromEntries(returned.map((line) => [line.id, line.goods_count])) })
    } catch (error) {
      const latest = error instanceof LostAnswer ? (await answerOrNotice(fetchOrder({ id })))?.item : undefined
      const stillOrdered = new Set(filterOldGoodsList(latest, false).notPaymentGoodsList.map((line) => line.id))
      if (!latest || returned.some((line) => stillOrdered.has(line.id))) throw error
    }
    // An ordered line needn't tell which add-ons it has, and would be ordered without them.
    const lost = returned.filter(({ attach, attach_ids_list }) => attach && !attach_ids_list?.flat().length)
    if (lost.length) notifyWarning(`请重新选择带加料的商品：${lost.map(({ title }) => title).join('、')}`)
    const lines = returned.filter((line) => !lost.includes(line)).map((line) => ({ ...cartLineOf(line), from: { id } }))
    cart.setLines([...lines, ...customer.lines])
    await order.getOrderInfo()
    // With the last dish they went back to their guest, who can use them again.
    if (hadCoupons && order.joined.value && !usedCoupons.value) notifyWarning('用过的券已退回，重新下单后请再次使用')
  }

  return {
    handleAddOrder: guarded(() => whileOrdering(customer, place)),
    /** The takeout order whose receiver was filled in. */
    placeDelivery: guarded(() => whileOrdering(customer, () => place(receiverOf(customer.receiver)))),
    handleReturnPocketGoods: guarded(returnToCart),
  }
}
