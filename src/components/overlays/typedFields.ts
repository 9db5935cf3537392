type TextField = HTMLInputElement | HTMLTextAreaElement

/** What a field held before somebody first typed in it. */
const textBefore = new WeakMap<TextField, string>()

const isTextField = (target: unknown): target is TextField =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

globalThis.addEventListener?.(
  'beforeinput',
  ({ target }) => {
    if (isTextField(target) && !textBefore.has(target)) textBefore.set(target, target.value)
  },
  true,
)

/** Words and page numbers that only look something up, and fields whose input is at once kept outside the overlay. */
const nothingToLose = '.keyword-input, .el-pagination, [data-kept-elsewhere]'

/** The fields of the plain forms inside. A RecordForm knows by itself what was changed. */
const fieldsIn = (overlay: Element) =>
  [...overlay.querySelectorAll<TextField>('.el-form:not(.record-form) :is(input, textarea)')].filter(
    (field) => !field.closest(nothingToLose),
  )

/** Whether something was typed into a form inside and still stands there. */
export const hasTypedText = (overlay: Element) =>
  fieldsIn(overlay).some((field) => textBefore.has(field) && textBefore.get(field) !== field.value)

/** At an opening: what the fields hold now was put there by the screen. */
export const forgetTypedText = (overlay: Element) => fieldsIn(overlay).forEach((field) => textBefore.delete(field))
