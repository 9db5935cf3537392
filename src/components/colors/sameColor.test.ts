/*
 * Checks that colours are compared as the picker writes them, so notation and tiny differences in
 * opacity don't count.
 */
import { expect, it } from 'vitest'
import { isSameColor } from './sameColor'

it.each([
  ['#FFF', 'rgba(255, 255, 255, 1)', true],
  ['transparent', 'rgba(0, 0, 0, 0)', true],
  ['rgba(1, 2, 3, 0.333)', 'rgba(1, 2, 3, 0.33)', true],
  ['', '#000', false],
  ['#ffffff80', '#ffffff', false],
])('"%s" and "%s" are one colour: %s', (one, other, same) => expect(isSameColor(one, other)).toBe(same))

// With `alpha` false, the trailing `80` is ignored.
it('where nothing is see-through, a stored colour counts as the one that is shown', () => {
  expect(isSameColor('#ffffff80', '#ffffff', false)).toBe(true)
})
