/*
 * Checks that ticket templates survive the way from stored text to editable lines and back, and
 * that the offered fields really print. `parseTemplate` splits a text into lines with flags,
 * editor content in `de` and stored text in `en`; `enTemplate` writes a line anew from its
 * content, whereas `joinTemplate` uses the stored text of unedited lines. The later tests also run
 * the ticket renderer on the sample orders, so a change to the fields, the sample or the renderer
 * can make them fail.
 */
import { describe, expect, it, vi } from 'vitest'
import { tokenOf } from '@/components/editor/templateLine'
import { escapeText } from '@/core/escapeText'
import { printScenes } from '@/devices/printing/kinds'
import { joinLines } from '@/devices/printing/receipts'
import { renderTicketTemplate } from '@/devices/printing/ticket'
import { dataOptions } from './dataFields'
import { sampleOrderFor } from './sampleOrder'
import {
  emptyLine,
  encodeContent,
  enTemplate,
  hasVisibleText,
  hidesOtherValues,
  joinTemplate,
  parseTemplate,
  previewLineFallback,
  reformatted,
  upgradeTemplate,
} from './templateLines'

// Returns its input, so that the assertions see what the code under test produced and not what a
// cleaner made of it. Vitest hoists these mocks above the imports, which is why they work from
// down here.
vi.mock('@/core/html', () => ({ cleanHtml: (html: string) => html }))
vi.mock('@/devices/printing/printService', () => ({}))

const fields = dataOptions('ticket', 'order')
const presets = [{ label: '订单号二维码', value: '<QR>{{ .OrderNumber }}</QR>' }]
/**
 * Looks at the first line alone, so it suits texts without the "@@@" separator.
 */
const parse = (text: string) => parseTemplate(text, fields, presets)[0]!
/**
 * The bare form of a chip, without attributes, as it stands for a field whose parameter is not
 * set.
 */
const chip = (label: string) => `<strong class="nonEditable">[${label}]</strong>`

describe('a text line', () => {
  // Each row gives the text, the flags that differ from an empty line, and the text written back.
  // CB counts as centred plus one B, so two nested B inside C come back as CB around one B. Where
  // alignments are nested, the inner one wins.
  it.each([
    ['<CB><B>a</B></CB>', { big: 2, align: 'center' }, '<CB><B>a</B></CB>'],
    ['<C><B><B>a</B></B></C>', { big: 2, align: 'center' }, '<CB><B>a</B></CB>'],
    ['<W><B>a</B></W>', { big: 1, width: 1 }, '<B><W>a</W></B>'],
    ['<RIGHT><C>a</C></RIGHT>', { align: 'center' }, '<C>a</C>'],
    [
      '<BOLD><L><L><W><W><RIGHT><B><B>a</B></B></RIGHT></W></W></L></L></BOLD>',
      { bold: true, len: 2, width: 2, big: 2, align: 'right' },
      '<RIGHT><B><B><W><W><L><L><BOLD>a</BOLD></L></L></W></W></B></B></RIGHT>',
    ],
  ])('%s has its flags, and is written back in the usual order', (text, flags, written) => {
    // `en` still holds the text exactly as read, even where rewriting would order the tags
    // differently.
    expect(parse(text)).toEqual({ ...emptyLine(), ...flags, de: 'a', en: text })
    expect(enTemplate(parse(text), fields)).toBe(written)
  })

  // The signs "$&" and "$content" are there because a careless string replacement would expand
  // them.
  it.each([
    'a  <b> & "c" &amp;\u3000$& $content<CUT>',
    '{{ .Mobile }} {{ .Mobile | encryptionInfo }}<BR>{{ formatTime .OrderTime "01-02 15:04" }}',
    '{{- range .Goods -}}{{ formatGoodsRow . "<BR>" $TOTAL_WIDTH 18 6 }}{{- end -}}<BR>',
    '{{- if .Remark -}}$& {{ .Remark }}{{- end -}}',
  ])('%s survives the editor', (text) => {
    expect(enTemplate(parse(text), fields)).toBe(text)
  })

  // The unknown expression is absent from `de`, so writing the line from `de` loses it, while the
  // stored text still has it.
  it('shows markup as text, and hides what no field describes until an edit drops it', () => {
    const line = parse('<img src=x> {{ other "<BR>" }}{{ .OrderNumber }')
    expect(line.de).toBe(`&lt;img&nbsp;src=x&gt;&nbsp;${chip('订单号')}`)
    expect(enTemplate(line, fields)).toBe('<img src=x> {{ .OrderNumber }}')
  })

  // The fixed 32 in place of $TOTAL_WIDTH makes this expression unknown to the fields. A change of
  // format must therefore wrap the stored text anew instead of rebuilding it from `de`.
  it('another format keeps what no field describes', () => {
    const goods = '{{- range .Goods -}}{{ formatGoodsRow . "<BR>" 32 18 6 }}{{- end -}}'
    const line = { ...parse(`<B>${goods}</B>`), big: 2, bold: true }
    expect(reformatted(line)).toBe(`<B><B><BOLD>${goods}</BOLD></B></B>`)
  })

  // The ">" inside the quoted value checks that the chip's tag is not cut off at the first such
  // sign.
  it("loses the editor's wrappers, and reads a chip's attributes in any order", () => {
    const time = '<strong data-value="15:04 >" class="nonEditable" data-type="time">[下单时间]</strong>'
    expect(encodeContent(`<p><span>&ldquo;a&rdquo;</span><br><img src="x">${time}${chip('收货人')}</p>`, fields)).toBe(
      '“a”{{ formatTime .OrderTime "15:04 >" }}{{ .Name }}',
    )
  })

  // A line takes its condition from the remark, so an order number beside it would vanish whenever
  // the remark is empty.
  it('warns when one condition hides several values', () => {
    const written = (de: string) => ({ ...emptyLine(), en: encodeContent(de, fields) })
    expect(hidesOtherValues(written(chip('订单备注')))).toBe(false)
    expect(hidesOtherValues(written(chip('订单备注') + chip('订单号')))).toBe(true)
  })
})

// A known preset keeps its tags in `de`, while other QR codes show their bare content. A barcode
// is also of type qr but keeps its tags.
it.each([
  ['<QR>{{ .OrderNumber }}</QR>', '<QR>{{ .OrderNumber }}</QR>', '订单号二维码'],
  ['<QR>a&b</QR>', 'a&b', 'a&amp;b'],
  ['<QR></QR>', '', '二维码'],
  ['<BC128_C>1</BC128_C>', '<BC128_C>1</BC128_C>', '&lt;BC128_C&gt;1&lt;/BC128_C&gt;'],
])('%s is a code line', (text, de, fallback) => {
  const line = parse(text)
  expect([line.type, line.de, enTemplate(line, fields), previewLineFallback(line, presets)]).toEqual([
    'qr',
    de,
    text,
    fallback,
  ])
})

it('keeps unedited lines as they are, and brings old conditions up to date', () => {
  // Two separators in a row enclose an empty line, which has to survive as well.
  const odd = '<W><C> {{ .Unknown }}</C></W>@@@@@@<C><QR>a</QR></C>'
  expect(joinTemplate(parseTemplate(odd, fields, presets))).toBe(odd)
  // The old condition asked for the delivery method, the current field asks for the pick-up
  // number. The trailing line break must go too, or `de` would hold more than the chip.
  const old = '{{- if eq .DeliveryMethod 3 -}}{{ .PickUpMobile }}{{- else -}}{{ .Mobile }}{{- end -}}\r\n'
  expect(parse(upgradeTemplate(old)).de).toBe(chip('联系电话'))
})

const kindsAndScenes = (['ticket', 'ezt', 'voice'] as const).flatMap((kind) =>
  printScenes.map(({ key }) => [kind, key] as const),
)
// Goes from chip to text and back, which fails if a simpler field earlier in the list claims the
// expression.
it.each(kindsAndScenes)('each field of %s for "%s" is filled by the engine and known again', async (kind, scene) => {
  const offered = dataOptions(kind, scene)
  for (const field of offered) {
    const de = tokenOf(field, escapeText)
    const text = encodeContent(de, offered)
    expect(parseTemplate(text, offered, [])[0]!.de).toBe(de)
    const html = await renderTicketTemplate(sampleOrderFor(scene), text)
    // A line break shows nothing, and the sample has no scene form. Each other field needs a value
    // in the sample, so a new field may require one there.
    expect(hasVisibleText(html), field.label).toBe(!['换行', '场景表单'].includes(field.label))
  }
})

// The fixed label shares the line with the remark and must disappear with it, together with the
// size and bold tags, so that a and b end up directly below each other.
it('a sized line whose value is missing takes no room on paper', async () => {
  const remark = enTemplate({ ...emptyLine(), big: 1, bold: true, de: `备注${chip('订单备注')}` }, fields)
  const order = { ...sampleOrderFor('order'), remark: '' }
  expect(joinLines(await renderTicketTemplate(order, `a@@@${remark}@@@b`, 32, true))).toBe('a<br>b')
})
