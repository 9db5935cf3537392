import { rgbToHex } from './tools'

// Backgrounds are stored as CSS text: a colour, a linear gradient or a picture.

export interface Gradient {
  /** Whole degrees. */
  angle: number
  colors: string[]
}

export const isGradient = (text: string | null | undefined) => /linear-gradient\(.*\)/s.test(text ?? '')

export const formatGradient = ({ angle, colors }: Gradient) => `linear-gradient(${angle}deg, ${colors.join(', ')})`

/** Reads an angle followed by plain colours. Anything else (a direction word, stop positions) gives nothing. */
export function parseGradient(text: string | null | undefined): Gradient | undefined {
  const inner = /^\s*linear-gradient\((.*)\)\s*$/s.exec(text ?? '')?.[1]
  const [angle = '', ...colors] = splitOutsideBrackets(inner ?? '')
  if (!/^-?\d+(\.\d+)?deg$/.test(angle) || colors.length < 2 || !colors.every(isPlainColor)) return undefined
  return { angle: Number.parseInt(angle, 10), colors: colors.map((color) => (isRgb(color) ? rgbToHex(color) : color)) }
}

/** Rewrites a readable gradient in the notation of the controls; any other text stays as stored. */
export function normalizeGradient(text: string): string {
  const gradient = parseGradient(text)
  return gradient ? formatGradient(gradient) : text
}

/** The address of a picture background, which may be empty; nothing for any other background. */
export function parsePicture(text: string | null | undefined): string | undefined {
  if (!text || isGradient(text)) return undefined
  const wrapped = /url\(\s*(["']?)(.*?)\1\s*\)/s.exec(text)
  if (wrapped) return wrapped[2]
  return text.includes('/') && !isPlainColor(text) ? text : undefined
}

export const formatPicture = (address: string) => `url("${address.replace(/["\\\n]/g, encodeURIComponent)}")`

const isPlainColor = (text: string) => /^(#[\da-f]{3,8}|[a-z]+|(rgb|hsl)a?\([^()]*\))$/i.test(text)
const isRgb = (text: string) => /^rgb\(\s*\d+\s*,\s*\d+\s*,\s*\d+\s*\)$/i.test(text)

function splitOutsideBrackets(text: string): string[] {
  const pieces = ['']
  let depth = 0
  for (const sign of text) {
    if (sign === '(') depth++
    if (sign === ')') depth--
    if (sign === ',' && depth === 0) pieces.push('')
    else pieces[pieces.length - 1] += sign
  }
  return pieces.map((piece) => piece.trim())
}
