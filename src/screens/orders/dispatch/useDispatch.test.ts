// @vitest-environment happy-dom
import { createApp, h, nextTick, type App } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import type { DeliveryOrder } from '@/api/DeliveryApi'
import * as DeliveryApi from '@/api/DeliveryApi'
import type { ListedRider } from '../send/riders'
import { provideDispatch, type Dispatch } from './useDispatch'

vi.mock('@/api/DeliveryApi')
vi.mock('@/core/notice')

let app: App
afterEach(() => app.unmount())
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
const carried = (id: number, status: number) => ({ id, status, fee: 6, deliverer: { id: 1 } }) as DeliveryOrder

it('transfer amounts outlast the second question, but not their orders', async () => {
  const { selectOrders, delivererForm, assignOrder } = openCenter()
  const shares = { before_price: 2, price: 3, remark: '爆胎' }
  async function chooseAndType() {
    selectOrders.value = [carried(5, 2)]
    await nextTick()
    delivererForm.value = { ...shares }
  }
  vi.mocked(DeliveryApi.fetchDeliveryOrderDetail).mockResolvedValue({ item: carried(5, 4) })

  await chooseAndType()
  await assignOrder(rider(2))
  expect(DeliveryApi.transferDeliveryOrder).not.toHaveBeenCalled()
  await assignOrder(rider(2))
  expect(DeliveryApi.transferDeliveryOrder).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(shares))
  expect(delivererForm.value.before_price).toBe(0)

  // Nobody has carried this one.
  const failed = { id: 6, status: 7, fee: 6 } as DeliveryOrder
  selectOrders.value = [failed]
  await nextTick()
  delivererForm.value = { ...shares }
  vi.mocked(DeliveryApi.fetchDeliveryOrderDetail).mockResolvedValue({ item: failed })
  await assignOrder(rider(2))
  expect(DeliveryApi.transferDeliveryOrder).toHaveBeenLastCalledWith(
    expect.objectContaining({ id: 6, before_price: 0, price: 0 }),
  )

  await chooseAndType()
  selectOrders.value = []
  await nextTick()
  expect(delivererForm.value.before_price).toBe(0)
})

it("a rider's drawer puts his orders on the map until it closes", async () => {
  vi.mocked(DeliveryApi.fetchDeliveryOrderList).mockImplementation(async ({ deliverer_id } = {}) => ({
    items: deliverer_id ? [carried(Number(deliverer_id) * 10, 2)] : [],
  }))
  const center = openCenter()
  const onMap = () => center.delivererOrderList.value.map(({ id }) => id)

  await center.getDelivererOrder(rider(1))
  expect([onMap(), center.curDeliverer.value]).toEqual([[10], undefined])
  await vi.waitFor(() => expect(center.routesDue.value).toBe(1))
  center.clearDelivererOrder()
  expect(onMap()).toEqual([])

  await center.handleDelivererClick(rider(2))
  await center.getDelivererOrder(rider(1))
  center.clearDelivererOrder()
  await vi.waitFor(() => expect(onMap()).toEqual([20]))

  // Or he would get the orders of the next area.
  center.areaId.value = 7
  await nextTick()
  expect([onMap(), center.curDeliverer.value]).toEqual([[], undefined])
})
