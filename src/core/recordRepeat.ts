import { createRepeatGuard } from './repeatGuard'
import { withoutSecrets } from './secretTexts'

/** The `guid` of a new row is another at each opening of its form. */
const keyOf = (form: string) => withoutSecrets({ ...(JSON.parse(form) as object), guid: undefined })

/**
 * Corrected, a form keeps its user and some of its texts, such as a person's name or number. With another user, or with all
 * texts changed, it is about somebody else.
 */
function isCorrected(form: string, before: string) {
  const parse = (text: string) => JSON.parse(keyOf(text)) as Record<string, unknown>
  const [now, then] = [parse(form), parse(before)]
  const texts = Object.keys(then).filter((field) => then[field] && typeof then[field] === 'string')
  const isSameUser = !then.uid || now.uid === then.uid
  return isSameUser && (texts.length < 2 || texts.some((field) => now[field] === then[field]))
}

/**
 * Sends a form that would act twice, given as its JSON text. It asks first where this one has got no answer, or the one
 * before it that was corrected since then.
 */
export const sendOnce = <Answer>(action: string, form: string, before = form, request: () => Promise<Answer>) =>
  createRepeatGuard(action).sendOnce([form, ...(isCorrected(form, before) ? [before] : [])].map(keyOf), request)
