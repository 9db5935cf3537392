import { focusableStack } from 'element-plus/es/components/focus-trap/index.mjs'
import { isComposing } from '@/core/inputMethod'

/** Controls that use Enter themselves. */
const ownEnter = '.keyword-input, .el-select, .el-date-editor, .el-autocomplete'
/** The only field in there, unless it uses Enter itself. */
export function onlyFieldIn(scope: Element, fields = 'input, textarea'): HTMLElement | undefined {
  const [field, ...others] = scope.querySelectorAll<HTMLElement>(fields)
  return others.length || field?.closest(ownEnter) ? undefined : field
}

const typedFields = 'input:not([type="radio"], [type="checkbox"]), textarea'
function focusOnlyField(dialog: Element) {
  const field = onlyFieldIn(dialog, typedFields)
  if (!field?.closest('form')) return false
  field.focus({ preventScroll: true })
  return document.activeElement === field
}
/** A dialog in which one thing is typed begins there. */
function begin(event: Event) {
  const dialog = event.target as Element
  if (focusOnlyField(dialog)) event.preventDefault()
  // The form of a drawer that opens again is drawn a moment later.
  else setTimeout(focusOnlyField, 0, dialog)
}
/** A question that closes gives the focus back to its button, but not out of a dialog that its answer has opened. */
function stay(event: Event) {
  const dialog = document.activeElement?.closest('[aria-modal="true"]')
  if (dialog && !dialog.contains(event.target as Node)) event.preventDefault()
}

/** A select keeps Escape to itself, also while its list is closed. Then it is meant for the dialog around it. */
function passEscapeOn(event: KeyboardEvent) {
  const field = event.target as HTMLInputElement
  const select = event.key === 'Escape' && !isComposing(event) && field.closest?.('.el-select')
  if (!select || field.value || field.getAttribute('aria-expanded') === 'true') return
  event.stopImmediatePropagation()
  select.parentElement?.dispatchEvent(new KeyboardEvent('keydown', event))
}

export function manageDialogFocus() {
  // A dialog that closes below another one stays paused: it would be deaf to Escape when it opens again.
  const { remove } = focusableStack
  focusableStack.remove = (layer) => {
    remove(layer)
    layer.resume()
  }
  // Element Plus sends these events to the element itself only.
  document.addEventListener('focus-trap.focus-after-trapped', begin, true)
  document.addEventListener('focus-trap.focus-after-released', stay, true)
  document.addEventListener('keydown', passEscapeOn, true)
}
