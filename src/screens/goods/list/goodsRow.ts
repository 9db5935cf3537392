import type { GoodsItem } from '@/api/MerchantApi'
import { GoodsSpecMode, SaleStatus, StockLimit } from '@/api/codes/goods'
import type { RecordProblem } from '@/core/record'

/** What was typed or clicked in a row. A field that is present but undefined was emptied. */
export type RowChanges = Partial<GoodsItem>

export const fullStock = 10000

export const isSoldOut = ({ inventory, limit }: GoodsItem) => inventory === 0 && limit !== StockLimit.unlimited

export const hasOneSpec = (goods: GoodsItem) => goods.is_type === GoodsSpecMode.single

/** The whole row as it is sent. An emptied fee is 0: left out, it would keep its stored value. */
export function changedRow(row: GoodsItem, changes: RowChanges): GoodsItem {
  const changed = { ...row, ...changes }
  changed.sort ||= 0
  // A goods that was stored without a price can still be taken off sale, but not put on.
  const mayLackPrice = !('price' in changes) && changes.is_up !== SaleStatus.onSale
  if (!mayLackPrice || (row.price ?? '') !== '') changed.price = Number.parseFloat(String(changed.price))
  if (changed.store_price) changed.store_price = Number.parseFloat(String(changed.store_price))
  for (const field of ['store_price', 'box_fee'] as const) if (field in changes) changed[field] ??= 0
  if ('inventory' in changes) changed.inventory ??= NaN
  // Unlimited stock would keep a sold-out goods on sale.
  if (changes.inventory === 0) changed.limit = StockLimit.counted
  return changed
}

const isBelowZeroOrNoNumber = (value: unknown) => !(Number(value ?? 0) >= 0)

export function rowProblem(
  { price, store_price, inventory, pack_fee }: GoodsItem,
  { title }: RowChanges = {},
): RecordProblem | undefined {
  if (title !== undefined && !title.trim()) return { type: 'error', message: '商品标题不能为空' }
  if ([price, store_price].some(isBelowZeroOrNoNumber)) return { type: 'error', message: '价格不可小于0哦~' }
  if (isBelowZeroOrNoNumber(inventory)) return { type: 'error', message: '库存不可小于0哦~' }
  if (Number(pack_fee) < 0) return { type: 'error', message: '包装费不可小于0哦~' }
  return undefined
}
