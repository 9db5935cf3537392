/*
 * Explains the figures of a statistics row: `breakdownOf` gives the parts behind a figure, and
 * `isUnsettled` compares an income with its counterpart. Both take the row and the figure's key
 * and change nothing.
 */
import { OrderType } from '@/api/codes/order'
import type { Fact } from '@/components/cells/HoverCard.vue'
import { add, yuan } from '@/core/money'
import { figureOf, figureTitles, type Figure, type FigureRow } from './figures'

/** The lines of a figure's hover card; nothing for a figure without one. */
export function breakdownOf(row: FigureRow, key: Figure, isStaff: boolean): Fact[] | undefined {
  const amounts = (...parts: Figure[]) =>
    parts.map((part): Fact => [figureTitles[part], `￥${yuan(figureOf(row, part))}`])
  switch (key) {
    case 'delivery_platform_fee':
      return [
        ...amounts('delivery_platform_fee_in', 'delivery_platform_fee_ex'),
        ['平台配送单量', add(row.delivery_sys)],
      ]
    case 'delivery_merchant_fee':
      return [
        ...amounts('delivery_merchant_fee_in', 'delivery_merchant_fee_ex'),
        ...(isStaff ? amounts('delivery_merchant_get_fee') : []),
        ['聚合配送单量', add(row.delivery_team)],
      ]
    case 'attach_fee':
      return [
        ['订单附加服务费', `￥${yuan(row.attach_merchant_fee)}`],
        ['配送附加服务费', `￥${yuan(row.attach_delivery_fee)}`],
      ]
    case 'order_num':
      // A labelled row gets the delivery split only for takeout. The empty list, unlike undefined,
      // still marks the figure as one with a breakdown.
      if (row.label && row.order_types !== OrderType.takeout) return []
      return [
        ['平台配送', add(row.delivery_sys)],
        ['聚合配送', add(row.delivery_team)],
        ['商户自配送', add(row.delivery_merchant)],
        ['自取单', add(row.delivery_member)],
      ]
    default:
      return undefined
  }
}

/** Whether a figure disagrees with the one that it should match once the day is settled. */
export function isUnsettled(row: FigureRow, key: Figure) {
  if (key === 'merchant_same_day_income') return add(row.merchant_same_day_income) !== add(row.merchant_success_income)
  // `merchant_price` stands in only where `merchant_income` is null or undefined, not where it is
  // 0. The fee is added back before comparing: 95 received plus a fee of 5 matches an income of
  // 100.
  const income = row.merchant_income ?? row.merchant_price
  return key === 'merchant_success_income' && add(row.merchant_success_income, row.rec_fee) !== add(income)
}
