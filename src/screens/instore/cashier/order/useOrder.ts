import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { fetchOrder, type Order } from '@/api/OrderApi'
import { fetchTable, type CashierPayment, type DiningTable } from '@/api/StoreApi'
import { Flag } from '@/api/codes/flag'
import { TableOrderMode, TableState } from '@/api/codes/merchant'
import { OrderStatus, OrderType } from '@/api/codes/order'
import { replaceOwnQuery } from '@/core/keptScreen'
import { store } from '@/store'
import { orderModeOf } from '../../shared/storeCodes'
import { countByGoods } from '../cart/cartLines'
import type { Customer } from '../customer'
import { unlessRefused, type Session } from '../session'
import { filterOldGoodsList, isOver } from './orderedLines'

/** What the cashier takes orders for. */
const cashierTypes = [OrderType.takeout, OrderType.pickup, OrderType.inStore]

const idIn = (text: unknown) => (/^\d+$/.test(String(text)) ? Number(text) : 0)

/** The cashier's table and its open order. */
export function useOrder({ merchantId, isOpen, publish }: Session, customer: Customer) {
  const route = useRoute()
  const router = useRouter()
  const tableId = idIn(route.params.tableId)
  const tableInfo = shallowRef<DiningTable>()
  const orderInfo = shallowRef<Order>()
  /** The ordered line that is chosen for a refund or a ticket. */
  const chosenLineId = ref<number>()
  /** Every answer that carries these numbers replaces them. */
  const numbers = { currentOrderNumber: '', currentPayNumber: '' }
  let orderId = idIn(route.query.order_id)
  /** A guest who orders alone at a shared table: the order that the table names is somebody else's. */
  let isNewOrder = route.query.order_id === 'new'

  const chooseType = (type = OrderType.inStore) => void store.dispatch('merchant/setOrderType', type)
  chooseType()
  const orderType = computed(() => {
    if (tableId) return OrderType.inStore
    const { types = 0 } = orderInfo.value ?? {}
    return cashierTypes.includes(types) ? types : store.state.merchant.orderType
  })
  /** The order's, and what was noted since for the goods in the cart. */
  const remark = computed(() => [orderInfo.value?.remark, customer.remark].filter(Boolean).join('，'))

  const lines = computed(() =>
    filterOldGoodsList(orderInfo.value, store.state.merchant.autoOrderGoodsStatus === Flag.on),
  )
  watch(lines, ({ oldGoodsList }) => publish({ oldGoodsList, orderInfo: orderInfo.value ?? {} }), { flush: 'sync' })

  /** Until both are read, the cart could become a second order beside the open one. */
  const reads = reactive<Record<'table' | 'order', 'done' | 'loading' | 'failed'>>({ table: 'done', order: 'done' })
  const latest = { table: 0, order: 0 }
  const afterLoading: (() => unknown)[] = []

  /** A reload of the page finds the same order again. At a table, the table names it. */
  function nameInAddress(order_id: number | 'new' | undefined) {
    if (!isOpen() || String(route.query.order_id ?? 0) === String(order_id ?? 0)) return
    void replaceOwnQuery(router, { ...route.query, order_id })
  }

  async function getOrderInfo() {
    if (!orderId && !numbers.currentOrderNumber) return
    const request = ++latest.order
    reads.order = 'loading'
    const key = orderId ? { id: orderId } : { order_number: numbers.currentOrderNumber }
    const order = (await unlessRefused(fetchOrder(key)))?.item
    if (request !== latest.order) return
    reads.order = order ? 'done' : 'failed'
    if (!order) return
    orderId = order.id
    orderInfo.value = order
    if (!tableId || isNewOrder) nameInAddress(order.id)
    await Promise.all(afterLoading.map((follow) => follow()))
  }

  async function getTableInfo() {
    if (!tableId) return
    const request = ++latest.table
    reads.table = 'loading'
    const table = (await unlessRefused(fetchTable({ id: tableId })))?.item
    if (request !== latest.table) return
    reads.table = table ? 'done' : 'failed'
    if (!table) return
    tableInfo.value = table
    publish({ tableInfo: table })
    // An order that was just placed is known by its number.
    if (isNewOrder || !table.order_id || orderId || numbers.currentOrderNumber) return
    orderId = table.order_id
    await getOrderInfo()
  }

  const load = () => Promise.all([getOrderInfo(), getTableInfo()])
  void load()

  function takeNumbers(answer: CashierPayment | undefined) {
    numbers.currentPayNumber = answer?.pay_number ?? ''
    if (!answer?.order_number) return
    numbers.currentOrderNumber = answer.order_number
    // The answer is of a new order: the id of the one before no longer names it.
    if (answer.order_number !== orderInfo.value?.order_number) orderId = 0
  }

  function forgetOrder() {
    latest.order++
    reads.order = 'done'
    orderId = 0
    numbers.currentOrderNumber = numbers.currentPayNumber = ''
    orderInfo.value = chosenLineId.value = undefined
    // Or a reload would bring the paid order back, and the next customer's goods would join it.
    nameInAddress(isNewOrder ? 'new' : undefined)
  }

  const isShared = () => !!tableId && orderModeOf(tableInfo.value) === TableOrderMode.separately
  /** At the counter, or one of several at a shared table: the address names his order. What follows is the next guest's. */
  const isForOneGuest = () =>
    !tableId || (isShared() && (isNewOrder || (!!idIn(route.query.order_id) && sitsWithOthers())))
  /** Others at a shared table have orders of their own, which may still be owed when this one is paid. */
  function sitsWithOthers() {
    const own = orderInfo.value && !isOver(orderInfo.value) ? 1 : 0
    return isShared() && (tableInfo.value?.order_num ?? 0) > own
  }

  /** Whether its guests have gone, home or to another table. A shared table has several orders, and names one of them. */
  function hasLeftTable() {
    const [order, table] = [orderInfo.value, tableInfo.value]
    if (!tableId || !order || !table || table.order_id === order.id) return false
    const isForOthers = !!table.order_id && orderModeOf(table) === TableOrderMode.together
    const isElsewhere = !!order.table?.id && order.table.id !== tableId
    return table.table_status === TableState.free || isForOthers || isElsewhere
  }

  /** Goes on with whoever sits at the table now. */
  async function serveTable() {
    isNewOrder ||= isShared()
    forgetOrder()
    await getTableInfo()
  }

  /** Opens the order of a customer who is back, unless it has ended meanwhile. */
  async function resume(id: number) {
    orderId = id
    await getOrderInfo()
    if (orderInfo.value && isOver(orderInfo.value)) forgetOrder()
  }

  return {
    tableId,
    tableInfo,
    orderInfo,
    orderType,
    chooseType,
    remark,
    numbers,
    lines,
    chosenLineId,
    chosenLine: computed(() => lines.value.oldGoodsList.find(({ id }) => id && id === chosenLineId.value)),
    oldGoodsCountMap: computed(() => countByGoods(lines.value.oldGoodsList, ({ goods_id }) => goods_id)),
    /** Orders of guests who didn't sign in have a member without an id. */
    member: computed(() => (orderInfo.value?.member?.id ? orderInfo.value.member : undefined)),
    isCompleted: computed(() => orderInfo.value?.status === OrderStatus.completed),
    isReading: computed(() => reads.table === 'loading' || reads.order === 'loading'),
    isRead: computed(() => reads.table === 'done' && reads.order === 'done'),
    failed: computed(() => reads.table === 'failed' || reads.order === 'failed'),
    orderId: () => orderId,
    /** Names whoever is served, also before there is an order. */
    servedGuest: () => (tableId ? `table ${tableId}` : String(customer.await_id)),
    load,
    getOrderInfo,
    getTableInfo,
    takeNumbers,
    forgetOrder,
    hasLeftTable,
    isShared,
    isForOneGuest,
    sitsWithOthers,
    serveTable,
    resume,
    /** `getOrderInfo` ends only when these have. */
    onLoaded: (follow: () => unknown) => void afterLoading.push(follow),
    /** What every goods or red-packet request says of where it belongs. */
    whereabouts: () => ({
      merchant_id: merchantId,
      type: orderType.value,
      table_id: tableId,
      remark: orderInfo.value?.remark ?? '',
    }),
  }
}
export type OrderState = ReturnType<typeof useOrder>
