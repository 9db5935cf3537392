import { computed, reactive, ref } from 'vue'
import type { AreaDraft } from '@/api/AgentApi'
import type { OpenMap } from '@/components/map/useMap'
import { useOutlines } from '@/components/zones/useOutlines'
import type { RingPoint } from '@/components/zones/zone'
import { isSame, isSavedAs } from '@/core/merge'
import { notifyWarning } from '@/core/notice'
import { deepClone } from '@/core/tools'

export interface AreaRow {
  zone: AreaDraft
  /** The area as the form holds it, with how the map shows it: it measures each anew. */
  given?: { area: AreaDraft; shown: string }
}

interface AreaEditorHost {
  isDisabled: () => boolean
  hasModule: (key: string) => boolean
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

/** 0.1 degree to each side. */
const squareAround = ({ lng, lat }: RingPoint): RingPoint[] => [
  { lng: lng - 0.1, lat: lat - 0.1 },
  { lng: lng + 0.1, lat: lat - 0.1 },
  { lng: lng + 0.1, lat: lat + 0.1 },
  { lng: lng - 0.1, lat: lat + 0.1 },
]

/** The outlines on a map that are an agent's areas. Does nothing before `open`. */
export function createAreaEditor({ isDisabled, hasModule }: AreaEditorHost) {
  const ready = ref(false)
  const isLocked = () => isDisabled() || !ready.value
  const outlines = useOutlines<AreaRow>({ isLocked })
  const { rows, current, mode, isBeingDrawn, setRing, show, fit, draw, closeTool, select, remove } = outlines
  let map: AMap.Map

  /** The form has fields for the terms of every module that is on. */
  function offerTerms(area: AreaDraft) {
    for (const [terms, module] of ownTerms) if (hasModule(module)) area[terms] ??= {}
    return area
  }
  function append(area: AreaDraft, ring: RingPoint[]) {
    const row = { zone: reactive(offerTerms(area)) }
    setRing(row, ring)
    show([...rows.value, row])
    return row
  }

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
        if (row === current.value) closeTool()
        showIn(row, area)
      }
      return row
    })
    if (mode.value === 'editing' && others.has(current.value!)) closeTool()
    show([...followed, ...[...others].filter(isBeingDrawn)])
  }

  function open(made: OpenMap, areas: AreaDraft[]) {
    map = made.map
    outlines.start(made)
    follow(areas)
    ready.value = true
    fit(rows.value)
  }

  const mayGrow = () => !isLocked() && mode.value !== 'drawing' && rows.value.length < mostAreas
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
    if (longest.length > mostBoundaryPoints) return notifyWarning('区域过于复杂，建议您简单绘制', '温馨提示')
    if (current.value) replaceOutline(longest)
    else select(append({ ...blankArea(), title }, longest))
  }
  /** The area being edited gets another outline, and moves to the end of the list. */
  function replaceOutline(ring = squareAround(map.getCenter())) {
    const row = current.value
    if (!row || isLocked()) return
    remove(row)
    select(append(deepClone(row.zone), ring))
  }

  /** Corners are on the map that the form doesn't know of. */
  const isUnfinished = () => mode.value === 'drawing' && current.value!.zone.area.length > 0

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
    takeDistrict,
    replaceOutline,
    remove,
    finish: outlines.finish,
    isUnfinished,
  }
}
