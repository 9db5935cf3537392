import { expect, test, vi } from 'vitest'
import type { AreaDraft } from '@/api/AgentApi'
import { fakeMap } from '@/components/zones/fakeMap'
import type { RingPoint } from '@/components/zones/zone'
import { notifyWarning } from '@/core/notice'
import { createAreaEditor } from './areaEditor'

vi.mock('@/core/notice')
const warn = vi.mocked(notifyWarning)

const ring = (points: number, lat = 0): RingPoint[] => Array.from({ length: points }, (_, lng) => ({ lng, lat }))
const stored = (id: number): AreaDraft => ({ id, title: `区${id}`, thumb: '', status: 1, mod: [2], area: ring(4) })

function editorOf(count: number, { disabled = false, modules = ['sv', 'store'] } = {}) {
  const { open, shapes, tool } = fakeMap()
  const editor = createAreaEditor({ isDisabled: () => disabled, hasModule: (key) => modules.includes(key) })
  editor.open(
    open,
    Array.from({ length: count }, (_, at) => stored(at + 1)),
  )
  warn.mockClear()
  return { ...editor, shapes, tool, row: (at: number) => editor.rows.value[at]! }
}

test('a drawn outline goes on to be adjusted, and travels with its size', () => {
  const editor = editorOf(1)
  editor.add()
  editor.tool().changed(ring(3))
  editor.tool().finished()
  expect(editor.mode.value).toBe('editing')
  editor.tool().changed(ring(5))
  expect(editor.areas.value[1]).toMatchObject({ id: 0, mod: [2, 6], area: ring(5), ringArea: 1.234 })
})

test('terms that nobody has chosen can be chosen, and do not travel', () => {
  const editor = editorOf(1)
  editor.takeDistrict('城东区', [ring(4)])
  editor.row(0).zone.title = '大学城'
  for (const at of [0, 1]) {
    expect(editor.row(at).zone.store_rake).toEqual({})
    expect(editor.areas.value[at]).not.toHaveProperty('store_rake')
    expect(editor.areas.value[at]).not.toHaveProperty('ladder_list')
  }
  editor.row(1).zone.store_rake!.rake_type = 1
  expect(editor.areas.value[1]!.store_rake).toEqual({ rake_type: 1 })
})

test('an outline of two points holds up everything else', () => {
  const editor = editorOf(1)
  editor.add()
  editor.tool().changed(ring(2))
  editor.add()
  editor.takeDistrict('城东区', [ring(9)])
  editor.shapes()[0]!.click()
  expect(editor.areas.value).toHaveLength(1)
  expect(warn).not.toHaveBeenCalled()
  editor.select(editor.row(0))
  editor.finish()
  expect(warn).toHaveBeenCalledTimes(2)
  expect([editor.rows.value.length, editor.current.value, editor.mode.value]).toEqual([2, editor.row(1), 'drawing'])
})

test('a drawing goes on while another area is deleted, or saved elsewhere', () => {
  const editor = editorOf(2)
  editor.add()
  editor.tool().changed(ring(2))
  editor.remove(editor.row(0))
  editor.follow([{ ...stored(2), title: '新城' }, stored(3)])
  expect(editor.areas.value.map(({ title }) => title)).toEqual(['新城', '区3'])
  expect([editor.isUnfinished(), editor.row(2).zone.area]).toEqual([true, ring(2)])
  editor.tool().changed(ring(3))
  editor.finish()
  expect(editor.areas.value.map(({ id }) => id)).toEqual([2, 3, 0])
})

test('the form of an area stays open when the area gets its number', () => {
  const editor = editorOf(0)
  editor.takeDistrict('城东区', [ring(4)])
  const { zone } = editor.row(0)
  editor.follow([{ ...editor.areas.value[0]!, id: 7, agent_id: 1 }])
  zone.title = '大学城'
  expect(editor.areas.value).toMatchObject([{ id: 7, title: '大学城', area: ring(4) }])
})

test.each([
  ['the first of the longest rings', [ring(4), ring(5000, 1), ring(5000, 2)], ring(5000, 1)],
  ['nothing above 5000 points', [ring(4), ring(5001)], undefined],
])('a district gives %s', (_name, boundaries, outline) => {
  const editor = editorOf(1)
  editor.takeDistrict('城东区', boundaries)
  expect(editor.areas.value[1]?.area).toEqual(outline)
})

test('a replaced outline moves its area to the end, and later edits go to it', () => {
  const editor = editorOf(2)
  editor.select(editor.row(0))
  editor.takeDistrict('城东区', [ring(9)])
  editor.tool().changed(ring(7))
  expect(editor.areas.value.map(({ id, title, area }) => [id, title, area.length])).toEqual([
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

test('an area travels as it came until it is changed: the map measures it anew', () => {
  const editor = editorOf(2)
  editor.select(editor.row(0))
  editor.finish()
  expect(editor.areas.value).toEqual([stored(1), stored(2)])
  editor.row(0).zone.title = '大学城'
  expect(editor.areas.value).toEqual([{ ...stored(1), title: '大学城', ringArea: 1.234 }, stored(2)])
})
