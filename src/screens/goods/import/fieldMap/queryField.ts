import { compile, type JSONPathQuery, type JSONValue } from 'json-p3'
import type { FieldPath } from '@/store/menuFieldMap'
import { readJson } from '../../parsers/values'

const compiled = new Map<string, JSONPathQuery>()

/** Standard JSONPath: its filters are interpreted, never run as script. */
function find(data: unknown, expression: string): unknown[] {
  let query = compiled.get(expression)
  if (!query) compiled.set(expression, (query = compile(expression)))
  return query.query(data as JSONValue).values()
}

function matches(data: unknown, path: FieldPath, parent?: string): unknown[] {
  const node: unknown = typeof data === 'string' ? JSON.parse(data) : data
  for (const written of [path].flat().filter(Boolean)) {
    const expression = parent ? written.replace('$', () => parent) : written
    let found = find(node, expression)
    // People paste a whole answer, or only its data.
    if (!found.length && expression.includes('$.data.')) found = find(node, expression.replace('$.data.', '$$.'))
    if (found.length) return found
  }
  return []
}

const itself = (data: unknown) => (typeof data === 'string' ? (readJson(data) ?? data) : data)

/** The first match that is not empty, 0 or false, else the first match. `parent` takes the place of the leading "$". */
export function queryField(data: unknown, path: FieldPath | undefined, parent?: string): unknown {
  if (!path) return undefined
  if (path === '$') return itself(data)
  const found = matches(data, path, parent)
  return found.find(Boolean) ?? found[0]
}

/** Every match. */
export function queryNodes(data: unknown, path: FieldPath | undefined): unknown[] {
  if (!path) return []
  return path === '$' ? [itself(data)].flat() : matches(data, path)
}

/** A path that begins with `base`, written from one of base's nodes; any other path stays. */
export const below = (base: string | undefined, path: string) =>
  base && path.startsWith(base) ? `$${path.slice(base.length)}` : path
