import { computed, reactive, ref, shallowReactive, shallowRef, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { fetchOrder, type Order } from '@/api/OrderApi'
import { fetchTable, type CashierPayment, type DiningTable } from '@/api/StoreApi'
import { Flag } from '@/api/codes/flag'
import { TableState } from '@/api/codes/merchant'
import { OrderStatus, OrderType } from '@/api/codes/order'
import { replaceOwnQuery } from '@/core/keptScreen'
import { useNewest } from '@/core/newest'
import { notifyWarning } from '@/core/notice'
import { answerOrNotice, unlessForbidden } from '@/core/request'
import { store } from '@/store'
import { seatsOneParty } from '../../shared/storeCodes'
import { countByGoods, returnedFrom, withoutOrder } from '../cart/cartLines'
import { takeAlong, type Customer } from '../customer'
import { afterRead, beginWith, newlyServed, type Step } from '../served'
import type { Session } from '../session'
import { cancelEmptied } from './cancelEmptied'
import { filterOldGoodsList, isCancelled, isCompleted, isEmptied, isOver, isPaid } from './orderedLines'

/** What the cashier takes orders for. */
const cashierTypes = [OrderType.takeout, OrderType.pickup, OrderType.inStore]
/** How long (ms) a paid order stays in sight, unless the next guest begins. */
const farewellTime = 2000

/** The same note twice says no more than once. */
export const joinNotes = (...notes: (string | undefined)[]) => [...new Set(notes.filter(Boolean))].join('，')
const idIn = (text: unknown) => (/^\d+$/.test(String(text)) ? Number(text) : 0)

/**
 * Whom the cashier serves, at the counter or at its table. `served.order` is his order, and `joined` the same order as long as
 * new goods join it. `last` is that of the guest before, and `shown` whichever of the two stands below the cart.
 */
export function useOrder(
  { merchantId, dialogs, isOpen, publish, closeOrderDialogs }: Session,
  customer: Customer,
  /** Runs whenever the order was read, and is told how far the guest was before. */
  followOrder: (before: Step) => Promise<unknown>,
) {
  const route = useRoute()
  const router = useRouter()
  const tableId = idIn(route.params.tableId)
  const namedId = idIn(route.query.order_id)
  const opened = namedId ? { id: namedId } : tableId && route.query.order_id !== 'new' ? 'of the table' : 'new'
  const served = shallowReactive(newlyServed(opened))
  const tableInfo = shallowRef<DiningTable>()
  /** The ordered line that is chosen for a refund or a ticket. */
  const chosenLineId = ref<number>()

  /** A party at its table has one bill. At the counter and at a shared table, everybody pays for himself. */
  const isPartyTable = computed(() => !!tableId && seatsOneParty(tableInfo.value))
  const isShared = () => !!tableId && !isPartyTable.value
  const isInCart = ({ id }: Order) => id === returnedFrom(customer.lines)?.id
  /** The order to which goods went since it was last read. */
  const refilledId = ref(0)
  /** A party keeps its order, and so does a guest of whose goods some came back into the cart. */
  const isKept = (order: Order) => isPartyTable.value || isInCart(order) || order.id === refilledId.value
  /**
   * The order that new goods join. A guest who wants more after paying gets a second one. One that was emptied has the remark,
   * the member and the discount of a guest who may have gone.
   */
  const joined = computed(() => {
    const { order } = served
    if (!order || isOver(order)) return undefined
    return isKept(order) || !(isPaid(order) || isEmptied(order)) ? order : undefined
  })

  const chooseType = (type = OrderType.inStore) => void store.dispatch('merchant/setOrderType', type)
  chooseType()
  const orderType = computed(() => {
    if (tableId) return OrderType.inStore
    const { types = 0 } = joined.value ?? {}
    return cashierTypes.includes(types) ? types : store.state.merchant.orderType
  })
  /** New goods have a remark of their own at a table whose order has ended, and once every dish of a guest went back. */
  const noted = computed(() => {
    const { order } = served
    if (!order || isCancelled(order)) return undefined
    const isAnothers = isCompleted(order) ? customer.lines.length : isEmptied(order) && !isKept(order)
    return isAnothers ? undefined : order
  })
  /** The order's, and what was noted since for the goods in the cart. */
  const remark = computed(() => joinNotes(noted.value?.remark, customer.remark))

  const linesOf = (order: Order | undefined) =>
    filterOldGoodsList(order, store.state.merchant.autoOrderGoodsStatus === Flag.on)
  const lines = computed(() => linesOf(served.order))
  const servedId = computed(() => (typeof served.meant === 'object' && 'id' in served.meant ? served.meant.id : 0))
  /** Also of an order that wasn't read yet. */
  const joinedId = computed(() => (served.order ? (joined.value?.id ?? 0) : servedId.value))

  /** The guest before, who has paid. He may still ask for a ticket when his order is out of sight. */
  const last = shallowRef<{ order: Order; isInSight: boolean }>()
  /** What stands below the cart: the open order, or for a moment the one that was just paid. */
  const shown = computed(() => {
    const hasNextBegun = customer.lines.length > 0 || typeof served.meant === 'object'
    const order = served.order ?? (last.value?.isInSight && !hasNextBegun ? last.value.order : undefined)
    return { order, lines: order === served.order ? lines.value : linesOf(order) }
  })
  watch(shown, ({ order, lines: { oldGoodsList } }) => publish({ oldGoodsList, orderInfo: order ?? {} }), {
    flush: 'sync',
  })

  /** Until both are read, the cart could become a second order beside the open one. */
  const reads = reactive<Record<'table' | 'order', 'done' | 'loading' | 'failed'>>({ table: 'done', order: 'done' })
  const isRead = computed(() => reads.table === 'done' && reads.order === 'done')
  const questions = { table: useNewest(), order: useNewest() }

  /** A reload of the page finds the same guest again. A party is found by its table. */
  const inAddress = computed(() => {
    const { meant } = served
    // Writing it would end the way out.
    if (meant === 'none' || (tableId && !tableInfo.value)) return route.query.order_id
    if (isPartyTable.value || meant === 'of the table') return undefined
    return typeof meant === 'object' && 'id' in meant ? meant.id : tableId ? 'new' : undefined
  })
  watch(inAddress, (order_id) => {
    if (!isOpen() || String(route.query.order_id ?? 0) === String(order_id ?? 0)) return
    void replaceOwnQuery(router, { ...route.query, order_id })
  })

  /** Goes on at that table. Their cart goes with them. */
  async function followGuests(id: number) {
    if (!isOpen()) return
    takeAlong(customer, id)
    // The tab of the table that is free now would open an empty order.
    void store.dispatch('tagsView/delView', route)
    await router.replace({ path: route.path.replace(/\d+$/, String(id)), query: route.query })
  }

  /** The table of a party whose bill was opened at the counter. What it orders next belongs there, too. */
  async function tableOfParty(order: Order) {
    const { id, table, is_auto_orders } = order
    if (tableId || !table?.id || is_auto_orders === Flag.on || isOver(order) || isPaid(order)) return undefined
    const item = (await answerOrNotice(unlessForbidden(fetchTable({ id: table.id }))))?.item
    return item?.order_id === id && seatsOneParty(item) ? item : undefined
  }

  async function getOrderInfo() {
    const { meant } = served
    if (typeof meant === 'string') return
    const isNewest = questions.order.begin()
    reads.order = 'loading'
    const order = (await answerOrNotice(fetchOrder(meant)))?.item
    const table = order && (await tableOfParty(order))
    if (!isNewest()) return
    // Whoever is just paying an amount without goods stays.
    if (table && !dialogs.showFPayDialog) return followGuests(table.id)
    reads.order = order ? 'done' : 'failed'
    if (!order) return
    const before = served.step
    afterRead(served, order)
    refilledId.value = 0
    await followOrder(before)
  }

  async function getTableInfo() {
    if (!tableId) return
    const isNewest = questions.table.begin()
    reads.table = 'loading'
    const table = (await answerOrNotice(fetchTable({ id: tableId })))?.item
    if (!isNewest()) return
    reads.table = table ? 'done' : 'failed'
    if (!table) return
    tableInfo.value = table
    publish({ tableInfo: table })
    if (served.meant !== 'of the table') return
    if (table.order_id) {
      served.meant = { id: table.order_id }
      await getOrderInfo()
    } else if (isShared()) served.meant = 'new'
  }

  const load = () => Promise.all([getOrderInfo(), getTableInfo()])
  const firstRead = load()
  /** Whether its guests have one bill, and whose order is open, isn't known before. */
  async function knowsTable() {
    await firstRead
    if (!tableId || tableInfo.value) return true
    await load()
    if (!tableInfo.value) notifyWarning('订单尚未加载，请稍后再试')
    return !!tableInfo.value
  }

  /** An order that was just placed is known by its number until it is read, and has the customer's remark. */
  function serveOrder({ order_number }: Partial<CashierPayment> = {}) {
    customer.remark = ''
    if (order_number && order_number !== served.order?.order_number) beginWith(served, { order_number })
  }

  /** Until it is read, it may look as if nothing were owed. */
  const refill = ({ id }: Order) => (refilledId.value = id)

  /** Others at a shared table have orders of their own, which may still be owed when this one is paid. */
  function sitsWithOthers() {
    const own = served.order && !isOver(served.order) ? 1 : 0
    return isShared() && (tableInfo.value?.order_num ?? 0) > own
  }

  /** The table at which the order's guests sit now, if it is another one. */
  function movedTo() {
    const { order } = served
    return tableId && order?.table?.id && order.table.id !== tableId && !isOver(order) ? order.table : undefined
  }
  /** Whether the order's guests have gone, home or to another table. A shared table names only one of its orders. */
  function hasLeftTable() {
    const [{ order }, table] = [served, tableInfo.value]
    if (!tableId || !order || !table || table.order_id === order.id) return false
    const isUnused = table.table_status === TableState.free || !(table.order_id || table.order_num)
    return isPartyTable.value || !!movedTo() || isUnused
  }

  /**
   * Whether goods or coupons may go to the guest who is served. In another window he may have been moved, have paid and
   * left, or changed his order.
   */
  async function isStillSeated(): Promise<boolean> {
    // A clerk may be quicker than the first answer.
    const wasRead = isRead.value
    if (wasRead && !tableId && !served.order) return true
    const isFree = () => tableInfo.value?.table_status === TableState.free
    const hadGuests = wasRead && !served.order && !isFree()
    await load()
    if (!isOpen()) return false
    // The caller tells of a failed read.
    if (!isRead.value || !tableId) return true
    // At a shared table, the order of somebody who has paid was only looked at.
    if (served.order && !joined.value && !isPartyTable.value) return true
    // Whose order was cancelled or refunded may want something else.
    const isEnded = () => !!served.order && isCompleted(served.order)
    if ((isPartyTable.value && isEnded()) || hasLeftTable()) {
      await serveNext()
      notifyWarning(isEnded() ? '这桌的订单已结束，请先清台再操作' : '原来的订单已结束，请核对后再操作')
      return false
    }
    const haveLeft = hadGuests && isFree()
    if (haveLeft) notifyWarning('这桌的客人已离开或换桌，请核对后再操作')
    return !haveLeft
  }

  /** Nothing of the guest before is left. */
  function beginNext() {
    const { order } = served
    const mayBePartys = isPartyTable.value || (!tableId && order?.table?.id)
    if (order && !mayBePartys) void cancelEmptied(order)
    questions.order.drop()
    reads.order = 'done'
    beginWith(served, isPartyTable.value ? 'of the table' : 'new')
    if (served.bill.of !== 'amount') publish({ payment: {}, payPrice: 0, paidPrice: 0, totalPrice: 0 })
    closeOrderDialogs()
    chosenLineId.value = undefined
  }
  /** Goes on with the next guest, or with those who sit at the table now. */
  async function serveNext() {
    beginNext()
    chooseType()
    await getTableInfo()
  }
  /** As if the cashier had been opened only now: what has become of the order is no news, and there may be one by now. */
  function openAnew() {
    const mayHaveCome = served.meant === 'new' && !customer.lines.length
    beginWith(served, mayHaveCome ? opened : served.meant)
    return load()
  }
  // The goods join no order that was only looked at, whatever its guest does later.
  watch(
    () => {
      const isForParty = tableId && (!tableInfo.value || isPartyTable.value)
      return customer.lines.length > 0 && !joined.value && !isForParty && served.step !== 'paying' && served.order
    },
    (order) => {
      if (!order) return
      // What was noted for goods that came back holds for them, though their order is over.
      if (isInCart(order)) {
        customer.remark = joinNotes(order.remark, customer.remark)
        customer.lines = withoutOrder(customer.lines)
      }
      last.value = { order, isInSight: false }
      beginNext()
    },
  )

  /** Who has just paid stays in sight for a moment. */
  function sayGoodbye() {
    const { order } = served
    if (order) {
      const leaving = (last.value = { order, isInSight: true })
      setTimeout(() => last.value === leaving && (last.value = { order, isInSight: false }), farewellTime)
    }
    return serveNext()
  }

  /** Opens the order of a guest who is back. */
  function resume(id: number) {
    served.meant = { id }
    return getOrderInfo()
  }

  return {
    served,
    servedId,
    tableId,
    tableInfo,
    joined,
    joinedId,
    last,
    shown,
    isPartyTable,
    orderType,
    chooseType,
    noted,
    remark,
    /** That of the order which goods or coupons join or begin now. */
    remarkToSend: () => (joined.value ? remark.value : customer.remark),
    lines,
    chosenLineId,
    chosenLine: computed(() => lines.value.oldGoodsList.find(({ id }) => id && id === chosenLineId.value)),
    oldGoodsCountMap: computed(() => countByGoods(lines.value.oldGoodsList, ({ goods_id }) => goods_id)),
    /** Orders of guests who didn't sign in have a member without an id. */
    member: computed(() => (served.order?.member?.id ? served.order.member : undefined)),
    isCompleted: computed(() => served.order?.status === OrderStatus.completed),
    isReading: computed(() => reads.table === 'loading' || reads.order === 'loading'),
    isRead,
    failed: computed(() => reads.table === 'failed' || reads.order === 'failed'),
    /** Names the guest who is served, also before there is an order. */
    servedGuest: () => (isPartyTable.value ? `table ${tableId}` : String(customer.await_id)),
    load,
    knowsTable,
    getOrderInfo,
    getTableInfo,
    serveOrder,
    refill,
    hasGoodsBack: () => !!served.order && isInCart(served.order),
    followGuests,
    movedTo,
    hasLeftTable,
    isStillSeated,
    isShared,
    sitsWithOthers,
    serveNext,
    sayGoodbye,
    resume,
    openAnew,
    /** What every goods or red-packet request says of where it belongs. */
    whereabouts: () => ({
      merchant_id: merchantId,
      type: orderType.value,
      table_id: tableId,
      remark: served.order?.remark ?? '',
    }),
  }
}
export type OrderState = ReturnType<typeof useOrder>
