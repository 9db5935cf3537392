/*
 * Checks when a step taken on an order really reaches the back end. The API module is mocked:
 * `fetchOrder` plays the order as it is stored now, and the calls of `updateOrderStatus` and
 * `finishMerchantOrder` are counted.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { fetchOrder, finishMerchantOrder, updateOrderStatus, type Order } from '@/api/OrderApi'
import { RequestError } from '@/core/request'
import { finishOrder, takeStep } from './orderSteps'

// Vitest hoists this above the imports, so `orderSteps` gets the mocked functions as well.
vi.mock('@/api/OrderApi')
vi.mock('@/core/notice')
// The counts would otherwise add up over the cases.
beforeEach(() => vi.clearAllMocks())

it.each([
  ['waits for it', 1, 1],
  ['was paid and accepted meanwhile', 3, 0],
  ['was cancelled meanwhile', 12, 0],
])('a payment is confirmed for an order that %s', async (_, status, times) => {
  vi.mocked(fetchOrder).mockResolvedValue({ item: { status } as Order })
  // A refused step rejects; the case is about the calls, so the rejection is swallowed.
  await takeStep({ id: 5 }, 2).catch(() => {})
  expect(updateOrderStatus).toHaveBeenCalledTimes(times)
})

// A forbidden read doesn't block the payment, any other failure does.
it.each([
  ['who may not read it', 40003, 1],
  ['whose connection breaks', undefined, 0],
])('a payment is confirmed by somebody %s', async (_, code, times) => {
  const failure = new RequestError('', code)
  vi.mocked(fetchOrder).mockRejectedValue(failure)
  await takeStep({ id: 5 }, 2).catch(() => {})
  expect(updateOrderStatus).toHaveBeenCalledTimes(times)
  // He hears only of what has stopped him.
  expect(failure.quiet).toBe(times > 0)
})

/**
 * The voucher is told by `types` 2 and is filtered out by `readListedOrder`, so an order with
 * nothing else left counts as emptied. An empty list doesn't.
 */
const [paid, refunded, returned, voucher] = [{ status: 1 }, { status: 3 }, { status: 5 }, { status: 1, types: 2 }]
it.each([
  ['some goods are left', [paid, refunded], 1],
  ['all goods went back', [refunded, returned], 0],
  ['only a voucher is left', [refunded, voucher], 0],
  ['it has no goods', [], 1],
])('a meal is reported ready where %s', async (_, goods, times) => {
  vi.mocked(fetchOrder).mockResolvedValue({ item: { status: 3, goods } as unknown as Order })
  await finishOrder({ order_number: '2026', status: 4 }).catch(() => {})
  expect(finishMerchantOrder).toHaveBeenCalledTimes(times)
})

it('a meal that a colleague has reported ready is no error', async () => {
  vi.mocked(fetchOrder).mockResolvedValue({ item: { status: 4, goods: [paid] } as Order })
  // Nothing is caught here: a rejection would fail the test.
  await takeStep({ id: 5 }, 4)
  expect(finishMerchantOrder).not.toHaveBeenCalled()
})

it.each([
  ['waits for its review', 1, 0],
  ['was rejected', 4, 1],
])('a meal is reported ready where a refund %s', async (_, refund_status, times) => {
  vi.mocked(fetchOrder).mockResolvedValue({ item: { status: 3, goods: [paid], refund_status } as unknown as Order })
  await finishOrder({ order_number: '2026', status: 4 }).catch(() => {})
  expect(finishMerchantOrder).toHaveBeenCalledTimes(times)
})

it('a meal is reported ready by somebody who may not read orders', async () => {
  vi.mocked(fetchOrder).mockRejectedValue(new RequestError('', 40003))
  await takeStep({ id: 5 }, 4)
  // Without a readable order both checks are skipped.
  expect(finishMerchantOrder).toHaveBeenCalledExactlyOnceWith({ order_id: 5, status: 4 })
})
