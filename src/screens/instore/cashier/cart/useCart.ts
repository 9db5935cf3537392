import { computed, reactive, shallowRef, toRaw, watch } from 'vue'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { deepClone } from '@/core/tools'
import { store } from '@/store'
import type { AwaitOrder } from '@/store/merchant'
import { customerOf, type Customer } from '../customer'
import type { OpenChoice } from '../goods/goodsChoice'
import { joinNotes, type OrderState } from '../order/useOrder'
import type { Session } from '../session'
import { isPaid } from '../order/orderedLines'
import { cartTotal, countByGoods, linesLeft, type CartLine } from './cartLines'
import { heldOrders, removeHeld, storeHeld } from './heldList'

/** The customer's cart. A held order always mirrors it, so it survives leaving the screen and a restart. */
export function useCart(
  { merchantId, dialogs, isOpen, guarded, publish }: Session,
  customer: Customer,
  order: OrderState,
) {
  const curPrice = computed(() => cartTotal(customer.lines))
  const newGoodsCountMap = computed(() => countByGoods(customer.lines, ({ id }) => id))
  const here = () => ({ table_id: order.tableId, table_title: order.tableInfo.value?.title })

  function handleSetAwaitOrderList() {
    const entry: AwaitOrder = {
      ...here(),
      await_id: customer.await_id,
      taken_from: customer.taken_from,
      order_id: order.joinedId.value,
      order_type: order.orderType.value,
      goods_list: customer.lines,
      remark: customer.remark,
      receiver: deepClone(toRaw(customer.receiver)),
      created_at: Math.floor(Date.now() / 1000),
      total_price: curPrice.value,
    }
    const held = heldOrders()
    const place = held.findIndex(({ await_id }) => await_id === entry.await_id)
    storeHeld(place < 0 ? [entry, ...held] : held.map((other, index) => (index === place ? entry : other)))
  }

  function setLines(lines: CartLine[]) {
    // An answer that comes after a change of shop must not write into that shop's held orders.
    if (store.state.merchant.merchantId !== merchantId) return
    customer.lines = lines
    if (lines.length) handleSetAwaitOrderList()
    else removeHeld(customer)
    publish({ newGoodsList: lines })
    if (isOpen()) void store.$serial?.sendToDisplay(curPrice.value)
  }
  // Those who have moved here from another table bring their cart along.
  if (customer.lines.length) setLines(customer.lines)
  watch(
    () => [customer.remark, customer.receiver, order.tableInfo.value?.title, order.joinedId.value],
    () => customer.lines.length && handleSetAwaitOrderList(),
    { deep: true },
  )

  /** Puts another customer in this one's place, who stays held unless the cart was emptied. */
  function replaceCustomer(next: Partial<Customer> = {}) {
    const { lines, ...rest } = customerOf(next)
    Object.assign(customer, rest)
    setLines(lines)
  }

  /** Nothing of this customer is left for the next one. */
  function dropCustomer() {
    setLines([])
    replaceCustomer()
  }

  /** An order holds these goods now. What was scanned during the request stays in the cart. */
  function takeOut(ordered: readonly CartLine[]) {
    const lines = linesLeft(customer.lines, ordered)
    setLines([])
    replaceCustomer({ lines })
  }

  /** Goods that were touched or scanned, and whose answers have still to come. */
  const arriving = new Set<Promise<boolean>>()
  /** `goods` resolves with whether they came. */
  async function takeIn(goods: Promise<boolean>) {
    arriving.add(goods)
    await goods.finally(() => arriving.delete(goods))
  }
  /** The first one is in the dialog. The others were scanned while it was open, and follow it. */
  const choices = shallowRef<OpenChoice[]>([])
  function choose(open: OpenChoice) {
    const added = { ...open, choice: reactive(open.choice) }
    choices.value = dialogs.showGoodsDialog ? [...choices.value, added] : [added]
    dialogs.showGoodsDialog = true
  }
  watch(
    () => dialogs.showGoodsDialog,
    (isOpen) => {
      if (isOpen || choices.value.length < 2) return
      choices.value = choices.value.slice(1)
      dialogs.showGoodsDialog = true
    },
    // The dialog closes before it opens again.
    { flush: 'post' },
  )

  /** Resolves with whether nothing of this customer is missing: what comes late would be the next one's. */
  async function isComplete() {
    const arrivals = await Promise.all(arriving)
    // The last one may need a choice.
    if (!isOpen() || dialogs.showGoodsDialog) return false
    const haveAllCome = arrivals.every(Boolean)
    if (!haveAllCome) notifyWarning('有商品没有加入购物车，请核对后再操作')
    return haveAllCome
  }

  function remove({ cart_key }: CartLine) {
    const own = order.hasGoodsBack() ? order.served.order : undefined
    setLines(customer.lines.filter((line) => line.cart_key !== cart_key))
    if (!own || order.joined.value) return
    // He takes nothing of what came back. Who has paid the rest makes room, and else what was noted stays.
    if (isPaid(own) && !customer.lines.length) void order.serveNext()
    else customer.remark = joinNotes(own.remark, customer.remark)
  }

  function handleGoodsNumChange(line: CartLine, goods_count: number | undefined) {
    if (!goods_count) return remove(line)
    setLines(customer.lines.map((one) => (one.cart_key === line.cart_key ? { ...one, goods_count } : one)))
  }

  async function handleClearUnOrderGoodsList() {
    await Promise.allSettled(arriving)
    if (!isOpen()) return
    // The goods that came last may have opened the dialog.
    choices.value = []
    dialogs.showGoodsDialog = false
    const hasPaid = order.hasGoodsBack() && isPaid(order.served.order!)
    dropCustomer()
    if (hasPaid && !order.isPartyTable.value) void order.serveNext()
    else order.chooseType()
    notifySuccess('清空成功')
  }

  /** After a payment. What was touched since is the next guest's. */
  function makeRoom() {
    void order.sayGoodbye()
    const { lines, remark, receiver } = customer
    setLines([])
    replaceCustomer({ lines, remark, receiver })
  }

  /** False once the cart was taken back or has gone along to another table. Goods that were still to come are lost. */
  const isLeftHere = () =>
    !customer.lines.length ||
    heldOrders().some(({ await_id, table_id }) => await_id === customer.await_id && table_id === order.tableId)

  return {
    here,
    isLeftHere,
    newGoodsCountMap,
    curPrice,
    handleSetAwaitOrderList,
    setLines,
    replaceCustomer,
    dropCustomer,
    takeOut,
    makeRoom,
    handleGoodsNumChange,
    takeIn,
    choices,
    choose,
    isComplete,
    handleClearUnOrderGoodsList: guarded(handleClearUnOrderGoodsList),
  }
}
export type CartState = ReturnType<typeof useCart>
