import MarkdownIt from 'markdown-it'

const markdown = new MarkdownIt({ html: false, linkify: true, breaks: false })
markdown.renderer.rules.paragraph_open = () => ''
markdown.renderer.rules.paragraph_close = () => '\n'

/** A top-level block as HTML that has yet to be cleaned, and where its source begins. */
export interface MarkdownBlock {
  html: string
  start: number
}

function renderBlocks(text: string, offset: number): MarkdownBlock[] {
  const lineStarts = [0, ...Array.from(text.matchAll(/\r\n?|\n/g), (found) => found.index + found[0].length)]
  const references = {}
  const tokens = markdown.parse(text, references)
  const starts = tokens.flatMap(({ level, nesting }, index) => (level === 0 && nesting >= 0 ? [index] : []))
  return starts.map((first, index) => ({
    html: markdown.renderer.render(tokens.slice(first, starts[index + 1]), markdown.options, references),
    start: offset + lineStarts[tokens[first]!.map?.[0] ?? 0]!,
  }))
}

/** More text can still change the last block, and join it to the one before. */
const openBlocks = 2

/**
 * Markdown block by block. `before` is the rendering of the text's beginning: its finished blocks are kept, so the end
 * of a long reply costs no more than its start.
 */
export function renderMarkdownBlocks(text: string, before: MarkdownBlock[] = []): MarkdownBlock[] {
  const kept = before.slice(0, -openBlocks)
  const from = kept.length ? before[kept.length]!.start : 0
  return [...kept, ...renderBlocks(text.slice(from), from)]
}
