import { hasNewRows, isRecord, isSame, isSavedAs, type Merger } from './merge'
import type { Standing } from './recordStanding'
import { isRichText, isSameMarkup, isSameRichText } from './richText'

type Known = Pick<Standing, 'stored' | 'sentUnread'>

const fieldOf = (record: object, field: string) => (record as Record<string, unknown>)[field]

/**
 * What the changes of a form are told from: the record as it was stored before them. What a save without an answer has sent
 * is no change any more where it is stored by now, and its new rows aren't new. Where nothing has moved, it never arrived.
 */
function beforeChanges<Stored extends object>({ stored, sentUnread }: Known, latest: Stored): Stored {
  const before = JSON.parse(stored) as Stored
  if (!sentUnread) return before
  const arrived = Object.entries(JSON.parse(sentUnread) as Stored).filter(([field, sent]) => {
    const [was, now] = [fieldOf(before, field), fieldOf(latest, field)]
    return (isSavedAs(sent, now) && !isSame(was, now)) || hasNewRows(sent, was, now)
  })
  return { ...before, ...Object.fromEntries(arrived) }
}

/**
 * `latest` as far as it was seen here. A rich text that was changed here and elsewhere can't be joined: the other one counts
 * as unseen until somebody agrees to replace it, and the text from before stands in its place.
 */
function withoutUnseenTexts(latest: unknown, before: unknown, form: unknown, isSameText: typeof isSameMarkup): unknown {
  if (isRecord(latest) && isRecord(before) && isRecord(form)) {
    const fields = Object.entries(latest)
    return Object.fromEntries(
      fields.map(([field, value]) => [field, withoutUnseenTexts(value, before[field], form[field], isSameText)]),
    )
  }
  const isUnseen = isRichText(form) && form !== before && form !== latest && !isSameText(latest, before)
  return isUnseen ? before : latest
}

/** What is stored now, with what was changed in the form. `seen` is what the form's next changes are told from. */
export function joinChanges<Stored extends object>(last: Known, latest: Stored, form: Stored, merge: Merger<Stored>) {
  const before = beforeChanges(last, latest)
  // What was just sent may come back with other markup. At any other time, that is somebody's work.
  const isSameText = last.sentUnread ? isSameRichText : isSameMarkup
  return { ...merge(latest, before, form), seen: withoutUnseenTexts(latest, before, form, isSameText) as Stored }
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
