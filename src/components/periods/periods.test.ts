/*
 * Checks which typed texts count as a time of day and how they are normalised.
 */
import { expect, test } from 'vitest'
import { parseTimeOfDay } from './periods'

test.each([
  ['9', '09:00'],
  ['930', '09:30'],
  ['2359', '23:59'],
  ['９：５', '09:05'],
  ['09 : 30', '09:30'],
  ['24:00', '23:59'],
  ['2400', '23:59'],
  ['22.30', '22:30'],
  ['22。45', '22:45'],
  ['9点', '09:00'],
  ['9点半', '09:30'],
  ['9时05分', '09:05'],
  ['24:30', undefined],
  ['9:60', undefined],
  ['noon', undefined],
])('"%s" is the time %s', (text, time) => {
  // 9点半 turns into 9:半, then 9:30, and is padded to 09:30.
  expect(parseTimeOfDay(text)).toBe(time)
})
