import { reactive } from 'vue'

/** What a keyword can be looked up in: `keyword` is the query field that receives the text. */
export interface KeywordKind<Field extends string = string> {
  name: string
  keyword: Field
}

/** What stands in a KeywordInput: bind `text` and `kind`, and ask the list for `query()` besides its filters. */
export function useKeyword<Field extends string>(kinds: readonly KeywordKind<Field>[]) {
  const keyword = reactive({ kinds, text: '', kind: 0 })
  const query = (): Partial<Record<Field, string>> =>
    keyword.text ? ({ [kinds[keyword.kind]!.keyword]: keyword.text } as Partial<Record<Field, string>>) : {}
  return Object.assign(keyword, { query })
}
