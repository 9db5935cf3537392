/*
 * Checks the way of the days from a stored record to the request body, then the limits on length
 * and rewards. Each form starts from newSignIn and overrides what its case is about.
 */
import { expect, it } from 'vitest'
import { checkLength, loadedSignIn, newDay, newSignIn, rewardProblem, signInBody } from './signInForm'

it('numbers the days anew after one was removed', () => {
  const day = (number: number) => ({ day: number, price: number, score: 0, get: 1 })
  const form = loadedSignIn({ ...newSignIn(), values: { ladder_list: { 3: day(3), 1: day(1), 2: day(2) } } })
  // Days 1 and 3 remain: the last keeps its price of 3 but is sent as day 2.
  form.days.splice(1, 1)
  const body = signInBody(form)
  expect(body.values.ladder_list).toEqual({ 1: day(1), 2: { ...day(3), day: 2 } })
  expect(body).not.toHaveProperty('days')
})

// Both end seconds count, so 1 to 259200 is exactly three days. A missing end isn't judged.
it.each([
  [3 * 86400, false],
  [3 * 86400 - 1, true],
  [undefined, false],
])('three days from second 1 to %s are too short: %s', (end_at, isRefused) => {
  expect(!!checkLength({ ...newSignIn(), start_at: 1, end_at, days: [newDay(), newDay(), newDay()] })).toBe(isRefused)
})

// Saved up, 3 and 3 make 6, which is more than 5. Counted singly, each 3 passes.
it.each([
  ['saved up until it is claimed', 1, [1, 1], 2, true],
  ['each handed out on its day', 1, [2, 2], 2, false],
  ['each handed out by itself', 2, [1, 1], 2, false],
  ['without a threshold', 1, [1, 1], 1, false],
])('two rewards of 3 and an order of 5, %s', (_case, sign_in_type, claims, requirement, isRefused) => {
  const days = claims.map((get) => ({ ...newDay(), price: 3, get }))
  const form = { ...newSignIn(), requirement, days, values: { sign_in_type, requirement_money: 5 } }
  expect(!!rewardProblem(form)).toBe(isRefused)
})
