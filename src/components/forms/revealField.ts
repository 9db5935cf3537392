import { nextTick } from 'vue'

/** Bubbles up from a field, so that whatever hides it can open. */
export const revealEvent = 'reveal-field'

/** Brings a form's field into view. */
export async function revealField(field: Element | null | undefined) {
  field?.dispatchEvent(new Event(revealEvent, { bubbles: true }))
  await nextTick()
  field?.scrollIntoView({ block: 'center' })
}
