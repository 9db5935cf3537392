/**
 * A control whose input doesn't count yet marks itself with `:data-unfinished="notice"`, and the form around it refuses
 * to save. The mark is in the DOM so that controls which aren't part of the shown form (kept alive, or in a drawer of
 * their own) hold nothing up.
 */
export function findUnfinishedInput(form: Element) {
  const control = form.querySelector<HTMLElement>('[data-unfinished]')
  return control && { control, notice: control.dataset.unfinished! }
}
