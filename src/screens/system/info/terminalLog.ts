/** A stretch of a log line in one colour. It is drawn as text, never as markup. */
export interface LogSpan {
  text: string
  background?: string
  color?: string
}

const palette = ['#000', '#C03639', '#13ce66', '#FEC171', '#40a0ff', '#9c26b0', '#1cbbb4', '#fff']
/** The pairs with which the gateway marks a request's status and method. */
const badges: Record<string, string> = {
  '97;42': '#13ce66',
  '90;47': '#808080',
  '90;43': '#FEC171',
  '97;41': '#C03639',
  '97;44': '#40a0ff',
  '97;45': '#9c26b0',
  '97;46': '#1cbbb4',
}

function colorsOf(codes: string): Omit<LogSpan, 'text'> {
  const parts = codes.split(';').map((code) => Number.parseInt(code, 10))
  const [ground = NaN, ink = NaN] = parts.length === 2 ? parts : [NaN, parts[0]]
  const badge = badges[`${ground};${ink}`]
  if (badge) return { background: badge, color: '#fff' }
  return { background: palette[ground - 40], color: palette[ink - 30] ?? palette[ink - 90] ?? '#000' }
}

const sequence = /\x1b\[(.*?)m/g
const closedSequence = /\x1b\[(.*?)m(.*?)\x1b\[0m/g

/** Sequences that are never closed colour the rest of the text. */
function openSpans(text: string, colors: Omit<LogSpan, 'text'> = {}): LogSpan[] {
  const pieces = text.split(sequence)
  return pieces.flatMap((piece, index) =>
    index % 2 ? [] : [{ text: piece, ...(index ? colorsOf(pieces[index - 1]!) : colors) }],
  )
}

function closedSpans(codes: string, text: string): LogSpan[] {
  const inner = [...text.matchAll(sequence)].at(-1)
  if (codes.split(';').length === 2 || !inner) return openSpans(text, colorsOf(codes))
  return [{ text: text.replace(sequence, ''), ...colorsOf(inner[1]!.split(';')[0]!) }]
}

/** One line in its colours. */
export function spansOf(line: string): LogSpan[] {
  const pieces = line.split(closedSequence)
  const spans = pieces.flatMap((piece, index) => {
    if (index % 3 === 0) return openSpans(piece)
    return index % 3 === 1 ? closedSpans(piece, pieces[index + 1]!) : []
  })
  return spans
    .map((span) => ({ ...span, text: span.text.replace(/[\x00-\x1b][^[]?/g, '').replace(/\[GIN\]/gi, '[KOVRA]') }))
    .filter(({ text }) => text)
}

/** The lines of a container's log, the newest first. */
export const logLines = (log: string | null | undefined): string[] => (log ? log.split('\n').reverse() : [])
