/*
 * Checks how a scale's text becomes grams and how an amount becomes the bytes for the display.
 * Tables pair inputs with results, and no port is involved. Only the collector depends on time, so
 * its test moves a fake clock.
 */
import { expect, it, vi } from 'vitest'
import { buildDisplayPriceFrame, bytesToHex, collectScaleText, formatDisplayAmount, parseScaleWeight } from './protocol'

it.each([
  ['ST,GS,+  1.250kg\r\n', 1250],
  ['1.001KG', 1001],
  ['350', 350],
  ['ST,NT WGT: 0.750 P: 12.00', 750],
  ['wgt 350', 350],
  ['350\r\n350\r\n351\r\n', 351],
  ['0.350kg\r\n0.400kg\r\n0.4', 400],
  ['WGT 0.350\r\nP 12.00\r\nWGT 0.400\r\nP 12.00\r\n', 400],
  ['US,GS,-0.200kg', 0],
  ['ST-GS -  0.200kg', 0],
  ['ST-GS 0.200kg', 200],
  ['WGT - 1.5', 0],
  ['WGT', undefined],
  ['---.---', undefined],
])('the scale says %j: %s grams', (text, grams) => expect(parseScaleWeight(text)).toBe(grams))

it.each([
  [12.5, '12.50'],
  ['￥12.5 ', '12.50'],
  [undefined, '0.00'],
  [-3, '-3.00'],
  [1.005, '1.01'],
  ['-', '0.00'],
  [Infinity, '0.00'],
])('%s stands on the display as %s', (amount, shown) => expect(formatDisplayAmount(amount)).toBe(shown))

it('an amount travels as ESC Q A, its digits and a carriage return', () => {
  expect(bytesToHex(buildDisplayPriceFrame(12.5))).toBe('1b 51 41 31 32 2e 35 30 0d')
})

it('a scale that never pauses gives its newest whole line', () => {
  vi.useFakeTimers()
  const weights: number[] = []
  const collect = collectScaleText((grams) => weights.push(grams))
  collect('0.')
  // Pieces come every 10 ms, so the pause of 30 ms never occurs and the interval of 200 ms takes
  // over: at 200 ms the newest whole line says 120, at 400 ms 140. The 150 of 500 ms is read once
  // the pause comes.
  for (let grams = 101; grams <= 150; grams++) {
    vi.advanceTimersByTime(10)
    collect(`${grams}kg\r\n0.`)
  }
  expect(weights).toEqual([120, 140])
  vi.advanceTimersByTime(30)
  expect(weights.at(-1)).toBe(150)
  vi.useRealTimers()
})
