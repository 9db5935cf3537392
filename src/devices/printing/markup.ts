import { escapeText, unescapeText } from '@/core/escapeText'

/** HTML that a template means as such. Every other value is text, whatever it looks like. */
export class Markup {
  constructor(readonly html: string) {}
  toString() {
    return this.html
  }
}

/** Stands around each "@" of a text, or three of them would pass for the end of a template's line. */
const apart = '<wbr>'

/** Blanks that fill a line would let what follows them pass for a line of its own. */
const longGap = /[\s\u2800\p{Default_Ignorable_Code_Point}]{3,}/gu

/** In a nickname they turn round the rest of its line, amounts too. */
const turningSigns = /\p{Bidi_Control}/gu

/** The text that a written value began with. */
export const readBack = (html: string) => unescapeText(html.replaceAll(apart, ''))

/** How a value is written into a ticket. What is missing writes nothing. */
export function written(value: unknown): string {
  if (value instanceof Markup) return value.html
  if (value === null || value === undefined || (typeof value === 'object' && !Array.isArray(value))) return ''
  const text = String(value).replace(turningSigns, '').replace(longGap, ' ')
  return escapeText(text).replaceAll('@', `${apart}@${apart}`)
}
