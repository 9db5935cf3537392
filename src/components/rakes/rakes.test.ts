import { expect, test } from 'vitest'
import { areaRakes, hasLadderGap, rakeFigures, shopRakes } from './rakeSchemes'
import { blankFurtherRakes, ladderProblem } from './shopCommissions'

test.each([
  ['zeros are values', { rake_method: 2, rake_balance: [{ price: 0, percent: 0 }] }, false],
  [
    'an empty price',
    {
      rake_method: 2,
      rake_balance: [
        { price: 9, percent: 1 },
        { price: null, percent: 2 },
      ],
    },
    true,
  ],
  ['an empty percentage', { rake_method: 2, rake_balance: [{ price: 9, percent: '' }] }, true],
  ['no steps', { rake_method: 2, rake_balance: null }, true],
  ['another method', { rake_method: 1, rake_balance: [{ price: null, percent: null }] }, false],
])('a ladder with %s', (_name, rake, hasGap) => {
  expect(hasLadderGap(shopRakes.takeout, rake)).toBe(hasGap)
})

test('each family is checked under its own field names', () => {
  expect(hasLadderGap(areaRakes.takeout, { rake_type: 2, ladder_list: [{ price: 5, percent: 1 }] })).toBe(false)
  expect(hasLadderGap(areaRakes.takeout, { rake_type: 2, rake_balance: [{ price: 5, percent: 1 }] })).toBe(true)
  const account = { rake_type: 2, rake_balance: [] }
  expect(ladderProblem(account, blankFurtherRakes(), 'rake_type')).toBeDefined()
  expect(ladderProblem({ rake_method: 1 }, blankFurtherRakes())).toBeUndefined()
  expect(ladderProblem({ rake_method: 1 }, { store_rake: { rake_method: 2 } })).toBeDefined()
})

test('a commission in words says where it has no bound', () => {
  const rake = { rake_method: 3, rake_percent_types: [1], rake_percent: '8.00', rake_min: 0.5, rake_max: 0 }
  expect(rakeFigures(shopRakes.takeout, rake)).toEqual(['百分比抽成', '商品', '8%', '至低抽成 0.5元', '至高抽成不限'])
})
