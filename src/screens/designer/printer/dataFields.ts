/*
 * Lists the order values that can be inserted into a line of a ticket or voice template, each as a
 * label with an expression in Go template style. The makers at the top write the expressions and
 * can be nested, with `onlyWith` adding a condition around the line. `grouped` then stamps each
 * field with the name of its group, and `dataOptions` picks the groups that suit a scene. The
 * lists are built once at load and their order is part of their meaning, because fields are
 * recognised in a template by searching through them.
 */
import type { TemplateValue } from '@/components/editor/templateLine'
import type { PrintScene } from '@/devices/printing/kinds'
import type { TicketKind } from './printerOptions'

/** A value of the order that a line may show. */
export interface PrintDataOption extends TemplateValue {
  /** Its expression; "$data" stands for the chip's parameter. */
  value: string
  /** Wraps the whole line, for which "$content" stands. */
  encode?: string
}
/**
 * Fields are written without their group, so that one constant such as `paid` can stand in several
 * groups.
 */
type Field = Omit<PrintDataOption, 'type'>

const plain = (label: string, name: string): Field => ({ label, value: `{{ .${name} }}` })
/**
 * The filter is simply pasted behind the name: 'PayPrice' with 'formatFloat' becomes {{ .PayPrice
 * | formatFloat }}.
 */
const filtered = (label: string, name: string, filter: string) => plain(label, `${name} | ${filter}`)
const money = (label: string, name: string) => filtered(label, name, 'formatFloat')
/**
 * No space stands before "$data", so an empty parameter leaves {{ .Name }}. A parameter that is
 * set must bring its own space and pipe, as in {{ .Mobile | encryptionInfo }}.
 */
const personal = (label: string, name: string): Field => ({ ...plain(label, `${name}$data`), data: 'encryption' })
/**
 * The operand includes its own dot, unlike the names given to the other makers, because the
 * printing time passes the literal 0. Layouts are written as Go's reference time, so 01-02 15:04
 * means month, day, hour and minute.
 */
const time = (label: string, operand: string, layout = '01-02 15:04'): Field => ({
  label,
  value: `{{ formatTime ${operand} "$data" }}`,
  data: 'time',
  default: layout,
})
/** The line is printed only when the order has this value. */
const onlyWith = (name: string, field: Field): Field => ({
  ...field,
  encode: `{{- if .${name} -}}$content{{- end -}}`,
})
const optional = (label: string, name: string) => onlyWith(name, plain(label, name))
/** An amount that is missing would stop the whole ticket. */
const fee = (label: string, name: string) => onlyWith(name, money(label, name))

/**
 * Inside the range the lone dot is the current goods item. $TOTAL_WIDTH stays in the expression
 * for the renderer to fill, and the widths are pasted in unquoted as two arguments, for example 14
 * 7.
 */
const goodsRows = (row: string, widths: string) =>
  `{{- range .Goods -}}{{ ${row} . "<BR>" $TOTAL_WIDTH ${widths} }}{{- end -}}`

/** Columns of a goods line: the name's and the unit price's, and the name's where no unit price is printed. */
const goodsColumns = { ticket: { priced: '14 7', unpriced: '20 0' }, ezt: { priced: '22 8', unpriced: '30 0' } }

/**
 * The list with fixed widths comes first, since the open "$data" of the other one could also match
 * its 20 0.
 */
function goodsLists(kind: keyof typeof goodsColumns): Field[] {
  const { priced, unpriced } = goodsColumns[kind]
  return [
    { label: '商品列表（无单价）', value: goodsRows('formatGoodsRow', unpriced) },
    { label: '商品列表', value: goodsRows('formatGoodsRow', '$data'), data: 'line', default: priced },
  ]
}

const numbers = [plain('流水号', 'MerchantNumber'), plain('分类日单号', 'TypeNumber')]
const shop = [plain('店铺名称', 'Merchant.Title'), plain('店铺电话', 'Merchant.Mobile')]
const paid = money('实付金额', 'PayPrice')
const payment = filtered('支付方式', 'PayTypes', 'transformPayType')
const channel = filtered('下单渠道', 'Channel', 'transformChannel')
const remark = optional('订单备注', 'Remark')
const goodsCount = plain('商品数量', 'GoodsNum')
const pickUpCode = plain('取餐码', 'PickUpCode')
const refundReason = plain('退款原因', 'RefundReason')
const table = [
  onlyWith('Table', plain('桌号', 'Table.Title')),
  plain('餐桌区域', 'Table.AreaType.Title'),
  plain('餐桌类型', 'Table.Type.Title'),
  plain('就餐人数', 'TablewareNum'),
]
/**
 * The amount paid has no condition, while the others hide their line when the order lacks them.
 */
const amounts = [
  paid,
  fee('商品金额', 'GoodsPrice'),
  fee('餐盒费', 'BoxPrice'),
  fee('打包费', 'PackagePrice'),
  fee('配送费', 'DeliveryPrice'),
  fee('满减优惠', 'FullReductionPrice'),
  fee('新客立减', 'NewUserPrice'),
  fee('优惠合计', 'DiscountedPrice'),
  fee('订单原价', 'OrderPrice'),
  fee('商户实收', 'Item.Balance'),
  onlyWith('FullSendValue', { label: '满赠内容', value: '{{ formatSend .FullSendValue }}' }),
]

/**
 * Object.entries keeps the groups in the order they are written, on which the search for fields
 * relies. A `paid` under the key store becomes { type: 'store', label, value }.
 */
const grouped = (groups: Record<string, Field[]>): PrintDataOption[] =>
  Object.entries(groups).flatMap(([type, fields]) => fields.map((field) => ({ type, ...field })))

// Fields are sought in this order, so an expression stands before the simpler ones that it contains.
const receiptFields = (kind: keyof typeof goodsColumns) =>
  grouped({
    common: [
      ...numbers,
      plain('订单号', 'OrderNumber'),
      time('下单时间', '.OrderTime', '2006-01-02 15:04'),
      time('打印时间', '0', '2006-01-02 15:04'),
      ...goodsLists(kind),
      goodsCount,
      payment,
      channel,
      remark,
      {
        label: '联系电话',
        value: '{{- if .PickUpMobile -}}{{ .PickUpMobile }}{{- else -}}{{ .Mobile }}{{- end -}}',
      },
    ],
    merchant: [...shop, plain('店铺地址', 'Merchant.Address')],
    order: [
      {
        label: '送达说明',
        value:
          '{{- if eq .IsScheduled 1 -}}预约 {{ formatTime .ScheduledTime "01-02 15:04" }} 送达{{- else -}}立即送达，预计 {{ formatTime .ScheduledTime "15:04" }}{{- end -}}',
      },
      time('送达时间', '.ScheduledTime'),
      filtered('配送方式', 'DeliveryMethod', 'transformOrderType'),
      personal('收货人', 'Name'),
      personal('收货电话', 'Mobile'),
      optional('隐私号码', 'AxnMobile'),
      plain('收货地址', 'Address'),
      {
        label: '餐具说明',
        value: '{{- if eq .TablewareNum -1 -}}无需餐具{{- else -}}餐具 {{ .TablewareNum }} 份{{- end -}}',
      },
      optional('第三方单号', 'PlatformNumber'),
      ...amounts,
      { label: '附加费用', value: '{{- range .DeliveryAttachList -}}{{ formatAttachList . }}{{- end -}}' },
    ],
    pickup: [
      pickUpCode,
      onlyWith('PickUpTime', time('自取时间', '.PickUpTime')),
      onlyWith('PickUpMobile', personal('自取电话', 'PickUpMobile')),
      ...amounts,
    ],
    store: [...table, ...amounts],
    goods: table,
    fpay: [paid, fee('订单原价', 'OrderPrice'), fee('优惠合计', 'DiscountedPrice')],
    refund: [refundReason, paid, personal('收货人', 'Name'), personal('收货电话', 'Mobile')],
    other: [
      { label: '分割线', value: '{{ formatLine "$data" $TOTAL_WIDTH }}', data: 'line', default: '-' },
      { label: '换行', value: '<BR>' },
      personal('用户昵称', 'Member.UserName'),
      optional('用户下单次数', 'MerchantCountNumber'),
      { label: '场景表单', value: '{{ formatSceneInfo . }}' },
    ],
  })

/**
 * None of these fields takes a parameter, so there are no times, separators or goods lists here.
 * The channel sits under other instead of common, which makes no difference to what is offered, as
 * both groups are offered for each scene.
 */
const voiceFields = grouped({
  common: [...numbers, payment, goodsCount, remark],
  merchant: shop,
  order: [paid, plain('收货地址', 'Address'), filtered('配送方式', 'DeliveryMethod', 'transformOrderType')],
  pickup: [pickUpCode, paid],
  store: [...table, paid],
  goods: table,
  fpay: [paid],
  refund: [refundReason, paid],
  other: [channel, plain('用户昵称', 'Member.UserName')],
})

/**
 * Ticket and ezt differ just in the column widths of their goods lists. The Record type makes a
 * new ticket kind fail to compile until it has a list.
 */
const fieldsByKind: Record<TicketKind, PrintDataOption[]> = {
  ticket: receiptFields('ticket'),
  ezt: receiptFields('ezt'),
  voice: voiceFields,
}

/**
 * For pickup this gives common, merchant, pickup and other, in the order of the list and not of
 * the array here. A scene without a group of its own, such as queue, gets the three shared ones.
 */
export const dataOptions = (kind: TicketKind, scene: PrintScene) =>
  fieldsByKind[kind].filter(({ type }) => ['common', 'merchant', 'other', scene].includes(type))
