import { expect, test, vi } from 'vitest'
import type { AreaDraft } from '@/api/AgentApi'
import type { RingPoint } from '@/components/zones/zone'
import { createAreaEditor } from './areaEditor'

const ring = (points: number, lat = 0): RingPoint[] => Array.from({ length: points }, (_, lng) => ({ lng, lat }))
const stored = (id: number): AreaDraft => ({ id, title: `区${id}`, thumb: '', status: 1, mod: [2], area: ring(4) })

/** An editor on a fake map, whose `tools` are the polygon editors that are open. */
function editorOf(count: number, { disabled = false, modules = ['sv', 'store'] } = {}) {
  const tools = new Set<{ changed: (ring: RingPoint[]) => void; finished?: () => void }>()
  function openTool(_row: unknown, changed: (ring: RingPoint[]) => void, finished?: () => void) {
    const tool = { changed, finished }
    tools.add(tool)
    expect(tools.size).toBe(1)
    return () => void tools.delete(tool)
  }
  const warn = vi.fn()
  const editor = createAreaEditor({ isDisabled: () => disabled, hasModule: (key) => modules.includes(key), warn })
  const canvas = {
    show() {},
    fit() {},
    draw: openTool,
    adjust: openTool,
    squareMetres: () => 1234567,
    centre: () => ({ lng: 0, lat: 0 }),
  }
  editor.open(
    canvas,
    Array.from({ length: count }, (_, at) => stored(at + 1)),
  )
  return { ...editor, warn, tool: () => [...tools][0]!, row: (at: number) => editor.rows.value[at]! }
}

test('a drawn outline goes on to be adjusted, and travels with its size', () => {
  const editor = editorOf(1)
  editor.add()
  editor.tool().changed(ring(3))
  editor.tool().finished!()
  expect(editor.mode.value).toBe('editing')
  editor.tool().changed(ring(5))
  expect(editor.collect()![1]).toMatchObject({ id: 0, mod: [2, 6], store_rake: {}, area: ring(5), ringArea: 1.234 })
  expect(editor.mode.value).toBe('idle')
})

test('an outline of two points holds up everything else', () => {
  const editor = editorOf(1)
  editor.add()
  editor.tool().changed(ring(2))
  editor.add()
  editor.takeDistrict('城东区', [ring(9)])
  editor.clickShape(editor.row(0))
  expect(editor.collect()).toBeUndefined()
  expect(editor.warn).not.toHaveBeenCalled()
  editor.select(editor.row(0))
  editor.endDrawing()
  expect(editor.warn).toHaveBeenCalledTimes(2)
  expect([editor.rows.value.length, editor.current.value, editor.mode.value]).toEqual([2, editor.row(1), 'drawing'])
})

test('an outline left unfinished by a deletion is not saved', () => {
  const editor = editorOf(1)
  editor.add()
  editor.remove(editor.row(0))
  expect(editor.collect()).toBeUndefined()
  expect(editor.mode.value).toBe('drawing')
})

test.each([
  ['the first of the longest rings', [ring(4), ring(5000, 1), ring(5000, 2)], ring(5000, 1)],
  ['nothing above 5000 points', [ring(4), ring(5001)], undefined],
])('a district gives %s', (_name, boundaries, outline) => {
  const editor = editorOf(1)
  editor.takeDistrict('城东区', boundaries)
  expect(editor.collect()![1]?.area).toEqual(outline)
})

test('a replaced outline moves its area to the end, and later edits go to it', () => {
  const editor = editorOf(2)
  editor.select(editor.row(0))
  editor.takeDistrict('城东区', [ring(9)])
  editor.tool().changed(ring(7))
  expect(editor.collect()!.map(({ id, title, area }) => [id, title, area.length])).toEqual([
    [2, '区2', 4],
    [1, '区1', 7],
  ])
})

test.each([
  ['with 20 areas', 20, false],
  ['while disabled', 1, true],
])('nothing is added or replaced %s', (_name, count, disabled) => {
  const editor = editorOf(count, { disabled })
  editor.select(editor.row(0))
  editor.takeDistrict('城东区', [ring(9)])
  editor.add()
  expect(editor.rows.value.map(({ zone }) => zone.area.length)).toEqual(Array(count).fill(4))
})

test('only what was changed here counts as unsaved', () => {
  const editor = editorOf(2)
  editor.select(editor.row(0))
  editor.endEditing()
  expect(editor.isChanged()).toBe(false)
  editor.row(0).zone.title = '大学城'
  expect(editor.isChanged()).toBe(true)
  editor.handOver(editor.row(0))
  expect(editor.isChanged()).toBe(false)
  editor.remove(editor.row(0))
  expect(editor.isChanged()).toBe(true)
})

test.each([
  ['all that were stored', 1, true],
  ['one that was only drawn here', 0, false],
])('an area list without %s is refused: %d, %s', (_name, stored, isEmptied) => {
  const editor = editorOf(stored)
  editor.takeDistrict('城东区', [ring(9)])
  for (const row of editor.rows.value) editor.remove(row)
  expect(editor.isEmptied()).toBe(isEmptied)
})

test('nothing is handed over before the map is there, nor without an area', () => {
  expect(createAreaEditor({ isDisabled: () => false, hasModule: () => true, warn() {} }).collect()).toBeUndefined()
  const editor = editorOf(0)
  expect(editor.collect()).toBeUndefined()
  expect(editor.warn).toHaveBeenCalledWith('您还未划分区域', '提示')
})
