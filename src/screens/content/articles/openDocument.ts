import { shallowReactive } from 'vue'
import type { Article, createArticle } from '@/api/FileApi'
import type { DocumentName } from '@/components/chat/pageActions'
import { endDraftKey, moveDraft, newDraftKey, ownDraft, ownDraftKey } from '@/components/editor/drafts'
import { store } from '@/store'
import { blankArticle, draftKeyOf } from './articleForm'

/** What the back end answers to a save. */
export type SavedArticle = Awaited<ReturnType<typeof createArticle>>

/** A document that was opened. It outlives its editor: the assistant may still be writing it. */
export interface OpenDocument extends DocumentName {
  openedAt: number
  wasSaved: boolean
  /** What was sent without an answer. */
  attempts: string[]
  /** The JSON text of the form as it was last read or saved; empty before. */
  stored: string
}

/** By key. A new document goes on as it stands, wherever it is opened again, and all learn its id. */
const newDocuments = new Map<string, OpenDocument>()

export function documentNamed({ id, groupId, newKey, owner }: DocumentName): OpenDocument {
  const known = id ? undefined : newDocuments.get(newKey)
  if (known) return known
  const opened = { id, groupId, newKey, owner, openedAt: Date.now(), wasSaved: false, attempts: [], stored: '' }
  const document = shallowReactive<OpenDocument>(opened)
  if (!id) newDocuments.set(newKey, document)
  return document
}

export const ownerNow = () => ownDraftKey(`shop-${store.state.merchant.merchantId}`)

export function openDocument(groupId: number, id?: number): OpenDocument {
  const owner = ownerNow()
  const newKey = id ? '' : newDraftKey(`${owner} ${draftKeyOf({ group_id: groupId })}`)
  return Object.assign(documentNamed({ id, groupId, newKey, owner }), { openedAt: Date.now(), stored: '' })
}

/** It goes on as a document of that folder, in place of the blank one there. */
export function bringAlong(written: OpenDocument, { groupId, newKey }: OpenDocument): OpenDocument {
  moveDraft(written.newKey, newKey)
  endDraftKey(written.newKey)
  newDocuments.set(newKey, written)
  return Object.assign(written, { groupId, newKey, stored: '' })
}

export const keyOf = ({ id, groupId, newKey, owner }: DocumentName) =>
  id ? `${owner} ${draftKeyOf({ id, group_id: groupId })}` : newKey
export const storedForm = ({ stored, groupId }: OpenDocument) =>
  stored ? (JSON.parse(stored) as Article) : blankArticle(groupId)
/** What `Draft.from` keeps. */
export const storedFields = (document: OpenDocument) => ({ ...storedForm(document), content: undefined })

/** Somebody's input that is neither saved nor still being written. */
export const hasDraft = (document: OpenDocument) => {
  const draft = ownDraft(keyOf(document))
  return !!draft && draft.text !== 'growing'
}
