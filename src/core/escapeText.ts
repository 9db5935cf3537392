/**
 * Turns the five characters with a meaning in HTML into entities and back, each in one pass, so an
 * escaped "&lt;" comes back as "&lt;", not "<".
 */
const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
const characters = Object.fromEntries(Object.entries(entities).map(([character, entity]) => [entity, character]))

export const escapeText = (text: string) => text.replace(/[&<>"']/g, (character) => entities[character]!)
export const unescapeText = (html: string) => html.replace(/&(?:amp|lt|gt|quot|#39);/g, (entity) => characters[entity]!)
