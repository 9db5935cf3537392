/*
 * Pins the delivery order rules and the export columns on hand-made orders. Each case changes a
 * few fields of one base order, so the outcome can be traced to those fields. Times are set around
 * one fixed moment, which keeps the late marks independent of the clock.
 */
import { expect, test } from 'vitest'
import type { DeliveryOrder } from '@/api/DeliveryApi'
import { channelTags, incomeOf, keywordProblem, lateMark, maySendBySorvina, mayTransfer } from './deliveryOrderRules'
import { exportColumns } from './exportColumns'

/**
 * The cast lets a case leave out fields that the rule under test can do without.
 */
const order = (fields: object) => ({ status: 2, refund_status: 0, fee: 4.5, ...fields }) as DeliveryOrder
const now = 1_800_000_000

// The last row makes scheduled_time 0, which counts as no due time, so even an open order gets no
// mark.
test.each([
  [2, 850, ''],
  [2, 839, 'is-nearly-late'],
  [4, -30, 'is-late'],
  [5, -30, ''],
  [1, -now, ''],
])('state %i, due in %i seconds, is marked "%s"', (status, left, mark) => {
  // scheduled_time counts seconds while lateMark takes milliseconds, hence the factor of 1000.
  expect(lateMark(order({ status, scheduled_time: now + left }), now * 1000)).toBe(mark)
})

// The team_id abc passes because the call names only merchant_number as numeric.
test.each([
  [{ order_number: '1'.repeat(23) }, undefined],
  [{ order_number: '1'.repeat(24) }, '请输入正确的订单号'],
  [{ merchant_number: 'abc' }, { message: '请输入数字', type: 'error' }],
  [{ merchant_number: '12a' }, undefined],
  [{ merchant_number: '' }, undefined],
  [{ team_id: 'abc' }, undefined],
])('the keyword %j', (query, problem) => {
  expect(keywordProblem(query, ['merchant_number'])).toEqual(problem)
})

test('only a carried order without a refund is handed on, and only a waiting one of Sorvina is sent again', () => {
  expect([1, 2, 4, 9].map((status) => mayTransfer(order({ status })))).toEqual([false, true, true, false])
  expect(mayTransfer(order({ refund_status: 3 }))).toBe(false)
  const sorvina = { status: 9, team_order_id: 'Q1', team: { types: 10 } }
  // The unchanged order passes; each further case breaks one condition.
  const changes = [{}, { status: 2 }, { team_order_id: 'T1' }, { team: undefined }]
  expect(changes.map((change) => maySendBySorvina(order({ ...sorvina, ...change })))).toEqual([
    true,
    false,
    false,
    false,
  ])
})

test('a channel is coloured by its name and by its code', () => {
  const titles = (fields: object) => channelTags(order({ channel_desc: '京东', ...fields })).map((tag) => tag?.title)
  expect(titles({ shop_type: 2, channel: 119 })).toEqual(['京东'])
  // Name and code disagree here, so both entries are tagged, the name's first.
  expect(titles({ shop_type: 2, channel: 103 })).toEqual(['京东', '其他'])
  expect(titles({ shop_type: 1, channel: 3 })).toEqual([])
})

test.each([
  [{}, '￥4.50', ['(订单打赏￥2.00)', '(附加服务￥1.00)', '(商户支出￥3.00)']],
  [{ inBox: true }, '￥4.50', ['(订单打赏￥2.00)', '(附加服务￥1.00)']],
  [{ forShop: true }, '￥6.00', ['(订单打赏￥2.00)']],
])('the income as seen with %j', (viewer, amount, extras) => {
  // The member tip of 0.00 is a non-empty text but equals zero as a decimal, so its line is left
  // out.
  const paidByShop = order({
    pay_type: 3,
    tip: { attach_tip: '2', tip_member_deliverer: '0.00' },
    attach: { attach_fee: 1 },
    merchant: { merchant_fee: 6 },
    order_detail: { merchant_delivery_method: 1, merchant_fee: 3 },
  })
  expect(incomeOf(paidByShop, viewer)).toEqual({ amount, extras })
})

test('a refunded order is exported without its time text, except from a box', () => {
  // Arriving 30 seconds late still reads as 0 minutes, and 1250 metres round to 1.3km.
  const refunded = order({ refund_status: 2, scheduled_time: now, arrive_at: now + 30, distance: 1250 })
  const cells = (inBox: boolean) =>
    Object.fromEntries(
      exportColumns(inBox).map(([title, cell]) => [title, typeof cell === 'function' ? cell(refunded, 0) : cell]),
    )
  expect(cells(false)).toMatchObject({ 状态: '退款待配送确认', '提前/超时': '-', 配送员ID: '-', 配送距离: '1.3km' })
  expect(cells(true)['提前/超时']).toBe('超时0分钟送达')
  // A box drops three of the columns, so 20 become 17.
  expect([exportColumns(false).length, exportColumns(true).length]).toEqual([20, 17])
})
