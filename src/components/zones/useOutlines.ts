import { computed, shallowRef } from 'vue'
import { notifyWarning } from '@/core/notice'
import type { OpenMap } from '../map/useMap'
import {
  colourOf,
  fewestPoints,
  fitMargins,
  pathOf,
  pointsOf,
  shapeLook,
  squareKilometres,
  type RingPoint,
} from './zone'

/** A row of the list beside the map, whose outline the map shows. */
export interface Outlined {
  zone: { area: RingPoint[]; ringArea?: number }
}

interface OutlinesHost {
  /** Nobody may change an outline now. */
  isLocked: () => boolean
  /** A person has changed an outline or taken one away. */
  changed?: () => void
  /** A person has finished drawing or adjusting an outline. */
  finished?: (mode: 'drawing' | 'editing') => void
}

type Drawn = { target: AMap.Polygon }

export const warn = (message: string) => notifyWarning(message, '提示')
export const tooFewPoints = '绘制要至少三个点才可以形成多边形哦~'
const warnTooFew = () => warn(tooFewPoints)
export const isClosed = ({ zone }: Outlined) => zone.area.length >= fewestPoints

/** Outlines on a map: each is drawn corner by corner, then adjusted by its corners, one at a time. */
export function useOutlines<Row extends Outlined>({ isLocked, changed = () => {}, finished = () => {} }: OutlinesHost) {
  const rows = shallowRef<Row[]>([])
  /** What a person holds: the pencil for a new outline, or the handles of one that is there. */
  const held = shallowRef<{ mode: 'drawing' | 'editing'; row: Row; tool: AMap.PolygonEditor }>()
  const mode = computed(() => held.value?.mode ?? 'idle')
  const current = computed(() => held.value?.row)
  const shapes = new Map<Row, AMap.Polygon>()
  let open: OpenMap

  const isDrawing = () => mode.value === 'drawing'
  const isBeingDrawn = (row: Row) => isDrawing() && row === current.value

  function setRing({ zone }: Row, ring: RingPoint[]) {
    zone.area = ring
    zone.ringArea = ring.length < fewestPoints ? 0 : squareKilometres(open.service.GeometryUtil.ringArea(pathOf(ring)))
  }
  /** A person has changed the corners of this shape. */
  function takeCorners(row: Row, shape: AMap.Polygon) {
    setRing(row, pointsOf(shape))
    changed()
  }

  function addShape(row: Row, look: AMap.PolygonOptions) {
    // The map hears clicks on its outlines too, or none could begin or end there.
    const shape = new open.service.Polygon({ ...look, bubble: true })
    shape.on('click', () => {
      if (!isLocked() && !isDrawing() && row !== current.value) edit(row)
    })
    shapes.set(row, shape)
    open.map.add(shape)
  }
  /** Shows these rows and their closed outlines, each in the colour of its row, and no others. */
  function show(wanted = rows.value) {
    rows.value = wanted
    for (const [row, shape] of shapes) {
      if (wanted.includes(row) && isClosed(row)) continue
      open.map.remove(shape)
      shapes.delete(row)
    }
    for (const [index, row] of wanted.entries()) {
      if (!isClosed(row) || isBeingDrawn(row)) continue
      const look = shapeLook(row.zone.area, index)
      if (shapes.has(row)) shapes.get(row)!.setOptions(look)
      else addShape(row, look)
    }
  }
  function fit(wanted: Row[], ...markers: AMap.Marker[]) {
    const overlays = wanted.flatMap((row) => shapes.get(row) ?? [])
    if (overlays.length) open.map.setFitView([...overlays, ...markers], false, fitMargins)
  }

  /** Ends drawing and adjusting. What was drawn or changed stays. */
  function closeTool() {
    const closed = held.value
    held.value = undefined
    closed?.tool.close()
    if (closed?.mode === 'editing') setRing(closed.row, pointsOf(shapes.get(closed.row)!))
    show()
  }
  function begin(row: Row, wanted: 'drawing' | 'editing') {
    closeTool()
    const colour = colourOf(rows.value.indexOf(row))
    const tool = new open.service.PolygonEditor(open.map, shapes.get(row), {
      createOptions: { strokeColor: colour, fillColor: colour },
    })
    tool.setAdsorbPolygons([...shapes.values()])
    held.value = { mode: wanted, row, tool }
    return tool
  }

  function draw(row: Row) {
    const pencil = begin(row, 'drawing')
    setRing(row, [])
    pencil.on('addnode', ({ target }: Drawn) => {
      if (held.value?.tool === pencil) takeCorners(row, target)
    })
    // The map's own way to end a drawing was used.
    pencil.on('add', ({ target }: Drawn) => {
      if (held.value?.tool === pencil) {
        takeCorners(row, target)
        if (isClosed(row)) edit(row, [row])
        else {
          warnTooFew()
          draw(row)
        }
      }
      open.map.remove(target)
    })
    pencil.open()
  }
  function edit(row: Row, inView: Row[] = []) {
    const handles = begin(row, 'editing')
    for (const change of ['adjust', 'addnode', 'removenode'] as const)
      handles.on(change, () => takeCorners(row, shapes.get(row)!))
    handles.open()
    fit(inView)
  }

  /** Goes on with this outline. One that is still being drawn has to be closed first. */
  function select(row: Row) {
    if (isLocked()) return
    if (isDrawing() && !isClosed(current.value!)) {
      if (row !== current.value) warnTooFew()
    } else if (isClosed(row)) edit(row, rows.value)
    else draw(row)
  }
  /** A person wants no more changes to what is being drawn or adjusted. */
  function finish() {
    const done = held.value
    if (!done) return
    if (!isClosed(done.row)) return warnTooFew()
    closeTool()
    finished(done.mode)
  }
  function remove(row: Row) {
    if (isLocked()) return
    // Another one that is being drawn goes on.
    if (!isDrawing() || isBeingDrawn(row)) closeTool()
    show(rows.value.filter((other) => other !== row))
    changed()
  }

  function start(made: OpenMap) {
    open = made
    made.map.on('rightclick', () => {
      if (mode.value === 'editing') finish()
    })
  }

  return {
    rows,
    current,
    mode,
    start,
    isBeingDrawn,
    setRing,
    show,
    fit,
    draw,
    edit,
    closeTool,
    select,
    finish,
    remove,
  }
}
