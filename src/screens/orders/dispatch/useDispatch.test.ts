// @vitest-environment happy-dom
import { createApp, h, nextTick, type App } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { DeliveryOrder } from '@/api/DeliveryApi'
import * as DeliveryApi from '@/api/DeliveryApi'
import { fetchOrder, type Order } from '@/api/OrderApi'
import { ignoreEarlyClicks } from '@/core/clickGuard'
import { notifyError, notifyWarning } from '@/core/notice'
import { untilPointerRests } from '@/core/pointerRest'
import { LostAnswer, RequestError } from '@/core/request'
import type { ListedRider } from '../send/riders'
import { provideDispatch, type Dispatch } from './useDispatch'

// Vitest hoists these above the imports, so the dispatch code gets the mocked modules as well. The
// tests therefore set each server answer and can hold back the pointer's rest.
vi.mock('@/api/DeliveryApi')
vi.mock('@/api/OrderApi')
vi.mock('@/core/notice')
vi.mock('@/core/pointerRest')
beforeEach(() => {
  // This forgets recorded calls but keeps implementations, so an answer set by one test is still
  // there in the next. A test that depends on an answer has to set it itself. `fetchOrder` is set
  // anew because one test below lets it answer with goods that block the assignment.
  vi.clearAllMocks()
  vi.mocked(fetchOrder).mockResolvedValue({})
})

let app: App
// Unmounting runs the `onBeforeUnmount` of the dispatch, which stops its 15 second refresh and the
// pending drawing timers. Without it they would go on calling the mocks during the next test.
afterEach(() => app.unmount())
/**
 * The dispatch is created inside a component's setup because it provides itself and registers an
 * unmount hook. Creating it already starts the first reads of orders and riders, so answers that
 * these reads need must be set before this is called.
 */
function openCenter() {
  let dispatch!: Dispatch
  app = createApp({
    setup() {
      dispatch = provideDispatch()
      return () => h('i')
    },
  })
  app.mount(document.createElement('div'))
  return dispatch
}
const rider = (id: number) => ({ id }) as ListedRider
/**
 * Rider 1 carries it. Giving it to rider 2 or 3 is a transfer, and its fee of 6 goes into the
 * check of the typed shares, which add up to 5 in these tests.
 */
const carried = (id: number, status: number) => ({ id, status, fee: 6, deliverer: { id: 1 } }) as DeliveryOrder

it('transfer amounts outlast the second question, but not their orders', async () => {
  const { chosen, delivererForm, typeShares, assignOrder } = openCenter()
  const shares = { before_price: 2, price: 3, remark: '爆胎' }
  async function chooseAndType() {
    chosen.value = [carried(5, 2)]
    await nextTick()
    typeShares(shares)
  }
  // The order was chosen with status 2 and is read again with 4. The first attempt thus only
  // replaces the chosen order by the present one and asks for confirmation; the second finds no
  // difference and sends the transfer.
  vi.mocked(DeliveryApi.fetchDeliveryOrderDetail).mockResolvedValue({ item: carried(5, 4) })

  await chooseAndType()
  await assignOrder(rider(2))
  expect(DeliveryApi.transferDeliveryOrder).not.toHaveBeenCalled()
  await assignOrder(rider(2))
  expect(DeliveryApi.transferDeliveryOrder).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(shares))
  // The transfer took order 5 out of the choice. None of the orders that the shares were typed for
  // is chosen any longer, so the watcher on `chosen` sets them back to zero.
  expect(delivererForm.value.before_price).toBe(0)

  // Nobody has carried this one.
  const failed = { id: 6, status: 7, fee: 6 } as DeliveryOrder
  chosen.value = [failed]
  await nextTick()
  typeShares(shares)
  vi.mocked(DeliveryApi.fetchDeliveryOrderDetail).mockResolvedValue({ item: failed })
  await assignOrder(rider(2))
  // An order without a rider can go through the transfer request too. `send` then replaces both
  // typed amounts by zero, as there is no first rider to share with; only the remark is taken
  // over.
  expect(DeliveryApi.transferDeliveryOrder).toHaveBeenLastCalledWith(
    expect.objectContaining({ id: 6, before_price: 0, price: 0 }),
  )

  await chooseAndType()
  chosen.value = []
  await nextTick()
  expect(delivererForm.value.before_price).toBe(0)
})

it('transfer amounts belong to the orders that they were typed for', async () => {
  const { chosen, delivererForm, typeShares, assignOrder } = openCenter()
  const [first, second] = [carried(1, 2), carried(2, 2)]
  vi.mocked(DeliveryApi.fetchDeliveryOrderDetail).mockImplementation(async ({ id }) => ({
    item: id === 1 ? first : second,
  }))
  const choose = async (...orders: DeliveryOrder[]) => {
    chosen.value = orders
    await nextTick()
  }
  await choose(first)
  typeShares({ before_price: 1, price: 4 })
  // The amounts were typed for the first order alone. They hold while it is chosen together with
  // the second, and are dropped once only the second is left.
  await choose(first, second)
  await choose(second)
  expect(delivererForm.value).toMatchObject({ before_price: 0, price: 0 })

  // Those for the next order are typed while the first is on its way.
  await choose(first)
  typeShares({ before_price: 1, price: 4 })
  let answer!: () => void
  // The held answer stops `send` before its transfer request, which leaves time to change the
  // choice and the amounts in between.
  vi.mocked(fetchOrder).mockReturnValueOnce(new Promise((resolve) => (answer = () => resolve({}))))
  const assigned = assignOrder(rider(3))
  // By now `assignOrder` has taken its own copy of the orders and shares. Changing them any
  // earlier could alter what is being sent.
  await vi.waitFor(() => expect(fetchOrder).toHaveBeenCalled())
  await choose(first, second)
  typeShares({ before_price: 2, price: 3 })
  answer()
  await assigned
  // The transfer carries 1 and 4, as agreed at its start, not the 2 and 3 typed since. The second
  // order joined too late to be given away with the first.
  expect(DeliveryApi.transferDeliveryOrder).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ id: 1, before_price: 1, price: 4 }),
  )
  expect(chosen.value).toEqual([second])
  // These amounts were typed for both orders, so they outlast the first one's leaving: the second
  // is still chosen.
  expect(delivererForm.value).toMatchObject({ before_price: 2, price: 3 })
})

it("a rider's drawer puts his orders on the map until it closes", async () => {
  // The order's id tells whose it is: rider 1 carries order 10, rider 2 order 20. A query without
  // a rider finds nothing, which keeps waiting orders out of the way.
  vi.mocked(DeliveryApi.fetchDeliveryOrderList).mockImplementation(async ({ deliverer_id } = {}) => ({
    items: deliverer_id ? [carried(Number(deliverer_id) * 10, 2)] : [],
  }))
  const center = openCenter()
  const onMap = () => center.delivererOrderList.value.map(({ id }) => id)

  await center.getDelivererOrder(rider(1))
  expect([onMap(), center.curDeliverer.value]).toEqual([[10], undefined])
  // The ways are due 200 ms after the rider's orders have come, so this has to wait for the count.
  await vi.waitFor(() => expect(center.routesDue.value).toBe(1))
  center.clearDelivererOrder()
  expect(onMap()).toEqual([])

  await center.handleDelivererClick(rider(2))
  // The drawer's rider goes before the focused one on the map. Closing the drawer brings back
  // order 20 of rider 2, who has stayed focused.
  await center.getDelivererOrder(rider(1))
  center.clearDelivererOrder()
  await vi.waitFor(() => expect(onMap()).toEqual([20]))

  // Or he would get the orders of the next area.
  center.areaId.value = 7
  await nextTick()
  expect([onMap(), center.curDeliverer.value]).toEqual([[], undefined])
})

it('a refused order stays chosen, one whose answer was lost only if it went nowhere', async () => {
  const { chosen, selectOrders, assignOrder } = openCenter()
  const waiting = (id: number) => ({ id, status: 1 }) as DeliveryOrder
  const stored = new Map([1, 2, 3].map((id) => [id, waiting(id)]))
  vi.mocked(DeliveryApi.fetchDeliveryOrderDetail).mockImplementation(async ({ id }) => ({ item: stored.get(id)! }))
  // Order 1 is refused and stays waiting. Order 2 is stored with its rider before the answer gets
  // lost, so only reading it again reveals that it was given. Order 3 succeeds plainly.
  vi.mocked(DeliveryApi.createBillingOrderDeliverer).mockImplementation(async ({ id }) => {
    if (id === 1) throw new RequestError('骑手已休息', 50000)
    stored.set(Number(id), carried(Number(id), 2))
    if (id === 2) throw new LostAnswer('')
  })
  chosen.value = [...stored.values()]
  await assignOrder(rider(1))
  expect(selectOrders.value).toEqual([waiting(1)])
})

it('nobody is sent for an order whose goods all went back', async () => {
  const { chosen, selectOrders, assignOrder } = openCenter()
  const [waiting, handedOn] = [{ id: 1, status: 1 } as DeliveryOrder, carried(2, 2)]
  vi.mocked(fetchOrder).mockResolvedValue({ item: { goods: [{ status: 3 }] } as Order })
  for (const order of [waiting, handedOn]) {
    // Clears the calls of the round before, while the answer of `fetchOrder` stays. The two rounds
    // cover both requests: the waiting order would be newly assigned, the carried one transferred.
    vi.clearAllMocks()
    vi.mocked(DeliveryApi.fetchDeliveryOrderDetail).mockResolvedValue({ item: order })
    chosen.value = [order]
    await assignOrder(rider(3))
    expect(selectOrders.value).toEqual([order])
    expect(DeliveryApi.createBillingOrderDeliverer).not.toHaveBeenCalled()
    expect(DeliveryApi.transferDeliveryOrder).not.toHaveBeenCalled()
  }
})

it('reading on misses no order that has moved up since the page before', async () => {
  let stored = Array.from({ length: 35 }, (_, place) => ({ id: place + 1, status: 1 }) as DeliveryOrder)
  vi.mocked(DeliveryApi.fetchDeliveryOrderList).mockImplementation(async ({ page = 1, limit = 10 } = {}) => ({
    items: stored.slice((page - 1) * limit, page * limit),
    total: stored.length,
  }))
  const { orders } = openCenter()
  const ids = () => orders.orderList.value.map(({ id }) => id)
  await vi.waitFor(() => expect(ids()).toHaveLength(10))
  // Each removal moves the later orders up by one. With 3 gone, order 11 stands in tenth place, so
  // a plain second page of ten would begin at 12 and miss it.
  for (const gone of [3, 4, 5]) {
    await vi.waitFor(() => expect(orders.orderLoading.value).toBe(false))
    stored = stored.filter(({ id }) => id !== gone)
    await orders.getOrderList()
  }
  // Orders that have gone meanwhile may still be listed; what counts is that none of the remaining
  // 32 is missing and, below, that none is listed twice.
  expect(ids()).toEqual(expect.arrayContaining(stored.map(({ id }) => id)))
  expect(new Set(ids()).size).toBe(ids().length)
})

it('another tab shows its own orders although what is typed was refused', async () => {
  // The one order takes the status that was asked for, so the list shows which tab's query filled
  // it.
  vi.mocked(DeliveryApi.fetchDeliveryOrderList).mockImplementation(async ({ status } = {}) => ({
    items: [carried(1, Number(status))],
  }))
  const { keyword, activeStatus, search, getOrderList, orderList } = openCenter().orders
  keyword.text = '老街'
  search()
  keyword.kind = keyword.kinds.findIndex(({ name }) => name === '店铺ID')
  search()
  expect(notifyError).toHaveBeenCalledOnce()
  activeStatus.value = 2
  await getOrderList(true)
  expect(orderList.value).toEqual([carried(1, 2)])
  // Nor does the keyword before it go on unseen.
  expect(DeliveryApi.fetchDeliveryOrderList).toHaveBeenLastCalledWith(
    expect.not.objectContaining({ merchant_title: '老街' }),
  )
  expect(notifyError).toHaveBeenCalledOnce()
})

it('what was done to an order in its detail shows in a long list and where it is chosen; it is chosen as it was', async () => {
  const all = Array.from({ length: 12 }, (_, place) => carried(place + 1, 1))
  vi.mocked(DeliveryApi.fetchDeliveryOrderList).mockResolvedValue({ items: all, total: 12 })
  const { chosen, selectOrders, asListed, followDetail, orders } = openCenter()
  await vi.waitFor(() => expect(orders.orderList.value).toHaveLength(12))
  const second = all[1]!
  chosen.value = [second]

  // The list request goes on answering with all twelve unchanged orders. Both the 11 and the new
  // fee must therefore come from what was read in the detail.
  for (const [now, listed] of [
    [carried(2, 7), 11],
    // Sent out again, it has its place back.
    [{ ...second, fee: 5 }, 12],
  ] as const) {
    vi.mocked(DeliveryApi.fetchDeliveryOrderDetail).mockResolvedValue({ item: now })
    await followDetail(second)
    await vi.waitFor(() => expect(orders.orderList.value).toHaveLength(listed))
    expect([orders.total.value, selectOrders.value, chosen.value]).toEqual([listed, [now], [second]])
  }
  expect(orders.orderList.value[1]).toEqual(selectOrders.value[0])

  // Under a busy pointer it keeps its place, but tells how it stands.
  vi.mocked(untilPointerRests).mockReturnValueOnce(new Promise(() => {}))
  vi.mocked(DeliveryApi.fetchDeliveryOrderDetail).mockResolvedValue({ item: carried(3, 7) })
  await followDetail(all[2]!)
  expect(orders.orderList.value[2]).toEqual(carried(3, 7))
  // A click there may be meant for the one that will take its place: it is asked about again.
  expect(asListed(orders.orderList.value[2]!)).toEqual(all[2])
})

it('a click right after the orders have moved chooses none', () => {
  const { selectOrders, handleOrderClick } = openCenter()
  ignoreEarlyClicks()
  const row = document.body.appendChild(document.createElement('article'))
  // `handleOrderClick` gets no event, so it is called from within a dispatched click for the guard
  // to judge.
  row.onclick = () => handleOrderClick(carried(1, 1))
  row.dispatchEvent(new MouseEvent('click', { detail: 1 }))
  expect(selectOrders.value).toEqual([])
})

it.each([
  ['退款待审核', 0],
  ['已取消', 1],
])('a chosen order that needs no rider any more is told as %s', async (state, refund_status) => {
  const { chosen, selectOrders, assignOrder } = openCenter()
  chosen.value = [carried(1, 2), carried(2, 2)]
  // Both orders are dropped for different reasons: the first is over and is told about, the second
  // already has rider 3 and goes silently. Hence exactly one warning.
  const stored = [{ ...carried(1, 8), refund_status }, { ...carried(2, 2), deliverer: { id: 3 } } as DeliveryOrder]
  vi.mocked(DeliveryApi.fetchDeliveryOrderDetail).mockImplementation(async ({ id }) => ({
    item: stored[Number(id) - 1]!,
  }))
  await assignOrder(rider(3))
  expect(selectOrders.value).toEqual([])
  // The other one is with this rider already, as was asked.
  expect(notifyWarning).toHaveBeenCalledExactlyOnceWith(expect.stringContaining(state), '提示')
})

it("a rider's name counts once it is looked up", async () => {
  const { riders } = openCenter()
  const asked = () => vi.mocked(DeliveryApi.fetchDelivererList).mock.lastCall![0]!.names
  riders.filter.delivererKeyword = '王小'
  // A reload sends the name last looked up, which is still empty here. Only `search` takes over
  // what is typed, so the later 王小明 isn't sent either.
  await riders.reload()
  expect(asked()).toBe('')
  await riders.search()
  riders.filter.delivererKeyword = '王小明'
  await riders.getDelivererList(true)
  expect(asked()).toBe('王小')
})

it('riders of the former area are gone until those of the next were read', async () => {
  const riderOf = (id: number) => ({ id, lat: 1, lng: 1, status: 1 }) as DeliveryApi.DispatchRider
  // The found rider's id is the area's plus one, and no area counts as 0: rider 1 comes first,
  // then rider 8 for area 7. Area 9 is refused.
  vi.mocked(DeliveryApi.fetchDelivererList).mockImplementation(async ({ area_id }) => {
    if (area_id === 9) throw new RequestError('稍后再试', 50000)
    return { items: [riderOf(Number(area_id) + 1)], total: 1 }
  })
  const { areaId, riders, firstRiders } = openCenter()
  const ids = () => riders.delivererList.value.map(({ id }) => id)
  await firstRiders
  expect(ids()).toEqual([1])
  for (const [area, found] of [
    [7, [8]],
    [9, []],
  ] as const) {
    areaId.value = area
    // No tick is needed: the list is computed empty as soon as the wanted area differs from the
    // answered one. After a refusal they still differ, so it stays empty.
    expect(ids()).toEqual([])
    await riders.getDelivererList(true)
    expect(ids()).toEqual(found)
  }
})

it('a rider who goes offline leaves his place to nobody under a busy pointer', async () => {
  const here = (id: number) => ({ id, lat: 1, lng: 1, status: 1 }) as DeliveryApi.DispatchRider
  vi.mocked(DeliveryApi.fetchDelivererList).mockResolvedValue({ items: [here(1), here(2)], total: 2 })
  const { riders, firstRiders } = openCenter()
  const ids = () => riders.delivererList.value.map(({ id }) => id)
  await firstRiders
  let rest!: () => void
  vi.mocked(untilPointerRests).mockReturnValueOnce(new Promise((resolve) => (rest = () => resolve(true))))
  vi.mocked(DeliveryApi.fetchDelivererList).mockResolvedValue({ items: [here(2)], total: 1 })
  // Not awaited, since an unasked read holds back its answer until the pointer rests if riders
  // would move. Rider 1 keeps his row until `rest` is called.
  const read = riders.reload()
  await vi.waitFor(() => expect(untilPointerRests).toHaveBeenCalled())
  expect(ids()).toEqual([1, 2])
  rest()
  await read
  expect(ids()).toEqual([2])
})
