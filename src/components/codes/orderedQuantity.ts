import type { OrderGoodsLine } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'

type Line = Pick<OrderGoodsLine, 'goods_count' | 'num' | 'pay_by_weight' | 'weight'>

export const isWeighed = ({ pay_by_weight }: { pay_by_weight?: number }) => pay_by_weight === Flag.on

export const countOf = ({ goods_count, num }: Line) => goods_count ?? num ?? 0
/** `weight` is that of one portion. What a counter weighs is one portion, whatever the scale shows. */
export const gramsOf = (line: Line) => (line.weight ?? 0) * countOf(line)

/** How much of a line was ordered: "x2", "250g", or "500g x2" for two portions of 500 g. */
export function orderedQuantity(line: Line, times: 'x' | '×' = 'x'): string {
  const count = countOf(line)
  if (!isWeighed(line)) return `${times}${count}`
  return `${line.weight ?? 0}g${count > 1 ? ` ${times}${count}` : ''}`
}
