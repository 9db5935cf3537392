/*
 * Checks that a sort number is refused only for an entry without an id, with text and numbers
 * compared as whole numbers.
 */
import { expect, test } from 'vitest'
import { checkLevelExist } from './pageEntries'

const listed = [1, '2', null].map((sort, index) => ({ id: index + 1, sort, status: 1 }))

test.each([
  [0, 1, true],
  [0, '02', true],
  [0, 3, false],
  [0, null, false],
  [1, 2, false],
])('entry %i with the sort number %s is refused: %s', (id, sort, isRefused) => {
  expect(!!checkLevelExist({ id, sort, status: 0 }, listed)).toBe(isRefused)
})
