import { convertGoTemplate, type OpenStatements } from './goTemplate'
import { Markup, written } from './markup'

/** All that a template sees: the order, and the current row, which outside of every range is the order too. */
export interface Scope {
  order: unknown
  row: unknown
}
/** All that a template may call. Functions answer markup, filters plain values. */
export type Library = Readonly<Record<string, (...values: never[]) => unknown>>

type Evaluate = (scope: Scope) => unknown
type Write = (scope: Scope) => string

const own = (value: unknown, key: string): unknown =>
  typeof value === 'object' && value !== null && Object.hasOwn(value, key)
    ? (value as Record<string, unknown>)[key]
    : undefined
const plain = (value: unknown) => (value instanceof Markup ? value.html : value)
/** Amounts may come as texts. */
const isZeroText = (value: unknown) => typeof value === 'string' && /^0(\.0+)?$/.test(value)
/** An empty list and an amount of 0 count as nothing, as they do on the back end's own tickets. */
const holds = (value: unknown) =>
  Array.isArray(value) ? value.length > 0 : Boolean(plain(value)) && !isZeroText(value)

const token =
  /\s*(?:(?<number>-?\d+(?:\.\d+)?)|"(?<double>(?:[^"\\]|\\.)*)"|'(?<single>(?:[^'\\]|\\.)*)'|(?<name>[a-z_]\w*)|(?<sign>===|!==|[().,|]))/y

/** An expression: literals, members of `order` and `row`, calls, filters behind "|", one comparison. */
function expression(text: string, library: Library): Evaluate {
  const tokens: Record<string, string | undefined>[] = []
  token.lastIndex = 0
  while (token.lastIndex < text.trimEnd().length) {
    const at = token.lastIndex
    const found = token.exec(text)
    if (!found) throw new Error(`Not understood: "${text.slice(at).trim()}"`)
    tokens.push(found.groups!)
  }
  let next = 0
  const take = (sign: string) => tokens[next]?.sign === sign && Boolean(++next)
  const expect = (sign: string) => {
    if (!take(sign)) throw new Error(`"${sign}" is missing in "${text.trim()}"`)
  }
  const called = (name: string) => {
    if (!Object.hasOwn(library, name)) throw new Error(`There is no "${name}"`)
    return library[name] as (...values: unknown[]) => unknown
  }

  function comparison(): Evaluate {
    const left = filtered()
    const equal = take('===')
    if (!equal && !take('!==')) return left
    const right = filtered()
    return (scope) => (plain(left(scope)) === plain(right(scope))) === equal
  }

  function filtered(): Evaluate {
    let value = single()
    while (take('|')) {
      const [inner, filter] = [value, called(tokens[next++]?.name ?? '')]
      value = (scope) => filter(inner(scope))
    }
    return value
  }

  function single(): Evaluate {
    if (take('(')) {
      const inner = comparison()
      expect(')')
      return inner
    }
    const { number, double, single: quoted, name } = tokens[next++] ?? {}
    if (number !== undefined) return () => Number(number)
    const given = double ?? quoted
    // A literal is part of the template and may hold markup.
    if (given !== undefined) return () => new Markup(given.replace(/\\(.)/g, '$1'))
    if (name === undefined) throw new Error(`Something is missing in "${text.trim()}"`)
    return take('(') ? call(name) : member(name)
  }

  function call(name: string): Evaluate {
    const run = called(name)
    const values: Evaluate[] = []
    while (!take(')')) {
      if (values.length) expect(',')
      values.push(comparison())
    }
    return (scope) => run(...values.map((value) => value(scope)))
  }

  function member(name: string): Evaluate {
    const path = [name]
    while (take('.')) {
      const { name: key, number: index } = tokens[next++] ?? {}
      path.push(key ?? index ?? '')
    }
    return (scope) => path.reduce<unknown>(own, scope)
  }

  const whole = comparison()
  if (next < tokens.length) throw new Error(`Not understood: "${text.trim()}"`)
  return whole
}

interface Statement {
  word: string
  rest: string
}
const statement = /^\{%-\s*(if|elseif|else|endif|for row in|endfor)\b(.*?)-%\}$/

/** Understands a template from its first piece to its last; whatever is not closed or not open is an error. */
function compile(pieces: string[], library: Library): Write {
  let at = 0

  function until(...ends: string[]): [Write, Statement] {
    const parts: Write[] = []
    while (at < pieces.length) {
      const isText = at % 2 === 0
      const piece = pieces[at++]!
      if (isText) parts.push(() => piece)
      else if (piece.startsWith('{{')) {
        const value = expression(piece.slice(2, -2), library)
        parts.push((scope) => written(value(scope)))
      } else {
        const [, word = '', rest = ''] = statement.exec(piece) ?? []
        if (ends.includes(word)) return [all(parts), { word, rest }]
        if (word === 'if') parts.push(condition(rest))
        else if (word === 'for row in') parts.push(range(rest))
        else throw new Error(`"${piece}" doesn't belong here`)
      }
    }
    if (ends.length) throw new Error(`"${ends.at(-1)}" is missing`)
    return [all(parts), { word: '', rest: '' }]
  }

  function condition(test: string): Write {
    const passes = expression(test, library)
    const [then, { word, rest }] = until('elseif', 'else', 'endif')
    const otherwise = word === 'elseif' ? condition(rest) : word === 'else' ? until('endif')[0] : () => ''
    return (scope) => (holds(passes(scope)) ? then : otherwise)(scope)
  }

  function range(list: string): Write {
    const rows = expression(list, library)
    const [body] = until('endfor')
    return (scope) => {
      const found = rows(scope)
      return Array.isArray(found) ? found.map((row: unknown) => body({ ...scope, row })).join('') : ''
    }
  }

  return until()[0]
}
const all =
  (parts: Write[]): Write =>
  (scope) =>
    parts.map((write) => write(scope)).join('')

/** Fills a template. It reads own properties and calls the library's functions, and can do nothing else. */
export function fillTemplate(template: string, order: unknown, library: Library): string {
  const open: OpenStatements = []
  const pieces = template
    .split(/(\{\{.*?\}\})/s)
    .map((piece, index) => (index % 2 ? convertGoTemplate(piece, open) : piece))
  // The dash of a statement takes the blanks beside it away.
  const trimmed = pieces.map((piece, index) => {
    if (index % 2) return piece
    const after = pieces[index - 1]?.endsWith('-%}') ? piece.trimStart() : piece
    return pieces[index + 1]?.startsWith('{%-') ? after.trimEnd() : after
  })
  return compile(trimmed, library)({ order, row: order })
}
