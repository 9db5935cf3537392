const isTextField = (field: Element): field is HTMLInputElement | HTMLTextAreaElement =>
  field.matches('input:not([type=radio], [type=checkbox]), textarea')

/** Controls that change more than the text field in which somebody types, or without any typing. */
const composed = '.el-select, .el-date-editor, .number-input'

const fieldOf = (target: Element) => target.closest(composed) ?? (isTextField(target) ? target : undefined)

/** What a person reads in it: a chosen option's name stands beside the text field. */
function contentOf(field: Element) {
  if (isTextField(field)) return field.value
  if (field.matches('.el-select'))
    return [...field.querySelectorAll('.el-select__placeholder, .el-tag')].map((label) => label.textContent).join()
  return [...field.querySelectorAll('input')].map(({ value }) => value).join()
}

/** What a field held before somebody first used it. */
const contentBefore = new WeakMap<Element, string>()

for (const event of ['beforeinput', 'pointerdown', 'keydown'])
  globalThis.addEventListener?.(
    event,
    ({ target }) => {
      const field = target instanceof Element && fieldOf(target)
      if (field && !contentBefore.has(field)) contentBefore.set(field, contentOf(field))
    },
    true,
  )

/** Words and page numbers that only look something up, and fields whose input is at once kept outside the overlay. */
const nothingToLose = '.keyword-input, .el-pagination, [data-kept-elsewhere]'

/** The fields of the plain forms inside. A RecordForm knows by itself what was changed. */
const fieldsIn = (overlay: Element) =>
  [...overlay.querySelectorAll(`.el-form:not(.record-form) :is(${composed}, input, textarea)`)].filter(
    (field) => !field.closest(nothingToLose),
  )

/** Whether something was typed or chosen in a form inside and still stands there. */
export const hasTypedText = (overlay: Element) =>
  fieldsIn(overlay).some((field) => contentBefore.has(field) && contentBefore.get(field) !== contentOf(field))

/** At an opening: what the fields hold now was put there by the screen. */
export const forgetTypedText = (overlay: Element) => fieldsIn(overlay).forEach((field) => contentBefore.delete(field))
