import { number, Refusal, text, type Call, type Domain } from '../../kit'
import { dishLabel, ownLabels } from './labelTemplates'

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
  `<RIGHT>${when(field, `${title} ${sign}{{ .${field} | formatFloat }}`)}</RIGHT>`

const head = (title: string) => [`<CB><B>${title}</B></CB>`, '<CB>{{ .Merchant.Title }}</CB>']
/** The titles stand over the columns that the goods fill. */
const goods = (paper: Paper) => [
  rule(paper),
  `商品${' '.repeat(paper.name - 4)}单价${' '.repeat(paper.price - 4)} 数量${' '.repeat(paper.columns - paper.name - paper.price - 9)}金额`,
  `{{- range .Goods -}}{{ formatGoodsRow . "<BR>" $TOTAL_WIDTH ${paper.name} ${paper.price} }}{{- end -}}`,
  rule(paper),
]
const kitchenGoods = '{{- range .Goods -}}{{ formatGoodsRow . "<BR>" $TOTAL_WIDTH 20 0 }}{{- end -}}'
const remark = `<B>${when('Remark', '备注：{{ .Remark }}')}</B>`
const total = (title: string) => `<RIGHT><B>${title} ￥{{ .PayPrice | formatFloat }}</B></RIGHT>`
const amounts = (title = '实付') => [
  amount('餐盒费', 'BoxPrice'),
  amount('打包费', 'PackagePrice'),
  amount('配送费', 'DeliveryPrice'),
  amount('优惠', 'DiscountedPrice', '-'),
  total(title),
  `<RIGHT>${when('FullSendValue', '{{ formatSend .FullSendValue }}')}</RIGHT>`,
]
const origin = ['下单时间：{{ formatTime .OrderTime "2006-01-02 15:04" }}', '订单号：{{ .OrderNumber }}']
const thanks = '<C>谢谢惠顾，欢迎再来</C>'
const table = `<B>${when('Table', '{{ .Table.AreaType.Title }} {{ .Table.Title }}  {{ .TablewareNum }}人')}</B>`

const receipts: Record<string, (paper: Paper) => string[]> = {
  order: (paper) => [
    ...head('外卖 #{{ .MerchantNumber }}'),
    '<C>{{ .Channel | transformChannel }} {{ .DeliveryMethod | transformOrderType }}</C>',
    rule(paper),
    '<BOLD>{{- if eq .IsScheduled 1 -}}预约 {{ formatTime .ScheduledTime "01-02 15:04" }} 送达{{- else -}}立即送达，预计 {{ formatTime .ScheduledTime "15:04" }}{{- end -}}</BOLD>',
    remark,
    '{{- if eq .TablewareNum -1 -}}无需餐具{{- else -}}餐具 {{ .TablewareNum }} 份{{- end -}}',
    ...goods(paper),
    ...amounts(),
    rule(paper),
    '<B>{{ .Name | encryptionInfo }} {{ .Mobile | encryptionInfo }}</B>',
    '<B>{{ .Address }}</B>',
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
    `<B>${when('PickUpTime', '{{ formatTime .PickUpTime "01-02 15:04" }} 来取')}</B>`,
    remark,
    when('PickUpMobile', '手机：{{ .PickUpMobile | encryptionInfo }}'),
    ...goods(paper),
    ...amounts(),
    rule(paper),
    ...origin,
    thanks,
  ],
  store: (paper) => [
    ...head('店内 {{ .TypeNumber }}'),
    rule(paper),
    table,
    remark,
    ...goods(paper),
    // Guests at a table pay after their meal.
    ...amounts('合计'),
    rule(paper),
    ...origin,
    thanks,
  ],
  goods: (paper) => [...head('加菜 {{ .TypeNumber }}'), rule(paper), table, remark, ...goods(paper), ...origin],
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
    '<B>{{ .RefundReason }}</B>',
    ...goods(paper),
    total('实付'),
    ...origin,
  ],
}

/** What cloud speakers say. */
const spoken: Record<string, string> = {
  order: '您有新的外卖订单，{{ .MerchantNumber }}号@@@实付({{ .PayPrice | formatFloat }})@@@请及时处理',
  pickup: '您有新的自取订单，{{ .MerchantNumber }}号',
  store: '您有新的店内订单',
  goods: when('Table', '{{ .Table.Title }}号桌加菜'),
  queue: '请{{ .TypeNumber }}号顾客用餐',
  fpay: '收款{{ .PayPrice | formatFloat }}元',
  refund: '有顾客申请退款，请及时处理',
}

const labelScenes = ['order', 'pickup', 'store', 'goods']

/** What shops print with until they design something of their own. */
export function systemTemplate(kind: string, scene: string): string {
  const paper = papers[kind]
  if (kind === 'voice') return spoken[scene] ?? ''
  if (paper) return (receipts[scene] ?? receipts.order)!(paper).join('@@@')
  return kind === 'label' && [...labelScenes, ''].includes(scene) ? dishLabel : ''
}

/** Whose templates a request is about: a shop's, else an agent's area's, else the platform's. */
const ownerOf = ({ merchantId, source, areaId }: Call) => merchantId || (source === 'AGENT' ? `area${areaId}` : 0)
const keyOf = (owner: string | number, kind: string, scene: string, plan = 0) =>
  `ticket:${owner}:${kind}:${scene}:${plan}`

function askedKey(call: Call) {
  const { printer_type, data_type, plan } = call.input
  if (!['ticket', 'ezt', 'label', 'voice'].includes(text(printer_type))) throw new Refusal('打印机类型有误')
  return keyOf(ownerOf(call), text(printer_type), text(data_type), number(plan))
}

/** What is printed with: the asker's own default plan, else that of a shop's area, of the platform, of the system. */
function templateInUse(call: Call, kind: string, scene: string) {
  const shop = call.records.merchants.rows.find(({ id }) => id === call.merchantId)
  const saved = [ownerOf(call), ...(shop ? [`area${shop.area_id}`] : []), 0].map((owner) =>
    text(call.platform.settings.get(keyOf(owner, kind, scene))?.tmpl),
  )
  return saved.find(Boolean) ?? systemTemplate(kind, scene)
}

export const printTemplates: Domain = {
  seed(_records, _dice, { settings }) {
    for (const [shop, tmpl] of Object.entries(ownLabels))
      for (const scene of labelScenes) settings.set(keyOf(shop, 'label', scene), { tmpl })
    // The kitchen's copy, without unit prices.
    const kitchen = [
      '<CB><B>后厨 #{{ .MerchantNumber }}</B></CB>',
      remark,
      rule(papers.ticket!),
      kitchenGoods,
      ...origin,
    ]
    settings.set(keyOf(1, 'ticket', 'order', 1), { tmpl: kitchen.join('@@@') })
  },
  forEverybody: {
    'GET order/tmplList': (call) =>
      Object.fromEntries(
        ['ticket', 'ezt', 'label'].map((kind) => [
          kind,
          Object.fromEntries(
            Object.keys(receipts)
              .map((scene) => [scene, templateInUse(call, kind, scene)])
              .filter(([, template]) => template),
          ),
        ]),
      ),
    // With a plan, only what was saved under it.
    'GET order/tmpl': (call) => ({
      item:
        call.input.plan === undefined
          ? templateInUse(call, text(call.input.printer_type), text(call.input.data_type))
          : text(call.platform.settings.get(askedKey(call))?.tmpl),
    }),
    'PUT order/tmpl': (call) => {
      call.platform.settings.set(askedKey(call), { tmpl: text(call.input.tmpl) })
    },
    'DELETE order/tmpl': (call) => {
      call.platform.settings.delete(askedKey(call))
    },
  },
}
