import { computed } from 'vue'
import { fetchMerchantTypeList, type MerchantType } from '@/api/MerchantApi'
import { everyRow } from '@/core/list'
import { useRead } from '@/core/read'

type NamedType = Pick<MerchantType, 'id' | 'title'>
const keyOf = ({ id, title }: NamedType) => `${id}${title}`

/** The labels of a category tree by id and title; a child reads "parent / child". */
function typeLabels(tree: MerchantType[]): Map<string, string> {
  const labels = new Map<string, string>()
  for (const parent of tree) {
    labels.set(keyOf(parent), parent.title)
    for (const child of parent.list ?? []) labels.set(keyOf(child), `${parent.title} / ${child.title}`)
  }
  return labels
}

/** The tree of shop categories, for MerchantTypeCascader and for labels. `status` 1 reads the enabled ones only. */
export function useMerchantTypes(filter: { status?: number } = {}) {
  const read = useRead(() => everyRow((paging) => fetchMerchantTypeList({ ...paging, ...filter })))
  const tree = computed(() => read.data.value ?? [])
  const labels = computed(() => typeLabels(tree.value))

  return {
    ...read,
    tree,
    labelOf: (type?: NamedType | null) => (type ? labels.value.get(keyOf(type)) : undefined),

    /** A list's filter for a chosen category: a child's id goes into both fields. */
    queryOf(id?: number): { type?: number; second_type?: number } {
      const isTopLevel = tree.value.some((type) => type.id === id)
      return { type: id, second_type: isTopLevel ? undefined : id }
    },
  }
}
export type MerchantTypes = ReturnType<typeof useMerchantTypes>
