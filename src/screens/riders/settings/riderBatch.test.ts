/*
 * Checks whom a batch change reaches: which choices are incomplete, when overwriting needs a
 * confirmation, and which picks are sent.
 */
import { expect, test } from 'vitest'
import { riderReach } from './riderBatch'

// Scope 3 with nothing but teams is still incomplete, since a scope accepts only its own picks or
// picked riders.
test.each([
  [{ select: 0 }, '请选择骑手', undefined],
  [{ select: 0, delivery_ids: [1] }, undefined, undefined],
  [{ select: 3, team_ids: [1] }, '请选择区域', undefined],
  [{ select: 4, team_ids: [1] }, undefined, '所选1个团队的骑手单独设置过的内容将被覆盖，确认提交吗？'],
  // Picked riders are reached with every scope.
  [{ select: 4, delivery_ids: [1] }, undefined, undefined],
])('riders of %j', (choice, problem, question) =>
  expect([riderReach.problem(choice), riderReach.question(choice)]).toEqual([problem, question]),
)

// The key lists are compared in order, so `select` has to come first.
test('picked riders travel with every scope, areas and teams only with their own', () => {
  const picks = { delivery_ids: [1], area_ids: [2], team_ids: [3] }
  expect([0, 3, 4].map((select) => Object.keys(riderReach.body({ select, ...picks })))).toEqual([
    ['select', 'delivery_ids'],
    ['select', 'delivery_ids', 'area_ids'],
    ['select', 'delivery_ids', 'team_ids'],
  ])
})
