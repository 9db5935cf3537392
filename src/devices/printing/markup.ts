/** HTML that a template means as such. Every other value is text, whatever it looks like. */
export class Markup {
  constructor(readonly html: string) {}
  toString() {
    return this.html
  }
}

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
const characters = Object.fromEntries(Object.entries(entities).map(([character, entity]) => [entity, character]))

export const escapeText = (text: string) => text.replace(/[&<>"']/g, (character) => entities[character]!)
export const unescapeText = (html: string) => html.replace(/&(?:amp|lt|gt|quot|#39);/g, (entity) => characters[entity]!)

/** How a value is written into a ticket. What is missing writes nothing. */
export function written(value: unknown): string {
  if (value instanceof Markup) return value.html
  if (value === null || value === undefined || (typeof value === 'object' && !Array.isArray(value))) return ''
  return escapeText(String(value))
}
