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
  ['24:30', undefined],
  ['9:60', undefined],
  ['noon', undefined],
])('"%s" is the time %s', (text, time) => {
  expect(parseTimeOfDay(text)).toBe(time)
})
