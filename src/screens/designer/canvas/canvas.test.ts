/*
 * Checks the design store and the geometry functions beneath it. The store tests share one
 * module-level design, so each begins with `open`, which replaces widgets, page, zoom, selection
 * and history; the copy buffer carries over. Edits go through the store's functions, and the
 * expectations read `poster`. The ordering and guide tests call pure functions on small lists.
 */
import { describe, expect, test } from 'vitest'
import { blankPage, type PosterWidget } from './design'
import { bestFitZoom, gridLines, guidesFor, layerOrder, moveInOrder, type Edge } from './geometry'
import * as design from './posterStore'

const { poster } = design
/**
 * The box spans 100 to 200 across and 100 to 150 down. A recorded size of 0 makes `boxOf` fall
 * back on `width` and `height`; the minimum of 10 limits the sizing tests.
 */
const widget = (uuid: string, fields: Partial<PosterWidget> = {}): PosterWidget => ({
  uuid,
  type: 'w-view',
  parent: '-1',
  left: 100,
  top: 100,
  width: 100,
  height: 50,
  record: { width: 0, height: 0, minWidth: 10, minHeight: 10, dir: 'all' },
  ...fields,
})
const group = { type: 'w-group', isContainer: true, left: 40, width: 300 } as const
/** "G" is a group that holds the widgets named "g…". */
const listOf = (names: string) =>
  names.split(' ').map((name) => widget(name, name === 'G' ? group : name[0] === 'g' ? { parent: 'G' } : {}))
const namesOf = (widgets: PosterWidget[]) => widgets.map(({ uuid }) => uuid).join(' ')

function open(names: string, active = '-1', type: 'poster' | 'printer' = 'poster') {
  // Widgets go in first, because `updatePage` takes the snapshot that starts the history. It also
  // selects the page, so `active` is applied last and isn't part of that snapshot.
  design.updateWidgets(listOf(names))
  design.updatePage(blankPage({ name: names, type, width: 750, height: 1080 }))
  design.updateZoom(100)
  design.selectWidget(active)
}
const setLeft = (value: number, uuid = 'A') => design.updateWidgetData({ uuid, key: 'left', value })
function undoAll() {
  while (design.canUndo.value) design.handleHistory('undo')
}

describe('history', () => {
  test('undo ends at the design as it was opened, never at an earlier one', () => {
    open('B')
    setLeft(1, 'B')
    open('A', 'A')
    expect(design.canUndo.value).toBe(false)
    design.updatePageData({ key: 'name', value: '改名' })
    setLeft(7)
    undoAll()
    expect([poster.dPage.name, poster.dWidgets]).toMatchObject(['A', [{ uuid: 'A', left: 100 }]])
    // The first snapshot had the page selected; the redo below restores one taken with A active.
    // `toBe` shows that the active element is the list's own record, not a copy.
    expect(poster.dActiveElement).toBe(poster.dPage)
    design.handleHistory('redo')
    expect(poster.dPage.name).toBe('改名')
    expect(poster.dActiveElement).toBe(poster.dWidgets[0])
  })

  test('a widget that was raised stays there when the step after it is undone', () => {
    open('A B', 'A')
    design.updateLayerIndex({ uuid: 'A', value: 1 })
    // A is already topmost, so this call records nothing and two undos are enough to get back.
    design.updateLayerIndex({ uuid: 'A', value: 1 })
    setLeft(7)
    design.handleHistory('undo')
    expect([namesOf(poster.dWidgets), design.canUndo.value]).toEqual(['B A', true])
    design.handleHistory('undo')
    expect([namesOf(poster.dWidgets), design.canUndo.value]).toEqual(['A B', false])
  })

  test('keeps ten steps, and a change after undo drops the undone ones', () => {
    open('A')
    for (let left = 1; left <= 12; left++) setLeft(left)
    undoAll()
    // Of the snapshots, the last eleven are kept, with `left` from 2 to 12. At full length undo
    // stops at index 0, which is the second snapshot: 3.
    expect([poster.dHistoryParams, poster.dWidgets[0]!.left]).toEqual([{ index: 0, length: 10 }, 3])
    // Keeps the snapshots 2 and 3 and adds 50. With only two steps, undo can now reach the first
    // snapshot, so it ends at 2.
    setLeft(50)
    expect([poster.dHistoryParams, design.canRedo.value]).toEqual([{ index: 1, length: 2 }, false])
    undoAll()
    expect(poster.dWidgets[0]!.left).toBe(2)
  })
})

describe('copy, paste and delete', () => {
  test('a pasted group has widgets of its own; a grouped widget is pasted on the page', () => {
    open('G g1 g2', 'G')
    design.copyWidget()
    design.pasteWidget()
    const [copy, ...children] = poster.dWidgets.slice(3)
    expect(children).toMatchObject([1, 2].map(() => ({ parent: copy!.uuid, left: 150, top: 150 })))
    expect([poster.dActiveElement, poster.dSelectWidgets]).toEqual([copy, []])
    design.selectWidget('g1')
    design.copyWidget()
    design.pasteWidget()
    expect(poster.dSelectWidgets).toMatchObject([{ parent: '-1' }])
    expect(new Set(poster.dWidgets.map(({ uuid }) => uuid)).size).toBe(7)
  })

  test('what was pasted is no longer selected after an undo or an addition', () => {
    open('A', 'A')
    design.copyWidget()
    design.pasteWidget()
    design.handleHistory('undo')
    expect(poster.dSelectWidgets).toEqual([])
    design.pasteWidget()
    design.addWidget(widget('', { name: '新的' }))
    // Were the pasted widget still selected, it would be deleted instead of the new one, leaving
    // 100 twice.
    design.deleteWidget()
    expect(poster.dWidgets.map(({ left }) => left)).toEqual([100, 150])
  })

  test("a poster's widget isn't pasted on a label", () => {
    open('A', 'A')
    design.copyWidget()
    open('B', '-1', 'printer')
    design.pasteWidget()
    expect(namesOf(poster.dWidgets)).toBe('B')
  })

  // Removing g1 from a group of two dissolves the group: g2 moves to the page, which becomes
  // active because G is gone. With three, G keeps two and is selected. With the page active,
  // nothing is deleted.
  test.each([
    ['A G g1 g2', 'G', 'A', '-1'],
    ['A G g1 g2', 'g1', 'A g2', '-1'],
    ['G g1 g2 g3', 'g1', 'G g2 g3', 'G'],
    ['A', '-1', 'A', '-1'],
  ])('%s without %s leaves %s', (names, active, left, nextActive) => {
    open(names, active)
    design.deleteWidget()
    expect([namesOf(poster.dWidgets), poster.dActiveElement.uuid]).toEqual([left, nextActive])
    expect(poster.dWidgets.every(({ parent }) => parent === '-1' || design.findWidget(parent))).toBe(true)
  })
})

describe('moving and sizing', () => {
  // Pointer distance is scaled by the zoom: 10 at 50% is 20, so 40 becomes 60; at 200% it is 5.
  // The far drags stop at 750 - 300 = 450 and at 0.
  test.each([
    [50, 10, 60],
    [200, 10, 45],
    [100, 900, 450],
    [100, -900, 0],
  ])('at zoom %i a drag of %i takes a group and its widgets to %i, in one step', (zoom, x, left) => {
    open('G g1', 'G')
    design.updateZoom(zoom)
    design.initDMove({ startX: 0, startY: 0, originX: 40, originY: 100 })
    design.dMove({ x: 3, y: 0 })
    design.dMove({ x, y: 0 })
    design.stopDMove()
    expect(poster.dWidgets.map((one) => one.left)).toEqual([left, left + 60])
    expect(poster.dHistoryParams.length).toBe(1)
  })

  // The opposite edge stays put: pulling left by -900 stops at 0 and widens 100 to 200, while left
  // and top by 900 stop 10 short of 200 and 150.
  test.each<[Edge[], number, object]>([
    [['right'], 900, { left: 100, width: 650 }],
    [['left'], -900, { left: 0, width: 200 }],
    [['left', 'top'], 900, { left: 190, width: 10, top: 140, height: 10 }],
    [['bottom'], -900, { top: 100, height: 10 }],
  ])('pulling %s by %i', (dirs, by, expected) => {
    open('A', 'A')
    design.initDResize({ startX: 0, startY: 0, originX: 100, originY: 100, width: 100, height: 50 })
    design.dResize({ x: by, y: by, dirs })
    design.stopDResize()
    expect(poster.dWidgets[0]).toMatchObject(expected)
  })

  test('a width stays between its minimum and the edge; alignment uses the page or the unmeasured group', () => {
    open('A G g1', 'A')
    design.updateAlign({ align: 'ch' })
    design.selectWidget('g1')
    design.updateAlign({ align: 'ch' })
    // Centring has put A at (750 - 100) / 2 = 325, so its width can reach 750 - 325 = 425. The
    // child was centred at 40 + (300 - 100) / 2 = 140.
    design.updateWidgetData({ uuid: 'A', key: 'width', value: 1000 })
    design.updateWidgetData({ uuid: 'g1', key: 'width', value: 1 })
    expect(poster.dWidgets).toMatchObject([{ left: 325, width: 425 }, {}, { left: 140, width: 10 }])
  })
})

// In the third case A goes past G, g1 and g2 and lands at index 3 of the list without A. In the
// last, g2 can't rise past B, which isn't its sibling.
test.each<[string, string, 1 | -1, string]>([
  ['A B C', 'A', 1, 'B A C'],
  ['A B C', 'A', -1, 'A B C'],
  ['A G g1 g2 B', 'A', 1, 'G g1 g2 A B'],
  ['A G g1 g2', 'A', 1, 'G g1 g2 A'],
  ['A G g1 g2 B', 'B', -1, 'A B G g1 g2'],
  ['G g1 g2 B', 'g1', 1, 'G g2 g1 B'],
  ['G g1 g2 B', 'g2', 1, 'G g1 g2 B'],
])('in %s, %s moved by %i gives %s', (names, uuid, step, expected) => {
  expect(namesOf(moveInOrder(listOf(names), uuid, step))).toBe(expected)
})

test('the layer list keeps widgets under their group, also after the group was raised', () => {
  expect(namesOf(layerOrder(listOf('A G g1 g2 B')))).toBe('B G g2 g1 A')
  expect(namesOf(layerOrder(listOf('g1 g2 B G')))).toBe('G g2 g1 B')
})

test('guides show within one pixel; the grid and the best fit follow the page', () => {
  const page = { width: 750, height: 1080 }
  const guidesAt = (top: number) => guidesFor(widget('B', { top, left: 325 }), listOf('A'), page)
  // B's top at 151 is one off A's bottom edge at 150; its middle, 325 + 50, meets the page's at
  // 375.
  expect(guidesAt(151)).toEqual({ horizontal: [150], vertical: [375] })
  expect(guidesAt(152).horizontal).toEqual([])
  expect([gridLines(750, 50).length, gridLines(1080, 50).length]).toEqual([15, 22])
  // Height decides: 100 * (800 - 122) / 1080 is about 62.78, less than the 114.4 for the width.
  expect(bestFitZoom({ width: 1000, height: 800 }, page)).toBeCloseTo(62.78)
})
