import { toRaw } from 'vue'

/** What the record that was picked last brought into a form. */
const broughtInto = new WeakMap<object, object>()

/**
 * Fills a form's texts from a picked record. What that lacks stays as it was typed, but not as the one picked before had it:
 * it would pass for this one's.
 */
export function takeFacts<Form extends object>(form: Form, facts: Partial<Form>) {
  const before = broughtInto.get(toRaw(form)) as Partial<Form> | undefined
  for (const field of Object.keys(facts) as (keyof Form)[]) {
    if (facts[field]) form[field] = facts[field] as Form[keyof Form]
    else if (before?.[field] && form[field] === before[field]) Reflect.set(form, field, '')
  }
  broughtInto.set(toRaw(form), facts)
}
