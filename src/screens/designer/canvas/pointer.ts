import { onBeforeUnmount } from 'vue'
import { pageUuid } from './design'
import { activeWidget, findWidget, selectWidget } from './posterStore'

/** What a press on an element selects: a grouped widget stands for its group, unless that or a sibling is active. */
export function uuidAt(target: EventTarget | null): string | undefined {
  if (!(target instanceof HTMLElement) || !target.dataset.type || !target.closest('#poster')) return undefined
  const widget = findWidget(target.dataset.id ?? '')
  if (!widget) return pageUuid
  const active = activeWidget.value
  return [pageUuid, active?.uuid, active?.parent].includes(widget.parent) ? widget.uuid : widget.parent
}

/** The panel's focused field is left first: it commits to the widget it was typed for, and the keys work the canvas. */
export function selectByPointer(uuid: string) {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  selectWidget(uuid)
}

/** Follows the pointer over the whole document from a press to its release. */
export function usePointerGesture() {
  let end: (() => void) | undefined
  onBeforeUnmount(() => end?.())

  return function follow(press: MouseEvent, move: (pointer: { x: number; y: number }) => void, stop: () => void) {
    end?.()
    press.preventDefault()
    const listening = new AbortController()
    let hasMoved = false
    function release() {
      listening.abort()
      end = undefined
      stop()
    }
    function onMove(event: MouseEvent) {
      // The button was let go outside the window.
      if (!event.buttons) return release()
      event.stopPropagation()
      event.preventDefault()
      hasMoved ||= event.pageX !== press.pageX || event.pageY !== press.pageY
      if (hasMoved) move({ x: event.pageX, y: event.pageY })
    }
    end = release
    document.addEventListener('mousemove', onMove, { capture: true, signal: listening.signal })
    document.addEventListener('mouseup', release, { capture: true, signal: listening.signal })
  }
}
