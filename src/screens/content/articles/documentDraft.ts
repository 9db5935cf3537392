import type { Article } from '@/api/FileApi'
import type { TaskScope } from '@/components/chat/pageActions'
import {
  changeDraft,
  fingerprintOf,
  formerDraft,
  knownDraft,
  leaveCovered,
  removeDraft,
  storeDraft,
  storeLayers,
  type Draft,
} from '@/components/editor/drafts'
import { conflictNotice, isSame } from '@/core/merge'
import { notifyWarning } from '@/core/notice'
import { withoutMarkup } from '@/core/richText'
import { changedFields, withoutOutdated } from './articleForm'
import { keyOf, storedForm, type OpenDocument } from './openDocument'

// What is unsaved of a document lies over what is stored, as the steps and layers of its draft (`editor/drafts`). Each layer
// has all fields that differ, so the last one shows. Typing and the assistant add layers, a save leaves what came after it.

type Fields = Draft['fields']

export const draftOf = (document: OpenDocument) => knownDraft(keyOf(document))

const withoutText = (stored: Article) => ({ ...stored, content: undefined })

/** It goes on from what shows until now. */
function nextLayer(document: OpenDocument, fields: Fields, sent?: Article): Draft {
  const former = draftOf(document)
  const stored = storedForm(document)
  const base = former?.fields.content === undefined ? fingerprintOf(stored.content) : former.base
  return {
    ...former,
    fields,
    base,
    from: withoutText(stored),
    sent: changedFields(stored, sent ?? {}),
    time: Date.now(),
  }
}

/** A text that was broken off is whole once it has been undone, and incomplete again once it is redone. */
function textStateOf(document: OpenDocument, content: string): Draft['text'] {
  const state = draftOf(document)?.text
  if (state === 'growing') return state
  const isText = (text: unknown) => withoutMarkup(content) === withoutMarkup(String(text))
  if (isText(formerDraft(keyOf(document))?.fields.content ?? storedForm(document).content)) return undefined
  return document.halfText && isText(document.halfText) ? 'cut' : state
}

interface Typing {
  /** The editor. */
  by: object
  /** The layers over which it types. */
  below: readonly Draft[]
  /** What a save has sent that isn't answered: it may be stored. */
  sent?: Article
}
/** What stands in an editor becomes its layer, unless nothing differs from what is stored. */
export function keepTyped(document: OpenDocument, form: Article, { by, below, sent }: Typing) {
  const key = keyOf(document)
  const stored = storedForm(document)
  const fields = { ...changedFields(stored, form), ...(sent && changedFields(sent, form)) }
  if (!formerDraft(key) && !Object.keys(fields).length) return removeDraft(key)
  const before = below.at(-1)
  // What was typed and taken back isn't somebody's own text.
  const typed = Object.keys(changedFields({ ...stored, ...before?.fields }, form))
  const edited = [...new Set([...(before?.edited ?? []), ...typed])]
  const layer = { ...nextLayer(document, fields, sent), text: textStateOf(document, form.content), edited, by }
  storeLayers(key, [...below, layer])
}

/** The assistant writes one step for each task, and another one where it replaces what a person has typed since. */
export function keepWritten(document: OpenDocument, task: TaskScope, fields: Fields, text: Draft['text']) {
  const former = draftOf(document)
  const isFirst = former?.task !== task.id
  const below = formerDraft(keyOf(document))?.fields
  // What the step below has as well isn't lost.
  const isReplaced = (name: string) => former?.edited?.includes(name) && former.fields[name] !== below?.[name]
  const isStep = isFirst || Object.keys(fields).some(isReplaced)
  const coversOther = isFirst && !document.id && task.hasFoundIt && former?.fields.content !== undefined
  const all = { ...(!(coversOther && 'content' in fields) && former?.fields), ...fields }
  const layer = {
    ...nextLayer(document, all),
    coversOther: coversOther || (!isStep && former?.coversOther),
    text,
    task: task.id,
    // What was typed before the text belongs to the request.
    edited: 'content' in fields ? undefined : former?.edited?.filter((name) => !(name in fields)),
    by: undefined,
  }
  if ('content' in fields)
    document.halfText = text === 'cut' && withoutMarkup(String(fields.content)) ? String(fields.content) : undefined
  storeDraft(keyOf(document), layer, isStep)
}

/** After a save: what was typed or written since `saved` was sent. Until then the draft had `usedKey`. */
export function keepRest(document: OpenDocument, usedKey: string, saved: Article) {
  const latest = knownDraft(usedKey)
  const fields = changedFields(saved, latest?.fields ?? {})
  document.halfText = undefined
  leaveCovered(usedKey, saved.content)
  removeDraft(usedKey)
  if (!latest || !Object.keys(fields).length) return
  const edited = latest.edited?.filter((name) => name in fields)
  const base = fingerprintOf(saved.content)
  storeDraft(keyOf(document), { ...latest, fields, base, from: withoutText(saved), sent: undefined, edited })
}

/**
 * A draft holds changes only, unless another one can be had back below it. Found again, it doesn't undo what others have
 * saved since; about the text a question follows.
 */
export function tidyDraft(document: OpenDocument) {
  const key = keyOf(document)
  const left = knownDraft(key)
  if (!left || left.text === 'growing') return
  const stored = storedForm(document)
  const wanted = left.from && !left.by ? withoutOutdated(left.fields, left.from, left.sent ?? {}, stored) : left.fields
  if (Object.keys(changedFields(stored, left.fields)).some((field) => !(field in wanted))) notifyWarning(conflictNotice)
  const fields = formerDraft(key) ? wanted : changedFields(stored, wanted)
  if (isSame(fields, left.fields)) return
  if (!Object.keys(fields).length) return removeDraft(key)
  changeDraft(key, { ...left, fields })
}
