import { expect, it, vi } from 'vitest'
import type { PrintService } from '@/devices/printing/printService'
import { printLabels } from '@/devices/printing/labels'
import type { LocalPrinter } from '@/store/merchant'
import { sampleOrderFor } from '../printer/sampleOrder'
import { labelWidgetCatalogue } from './labelCatalogue'
import { parseLabelTemplate } from './labelTemplate'
import { textFormat } from './textFormat'

// Vitest lifts this above the imports, so the label printing code gets this empty `choosePrinter`
// and the real service is never loaded.
vi.mock('@/devices/printing/printService', () => ({ choosePrinter() {} }))

/**
 * Months count from 0, so 11 is December. Built in local time, so that 12:08 plus an offset of
 * 3600 seconds reads 13:08 in whatever zone the test runs.
 */
const noon = String(new Date(2020, 11, 8, 12, 8).getTime() / 1000)
/**
 * The extra minute puts the moment clearly past the full number of days, so rounding down can't
 * leave it short.
 */
const daysAgo = (days: number) => String(Math.floor(Date.now() / 1000) - days * 86400 - 60)

it.each([
  [{ text: noon, format: 'yyyy-mm-dd hh:MM', offset: 3600 }, '2020-12-08 13:08'],
  [{ text: noon, format: '', offset: 3600 }, noon],
  [{ text: '', format: 'hh:MM' }, ''],
  [{ text: '用户填写的内容', format: 'size' }, '用户填写的内容'],
  [{ text: daysAgo(365), format: 'duration' }, '12月'],
])('a text %o shows "%s"', (widget, shown) => {
  expect(textFormat(widget)).toBe(shown)
})

it('every text of the catalogue is one that the label printer fills', () => {
  const texts = labelWidgetCatalogue.flatMap(({ widget }) => widget).filter(({ type }) => type === 'p-text')
  // An empty format becomes `size`, the one field that the order's `scene_form` holds, so the
  // scene text has something to show.
  const component = texts.map((widget) => ({ ...widget, format: widget.format || 'size' }))
  const sample = sampleOrderFor('order')
  const goods = [{ ...sample.goods[1]!, attach: '[油条]', ext_info: 'B区', weight: 300 }]
  const ADD_PRINT_TEXT = vi.fn()
  // Any other method exists and returns true, so the printing code may call what it likes.
  const service = new Proxy({}, { get: (_, name) => (name === 'ADD_PRINT_TEXT' ? ADD_PRINT_TEXT : () => true) })
  const order = { ...sample, goods, scene_form: '{"size":"大"}' }
  printLabels(service as PrintService, {} as LocalPrinter, order, JSON.stringify({ component }), '')
  expect(ADD_PRINT_TEXT).toHaveBeenCalledTimes(texts.length)
})

it('a stored label gets what it lacks; other texts are refused', () => {
  expect(parseLabelTemplate('{"component":[null,{"type":"p-text","left":8}]}')).toMatchObject({
    component: [{ type: 'p-text', parent: '-1', left: 8, top: 0, uuid: expect.stringMatching(/^u.{11}$/) }],
    layout: { name: '打印机', type: 'printer', width: 320, height: 240 },
  })
  // The first isn't JSON; the other two are, but hold no object with fields.
  expect(['<C>', 'null', '[]'].map(parseLabelTemplate)).toEqual([undefined, undefined, undefined])
})
