import { expect, it, vi } from 'vitest'
import { fetchOrder, updateOrderStatus, type Order } from '@/api/OrderApi'
import { confirmPayment } from './confirmPayment'

vi.mock('@/api/OrderApi')
vi.mock('@/core/notice')

it.each([
  ['waits for it', 1, 1],
  ['was paid and accepted meanwhile', 3, 0],
  ['was cancelled meanwhile', 12, 0],
])('an order that %s', async (_, status, times) => {
  vi.mocked(updateOrderStatus).mockClear()
  vi.mocked(fetchOrder).mockResolvedValue({ item: { status } as Order })
  await confirmPayment({ order_id: 5, status: 2 }).catch(() => {})
  expect(updateOrderStatus).toHaveBeenCalledTimes(times)
})
