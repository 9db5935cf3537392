import type { AttrLibrary, GoodsAttach, GoodsSpec } from '@/api/MerchantApi'
import { LibraryKind } from '@/api/codes/goods'
import type { CodeTable } from '@/core/codeTable'
import { editableGroups } from '../editor/specs/attachGroups'

export const goodsSpecKinds: CodeTable = {
  1: { title: '多规格', type: 'primary' },
  2: { title: '附加规格', type: 'success' },
}

/** An entry while it is edited: the cards of both kinds are kept, and those of the chosen kind are saved. */
export interface LibraryForm extends Pick<AttrLibrary, 'title' | 'types'> {
  id?: number
  specs: GoodsSpec[]
  groups: GoodsAttach[]
}

export const newEntry = (): LibraryForm => ({ title: '', types: LibraryKind.attach, specs: [], groups: [] })

export const formOf = (entry: AttrLibrary): LibraryForm => ({
  ...entry,
  specs:
    entry.types === LibraryKind.spec ? (entry.attr ?? []).map((spec) => ({ ...spec, values: spec.values ?? [] })) : [],
  groups: entry.types === LibraryKind.attach ? editableGroups(entry.attr) : [],
})

export const entryOf = ({ specs, groups, ...entry }: LibraryForm) =>
  ({ ...entry, attr: entry.types === LibraryKind.spec ? specs : groups }) as AttrLibrary
