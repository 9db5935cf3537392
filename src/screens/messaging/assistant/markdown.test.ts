/*
 * Checks that rendering a growing reply on top of its earlier blocks gives the same result as
 * rendering it at once.
 */
import { expect, it } from 'vitest'
import { renderMarkdownBlocks, type MarkdownBlock } from './markdown'

const reply =
  '# 标题\n\n一行\n两行 <b>x</b>\n\n1. 甲\n\n2. 乙\n\n```\na\n\nb\n```\n\n| a | b |\n| - | - |\n| 1 | 2 |\n\n完 a.com'

it('a reply rendered piece by piece equals the whole, without raw HTML, breaks or paragraph marks', () => {
  let blocks: MarkdownBlock[] = []
  for (let length = 1; length <= reply.length; length++) {
    // Each round adds one character and passes the blocks of the round before, as a streamed reply
    // would.
    blocks = renderMarkdownBlocks(reply.slice(0, length), blocks)
    expect(blocks).toEqual(renderMarkdownBlocks(reply.slice(0, length)))
  }
  expect(blocks[1]!.html).toBe('一行\n两行 &lt;b&gt;x&lt;/b&gt;\n')
})
