/*
 * Checks the wording of order states through the real rules and a shop's own label.
 */
import { expect, it } from 'vitest'
import type { OrderMerchant } from '@/api/OrderApi'
import { orderStatus } from './refundWords'

// An empty word means that no rule fits: state 5 with delivery 1 has one for method 3 only.
it.each([
  [4, 0, 3, '待配送'],
  [4, 3, 1, '待骑手取餐'],
  [5, 1, 3, '待取餐'],
  [5, 1, 1, ''],
  [5, 8, 1, '配送取消'],
  [11, 13, 1, '已取消(商家取消)'],
  [98, 0, 1, ''],
])('order status %i, delivery %i by method %i: %s', (order_status, delivery_status, delivery_method, word) => {
  expect(
    orderStatus({
      order_status,
      delivery_status,
      delivery_method,
      merchant: { styles: { deliverer_label: '骑手' } } as OrderMerchant,
    }),
  ).toBe(word)
})
