import { expect, test } from 'vitest'
import { incomeAmounts } from '../shared/riderSettings'
import { batchBody, batchForm, blankBatch } from './riderBatch'

test.each([
  [['delivery_type'], ['delivery_type', ...incomeAmounts]],
  [['type_fix_money', 'withdraw_fee_max', 'is_tip', 'is_tip'], ['is_tip']],
  [
    ['withdraw_fee_min', 'notify_app_id'],
    ['withdraw_fee_min', 'notify_app_id', 'withdraw_fee_max'],
  ],
])('the keys %j are completed by their groups', (keys, sent) =>
  expect(batchBody({ ...blankBatch(), keys }).keys).toEqual(sent),
)

test.each([
  [0, ['delivery_ids']],
  [3, ['delivery_ids', 'area_ids']],
  [4, ['delivery_ids', 'team_ids']],
])('scope %i carries %j', (select, fields) => {
  const body = batchBody({ ...blankBatch(), select, delivery_ids: [1], area_ids: [2], team_ids: [] })
  expect(Object.keys(body).filter((field) => field.endsWith('_ids'))).toEqual(fields)
})

test('stored picks and a scope that is not offered do not come back', () => {
  const stored = { select: 3, is_default: 2, delivery_ids: [7], area_ids: [1] }
  expect(batchForm(stored, [0, 4])).toMatchObject({ select: 0, is_default: 1, delivery_ids: [], area_ids: [] })
})
