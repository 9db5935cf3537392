/*
 * Supplies the functions that a ticket template may call, as one table built for each ticket with
 * the choice between paper and preview. Values come from the order unchecked: layout such as goods
 * rows, form answers and lines is returned as `Markup`, with the order's texts passed through
 * `written` first, while plain values are returned as they are. Missing values mostly become empty
 * text or "-", but an amount that is no number, or an unreadable form, throws and so stops the
 * ticket.
 */
import { ClientChannel } from '@/api/codes/channel'
import { PresentKind } from '@/api/codes/marketing'
import { PayType } from '@/api/codes/money'
import { ComboType, DeliveryMethod, SetMealSource } from '@/api/codes/order'
import { isWeighed, lineTotal, orderedQuantity } from '@/components/codes/orderedQuantity'
import { yuan, type Amount } from '@/core/money'
import { optionsComputed } from '@/core/options'
import { parseTime } from '@/core/time'
import type { FullPresentValue, Order, OrderGoodsLine, SceneFormField } from '@/api/OrderApi'
import { blanks, columnsOf } from './columns'
import type { Library } from './interpreter'
import { Markup, written } from './markup'

/**
 * Other kinds have no entry, and their group line begins without a mark.
 */
const comboMarks: Record<number, string> = {
  [ComboType.groupBuy]: '[团购]',
  [ComboType.voucher]: '[代金券]',
  [ComboType.timesCard]: '[次卡]',
}
/** So much shorter is a dividing line on paper, where its font runs wider than in the preview. */
const shorterOnPaper = 10

/** Clients by which an order came; those above 100 are outside platforms. */
const channels: Record<number, string> = {
  [ClientChannel.cashier]: '收银台',
  [ClientChannel.wechatAccount]: '微信公众号',
  [ClientChannel.wechatMiniProgram]: '微信小程序',
  [ClientChannel.h5]: 'H5',
  [ClientChannel.app]: 'APP',
  [ClientChannel.dingtalk]: '钉钉微应用',
  [ClientChannel.qqMiniProgram]: 'QQ小程序',
  [ClientChannel.magApp]: '马甲APP',
  [ClientChannel.alipayMiniProgram]: '支付宝小程序',
  [ClientChannel.douyinMiniProgram]: '抖音小程序',
}
const payments: Record<number, string> = {
  [PayType.wechat]: '微信支付',
  [PayType.alipay]: '支付宝',
  [PayType.balance]: '余额支付',
  [PayType.magApp]: '马甲支付',
  [PayType.douyin]: '抖音收银台',
  [PayType.digitalYuan]: '数字人民币',
  [PayType.unionPay]: '银联',
  [PayType.cash]: '现金支付',
  [PayType.merchantWallet]: '店铺钱包',
  [PayType.brandWallet]: '品牌钱包',
}
/** As tickets word it. */
const deliveries: Record<number, string> = {
  [DeliveryMethod.platform]: '平台配送',
  [DeliveryMethod.shop]: '商家自配送',
  [DeliveryMethod.pickup]: '店内自取',
  [DeliveryMethod.aggregated]: '平台配送',
}

/**
 * An amount with two places. An order needn't have every amount, and is cooked all the same; what is no number stops the
 * ticket, so that no wrong amount is printed.
 */
function amount(value: unknown): string {
  // These come first because `Number` turns null and an empty text into 0, and a missing amount
  // would be printed as 0.00.
  if (value === null || value === undefined || value === '') return '-'
  if (Number.isNaN(Number(value))) throw new Error(`"${String(value)}" is no amount`)
  return yuan(value as Amount)
}

/** The text of a record, or the record itself. */
export function decoded(given: unknown): Record<string, unknown> {
  // An empty text isn't parsed, since `JSON.parse` throws on it. Other unreadable text does throw,
  // and the caller decides what follows: the form stops the ticket, `fieldOfJson` goes on.
  const value: unknown = typeof given === 'string' && given ? JSON.parse(given) : given
  // Valid JSON needn't be a record: "138" parses to a number and gives an empty record here.
  return typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {}
}

/** One line of goods: the name, wrapped at the ticket's width, then price, quantity and total, each in its columns. */
function goodsRow(
  line: OrderGoodsLine,
  lineBreak: Markup | string,
  width: number,
  nameWidth: number,
  priceWidth: number,
  price: unknown,
  total: unknown,
): Markup {
  const turn = written(lineBreak)
  const group = line.group_id
    ? `${comboMarks[line.types ?? 0] ?? ''}${line.set_meal_source === SetMealSource.douyin ? '[抖音]' : ''}${line.pocket ?? ''}`
    : undefined
  // A refund takes precedence over the sign for several pieces, and already contains its star.
  const mark = Number(line.refund_num) > 0 ? `* [退款x${line.refund_num}]` : line.goods_count > 1 ? '* ' : ''
  // The group has a line of its own, so its width isn't counted in `columns`.
  let row = group === undefined ? '' : written(group) + turn
  let columns = 0
  // Iterating over a text goes by code points, so a sign of two units is neither split by a wrap
  // nor escaped in halves.
  for (const character of `${mark}${line.title}${line.standard ? `-${line.standard}` : ''}${line.attach ?? ''}`) {
    if (columns + columnsOf(character) > width) {
      row += turn
      columns = 0
    }
    // Escaped one at a time but counted as typed: "<" takes one column on paper, however long its
    // entity is.
    row += written(character)
    columns += columnsOf(character)
  }
  // The price needs a blank before it. The quantity begins with one.
  const fits = columns < nameWidth || (columns === nameWidth && !priceWidth)
  // A name of 18 columns in a width of 18 fits only without a price. Otherwise the numbers go to
  // the next line, indented by the full name width so that they stay in their columns.
  row += fits ? blanks(nameWidth - columns) : turn + blanks(nameWidth)

  const quantity = ` ${isWeighed(line) ? 'x' : ''}${orderedQuantity(line)} `
  const sum = amount(total)
  if (priceWidth) row += amount(price).padEnd(priceWidth)
  // The blanks push the total to the right edge. With widths 32, 18 and 6, " x1 " and "9.00" leave
  // 32-18-6-4-4 = 0 blanks; without a price column there are 6.
  return new Markup(row + quantity + blanks(width - nameWidth - priceWidth - quantity.length - sum.length) + sum + turn)
}

/**
 * Only the answer, unescaped; `sceneAnswers` escapes it together with its label.
 */
function answerText({ key, format, options }: SceneFormField, answer: unknown): string {
  if (key === 'form-upload') return ''
  if (key === 'form-time') return parseTime(answer as string, format || '{y}-{m}-{d}', true)
  const label = (value: unknown) => optionsComputed(value as string, options, 'value', 'label')
  if (key === 'form-radio') return label(answer)
  if (key === 'form-checkbox') return Array.isArray(answer) ? answer.map(label).join('') : ''
  return answer === null || answer === undefined ? '' : String(answer)
}

/** What the customer filled in, for an order that was made through a form. */
function sceneAnswers({ scene_id, scene_form, scene_info }: Order): Markup {
  if (!scene_id) return new Markup('')
  const answers = decoded(scene_form)
  const start = answers.start as { name?: string; mobile?: string; address?: string } | undefined
  const from = start
    ? `[${answers.startLabel || '取件地址'}]${start.name ?? ''} ${start.mobile ?? ''} ${start.address ?? ''}`
    : ''
  // Fields without a `prop` must go first, as the lookup of the answer relies on it. The break is
  // added after escaping, so it works as a tag while one typed by the customer stays text.
  const rows = (scene_info?.component ?? [])
    .filter(({ prop }) => prop)
    .map((field) => `${written(`[${field.label ?? ''}]${answerText(field, answers[field.prop!])}`)}<BR>`)
  return new Markup(written(from) + rows.join(''))
}

/**
 * An order without a present gives an empty text, which a template can also test with `if`.
 */
function present(value: FullPresentValue | undefined): string {
  if (!value) return ''
  if (value.full_type === PresentKind.redPacket) return `赠送 ${value.red?.red_activity?.fixed_money ?? ''}元红包`
  if (value.full_type === PresentKind.goods) return `赠送 共${value.goods_ids?.length ?? 0}件商品`
  return value.full_type === PresentKind.platformCredit ? '赠送 余额/积分' : (value.desc ?? '')
}

function fieldOfJson(json: unknown, key: unknown): unknown {
  try {
    const record = decoded(json)
    // Own keys only: a template asking for "toString" gets nothing instead of an inherited
    // function.
    return Object.hasOwn(record, String(key)) ? record[String(key)] : undefined
  } catch (error) {
    console.error('[打印模板]', error)
    // Text that isn't JSON is printed as it stands, so a plain table name still reaches the
    // ticket.
    return json
  }
}

/** By a layout of the back end's own language: "2006-01-02 15:04:05". */
function timeText(seconds: number | string | undefined, layout: unknown): string {
  // "2006-01-02 15:04" becomes "{y}-{m}-{d} {h}:{i}". Each part is replaced once, at its first
  // place, and the placeholders hold no digits that a later part could match.
  const parts = [
    ['2006', '{y}'],
    ['01', '{m}'],
    ['02', '{d}'],
    ['15', '{h}'],
    ['04', '{i}'],
    ['05', '{s}'],
  ] as const
  return parseTime(
    seconds === 0 ? new Date() : seconds,
    parts.reduce((format, [part, place]) => format.replace(part, place), String(layout)),
  )
}

function hideMiddle(value: unknown): string {
  const characters = [...String(value ?? '')]
  // Eleven digits show 3 and 4 with four stars between; up to nine characters show one at each
  // end, so two characters hide nothing.
  const [first, last] = characters.length > 9 ? [3, 4] : [1, 1]
  return characters.length < 2
    ? characters.join('')
    : characters
        .map((character, index) => (index < first || index >= characters.length - last ? character : '*'))
        .join('')
}

/** What ticket templates may call, by the names that they reach the interpreter with. */
export const ticketLibrary = (plain: boolean): Library => ({
  format_goods_row: (line: OrderGoodsLine, lineBreak: Markup, width: number, nameWidth: number, priceWidth: number) =>
    goodsRow(line, lineBreak, width, nameWidth, priceWidth, line.price, lineTotal(line)),
  format_purchase_goods_row: (
    line: OrderGoodsLine,
    lineBreak: Markup,
    width: number,
    nameWidth: number,
    priceWidth: number,
  ) => goodsRow(line, lineBreak, width, nameWidth, priceWidth, line.purchase_price, line.purchase_price),
  format_scene_info: sceneAnswers,
  format_attach_list: (item?: { title?: string; desc?: string }) =>
    new Markup(item ? `${written(`[${item.title ?? ''}]${item.desc ?? ''}`)}<BR>` : ''),
  // `repeat` throws on a negative count, which a line of 9 would reach on paper with 9-10.
  format_line: (text: unknown, count: number) =>
    new Markup(written(text).repeat(Math.max(0, count - (plain ? shorterOnPaper : 0)))),
  format_send: present,
  format_json: fieldOfJson,
  format_time: timeText,

  encryption_info: hideMiddle,
  format_float: amount,
  // Codes above 100 share one name; an unknown code up to 100 prints nothing.
  transform_channel: (code: number) => (code > 100 ? 'Sorvina' : (channels[code] ?? '')),
  transform_pay_type: (code: number) => payments[code] ?? '',
  transform_order_type: (code: number) => deliveries[code] ?? '',
})
