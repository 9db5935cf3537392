/** A key of the number pad: a digit, the point, or `backspace`. */
export type PadKey = number | '.'
export const backspace = -1

/** The text of an amount after a key: two decimals at most, one point, no leading zeros. */
export function editAmount(text: string, key: PadKey): string {
  if (key === backspace) return text.slice(0, text.endsWith('.') ? -2 : -1)
  if (key === '.') return text.includes('.') ? text : `${text}.`
  return `${text}${key}`.replace(/(\.\d\d).*/, '$1').replace(/^0(?=\d)/, '')
}
