// @vitest-environment happy-dom
import { createApp, h, nextTick } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { request, type RequestConfig } from '@/core/request'
import { store } from '@/store'
import { announceOrderNews } from '@/store/orderNews'
import { provideOrderDetail, type OrderIdentity } from './useOrderDetail'

// Only the request function is replaced; the module's other helpers stay real, so answers are
// unpacked here by the same code as in the app.
vi.mock('@/core/request', async (original) => ({ ...(await original<object>()), request: vi.fn() }))
vi.mock('@/core/notice', () => ({
  notifySuccess: vi.fn(),
  notifyWarning: vi.fn(),
  notifyInfo: vi.fn(),
  notifyError: vi.fn(),
}))

/**
 * Nothing is left to pay on it and its state offers the hand-over; the tests below change one
 * field at a time to prevent that.
 */
const ready = {
  id: 7,
  order_number: '2024',
  types: 2,
  status: 5,
  delivery_status: 0,
  delivery_method: 3,
  goods: [],
  pick_up_code: '260811',
  pay_price: 10,
}
/**
 * Parameters of every call to one path, in order of calling; an empty list means it was never
 * asked.
 */
const asked = (path: string) =>
  vi
    .mocked(request)
    .mock.calls.map(([config]) => config as RequestConfig)
    .filter(({ url }) => url === path)
    .map(({ params }) => params)
/**
 * Looked up at each request, so a test can replace it midway and change what later reads get.
 */
let answer: (config: RequestConfig) => unknown

beforeEach(() => {
  answer = ({ url }) => (url === 'order/order' || url === 'delivery/order' ? { item: ready } : {})
  // The reset drops the calls of the test before, which asked() would otherwise count, and the
  // behaviour with them, so it is set again.
  vi.mocked(request)
    .mockReset()
    .mockImplementation(async (config) => answer(config) as never)
})

/**
 * The detail provides itself and watches refs, which needs a running setup, hence the tiny app
 * around it.
 */
function openDetail(identity: OrderIdentity) {
  let detail!: ReturnType<typeof provideOrderDetail>
  const app = createApp({
    setup: () => {
      detail = provideOrderDetail(identity)
      return () => h('i')
    },
  })
  app.mount(document.createElement('div'))
  return detail
}
const settle = () =>
  vi.waitFor(async () => {
    for (let turn = 0; turn < 30; turn++) await nextTick()
  })

// The first read clears the wish to hand over before it acts on it, so the second load sends
// nothing more.
it('hands a scanned order over once, however often it is read again', async () => {
  await store.dispatch('config/setConfig', { key: 'scanPickup', value: true })
  const detail = openDetail({ pickUpCode: '260811', scan: true })
  await settle()
  await detail.load()
  await settle()
  expect(asked('order/pickUpOrder')).toEqual([{ order_id: 7, pick_up_code: '260811' }])
})

// The answer already says 8 when news of order 8 come; the status staying 5 shows that no read
// followed. News of order 7 match the open one and bring the 8.
it('an order that somebody else handled is read again, another one is not', async () => {
  const detail = openDetail({ orderId: 7 })
  await settle()
  answer = () => ({ item: { ...ready, status: 8 } })
  announceOrderNews(8)
  await settle()
  expect(detail.order.value?.status).toBe(5)
  announceOrderNews(7)
  await settle()
  expect(detail.order.value?.status).toBe(8)
})

// The order's own code is 260811. It must not fill in for a missing scanned code, as the check at
// the back end would then always pass.
it.each([
  ['999999', { order_id: 7, pick_up_code: '999999' }],
  [undefined, { order_id: 7 }],
])('sends the scanned code %s, never the one of the order', async (pickUpCode, sent) => {
  await store.dispatch('config/setConfig', { key: 'scanPickup', value: true })
  openDetail({ orderNumber: '2024', pickUpCode, scan: true })
  await settle()
  expect(asked('order/pickUpOrder')).toEqual([sent])
})

// Each row breaks a single condition: 0.50 still owed, a state or a refund that withdraws the
// offer, or the setting switched off.
it.each([
  ['not while something is to be paid', { ...ready, behind_pay_price: '0.50' }, true],
  ['not in a state that offers none', { ...ready, status: 3 }, true],
  ['not while a refund awaits its review', { ...ready, refund_status: 1 }, true],
  ['not unless the shop wants it', ready, false],
])('%s', async (_, order, scanPickup) => {
  answer = ({ url }) => (url === 'order/order' ? { item: order } : {})
  await store.dispatch('config/setConfig', { key: 'scanPickup', value: scanPickup })
  openDetail({ pickUpCode: '260811', scan: true })
  await settle()
  expect(asked('order/pickUpOrder')).toEqual([])
})

// Mounting asks first and load() second, but the second is answered first. The late answer with
// status 5 is no longer the newest, so it changes neither the order nor the loading flag.
it('shows only what the newest question was answered', async () => {
  const answers: ((item: object) => void)[] = []
  answer = ({ url }) =>
    url === 'order/order'
      ? new Promise((resolve) => {
          answers.push((item) => resolve({ item }))
        })
      : {}
  const detail = openDetail({ orderId: 7 })
  const second = detail.load()
  answers[1]!({ ...ready, status: 8 })
  await second
  answers[0]!(ready)
  await settle()
  expect(detail.order.value?.status).toBe(8)
  expect(detail.loading.value).toBe(false)
})

// An id wins over a number, and Q1 wins over 2024. An empty identity gives no key, so nothing is
// asked, which the empty object stands for.
it.each<[OrderIdentity, string, object]>([
  [{ orderId: 7, orderNumber: '2024' }, 'order/order', { id: 7 }],
  [{ orderNumber: '2024', hubOrderNumber: 'Q1' }, 'order/order', { order_number: 'Q1' }],
  [{ orderNumber: 'Q1', shopType: 2 }, 'delivery/order', { order_number: 'Q1' }],
  [{}, 'order/order', {}],
])('asks for %j at %s', async (identity, path, key) => {
  openDetail(identity)
  await settle()
  expect(asked(path)).toEqual(Object.keys(key).length ? [key] : [])
})
