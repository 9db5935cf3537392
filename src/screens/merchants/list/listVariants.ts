/*
 * Defines the ready-made forms of one merchant list: the filters it starts with, the kinds of
 * keyword it can be searched by, and the text it shows when empty. A screen picks an entry of
 * `listVariants` by its name. The compliance entry builds its starting order with the same
 * `sortOf` that translates a table's sort change, so both give the query the same two fields.
 */
import type { MerchantListQuery } from '@/api/MerchantApi'
import { BanStatus, PurchaseMode } from '@/api/codes/merchant'
import type { KeywordKind } from '@/components/list/keyword'
import type { SortChange } from '@/core/list'

type KeywordField = 'keyword' | 'ids' | 'tag_title'
type Sort = Pick<MerchantListQuery, 'sort_by' | 'sort_mode'>

interface ListVariant {
  /** The filters that the list starts with. */
  filters: Pick<MerchantListQuery, 'is_purchase' | 'ban_status'> & Sort
  keywordKinds: KeywordKind<KeywordField>[]
  empty: string
}

const byName: KeywordKind<KeywordField> = { name: '商户名', keyword: 'keyword' }
const byId: KeywordKind<KeywordField> = { name: '商户ID', keyword: 'ids' }
const byTag: KeywordKind<KeywordField> = { name: '商户标签', keyword: 'tag_title' }

/**
 * Any order but 'ascending', a cleared one included, gives mode 1. The compliance list starts with
 * `{ sort_by: 'license_time', sort_mode: 2 }`.
 */
export const sortOf = ({ prop, order }: SortChange): Sort => ({
  sort_by: prop ?? undefined,
  sort_mode: order === 'ascending' ? 2 : 1,
})

export type ListVariantName = 'all' | 'purchase' | 'compliance'
export const listVariants: Record<ListVariantName, ListVariant> = {
  all: { filters: {}, keywordKinds: [byName, byId, byTag], empty: '还没有商户' },
  purchase: {
    filters: { is_purchase: PurchaseMode.supplier },
    keywordKinds: [byName, byId, byTag],
    empty: '还没有供货商户',
  },
  compliance: {
    filters: { ban_status: BanStatus.onShelf, ...sortOf({ prop: 'license_time', order: 'ascending' }) },
    keywordKinds: [byName, byId],
    empty: '没有上架中的商户',
  },
}
