import { computed, reactive, shallowRef, toRaw, watch } from 'vue'
import { fetchOrder } from '@/api/OrderApi'
import { actOnAll, isActingOn } from '@/core/action'
import { thisComputer } from '@/core/computer'
import { confirmBox } from '@/core/confirm'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { deepClone } from '@/core/tools'
import { store } from '@/store'
import type { AwaitOrder } from '@/store/merchant'
import { customerOf, type Customer } from '../customer'
import type { OpenChoice } from '../goods/goodsChoice'
import { joinNotes, type OrderState } from '../order/useOrder'
import type { Session } from '../session'
import { isPaid } from '../order/orderedLines'
import { cartTotal, countByGoods, linesLeft, newKey, ownIdOf, type CartLine } from './cartLines'
import { takenBackAt, type Seat } from './heldOrder'

const heldOrders = () => store.state.merchant.awaitOrderList
const storeHeld = (orders: AwaitOrder[]) => void store.dispatch('merchant/setAwaitOrderList', orders)
const deleteOrder = (id: AwaitOrder['await_id']) => storeHeld(heldOrders().filter(({ await_id }) => await_id !== id))

/** Names a cart while it is being ordered. Whoever has left the cashier finds it among the held ones until then. */
const cartOf = ({ await_id }: Pick<AwaitOrder, 'await_id'>) => `cart:${await_id}`
/** In whatever window. Pages opened over plain http have no locks, and know only their own. */
async function isBeingOrdered(held: AwaitOrder) {
  if (isActingOn(cartOf(held))) return true
  const { locks } = thisComputer()
  const isFree = locks?.request(cartOf(held), { ifAvailable: true }, (lock) => !!lock).catch(() => true)
  return (await isFree) === false
}

/** Without those that are being ordered: they would come back under another name, and could be ordered again. */
export async function deleteHeld(chosen: readonly AwaitOrder[]) {
  const areOrdered = await Promise.all(chosen.map(isBeingOrdered))
  const deleted = new Set(chosen.filter((_one, index) => !areOrdered[index]).map(({ await_id }) => await_id))
  storeHeld(heldOrders().filter(({ await_id }) => !deleted.has(await_id)))
  if (deleted.size < chosen.length) notifyWarning('这单正在下单，请稍候')
}

export async function readOwnOrder(held: AwaitOrder) {
  const id = ownIdOf(held)
  return id ? (await fetchOrder({ id }))?.item : undefined
}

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
    else deleteOrder(customer.await_id)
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
  function serve(next: Partial<Customer> = {}) {
    const { lines, ...rest } = customerOf(next)
    Object.assign(customer, rest)
    setLines(lines)
  }

  /** Nothing of this customer is left for the next one. */
  function dropCustomer() {
    setLines([])
    serve()
  }

  function whileOrdered(order: () => Promise<unknown>) {
    const name = cartOf(customer)
    return actOnAll([name], () => {
      const end = order()
      // The order doesn't wait for the lock, which a browser may refuse.
      thisComputer()
        .locks?.request(name, () => end)
        .catch(() => {})
      return end
    })
  }
  /** An order holds these goods now. What was scanned during the request stays in the cart. */
  function takeOut(ordered: readonly CartLine[]) {
    const lines = linesLeft(customer.lines, ordered)
    setLines([])
    serve({ lines })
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

  /** What is in the cart stays held, with the order that it belongs to. A party's order stays at its table. */
  function setAside() {
    serve()
    if (!order.isPartyTable.value) void order.serveNext()
  }
  /** After a payment. What was touched since is the next guest's. */
  function makeRoom() {
    void order.sayGoodbye()
    const { lines, remark, receiver } = customer
    setLines([])
    serve({ lines, remark, receiver })
  }

  async function addToAwait() {
    if (!(await isComplete()) || !(await order.knowsTable())) return
    if (!customer.lines.length) return notifyWarning('当前未选择商品')
    handleSetAwaitOrderList()
    notifySuccess('挂单成功')
    setAside()
  }

  /** Two windows have taken back the same held order at the same moment: one of them gives it up. */
  const isTakenTwice = ({ taken_from, await_id }: AwaitOrder) =>
    !!taken_from && taken_from === customer.taken_from && String(await_id) > String(customer.await_id)
  watch(heldOrders, (held) => {
    if (!customer.lines.length || store.state.merchant.merchantId !== merchantId) return
    if (held.some((other) => other.taken_from === customer.await_id || isTakenTwice(other))) {
      // Ordered in both windows, the goods would be made and charged twice.
      dropCustomer()
      if (!order.isPartyTable.value) void order.serveNext()
      notifyWarning('这单已在另一个窗口取走')
    } else if (!held.some(({ await_id }) => await_id === customer.await_id)) {
      // Deleted in another window, which would delete it again under its old name.
      customer.await_id = newKey()
      handleSetAwaitOrderList()
    }
  })

  /** What was in the cart stays held. */
  async function takeBack(chosen: AwaitOrder) {
    if (!(await isComplete())) return
    const before = customer.lines
    if (!(await order.knowsTable())) return
    const own = await readOwnOrder(chosen)
    const isParty = order.isPartyTable.value
    const seat: Seat = { ...here(), partyOrderId: isParty ? order.servedId.value : undefined }
    const { question, refusal } = takenBackAt(seat, chosen, own)
    if (question && !(await confirmBox(question, { title: '取单', confirm: '取到这里' }))) return
    const isOrdering = await isBeingOrdered(chosen)
    if (!isOpen()) return
    if (refusal) return notifyWarning(refusal)
    // It may have changed since, or be gone.
    const held = heldOrders().find(({ await_id }) => await_id === chosen.await_id)
    if (!held) return notifyWarning('这单已不在挂单列表')
    if (isOrdering) return notifyWarning('这单正在下单，请稍候')
    const { orderId, lines, notes } = takenBackAt(seat, held, own)
    dialogs.showAwaitOrderList = false

    // What was scanned meanwhile is for the guest who is back.
    const scanned = linesLeft(customer.lines, before)
    setLines(linesLeft(customer.lines, scanned))
    const noted = customer.lines.length ? '' : customer.remark
    if (!isParty) {
      // The present customer goes first, or would be held with the other one's order.
      setAside()
      order.chooseType(held.order_type)
    }
    serve({
      taken_from: held.await_id,
      lines: [...scanned, ...lines].map((line) => ({ ...line, cart_key: line.cart_key || newKey() })),
      remark: joinNotes(noted, ...notes),
      receiver: held.receiver && (deepClone(toRaw(held.receiver)) as Customer['receiver']),
    })
    // Last, or another window would take its open cart for one that was deleted.
    deleteOrder(held.await_id)
    if (!isParty && orderId) await order.resume(orderId)
  }

  const isOwn = (held: AwaitOrder) => held.await_id === customer.await_id
  const isHeldHere = (held: AwaitOrder) => held.table_id === order.tableId
  /** False once the cart was taken back or has gone along to another table. Goods that were still to come are lost. */
  const isLeftHere = () => !customer.lines.length || heldOrders().some((held) => isOwn(held) && isHeldHere(held))

  /** What was held for guests before they ordered has no order yet that it would follow. A party has several such carts. */
  function changeUnordered(changes: Partial<AwaitOrder>) {
    const isTheirs = (held: AwaitOrder) =>
      isHeldHere(held) && !ownIdOf(held) && (order.isPartyTable.value || isOwn(held))
    if (order.tableId) storeHeld(heldOrders().map((held) => (isTheirs(held) ? { ...held, ...changes } : held)))
  }
  watch(
    () => !!order.tableInfo.value && order.joinedId.value,
    (order_id) => order_id && changeUnordered({ order_id }),
  )

  return {
    here,
    isLeftHere,
    newGoodsCountMap,
    curPrice,
    setLines,
    dropCustomer,
    whileOrdered,
    takeOut,
    setAside: guarded(setAside),
    makeRoom,
    handleGoodsNumChange,
    takeIn,
    choices,
    choose,
    isComplete,
    handleClearUnOrderGoodsList: guarded(handleClearUnOrderGoodsList),
    addToAwait: guarded(addToAwait),
    takeBack: guarded(takeBack),
    changeUnordered,
  }
}
export type CartState = ReturnType<typeof useCart>
