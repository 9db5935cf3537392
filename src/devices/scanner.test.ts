/*
 * Checks how timed key presses become scanned codes, and how the text of such a code is taken
 * apart. The helper plays bursts of keys on a clock of its own, so the gaps are exact and no case
 * has to wait. The tables after it feed finished texts straight to the two readers, without any
 * keys.
 */
import { describe, expect, it } from 'vitest'
import { createScanCapture, readMemberCode, readOrderCode } from './scanner'

/** What comes of these keys. Each text has the time before its first key; a scanner types the others 10 ms apart. */
function scan(...bursts: [text: string, pause: number][]) {
  // One capture serves all bursts of a case, so what an early burst leaves behind affects the
  // next.
  const press = createScanCapture()
  let now = 1000
  return bursts
    .flatMap(([text, pause]) =>
      (/^[A-Z]\w+$/.test(text) ? [text] : [...text]).map((key, index) => {
        now += index ? 10 : pause
        return press({
          key,
          keyCode: key === 'Enter' ? 13 : key === 'ArrowUp' ? 38 : key.toUpperCase().charCodeAt(0),
          metaKey: false,
          timeStamp: now,
        })
      }),
    )
    .filter((code) => code !== undefined)
}

describe('a scanner among other keys', () => {
  // The limits are 96 ms between keys and 30 ms before Enter. An Enter after 31 ms is thus too
  // late to end "ab" but soon enough to be added as text, and the next Enter, 10 ms later,
  // completes "abEnter".
  it.each<[string, [string, number][], string[]]>([
    [
      'the first code',
      [
        ['code=12', 10],
        ['Enter', 30],
      ],
      ['code=12'],
    ],
    [
      'one code after the other',
      [
        ['a1', 10],
        ['Enter', 5],
        ['b2', 900],
        ['Enter', 5],
      ],
      ['a1', 'b2'],
    ],
    [
      'typing by hand',
      [
        ['a', 200],
        ['b', 200],
        ['c', 200],
        ['Enter', 200],
      ],
      [],
    ],
    [
      'a code after a stray key keeps its first character',
      [
        ['x', 10],
        ['123456', 500],
        ['Enter', 10],
      ],
      ['123456'],
    ],
    [
      'Shift for capital letters',
      [
        ['a', 10],
        ['Shift', 10],
        ['B', 10],
        ['Shift', 10],
        ['Enter', 10],
      ],
      ['aB'],
    ],
    [
      'arrows change nothing',
      [
        ['a', 10],
        ['ArrowUp', 10],
        ['b', 10],
        ['Enter', 10],
      ],
      ['ab'],
    ],
    [
      'a late Enter belongs to the text',
      [
        ['ab', 10],
        ['Enter', 31],
        ['Enter', 10],
      ],
      ['abEnter'],
    ],
    [
      'an Enter alone',
      [
        ['Enter', 500],
        ['Enter', 500],
      ],
      [],
    ],
  ])('%s', (_, keys, codes) => expect(scan(...keys)).toEqual(codes))
})

// A plus sign becomes a space before the escapes are decoded, so %2B survives as a real plus. Of a
// repeated name the last value counts.
it.each([
  ['https://m.example.com/?order_number=20260101&code=77', { order_number: '20260101', code: '77' }],
  ['PICK_UP_CODE=a+b%2Bc', { code: 'a b+c' }],
  ['code=1&code=2&x=3', { code: '2' }],
  ['order_number=&code=5', { order_number: '', code: '5' }],
  ['123456', {}],
  ['code=%E0%A4%A', undefined],
])('reads %s', (scanned, parts) => expect(readOrderCode(scanned)).toEqual(parts))

// A bare code is 02 and 16 more digits; 17 or 19 digits in all give nothing.
it.each([
  ['021234567890123456', '021234567890123456'],
  ['02123456789012345', undefined],
  ['0212345678901234567', undefined],
  ['https://m.example.com/?MEMBER_CODE=a+b%2Bc&x=1', 'a b+c'],
  ['member_code=%E0%A4%A', '%E0%A4%A'],
  ['member_code=&x=1', undefined],
])('reads the member code of %s', (scanned, code) => expect(readMemberCode(scanned)).toBe(code))
