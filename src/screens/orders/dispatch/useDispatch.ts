import { computed, inject, onBeforeUnmount, provide, ref, shallowRef, watch, type InjectionKey } from 'vue'
import { fetchDeliveryOrderList, fetchDeliveryOrderListById, type DeliveryOrder } from '@/api/DeliveryApi'
import { DeliveryStatus } from '@/api/codes/order'
import { admitClick } from '@/core/clickGuard'
import { rowsIn } from '@/core/list'
import { readOrderCode, useScanner } from '@/devices/scanner'
import { useStillHere } from '@/core/newest'
import { notifyWarning } from '@/core/notice'
import { useNow } from '@/core/now'
import { RequestError } from '@/core/request'
import { store } from '@/store'
import { deviceMobile } from '@/store/globalState'
import { riderOf, scannedQuery } from './assignment'
import { movesAny, untilCalm, useKnownOrders } from './knownOrders'
import { useNearbyRiders } from './nearbyRiders'
import type { ListedRider } from '../send/riders'
import { succeeds, useAssignment } from './useAssignment'
import { useWaitingOrders } from './waitingOrders'

const refreshEvery = 15_000
/** What is drawn needs the markers of new orders to be there. */
const untilDrawn = { selection: 50, riderOrders: 200 }
const underWay = [DeliveryStatus.toAccept, DeliveryStatus.toCollect, DeliveryStatus.atShop, DeliveryStatus.onTheWay]

interface WatchedRider {
  rider: ListedRider
  /** What he carries; unset until it was read. */
  orders?: DeliveryOrder[]
}

/** Waiting orders, riders around a point, what is chosen of both, and how one is given to the other. */
function createDispatch() {
  const areaId = ref<number>()
  const focused = shallowRef<WatchedRider>()
  const settings = store.state.dispatch
  const hasMap = computed(() => settings.showMap && !deviceMobile.value)

  const knownOrders = useKnownOrders()
  const { learn, readAgain, asNow } = knownOrders
  const orders = useWaitingOrders(() => areaId.value, knownOrders)
  const riders = useNearbyRiders(
    () => areaId.value,
    () => focused.value?.rider.id,
  )
  /** The rider that is looked at, as he is now. */
  const curDeliverer = computed(
    () => riders.delivererList.value.find(({ id }) => id === focused.value?.rider.id) ?? focused.value?.rider,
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

  /** As they were when somebody decided on them: one that has changed since is asked about again. */
  const chosen = shallowRef<DeliveryOrder[]>([])
  const selectOrders = computed(() => chosen.value.map(asNow))
  const chosenIds = computed(() => new Set(chosen.value.map(({ id }) => id)))
  const isSelected = ({ id }: { id: number }) => chosenIds.value.has(id)
  /** Counts up when the map is to draw the ways anew. */
  const routesDue = ref(0)
  const unselect = ({ id }: { id: number }) => {
    chosen.value = chosen.value.filter((one) => one.id !== id)
  }

  /**
   * As it was chosen in the list: one that has just found its rider still stands where the next one will be. Whoever
   * chooses it there is asked again before it changes hands.
   */
  function asListed(order: DeliveryOrder) {
    const before = orders.leaving.value.get(order.id)
    return before?.status === DeliveryStatus.toAccept ? before : order
  }

  function selectOrder(order: DeliveryOrder) {
    if (!admitClick()) return
    if (!chosen.value.length && order.start?.loc) {
      riders.setOrigin(order.start.loc)
      if (!hasMap.value) void getDelivererList()
    }
    if (isSelected(order)) unselect(order)
    else chosen.value = [...chosen.value, order]
    later(() => routesDue.value++, untilDrawn.selection)
  }
  function handleOrderClick(order: DeliveryOrder) {
    if (!admitClick()) return
    selectOrder(order)
    const rider = curDeliverer.value ? undefined : riders.delivererMarkers.value.find(({ id }) => id === riderOf(order))
    if (rider) void handleDelivererClick(rider)
  }
  useScanner(async (scanned) => {
    const query = scannedQuery(scanned, readOrderCode(scanned))
    if (!query) return
    try {
      const items = rowsIn(await learn(fetchDeliveryOrderListById(query)))
      chosen.value = [...chosen.value, ...items.filter((order) => !isSelected(order))]
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
      notifyWarning('此单未到配送流程', '提示')
    }
  })

  // One rider and his orders

  /** The rider whose orders are listed in a drawer, without his being focused. */
  const inspected = shallowRef<WatchedRider>()
  const carrier = computed(() => [inspected.value, focused.value].find((one) => one?.orders))
  const delivererOrderList = computed(() => (carrier.value?.orders ?? []).map(asNow))
  watch(
    () => carrier.value && [carrier.value.rider, ...carrier.value.orders!].map(({ id }) => id).join(),
    (isShown) => isShown && later(() => routesDue.value++, untilDrawn.riderOrders),
  )

  /** Reads what he carries. What is `known` of it stays until the answer is there and the pointer rests. */
  async function watchRider(place: typeof focused, rider: ListedRider, known?: DeliveryOrder[]) {
    const asked = (place.value = { rider, orders: known })
    const isWanted = () => place.value === asked
    const query = { page: 1, limit: 30, status_list: underWay, deliverer_id: rider.id, area_id: areaId.value ?? 0 }
    try {
      const found = rowsIn(await learn(fetchDeliveryOrderList(query)))
      if (known) await untilCalm('.dispatch-carried', () => isWanted() && movesAny(known, found))
      if (isWanted()) place.value = { rider, orders: found }
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
      if (isWanted() && !known) place.value = undefined
    }
  }
  const handleDelivererClick = (rider: ListedRider) => watchRider(focused, rider)
  const getDelivererOrder = (rider: ListedRider) => watchRider(inspected, rider)
  function delivererBack() {
    focused.value = undefined
  }
  function clearDelivererOrder() {
    inspected.value = undefined
  }
  watch(areaId, delivererBack)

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
    for (const place of [focused, inspected])
      if (place.value) void watchRider(place, place.value.rider, place.value.orders)
  }
  const assignment = useAssignment({ chosen, isSelected, unselect, readAgain, reload })

  /** After something was done to an order in its detail, which may be closed by now. */
  async function followDetail(order: DeliveryOrder) {
    await succeeds(readAgain(order))
    reload()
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
    chosen,
    selectOrders,
    isSelected,
    asListed,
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
