import { computed, inject, onBeforeUnmount, provide, ref, shallowRef, watch, type InjectionKey } from 'vue'
import { fetchDeliveryOrderList, fetchDeliveryOrderListById, type DeliveryOrder } from '@/api/DeliveryApi'
import { DeliveryStatus } from '@/api/codes/order'
import { isDoubleClick } from '@/core/clickGuard'
import { rowsIn } from '@/core/list'
import { readOrderCode, useScanner } from '@/devices/scanner'
import { useStillHere } from '@/core/newest'
import { notifyWarning } from '@/core/notice'
import { useNow } from '@/core/now'
import { untilPointerRests } from '@/core/pointerRest'
import { RequestError } from '@/core/request'
import { store } from '@/store'
import { deviceMobile } from '@/store/globalState'
import { riderOf, scannedQuery } from './assignment'
import { useNearbyRiders } from './nearbyRiders'
import type { ListedRider } from '../send/riders'
import { useAssignment } from './useAssignment'
import { useWaitingOrders } from './waitingOrders'

const refreshEvery = 15_000
/** What is drawn needs the markers of new orders to be there. */
const untilDrawn = { selection: 50, riderOrders: 200 }
const underWay = [DeliveryStatus.toAccept, DeliveryStatus.toCollect, DeliveryStatus.atShop, DeliveryStatus.onTheWay]

/** Waiting orders, riders around a point, what is chosen of both, and how one is given to the other. */
function createDispatch() {
  const areaId = ref<number>()
  const focused = shallowRef<ListedRider>()
  const settings = store.state.dispatch
  const hasMap = computed(() => settings.showMap && !deviceMobile.value)

  const orders = useWaitingOrders(() => areaId.value)
  const riders = useNearbyRiders(
    () => areaId.value,
    () => focused.value?.id,
  )
  /** The rider that is looked at, as he is now. */
  const curDeliverer = computed(
    () => riders.delivererList.value.find(({ id }) => id === focused.value?.id) ?? focused.value,
  )
  const { getOrderList } = orders
  const { getDelivererList } = riders

  const isStillHere = useStillHere()
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const later = (run: () => void, pause: number) => void timers.add(setTimeout(run, pause))
  const now = useNow()
  const refreshing = setInterval(() => {
    void orders.refresh()
    void getDelivererList()
  }, refreshEvery)
  onBeforeUnmount(() => {
    clearInterval(refreshing)
    for (const timer of timers) clearTimeout(timer)
  })

  // What is chosen

  const selectOrders = shallowRef<DeliveryOrder[]>([])
  const chosenIds = computed(() => new Set(selectOrders.value.map(({ id }) => id)))
  const isSelected = ({ id }: { id: number }) => chosenIds.value.has(id)
  /** Counts up when the map is to draw the ways anew. */
  const routesDue = ref(0)
  const unselect = ({ id }: { id: number }) => {
    selectOrders.value = selectOrders.value.filter((one) => one.id !== id)
  }
  const showAsNow = (now: DeliveryOrder) => {
    selectOrders.value = selectOrders.value.map((order) => (order.id === now.id ? now : order))
  }

  function selectOrder(order: DeliveryOrder) {
    if (isDoubleClick()) return
    if (!selectOrders.value.length && order.start?.loc) {
      riders.setOrigin(order.start.loc)
      if (!hasMap.value) void getDelivererList()
    }
    if (isSelected(order)) unselect(order)
    else selectOrders.value = [...selectOrders.value, order]
    later(() => routesDue.value++, untilDrawn.selection)
  }
  function handleOrderClick(order: DeliveryOrder) {
    selectOrder(order)
    const rider = curDeliverer.value ? undefined : riders.delivererMarkers.value.find(({ id }) => id === riderOf(order))
    if (rider) void handleDelivererClick(rider)
  }
  useScanner(async (scanned) => {
    const query = scannedQuery(scanned, readOrderCode(scanned))
    if (!query) return
    try {
      const items = rowsIn(await fetchDeliveryOrderListById(query))
      selectOrders.value = [...selectOrders.value, ...items.filter((order) => !isSelected(order))]
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
      notifyWarning('此单未到配送流程', '提示')
    }
  })

  /** The order whose detail covers the screen. */
  const detailed = shallowRef<DeliveryOrder>()

  // One rider and his orders

  const fetchOrdersOf = async ({ id }: ListedRider) =>
    rowsIn(
      await fetchDeliveryOrderList({
        page: 1,
        limit: 30,
        status_list: underWay,
        deliverer_id: id,
        area_id: areaId.value ?? 0,
      }),
    )
  const delivererOrderList = shallowRef<DeliveryOrder[]>([])

  async function handleDelivererClick(rider: ListedRider) {
    if (focused.value?.id !== rider.id) delivererOrderList.value = []
    focused.value = rider
    try {
      const found = await fetchOrdersOf(rider)
      if (focused.value?.id !== rider.id) return
      delivererOrderList.value = found
      later(() => routesDue.value++, untilDrawn.riderOrders)
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    }
  }
  function delivererBack() {
    focused.value = undefined
    delivererOrderList.value = []
  }
  watch(areaId, delivererBack)

  /** The rider whose orders are listed in a drawer, without his being focused. */
  const inspected = shallowRef<{ rider: ListedRider; orders?: DeliveryOrder[] }>()
  async function getDelivererOrder(rider: ListedRider) {
    const before = inspected.value
    // Read again, they stay until the answer.
    const asked = (inspected.value = { rider, orders: before?.rider.id === rider.id ? before.orders : undefined })
    try {
      const found = await fetchOrdersOf(rider)
      if (asked.orders && !detailed.value) await untilPointerRests(() => inspected.value === asked)
      if (inspected.value !== asked) return
      inspected.value = { rider, orders: found }
      delivererOrderList.value = found
      later(() => routesDue.value++, untilDrawn.riderOrders)
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
      if (inspected.value === asked && !asked.orders) inspected.value = undefined
    }
  }
  function clearDelivererOrder() {
    const rider = inspected.value?.rider
    inspected.value = undefined
    if (!rider || rider.id === focused.value?.id) return
    delivererOrderList.value = []
    // The focused rider gets his own orders back.
    if (focused.value) void handleDelivererClick(focused.value)
  }

  /** On the map: whatever is looked at, and always what is chosen. */
  const showOrderList = computed(() => {
    const shown = curDeliverer.value ? delivererOrderList.value : orders.orderList.value
    const known = new Set(shown.map(({ id }) => id))
    return [...shown, ...selectOrders.value.filter(({ id }) => !known.has(id))]
  })

  function reload() {
    if (!isStillHere()) return
    void orders.reload()
    void riders.reload()
    if (inspected.value) void getDelivererOrder(inspected.value.rider)
    else if (focused.value) void handleDelivererClick(focused.value)
  }
  const assignment = useAssignment({ selectOrders, isSelected, unselect, showAsNow, reread: orders.reread, reload })

  /**
   * What was done to an order in its detail shows at once, as long as nobody can point at another one. If it was chosen, it
   * is to be looked at once more before a rider gets it.
   */
  async function followDetail(before: DeliveryOrder) {
    const isCovered = () => detailed.value?.id === before.id
    const mayMove = () => (isCovered() ? undefined : untilPointerRests())
    try {
      const now = await orders.reread(before, mayMove)
      if (!now) return
      if (isCovered()) detailed.value = now
      if (now.status !== before.status || riderOf(now) !== riderOf(before)) reload()
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    }
  }

  void getOrderList(true)
  /** The map waits for them, but they don't wait for the map. */
  const firstRiders = getDelivererList(true)

  return {
    settings,
    hasMap,
    areaId,
    now,
    orders,
    riders,
    firstRiders,
    selectOrders,
    isSelected,
    selectOrder,
    unselect,
    handleOrderClick,
    routesDue,
    curDeliverer,
    delivererOrderList,
    inspected,
    getDelivererOrder,
    clearDelivererOrder,
    handleDelivererClick,
    delivererBack,
    detailed,
    followDetail,
    showOrderList,
    ...assignment,
  }
}

export type Dispatch = ReturnType<typeof createDispatch>
const dispatchKey: InjectionKey<Dispatch> = Symbol('dispatch center')

export function provideDispatch(): Dispatch {
  const dispatch = createDispatch()
  provide(dispatchKey, dispatch)
  return dispatch
}
export const useDispatch = () => inject(dispatchKey)!
