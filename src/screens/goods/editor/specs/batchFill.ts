import { PriceReviewStatus, StockLimit } from '@/api/codes/goods'
import { decimalText } from '@/core/decimalText'
import type { SkuRow } from '../../specMatrix'

/** What the batch bar writes into every row. Its two prices are decimal text. */
export interface BatchValues {
  price: string
  store_price: string
  inventory?: number
  limit?: number
  cost_price?: number
  start_num?: number
  unit_num?: number
  weight?: number
}

export const newBatchValues = (): BatchValues => ({ price: '', store_price: '' })

const highestAmount = 99999999.99

/** The leading digits of a typed amount, with at most two decimals. */
export function cleanBatchAmount(text: string): string {
  const amount = /^\d+(\.\d{1,2})?/.exec(decimalText(text))?.[0] ?? ''
  return Number(amount) > highestAmount ? String(Math.floor(highestAmount)) : amount
}

/** What is empty or 0 is not written, but for a stock of 0: all are sold out. */
export function givenValues(values: BatchValues): Partial<BatchValues> {
  const isSoldOut = values.inventory === 0 && values.limit !== StockLimit.unlimited
  return Object.fromEntries(
    Object.entries(values).filter(([field, value]) => Number(value) || (field === 'inventory' && isSoldOut)),
  )
}

/** Writes what is given into all rows. With `byRequest` prices are asked for, not set. */
export function batch(rows: SkuRow[], values: BatchValues, byRequest: boolean) {
  const { price, ...columns } = givenValues(values)
  for (const row of rows) {
    Object.assign(row, columns)
    if (!price) continue
    if (byRequest)
      row.item = { purchase_price: row.purchase_price, ...row.item, price, status: PriceReviewStatus.pending }
    else row.price = price
  }
}
