/** Sent to a control with unfinished input before a save. It takes the input along, if it is plain what was meant. */
const finishEvent = 'finish-input'

/**
 * A control whose input doesn't count yet marks itself with `:data-unfinished="notice"`, and the form, drawer or dialog
 * around it refuses to save. The mark is in the DOM so that controls which aren't part of the shown form (kept alive, or
 * in a drawer of their own) hold nothing up.
 */
export function findUnfinishedInput(form: Element) {
  for (const control of form.querySelectorAll<HTMLElement>('[data-unfinished]')) {
    const isFinished = !control.dispatchEvent(new Event(finishEvent, { cancelable: true }))
    if (!isFinished) return { control, notice: control.dataset.unfinished! }
  }
}

/** `v-finish="take"`: before a save, `take` adds what stands in the control and returns whether it could. */
export const vFinish = {
  mounted: (control: HTMLElement, { value: take }: { value: () => boolean }) =>
    control.addEventListener(finishEvent, (event) => take() && event.preventDefault()),
}
