// The one design that is open in the poster or the label designer. Loaded with them, never persisted.
import { computed, reactive } from 'vue'
import { createNewest } from '@/core/newest'
import { deepClone } from '@/core/tools'
import {
  blankPage,
  boxOf,
  isWidget,
  newUuid,
  pageUuid,
  withUuids,
  type CatalogueEntry,
  type PosterPage,
  type PosterWidget,
  type Size,
} from './design'
import { alignedPlace, keepInside, moveInOrder, resizeEdge, type Alignment, type Edge } from './geometry'

const maxSteps = 10
const pasteOffset = 50
const widgetPrefixes = { poster: 'w-', printer: 'p-' }
const unmeasured = { width: 0, height: 0, minWidth: 0, minHeight: 0, dir: 'all' } as const

const firstPage = blankPage({ name: '超级海报', type: 'poster', width: 750, height: 1080 })

export const poster = reactive({
  /** In percent. */
  dZoom: 100,
  dScreen: { width: 0, height: 0 },
  gridSize: { width: 0, height: 0 },
  /** Where widget and pointer were, and how large the widget was, when a drag or resize began. */
  dActiveWidgetXY: { x: 0, y: 0 },
  dMouseXY: { x: 0, y: 0 },
  dResizeWH: { width: 0, height: 0 },
  dMoving: false,
  dResizing: false,
  dShowRefLine: true,
  /** The page or a member of `dWidgets`, never a copy. */
  dActiveElement: firstPage as PosterPage | PosterWidget,
  dCopyElement: [] as PosterWidget[],
  dHoverUuid: pageUuid,
  dPage: firstPage,
  /** In drawing order. */
  dWidgets: [] as PosterWidget[],
  dHistoryParams: { index: -1, length: 0 },
  /** The widgets of the last paste, until something else is selected. */
  dSelectWidgets: [] as PosterWidget[],
})

export const activeWidget = computed(() => (isWidget(poster.dActiveElement) ? poster.dActiveElement : undefined))
export const findWidget = (uuid: string) => poster.dWidgets.find((widget) => widget.uuid === uuid)
export const childrenOf = (uuid: string) => poster.dWidgets.filter((widget) => widget.parent === uuid)
export const isSelected = (uuid: string) =>
  poster.dSelectWidgets.length
    ? poster.dSelectWidgets.some((widget) => widget.uuid === uuid)
    : poster.dActiveElement.uuid === uuid

// History

const snapshot = () => ({
  widgets: JSON.stringify(poster.dWidgets),
  page: JSON.stringify(poster.dPage),
  activeUuid: poster.dActiveElement.uuid,
})
/** The design before the first step, then one entry a step: step `index` is entry `index + 1`. */
let dHistory = [snapshot()]

const currentStep = () => dHistory[poster.dHistoryParams.index + 1]

export const canUndo = computed(() => {
  const { index, length } = poster.dHistoryParams
  return index > (length === maxSteps ? 0 : -1)
})
export const canRedo = computed(() => poster.dHistoryParams.index < poster.dHistoryParams.length - 1)

function keepHistory(entries: typeof dHistory) {
  dHistory = entries
  poster.dHistoryParams = { index: entries.length - 2, length: entries.length - 1 }
}

export function pushHistory() {
  keepHistory([...dHistory.slice(0, poster.dHistoryParams.index + 2), snapshot()].slice(-maxSteps - 1))
}

/** Restored widgets and pages are new objects: hold on to a uuid, never to a record. */
export function handleHistory(direction: 'undo' | 'redo') {
  if (!(direction === 'undo' ? canUndo : canRedo).value) return
  poster.dHistoryParams.index += direction === 'undo' ? -1 : 1
  const { widgets, page, activeUuid } = currentStep()!
  poster.dWidgets = JSON.parse(widgets) as PosterWidget[]
  poster.dPage = JSON.parse(page) as PosterPage
  poster.dActiveElement = findWidget(activeUuid) ?? poster.dPage
  const stillSelected = poster.dSelectWidgets.flatMap(({ uuid }) => findWidget(uuid) ?? [])
  poster.dSelectWidgets = stillSelected.some(({ uuid }) => uuid === activeUuid) ? stillSelected : []
}

function reChangeCanvas() {
  poster.dPage.tag = poster.dPage.tag ? 0 : 0.01
}

export function recordChange() {
  pushHistory()
  reChangeCanvas()
}

// Opening and viewing

const openings = createNewest()
/** For a late answer: tells afterwards whether the design that asked is still the open one. */
export const watchOpenDesign = openings.current

/** The first half of opening a design; `updatePage` follows. */
export function updateWidgets(widgets: PosterWidget[]) {
  for (const widget of widgets) widget.record = { ...unmeasured, ...widget.record }
  poster.dWidgets = widgets
  reChangeCanvas()
}

/** Opens a design: its history starts here, so undo never brings back another one. */
export function updatePage(page: PosterPage) {
  openings.drop()
  poster.dPage = page
  page.uuid = pageUuid
  selectWidget(pageUuid)
  reChangeCanvas()
  keepHistory([snapshot()])
}

export function selectWidget(uuid: string) {
  if (poster.dSelectWidgets.length) poster.dSelectWidgets = []
  poster.dActiveElement = findWidget(uuid) ?? poster.dPage
}

export const updateZoom = (percent: number) => void (poster.dZoom = percent)
export const updateScreen = ({ width, height }: Size) => void Object.assign(poster.dScreen, { width, height })
export const updateGridSize = ({ width, height }: Size) => void (poster.gridSize = { width, height })
export const updateHoverUuid = (uuid: string) => void (poster.dHoverUuid = uuid)
export const showRefLine = (shown: boolean) => void (poster.dShowRefLine = shown)

/** The open design without what only the canvas needs. */
export const designOnCanvas = () => ({
  layout: withoutMeasures(poster.dPage),
  components: poster.dWidgets.map(withoutMeasures),
})
const withoutMeasures = <Item extends PosterPage | PosterWidget>(item: Item): Item => ({
  ...item,
  tag: 0,
  record: {},
})

// Editing

interface FieldChange<Fields, Key extends keyof Fields> {
  key: Key
  value: Fields[Key]
  /** Records a step even if the field holds the value already. */
  pushHistory?: boolean
}

export function updatePageData<Key extends keyof PosterPage>(change: FieldChange<PosterPage, Key>) {
  if (poster.dPage[change.key] === change.value && !change.pushHistory) return
  poster.dPage[change.key] = change.value
  pushHistory()
}

function moveTo(widget: PosterWidget, { left = widget.left, top = widget.top }) {
  for (const child of widget.isContainer ? childrenOf(widget.uuid) : []) {
    child.left += left - widget.left
    child.top += top - widget.top
  }
  Object.assign(widget, { left, top })
}

/** Sets a field without limits and without a history step. A group takes its widgets along. */
export function writeField<Key extends keyof PosterWidget>(widget: PosterWidget, key: Key, value: PosterWidget[Key]) {
  if (key === 'left' || key === 'top') moveTo(widget, { [key]: value })
  else widget[key] = value
}

export function updateWidgetData<Key extends keyof PosterWidget>(
  change: FieldChange<PosterWidget, Key> & { uuid: string },
) {
  const { uuid, key, value } = change
  const widget = findWidget(uuid)
  if (!widget || (widget[key] === value && !change.pushHistory)) return
  const { dPage } = poster
  if (key === 'width')
    widget.width = Math.max(widget.record.minWidth, Math.min(Number(value), dPage.width - widget.left))
  else if (key === 'height')
    widget.height = Math.max(widget.record.minHeight, Math.min(Number(value), dPage.height - widget.top))
  else writeField(widget, key, value)
  recordChange()
}

export function addWidget(entry: CatalogueEntry) {
  const added = withUuids(entry)
  poster.dWidgets.push(...added)
  selectWidget(added[0]!.uuid)
  recordChange()
}

function chosenWidgets(): PosterWidget[] {
  const active = activeWidget.value
  if (!active) return []
  return poster.dSelectWidgets.length ? poster.dSelectWidgets : [active, ...childrenOf(active.uuid)]
}

export function deleteWidget() {
  const removed = new Set(chosenWidgets().map(({ uuid }) => uuid))
  if (!removed.size) return
  const { parent } = activeWidget.value!
  const siblings = childrenOf(parent).filter(({ uuid }) => !removed.has(uuid))
  // A group needs two widgets.
  if (parent !== pageUuid && siblings.length < 2) {
    removed.add(parent)
    for (const sibling of siblings) sibling.parent = pageUuid
  }
  poster.dWidgets = poster.dWidgets.filter(({ uuid }) => !removed.has(uuid))
  selectWidget(parent)
  recordChange()
}

export function copyWidget() {
  if (activeWidget.value) poster.dCopyElement = deepClone(chosenWidgets())
}

/** The buffer outlives the designer, but a label can't print a poster's widgets, nor a poster show a label's. */
export const canPaste = computed(() => !!poster.dCopyElement[0]?.type.startsWith(widgetPrefixes[poster.dPage.type]))

export function pasteWidget() {
  if (!canPaste.value) return
  const copies = deepClone(poster.dCopyElement).map((copy) => ({
    ...copy,
    uuid: newUuid(),
    left: copy.left + pasteOffset,
    top: copy.top + pasteOffset,
  }))
  const group = copies.find(({ isContainer }) => isContainer)
  for (const copy of copies) copy.parent = group && copy !== group ? group.uuid : pageUuid
  poster.dWidgets.push(...copies)
  selectWidget((group ?? copies[0]!).uuid)
  if (!group) poster.dSelectWidgets = copies
  recordChange()
}

export function updateAlign({ align }: { align: Alignment }) {
  const widget = activeWidget.value
  if (!widget) return
  const group = findWidget(widget.parent)
  const frame = group ? boxOf(group) : { ...poster.dPage, left: 0, top: 0 }
  const { left, top } = alignedPlace(boxOf(widget), frame, align)
  if (left === widget.left && top === widget.top) return
  moveTo(widget, { left, top })
  recordChange()
}

export function updateLayerIndex({ uuid, value }: { uuid: string; value: 1 | -1 }) {
  const moved = moveInOrder(poster.dWidgets, uuid, value)
  if (moved.every((widget, index) => widget === poster.dWidgets[index])) return
  poster.dWidgets = moved
  recordChange()
}

// Dragging and resizing

interface GestureStart {
  startX: number
  startY: number
  originX: number
  originY: number
}
interface Pointer {
  x: number
  y: number
}

/** How far the pointer has come, in the page's units. */
const travelled = ({ x, y }: Pointer) => ({
  x: Math.floor((100 * (x - poster.dMouseXY.x)) / poster.dZoom),
  y: Math.floor((100 * (y - poster.dMouseXY.y)) / poster.dZoom),
})

export function initDMove({ startX, startY, originX, originY }: GestureStart) {
  poster.dMouseXY = { x: startX, y: startY }
  poster.dActiveWidgetXY = { x: originX, y: originY }
}

export function dMove(pointer: Pointer) {
  const widget = activeWidget.value
  if (!widget) return
  poster.dMoving = true
  const { x, y } = travelled(pointer)
  const { width, height } = boxOf(widget)
  moveTo(widget, {
    left: keepInside(poster.dActiveWidgetXY.x + x, width, poster.dPage.width),
    top: keepInside(poster.dActiveWidgetXY.y + y, height, poster.dPage.height),
  })
  reChangeCanvas()
}

export function stopDMove() {
  if (poster.dMoving) pushHistory()
  poster.dMoving = false
}

export function initDResize(start: GestureStart & Size) {
  initDMove(start)
  poster.dResizeWH = { width: start.width, height: start.height }
}

export function dResize({ dirs, ...pointer }: Pointer & { dirs: Edge[] }) {
  const widget = activeWidget.value
  if (!widget) return
  poster.dResizing = true
  const origin = { left: poster.dActiveWidgetXY.x, top: poster.dActiveWidgetXY.y, ...poster.dResizeWH }
  for (const edge of dirs)
    Object.assign(widget, resizeEdge(edge, origin, travelled(pointer), widget.record, poster.dPage))
  reChangeCanvas()
}

export function stopDResize() {
  if (poster.dResizing) pushHistory()
  poster.dResizing = false
}
