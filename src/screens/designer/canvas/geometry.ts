import { boxOf, pageUuid, type Box, type PosterWidget, type Size } from './design'

export type Edge = 'top' | 'bottom' | 'left' | 'right'
export type Alignment = 'left' | 'ch' | 'right' | 'top' | 'cv' | 'bottom'

/** A position along one axis, kept on the page. What is larger than the page stays at 0. */
export const keepInside = (position: number, length: number, pageLength: number) =>
  Math.max(0, Math.min(position, pageLength - length))

/** What changes when one edge of `origin` is pulled by `x` and `y`. */
export function resizeEdge(
  edge: Edge,
  origin: Box,
  { x, y }: { x: number; y: number },
  { minWidth, minHeight }: { minWidth: number; minHeight: number },
  page: Size,
): Partial<Box> {
  const right = origin.left + origin.width
  const bottom = origin.top + origin.height
  if (edge === 'right') return { width: Math.min(Math.max(origin.width + x, minWidth), page.width - origin.left) }
  if (edge === 'bottom') return { height: Math.min(Math.max(origin.height + y, minHeight), page.height - origin.top) }
  if (edge === 'left') {
    const left = Math.min(Math.max(origin.left + x, 0), right - minWidth)
    return { left, width: right - left }
  }
  const top = Math.min(Math.max(origin.top + y, 0), bottom - minHeight)
  return { top, height: bottom - top }
}

export function alignedPlace({ left, top, width, height }: Box, frame: Box, align: Alignment) {
  const places = {
    left: { left: frame.left },
    ch: { left: frame.left + (frame.width - width) / 2 },
    right: { left: frame.left + frame.width - width },
    top: { top: frame.top },
    cv: { top: frame.top + (frame.height - height) / 2 },
    bottom: { top: frame.top + frame.height - height },
  }
  return { left, top, ...places[align] }
}

/** The list with one widget a step higher (1) or lower (-1). A grouped widget stays among its siblings. */
export function moveInOrder(widgets: PosterWidget[], uuid: string, step: 1 | -1): PosterWidget[] {
  const from = widgets.findIndex((widget) => widget.uuid === uuid)
  const moved = widgets[from]
  if (!moved) return widgets
  function nextOnPage(start: number) {
    let index = start + step
    while (widgets[index] && widgets[index]!.parent !== pageUuid) index += step
    return index
  }

  let to = from + step
  if (moved.parent === pageUuid) {
    to = nextOnPage(from)
    // Upwards past a group means past its widgets too, which follow it in the list.
    if (step === 1 && widgets[to]?.isContainer) to = nextOnPage(to) - 1
  } else if (widgets[to]?.parent !== moved.parent) return widgets

  const others = widgets.filter((widget) => widget !== moved)
  others.splice(Math.max(0, to), 0, moved)
  return others
}

/** The rows of the layer list: topmost first, each group followed by its widgets. */
export function layerOrder(widgets: PosterWidget[]): PosterWidget[] {
  const topFirst = [...widgets].reverse()
  const inside = (uuid: string) => topFirst.filter(({ parent }) => parent === uuid)
  const listed = inside(pageUuid).flatMap((widget) => [widget, ...(widget.isContainer ? inside(widget.uuid) : [])])
  return [...new Set([...listed, ...topFirst])]
}

const guideTolerance = 1
const columnsOf = ({ left, width }: Box) => [left, left + width, left + width / 2]
const rowsOf = ({ top, height }: Box) => [top, top + height, top + height / 2]

/** The edges and middles of the siblings, and of the page, that the active widget lines up with. */
export function guidesFor(active: PosterWidget, widgets: PosterWidget[], page: Size) {
  const boxes = widgets.filter(({ uuid, parent }) => uuid !== active.uuid && parent === active.parent).map(boxOf)
  if (active.parent === pageUuid) boxes.unshift({ left: 0, top: 0, width: page.width, height: page.height })
  function touched(linesOf: (box: Box) => number[]) {
    const own = linesOf(boxOf(active))
    const lines = [...new Set(boxes.flatMap(linesOf))]
    return lines.filter((line) => own.some((position) => Math.abs(position - line) <= guideTolerance))
  }
  return { horizontal: touched(rowsOf), vertical: touched(columnsOf) }
}

export const gridLines = (pageLength: number, cell: number) =>
  Array.from({ length: Math.floor((pageLength - 2) / cell) + 1 }, (_, index) => index * cell)

export const bestFitZoom = (area: Size, page: Size) =>
  Math.min((100 * (area.width - 142)) / page.width, (100 * (area.height - 122)) / page.height)
