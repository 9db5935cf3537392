import { shallowRef } from 'vue'
import type { Article } from '@/api/FileApi'
import {
  fingerprintOf,
  holdDraftKey,
  knownDraft,
  leaveCovered,
  removeDraft,
  storeDraft,
  type Draft,
} from '@/components/editor/drafts'
import { changedFields } from './articleForm'
import { keyOf, type OpenDocument, type SavedArticle } from './openDocument'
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

/** Every editor on the document shows its new draft, unless something else was typed there. One that still reads finds it then. */
export function changeDraft(document: OpenDocument, change: (key: string) => void) {
  const followers = editorsOn(document).filter((editor) => editor.followsDraft())
  change(keyOf(document))
  for (const editor of followers) editor.show(knownDraft(keyOf(document)))
}

/** Where a draft was typed since this page was loaded, and what stood there before. */
const origins = new WeakMap<Draft, { editor: ArticleFormState; before?: Draft }>()
export const originOf = (draft: Draft | undefined) => draft && origins.get(draft)

/** `typed` takes the place of `former`. */
export function noteTyping(editor: ArticleFormState, typed: Draft, former?: Draft) {
  const origin = originOf(former)
  origins.set(typed, origin?.editor === editor ? origin : { editor, before: former })
}

/** What is left when the user of an editor gives up what he typed there. */
export function withoutTypingIn(editor: ArticleFormState, draft: Draft | undefined): Draft | undefined {
  const origin = originOf(draft)
  return origin?.editor === editor ? withoutTypingIn(editor, origin.before) : draft
}

/** The saves that are running, also those whose editors have gone. */
const saves = shallowRef(new Map<OpenDocument, Promise<SavedArticle>>())
export const isAnySaved = () => saves.value.size > 0
export const saveOf = (document: OpenDocument) => saves.value.get(document)
/** While one editor saves a document, the others on it wait for the end. */
export const otherSaveOf = (document: OpenDocument) =>
  [...saves.value].find(([one]) => one !== document && keyOf(one) === keyOf(document))?.[1].catch(() => {})

/** Until the end, its draft is what is saved: it belongs to no editor, and no new document gets its key. */
export async function whileSaving(document: OpenDocument, save: () => Promise<SavedArticle>): Promise<SavedArticle> {
  const key = keyOf(document)
  const draft = knownDraft(key)
  const origin = originOf(draft)
  if (draft) origins.delete(draft)
  const release = holdDraftKey(() => key)
  const saving = save()
  saves.value = new Map([...saves.value, [document, saving]])
  try {
    return await saving
  } catch (error) {
    if (draft && origin) origins.set(draft, origin)
    throw error
  } finally {
    saves.value = new Map([...saves.value].filter(([one]) => one !== document))
    release()
  }
}

/** What was typed or written since `saved` was sent is left of its draft, over what is stored now. */
export function keepRest(editor: ArticleFormState, document: OpenDocument, usedKey: string, saved: Article) {
  const latest = knownDraft(usedKey)
  const fields = changedFields(saved, latest?.fields ?? {})
  leaveCovered(usedKey, saved.content)
  removeDraft(usedKey)
  if (!latest || !Object.keys(fields).length) return undefined
  const from = { ...saved, content: undefined }
  const edited = latest.edited?.filter((name) => name in fields)
  const rest = { ...latest, fields, base: fingerprintOf(saved.content), from, edited }
  if (originOf(latest)) noteTyping(editor, rest)
  storeDraft(keyOf(document), rest)
  return rest
}
