// @vitest-environment happy-dom
import { createApp, h, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { fetchOrderFilter } from '@/api/OrderApi'
import type { OrderListState } from './useOrderList'
import OrderQueryList from './OrderQueryList.vue'

/**
 * Hoisted along with the mocks, so the stubbed frame can pass the list's state out of the
 * component to the test.
 */
const frame = vi.hoisted(() => ({}) as { state: OrderListState })
vi.mock('@/api/OrderApi')
vi.mock('./OrderListFrame.vue', () => ({
  default: {
    props: ['state'],
    setup({ state }: typeof frame) {
      frame.state = state
      return () => null
    },
  },
}))

it("another activity begins without the last one's tab", async () => {
  const activityId = ref(1)
  createApp(() => h(OrderQueryList, { activityId: activityId.value })).mount(document.createElement('div'))
  const asked = () => vi.mocked(fetchOrderFilter).mock.lastCall![0]!
  // Place 2 names order statuses in both tab lists, so the request has to carry a status before
  // the activity changes.
  frame.state.choice.tab = 2
  frame.state.applyStates('tab')
  await frame.state.search()
  expect(asked().status).toBeTruthy()

  activityId.value = 2
  // Vue passes the new prop on asynchronously, so the request for activity 2 has to be waited for.
  await vi.waitFor(() => expect(asked().activity_id).toBe(2))
  expect(asked().status).toBeFalsy()
})
