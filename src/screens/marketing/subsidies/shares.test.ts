/*
 * Checks how the shares of a discount are cut, completed, judged and taken over by special
 * merchants. Where a table ends in a boolean, only the presence of a problem is tested, not its
 * wording.
 */
import { expect, test } from 'vitest'
import { cutShare, sharesProblem, startShares, subsidyProblem, withMerchantShare } from './shares'

// Characters go from the end until at most 100 is left: 98765 shrinks over 9876 and 987 to 98, and
// 100.25 over 100.2 to 100.
test.each([
  [150, 15],
  [1000, 100],
  [100.25, 100],
  [98765, 98],
  [99.99, 99.99],
  [undefined, 0],
])('a typed share of %s becomes %s', (typed, share) => expect(cutShare(typed)).toBe(share))

// The merchant's 1 is ignored, as the share is worked out anew: 100 less 31.6 and 34.2.
test('the merchant bears the rest, in decimals', () => {
  expect(withMerchantShare({ platform_subsidy: 31.6, agent_subsidy: 34.2, merchant_subsidy: 1 }).merchant_subsidy).toBe(
    34.2,
  )
  expect(withMerchantShare({})).toEqual({ platform_subsidy: 0, agent_subsidy: 0, merchant_subsidy: 100 })
})

// Sums of 110 and 80 both fail. The last case adds up to 100 and fails for its negative share
// alone.
test.each([
  [60, 30, 10, false],
  [31.6, 34.2, 34.2, false],
  [60, 30, 20, true],
  [50, 20, 10, true],
  [80, 30, -10, true],
])('shares of %s, %s and %s are refused: %s', (platform_subsidy, agent_subsidy, merchant_subsidy, isRefused) =>
  expect(!!sharesProblem({ platform_subsidy, agent_subsidy, merchant_subsidy })).toBe(isRefused),
)

// The -50 doesn't offset the 60, so 60 is compared with 10.
test.each([
  [80, 20, '%', undefined, false],
  [150, 20, '%', undefined, true],
  [3.7, 1.3, '元', 5, false],
  [3.7, '1.31', '元', '5', true],
  [60, -50, '元', 10, true],
  [1, null, '元', undefined, true],
  [0, null, '元', undefined, false],
] as const)('%s and %s %s off %s are too much: %s', (platform_subsidy, agent_subsidy, unit, reduction, isRefused) =>
  expect(!!subsidyProblem({ platform_subsidy, agent_subsidy }, unit, reduction)).toBe(isRefused),
)

// Of 12, the amounts 6 and 2 are 50 and 16.67 per cent. Without a reduction, 60 and 20 are shares
// already.
test.each([
  [undefined, 60, 20],
  [12, 50, 16.67],
])('special merchants start with the shares of a reduction of %s', (reduction, platform, agent) => {
  const subsidies = reduction
    ? { platform_subsidy: 6, agent_subsidy: '2' }
    : { platform_subsidy: 60, agent_subsidy: 20 }
  expect(startShares(subsidies, reduction)).toEqual({ platform, agent })
})
