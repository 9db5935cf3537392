const isHtml = (contentType: string) => /html/i.test(contentType)

/** What a reader sees of a page: its text without scripts, styles and tags. */
export function aiToolUrlText(body: string, contentType: string): string {
  if (!isHtml(contentType)) return body.trim()
  const lines = withoutTags(withoutHidden(aiToolDecodeHtml(body))).split('\n')
  return lines
    .map(withoutTrailingBlanks)
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
}

export function aiToolUrlTitle(body: string, contentType: string): string {
  const start = isHtml(contentType) ? body.search(/<title[\s>]/i) : -1
  const open = start < 0 ? -1 : body.indexOf('>', start)
  const length = open < 0 ? -1 : body.slice(open + 1).search(/<\/title/i)
  return length < 0 ? '' : aiToolDecodeHtml(body.slice(open + 1, open + 1 + length)).trim()
}

// Pages come from anywhere and may be made to keep a pattern searching for minutes, with every window frozen.
// So the functions below walk through the text once.

/** Drops scripts, styles and what shows without scripts, each up to its first end tag. */
function withoutHidden(html: string): string {
  const start = /<(script|style|noscript)\b/gi
  const unclosed = new Set<string>()
  let kept = ''
  let from = 0
  for (let found = start.exec(html); found; found = start.exec(html)) {
    const name = found[1]!.toLowerCase()
    if (unclosed.has(name)) continue
    const end = new RegExp(`</${name}[^<>]*>`, 'gi')
    end.lastIndex = start.lastIndex
    if (!end.exec(html)) {
      unclosed.add(name)
      continue
    }
    kept += html.slice(from, found.index)
    from = start.lastIndex = end.lastIndex
  }
  return kept + html.slice(from)
}

function withoutTags(html: string): string {
  const pieces: string[] = []
  let from = 0
  for (;;) {
    const open = html.indexOf('<', from)
    const close = open < 0 ? -1 : html.indexOf('>', open)
    if (close < 0) return pieces.concat(html.slice(from)).join('\n')
    pieces.push(html.slice(from, open))
    from = close + 1
  }
}

function withoutTrailingBlanks(line: string): string {
  let end = line.length
  while (end > 0 && (line[end - 1] === ' ' || line[end - 1] === '\t')) end--
  return line.slice(0, end)
}

const named: Record<string, string> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: '\u00a0',
  ensp: '\u2002',
  emsp: '\u2003',
  copy: '©',
  reg: '®',
  trade: '™',
  hellip: '…',
  mdash: '—',
  ndash: '–',
  middot: '·',
  bull: '•',
  lsquo: '‘',
  rsquo: '’',
  ldquo: '“',
  rdquo: '”',
  laquo: '«',
  raquo: '»',
  yen: '¥',
  euro: '€',
  pound: '£',
  cent: '¢',
  deg: '°',
  times: '×',
  divide: '÷',
  plusmn: '±',
  larr: '←',
  rarr: '→',
}

function aiToolDecodeHtml(html: string): string {
  return html.replace(
    /&(?:#x([\da-f]{1,6})|#(\d{1,7})|([a-z]{2,8}));/gi,
    (whole, hexadecimal?: string, decimal?: string, name?: string) => {
      if (name) return named[name] ?? whole
      const code = hexadecimal ? Number.parseInt(hexadecimal, 16) : Number(decimal)
      return code > 0 && code <= 0x10_ffff ? String.fromCodePoint(code) : '\ufffd'
    },
  )
}
