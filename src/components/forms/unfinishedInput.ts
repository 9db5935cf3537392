import './unfinishedInput.css'

/** Sent to a control with unfinished input before a save. It takes the input along, if it is plain what was meant. */
const finishEvent = 'finish-input'

/**
 * A control whose input doesn't count yet marks itself with `:data-unfinished="notice"`, and the form, drawer or dialog
 * around it refuses to save and frames the control. The mark is in the DOM so that controls which aren't part of the shown
 * form (kept alive, or in a drawer of their own) hold nothing up. Neither do the fields that a batch leaves out.
 * `checked` names forms inside that look after their own controls.
 */
export function findUnfinishedInput(form: Element, checked?: string) {
  for (const control of form.querySelectorAll<HTMLElement>('[data-unfinished]')) {
    const checkedForm = checked && control.closest(checked)
    if (control.closest('[data-left-out]') || (checkedForm && form.contains(checkedForm))) continue
    const isFinished = !control.dispatchEvent(new Event(finishEvent, { cancelable: true }))
    if (isFinished) continue
    control.dataset.refused = ''
    return { control, notice: control.dataset.unfinished! }
  }
}

/** `v-finish="take"`: before a save, `take` adds what stands in the control and returns whether it could. */
export const vFinish = {
  mounted: (control: HTMLElement, { value: take }: { value: () => boolean }) =>
    control.addEventListener(finishEvent, (event) => take() && event.preventDefault()),
}
