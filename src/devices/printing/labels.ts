/*
 * Prints labels from a JSON template of widgets, one page for each unit of goods. `printLabels`
 * works out the page size, opens a task on the chosen printer and hands each widget to `addText`
 * or `addCode`, which place it by converting dots to millimetres. Texts come from a table keyed by
 * the exact wording of a binding, while codes have the places inside their text replaced. The
 * service keeps the current task and style itself, so the order of the calls matters.
 */
import type { Order, OrderGoodsLine } from '@/api/OrderApi'
import { parseTime } from '@/core/time'
import type { LocalPrinter } from '@/store/merchant'
import { choosePrinter, type PrintService } from './printService'
import { decoded } from './ticketLibrary'

/** Lengths of a label are printer dots. */
const dotsPerMillimetre = 8
/**
 * Millimetres, for a template whose width or height is missing, zero or not a number.
 */
const usualSize = { width: 40, height: 30 }
const lineHeight = '4mm'
/**
 * Font sizes are divided by 2.2 and then raised to this: 28 gives 12.73, but 11 would give 5 and
 * prints as 9.
 */
const smallestFont = 9
const day = 86400

export interface LabelWidget {
  type: string
  /** Which value of the order it prints; a text widget without one prints its `text`. */
  data?: string
  text?: string
  /**
   * For a moment its format, for `$.SceneForm` the field of the form to print.
   */
  format?: string
  /** Seconds added to a time. */
  offset?: number
  fontSize?: number
  top?: number
  left?: number
  /** The size of a code, as a multiple. */
  w?: number
}
export interface LabelTemplate {
  layout?: { width?: number; height?: number }
  component?: LabelWidget[]
}

/**
 * What one page is about. `number` starts at 1 and runs on through all goods lines of the order.
 */
interface Label {
  order: Order
  line: OrderGoodsLine
  number: number
}

/**
 * With limits 6 and 4, a text of 6 characters stays whole and one of 7 becomes 4 characters and
 * the dots.
 */
const shortened = (text: string | undefined, longest: number, kept: number) =>
  text && text.length > longest ? `${text.slice(0, kept)}...` : text

/**
 * Falls back to the raw form when it can't be decoded; a field that isn't in it gives undefined
 * and prints nothing.
 */
function formAnswer({ scene_form }: Order, field: string): unknown {
  try {
    return decoded(scene_form)[field]
  } catch {
    return scene_form
  }
}

/** A moment, or how long ago it was, by the format of the designer. */
export function momentText(seconds: number, format: string | undefined, offset = 0): string | number {
  if (!format) return seconds
  // The offset comes from parsed JSON and may be a text, which "+" would append instead of adding.
  const moment = seconds + Number(offset)
  if (['hh:MM', 'yyyy-mm-dd', 'mm-dd', 'yyyy-mm-dd hh:MM'].includes(format)) return parseTime(moment, format, true)
  // Rounds down, so a moment one hour ahead counts as -1 days.
  const days = Math.floor((Date.now() / 1000 - moment) / day)
  if (format === 'days') return days
  if (format !== 'duration') return moment
  // The limits themselves stay in the smaller unit: 30 days are "30天", 45 are "1月", 365 are "12月"
  // and 400 are "1年".
  return days / 365 > 1 ? `${Math.floor(days / 365)}年` : days / 30 > 1 ? `${Math.floor(days / 30)}月` : `${days}天`
}

/**
 * Undefined, null or an empty text as the answer leaves the widget out.
 */
type Fill = (label: Label, widget: LabelWidget) => unknown
/** What each binding of the label designer stands for. */
const bindings: Record<string, Fill> = {
  '#{{ $.MerchantNumber }}': ({ order }) => `#${order.merchant_number}`,
  '{{ $.TypeNumber }}': ({ order }) => order.type_number,
  '{{ $.Merchant.Title }}': ({ order }) => shortened(order.merchant?.title, 6, 4),
  '{{ $v.Id }}/{{ $.GoodsNum }}': ({ order, number }) => `${number}/${order.goods_num}`,
  '{{ $v.Title }}': ({ line }) => line.title,
  '￥{{ $v.Price | formatFloat }}': ({ line }) => ((line.price ?? '') === '' ? undefined : `￥${line.price}`),
  '{{ $v.Standard }}{{ $v.Attach }}': ({ line }) => `${line.standard ?? ''}${line.attach ?? ''}`,
  '{{ $v.Standard }}': ({ line }) => line.standard,
  '{{ $v.Attach }}': ({ line }) => line.attach,
  '{{ $v.Weight }}g': ({ line }) => ((line.weight ?? '') === '' ? undefined : `${line.weight}g`),
  '{{ $v.ExtInfo }}': ({ line }) => line.ext_info,
  '{{ $.Remark }}': ({ order }) => shortened(order.remark, 12, 10),
  '{{ $.MerchantCountNumber }}': ({ order }) => order.merchant_count_number,
  '$.SceneForm': ({ order }, { format }) => (format ? formAnswer(order, format) : undefined),
  now: (_, { format, offset }) => momentText(Math.floor(Date.now() / 1000), format, offset),
  '$.PrepareTime': ({ order }, { format, offset }) => momentText(order.prepare_time ?? 0, format, offset),
  '$.OrderTime': ({ order }, { format, offset }) => momentText(order.order_time, format, offset),
}
/** These may run over several lines. */
const tall = new Set([
  '{{ $v.Title }}',
  '{{ $v.Standard }}{{ $v.Attach }}',
  '{{ $v.Standard }}',
  '{{ $v.Attach }}',
  '{{ $v.ExtInfo }}',
])

const codeTypes: Record<string, string> = { qrcode: 'QRCode', barcode: 'EAN13' }
function codeText(text: string, { order, line }: Label): string {
  const values: Record<string, unknown> = {
    '$.PickUpCode': order.pick_up_code,
    '$v.Id': line.id,
    '$v.BarCode': line.bar_code,
    '$.OrderNumber': order.order_number,
  }
  // Only places with exactly one blank inside each pair of braces match. Names that aren't listed
  // stay visible in the code.
  return text.replace(/\{\{ (\$v?\.\w+) \}\}/g, (place, name: string) =>
    Object.hasOwn(values, name) ? String(values[name] ?? '') : place,
  )
}

const millimetres = (length: number) => `${length.toFixed(2)}mm`
/**
 * Top comes before left, as both calls that spread this pair expect. 10 dots become "1.25mm".
 */
const place = ({ top = 0, left = 0 }: LabelWidget): [string, string] => [
  millimetres(top / dotsPerMillimetre),
  millimetres(left / dotsPerMillimetre),
]

function addText(service: PrintService, widget: LabelWidget, label: Label, width: number, height: number) {
  // A binding that isn't in the table prints nothing, even if the widget has a `text`. Asking for
  // own keys keeps inherited names such as "constructor" out.
  const fill = widget.data
    ? Object.hasOwn(bindings, widget.data)
      ? bindings[widget.data]
      : undefined
    : () => widget.text
  const text = fill?.(label, widget)
  // A plain falsy check would also drop the number 0, which is a valid answer, for instance for
  // "days".
  if (text === undefined || text === null || text === '') return
  // The style applies to what is added after it, so it has to be set before the text.
  service.SET_PRINT_STYLE('FontSize', Math.max(smallestFont, Number(((widget.fontSize ?? 0) / 2.2).toFixed(2))))
  service.ADD_PRINT_TEXT(
    ...place(widget),
    millimetres(width),
    tall.has(widget.data ?? '') ? millimetres(height) : lineHeight,
    String(text),
  )
}

function addCode(service: PrintService, widget: LabelWidget, label: Label, width: number) {
  const type = codeTypes[widget.data ?? '']
  if (!type) return
  // The height is twice `w` in millimetres, so 5 gives 10mm; without it the code is 20mm high.
  service.ADD_PRINT_BARCODE(
    ...place(widget),
    `${width}mm`,
    `${widget.w ? widget.w * 2 : 20}mm`,
    type,
    codeText(widget.text ?? '', label),
  )
  if (type !== 'EAN13') return
  // Index 0 means the item added last, so both calls must directly follow the bar code.
  service.SET_PRINT_STYLEA(0, 'FontSize', 6)
  service.SET_PRINT_STYLEA(0, 'ShowBarText', 1)
}

/** Prints a label for each unit of each goods line, all in one task. Answers how many. */
export function printLabels(
  service: PrintService,
  printer: LocalPrinter,
  order: Order,
  template: string,
  task: string,
): number {
  const { layout, component = [] } = JSON.parse(template) as LabelTemplate
  // A missing layout gives NaN, which falls through to the usual size just as 0 does. A width of
  // 400 dots gives 50.
  const width = Number(layout?.width) / dotsPerMillimetre || usualSize.width
  const height = Number(layout?.height) / dotsPerMillimetre || usualSize.height
  if (!component.length) throw new Error('The label is empty')
  // Two units of one line and one of another make three pages, in the order of the lines.
  const units = (order.goods ?? []).flatMap((line) => Array.from({ length: line.goods_count }, () => line))
  // Leaves before the service is touched, so no empty task is begun.
  if (!units.length) return 0
  service.PRINT_INITA('0mm', '0mm', `${width}mm`, `${height}mm`, task)
  choosePrinter(service, printer)
  // Bare numbers are tenths of a millimetre here: 40mm is passed as 400.
  service.SET_PRINT_PAGESIZE(0, width * 10, height * 10)
  for (const [index, line] of units.entries()) {
    service.NEWPAGE()
    service.SET_PRINT_STYLE('FontName', '仿宋_GB2312')
    const label: Label = { order, line, number: index + 1 }
    for (const widget of component) {
      if (widget.type === 'p-text') addText(service, widget, label, width, height)
      else if (widget.type === 'p-image') addCode(service, widget, label, width)
    }
  }
  // Only an explicit `false` is a refusal; any other answer counts as printed.
  if (service.PRINT() === false) throw new Error('The print service refused the task')
  return units.length
}
