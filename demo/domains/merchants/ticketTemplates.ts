import type { LabelTemplate, LabelWidget } from '@/devices/printing/labels'

interface Paper {
  columns: number
  name: number
  price: number
}
const papers: Record<string, Paper> = {
  ticket: { columns: 32, name: 14, price: 7 },
  ezt: { columns: 44, name: 22, price: 8 },
}

const rule = ({ columns }: Paper) => '-'.repeat(columns)
const when = (field: string, line: string) => `{{- if .${field} -}}${line}{{- end -}}`
const amount = (title: string, field: string, sign = '') =>
  when(field, `<RIGHT>${title} ${sign}{{ .${field} | formatFloat }}</RIGHT>`)

const head = (title: string) => [`<CB><B>${title}</B></CB>`, '<CB>{{ .Merchant.Title }}</CB>']
/** The titles stand over the columns that the goods fill. */
const goods = (paper: Paper) => [
  rule(paper),
  `商品${' '.repeat(paper.name - 4)}单价${' '.repeat(paper.price - 4)} 数量${' '.repeat(paper.columns - paper.name - paper.price - 9)}金额<BR>`,
  `{{- range .Goods -}}{{ formatGoodsRow . "<BR>" $TOTAL_WIDTH ${paper.name} ${paper.price} }}{{- end -}}`,
  rule(paper),
]
const remark = when('Remark', '<B>备注：{{ .Remark }}</B><BR>')
const paid = '<RIGHT><B>实付 ￥{{ .PayPrice | formatFloat }}</B></RIGHT>'
const amounts = [
  amount('餐盒费', 'BoxPrice'),
  amount('打包费', 'PackagePrice'),
  amount('配送费', 'DeliveryPrice'),
  amount('优惠', 'DiscountedPrice', '-'),
  paid,
  when('FullSendValue', '<RIGHT>{{ formatSend .FullSendValue }}</RIGHT>'),
]
const origin = ['下单时间：{{ formatTime .OrderTime "2006-01-02 15:04" }}<BR>', '订单号：{{ .OrderNumber }}<BR>']
const thanks = '<C>谢谢惠顾，欢迎再来</C>'
const table = '<B>{{ .Table.AreaType.Title }} {{ .Table.Title }}</B>  {{ .TablewareNum }}人<BR>'

const receipts: Record<string, (paper: Paper) => string[]> = {
  order: (paper) => [
    ...head('外卖 #{{ .MerchantNumber }}'),
    '<C>{{ .Channel | transformChannel }} {{ .DeliveryMethod | transformOrderType }}</C>',
    rule(paper),
    '{{- if eq .IsScheduled 1 -}}<B>预约 {{ formatTime .ScheduledTime "01-02 15:04" }} 送达</B><BR>{{- else -}}立即送达，预计 {{ formatTime .ScheduledTime "15:04" }}<BR>{{- end -}}',
    remark,
    '{{- if eq .TablewareNum -1 -}}无需餐具{{- else -}}餐具 {{ .TablewareNum }} 份{{- end -}}<BR>',
    ...goods(paper),
    ...amounts,
    rule(paper),
    '<B>{{ .Name | encryptionInfo }} {{ .Mobile | encryptionInfo }}</B><BR>',
    '<B>{{ .Address }}</B><BR>',
    '{{ formatSceneInfo . }}',
    rule(paper),
    ...origin,
    '<QR>{{ .OrderNumber }}</QR>',
    '<C>骑手扫码取餐</C>',
    thanks,
  ],
  pickup: (paper) => [
    ...head('自取 #{{ .MerchantNumber }}'),
    '<C>取餐码</C>',
    '<CB><B>{{ .PickUpCode }}</B></CB>',
    rule(paper),
    when('PickUpTime', '<B>{{ formatTime .PickUpTime "01-02 15:04" }} 来取</B><BR>'),
    remark,
    when('PickUpMobile', '手机：{{ .PickUpMobile | encryptionInfo }}<BR>'),
    ...goods(paper),
    ...amounts,
    rule(paper),
    ...origin,
    thanks,
  ],
  store: (paper) => [
    ...head('店内 {{ .TypeNumber }}'),
    rule(paper),
    when('Table', table),
    remark,
    ...goods(paper),
    ...amounts,
    '<RIGHT>{{ .PayTypes | transformPayType }}</RIGHT>',
    rule(paper),
    ...origin,
    thanks,
  ],
  goods: (paper) => [
    ...head('加菜 {{ .TypeNumber }}'),
    rule(paper),
    when('Table', table),
    remark,
    ...goods(paper),
    ...origin,
  ],
  queue: (paper) => [
    ...head('{{ .TypeNumber }}'),
    '<C>请留意叫号，过号请重新取号</C>',
    rule(paper),
    '<C>{{ formatTime 0 "2006-01-02 15:04" }}</C>',
  ],
  fpay: (paper) => [
    ...head('当面付'),
    rule(paper),
    '<CB><B>￥{{ .PayPrice | formatFloat }}</B></CB>',
    '<C>{{ .PayTypes | transformPayType }} {{ .Channel | transformChannel }}</C>',
    remark,
    rule(paper),
    ...origin,
    thanks,
  ],
  refund: (paper) => [
    ...head('退款申请 #{{ .MerchantNumber }}'),
    rule(paper),
    '<B>{{ .RefundReason }}</B><BR>',
    ...goods(paper),
    paid,
    ...origin,
  ],
}

const text = (
  data: string,
  left: number,
  top: number,
  fontSize = 20,
  more: Partial<LabelWidget> = {},
): LabelWidget => ({ type: 'p-text', data, left, top, fontSize, ...more })
const label = (...component: LabelWidget[]) =>
  JSON.stringify({ layout: { width: 320, height: 240 }, component } satisfies LabelTemplate)
const title = [text('{{ $.Merchant.Title }}', 12, 12), text('{{ $.TypeNumber }}', 244, 8, 26)]

/** Where a dish says for whom it is. */
const dish = label(
  ...title,
  text('{{ $v.Title }}', 12, 52, 28),
  text('{{ $v.Standard }}{{ $v.Attach }}', 12, 124),
  text('{{ $.Remark }}', 12, 156),
  text('$.OrderTime', 12, 200, 20, { format: 'hh:MM' }),
  text('￥{{ $v.Price | formatFloat }}', 112, 200),
  text('{{ $v.Id }}/{{ $.GoodsNum }}', 262, 200),
)
const cup = label(
  ...title,
  text('{{ $v.Title }}', 12, 48, 28),
  text('{{ $v.Standard }}{{ $v.Attach }}', 12, 120),
  text('$.OrderTime', 12, 168, 20, { format: 'yyyy-mm-dd hh:MM' }),
  { type: 'p-text', text: '请在两小时内饮用', left: 12, top: 200, fontSize: 20 },
  text('{{ $v.Id }}/{{ $.GoodsNum }}', 262, 200),
  { type: 'p-image', data: 'qrcode', text: '{{ $.PickUpCode }}', left: 226, top: 104, w: 5 },
)
const shelf = label(
  ...title,
  text('{{ $v.Title }}', 12, 48, 28),
  text('￥{{ $v.Price | formatFloat }}', 12, 92, 28),
  text('{{ $v.Weight }}g', 236, 96),
  { type: 'p-image', data: 'barcode', text: '{{ $v.BarCode }}', left: 40, top: 136, w: 6 },
)

/** What cloud speakers say. */
const spoken: Record<string, string> = {
  order: '您有新的外卖订单，{{ .MerchantNumber }}号',
  pickup: '您有新的自取订单，{{ .MerchantNumber }}号',
  store: '您有新的店内订单',
  goods: '{{ .Table.Title }}号桌加菜',
  queue: '请{{ .TypeNumber }}号顾客用餐',
  fpay: '收款{{ .PayPrice | formatFloat }}元',
  refund: '有顾客申请退款，请及时处理',
}

/** What shops print with until they design something of their own. */
export function systemTemplate(kind: string, scene: string): string {
  const paper = papers[kind]
  if (kind === 'voice') return spoken[scene] ?? ''
  if (paper) return (receipts[scene] ?? receipts.order)!(paper).join('@@@')
  return kind === 'label' && ['order', 'pickup', 'store', 'goods', ''].includes(scene) ? dish : ''
}

/** Labels that shops have designed, by the shop's id. */
export const ownLabels: Record<number, string> = { 2: cup, 3: shelf }
