/*
 * Pins the wording of activity lists: tags, subsidies, states and schedules.
 */
import { expect, test } from 'vitest'
import { activityStatus, dateRangeText, periodTexts, subsidyText, typeTagOf, weekdayTexts } from './activityTables'

// Random amounts change the tag of kind 4 only, a distributor replaces the kind's title, and kind
// 16 has no tag.
test.each([
  [{ types: 4, red_activity: { red_money_types: 2 } }, '随机普通红包'],
  [{ types: 5, red_activity: { red_money_types: 2 } }, '首单红包'],
  [{ types: 4, distributor_uid: 7 }, '推广员红包'],
  [{ types: 16 }, undefined],
])('%j is tagged %s', (activity, title) => expect(typeTagOf(activity)?.title).toBe(title))

test.each([
  [9, '2.5元'],
  [4, '2.5%'],
  [13, '阶梯型补贴'],
])('the subsidy of kind %s reads %s', (types, text) =>
  expect(subsidyText({ types, agent_subsidy: 2.5 }, 'agent_subsidy')).toBe(text),
)

// An end at exactly 100 is still running; states 2 and 3 stay whatever the end time says.
test.each([
  [1, 100, 1],
  [1, 99, 2],
  [3, 99, 3],
  [2, 200, 2],
])('state %s that ends at %s counts as %s at 100', (status, end_at, shown) =>
  expect(activityStatus({ status, end_at }, 100)).toBe(shown),
)

// The moments are noon UTC, two days apart, so a time zone some hours off still gives these dates.
test.each([
  [{ start_at: 1798804800, end_at: 1798977600 }, '2027/01/01 ~ 2027/01/03'],
  [{ start_at: 1798804800 }, '2027/01/01 ~ -'],
  [{}, '-'],
])('%j runs %s', (schedule, text) => expect(dateRangeText(schedule)).toBe(text))

test('weekdays and periods count only while they are switched on', () => {
  // The lists stay filled in both halves, so only the switches make the difference.
  const schedule = { week_list: [1, 7], period_at: [{ s: '22:00', e: '02:00' }] }
  expect([...weekdayTexts(schedule), ...periodTexts(schedule)]).toEqual(['整周', '全天'])
  const on = { ...schedule, is_week: 1, is_period: 1 }
  expect([...weekdayTexts(on), ...periodTexts(on)]).toEqual(['周一', '周日', '22:00 - 02:00'])
})
