import { knownDraft, type Draft } from '@/components/editor/drafts'
import { keyOf, type OpenDocument } from './openDocument'
import type { ArticleFormState } from './useArticleForm'

/**
 * The editors that exist. Several can be on one document: a picker's lies over that of the knowledge base, others are kept
 * behind their tabs. They share its draft, and the one in which it was typed asks before it closes.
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

/** For drafts that were typed since this page was loaded: where, and what another editor had left there before. */
const origins = new WeakMap<Draft, { editor: ArticleFormState; before?: Draft }>()
export const originOf = (draft: Draft | undefined) => draft && origins.get(draft)

/** `typed` takes the place of `former`. */
export function noteTyping(editor: ArticleFormState, typed: Draft, former?: Draft) {
  const origin = originOf(former)
  origins.set(typed, origin?.editor === editor ? origin : { editor, before: former })
}

/** What shows again when a document's draft is given up where it was typed: the text of another editor that still exists. */
export function leftBeneath(document: OpenDocument) {
  const { editor: giving, before } = originOf(knownDraft(keyOf(document))) ?? {}
  const isOthers = (editor: ArticleFormState) => editor !== giving && originOf(before)?.editor === editor
  return editorsOn(document).length > 1 || [...editors].some(isOthers) ? before : undefined
}
