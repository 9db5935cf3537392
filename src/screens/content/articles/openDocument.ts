import { shallowReactive } from 'vue'
import type { Article, createArticle } from '@/api/FileApi'
import type { DocumentName } from '@/components/chat/pageActions'
import { endDraftKey, moveDraft, newDraftKey, ownDraft, ownDraftKey } from '@/components/editor/drafts'
import { store } from '@/store'
import { blankArticle, draftKeyOf } from './articleForm'

/** What the back end answers to a save. */
export type SavedArticle = Awaited<ReturnType<typeof createArticle>>

/** A document that an editor shows, or that the assistant still writes. */
export interface OpenDocument extends DocumentName {
  openedAt: number
  wasSaved: boolean
  /** The JSON text of the form as it was last read or saved; empty before. */
  stored: string
  /** The same as a save has sent it that isn't answered, yet or at all. */
  sent?: () => string | undefined
  /** The text that the assistant has broken off last. Editors can bring it back after it was undone. */
  halfText?: string
}

export const keyOf = ({ id, groupId, newKey, owner }: DocumentName) =>
  id ? `${owner} ${draftKeyOf({ id, group_id: groupId })}` : newKey

/** By key. All who have a document share it, so all learn a new one's id. One that nobody has any more is forgotten. */
const documents = new Map<string, WeakRef<OpenDocument>>()

/** To be called again when its key has changed. */
export function registerDocument(document: OpenDocument): OpenDocument {
  for (const [key, known] of documents) if (!known.deref()) documents.delete(key)
  documents.set(keyOf(document), new WeakRef(document))
  return document
}

export function documentNamed(name: DocumentName): OpenDocument {
  const { id, groupId, newKey, owner } = name
  const known = documents.get(keyOf(name))?.deref()
  const opened = { id, groupId, newKey, owner, openedAt: Date.now(), wasSaved: false, stored: '' }
  return known ?? registerDocument(shallowReactive(opened))
}

export const ownerNow = () => ownDraftKey(`shop-${store.state.merchant.merchantId}`)

export function openDocument(groupId: number, id?: number): OpenDocument {
  const owner = ownerNow()
  const newKey = id ? '' : newDraftKey(`${owner} ${draftKeyOf({ group_id: groupId })}`)
  return documentNamed({ id, groupId, newKey, owner })
}

/** It goes on as a document of that folder, in place of the blank one there. */
export function bringAlong(written: OpenDocument, { groupId, newKey }: OpenDocument): OpenDocument {
  moveDraft(written.newKey, newKey)
  endDraftKey(written.newKey)
  return registerDocument(Object.assign(written, { groupId, newKey, stored: '' }))
}

/** The folder is gone. What was begun there waits for the next new document, wherever that is. */
export function takeTextOut(groupId: number) {
  const written = openDocument(groupId)
  if (hasDraft(written)) bringAlong(written, openDocument(0))
}

export const storedForm = ({ stored, groupId }: OpenDocument) =>
  stored ? (JSON.parse(stored) as Article) : blankArticle(groupId)

/** Somebody's input that is neither saved nor still being written. */
export const hasDraft = (document: OpenDocument) => {
  const draft = ownDraft(keyOf(document))
  return !!draft && draft.text !== 'growing'
}
