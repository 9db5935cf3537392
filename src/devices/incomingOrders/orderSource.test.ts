import { beforeEach, expect, it, vi } from 'vitest'
import { SettleMode } from '@/api/codes/merchant'
import { RequestError } from '@/core/request'
import { store } from '@/store'
import { shopOrders } from './orderSource'

const answer = vi.hoisted(() => ({ code: 0, orders: [] as object[], settle_mode: 0 }))
vi.mock('@/core/request', async (original) => ({
  ...(await original<typeof import('@/core/request')>()),
  request: async ({ url }: { url: string }) => {
    if (answer.code) throw new RequestError('refused', answer.code)
    if (url === 'merchant/storeConfig') return { item: { settle_mode: answer.settle_mode } }
    return { items: answer.orders, total: answer.orders.length }
  },
}))
beforeEach(() => Object.assign(answer, { code: 0, orders: [] }))

it.each([
  ['no order', 40000, 'nothing'],
  ['no access', 40003, 'nothing'],
  ['a server in trouble', 50000, 'failed'],
  ['an ended session', 50008, 'failed'],
])('%s', async (_, code, expected) => {
  answer.code = code
  const told = (asking: Promise<unknown>) =>
    asking.then(
      (found) => found ?? 'nothing',
      () => 'failed',
    )
  expect([await told(shopOrders.read(1)), await told(shopOrders.readSince(1))]).toEqual([expected, expected])
})

it.each([
  ['before the meal', SettleMode.beforeMeal, {}, [2]],
  ['after the meal', SettleMode.afterMeal, {}, [1, 2]],
  ['after the meal, as is known', 0, { settle_mode: SettleMode.afterMeal }, [1, 2]],
])('where guests pay %s: what has been ordered', async (_, settle_mode, merchantStoreConfig, expected) => {
  answer.settle_mode = settle_mode
  Object.assign(store.state.merchant, { merchantStoreConfig })
  const now = Math.floor(Date.now() / 1000)
  const order = { types: 3, status: 1, channel: 2, order_time: now, pay_at: 0 }
  answer.orders = [
    { ...order, id: 1 },
    { ...order, id: 2, status: 3 },
    // The counter still takes it down.
    { ...order, id: 3, channel: 0 },
    { ...order, id: 4, types: 1 },
  ]
  const found = await shopOrders.readSince(Date.now() - 60_000)
  expect(found?.map(({ id }) => id)).toEqual(expected)
})

it('tells that the back end refuses to accept an order', async () => {
  answer.code = 40000
  expect(await shopOrders.accept(1)).toBe('refused')
})
