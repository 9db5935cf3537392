import { computed, ref, watch } from 'vue'
import { rowsIn } from '@/core/list'
import { notifySuccess } from '@/core/notice'
import type { PermissionCode } from '@/core/permissionCodes'
import { keepFresh, useRead } from '@/core/read'
import { required, type ItemResult, type ListResult, type Paging, type Reply } from '@/core/request'

/** A published document: a help document of the platform, or a shop's announcement. */
export interface PublishedDocument {
  id: number
  article_id: number
  article?: { id: number; title: string }
  title?: string
  status: number
  popup?: number
}
type Flag = 'status' | 'popup'
interface SwitchFace {
  hint: string
  icon: string
}

/** What the lists of published documents differ in. */
export interface InformKind {
  noun: string
  removeHint: string
  switches: { flag: Flag; on: SwitchFace; off: SwitchFace }[]
  /** Permission codes; without them the route's own suffice. */
  needs?: Record<'add' | 'change' | 'remove', PermissionCode>
  fetch: (query: Paging & { types: number }) => Reply<ListResult<PublishedDocument>>
  create: (inform: { article_id: number; types: number }) => Reply<ItemResult<PublishedDocument>>
  /** Stores the flags. */
  update: (inform: PublishedDocument) => Promise<unknown>
  remove: (informs: { ids: number[] }) => Promise<unknown>
}

export const flagCodes = { on: 1, off: 2 }
const mostDocuments = 1000

export const isOn = (inform: PublishedDocument, flag: Flag) => inform[flag] === flagCodes.on
export const informTitle = ({ article, title }: PublishedDocument) => article?.title || title || '未命名文档'

/** The published documents of one audience, and the selected one. */
export function useInforms(kind: InformKind, types: number) {
  async function fetchAll() {
    const answer = await kind.fetch({ types, page: 1, limit: mostDocuments })
    return answer && rowsIn(answer)
  }
  const informs = useRead(fetchAll, { main: true })
  keepFresh(informs)
  const list = informs.data
  const selectedInformId = ref<number>()
  const selected = computed(() => list.value?.find(({ id }) => id === selectedInformId.value) ?? list.value?.[0])
  // Somebody may write in it when another window puts a new one first.
  watch(selected, (shown) => (selectedInformId.value = shown?.id), { flush: 'sync' })

  async function add(articleId: number) {
    const added = (await kind.create({ article_id: articleId, types }))?.item
    notifySuccess('新增成功')
    await informs.load()
    if (added) selectedInformId.value = added.id
  }

  async function remove({ id }: PublishedDocument) {
    await kind.remove({ ids: [id] })
    list.value = list.value?.filter((one) => one.id !== id)
    notifySuccess('删除成功')
    void informs.load()
  }

  async function toggle(inform: PublishedDocument, flag: Flag) {
    const code = isOn(inform, flag) ? flagCodes.off : flagCodes.on
    function show(shown?: number) {
      list.value = list.value?.map((one) => (one.id === inform.id ? { ...one, [flag]: shown } : one))
    }
    show(code)
    try {
      // Both flags are sent: another window may have turned the other one.
      const latest = required((await fetchAll())?.find(({ id }) => id === inform.id))
      await kind.update({ ...latest, [flag]: code })
    } catch (error) {
      show(inform[flag])
      throw error
    }
    // A list that was read during the change may still hold the old flag.
    show(code)
    notifySuccess('修改成功')
  }

  return { informs, selectedInformId, selected, add, remove, toggle }
}
