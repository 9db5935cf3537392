import type { OrderGoodsLine } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'
import { add, isMissing, multiply } from '@/core/money'

type Line = Pick<OrderGoodsLine, 'goods_count' | 'num' | 'pay_by_weight' | 'weight'>

export const isWeighed = ({ pay_by_weight }: { pay_by_weight?: number }) => pay_by_weight === Flag.on

export const countOf = ({ goods_count, num }: Line) => goods_count ?? num ?? 0
/** `weight` is that of one portion. What a counter weighs is one portion, whatever the scale shows. */
export const gramsOf = (line: Line) => (line.weight ?? 0) * countOf(line)

/**
 * What a line costs. Not every one names its total: then `price` is that of one without its add-ons, and a weighed line's total
 * is unknown.
 */
export function lineTotal(line: Line & Pick<OrderGoodsLine, 'price' | 'attach_price' | 'total_price'>) {
  const isCounted = !isMissing(line.price) && countOf(line) > 0 && !isWeighed(line)
  return line.total_price ?? (isCounted ? multiply(add(line.price, line.attach_price), countOf(line)) : undefined)
}

/** How much of a line was ordered: "x2", "250g", or "500g x2" for two portions of 500 g. */
export function orderedQuantity(line: Line, times: 'x' | '×' = 'x'): string {
  const count = countOf(line)
  if (!isWeighed(line)) return `${times}${count}`
  return `${line.weight ?? 0}g${count > 1 ? ` ${times}${count}` : ''}`
}
