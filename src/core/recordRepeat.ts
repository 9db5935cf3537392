import { createRepeatGuard } from './repeatGuard'
import { withoutSecrets } from './secretTexts'

/** The `guid` of a new row is another at each opening of its form. */
const keyOf = (form: string) => withoutSecrets({ ...(JSON.parse(form) as object), guid: undefined })

/**
 * Sends a form that would act twice, given as its JSON text. It asks first where this one or the one before it has got no
 * answer: corrected since then, it is still the same.
 */
export const sendOnce = <Answer>(action: string, form: string, before = form, request: () => Promise<Answer>) =>
  createRepeatGuard(action).sendOnce([keyOf(form), keyOf(before)], request)
