import { onBeforeUnmount, onMounted } from 'vue'
import { boxOf } from './design'
import { keepInside } from './geometry'
import {
  activeWidget,
  copyWidget,
  deleteWidget,
  handleHistory,
  pasteWidget,
  poster,
  updateWidgetData,
} from './posterStore'

const modifiers = ['Control', 'Meta', 'Alt', 'Shift']
const arrows: Record<string, ['left' | 'top', number]> = {
  ArrowLeft: ['left', -1],
  ArrowUp: ['top', -1],
  ArrowRight: ['left', 1],
  ArrowDown: ['top', 1],
}
const shiftStep = 10
const sliderKeys = [...Object.keys(arrows), 'Home', 'End', 'PageUp', 'PageDown']

/** Set from a press to its release, so that a held key acts once. */
let isHandlingKey = false

/** Fields and whatever is open over the designer keep their keys, a slider those that move it; Tab and buttons work as ever. */
function belongsToControl({ target, key }: KeyboardEvent) {
  if (key === 'Tab') return true
  if (!(target instanceof HTMLElement)) return false
  if (['Enter', ' '].includes(key) && target.closest('button, a, [role="button"]')) return true
  if (sliderKeys.includes(key) && target.closest('[role="slider"]')) return true
  return target.isContentEditable || !!target.closest('input, textarea, .el-overlay, .el-popper')
}

function swallow(event: KeyboardEvent) {
  event.stopPropagation()
  event.preventDefault()
}

function udlr(key: 'left' | 'top', step: number) {
  const widget = activeWidget.value!
  const length = key === 'left' ? 'width' : 'height'
  const value = keepInside(widget[key] + step, boxOf(widget)[length], poster.dPage[length])
  updateWidgetData({ uuid: widget.uuid, key, value })
}

function dealCtrl(event: KeyboardEvent) {
  const letter = event.key.toLowerCase()
  if (letter === 'c') copyWidget()
  if (letter === 'v') pasteWidget()
  if (letter !== 'z') return
  // The browser would also take back what was last typed into a field.
  event.preventDefault()
  handleHistory(event.shiftKey ? 'redo' : 'undo')
}

/** Arrows move the active widget, Delete removes it; copy, paste, undo and redo. An open menu keeps the keys. */
export function usePosterKeyboard(isMenuOpen: () => boolean) {
  function handlePosterKeydown(event: KeyboardEvent) {
    if (belongsToControl(event)) return
    // Undo or paste in the middle of a drag would hand the drag to another widget.
    if (isHandlingKey || isMenuOpen() || poster.dMoving || poster.dResizing) return swallow(event)
    const arrow = arrows[event.key]
    const isCommand = !arrow && !modifiers.includes(event.key)
    // While Meta is held, macOS reports no release of other keys.
    isHandlingKey = isCommand && !event.metaKey

    if (isCommand && (event.ctrlKey || event.metaKey)) return dealCtrl(event)
    if ((isCommand && (event.altKey || event.shiftKey)) || !activeWidget.value) return
    swallow(event)
    if (arrow) udlr(arrow[0], arrow[1] * (event.shiftKey ? shiftStep : 1))
    else if (event.key === 'Delete') deleteWidget()
  }

  function handlePosterKeyup() {
    isHandlingKey = false
  }

  const listening = new AbortController()
  onMounted(() => {
    const { signal } = listening
    document.addEventListener('keydown', handlePosterKeydown, { signal })
    document.addEventListener('keyup', handlePosterKeyup, { signal, capture: true })
    // The release is lost when the window is switched.
    window.addEventListener('blur', handlePosterKeyup, { signal })
  })
  onBeforeUnmount(() => {
    listening.abort()
    handlePosterKeyup()
  })
}
