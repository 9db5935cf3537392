import type { OrderGoodsLine } from '@/api/OrderApi'
import { lineTotal } from '@/components/codes/orderedQuantity'
import { add, divide, multiply, round, subtract } from '@/core/money'

/**
 * What is left of a line, at its price; its count is net of what went back. With a discount, less money was returned than that
 * was worth. Nothing where nobody can tell it.
 */
export function orderedAmount(line: OrderGoodsLine): number | undefined {
  const { refund_price, refund_num, goods_count } = line
  const ordered = add(goods_count, refund_num)
  const total = lineTotal({ ...line, goods_count: ordered })
  if (total === undefined) return undefined
  return refund_num ? round(divide(multiply(total, goods_count), ordered)) : round(subtract(total, refund_price))
}
