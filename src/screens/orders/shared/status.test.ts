/*
 * Pins down how an order is worded: its status with the actions offered, its refund, its
 * settlement, the countdown and the marks on its lines. The status cases are a table of bare code
 * numbers: codes builds an order from them, orderStatus reads it, and offersOf condenses the
 * resulting flags into one text to compare. The countdown cases hand in their own clock, so their
 * results don't depend on when they run.
 */
import { describe, expect, it } from 'vitest'
import { codeTitle } from '@/core/codeTable'
import { clientChannelOrder, clientChannels } from '@/components/codes/clientChannels'
import { deliveryCancelReasons, distributeStates, lineMark } from './codes'
import { payTypes } from '@/components/codes/payTypes'
import {
  deliveryMethod,
  listRefundStatus,
  orderStatus,
  refundStatus,
  settlementOf,
  splitSuccessTitle,
  timeHandler,
  type OrderCodes,
  type OrderStatusView,
} from './status'

const ownWords = { styles: { dining_label: '备货', pick_label: '取货', delivery_label: '', deliverer_label: '骑手' } }
/**
 * The arguments run status, delivery status, delivery method, type, so codes(4, 2, 2) is status 4
 * with delivery status 2 and method 2, and type 1 by default.
 */
const codes = (status: number, delivery_status = 0, delivery_method = 1, types = 1): OrderCodes => ({
  status,
  delivery_status,
  delivery_method,
  types,
})
/**
 * Collects the names of the flags that are exactly true, so texts such as the url never count.
 * Sorting keeps the result independent of the order in which the view declares its flags.
 */
const offersOf = (view: OrderStatusView) =>
  Object.entries(view)
    .filter(([, value]) => value === true)
    .map(([name]) => name)
    .sort()
    .join(' ')

describe('the state of an order in its detail', () => {
  // Each row gives a name, the codes, then the expected status, option, param and offers. The
  // first matching row of the state table wins, so these cases also guard its order: codes(4, 2,
  // 2) must meet the row for method 2 before the general one, or "arrive" would be missing.
  // codes(5, 4) fits no specific row and falls through to the last one, which offers nothing.
  it.each<[string, OrderCodes, string, string, string | number, string]>([
    ['unpaid at a table', codes(1, 0, 0, 3), '待支付', '去收银', '', 'cancel'],
    ['unpaid', codes(1), '待支付', '确认支付', 2, 'cancel'],
    ['paid', codes(2), '待接单', '确认接单', 3, 'cancel'],
    ["accepted, in the shop's words", { ...codes(3), merchant: ownWords }, '待备货', '备货', 4, 'cancel refund'],
    ['waiting for a rider', codes(4, 1), '待配送', '', '', 'cancel forceArrive refund'],
    ["taken by the shop's own rider", codes(4, 2, 2), '配送员已接单', '', '', 'arrive cancel forceArrive refund'],
    [
      'rider at the shop',
      { ...codes(4, 3, 2), merchant: ownWords },
      '待配送取货',
      '',
      '',
      'arrive cancel forceArrive refund',
    ],
    ['on the way', codes(4, 4), '配送中', '', '', 'cancel forceArrive refund refundSource'],
    ['delivery given up', codes(4, 7), '配送取消', '', '', 'cancel refund'],
    ['with an outside team', codes(4, 9), '第三方配送待接单', '', '', 'cancel forceArrive refund'],
    ['face to face', codes(5, 0, 0, 4), '待结算', '', '', 'cancel refund'],
    ['set meal', codes(5, 5, 0, 5), '待使用', '', '', 'cancel refund'],
    ['to be picked up', codes(5, 1, 3, 2), '待取餐', '', '', 'cancel forceArrive pickUp refund'],
    ['there', codes(5, 5), '已送达', '', '', 'receive refund refundSource'],
    ['to be confirmed', codes(5, 6), '待确认收货', '', '', 'afterRefund receive refund refundSource'],
    ['no row for it', codes(5, 4), '', '', '', ''],
    ['completed', codes(8), '已完成', '订单已完成', '', 'afterRefund refund'],
    ['used set meal', codes(8, 0, 0, 5), '已使用', '', '', 'refund'],
    ['refunded set meal', codes(10, 0, 0, 5), '已退款', '订单已取消', '', ''],
    ['never sent out', codes(11, 13), '超时未发单取消', '订单已取消', '', ''],
    ['unknown', codes(7), '', '', '', ''],
  ])('%s', (_, order, status, option, param, offers) => {
    const view = orderStatus(order)
    expect([view.status, view.option, view.param, offersOf(view)]).toEqual([status, option, param, offers])
  })

  // The second argument marks the delivery service. Its rows stand before the general ones for
  // completed orders and leave out refund, so codes(8) keeps afterRefund alone and the set meal
  // keeps nothing.
  it('refunds no completed order of the delivery service', () => {
    expect(offersOf(orderStatus(codes(8), true))).toBe('afterRefund')
    expect(offersOf(orderStatus(codes(8, 0, 0, 5), true))).toBe('')
  })
})

it('words a refund by who looks at it', () => {
  expect(refundStatus({ refund_status: 1 })).toMatchObject({
    title: '退款待审核',
    showButton: true,
    showOrderStatus: false,
  })
  // The same code 1 means something else for the delivery service: its entry is laid over the
  // usual one and replaces the title and both flags.
  expect(refundStatus({ refund_status: 1 }, true)).toMatchObject({
    title: '退款审核通过',
    showButton: false,
    showOrderStatus: true,
  })
  expect(refundStatus({ refund_status: 2 }, true)).toMatchObject({ title: '退款待配送确认', showButton: true })
  // The detail blanks the title of a failed refund but keeps its description, while lists show the
  // title too.
  expect(refundStatus({ refund_status: 3 })).toMatchObject({ title: '', description: '退款失败' })
  expect(listRefundStatus({ refund_status: 3 }).title).toBe('退款失败')
  expect(listRefundStatus({})).toMatchObject({ title: '', showOrderStatus: true })
})

it('tags by code, also by the text of one', () => {
  expect(deliveryMethod('2')).toEqual({ tagText: '店内配送', tagType: 'info' })
  // Undefined parses to NaN, which finds no entry, so the fallback tag is returned.
  expect(deliveryMethod(undefined)).toEqual({ tagText: '', tagType: 'primary' })
  // Code 2 has no settled entry. splitSuccessTitle then falls back to its settled wording, while
  // settlementOf checks first and reports the same code as still to be settled.
  expect(splitSuccessTitle(2)).toBe('已结算')
  expect(settlementOf({ status: 5, is_split_success: 2 })).toEqual({ title: '待结算', settled: false })
  expect(settlementOf({ status: 8, is_split_success: 4 })).toEqual({ title: '已结算(补差)', settled: true })
  // Status 10 lies beyond the range from delivered to closed, so there is no settlement to speak
  // of, whatever the split code.
  expect(settlementOf({ status: 10, is_split_success: 1 })).toBeUndefined()
  expect(codeTitle(payTypes, 5)).toBe('-')
  expect(codeTitle(deliveryCancelReasons, 2010)).toBe('商家出货慢')
  expect(distributeStates()[2]!.title).toBe('推广金冻结中')
  // Integer-like keys come out in ascending order, so equality means that the order list names
  // each channel exactly once.
  expect([...clientChannelOrder].sort((a, b) => a - b)).toEqual(Object.keys(clientChannels).map(Number))
})

describe('the countdown', () => {
  // The extra 400 ms must be floored away: otherwise an order due at this very second would
  // already count as late.
  const now = 1_700_000_000_400
  const at = (seconds: number) => 1_700_000_000 + seconds
  // Minutes are rounded up: 841 seconds give 15, which no longer falls below the limit of 15 and
  // keeps the neutral colour. At 30 seconds late, -0.5 rounds up to zero, yet the sign of the
  // seconds still makes it overdue. An arrival of 0 means not there yet.
  it.each([
    ['half a minute late', at(-30), 0, '超时0分钟', 'danger'],
    ['just now', at(0), 0, '剩余0分钟', 'warning'],
    ['a quarter of an hour, nearly', at(14 * 60 + 1), 0, '剩余15分钟', 'text'],
    ['came early', at(1200), at(0), '提前20分钟送达', 'text'],
    ['came late', at(0), at(300), '超时5分钟送达', 'danger'],
    ['without a time', 0, 0, '', 'text'],
  ])('%s', (_, expected, arrived, time, colour) => {
    const view = timeHandler(expected, arrived, { now })
    expect(view.time).toBe(time)
    expect(view.color).toContain(colour)
  })
})

it.each<[string, Parameters<typeof lineMark>[0], string | undefined]>([
  ['paid', { status: 1 }, undefined],
  ['partly sent back before it was paid', { status: 1, refund_num: 1 }, '已退菜x1'],
  ['partly refunded', { status: 2, refund_num: 3 }, '部分退款x3'],
  ['weighed and partly refunded', { status: 2 }, '部分退款'],
  ['sent back', { status: 5, refund_num: 2 }, '已退菜'],
])('those who pack the goods see that a line was %s', (_name, line, mark) => {
  // A line without a mark yields undefined here, which is what the first case expects.
  expect(lineMark(line)?.title).toBe(mark)
})
