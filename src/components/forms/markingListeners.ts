/**
 * For a field that marks its text when it is entered. After a press it does so when the button is released, wherever that
 * is: the browser sets its own cursor first. In marked text it would do so only after the click, so the old marks go.
 */
export const markingListeners = (mark: (field: HTMLInputElement, presses: number) => void) => ({
  onFocusin: ({ target }: FocusEvent) => mark(target as HTMLInputElement, 0),
  onMousedown({ button, shiftKey, target }: MouseEvent) {
    if (button !== 0) return
    const field = target as HTMLInputElement
    if (!shiftKey) {
      // Its `focusin` would mark the text again.
      field.focus({ preventScroll: true })
      field.setSelectionRange(0, 0)
    }
    const onRelease = ({ detail }: MouseEvent) => {
      if (document.activeElement === field) mark(field, detail)
    }
    addEventListener('mouseup', onRelease, { once: true })
  },
})
