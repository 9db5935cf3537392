/*
 * Checks the helpers behind the member screens with plain data: the text of a points movement, the
 * lines and tag for handing over an order, and the rules for a level and a recharge rule. The
 * first two run from tables, where a row holds the input and the expected text. The recharge test
 * starts from newRule, so it also covers the empty slots that a new rule begins with.
 */
import { expect, test } from 'vitest'
import type { ScoreLog } from '@/api/MemberApi'
import type { Order } from '@/api/OrderApi'
import { scoreMovement } from './bills/scoreMovement'
import { deliveryTag, handlingLines } from './detail/handling'
import { blankLevel, levelProblem } from './levels/levels'
import { newRule, ruleProblem, ruleToSend } from './recharge/rechargeRules'

// The third row has a positive score while the points fall from 30 to 10, and no plus is expected.
// In the last row a shop has no points of its own, so 15 isn't shown there.
test.each([
  [{ score: 15, before_score: 0, after_score: 15, merchant_score: 3 }, false, '+15'],
  [{ score: -20, before_score: 30, after_score: 10 }, false, '-20'],
  [{ score: 20, before_score: 30, after_score: 10 }, false, '20'],
  [{ score: 15, merchant_score: 3, before_merchant_score: 0, after_merchant_score: 3 }, true, '+3'],
  [{ score: 15 }, true, '0'],
])('points of %o, at a shop: %s', (log, isShop, text) => {
  expect(scoreMovement(log as ScoreLog, isShop).text).toBe(text)
})

/**
 * Local noon in seconds, so the expected "12:00" doesn't depend on the time zone of the machine.
 */
const noon = new Date(2026, 0, 2, 12).getTime() / 1000
test.each([
  [{ types: 1, delivery_method: 1, name: '王', mobile: '1', axn_mobile: '2' }, ['王', '1', '隐私号 2'], '平台配送'],
  [{ types: 2, pick_up_time: noon }, ['取餐时间', '2026-01-02 12:00'], '到店自取'],
  [{ types: 3 }, ['店内'], '店内'],
  [{ types: 3, table: { title: 'A1', type: { title: '小桌' } } }, ['- 小桌', 'A1'], '店内'],
  [{ types: 4, pay_at: noon }, ['当面付', '2026-01-02 12:00'], '当面付'],
  [{ types: 5, pay_at: 0 }, ['套餐'], ''],
])('how %o is handed over', (fields, lines, tag) => {
  // The row's fields come last, so the first row replaces delivery method 3 with 1.
  const order = { delivery_method: 3, ...fields } as Order
  expect([handlingLines(order), deliveryTag(order).tagText]).toEqual([lines, tag])
})

test('only a new level is checked for its rank', () => {
  // Differs from the blank level only by its id, so whether a level is new decides the outcome.
  const shown = [{ ...blankLevel, id: 7 }]
  expect(levelProblem(blankLevel, shown)).toMatchObject({ message: '该用户等级已存在' })
  expect(levelProblem(shown[0]!, shown)).toBeUndefined()
})

test('a rule needs its amount and the counts of its packets', () => {
  const rule = { ...newRule(), balance: 100, send_red: [{ id: 14, num: 1 }] }
  // newRule puts a slot with id 0 into first_send_red; ruleToSend drops it, which leaves the empty
  // list.
  expect(ruleToSend(rule)).toMatchObject({ balance: 100, first_send_red: [] })
  expect(ruleProblem(rule)).toBeUndefined()
  expect(ruleProblem({ ...rule, balance: null as never })).toBe('请输入储值金额')
  // A count of 0 matters here because the packet has an id; a slot with id 0 would be passed over.
  expect(ruleProblem({ ...rule, send_red: [{ id: 14, num: 0 }] })).toBe('请输入红包数量')
})
