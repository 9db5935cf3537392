const isMarked = ({ value, selectionStart, selectionEnd }: HTMLInputElement) =>
  value !== '' && selectionStart === 0 && selectionEnd === value.length

interface Entry {
  /** 0 without a press, 2 for a double click. */
  presses: number
  /** The first press since the field was entered, which may have happened by the Tab key, or as its row was opened. */
  isFirst: boolean
}

/**
 * For a field that marks its text when it is entered. After a press it does so when the button is released, wherever that
 * is: the browser sets its own cursor first. In marked text it would do so only after the click, so the old marks go.
 */
export function markingListeners(mark: (field: HTMLInputElement, entry: Entry) => void) {
  let isFirst = true
  return {
    onFocusin({ target }: FocusEvent) {
      isFirst = true
      mark(target as HTMLInputElement, { presses: 0, isFirst: false })
    },
    onMousedown(event: MouseEvent) {
      const field = event.target as HTMLInputElement
      if (event.button !== 0) {
        // `focus` would bring back what was marked in it before.
        if (document.activeElement !== field) field.setSelectionRange(0, 0)
        field.focus({ preventScroll: true })
        if (isMarked(field)) event.preventDefault()
        return
      }
      if (!event.shiftKey) {
        // Its `focusin` would mark the text again.
        field.focus({ preventScroll: true })
        field.setSelectionRange(0, 0)
      }
      const onRelease = ({ detail }: MouseEvent) => {
        if (document.activeElement === field) mark(field, { presses: detail, isFirst })
        isFirst = false
      }
      addEventListener('mouseup', onRelease, { once: true })
    },
    onMouseup(event: MouseEvent) {
      // Linux pastes with the middle button what was marked last: the field's own text.
      if (event.button === 1 && isMarked(event.target as HTMLInputElement)) event.preventDefault()
    },
  }
}
