import { expect, test } from 'vitest'
import { formatPicture, normalizeGradient, parseGradient, parsePicture } from './background'

test.each([
  ['linear-gradient(90deg,rgb(255, 0, 0),#00f)', 90, ['#ff0000', '#00f']],
  ['linear-gradient( 45deg , rgba(0, 0, 0, 0.5), white, #FED000 )', 45, ['rgba(0, 0, 0, 0.5)', 'white', '#FED000']],
])('%s is read, and rewritten in one notation', (text, angle, colors) => {
  expect(parseGradient(text)).toEqual({ angle, colors })
  expect(normalizeGradient(text)).toBe(`linear-gradient(${angle}deg, ${colors.join(', ')})`)
})

test.each([
  '',
  'rgb(1, 2, 3)',
  'linear-gradient(to right, #fff, #000)',
  'linear-gradient(#fff, #000)',
  'linear-gradient(90deg, rgb(1, 2, 3) 0%, #000 80%)',
  'linear-gradient(90deg, #fff)',
  'linear-gradient(90deg, #fff, #000), linear-gradient(0deg, #fff, #000)',
])('"%s" is no gradient to edit and stays as stored', (text) => {
  expect(parseGradient(text)).toBeUndefined()
  expect(normalizeGradient(text)).toBe(text)
})

test.each([
  ['url("https://a.test/b(1).png")', 'https://a.test/b(1).png'],
  ['url(a.png)', 'a.png'],
  ['url("")', ''],
  ['assets/bg.png', 'assets/bg.png'],
  ['rgb(0 0 0 / 50%)', undefined],
  ['#fff', undefined],
])('the picture of %s', (text, address) => {
  expect(parsePicture(text)).toBe(address)
})

test('an address cannot leave its quotes', () => {
  expect(formatPicture('a"), url("b')).toBe('url("a%22), url(%22b")')
})
