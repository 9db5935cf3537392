import { reactive, ref, shallowRef } from 'vue'
import type { AreaDraft } from '@/api/AgentApi'
import { fewestPoints, squareKilometres, type RingPoint } from '@/components/zones/zone'
import { deepClone } from '@/core/tools'

export interface AreaRow {
  zone: AreaDraft
}

/** What the editor needs of a map. `draw` and `adjust` open its polygon editor and return what closes it. */
export interface AreaCanvas {
  /** Shows these outlines and no others. */
  show(rows: AreaRow[]): void
  draw(row: AreaRow, changed: (ring: RingPoint[]) => void, finished: () => void): () => void
  adjust(row: AreaRow, changed: (ring: RingPoint[]) => void): () => void
  fit(rows: AreaRow[]): void
  squareMetres(ring: RingPoint[]): number
  centre(): RingPoint
}

interface AreaEditorHost {
  isDisabled: () => boolean
  hasModule: (key: string) => boolean
  warn: (message: string, title: string) => void
}

export const mostAreas = 20
export const mostBoundaryPoints = 5000
/** How far the guide has come. */
export const AreaStep = { changed: 3, declined: 4, saved: 5 }
const ModuleId = { takeout: 2, sv: 6 }

const emptyLadder = () => ({ ladder_list: [{ price: null, percent: null }] })
const blankArea = (): AreaDraft => ({
  id: 0,
  title: '',
  thumb: '',
  status: 1,
  area: [],
  mod: [ModuleId.takeout],
  ...emptyLadder(),
})
export const isClosed = ({ zone }: AreaRow) => zone.area.length >= fewestPoints

/** 0.1 degree to each side. */
export const squareAround = ({ lng, lat }: RingPoint): RingPoint[] => [
  { lng: lng - 0.1, lat: lat - 0.1 },
  { lng: lng + 0.1, lat: lat - 0.1 },
  { lng: lng + 0.1, lat: lat + 0.1 },
  { lng: lng - 0.1, lat: lat + 0.1 },
]

/** An agent's areas on a map: idle, drawing a new outline, or editing one by its corners. Does nothing before `open`. */
export function createAreaEditor({ isDisabled, hasModule, warn }: AreaEditorHost) {
  const rows = shallowRef<AreaRow[]>([])
  const current = shallowRef<AreaRow>()
  const mode = ref<'idle' | 'drawing' | 'editing'>('idle')
  const step = ref(AreaStep.changed)
  const ready = ref(false)
  /** The areas as they came, with how the map shows them: it measures each anew. */
  let opened = new Map<AreaRow, { stored: AreaDraft; shown: string }>()
  let canvas: AreaCanvas
  let closeTool: (() => void) | undefined

  const isLocked = () => isDisabled() || !ready.value
  const isDrawing = () => mode.value === 'drawing'
  const warnTooFew = () => warn('绘制要至少三个点才可以形成多边形哦~', '提示')

  function setRing({ zone }: AreaRow, ring: RingPoint[]) {
    zone.area = ring
    zone.ringArea = ring.length < fewestPoints ? 0 : squareKilometres(canvas.squareMetres(ring))
  }
  function append(area: AreaDraft, ring: RingPoint[]) {
    const row = { zone: reactive(area) }
    setRing(row, ring)
    rows.value = [...rows.value, row]
    return row
  }

  function open(map: AreaCanvas, areas: AreaDraft[]) {
    canvas = map
    rows.value = []
    opened = new Map(
      areas.map((stored) => {
        const row = append(deepClone(stored), stored.area ?? [])
        return [row, { stored, shown: JSON.stringify(row.zone) }]
      }),
    )
    ready.value = true
    canvas.show(rows.value)
    if (!areas.length) return
    step.value = AreaStep.saved
    canvas.fit(rows.value)
  }

  /** Ends drawing and editing. What was drawn or changed stays. */
  function leave() {
    closeTool?.()
    closeTool = current.value = undefined
    mode.value = 'idle'
    canvas.show(rows.value)
  }
  function begin(row: AreaRow, wanted: 'drawing' | 'editing') {
    leave()
    step.value = AreaStep.changed
    current.value = row
    mode.value = wanted
  }
  function draw(row: AreaRow) {
    begin(row, 'drawing')
    setRing(row, [])
    closeTool = canvas.draw(
      row,
      (ring) => setRing(row, ring),
      () => select(row, [row]),
    )
  }
  function edit(row: AreaRow) {
    begin(row, 'editing')
    closeTool = canvas.adjust(row, (ring) => setRing(row, ring))
  }

  function select(row: AreaRow, inView = rows.value) {
    if (isLocked()) return
    step.value = AreaStep.changed
    if (isDrawing() && row !== current.value && !isClosed(current.value!)) return warnTooFew()
    if (!isClosed(row)) return draw(row)
    edit(row)
    canvas.fit(inView)
  }
  function clickShape(row: AreaRow) {
    if (!isLocked() && !isDrawing() && row !== current.value) edit(row)
  }

  function mayGrow() {
    if (isLocked()) return false
    step.value = AreaStep.changed
    return rows.value.length < mostAreas && !isDrawing()
  }
  function add() {
    if (!mayGrow()) return
    const area = blankArea()
    if (hasModule('sv')) area.mod.push(ModuleId.sv)
    if (hasModule('store')) area.store_rake = {}
    if (hasModule('scrm')) area.scrm_rake = {}
    draw(append(area, []))
  }

  /** A district's boundary becomes a new area, or the outline of the one being edited. */
  function takeDistrict(title: string, boundaries: RingPoint[][]) {
    if (!boundaries.length || !mayGrow()) return
    const longest = boundaries.reduce((best, ring) => (ring.length > best.length ? ring : best))
    if (longest.length > mostBoundaryPoints) return warn('区域过于复杂，建议您简单绘制', '温馨提示')
    if (current.value) replaceOutline(longest)
    else select(append({ ...blankArea(), title, store_rake: emptyLadder() }, longest))
  }
  /** The area being edited gets another outline, and moves to the end of the list. */
  function replaceOutline(ring = squareAround(canvas.centre())) {
    const row = current.value
    if (!row || isLocked()) return
    remove(row)
    select(append(deepClone(row.zone), ring))
  }

  function remove(row: AreaRow) {
    if (isLocked()) return
    step.value = AreaStep.changed
    leave()
    rows.value = rows.value.filter((other) => other !== row)
    canvas.show(rows.value)
  }

  /** It belongs to another agent now. */
  function handOver(row: AreaRow) {
    remove(row)
    opened.delete(row)
  }

  function endDrawing() {
    if (!isDrawing()) return
    if (isClosed(current.value!)) leave()
    else warnTooFew()
  }
  function endEditing() {
    if (mode.value === 'editing') leave()
  }

  const isChanged = () =>
    ready.value &&
    (rows.value.length !== opened.size || rows.value.some((row) => opened.get(row)?.shown !== JSON.stringify(row.zone)))
  /** It opened with areas, and all of them were deleted here. */
  const isEmptied = () => ready.value && !rows.value.length && opened.size > 0
  /** They were saved, and the editor is about to open anew. */
  function forgetChanges() {
    ready.value = false
  }

  function copyOf(row: AreaRow) {
    const before = opened.get(row)
    return deepClone(before?.shown === JSON.stringify(row.zone) ? before.stored : row.zone)
  }

  /** Copies of the areas, untouched ones as they came; nothing while they can't be saved. */
  function collect(): AreaDraft[] | undefined {
    if (isLocked() || isDrawing()) return
    leave()
    if (!rows.value.length) return void warn('您还未划分区域', '提示')
    // Deleting another area ends a drawing, however far it had come.
    const unfinished = rows.value.find((row) => !row.zone.id && !isClosed(row))
    if (!unfinished) return rows.value.map(copyOf)
    warnTooFew()
    draw(unfinished)
  }

  return {
    rows,
    current,
    mode,
    step,
    ready,
    open,
    add,
    select,
    clickShape,
    takeDistrict,
    replaceOutline,
    remove,
    endDrawing,
    endEditing,
    isChanged,
    isEmptied,
    forgetChanges,
    handOver,
    collect,
  }
}
