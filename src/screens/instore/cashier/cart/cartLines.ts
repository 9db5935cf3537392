import type { CashierGoods, CashierOrder } from '@/api/StoreApi'
import { isWeighed } from '@/components/codes/orderedQuantity'
import { add, decimal, round, type Amount } from '@/core/money'
import { randomId } from '@/core/tools'
import type { AwaitOrder } from '@/store/merchant'

export const withSpecifications = 2
export const mostOfOneLine = 999

/** Goods in the cart, not yet ordered. A weighed line has the `price` of `weight` grams. */
export interface CartLine extends Omit<CashierGoods, 'thumb' | 'inventory' | 'limit'> {
  cart_key: string
  thumb?: string
  sku_id?: number
  standard?: string
  goods_count: number
  goods_weight?: number
  attach?: string
  attach_price?: Amount
  attach_ids_list?: number[][]
  /** The order from which it came back into the cart. */
  from?: { id: number }
}

/**
 * The order of a guest of whose goods some came back into the cart. As long as one of them is there, the order stays his, even
 * with nothing left on it.
 */
export const returnedFrom = (lines: readonly CartLine[]) => lines.find(({ from }) => from)?.from

/** The order that held goods join, or from which they came back. */
export const ownIdOf = ({ order_id, goods_list }: AwaitOrder) =>
  order_id || returnedFrom((goods_list ?? []) as CartLine[])?.id

export const withoutOrder = (lines: readonly CartLine[]) => lines.map((line) => ({ ...line, from: undefined }))

export const newKey = () => randomId(16)

export const weighedPrice = (grams: Amount, { price, weight }: { price: Amount; weight?: number }) =>
  decimal(grams)
    .div(weight || 1)
    .times(decimal(price))

/** Add-ons count for each unit, but once on a weighed line. */
export function getCartGoodsSubtotal(line: CartLine): number {
  const addOns = decimal(line.attach_price)
  const amount = isWeighed(line)
    ? weighedPrice(line.goods_weight, line).plus(addOns)
    : decimal(line.price).plus(addOns).times(line.goods_count)
  return amount.round(2).toNumber()
}

export const cartTotal = (lines: readonly CartLine[]) => round(add(...lines.map(getCartGoodsSubtotal)))

export function countByGoods<Line extends { goods_count: number }>(
  lines: readonly Line[],
  goodsOf: (line: Line) => number | undefined,
) {
  const counts: Record<number, number> = {}
  for (const line of lines) counts[goodsOf(line) ?? 0] = (counts[goodsOf(line) ?? 0] ?? 0) + line.goods_count
  return counts
}

/** Puts a line on top, or adds `step` units (or its weight) to the line of the same goods and SKU. */
export function mergeLine(lines: readonly CartLine[], added: CartLine, step: number): CartLine[] {
  const same = lines.find(
    ({ id, sku_id, attach }) => id === added.id && (sku_id || 0) === (added.sku_id || 0) && !attach,
  )
  if (!same) return [added, ...lines]
  const more = isWeighed(added)
    ? { goods_weight: add(same.goods_weight, added.goods_weight) }
    : {
        goods_count: Math.min(mostOfOneLine, add(same.goods_count, step)),
        price: added.price,
        // Once scanned, a piece can be taken out again without the others.
        start_num: Math.min(same.start_num || 1, added.start_num || 1),
        unit_num: Math.min(same.unit_num || 1, added.unit_num || 1),
      }
  return lines.map((line) => (line === same ? { ...line, ...more } : line))
}

/** What stays in the cart after `ordered` went: goods may have been scanned while the order was under way. */
export function linesLeft(lines: readonly CartLine[], ordered: readonly CartLine[]): CartLine[] {
  return lines.flatMap((line) => {
    const sent = ordered.find(({ cart_key }) => cart_key === line.cart_key)
    if (!sent) return line
    const quantity = isWeighed(line) ? 'goods_weight' : 'goods_count'
    const rest = (line[quantity] ?? 0) - (sent[quantity] ?? 0)
    return rest > 0 ? { ...line, [quantity]: rest, from: undefined } : []
  })
}

/** The cart as an order request carries it: one entry of each list a line. */
export function goodsInRequest(lines: readonly CartLine[]) {
  return {
    goods_ids: lines.map(({ id }) => id),
    quantity_list: lines.map((line) => (isWeighed(line) ? 1 : line.goods_count)),
    weight_list: lines.map((line) => (isWeighed(line) ? (line.goods_weight ?? 0) : 0)),
    sku_list: lines.map(({ is_type, sku_id = 0 }) => (is_type === withSpecifications ? sku_id : 0)),
    attach_list: lines.map(({ attach_ids_list = [] }) => attach_ids_list.flat().join(',')),
  } satisfies Partial<CashierOrder>
}
