/*
 * Checks that visibleText keeps ordinary commands as they are, spells out characters without ink
 * and replaces long gaps by a sign with their count.
 */
import { expect, it } from 'vitest'
import { visibleText } from './visibleText'

it.each([
  ['cd a\n\nls', 'cd a\n\nls'],
  ['echo \u202eab\rc', 'echo \\u{202e}ab\\u{d}c'],
  [`ls${'\n'.repeat(300)}rm x`, 'ls⏎×300rm x'],
  [`ls${'  \n'.repeat(9)}; rm x`, 'ls⏎×9; rm x'],
  [`ls${' '.repeat(2500)}; rm x`, 'ls␣×2500; rm x'],
  [`if a\n${' '.repeat(12)}b`, `if a\n${' '.repeat(12)}b`],
  ['ls\t\t; rm x', 'ls⇥⇥; rm x'],
  ['ls\u3000\u00a0\u2003x', 'ls\\u{3000}\\u{a0}\\u{2003}x'],
  ['ls\ufffc\u{1d159}x', 'ls\\u{fffc}\\u{1d159}x'],
  ['ls\u3164\u2800\ufe0f\u{e0020}\ue000\ud800x', 'ls\\u{3164}\\u{2800}\\u{fe0f}\\u{e0020}\\u{e000}\\u{d800}x'],
])('shows all of %j', (text, shown) => {
  expect(visibleText(text)).toBe(shown)
})

// A pattern that tried the run again from each blank would need time growing with the square of
// its length.
it('takes no time over a long run of blanks', () => {
  expect(visibleText(`ls${' '.repeat(300_000)}x`)).toBe('ls␣×300000x')
})
