import type { ArticlePlace } from '@/components/documents/useArticles'

const storageKey = 'knowledge-base-place'
let place = placeBeforeReload()

function placeBeforeReload(): ArticlePlace | undefined {
  try {
    return (JSON.parse(sessionStorage.getItem(storageKey) ?? 'null') as ArticlePlace | null) ?? undefined
  } catch {
    return undefined
  }
}

/** Where the knowledge base opens in this window, also after a reload. */
export const lastPlace = () => place

export function keepPlace(next: ArticlePlace) {
  place = next
  try {
    sessionStorage.setItem(storageKey, JSON.stringify(next))
  } catch (error) {
    console.warn('[知识库]', error)
  }
}
