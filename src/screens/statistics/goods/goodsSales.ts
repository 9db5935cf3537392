/*
 * Works out the stock text and the percentages of the goods ranking, and describes the columns of
 * its export. The columns use `stockOf` and `shares` themselves, so a change to either reaches the
 * exported file.
 */
import type { GoodsSalesStatisticRow, GoodsSalesTotals } from '@/api/OrderApi'
import { amountToCell, type Column } from '@/core/export'
import type { Amount } from '@/core/money'
import { percentOf } from '../percent'

const severalSpecifications = 2
const unlimitedStock = 2

/**
 * Several specifications are tested first, so such goods never show a single stock figure, even if
 * they are unlimited. Without goods the result is undefined.
 */
export function stockOf({ goods }: Partial<GoodsSalesStatisticRow>) {
  if (goods?.is_type === severalSpecifications) return '多规格'
  return goods?.limit === unlimitedStock ? '不限库存' : goods?.inventory
}

/** Each share is of the whole ranking's totals, the return rate too. While they aren't known, no share is. */
export function shares(row: GoodsSalesStatisticRow, totals: GoodsSalesTotals | undefined, zero?: string) {
  const shareOf = (part: Amount, whole: Amount) => (totals ? percentOf(part, whole, zero) : '-')
  return {
    money: shareOf(row.sales_money, totals?.money),
    units: shareOf(row.sales_num, totals?.total),
    returns: shareOf(row.refund_num, totals?.total),
  }
}

/**
 * The rank is the row's position, so rows must be passed in the ranking's order. `totals` should
 * be known by then, or the three shares are exported as '-'.
 */
export const exportColumns = (totals: GoodsSalesTotals | undefined, zero: string): Column<GoodsSalesStatisticRow>[] => [
  ['排名', (_row, index) => index + 1],
  ['商户名称', (row) => row.merchant?.title],
  ['商品名称', (row) => row.goods?.title],
  ['当前库存', stockOf],
  ['销售额', (row) => amountToCell(row.sales_money)],
  ['销售量', 'sales_num'],
  ['退货量', 'refund_num'],
  ['退货金额', (row) => amountToCell(row.refund_money)],
  ['销售额占比', (row) => shares(row, totals, zero).money],
  ['销售量占比', (row) => shares(row, totals, zero).units],
  ['退货率', (row) => shares(row, totals, zero).returns],
]
