import { escapeText } from '@/core/escapeText'

/** HTML that a template means as such. Every other value is text, whatever it looks like. */
export class Markup {
  constructor(readonly html: string) {}
  toString() {
    return this.html
  }
}

/** How a value is written into a ticket. What is missing writes nothing. */
export function written(value: unknown): string {
  if (value instanceof Markup) return value.html
  if (value === null || value === undefined || (typeof value === 'object' && !Array.isArray(value))) return ''
  return escapeText(String(value))
}
