import { reactive } from 'vue'
import type { AddressFilters } from '@/core/queryFilters'

/** One way to search: `keyword` is the query field that receives the text. */
export interface KeywordKind<Field extends string = string> {
  name: string
  keyword: Field
  /** Turns what was typed into what the back end looks for. */
  read?: (typed: string) => string
}

/** The state of a KeywordInput with kinds. Bind `text` and `kind`, and pass `query` to `useList`. */
export function useKeyword<Field extends string>(kinds: readonly KeywordKind<Field>[], { sendEmpty = false } = {}) {
  const keyword = reactive({ kinds, text: '', kind: 0 })
  const field = () => kinds[keyword.kind]!.keyword

  function query() {
    const { read = String } = kinds[keyword.kind]!
    return (keyword.text || sendEmpty ? { [field()]: read(keyword.text) } : {}) as Partial<Record<Field, string>>
  }

  /** Takes every keyword field out of the address: one left in the query could not be cleared. */
  function preset(given: AddressFilters): AddressFilters {
    const linked = kinds.findIndex((kind) => kind.keyword in given)
    keyword.kind = Math.max(linked, 0)
    keyword.text = given[field()]?.[0] ?? ''
    return Object.fromEntries(Object.entries(given).filter(([key]) => !kinds.some((kind) => kind.keyword === key)))
  }

  return Object.assign(keyword, { query, preset })
}
