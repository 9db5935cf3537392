import { createRepeatGuard } from './repeatGuard'
import { withoutSecrets } from './secretTexts'

/** The `guid` of a new row is another at each opening of its form. */
const keyOf = (form: string) => withoutSecrets({ ...(JSON.parse(form) as object), guid: undefined })

/** Corrected, a form keeps some of its texts, such as a person's name or number. With all of them changed it is another's. */
function isCorrected(form: string, before: string) {
  const now = JSON.parse(keyOf(form)) as Record<string, unknown>
  const texts = Object.entries(JSON.parse(keyOf(before)) as object).filter(
    ([, text]) => text && typeof text === 'string',
  )
  return texts.length < 2 || texts.some(([field, text]) => now[field] === text)
}

/**
 * Sends a form that would act twice, given as its JSON text. It asks first where this one has got no answer, or the one
 * before it that was corrected since then.
 */
export const sendOnce = <Answer>(action: string, form: string, before = form, request: () => Promise<Answer>) =>
  createRepeatGuard(action).sendOnce([form, ...(isCorrected(form, before) ? [before] : [])].map(keyOf), request)
