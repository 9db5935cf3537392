import { expect, test } from 'vitest'
import { areaFigureProblem, areaLadderProblem } from './areaLadders'

test.each([
  ['a method chosen without its figure', { rake_type: 4 }, { rake_type: 1, rake_fix: 2 }, true],
  ['an emptied figure', { rake_type: 1, rake_fix: '' }, { rake_type: 1, rake_fix: 2 }, true],
  ['a new area with a method alone', { store_rake: { rake_type: 1 } }, undefined, true],
  ['a new area without a method', { store_rake: {} }, undefined, false],
  ['a figure that was never stored', { rake_type: 1 }, { rake_type: 1 }, false],
  ['an emptied SCRM fee', { scrm_rake: { merchant_fix: '' } }, { scrm_rake: { merchant_fix: 99 } }, true],
  ['an SCRM fee that was never stored', { scrm_rake: { cycle: 30 } }, { scrm_rake: { cycle: 30 } }, false],
  ['nothing to take', { rake_type: 3, rake_agent_percent: 0 }, { rake_type: 1 }, false],
])('the commission of an area with %s', (_name, rakes, stored, isRefused) => {
  expect(!!areaFigureProblem(rakes, stored)).toBe(isRefused)
})

const ladder = (...prices: number[]) => ({ rake_type: 2, ladder_list: prices.map((price) => ({ price, percent: 1 })) })
test.each([
  ['rises', { store_rake: ladder(9, 20, 100) }, undefined, false],
  ['falls', { store_rake: ladder(20, 9) }, { store_rake: ladder(9, 20) }, true],
  ['stands still', ladder(9, 9), undefined, true],
  ['is stored so', ladder(20, 9), ladder(20, 9), false],
  ['was not in use so far', ladder(20, 9), { ...ladder(20, 9), rake_type: 1 }, true],
])('a ladder that %s', (_name, rakes, stored, isRefused) => {
  expect(!!areaLadderProblem(rakes, stored)).toBe(isRefused)
})
