import { computed, reactive, ref, shallowRef } from 'vue'
import type { AreaDraft } from '@/api/AgentApi'
import { fewestPoints, squareKilometres, type RingPoint } from '@/components/zones/zone'
import { isSame, isSavedAs } from '@/core/merge'
import { deepClone } from '@/core/tools'

export interface AreaRow {
  zone: AreaDraft
  /** The area as the form holds it, with how the map shows it: it measures each anew. */
  given?: { area: AreaDraft; shown: string }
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
const mostBoundaryPoints = 5000
const ModuleId = { takeout: 2, sv: 6 }

/** Terms that an area may have for itself, with the module that needs them. */
const ownTerms = [
  ['store_rake', 'store'],
  ['scrm_rake', 'scrm'],
] as const
const isBlank = (value: unknown): boolean =>
  value instanceof Object ? Object.values(value).every(isBlank) : (value ?? '') === ''
const blankArea = (): AreaDraft => ({
  id: 0,
  title: '',
  thumb: '',
  status: 1,
  area: [],
  mod: [ModuleId.takeout],
})
export const isClosed = ({ zone }: AreaRow) => zone.area.length >= fewestPoints

/** 0.1 degree to each side. */
const squareAround = ({ lng, lat }: RingPoint): RingPoint[] => [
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
  const ready = ref(false)
  let canvas: AreaCanvas
  let closeTool: (() => void) | undefined

  const isLocked = () => isDisabled() || !ready.value
  const isDrawing = () => mode.value === 'drawing'
  const isBeingDrawn = (row: AreaRow) => isDrawing() && row === current.value
  const warnTooFew = () => warn('绘制要至少三个点才可以形成多边形哦~', '提示')

  function setRing({ zone }: AreaRow, ring: RingPoint[]) {
    zone.area = ring
    zone.ringArea = ring.length < fewestPoints ? 0 : squareKilometres(canvas.squareMetres(ring))
  }
  /** The form has fields for the terms of every module that is on. */
  function offerTerms(area: AreaDraft) {
    for (const [terms, module] of ownTerms) if (hasModule(module)) area[terms] ??= {}
    return area
  }
  function append(area: AreaDraft, ring: RingPoint[]) {
    const row = { zone: reactive(offerTerms(area)) }
    setRing(row, ring)
    rows.value = [...rows.value, row]
    return row
  }

  const showOutlines = () => canvas.show(rows.value.filter((row) => !isBeingDrawn(row)))

  function showIn(row: AreaRow, area: AreaDraft) {
    Object.assign(row.zone, offerTerms(deepClone(area)))
    setRing(row, row.zone.area ?? [])
    row.given = { area, shown: JSON.stringify(row.zone) }
    return row
  }
  const isUntouched = ({ zone, given }: AreaRow) => given?.shown === JSON.stringify(zone)
  function areaOf(row: AreaRow) {
    if (isUntouched(row)) return row.given!.area
    const area = deepClone(row.zone)
    // Empty terms would take the place of the platform's own.
    for (const [terms] of ownTerms) if (!row.given?.area[terms] && isBlank(area[terms])) delete area[terms]
    return area
  }
  /** What the form is to hold. An outline that is still being drawn isn't part of it. */
  const areas = computed(() => rows.value.flatMap((row) => (isBeingDrawn(row) ? (row.given?.area ?? []) : areaOf(row))))

  /** Shows the form's areas once it was read again. Rows stay, as one may be open in a drawer, and so does a drawing. */
  function follow(latest: AreaDraft[]) {
    const others = new Set(rows.value)
    const followed = latest.map((area) => {
      const row = [...others].find((row) =>
        row.zone.id ? row.zone.id === area.id : !isBeingDrawn(row) && isSavedAs(areaOf(row), area),
      )
      if (!row) return showIn({ zone: reactive(deepClone(area)) }, area)
      others.delete(row)
      if (isBeingDrawn(row)) row.given = { area, shown: '' }
      else if (!isSame(areaOf(row), area)) {
        if (row === current.value) leave()
        showIn(row, area)
      }
      return row
    })
    if (mode.value === 'editing' && others.has(current.value!)) leave()
    rows.value = [...followed, ...[...others].filter(isBeingDrawn)]
    showOutlines()
  }

  function open(map: AreaCanvas, areas: AreaDraft[]) {
    canvas = map
    follow(areas)
    ready.value = true
    canvas.fit(rows.value)
  }

  /** Ends drawing and editing. What was drawn or changed stays. */
  function leave() {
    closeTool?.()
    closeTool = current.value = undefined
    mode.value = 'idle'
    showOutlines()
  }
  function begin(row: AreaRow, wanted: 'drawing' | 'editing') {
    leave()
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
    if (isDrawing() && row !== current.value && !isClosed(current.value!)) return warnTooFew()
    if (!isClosed(row)) return draw(row)
    edit(row)
    canvas.fit(inView)
  }
  function clickShape(row: AreaRow) {
    if (!isLocked() && !isDrawing() && row !== current.value) edit(row)
  }

  const mayGrow = () => !isLocked() && !isDrawing() && rows.value.length < mostAreas
  function add() {
    if (!mayGrow()) return
    const area = blankArea()
    if (hasModule('sv')) area.mod.push(ModuleId.sv)
    draw(append(area, []))
  }

  /** A district's boundary becomes a new area, or the outline of the one being edited. */
  function takeDistrict(title: string, boundaries: RingPoint[][]) {
    if (!boundaries.length || !mayGrow()) return
    const longest = boundaries.reduce((best, ring) => (ring.length > best.length ? ring : best))
    if (longest.length > mostBoundaryPoints) return warn('区域过于复杂，建议您简单绘制', '温馨提示')
    if (current.value) replaceOutline(longest)
    else select(append({ ...blankArea(), title }, longest))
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
    // Another one that is being drawn goes on.
    if (!isDrawing() || isBeingDrawn(row)) leave()
    rows.value = rows.value.filter((other) => other !== row)
    showOutlines()
  }

  function endDrawing() {
    if (!isDrawing()) return
    if (isClosed(current.value!)) leave()
    else warnTooFew()
  }
  function endEditing() {
    if (mode.value === 'editing') leave()
  }

  /** Corners are on the map that the form doesn't know of. */
  const isUnfinished = () => isDrawing() && current.value!.zone.area.length > 0

  return {
    rows,
    current,
    mode,
    ready,
    areas,
    open,
    follow,
    add,
    select,
    clickShape,
    takeDistrict,
    replaceOutline,
    remove,
    endDrawing,
    endEditing,
    isUnfinished,
  }
}
