import { shallowReactive } from 'vue'
import type { Article } from '@/api/FileApi'
import { knownDraft, numberedKey, ownDraftKey } from '@/components/editor/drafts'
import { store } from '@/store'
import { blankArticle, draftKeyOf } from './articleForm'

/**
 * A document that was opened. A new one gets its id from its first save and goes on as it stands. It outlives its editor: the
 * assistant may still be writing it.
 */
export interface OpenDocument {
  id?: number
  groupId: number
  /** Counts the new documents that are open in one folder. */
  number: number
  /** Whose drafts it has. Another account or shop may be chosen while the assistant writes. */
  owner: string
  openedAt: number
  wasSaved: boolean
  /** What was sent without an answer. */
  attempts: string[]
  /** The JSON text of the form as it was last read or saved; empty before. */
  stored: string
}

export const openDocument = (groupId: number, id?: number): OpenDocument =>
  shallowReactive({
    id,
    groupId,
    number: 1,
    owner: ownDraftKey(`shop-${store.state.merchant.merchantId}`),
    openedAt: Date.now(),
    wasSaved: false,
    attempts: [],
    stored: '',
  })

export const keyOf = ({ id, groupId, number, owner }: OpenDocument) =>
  numberedKey(`${owner} ${draftKeyOf({ id, group_id: groupId })}`, id ? 1 : number)
export const storedForm = ({ stored, groupId }: OpenDocument) =>
  stored ? (JSON.parse(stored) as Article) : blankArticle(groupId)

/** Somebody's input that is neither saved nor still being written. */
export const hasDraft = (document: OpenDocument) => {
  const draft = knownDraft(keyOf(document))
  return !!draft && draft.text !== 'growing'
}
