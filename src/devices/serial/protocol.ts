import { multiply, yuan } from '@/core/money'
import { debounce } from '@/core/tools'

export const displayStart = [0x1b, 0x40]
/** Opens the cash box that hangs on the customer display. */
export const displayOpensCashBox = [0x02, 0x4d]

const quietTime = 30
/** How often a scale that never pauses is read, and how many of its lines are kept. */
const streamInterval = 200
const keptLines = 10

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

const lineEnd = /[\r\n]+/

/** The newest reading in a text of several lines. An unfinished last line counts only when there is no other. */
function newestReading(text: string): string {
  const lines = text.split(lineEnd)
  const unfinished = lines.pop()!
  // Some scales send prices on further lines, so a line that is marked as a weight goes first.
  const marker = [/WGT.*\d/, /\d.*kg/i].find((one) => one.test(text)) ?? /\d/
  return lines.filter((line) => marker.test(line)).at(-1) ?? unfinished
}

/** The weight in grams in a scale's text, if it has one. */
export function parseScaleWeight(text: string): number | undefined {
  const labelled = text.includes('WGT')
  const line = newestReading(text)
  const weight = labelled ? /\d+(\.\d+)?/.exec(line)?.[0] : /^(\d+\.?\d*|\.\d+)/.exec(line.replace(/[^\d.]/g, ''))?.[0]
  if (!weight) return undefined
  // A negative weight: the scale was zeroed with something on it.
  if (/^[^\d]*-\s*\.?\d/.test(line)) return 0
  return multiply(weight, labelled || /kg/i.test(text) ? 1000 : 1)
}

/** Collects the scale's text and reports the weight when the scale pauses, or at intervals if it never does. */
export function collectScaleText(report: (grams: number) => void) {
  let text = ''
  let unreadSince = 0

  function read(lines: string) {
    const grams = parseScaleWeight(lines)
    if (grams !== undefined) report(grams)
  }
  const readAfterPause = debounce(() => {
    read(text)
    text = ''
  }, quietTime)

  return (piece: string) => {
    if (!text) unreadSince = Date.now()
    text += piece
    readAfterPause()
    if (Date.now() - unreadSince < streamInterval) return
    unreadSince = Date.now()
    const lines = text.split(lineEnd).slice(-keptLines)
    text = lines.join('\n')
    read(`${lines.slice(0, -1).join('\n')}\n`)
  }
}

export const bytesToHex = (bytes: readonly number[]) =>
  bytes.map((byte) => byte.toString(16).padStart(2, '0')).join(' ')
export const bytesToBase64 = (bytes: readonly number[]) => btoa(String.fromCharCode(...bytes))
