/** The open statements of a template, innermost last: each "end" closes the one on top. */
export type OpenStatements = ('if' | 'for')[]

const calls = [
  'formatGoodsRow',
  'formatPurchaseGoodsRow',
  'formatSceneInfo',
  'formatAttachList',
  'formatLine',
  'formatSend',
  'formatJson',
  'formatTime',
]
const literal = /"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'/.source
const operand = `(?:${literal}|[^\\s{}]+)`
const argument = new RegExp(operand, 'g')
const comparisons = [
  ['eq', '==='],
  ['ne', '!=='],
] as const

/** `name a b` becomes `name(a, b)`, `eq a b` becomes `(a===b)`. A block holds one of them at most. */
function putInParentheses(block: string) {
  const name = calls.find((one) => block.includes(`${one} `))
  if (name) {
    const called = block.replace(
      new RegExp(`${name}\\s+(.*?)(?=\\s*-?}}$)`),
      (_, given: string) => `${name}(${given.match(argument)?.join(', ') ?? ''})`,
    )
    return name.endsWith('GoodsRow') ? called.replaceAll('<BR>', '<br>') : called
  }
  for (const [word, operator] of comparisons) {
    if (block.includes(`${word} `))
      return block.replace(new RegExp(`\\b${word}\\s+(\\.${operand}?)\\s+(${operand})`), `($1${operator}$2)`)
  }
  return block
}

function nameStatement(block: string, open: OpenStatements) {
  if (block.startsWith('{{- if')) open.push('if')
  else if (block.startsWith('{{- range')) {
    open.push('for')
    return block.replace('range', 'for row in')
  } else if (block.startsWith('{{- else if')) return block.replace('else if', 'elseif')
  else if (block.startsWith('{{- end')) return block.replace('end', `end${open.pop() ?? ''}`)
  return block
}

/** Dots inside a literal are just dots. */
const literalsAndDots = new RegExp(`${literal}|\\.`, 'g')
/** A leading dot names a field of the order, a bare dot the current row. */
function nameDot(found: string, at: number, whole: string) {
  if (found.length > 1) return found
  if (!/\w/.test(whole[at + 1] ?? '')) return 'row'
  return /[\s({=]/.test(whole[at - 1] ?? '') ? 'order.' : found
}

/**
 * Turns one block of a ticket template, from "{{" to "}}", into what the interpreter reads:
 * `{{ .OrderNumber }}` becomes `{{ order.order_number }}`. Names and literals end up in lower case, as the stored
 * templates expect.
 */
export function convertGoTemplate(block: string, open: OpenStatements = []): string {
  return nameStatement(putInParentheses(block), open)
    .replace('{{-', '{%-')
    .replace('-}}', '-%}')
    .replace(/\w(?=[A-Z])/g, '$&_')
    .toLowerCase()
    .replace(literalsAndDots, nameDot)
}
