/*
 * Pins that a threshold must exceed the one directly before it, equal ones being refused. A gap
 * breaks the chain: 10, empty, 5 passes.
 */
import { expect, test } from 'vitest'
import { thresholdProblem } from './scoreTiers'

test.each([
  [
    [10, 20, 20],
    [undefined, undefined, '第3段的门槛金额必须大于第2段的值'],
  ],
  [
    [0, 0],
    [undefined, '第2段的门槛金额必须大于第1段的值'],
  ],
  [
    [10, undefined, 5],
    [undefined, undefined, undefined],
  ],
])('thresholds %j', (thresholds, problems) => {
  const tiers = thresholds.map((fulfill) => ({ fulfill }))
  expect(tiers.map((_tier, place) => thresholdProblem(tiers, place))).toEqual(problems)
})
