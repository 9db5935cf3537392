import type { OrderGoodsLine } from '@/api/OrderApi'
import { add, divide, multiply, round, subtract } from '@/core/money'

/**
 * What is left of a line, at its price; its count is net of what went back. With a discount, less money was returned than that
 * was worth.
 */
export const orderedAmount = ({ total_price, refund_price, refund_num, goods_count }: OrderGoodsLine) =>
  refund_num
    ? round(divide(multiply(total_price, goods_count), add(goods_count, refund_num)))
    : round(subtract(total_price, refund_price))
