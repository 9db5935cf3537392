import { toString } from 'qrcode'

const left = [
  '0001101',
  '0011001',
  '0010011',
  '0111101',
  '0100011',
  '0110001',
  '0101111',
  '0111011',
  '0110111',
  '0001011',
]
/** Which digits of the left half are drawn the other way round says the first digit. */
const parities = ['000000', '001011', '001101', '001110', '010011', '011001', '011100', '010101', '010110', '011010']
const inverted = (bars: string) => bars.replace(/./g, (bar) => (bar === '1' ? '0' : '1'))
const mirrored = (bars: string) => [...inverted(bars)].reverse().join('')

/** The bars of an EAN-13 number, "1" for black. The last digit is the check digit, whatever was given. */
function ean13(text: string) {
  const digits = [...text.slice(0, 12)].map(Number)
  const sum = digits.reduce((total, digit, index) => total + digit * (index % 2 ? 3 : 1), 0)
  digits.push((10 - (sum % 10)) % 10)
  const first = digits
    .slice(1, 7)
    .map((digit, index) => (parities[digits[0]!]![index] === '1' ? mirrored(left[digit]!) : left[digit]!))
  return {
    number: digits.join(''),
    bars: `101${first.join('')}01010${digits
      .slice(7)
      .map((digit) => inverted(left[digit]!))
      .join('')}101`,
  }
}

/** A code as a picture; a text that its kind can't hold gives none. */
export async function drawCode(kind: string, text: string): Promise<string> {
  if (kind === 'QRCode') return text ? toString(text, { type: 'svg', margin: 0 }) : ''
  if (!/^\d{12,13}$/.test(text)) return ''
  const { number, bars } = ean13(text)
  const black = [...bars].map((bar, x) => (bar === '1' ? `<rect x="${x}" width="1.02" height="40"/>` : '')).join('')
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 95 50" role="img" aria-label="${number}">${black}<text x="47.5" y="49" font-size="9" text-anchor="middle" textLength="84">${number}</text></svg>`
}
