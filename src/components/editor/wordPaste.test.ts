// @vitest-environment happy-dom
import { describe, expect, it } from 'vitest'
import { cleanWordPaste } from './wordPaste'

/**
 * A paragraph as the cleaner has to recognise it: `level` in the outer style sets the nesting, and
 * the span marked Ignore holds the mark that decides between ol and ul and is then removed.
 */
const item = (level: number, mark: string, text: string) =>
  `<p class=MsoListParagraph style='text-indent:-21pt;mso-list:l0 level${level} lfo1'><![if !supportLists]><span><span style='mso-list:Ignore'>${mark}</span></span><![endif]>${text}</p>`

describe('text pasted from a text processor', () => {
  it('loses what only the text processor needs', () => {
    // Colour and centring survive because they are kept styles. The font size, language and o:p
    // element go.
    const pasted = `<!--[if gte mso 9]><xml>x</xml><![endif]--><style>p{}</style><p class=MsoNormal style='mso-pagination:widow;text-align:center;font-family:宋体'><b><span lang=EN-US style='font-size:16pt;color:red'>标题</span></b><o:p></o:p></p>`
    expect(cleanWordPaste(pasted)).toBe('<p style="text-align: center"><b><span style="color: red">标题</span></b></p>')
  })

  it('turns numbered and marked paragraphs into lists', () => {
    // "l" gives a ul, since no point or bracket follows it; "1." and "一、" give an ol. The plain
    // paragraph between them ends the first list.
    const pasted = `<p class=MsoNormal>前</p>${item(1, 'l', '第一项')}${item(2, '1.', '下级')}${item(1, 'l', '第二项')}<p class=MsoNormal>后</p>${item(1, '一、', '另起')}`
    expect(cleanWordPaste(pasted)).toBe(
      '<p>前</p><ul><li>第一项<ol><li>下级</li></ol></li><li>第二项</li></ul><p>后</p><ol><li>另起</li></ol>',
    )
  })

  it('leaves other text alone', () => {
    const pasted = '<p class="x" style="font-size: 20px">别处的文字</p>'
    expect(cleanWordPaste(pasted)).toBe(pasted)
  })
})
