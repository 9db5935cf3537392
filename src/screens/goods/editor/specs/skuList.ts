import type { GoodsSku } from '@/api/MerchantApi'
import { PriceReviewStatus, StockLimit } from '@/api/codes/goods'
import type { Amount } from '@/core/money'
import { valuesOfRow, type SkuRow, type SpecMatrix } from '../../specMatrix'

/** Who sets the prices: an ordinary merchant, the platform for a supply merchant, or a supply merchant by request. */
export type PriceMode = 'own' | 'reviewer' | 'request'

export const highestStock = 99999999
export const weightMissing = '称重商品请填写重量信息'
const priceMissing = '价格需大于0哦~'

const arePositive = (...amounts: Amount[]) => amounts.every((amount) => Number(amount) > 0)

function amountProblem({ price, purchase_price, item, start_num, unit_num }: SkuRow, priceMode: PriceMode) {
  if (priceMode === 'own' && !arePositive(price)) return priceMissing
  if ((start_num ?? 1) < 1 || (unit_num ?? 1) < 1) return '起售/步长不允许小于1哦~'
  if (priceMode === 'reviewer' && !arePositive(price, purchase_price)) return priceMissing
  if (
    priceMode === 'request' &&
    item?.status === PriceReviewStatus.pending &&
    !arePositive(item.price, item.purchase_price)
  )
    return priceMissing
  return undefined
}

/** How many combinations are sold out, as every new one is until it gets a stock. */
export const countSoldOut = (rows: SkuRow[]) =>
  rows.filter(({ inventory, limit }) => limit !== StockLimit.unlimited && !(Number(inventory) > 0)).length

/** The first reason why the table can't be saved, with the row to show when the fault lies in one. */
export function matrixProblem(
  { attrList, tableData }: SpecMatrix,
  priceMode: PriceMode,
  byWeight: boolean,
): { message: string; row?: number } | undefined {
  if (!tableData.length) return { message: '请填写多规格相关配置，或选择单规格' }
  for (const [row, typed] of tableData.entries()) {
    if (byWeight && !Number(typed.weight)) return { message: weightMissing, row }
    for (const [specIndex, value] of valuesOfRow(attrList, row).entries()) {
      if (!attrList[specIndex]!.title) return { message: '请完善填写规格内容' }
      if (!value.title) return { message: '请完善规格值内容' }
      const message = amountProblem(typed, priceMode)
      if (message) return { message, row }
    }
  }
  return undefined
}

/** The combinations of a table, with the goods' own price (the lowest) and stock (the sum). */
export function buildSkuList({ attrList, tableData }: SpecMatrix) {
  let price = tableData[0]?.price
  let stock = 0
  const skuList = tableData.map((row, index): GoodsSku => {
    row.inventory = Math.min(Number(row.inventory) || 0, highestStock)
    stock += row.inventory
    if (Number(row.price) < Number(price)) price = row.price
    const ids = valuesOfRow(attrList, index).map(({ id }) => id)
    return { ids, ...row, start_num: row.start_num || 1, unit_num: row.unit_num || 1 }
  })
  return { skuList, price, inventory: Math.min(stock, highestStock) }
}
