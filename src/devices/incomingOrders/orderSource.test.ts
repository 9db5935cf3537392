import { expect, it, vi } from 'vitest'
import { RequestError } from '@/core/request'
import { shopOrders } from './orderSource'

const answer = vi.hoisted(() => ({ code: 0 }))
vi.mock('@/core/request', async (original) => ({
  ...(await original<typeof import('@/core/request')>()),
  request: async () => {
    throw new RequestError('refused', answer.code)
  },
}))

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
