import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useRoute } from 'vue-router'
import { fetchOrder, type Order } from '@/api/OrderApi'
import { fetchTable, type CashierPayment, type DiningTable } from '@/api/StoreApi'
import { store } from '@/store'
import { countByGoods } from '../cart/cartLines'
import { unlessRefused, type Session } from '../session'
import { completed, filterOldGoodsList } from './orderedLines'

export const orderKind = { takeout: 1, pickUp: 2, inStore: 3 }

const idIn = (text: unknown) => (/^\d+$/.test(String(text)) ? Number(text) : 0)

/** The cashier's table and its open order. */
export function useOrder({ merchantId, publish }: Session) {
  const route = useRoute()
  const tableId = ref(idIn(route.params.tableId))
  const tableInfo = shallowRef<DiningTable>()
  const orderInfo = shallowRef<Order>()
  const remark = ref('')
  /** The ordered line that is chosen for a refund or a ticket. */
  const chosenLineId = ref<number>()
  /** Every answer that carries these numbers replaces them. */
  const numbers = { currentOrderNumber: '', currentPayNumber: '' }
  let routeOrderId = idIn(route.query.order_id)

  void store.dispatch('merchant/setOrderType', orderKind.inStore)
  const orderType = computed(() => (tableId.value ? orderKind.inStore : store.state.merchant.orderType))

  const lines = computed(() => filterOldGoodsList(orderInfo.value, store.state.merchant.autoOrderGoodsStatus === 1))
  watch(lines, ({ oldGoodsList }) => publish({ oldGoodsList, orderInfo: orderInfo.value ?? {} }), { flush: 'sync' })

  /** Until both are read, the cart could become a second order beside the open one. */
  const reads = reactive<Record<'table' | 'order', 'done' | 'loading' | 'failed'>>({ table: 'done', order: 'done' })
  const latest = { table: 0, order: 0 }
  const afterLoading: (() => unknown)[] = []

  async function getOrderInfo() {
    if (!routeOrderId && !numbers.currentOrderNumber) return
    const request = ++latest.order
    reads.order = 'loading'
    const key = routeOrderId ? { id: routeOrderId } : { order_number: numbers.currentOrderNumber }
    const order = (await unlessRefused(fetchOrder(key)))?.item
    if (request !== latest.order) return
    reads.order = order ? 'done' : 'failed'
    if (!order) return
    orderInfo.value = order
    remark.value = order.remark ?? ''
    await Promise.all(afterLoading.map((follow) => follow()))
  }

  async function getTableInfo() {
    if (!tableId.value) return
    const request = ++latest.table
    reads.table = 'loading'
    const table = (await unlessRefused(fetchTable({ id: tableId.value })))?.item
    if (request !== latest.table) return
    reads.table = table ? 'done' : 'failed'
    if (!table) return
    tableInfo.value = table
    publish({ tableInfo: table })
    if (!table.order_id || routeOrderId) return
    routeOrderId = table.order_id
    await getOrderInfo()
  }

  const load = () => Promise.all([getOrderInfo(), getTableInfo()])
  void load()

  function takeNumbers(answer: CashierPayment | undefined) {
    numbers.currentPayNumber = answer?.pay_number ?? ''
    if (!answer?.order_number) return
    numbers.currentOrderNumber = answer.order_number
    // The answer is of a new order: the id of the one before no longer names it.
    if (answer.order_number !== orderInfo.value?.order_number) routeOrderId = 0
  }

  function forgetOrder() {
    latest.order++
    reads.order = 'done'
    routeOrderId = 0
    numbers.currentOrderNumber = numbers.currentPayNumber = remark.value = ''
    orderInfo.value = chosenLineId.value = undefined
  }

  return {
    tableId,
    tableInfo,
    orderInfo,
    orderType,
    remark,
    numbers,
    lines,
    chosenLineId,
    chosenLine: computed(() => lines.value.oldGoodsList.find(({ id }) => id && id === chosenLineId.value)),
    oldGoodsCountMap: computed(() => countByGoods(lines.value.oldGoodsList, ({ goods_id }) => goods_id)),
    /** Orders of guests who didn't sign in have a member without an id. */
    member: computed(() => (orderInfo.value?.member?.id ? orderInfo.value.member : undefined)),
    isCompleted: computed(() => orderInfo.value?.status === completed),
    isRead: computed(() => reads.table === 'done' && reads.order === 'done'),
    failed: computed(() => reads.table === 'failed' || reads.order === 'failed'),
    load,
    getOrderInfo,
    getTableInfo,
    takeNumbers,
    forgetOrder,
    /** `getOrderInfo` ends only when these have. */
    onLoaded: (follow: () => unknown) => void afterLoading.push(follow),
    /** What every goods or red-packet request says of where it belongs. */
    whereabouts: () => ({
      merchant_id: merchantId,
      type: orderType.value,
      table_id: tableId.value,
      remark: remark.value,
    }),
  }
}
export type OrderState = ReturnType<typeof useOrder>
