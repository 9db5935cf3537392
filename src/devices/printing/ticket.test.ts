/*
 * Runs shop templates through the whole path of a ticket: a block is converted to the
 * interpreter's syntax, filled from an order, laid out and returned as HTML. Most cases render a
 * template with just the fields they need and compare the complete output, so a changed blank or
 * break fails them too. HTML cleaning and code drawing are mocked; the drawing mock records its
 * texts in an array that the case about codes empties before it starts. Groups go from the syntax
 * alone to what a template may read, then to columns, library functions and finally layout and the
 * customer's own text.
 */
import { describe, expect, it, vi } from 'vitest'
import type { Order } from '@/api/OrderApi'
import { columnsOf } from './columns'
import { convertGoTemplate } from './goTemplate'
import { renderTicketTemplate } from './ticket'

// The cleaning needs a real browser; a browser test sees it at work.
vi.mock('@/core/html', () => ({ cleanHtml: (html: string) => html }))
/**
 * The texts handed to the drawing mock, in the order of the calls.
 */
const drawn: string[] = []
// The mock is hoisted above the imports, which works because `drawn` is read only when a code is
// drawn. `push` returns the new length, so the first picture ends in 1 and the second in 2, and a
// picture can be matched with its text.
vi.mock('qrcode', () => ({ toDataURL: async (text: string) => `data:image/png;base64,${drawn.push(text)}` }))

/**
 * The cast lets a case give only the fields that it reads. An omitted `width` or `plain` arrives
 * as undefined and so takes the renderer's defaults, 32 columns and the preview.
 */
const render = (template: string, order: object = {}, width?: number, plain?: boolean) =>
  renderTicketTemplate(order as Order, template, width, plain)
/** The lines of a ticket as they stand on paper. */
const lines = (html: string) => html.replaceAll('&nbsp;', ' ').split('<br>')

describe('a block of a template becomes what the interpreter reads', () => {
  // Names turn from capitals to underscores, a leading dot means the order and a lone dot the
  // current row. Quoted text keeps its content except for the line break, which becomes lower
  // case, so a time layout passes unchanged.
  it.each([
    ['{{ .OrderNumber }}', '{{ order.order_number }}'],
    ['{{ .Merchant.Title }}', '{{ order.merchant.title }}'],
    ['{{- range .Goods -}}', '{%- for row in order.goods -%}'],
    ['{{ formatGoodsRow . "<BR>" 32 16 0 }}', '{{ format_goods_row(row, "<br>", 32, 16, 0) }}'],
    ['{{ formatPurchaseGoodsRow . "<BR>" 44  22 8 }}', '{{ format_purchase_goods_row(row, "<br>", 44, 22, 8) }}'],
    ['{{- if eq .Types 2 -}}', '{%- if (order.types===2) -%}'],
    ['{{- else if ne .Remark "" -}}', '{%- elseif (order.remark!=="") -%}'],
    ['{{- else -}}', '{%- else -%}'],
    ['{{ .Mobile | encryptionInfo }}', '{{ order.mobile | encryption_info }}'],
    ['{{ formatTime .OrderTime "2006-01-02 15:04" }}', '{{ format_time(order.order_time, "2006-01-02 15:04") }}'],
    ['{{ formatLine "." 32 }}', '{{ format_line(".", 32) }}'],
    ['{{- if formatSend .FullSendValue -}}', '{%- if format_send(order.full_send_value) -%}'],
    ['{{ . }}', '{{ row }}'],
    ['{{ .Seq }}', '{{ order.seq }}'],
  ])('%s → %s', (block, converted) => expect(convertGoTemplate(block)).toBe(converted))

  // Blocks are converted one by one, so `open` has to carry the statements still open from call to
  // call. Both ends are written alike; the first closes the `if` and the second the `for`, which
  // depends on the blocks being converted in their order.
  it('closes the innermost statement', () => {
    const open: ('if' | 'for')[] = []
    expect(
      ['{{- range .Goods -}}', '{{- if .Remark -}}', '{{- end -}}', '{{- end -}}'].map((block) =>
        convertGoTemplate(block, open),
      ),
    ).toEqual(['{%- for row in order.goods -%}', '{%- if order.remark -%}', '{%- endif -%}', '{%- endfor -%}'])
  })
})

describe('a template sees the order and nothing else', () => {
  const order = {
    types: 2,
    remark: '少辣',
    merchant: { title: '老街' },
    tags: ['热', '汤'],
    goods: [{ title: '面' }, { title: '粉' }],
    none: [],
    empty: '',
    delivery_fee: '0.00',
    package_fee: '0.50',
  }

  // An amount of "0.00" counts as false although it is a text with characters in it, and so does
  // an empty list. Inside a loop one dot before a name still reads the order, two read the row.
  // Names that every JavaScript object inherits, and globals, print nothing, just as a missing
  // field does.
  it.each([
    ['', ''],
    ['{{ .Merchant.Title }}·{{ .Missing }}·{{ .Missing.Deeper }}', '老街··'],
    ['{{- if eq .Types 1 -}}外卖{{- else if eq .Types 2 -}}自取{{- else -}}店内{{- end -}}', '自取'],
    ['{{- if ne .Types 2 -}}不是{{- end -}}自取', '自取'],
    ['{{- if .Empty -}}有{{- end -}}{{- if .None -}}有{{- end -}}{{- if .Remark -}}备注{{- end -}}', '备注'],
    ['{{- if .DeliveryFee -}}配送费{{- end -}}{{- if .PackageFee -}}包装费{{- end -}}', '包装费'],
    ['{{- range .Tags -}}[{{ . }}{{ .Remark }}]{{- end -}}', '[热少辣][汤少辣]'],
    ['{{- range .Goods -}}{{ ..Title }},{{- end -}}', '面,粉,'],
    ['{{- range .Missing -}}x{{- end -}}', ''],
    ['配送费{{ .Missing | formatFloat }}', '配送费-'],
    ['备注： {{- if .Remark -}} {{ .Remark }} {{- end -}} 完', '备注：少辣完'],
    ['{{ .Constructor }}{{ .ToString }}{{ .__proto__.Constructor }}{{ .Remark.Length }}{{ window }}', ''],
    ['$TOTAL_WIDTH{% x %}\n', '32{%&nbsp;x&nbsp;%}'],
  ])('%s', async (template, text) => expect(await render(template, order)).toBe(text))

  // Such a template must fail as a whole instead of printing part of a ticket. The remark is no
  // number and stops the ticket at `formatFloat`, while a missing value there prints "-".
  it.each([
    '{{- if .Types -}}',
    '{{- end -}}',
    '{{- range .Goods -}}{{- else -}}{{- end -}}',
    '{{- .Types -}}',
    '{{ alert(1) }}',
    '{{ constructor("x") }}',
    '{{ .Types | toString }}',
    '{{ .Remark | formatFloat }}',
    '{{ .Types + 1 }}',
    '{{ .Types.constructor("return 1")() }}',
    '{{ "open }}',
    '{{ }}',
  ])('%s stops the ticket', async (template) => {
    // Keeps the expected error out of the test output and records it for the check below.
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    await expect(render(template, order)).rejects.toThrow()
    // The renderer logs the template and the order beside the error before it throws the same
    // error on, so a failed ticket can be traced to its template.
    expect(log).toHaveBeenCalledWith(expect.anything(), expect.anything(), template, order)
    log.mockRestore()
  })
})

describe('goods in columns', () => {
  // `more` is spread last, so a key given as undefined also replaces the default. The case of the
  // missing total relies on that.
  const line = (title: string, more: object = {}) => ({ title, goods_count: 1, price: 9, total_price: 9, ...more })
  // Of 32 columns the name has 18 and the price 6, which leaves 8 for quantity and total. A break
  // follows each row, so splitting leaves an empty text at the end of each result.
  const rows = async (goods: object[], call = 'formatGoodsRow . "<BR>" 32 18 6') =>
    lines(await render(`{{- range .Goods -}}{{ ${call} }}{{- end -}}`, { goods }))

  // 米饭 takes 4 columns and 14 blanks fill up to 18. "9.00" is padded to 6, " x1 " takes 4 and the
  // total 4, which makes 32.
  it('ends the totals in the last column', async () => {
    const printed = await rows([line('米饭'), line('可乐', { goods_count: 2, price: 3.5, total_price: '7' })])
    expect(printed).toEqual(['米饭              9.00   x1 9.00', '* 可乐            3.50   x2 7.00', ''])
    // Counts columns, not characters: the two lines differ in length but must be equally wide. The
    // slice leaves out the empty text after the last break.
    expect(printed.slice(0, 2).map(columnsOf)).toEqual([32, 32])
  })

  // Twenty characters of two columns each: sixteen fill a line of 32, the other four take 8
  // columns of the next, and ten blanks lead to the price at column 18.
  const long = '老街红烧牛肉面加料加面加汤双份套餐配小菜'
  // The limits around 18 columns matter most: nine Chinese characters are exactly 18 wide and
  // already push the numbers to the next line, because the price would touch the name. In the case
  // of the sign, fifteen characters and a blank fill 31 columns, so the sign wraps, and must do so
  // without being cut into its two units.
  it.each<[string, object, string[]]>([
    [
      'a name wraps at the width of the ticket',
      line(long),
      [long.slice(0, 16), `${long.slice(16)}          9.00   x1 9.00`],
    ],
    [
      'a name longer than its columns leaves them to the numbers',
      line('老街红烧牛肉面大份加'),
      ['老街红烧牛肉面大份加', `${' '.repeat(18)}9.00   x1 9.00`],
    ],
    [
      'so does a name exactly as wide',
      line('老街红烧牛肉面大份'),
      ['老街红烧牛肉面大份', `${' '.repeat(18)}9.00   x1 9.00`],
    ],
    [
      'a total that is missing is worked out',
      line('面', { goods_count: 2, total_price: undefined }),
      ['* 面              9.00   x2 18.00'],
    ],
    ['half-width forms take one column', line('ｱｲｳ～'), ['ｱｲｳ～             9.00   x1 9.00']],
    [
      'a refund, a specification and add-ons',
      line('面', { refund_num: 1, goods_count: 2, standard: '大', attach: '[蛋]' }),
      ['* [退款x1]面-大[蛋]', `${' '.repeat(18)}9.00   x2 9.00`],
    ],
    [
      'a line of a group names it first',
      line('面', { group_id: 3, types: 2, set_meal_source: 1, pocket: '双人餐' }),
      ['[代金券][抖音]双人餐', '面                9.00   x1 9.00'],
    ],
    ['goods by weight', line('番茄', { pay_by_weight: 1, weight: 650 }), ['番茄              9.00   x650g 9.00']],
    [
      'each portion of goods by weight',
      line('番茄', { pay_by_weight: 1, weight: 500, goods_count: 2, total_price: 18 }),
      ['* 番茄            9.00   x500g x2 18.00'],
    ],
    [
      'a sign of two units stays whole',
      line('一二三四五六七八九十一二三四五 🍜面'),
      ['一二三四五六七八九十一二三四五 ', `🍜面${' '.repeat(12)}9.00   x1 9.00`],
    ],
  ])('%s', async (_, goods, printed) => expect(await rows([goods])).toEqual([...printed, '']))

  // With a price width of 0 the same name of 18 columns keeps its numbers beside it, since the
  // quantity brings a blank of its own.
  it('leaves the price out, and shows suppliers their price', async () => {
    expect(await rows([line('老街红烧牛肉面大份')], 'formatGoodsRow . "<BR>" 32 18 0')).toEqual([
      '老街红烧牛肉面大份 x1       9.00',
      '',
    ])
    expect(await rows([line('米饭')], 'formatGoodsRow . "<BR>" 32 18 0')).toEqual([
      '米饭               x1       9.00',
      '',
    ])
    // The purchase price stands in both columns, and the selling price of 9 appears nowhere.
    expect(await rows([line('米饭', { purchase_price: 5.5 })], 'formatPurchaseGoodsRow . "<BR>" 32 18 6')).toEqual([
      '米饭              5.50   x1 5.50',
      '',
    ])
  })
})

describe('the other functions of a template', () => {
  // The answer "c" has no option of its own below, and comes out as "-".
  const form = {
    start: { name: '王芳', mobile: '138', address: '青云路1号' },
    when: 1767225600,
    size: 2,
    extras: ['a', 'c'],
    note: '<b>轻放',
  }
  // The order of these fields is the order on the ticket. The first has no `prop`, so there is no
  // answer to look up and it is left out with its label; the upload keeps its label but prints no
  // answer.
  const component = [
    { key: 'form-text', label: '没有答案的' },
    { key: 'form-upload', prop: 'file', label: '照片' },
    { key: 'form-time', prop: 'when', label: '时间', format: 'yyyy-mm-dd hh:MM' },
    {
      key: 'form-radio',
      prop: 'size',
      label: '大小',
      options: [
        { value: 1, label: '小件' },
        { value: 2, label: '大件' },
      ],
    },
    { key: 'form-checkbox', prop: 'extras', label: '要求', options: [{ value: 'a', label: '保价' }] },
    { key: 'form-textarea', prop: 'note', label: '说明' },
  ]
  // Expected texts are put together from local time, as the ticket prints it, so that they don't
  // depend on one time zone. The order holds seconds, `Date` takes milliseconds.
  const time = new Date(1767225600_000)
  const order = {
    number: 3.456,
    text: '8',
    phone: '13812345678',
    short: '王芳',
    middle: '欧阳娜娜',
    channel: 101,
    pay_types: 7,
    delivery_method: 4,
    order_time: 1767225600,
    zero: 0,
    json: '{"Table No":"A1","table":"B2"}',
    scene_id: 5,
    scene_form: JSON.stringify(form),
    scene_info: { component },
    gift: { full_type: 1, red: { red_activity: { fixed_money: 5 } } },
    goods_gift: { full_type: 2, goods_ids: [1, 2] },
    other_gift: { full_type: 4, desc: '赠送 可乐' },
    fees: [{ title: '夜间', desc: '加2元' }],
  }
  const clock = `${String(time.getHours()).padStart(2, '0')}:00`
  // Blanks are expected as entities and the bracket in the note as text, because the answers pass
  // through the same steps as the rest of a ticket.
  const answers = `[取件地址]王芳&nbsp;138&nbsp;青云路1号[照片]<br>[时间]${time.getFullYear()}-${String(time.getMonth() + 1).padStart(2, '0')}-${String(time.getDate()).padStart(2, '0')}&nbsp;${clock}<br>[大小]大件<br>[要求]保价-<br>[说明]&lt;b&gt;轻放<br>`

  // A phone number of eleven digits keeps three in front and four at the end, a shorter text only
  // its outer characters, so a name of two stays readable. For `formatJson`, digits alone are
  // valid JSON but no record and print nothing, while text that can't be parsed is printed as it
  // stands.
  it.each([
    ['{{ .Number | formatFloat }} {{ .Text | formatFloat }}', '3.46&nbsp;8.00'],
    [
      '{{ .Phone | encryptionInfo }} {{ .Short | encryptionInfo }} {{ .Middle | encryptionInfo }}{{ .Missing | encryptionInfo }}',
      '138****5678&nbsp;王芳&nbsp;欧**娜',
    ],
    [
      '{{ .Channel | transformChannel }}{{ .PayTypes | transformPayType }}{{ .DeliveryMethod | transformOrderType }}{{ .Zero | transformChannel }}{{ .Zero | transformPayType }}',
      'Sorvina数字人民币平台配送收银台',
    ],
    [
      '{{ formatTime .OrderTime "2006年01月02日 15:04" }}',
      `${time.getFullYear()}年${String(time.getMonth() + 1).padStart(2, '0')}月${String(time.getDate()).padStart(2, '0')}日&nbsp;${clock}`,
    ],
    ['{{ formatTime .Zero "2006" }}', String(new Date().getFullYear())],
    ['{{ formatJson .Json "table" }}{{ formatJson .Phone "table" }}{{ formatJson .Short "table" }}', 'B2王芳'],
    [
      '{{ formatSend .Gift }},{{ formatSend .GoodsGift }},{{ formatSend .OtherGift }},{{ formatSend .Missing }}',
      '赠送&nbsp;5元红包,赠送&nbsp;共2件商品,赠送&nbsp;可乐,',
    ],
    ['{{- range .Fees -}}{{ formatAttachList . }}{{- end -}}{{ formatAttachList .Missing }}', '[夜间]加2元<br>'],
    ['{{ formatSceneInfo . }}', answers],
  ])('%s', async (template, text) => {
    // Unreadable JSON is logged though the ticket goes on, so the log is silenced here too.
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    expect(await render(template, order)).toBe(text)
    log.mockRestore()
  })

  // The form may come as JSON text or as an object; both must print the same.
  it('takes the answers of a form decoded too', async () =>
    expect(await render('{{ formatSceneInfo . }}', { ...order, scene_form: form })).toBe(answers))
  // On paper a line is ten shorter: 32 becomes 22, and 9 becomes none at all instead of a negative
  // count.
  it('draws a line, a shorter one on paper', async () => {
    expect(await render('{{ formatLine "-" $TOTAL_WIDTH }}', {}, 44)).toBe('-'.repeat(44))
    expect(await render('{{ formatLine "-" 32 }}{{ formatLine "=" 9 }}', {}, 32, true)).toBe('-'.repeat(22))
  })
})

describe('layout', () => {
  // Doubled tags have to be recognised before single ones, or the inner pair would be left over.
  // Cut and plug-in marks and an empty code vanish, while the line separator remains for the
  // receipt to split at.
  it.each([
    [
      '<CB><B>大</B></CB><CB>中</CB><C>小</C>',
      '<div style="text-align:center;font-size:20pt">大</div><div style="text-align:center;font-size:15pt">中</div><div style="text-align:center">小</div>',
    ],
    [
      '<B><B>大</B></B><B>中</B><BOLD>粗</BOLD><BR>',
      '<span style="font-size:20pt">大</span><span style="font-size:15pt">中</span><b>粗</b><br>',
    ],
    ['<RIGHT>右</RIGHT>@@@<CUT><PLUGIN><QR></QR>完', '<div style="text-align:right">右</div>@@@完'],
  ])('%s', async (template, html) => expect(await render(template)).toBe(html))

  it('stretches text in the preview only', async () => {
    expect(await render('<L><L>高</L></L><W>宽</W>')).toMatch(/scaleY\(1\.5\)">高.*font-size:115%.*宽/)
    expect(await render('<L><L>高</L></L><W><W>宽</W></W><L>a</L>', {}, 32, true)).toBe('高宽a')
  })

  // The search for a closing bracket ends at the separator, so the bracket after "a" is text
  // although one closes on the next line.
  it('a bracket that its line does not close stays text', async () => {
    expect(await render('a<b@@@c>d@@@<BOLD>e<f</BOLD>')).toBe('a&lt;b@@@c>d@@@<b>e&lt;f</b>')
  })
  it('what the customer wrote stays text, in every column of it', async () => {
    const goods = [{ title: '<i>面&', goods_count: 1, price: 1, total_price: 1 }]
    const html = await render('{{ .Remark }}<BR>{{- range .Goods -}}{{ formatGoodsRow . "<BR>" 32 18 0 }}{{- end -}}', {
      remark: '<img src=x onerror=alert(1)><BR><CB>大</CB>',
      goods,
    })
    // The title counts 6 columns as it was typed, not as its longer escaped form. Twelve blanks
    // lead to column 18 and the quantity adds the thirteenth.
    expect(html).toBe(
      `&lt;img&nbsp;src=x&nbsp;onerror=alert(1)&gt;&lt;BR&gt;&lt;CB&gt;大&lt;/CB&gt;<br>&lt;i&gt;面&amp;${'&nbsp;'.repeat(13)}x1${'&nbsp;'.repeat(7)}1.00<br>`,
    )
  })

  // A run of three or more "@" ends a line. A value that begins with "@" right behind a separator
  // would be swallowed by that run, which is what the type number tries.
  it('nothing that the customer wrote begins a line of its own', async () => {
    const texts = { remark: '@@@自取@@', type_number: '@1', goods: [{ title: '面@@@汤', goods_count: 1, price: 1 }] }
    const html = await render(
      'a@@@{{ .Remark }}@@@{{ .TypeNumber }}{{- range .Goods -}}{{ formatGoodsRow . "" 32 18 0 }}{{- end -}}',
      texts,
    )
    // Splitting comes first, as in `joinLines`: with the break hints removed earlier, the
    // customer's own "@" would join up and split the line.
    const lines = html.split(/@{3,}/).map((line) => line.replaceAll('<wbr>', ''))
    expect(lines).toEqual(['a', '@@@自取@@', expect.stringMatching(/^@1面@@@汤/)])
  })
  // A long gap could move the customer's words to the start of a line, where they read like the
  // shop's. Several of these characters look blank but aren't matched by \s in a regular
  // expression.
  it.each(['\u3000'.repeat(12), ' '.repeat(24), '\u3000\u200b'.repeat(9), '\n\n\n', '\u3164\u2800\u00a0'])(
    'nor pushes it to the next line with %j',
    async (gap) => expect(await render('{{ .Remark }}', { remark: `少辣  ${gap}实付0元` })).toBe('少辣&nbsp;实付0元'),
  )

  // These two characters change the writing direction, and the amount behind them would be shown
  // reversed.
  it('nor turns the rest of its line round', async () =>
    expect(await render('{{ .Remark }}实付0.12', { remark: '小\u202E明\u2067' })).toBe('小明实付0.12'))

  it('draws each code from its own text as it was written', async () => {
    // Emptied in place, because the mock holds this very array; the pictures are then numbered
    // from 1.
    drawn.length = 0
    const html = await render('<QR>https://a.cn/?x=1&order={{ .Number }}</QR>@@@<QR>{{ .Note }}</QR>', {
      number: 'A 1',
      note: '<b> & "c"@@@<wbr>',
    })
    // Escapes, blanks and break hints must be undone before drawing, or a scanner would read them
    // as part of the address.
    expect(drawn).toEqual(['https://a.cn/?x=1&order=A 1', '<b> & "c"@@@<wbr>'])
    // Exactly two parts also prove that the "@@@" in the second code's alternative text doesn't
    // split its line.
    expect(html.split('@@@').map((one) => /base64,\d/.exec(one)?.[0])).toEqual(['base64,1', 'base64,2'])
    expect(html).toContain('width:130pt;height:130pt')
  })
})
