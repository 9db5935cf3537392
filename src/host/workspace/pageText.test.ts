import { expect, it } from 'vitest'
import { aiToolUrlText, aiToolUrlTitle } from './pageText'

it.each([
  ['tags become line breaks', '<p>one  \n</p><br><p>two</p>', 'one\n\ntwo'],
  [
    'scripts and styles go with their contents',
    'a<SCRIPT type="x">if (a < b) {}</script >b<style>p{}</style><noscript>no</noscript>c',
    'abc',
  ],
  ['encoded tags are tags', 'a&lt;script&gt;x&lt;/script&gt;b &lt;b&gt;c', 'ab\nc'],
  ['an unclosed script keeps its text', 'a<script>b', 'a\nb'],
  ['characters are decoded', '&#20320;&#x597D; &yen;5 &unknown; &#x110000;', '你好 ¥5 &unknown; \ufffd'],
])('%s', (_rule, html, text) => expect(aiToolUrlText(html, 'text/HTML; charset=utf-8')).toBe(text))

it('a title is the first one', () => {
  expect(aiToolUrlTitle('<head><title lang="zh">\n 门店 &amp; 订单 </title><svg><title>x</title>', 'text/html')).toBe(
    '门店 & 订单',
  )
  expect(aiToolUrlTitle('<title>never closed', 'text/html')).toBe('')
  expect(aiToolUrlTitle('<title>x</title>', 'text/plain')).toBe('')
})

it.each(['<', '<script', '<script>', '</script ', '<title', ' ', '\n ', '&lt;'])(
  "a megabyte of %j doesn't hold up the application",
  (piece) => {
    // It takes milliseconds. Where each place is searched from anew, it takes minutes.
    const started = performance.now()
    const page = piece.repeat(1_000_000 / piece.length) + 'x'
    aiToolUrlText(page, 'text/html')
    aiToolUrlTitle(page, 'text/html')
    expect(performance.now() - started).toBeLessThan(10_000)
  },
)
