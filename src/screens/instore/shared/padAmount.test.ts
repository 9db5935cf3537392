/*
 * Plays key sequences through editAmount, starting from an empty text, with "<" standing for
 * backspace, and checks the text that results.
 */
import { expect, it } from 'vitest'
import { backspace, editAmount } from './padAmount'

it.each([
  ['05', '5'],
  ['00', '0'],
  ['0.05', '0.05'],
  ['12.345', '12.34'],
  ['1.2.3', '1.23'],
  ['12.<', '1'],
  ['12.3<', '12.'],
  ['<', ''],
])('the keys %s give "%s"', (keys, text) => {
  const pressed = [...keys].map((key) => (key === '<' ? backspace : key === '.' ? key : Number(key)))
  expect(pressed.reduce(editAmount, '')).toBe(text)
})
