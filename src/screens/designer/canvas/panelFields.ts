import { computed } from 'vue'
import type { PosterPage, PosterWidget } from './design'
import type { Alignment } from './geometry'
import {
  activeWidget,
  poster,
  recordChange,
  updateAlign,
  updateLayerIndex,
  updatePageData,
  updateWidgetData,
  writeField,
} from './posterStore'

export const layerBtnList = [
  { label: '上一层', key: 'zIndex', value: 1 },
  { label: '下一层', key: 'zIndex', value: -1 },
] as const

export const alignBtnList = [
  { label: '左对齐', key: 'align', value: 'left' },
  { label: '水平居中对齐', key: 'align', value: 'ch' },
  { label: '右对齐', key: 'align', value: 'right' },
  { label: '上对齐', key: 'align', value: 'top' },
  { label: '垂直居中对齐', key: 'align', value: 'cv' },
  { label: '下对齐', key: 'align', value: 'bottom' },
] as const

/** Ties controls to the fields of a record: `<NumberInput v-bind="committed('left')" />`. */
function bindFields<Fields>(
  record: () => Fields,
  write: <Key extends keyof Fields>(key: Key, value: Fields[Key]) => void,
  finish: <Key extends keyof Fields>(key: Key, value: Fields[Key]) => void,
) {
  let isUnrecorded = false
  function writeAtOnce<Key extends keyof Fields>(key: Key, value: Fields[Key]) {
    write(key, value)
    isUnrecorded = true
  }
  function recordStep() {
    if (isUnrecorded) recordChange()
    isUnrecorded = false
  }
  function bind<Key extends keyof Fields>(key: Key, take: (key: Key, value: Fields[Key]) => void) {
    return {
      modelValue: record()[key],
      'onUpdate:modelValue'(value: unknown) {
        // A number field is empty for a moment while it is retyped.
        const isRetyped = value === undefined || (value === null && typeof record()[key] === 'number')
        if (!isRetyped && value !== record()[key] && !poster.dMoving) take(key, value as Fields[Key])
      },
    }
  }
  return {
    /** Writes a field and records a history step. */
    finish,
    /** The canvas follows at once. Its control records the history step: without one, the next undo takes more back. */
    direct: <Key extends keyof Fields>(key: Key) => bind(key, write),
    /** The canvas follows at once; one step when the field is left or the slider let go. */
    committed: <Key extends keyof Fields>(key: Key) => ({
      ...bind(key, writeAtOnce),
      onChange: recordStep,
    }),
    /** A step for each new value: choices and switches. */
    stepped: <Key extends keyof Fields>(key: Key) => bind(key, finish),
  }
}

/** For the panel of a widget. It follows the active widget, and writes only when a control is used. */
export function useStylePanel() {
  // A panel's last render may come after the page was selected.
  const widget = computed<PosterWidget>((previous) => activeWidget.value ?? previous!)
  return {
    widget,
    ...bindFields<PosterWidget>(
      () => widget.value,
      (key, value) => writeField(widget.value, key, value),
      (key, value) => updateWidgetData({ uuid: widget.value.uuid, key, value, pushHistory: true }),
    ),
    layerAction: (value: 1 | -1) => updateLayerIndex({ uuid: widget.value.uuid, value }),
    alignAction: (align: Alignment) => updateAlign({ align }),
  }
}

/** The same for the panel of the page. */
export function usePagePanel() {
  return {
    page: computed(() => poster.dPage),
    ...bindFields<PosterPage>(
      () => poster.dPage,
      (key, value) => (poster.dPage[key] = value),
      (key, value) => updatePageData({ key, value, pushHistory: true }),
    ),
  }
}
