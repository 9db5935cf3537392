import { multiply, yuan } from '@/core/money'
import { debounce } from '@/core/tools'

export const displayStart = [0x1b, 0x40]
/** Opens the cash box that hangs on the customer display. */
export const displayOpensCashBox = [0x02, 0x4d]

const quietTime = 30

/** Two places, whatever surrounds the number. */
export function formatDisplayAmount(amount: number | string | undefined): string {
  const value = typeof amount === 'number' ? amount : Number.parseFloat(String(amount ?? '').replace(/[^\d.-]/g, ''))
  return yuan(Number.isFinite(value) ? value : 0)
}

export const buildDisplayPriceFrame = (amount?: number | string): number[] => [
  0x1b,
  0x51,
  0x41,
  ...[...formatDisplayAmount(amount)].map((character) => character.charCodeAt(0)),
  0x0d,
]

/** The weight in grams that a scale's text tells; nothing when it tells none. */
export function parseScaleWeight(text: string): number | undefined {
  const labelled = text.includes('WGT')
  // The device may send its line several times in one go.
  const line = labelled ? text : (text.split(/[\r\n]+/).find((one) => /\d/.test(one)) ?? '')
  const weight = labelled ? /\d+(\.\d+)?/.exec(text)?.[0] : /^(\d+\.?\d*|\.\d+)/.exec(line.replace(/[^\d.]/g, ''))?.[0]
  if (!weight) return undefined
  // An empty pan that was weighed with something on it.
  if (/^[^\d]*-\s*\.?\d/.test(line)) return 0
  return multiply(weight, labelled || /kg/i.test(text) ? 1000 : 1)
}

/** Takes the scale's text piece by piece and tells the weight once the scale pauses. */
export function collectScaleText(tell: (grams: number) => void) {
  let text = ''
  const read = debounce(() => {
    const grams = parseScaleWeight(text)
    text = ''
    if (grams !== undefined) tell(grams)
  }, quietTime)
  return (piece: string) => {
    text += piece
    read()
  }
}

export const bytesToHex = (bytes: readonly number[]) =>
  bytes.map((byte) => byte.toString(16).padStart(2, '0')).join(' ')
export const bytesToBase64 = (bytes: readonly number[]) => btoa(String.fromCharCode(...bytes))
