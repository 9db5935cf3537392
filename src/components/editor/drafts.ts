const family = 'Zozadize-Draft '
const lifetime = 60 * 60_000

/** Nothing, where the browser forbids it. */
function storage() {
  try {
    return localStorage
  } catch {
    return undefined
  }
}

const prefixOf = (key: string) => `${family}${key} `

/** When the draft of this key was stored, in milliseconds; 0 when there is none, or only one that is too old. */
export function draftTime(key: string): number {
  const time = Number.parseInt(storage()?.getItem(`${prefixOf(key)}time`) ?? '', 10) || 0
  return Date.now() - time < lifetime ? time : 0
}

export const readDraft = (key: string) =>
  draftTime(key) ? (storage()?.getItem(`${prefixOf(key)}draft`) ?? undefined) : undefined

const fingerprintOf = (text: string) =>
  `${text.length} ${[...text].reduce((hash, sign) => (hash * 31 + sign.codePointAt(0)!) | 0, 0)}`

/** The text from which a draft was begun has been changed since, by another person or in another window. */
export function isOutdated(key: string, text: string) {
  const base = storage()?.getItem(`${prefixOf(key)}base`)
  return !!base && base !== fingerprintOf(text)
}

export function removeDraft(key: string) {
  for (const part of ['draft', 'time', 'base']) storage()?.removeItem(prefixOf(key) + part)
}

/** The space is shared with the console's own state, so drafts that nobody will be offered any more make room. */
function removeOldDrafts() {
  for (const name of Object.keys(storage() ?? {})) {
    if (!name.startsWith(family) || !name.endsWith(' time')) continue
    const key = name.slice(family.length, -' time'.length)
    if (!draftTime(key)) removeDraft(key)
  }
}

/** `base` is the text from which it was begun. */
export function storeDraft(key: string, html: string, base = '') {
  removeOldDrafts()
  try {
    localStorage.setItem(`${prefixOf(key)}draft`, html)
    localStorage.setItem(`${prefixOf(key)}base`, base && fingerprintOf(base))
    localStorage.setItem(`${prefixOf(key)}time`, String(Date.now()))
  } catch (error) {
    // Half a draft, or one that leaves no room for anything else, is worse than none.
    removeDraft(key)
    console.warn('草稿没有保存', error)
  }
}
