/*
 * Checks the texts for tables and time spent, and which order lines remain after refunds.
 */
import { expect, it } from 'vitest'
import type { OrderGoodsLine } from '@/api/OrderApi'
import { getInterval, linesLeft, standingLines, statusOf } from './tableStatus'

// 40 seconds hold no full minute and -50 gives negative numbers, so both end at the fallback of
// one minute.
it.each([
  [40, '1分'],
  [3700, '1时1分'],
  [7200, '2时'],
  [-50, '1分'],
])('%i seconds at the table read %s', (seconds, text) => expect(getInterval(seconds)).toBe(text))

it.each([
  [3, 0, '待下单'],
  [3, 2, '已预付'],
  [3, 5, '服务中'],
  [5, 0, '空闲中'],
  [2, 1, '清台中'],
])('table state %i with order state %i reads %s', (table_status, order_status, title) => {
  expect(statusOf({ table_status, order_status, status: 1 }).title).toBe(title)
})

it('a preview leaves out vouchers and what was refunded', () => {
  const lines = [
    { id: 1, status: 2, goods_count: 3, refund_num: 1 },
    { id: 2, status: 3, goods_count: 1, refund_num: 1 },
    { id: 3, status: 1, goods_count: 1, types: 2 },
    { id: 4, status: 1, goods_count: 1, weight: 300, is_refund: 1 },
    { id: 5, status: 5, goods_count: 1 },
  ]
  expect(standingLines(lines as OrderGoodsLine[])).toMatchObject([{ id: 1, goods_count: 2 }])
  expect(linesLeft(lines as OrderGoodsLine[]).map(({ id }) => id)).toEqual([1, 3])
})
