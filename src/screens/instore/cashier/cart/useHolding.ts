import { toRaw, watch } from 'vue'
import { confirmBox } from '@/core/confirm'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { deepClone } from '@/core/tools'
import { store } from '@/store'
import type { AwaitOrder } from '@/store/merchant'
import type { Customer } from '../customer'
import { joinNotes, type OrderState } from '../order/useOrder'
import type { Session } from '../session'
import { linesLeft, newKey, ownIdOf } from './cartLines'
import { heldOrders, isBeingOrdered, readOwnOrder, removeHeld, storeHeld } from './heldList'
import { questionBefore, takenBack, type Seat } from './heldOrder'
import type { CartState } from './useCart'

/** Holds the open cart, and takes back a held one: `heldOrder` tells what becomes of it. */
export function useHolding(
  { merchantId, dialogs, isOpen, guarded }: Session,
  customer: Customer,
  order: OrderState,
  cart: CartState,
) {
  /** What is in the cart stays held, with the order that it belongs to. A party's order stays at its table. */
  function setAside() {
    cart.replaceCustomer()
    if (!order.isPartyTable.value) void order.serveNext()
  }

  async function addToAwait() {
    if (!(await cart.isComplete()) || !(await order.knowsTable())) return
    if (!customer.lines.length) return notifyWarning('当前未选择商品')
    cart.handleSetAwaitOrderList()
    notifySuccess('挂单成功')
    setAside()
  }

  async function takeBack(chosen: AwaitOrder) {
    if (!(await cart.isComplete())) return
    const before = customer.lines
    if (!(await order.knowsTable())) return
    const own = await readOwnOrder(chosen)
    const isParty = order.isPartyTable.value
    const seat: Seat = { ...cart.here(), party: isParty ? { orderId: order.servedId.value } : undefined }
    const question = questionBefore(seat, chosen, own)
    if (question && !(await confirmBox(question, { title: '取单', confirm: '取到这里' }))) return
    const isOrdering = await isBeingOrdered(chosen)
    if (!isOpen()) return
    // It may have changed since, or be gone.
    const held = heldOrders().find(({ await_id }) => await_id === chosen.await_id)
    if (!held) return notifyWarning('这单已不在挂单列表')
    if (isOrdering) return notifyWarning('这单正在下单，请稍候')
    const taken = takenBack(seat, held, own)
    if (!taken) return notifyWarning('订单尚未加载，请稍后再试')
    dialogs.showAwaitOrderList = false

    // What was scanned meanwhile is for the guest who is back. What was in the cart before stays held.
    const scanned = linesLeft(customer.lines, before)
    cart.setLines(linesLeft(customer.lines, scanned))
    const noted = customer.lines.length ? '' : customer.remark
    if (!isParty) {
      // The present customer goes first, or would be held with the other one's order.
      setAside()
      order.chooseType(held.order_type)
    }
    cart.replaceCustomer({
      taken_from: held.await_id,
      lines: [...scanned, ...taken.lines].map((line) => ({ ...line, cart_key: line.cart_key || newKey() })),
      remark: joinNotes(noted, ...taken.notes),
      receiver: held.receiver && (deepClone(toRaw(held.receiver)) as Customer['receiver']),
    })
    // Last, or another window would take its open cart for one that was deleted.
    removeHeld(held)
    if (!isParty && taken.orderId) await order.resume(taken.orderId)
  }

  /** Two windows have taken back the same held order at the same moment: one of them gives it up. */
  const isTakenTwice = ({ taken_from, await_id }: AwaitOrder) =>
    !!taken_from && taken_from === customer.taken_from && String(await_id) > String(customer.await_id)
  watch(heldOrders, (held) => {
    if (!customer.lines.length || store.state.merchant.merchantId !== merchantId) return
    if (held.some((other) => other.taken_from === customer.await_id || isTakenTwice(other))) {
      // Ordered in both windows, the goods would be made and charged twice.
      cart.dropCustomer()
      if (!order.isPartyTable.value) void order.serveNext()
      notifyWarning('这单已在另一个窗口取走')
    } else if (!held.some(({ await_id }) => await_id === customer.await_id)) {
      // Deleted in another window, which would delete it again under its old name.
      customer.await_id = newKey()
      cart.handleSetAwaitOrderList()
    }
  })

  /** What was held for guests before they ordered has no order yet that it would follow. A party has several such carts. */
  function changeUnordered(changes: Partial<AwaitOrder>) {
    const isTheirs = (held: AwaitOrder) =>
      held.table_id === order.tableId &&
      !ownIdOf(held) &&
      (order.isPartyTable.value || held.await_id === customer.await_id)
    if (order.tableId) storeHeld(heldOrders().map((held) => (isTheirs(held) ? { ...held, ...changes } : held)))
  }
  watch(
    () => !!order.tableInfo.value && order.joinedId.value,
    (order_id) => order_id && changeUnordered({ order_id }),
  )

  return {
    setAside: guarded(setAside),
    addToAwait: guarded(addToAwait),
    takeBack: guarded(takeBack),
    changeUnordered,
  }
}
export type HoldingState = ReturnType<typeof useHolding>
