import type { GoodsAttach, GoodsAttachValue } from '@/api/MerchantApi'
import { StockLimit } from '@/api/codes/goods'
import { deepClone } from '@/core/tools'
import { newSpecId } from '../../specMatrix'

export const singleChoice = { min: 1, max: 1 }
export const multipleChoice = { min: 0, max: 9 }

export const newAttachValue = (): GoodsAttachValue => ({ id: newSpecId(), title: '', sort: null, limit: 2 })
export const newAttach = (): GoodsAttach => ({
  id: newSpecId(),
  title: null,
  ...multipleChoice,
  values: [newAttachValue()],
})

/** Copies of stored groups. A choice that is not known to be on sale is sold out. */
export const editableGroups = (groups: GoodsAttach[] | null | undefined): GoodsAttach[] =>
  deepClone(groups ?? []).map((group) => ({
    ...group,
    values: (group.values ?? []).map((value) => ({ ...value, limit: value.limit === StockLimit.unlimited ? 2 : 1 })),
  }))

/** A library entry's first group replaces the one at `position`; its others are appended. Untitled ones are skipped. */
export function withLibraryGroups(groups: GoodsAttach[], library: GoodsAttach[], position: number): GoodsAttach[] {
  const [first, ...others] = editableGroups(library)
  return [
    ...groups.map((group, index) => (index === position && first?.title ? first : group)),
    ...others.filter(({ title }) => title),
  ]
}
