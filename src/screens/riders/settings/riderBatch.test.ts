import { expect, test } from 'vitest'
import { incomeAmounts } from './riderSettings'
import { batchBody, blankBatch, noRiders, riderReminder } from './riderBatch'

test.each([
  [['delivery_type'], ['delivery_type', ...incomeAmounts]],
  [['type_fix_money', 'withdraw_fee_max', 'is_tip', 'is_tip'], ['is_tip']],
  [
    ['withdraw_fee_min', 'notify_app_id'],
    ['withdraw_fee_min', 'notify_app_id', 'withdraw_fee_max'],
  ],
])('the keys %j are completed by their groups', (keys, sent) =>
  expect(batchBody({ ...blankBatch(), keys }, noRiders()).keys).toEqual(sent),
)

test.each([
  [0, { delivery_ids: [1] }],
  [3, { delivery_ids: [1], area_ids: [2] }],
  [4, { delivery_ids: [1], team_ids: [3] }],
])('scope %i carries only its own picks, and none of an earlier save', (select, picks) => {
  const stored = { ...blankBatch(), select: 3, area_ids: [9], team_ids: [9] }
  const { delivery_ids, area_ids, team_ids } = batchBody(stored, {
    select,
    delivery_ids: [1],
    area_ids: [2],
    team_ids: [3],
  })
  expect({ delivery_ids, area_ids, team_ids }).toEqual({ area_ids: undefined, team_ids: undefined, ...picks })
})

test.each([
  [[], {}, '尚未勾选要同步的设置'],
  [['is_tip'], {}, '尚未选择骑手'],
  [['is_tip'], { select: 3, team_ids: [1] }, '尚未选择区域'],
  [['is_tip'], { select: 4, delivery_ids: [1] }, undefined],
])('what a batch of %j for %j still lacks', (keys, reach, reminder) =>
  expect(riderReminder({ ...blankBatch(), keys }, { ...noRiders(), ...reach })).toBe(reminder),
)
