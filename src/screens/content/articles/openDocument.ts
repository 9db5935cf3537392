import { shallowReactive } from 'vue'
import type { Article, createArticle } from '@/api/FileApi'
import { knownDraft, newDraftKey, ownDraft, ownDraftKey } from '@/components/editor/drafts'
import { store } from '@/store'
import { blankArticle, draftKeyOf } from './articleForm'

/** What the back end answers to a save. */
export type SavedArticle = Awaited<ReturnType<typeof createArticle>>

/**
 * A document that was opened. A new one gets its id from its first save and goes on as it stands. It outlives its editor: the
 * assistant may still be writing it.
 */
export interface OpenDocument {
  id?: number
  groupId: number
  /** The key of its draft until it has an id. */
  newKey: string
  /** Whose drafts it has. Another account or shop may be chosen while the assistant writes. */
  owner: string
  openedAt: number
  wasSaved: boolean
  /** What was sent without an answer. */
  attempts: string[]
  /** The JSON text of the form as it was last read or saved; empty before. */
  stored: string
}

/** By key, the last new document that was opened: with its text waiting, it is the same one when it is opened again. */
const newDocuments = new Map<string, OpenDocument>()

export function openDocument(groupId: number, id?: number): OpenDocument {
  const owner = ownDraftKey(`shop-${store.state.merchant.merchantId}`)
  const newKey = newDraftKey(`${owner} ${draftKeyOf({ group_id: groupId })}`)
  const left = id ? undefined : newDocuments.get(newKey)
  if (left && !left.id && ownDraft(newKey)) return Object.assign(left, { openedAt: Date.now(), stored: '' })
  const document = shallowReactive<OpenDocument>({
    id,
    groupId,
    newKey,
    owner,
    openedAt: Date.now(),
    wasSaved: false,
    attempts: [],
    stored: '',
  })
  if (!id) newDocuments.set(newKey, document)
  return document
}

export const keyOf = ({ id, groupId, newKey, owner }: OpenDocument) =>
  id ? `${owner} ${draftKeyOf({ id, group_id: groupId })}` : newKey
export const storedForm = ({ stored, groupId }: OpenDocument) =>
  stored ? (JSON.parse(stored) as Article) : blankArticle(groupId)
/** What `Draft.from` keeps. */
export const storedFields = (document: OpenDocument) => ({ ...storedForm(document), content: undefined })

/** Somebody's input that is neither saved nor still being written. */
export const hasDraft = (document: OpenDocument) => {
  const draft = knownDraft(keyOf(document))
  return !!draft && draft.text !== 'growing'
}
