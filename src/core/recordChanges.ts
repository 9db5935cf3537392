import { hasNewRows, isRecord, isSame, isSavedAs, type Merger } from './merge'
import type { Standing } from './recordStanding'
import { isRichText, isSameMarkup, isSameRichText } from './richText'

type Known = Pick<Standing, 'stored' | 'sentUnread'>

const fieldOf = (record: object, field: string) => (record as Record<string, unknown>)[field]

/**
 * What the form held before its changes, as they stand to `latest`. Those that a save has stored, though its answer was lost,
 * are no changes any more, and its new rows aren't new. A field that is stored as before the save wasn't saved.
 */
function beforeChanges<Stored extends object>({ stored, sentUnread }: Known, latest: Stored): Stored {
  const before = JSON.parse(stored) as Stored
  if (!sentUnread) return before
  const saved = Object.entries(JSON.parse(sentUnread) as Stored).filter(([field, sent]) => {
    const [was, now] = [fieldOf(before, field), fieldOf(latest, field)]
    return (isSavedAs(sent, now) && !isSame(was, now)) || hasNewRows(sent, was, now)
  })
  return { ...before, ...Object.fromEntries(saved) }
}

/**
 * `latest`, but a rich text that was changed here and elsewhere is as it was before: two people's texts can't be joined, so
 * the other one counts as unread until somebody agrees to replace it. `isKnown` tells whether a text is the one from before.
 */
function withoutUnreadTexts(latest: unknown, before: unknown, form: unknown, isKnown: typeof isSameRichText): unknown {
  if (isRecord(latest) && isRecord(before) && isRecord(form)) {
    const fields = Object.entries(latest)
    return Object.fromEntries(
      fields.map(([field, value]) => [field, withoutUnreadTexts(value, before[field], form[field], isKnown)]),
    )
  }
  const isUnread = isRichText(form) && form !== before && form !== latest && !isKnown(latest, before)
  return isUnread ? before : latest
}

/** What is stored now, with what was changed in the form. `known` is what the form's next changes are told from. */
export function joinChanges<Stored extends object>(last: Known, latest: Stored, form: Stored, merge: Merger<Stored>) {
  const before = beforeChanges(last, latest)
  // Only what was just sent comes back in another form. Later, other markup is somebody's work.
  const isKnown = last.sentUnread ? isSameRichText : isSameMarkup
  return { ...merge(latest, before, form), known: withoutUnreadTexts(latest, before, form, isKnown) as Stored }
}

/** Fills in what the stored record lacks. A null counts as lacking where the form needs a list or an inner record. */
export function withBlanks<Stored extends object>(item: Stored | undefined, blank: Stored): Stored {
  const filled = { ...blank, ...item }
  for (const field of Object.keys(blank) as (keyof Stored)[])
    if (typeof blank[field] === 'object') filled[field] ??= blank[field] as (typeof filled)[keyof Stored]
  return filled
}

/** A choice that was cleared is undefined. JSON would leave it out, and the back end keep the old one. */
export function withCleared<Stored extends object>({ stored }: Known, form: Stored): Stored {
  const before = JSON.parse(stored) as Stored
  const isCleared = (field: string, value: unknown) => value === undefined && field in before
  return Object.fromEntries(
    Object.entries(form).map(([field, value]) => [field, isCleared(field, value) ? null : value]),
  ) as Stored
}
