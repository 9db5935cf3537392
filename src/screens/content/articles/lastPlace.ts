import type { ArticlePlace } from '@/components/documents/useArticles'
import { keepInWindow, readJson } from '@/core/storedJson'

const storageKey = 'knowledge-base-place'
let place = readJson<ArticlePlace>(() => sessionStorage.getItem(storageKey))

/** Where the knowledge base opens in this window, also after a reload. */
export const lastPlace = () => place

export function keepPlace(next: ArticlePlace) {
  place = next
  keepInWindow(storageKey, next)
}
