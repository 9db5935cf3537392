import { StockLimit } from '@/api/codes/goods'

export interface GoodsStock {
  inventory?: number | null
  limit?: number
}

/** Whoever types a stock wants it counted. An emptied one means nothing while it is unlimited. */
export function enterStock(stock: GoodsStock, inventory: number | null) {
  if (inventory !== null) stock.limit = StockLimit.counted
  stock.inventory = stock.limit === StockLimit.unlimited ? 0 : inventory
}
