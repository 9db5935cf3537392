import { PriceReviewStatus, StockLimit } from '@/api/codes/goods'
import type { SkuRow } from '../../specMatrix'

/** What the batch bar writes into every row. Its two prices are decimal text. */
export interface BatchValues {
  price: string
  store_price: string
  inventory?: number
  limit: number
  cost_price?: number
  start_num?: number
  unit_num?: number
  weight?: number
}

export const newBatchValues = (): BatchValues => ({ price: '', store_price: '', limit: 2, start_num: 1, unit_num: 1 })

const highestAmount = 99999999.99

/** The leading digits of a typed amount, with at most two decimals. */
export function cleanBatchAmount(text: string): string {
  const halfWidth = text.normalize('NFKC').replaceAll('。', '.')
  const amount = /^\d+(\.\d{1,2})?/.exec(halfWidth)?.[0] ?? ''
  return Number(amount) > highestAmount ? String(Math.floor(highestAmount)) : amount
}

const optionalColumns = ['inventory', 'cost_price', 'weight', 'limit', 'store_price'] as const

/**
 * Fills all rows. What is empty or 0 is not written, but for a stock of 0: all are sold out. With
 * `byRequest` prices are asked for, not set.
 */
export function batch(rows: SkuRow[], values: BatchValues, byRequest: boolean) {
  const isSoldOut = values.inventory === 0 && values.limit !== StockLimit.unlimited
  const given = optionalColumns
    .filter((column) => Number(values[column]) || (column === 'inventory' && isSoldOut))
    .map((column) => [column, values[column]])
  const columns = { start_num: values.start_num || 1, unit_num: values.unit_num || 1, ...Object.fromEntries(given) }
  for (const row of rows) {
    Object.assign(row, columns)
    if (!Number(values.price)) continue
    if (byRequest)
      row.item = {
        purchase_price: row.purchase_price,
        ...row.item,
        price: values.price,
        status: PriceReviewStatus.pending,
      }
    else row.price = values.price
  }
}
