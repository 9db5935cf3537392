/*
 * Checks which calls label printing makes, without a real print service. A proxy takes the place
 * of the service and records each call by name and arguments in one shared list, which is emptied
 * before each test. The `print` helper sends a list of widgets through `printLabels`, and the
 * tests then search the list for text, code and style calls. Moments are checked directly, against
 * a fixed clock.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Order } from '@/api/OrderApi'
import { momentText, printLabels, type LabelWidget } from './labels'
import type { PrintService } from './printService'

vi.mock('./printService', () => ({ choosePrinter: () => {} }))

const calls: unknown[][] = []
const service = new Proxy(
  {},
  {
    // Every call answers the new length of the list, so `PRINT` never answers `false`, which
    // `printLabels` would take for a refusal.
    get:
      (_, name: string) =>
      (...given: unknown[]) =>
        calls.push([name, ...given]),
  },
) as PrintService
/**
 * The title (9 characters) and the remark (14) exceed their limits of 6 and 12, so both come out
 * shortened. One unit of goods makes one label.
 */
const order = {
  merchant_number: 12,
  type_number: 'W012',
  merchant: { title: '老街牛肉面（总店）' },
  goods_num: 1,
  remark: '不要香菜，多给一双筷子，谢谢',
  merchant_count_number: 7,
  pick_up_code: '171208',
  order_number: '2026',
  order_time: 1767225600,
  scene_form: '{"note":"轻放"}',
  goods: [{ id: 5, title: '面', goods_count: 1, price: 9, standard: '大', attach: '[蛋]', weight: 300 }],
} as unknown as Order
const print = (component: LabelWidget[], layout?: object, given = order) =>
  printLabels(service, { id: 0, title: '', type: 'local' }, given, JSON.stringify({ layout, component }), '')

beforeEach(() => {
  calls.length = 0
})
afterEach(() => {
  vi.useRealTimers()
})

// An undefined result means that no text may be added. The last row names an inherited object
// member: it must not pass for a binding, nor may `text` replace it.
it.each<[LabelWidget, string | undefined, string?]>([
  [{ type: 'p-text', text: '请趁热吃' }, '请趁热吃'],
  [{ type: 'p-text', data: '{{ $.Merchant.Title }}' }, '老街牛肉...'],
  [{ type: 'p-text', data: '{{ $.Remark }}' }, '不要香菜，多给一双筷...'],
  [{ type: 'p-text', data: '{{ $v.Standard }}{{ $v.Attach }}' }, '大[蛋]', '20.00mm'],
  [{ type: 'p-text', data: '￥{{ $v.Price | formatFloat }}' }, '￥9'],
  [{ type: 'p-text', data: '$.SceneForm', format: 'note' }, '轻放'],
  [{ type: 'p-text', data: '$.SceneForm' }, undefined],
  [{ type: 'p-text', data: '$.OrderTime' }, '1767225600'],
  [{ type: 'p-text', data: '{{ $v.ExtInfo }}' }, undefined],
  [{ type: 'p-text', data: 'constructor', text: '演示' }, undefined],
])('%j prints %s', (widget, text, height = '4mm') => {
  print([{ left: 10, top: 4, fontSize: 28, ...widget }], { width: 400, height: 160 })
  expect(calls.filter(([name]) => name === 'ADD_PRINT_TEXT')).toEqual(
    text === undefined ? [] : [['ADD_PRINT_TEXT', '0.50mm', '1.25mm', '50.00mm', height, text]],
  )
  if (text) expect(calls).toContainEqual(['SET_PRINT_STYLE', 'FontSize', 12.73])
})

// Without the check for a missing value these would print "￥undefined" and "nullg".
it.each(['￥{{ $v.Price | formatFloat }}', '{{ $v.Weight }}g'])('%s is left out without its value', (data) => {
  const goods = [{ title: '面', goods_count: 1, weight: null }] as unknown as Order['goods']
  print([{ type: 'p-text', data }], undefined, { ...order, goods })
  expect(calls.map(([name]) => name)).not.toContain('ADD_PRINT_TEXT')
})

// A known name without a value becomes empty, an unknown one stays as written, and an image that
// is no code adds nothing.
it('codes are filled from the order, bar codes with their number below', () => {
  print([
    {
      type: 'p-image',
      data: 'qrcode',
      text: '{{ $.PickUpCode }}/{{ $v.Id }}/{{ $.OrderNumber }}{{ $v.BarCode }}{{ $.Other }}',
      w: 5,
    },
    { type: 'p-image', data: 'barcode', text: '690123456789', left: 8, top: 8 },
    { type: 'p-image', data: 'logo' },
  ])
  expect(calls.filter(([name]) => name === 'ADD_PRINT_BARCODE' || name === 'SET_PRINT_STYLEA')).toEqual([
    ['ADD_PRINT_BARCODE', '0.00mm', '0.00mm', '40mm', '10mm', 'QRCode', '171208/5/2026{{ $.Other }}'],
    ['ADD_PRINT_BARCODE', '1.00mm', '1.00mm', '40mm', '20mm', 'EAN13', '690123456789'],
    ['SET_PRINT_STYLEA', 0, 'FontSize', 6],
    ['SET_PRINT_STYLEA', 0, 'ShowBarText', 1],
  ])
})

it.each([
  [366, 'duration', '1年'],
  [365, 'duration', '12月'],
  [31, 'duration', '1月'],
  [30, 'duration', '30天'],
  [3, 'days', 3],
])('%i days ago by "%s" is %s', (days, format, text) => {
  // The clock stands still, so the difference is exactly the given number of days.
  vi.useFakeTimers({ now: 1767225600_000 })
  expect(momentText(1767225600 - days * 86400, format)).toBe(text)
})

it('a label without anything on it is no print', () => expect(() => print([])).toThrow())
