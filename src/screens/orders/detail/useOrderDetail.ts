import { computed, inject, provide, reactive, ref, shallowRef, watch, type InjectionKey } from 'vue'
import { fetchDeliveryOrder } from '@/api/DeliveryApi'
import { fetchDistributeConfig } from '@/api/DistributionApi'
import { fetchOrder, pickUpOrder, type OrderKey } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'
import { aggregatedShop, OrderStatus } from '@/api/codes/order'
import { OrderLogLevel } from '@/api/codes/system'
import { provideRecord } from '@/components/actions/actingControl'
import { isActingOn, useAction } from '@/core/action'
import { ignoreEarlyClicks } from '@/core/clickGuard'
import { isSame } from '@/core/merge'
import { decimal } from '@/core/money'
import { useNewest, useStillHere } from '@/core/newest'
import { notifyInfo } from '@/core/notice'
import { useNow } from '@/core/now'
import { untilPointerRests } from '@/core/pointerRest'
import { keepFresh, useRead } from '@/core/read'
import { onRefusal } from '@/core/refusals'
import { answerOrNotice, ifPossible, quietIf, required, unlessForbidden, type Reply } from '@/core/request'
import { store } from '@/store'
import { onOrderNews } from '@/store/orderNews'
import { distributeStates } from '../shared/codes'
import { orderRecord, readOrder, type ShownOrder } from '../shared/record'
import { offersOf } from '../shared/offers'
import { orderStatus, orderWords, refundStatus } from '../shared/status'
import { hasArrived } from '../shared/trip'
import { provideOrderChanges } from './orderChanges'
import { useOrderParts } from './orderParts'

/** What names the order; the first that is given counts. */
export interface OrderIdentity {
  orderId?: number
  orderNumber?: string
  /** Its number at the aggregated delivery service. */
  hubOrderNumber?: string
  pickUpCode?: string
  /** 2 reads it as an order of the aggregated delivery service. */
  shopType?: number
  /** Opened by scanning its code: it is handed over at once where that is allowed. */
  scan?: boolean
}

function keyOf({ orderId, orderNumber = '', hubOrderNumber = '', pickUpCode }: OrderIdentity): OrderKey | undefined {
  if (orderId) return { id: orderId }
  if (orderNumber || hubOrderNumber) return { order_number: hubOrderNumber || orderNumber }
  return pickUpCode ? { pick_up_code: pickUpCode } : undefined
}

/** One order with everything around it, and the one way to change it. */
function createOrderDetail(given: OrderIdentity, onChanged?: () => unknown) {
  const key = keyOf(given)
  const isHub = ref(given.shopType === aggregatedShop)
  const order = shallowRef<ShownOrder>()
  const loading = ref(false)
  const failed = ref(false)
  /** What was typed stays for the next use while the detail is open. */
  const forms = reactive({
    report: { content: '', image: '', level: OrderLogLevel.everybody, bell: Flag.off },
  })
  const now = useNow()
  const reads = useNewest()
  const isStillHere = useStillHere()
  let toHandOver = given.scan ?? false

  const words = computed(() => orderWords(order.value?.merchant))
  const refund = computed(() => refundStatus(order.value ?? {}, isHub.value))

  const { reloadParts, ...beside } = useOrderParts(order)
  const { parts, deliveries } = beside
  /** Until it is known what shops may see, what could be hidden is. */
  function isHidden(flag: 'hide_mobile_time_for_merchant' | 'hide_deliverer_mobile_time_for_merchant') {
    const limits = parts.permission.data.value
    return !limits || limits[flag] === Flag.on
  }
  /** Once somebody has arrived, the order can no longer be sent on. */
  const someArrived = ref(false)
  watch(deliveries, (trips) => {
    someArrived.value ||= trips.some(hasArrived)
  })
  const distributeConfig = useRead(() => ifPossible(fetchDistributeConfig()))
  const distribution = computed(() => distributeStates(distributeConfig.data.value?.item))

  const ask = (wanted: OrderKey): Reply<{ item?: Parameters<typeof readOrder>[0] }> =>
    isHub.value ? fetchDeliveryOrder(wanted) : fetchOrder(wanted)
  /** As the order is stored now: what another window has changed stays when a dialog saves. */
  const latest = async () => readOrder(required((await ask(key!))?.item))

  async function read(isUnasked: boolean) {
    if (!key) return
    const isNewest = reads.begin()
    if (!isUnasked) {
      loading.value = true
      failed.value = false
    }
    const asking = quietIf(isUnasked && failed.value, unlessForbidden(ask(key)))
    const { item } = (await answerOrNotice(asking)) ?? {}
    const [before, now] = [order.value, item && readOrder(item)]
    const isAsShown = isUnasked && !failed.value && isSame(now, before)
    // Under the mask there is nothing to press.
    if (isUnasked && !isAsShown) await untilPointerRests(() => isNewest() && !loading.value)
    if (!isNewest()) return
    loading.value = false
    failed.value = !now
    if (!now) return
    // The trips can change without their order.
    if (isAsShown) return parts.deliveries.refresh()
    // Another window may take the order at any time. A click that comes at once was meant for the step before.
    const isMoved = now.status !== before?.status || now.refund_status !== before?.refund_status
    if (isUnasked && isMoved) ignoreEarlyClicks()
    show(now)
    reloadParts(isUnasked)
  }
  const load = () => read(false)
  const refresh = () => read(true)
  function show(read: ShownOrder) {
    const isFirstRead = !order.value
    order.value = read
    // An action that began before this detail was opened won't tell it of its end.
    if (isFirstRead && busy.value) watch(busy, () => isStillHere() && load(), { once: true })
    showToCustomer(decimal(read.behind_pay_price).eq(0) ? read.pay_price : read.behind_pay_price!)
    if (toHandOver) handOverAfterScan(read)
  }

  const view = computed(() => orderStatus(order.value ?? {}, isHub.value))
  const may = computed(() => order.value && offersOf(order.value, isHub.value))
  const record = () => order.value && orderRecord(order.value)
  const busy = computed(() => isActingOn(record()))
  provideRecord(record)
  /** After something was done to the order here. */
  function showChanged() {
    void onChanged?.()
    return load()
  }
  const { change, refundFormOf, refuseOtherState, refuseOtherAmount } = provideOrderChanges(showChanged, isHub, latest)

  /** After a scan the back end checks the scanned code; the order's own would always pass. */
  const pickUp = () =>
    change(
      pickUpOrder({
        order_id: order.value!.id,
        ...(given.scan && given.pickUpCode && { pick_up_code: given.pickUpCode }),
      }),
      `已${words.value.pick}`,
    )
  const { act: pickUpAfterScan } = useAction(pickUp, undefined, record)
  /** Whatever is still to be paid must be paid before the goods leave the shop. */
  const owes = computed(() => decimal(order.value?.behind_pay_price).gt(0))
  function handOverAfterScan(read: ShownOrder) {
    toHandOver = false
    if (!store.state.config.scanPickup || !offersOf(read, isHub.value).pickUp) return
    if (owes.value) notifyInfo(`当前订单含待支付金额，无法${words.value.pick}`)
    else void pickUpAfterScan()
  }

  void load()
  keepFresh(
    { data: order, failed, refresh: followNews },
    ({ status }) => status < OrderStatus.completed || status === OrderStatus.paying,
  )
  onRefusal(() => loading.value || load())
  /** An action on this screen reads the order at its end: news that come before that need no read of their own. */
  async function followNews() {
    const isUnreadSince = reads.current()
    if (busy.value) await new Promise((resolve) => watch(busy, resolve, { once: true }))
    if (isUnreadSince()) await refresh()
  }
  onOrderNews((id) => id === order.value?.id && followNews())

  return {
    order,
    isHub,
    loading,
    failed,
    load,
    showChanged,
    latest,
    ...beside,
    someArrived,
    isHidden,
    distribution,
    forms,
    now,
    words,
    view,
    may,
    refund,
    owes,
    busy,
    change,
    refundFormOf,
    refuseOtherState,
    refuseOtherAmount,
    pickUp,
  }
}

/** The customer's side of a counter sees what is to be paid. */
function showToCustomer(amount: number | string) {
  ;(store as { $serial?: { sendToDisplay?(amount: number | string): void } }).$serial?.sendToDisplay?.(amount)
}

type OrderDetailState = ReturnType<typeof createOrderDetail>
const openDetail: InjectionKey<OrderDetailState> = Symbol('order detail')

export function provideOrderDetail(given: OrderIdentity, onChanged?: () => unknown) {
  const detail = createOrderDetail(given, onChanged)
  provide(openDetail, detail)
  return detail
}
/** The order detail around this component. */
export function useOrderDetail() {
  const detail = inject(openDetail)
  if (!detail) throw new Error('There is no order detail around this component')
  return detail
}
