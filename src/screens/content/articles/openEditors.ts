import { knownDraft, type Draft } from '@/components/editor/drafts'
import { keyOf, type OpenDocument } from './openDocument'
import type { ArticleFormState } from './useArticleForm'

/**
 * The editors that exist. Several can be on one document: a picker's lies over that of the knowledge base, others are kept
 * behind their tabs. They share its draft, and one of them asks for it before it closes.
 */
export const editors = new Set<ArticleFormState>()

/** Those on a document, the shown one first. */
export const editorsOn = (document: OpenDocument) =>
  [...editors]
    .filter((editor) => keyOf(editor.document.value) === keyOf(document))
    .sort((one, other) => Number(other.isShown.value) - Number(one.isShown.value))

/** Every editor on the document shows its new draft, unless something else was typed there. */
export function changeDraft(document: OpenDocument, change: (key: string) => void) {
  const followers = editorsOn(document).filter((editor) => !editor.isTypedInto())
  change(keyOf(document))
  for (const editor of followers) editor.show(knownDraft(keyOf(document)))
}

/** Where a draft was typed, and the one that another editor had left there before. */
const origins = new WeakMap<Draft, { editor: ArticleFormState; before?: Draft }>()
const originOf = (draft?: Draft) => draft && origins.get(draft)

/** `typed` takes the place of `former`. */
export function noteTyping(editor: ArticleFormState, typed: Draft, former?: Draft) {
  const origin = originOf(former)
  origins.set(typed, origin?.editor === editor ? origin : { editor, before: former })
}

/** The editors that have shown its draft. */
export const readersOf = (document: OpenDocument) =>
  [...editors].filter(({ seen }) => [...seen].some((one) => keyOf(one) === keyOf(document)))

/** The one that asks for its draft: where it was typed, or else the first that has shown it. */
export function keeperOf(document: OpenDocument) {
  const editor = originOf(knownDraft(keyOf(document)))?.editor
  return editor && editors.has(editor) ? editor : readersOf(document)[0]
}

/** What shows again when the keeper gives up the draft: another editor may have text beneath. */
export const leftBeneath = (document: OpenDocument) =>
  readersOf(document).length > 1 ? originOf(knownDraft(keyOf(document)))?.before : undefined
