import { expect, test } from 'vitest'
import { thresholdProblem } from './scoreTiers'

test.each([
  [[10, 20, 20], '第3段的门槛金额必须大于第2段的值'],
  [[0, 0], '第2段的门槛金额必须大于第1段的值'],
  [[10, undefined, 5], undefined],
])('thresholds %j', (thresholds, problem) =>
  expect(thresholdProblem(thresholds.map((fulfill) => ({ fulfill })))).toBe(problem),
)
