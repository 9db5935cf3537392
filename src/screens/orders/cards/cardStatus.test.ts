/*
 * Reads the same order codes through both tables of `cardStatus` and compares the filled-in words,
 * so a change to one form that leaks into the other shows up here.
 */
import { expect, it } from 'vitest'
import { cardStatus, type CardStatusView } from './cardStatus'
import type { OrderCodes } from '../shared/status'

const codes = (status: number, delivery_status = 0, delivery_method = 1, types = 1): OrderCodes => ({
  status,
  delivery_status,
  delivery_method,
  types,
})
/**
 * Joins words and next step as "待出餐 | 出餐"; an empty option drops out together with its bar.
 * `param` is not compared, so a wrong target status would pass unnoticed.
 */
const told = ({ status, option }: CardStatusView) => [status, option].filter(Boolean).join(' | ')

it.each<[OrderCodes, string, string]>([
  [codes(1), '待支付', '待支付 | 确认支付'],
  [codes(2), '待接单 | 确认接单', '待接单 | 确认接单'],
  [codes(2, 0, 0, 5), '待使用', '待接单 | 确认接单'],
  [codes(3), '待出餐 | 出餐', '待出餐 | 出餐'],
  [codes(4, 0, 3, 2), '待配送', '待配送'],
  [codes(4, 3), '待配送员取餐', '待配送员取餐'],
  [codes(4, 4), '配送中', '配送中'],
  [codes(4, 7), '配送取消', '配送取消'],
  [codes(4, 9), '第三方配送待接单', '第三方配送待接单'],
  [codes(5, 1, 3, 2), '待用户取餐', '待取餐'],
  [codes(5, 0, 3, 5), '待使用', '待使用'],
  [codes(5, 5), '已送达', '已送达'],
  [codes(5, 4), '', ''],
  [codes(8, 0, 0, 5), '已使用', '已完成'],
  [codes(11, 13), '超时未发单取消', '超时未发单取消'],
  [codes(13), '支付中', '支付中 | 确认支付'],
])('%j reads as %s in the list and %s in the query', (order, list, query) => {
  expect([told(cardStatus.list(order)), told(cardStatus.query(order))]).toEqual([list, query])
})
