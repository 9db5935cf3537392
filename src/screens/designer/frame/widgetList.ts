import { computed, ref, watch } from 'vue'
import { moveItem } from '@/components/list/sortable'
import { notifyError } from '@/core/notice'
import { deepClone } from '@/core/tools'
import { widgetOf, type DiyWidget, type PaletteEntry } from '../shared/diyPage'
import { isSameContent } from './unsavedDesign'

interface WidgetListOptions {
  noun?: string
  /** Completes a widget that is added or copied. */
  prepare?: (widget: DiyWidget) => DiyWidget
}

/** A page's widgets with the active one. A widget that carries no limit has that of the palette. */
export function useWidgetList(
  widgets: () => DiyWidget[],
  componentsList: readonly PaletteEntry[],
  { noun = '页面', prepare = (widget) => widget }: WidgetListOptions = {},
) {
  const active = ref(-1)
  const activeWidget = computed<DiyWidget | undefined>(() => widgets()[active.value])
  watch(widgets, () => (active.value = -1), { flush: 'sync' })

  const threshold = computed(() => {
    const counts = new Map<string, number>()
    for (const { key } of widgets()) counts.set(key, (counts.get(key) ?? 0) + 1)
    return counts
  })
  const countOf = (key: string) => threshold.value.get(key) ?? 0

  /** Entries may share a key: the best is the one with the widget's own kind or binding. */
  function entryOf({ key, data }: DiyWidget) {
    const ofKey = componentsList.filter((entry) => entry.key === key)
    const kindField = key === 'card' ? 'mode' : 'type'
    return ofKey.find((entry) => entry.data[kindField] === data?.[kindField]) ?? ofKey[0]
  }

  function insert(widget: DiyWidget) {
    const index = active.value < 0 ? widgets().length : active.value + 1
    widgets().splice(index, 0, prepare(widget))
    active.value = index
  }

  function addComponent(entry: PaletteEntry) {
    if (countOf(entry.key) < (entry.total ?? 0)) insert(widgetOf(entry))
  }

  function copyComponent() {
    const widget = activeWidget.value
    if (!widget) return
    if (countOf(widget.key) < (widget.total ?? entryOf(widget)?.total ?? 0)) insert(deepClone(widget))
    else notifyError(`组件已达到数量限制，过多会导致${noun}缓慢哦~`)
  }

  /** Whether somebody has worked on a widget, so that a new one from the palette can't replace it. */
  function isFilled(widget: DiyWidget) {
    const entry = entryOf(widget)
    return !entry || !isSameContent(widget, prepare(widgetOf(entry)))
  }

  function removeComponent() {
    if (!activeWidget.value) return
    widgets().splice(active.value, 1)
    active.value = Math.min(active.value, widgets().length - 1)
  }

  function moveComponent(from: number, to: number) {
    const shown = activeWidget.value
    if (moveItem(widgets(), from, to) && shown) active.value = widgets().indexOf(shown)
  }

  // Widgets have no id, and each needs an editor of its own.
  const keys = new WeakMap<DiyWidget, number>()
  let lastKey = 0
  const keyOf = (widget: DiyWidget) => keys.get(widget) ?? keys.set(widget, ++lastKey).get(widget)!
  const nameOf = (widget: DiyWidget) => entryOf(widget)?.name ?? widget.key

  return {
    widgets,
    active,
    activeWidget,
    countOf,
    entryOf,
    nameOf,
    keyOf,
    isFilled,
    addComponent,
    copyComponent,
    removeComponent,
    moveComponent,
  }
}

export type WidgetList = ReturnType<typeof useWidgetList>
