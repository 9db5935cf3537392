import type { Article } from '@/api/FileApi'
import type { TaskScope } from '@/components/chat/pageActions'
import {
  addStep,
  fingerprintOf,
  formerDraft,
  knownDraft,
  leaveCovered,
  removeDraft,
  replaceStep,
  storeDraft,
  type Draft,
} from '@/components/editor/drafts'
import { conflictNotice, isSame } from '@/core/merge'
import { notifyWarning } from '@/core/notice'
import { withoutMarkup } from '@/core/richText'
import { changedFields } from './articleForm'
import { keyOf, storedForm, type OpenDocument } from './openDocument'

// What becomes of a document's draft. It has all fields that are unsaved, and lies over what is stored.
// - What a person types becomes its last layer, one for each editor (`keepTyped`).
// - What the assistant writes becomes a step, so that the text before can be had back (`keepWritten`).
// - A save leaves what was typed or written while it ran (`keepRest`).
// - Found again, a draft leaves alone what others have saved since (`leaveToOthers`).
// Steps and layers are explained in `editor/drafts`.

type Fields = Draft['fields']

export const draftOf = (document: OpenDocument) => knownDraft(keyOf(document))

/** What is stored, with a draft laid over that. */
export const withDraft = (document: OpenDocument, draft?: Draft): Article => ({
  ...storedForm(document),
  ...draft?.fields,
})
/** What stood there before the assistant wrote. */
export const formerText = (document: OpenDocument) => withDraft(document, formerDraft(keyOf(document))).content

/** Until a save is answered, either may be stored: what was last read, or what was sent. */
function mayBeStored(document: OpenDocument): Article[] {
  const sent = document.sent?.()
  return [storedForm(document), ...(sent ? [JSON.parse(sent) as Article] : [])]
}

/**
 * What was changed in a document's form:
 * - `unsaved` is all that differs from what is stored. This becomes its draft. During a save it is also what differs from what
 *   is being sent: a title that is typed back to the old one won't be the stored one for long.
 * - `typed` is what differs from the form as it showed the draft `shown`: it was changed since then.
 */
export const changesIn = (document: OpenDocument, form: Article, shown?: Draft) => ({
  unsaved: changedFields(form, ...mayBeStored(document)),
  typed: changedFields(form, withDraft(document, shown)),
})

const withFingerprint = (form: Article) => ({ ...form, content: fingerprintOf(form.content) })
/** What `Draft.known` keeps. */
export const knownForms = (document: OpenDocument) =>
  document.stored ? mayBeStored(document).map(withFingerprint) : undefined

/** It goes on from what shows until now. */
const nextLayer = (document: OpenDocument, fields: Fields): Draft => ({
  ...draftOf(document),
  fields,
  known: knownForms(document),
  time: Date.now(),
})

/** A text that was broken off is whole once it has been undone, and incomplete again once it is redone, typed on or not. */
function textStateOf(document: OpenDocument, content: string): Draft['text'] {
  const state = draftOf(document)?.text
  if (state === 'growing') return state
  const text = withoutMarkup(content)
  const former = withoutMarkup(formerText(document))
  if (text === former) return undefined
  if (document.halfText === undefined) return state
  const half = withoutMarkup(document.halfText)
  // The text before may begin as the half does. Then only the half itself tells.
  const holdsHalf = text === half || (text.includes(half) && !former.includes(half))
  return holdsHalf ? 'cut' : state
}

/** What stands in the editor `by` becomes its layer, over those `below`. Typed back to what is stored, it is no draft. */
export function keepTyped(document: OpenDocument, form: Article, by: object, below: readonly Draft[]) {
  const key = keyOf(document)
  const before = below.at(-1)
  const { unsaved, typed } = changesIn(document, form, before)
  if (!formerDraft(key) && !Object.keys(unsaved).length) return removeDraft(key)
  const edited = [...new Set([...(before?.edited ?? []), ...Object.keys(typed)])]
  const layer = { ...nextLayer(document, unsaved), text: textStateOf(document, form.content), edited, by }
  replaceStep(key, [...below, layer])
}

/** The assistant writes one step for each task, and another one where it replaces what a person has typed since. */
export function keepWritten(document: OpenDocument, task: TaskScope, fields: Fields, text: Draft['text']) {
  const key = keyOf(document)
  const former = draftOf(document)
  const below = formerDraft(key)?.fields
  const isNewTask = former?.task !== task.id
  // What the step below has as well isn't lost.
  const isReplaced = (name: string) => former?.edited?.includes(name) && former.fields[name] !== below?.[name]
  const isNewStep = isNewTask || Object.keys(fields).some(isReplaced)
  const hasText = 'content' in fields
  const coversOther = isNewTask && !document.id && task.hasFoundIt && former?.fields.content !== undefined
  // With a text of its own, it is another document.
  const continued = coversOther && hasText ? {} : former?.fields
  const layer = {
    ...nextLayer(document, { ...continued, ...fields }),
    coversOther: coversOther || (!isNewStep && former?.coversOther),
    text,
    task: task.id,
    // What was typed before the text belongs to the request.
    edited: hasText ? undefined : former?.edited?.filter((name) => !(name in fields)),
    by: undefined,
  }
  if (hasText) document.halfText = text === 'cut' ? String(fields.content) : undefined
  if (isNewStep) addStep(key, [layer])
  else replaceStep(key, [layer])
}

/** After a save: what was typed or written since `saved` was sent. Until then the draft had `usedKey`. */
export function keepRest(document: OpenDocument, usedKey: string, saved: Article) {
  const latest = knownDraft(usedKey)
  const fields = changedFields(latest?.fields ?? {}, saved)
  leaveCovered(usedKey, saved.content)
  removeDraft(usedKey)
  if (!latest || !Object.keys(fields).length) return
  const edited = latest.edited?.filter((name) => name in fields)
  storeDraft(keyOf(document), { ...latest, fields, known: [withFingerprint(saved)], edited })
}

/** Drops what is no change any more. */
export function tidyDraft(document: OpenDocument) {
  const key = keyOf(document)
  const draft = knownDraft(key)
  if (!draft || draft.text === 'growing') return
  const fields = changedFields(draft.fields, storedForm(document))
  const left = Object.keys(fields).length
  if (left === Object.keys(draft.fields).length) return
  if (left || formerDraft(key)) storeDraft(key, { ...draft, fields })
  else removeDraft(key)
}

/** Fields that others have changed since a draft waited are as stored, and so no change. About the text a question follows. */
export function leaveToOthers(document: OpenDocument) {
  const draft = draftOf(document)
  if (!draft || draft.by || draft.text === 'growing') return
  const stored = storedForm(document)
  const isByOthers = (field: string) =>
    // A document without a date has the time of its opening.
    !['content', 'publish_at'].includes(field) &&
    draft.known?.every((form) => !isSame(Reflect.get(form, field), Reflect.get(stored, field)))
  const theirs = Object.keys(changedFields(draft.fields, stored)).filter(isByOthers)
  if (!theirs.length) return
  notifyWarning(conflictNotice)
  const latest = Object.fromEntries(theirs.map((field) => [field, Reflect.get(stored, field)]))
  storeDraft(keyOf(document), { ...draft, fields: { ...draft.fields, ...latest } })
}
