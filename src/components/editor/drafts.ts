import { shallowReactive } from 'vue'
import { store } from '@/store'

/** What somebody has written and not saved. */
export interface Draft {
  /** The changed fields of its record. The text is `content`. */
  fields: Record<string, unknown>
  /** Tells the text that the back end held when this was begun. */
  base: string
  /** In milliseconds. */
  time: number
  /** The assistant is still writing the text, or was cut off before its end. */
  text?: 'growing' | 'cut'
  /** The assistant's task that wrote it, unless a person has changed it since. */
  task?: string
  /** What stood there before the assistant wrote. */
  before?: Draft
}

const family = 'Zozadize-Draft '
const lifetime = 24 * 60 * 60_000

/** A draft belongs to the account that wrote it: every key is made by this. */
export const ownDraftKey = (name: string) => `${store.state.app.source}/${store.state.admin.id} ${name}`
const nameOf = (key: string) => `${family}${key}`

/** Nothing, where the browser forbids it. */
function storage() {
  try {
    return localStorage
  } catch {
    return undefined
  }
}

/** Those that this page has read or written. It also holds those for which the storage has no room. */
const drafts = shallowReactive(new Map<string, Draft>())
globalThis.addEventListener?.('storage', ({ key }) => {
  const known = key && drafts.get(key)
  if (!known || known.text === 'growing') return
  // Another window has gone on with it, or saved it.
  const draft = stored(key)
  if (draft) drafts.set(key, draft)
  else drafts.delete(key)
})

const isFresh = (draft?: Partial<Draft> | null): draft is Draft =>
  !!draft?.fields && Date.now() - (draft.time ?? 0) < lifetime

function stored(name: string): Draft | undefined {
  try {
    const draft = JSON.parse(storage()?.getItem(name) ?? 'null') as Draft | null
    return isFresh(draft) ? draft : undefined
  } catch {
    return undefined
  }
}

/** As this page knows it. Reactive. */
export const knownDraft = (key: string) => drafts.get(nameOf(key))

export function readDraft(key: string): Draft | undefined {
  const name = nameOf(key)
  const draft = drafts.get(name) ?? stored(name)
  if (draft && !drafts.has(name)) drafts.set(name, draft)
  return draft
}

export const fingerprintOf = (text: string) =>
  `${text.length} ${[...text].reduce((hash, sign) => (hash * 31 + sign.codePointAt(0)!) | 0, 0)}`

/** The text from which a draft was begun has been changed since, by another person or in another window. */
export const isOutdated = ({ base, fields }: Draft, text: string) =>
  fields.content !== undefined && fields.content !== text && base !== fingerprintOf(text)

/** It isn't wanted now, but may be at the next opening. */
export const setDraftAside = (key: string) => void drafts.delete(nameOf(key))

export function removeDraft(key: string) {
  drafts.delete(nameOf(key))
  storage()?.removeItem(nameOf(key))
}

/** The space is shared with the console's own state, so drafts that nobody will be offered any more make room. */
function removeOldDrafts() {
  for (const name of Object.keys(storage() ?? {}))
    if (name.startsWith(family) && !stored(name)) storage()?.removeItem(name)
}

export function storeDraft(key: string, draft: Draft) {
  const name = nameOf(key)
  if (!drafts.has(name)) removeOldDrafts()
  drafts.set(name, draft)
  try {
    // Whoever reads this after the page is gone finds a text that nobody goes on with.
    localStorage.setItem(name, JSON.stringify(draft.text ? { ...draft, text: 'cut' } : draft))
  } catch (error) {
    // An older state, or one that leaves no room for anything else, is worse than none.
    storage()?.removeItem(name)
    console.warn('草稿没有保存', error)
  }
}
