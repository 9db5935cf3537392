/*
 * Reads the help documents of one kind of audience and carries out adding, removing and switching
 * them on or off. The list held by `informs` is the shared state: reloads fill it, and `remove`
 * and `toggle` also edit it directly. The chosen document is worked out from that list and an id,
 * so it follows such edits.
 */
import { computed, ref } from 'vue'
import { createInform, fetchInformList, removeInform, updateInformStatus, type Inform } from '@/api/FileApi'
import { rowsIn } from '@/core/list'
import { notifySuccess } from '@/core/notice'
import { useRead } from '@/core/read'

export const informStatus = { enabled: 1, disabled: 2 }
const mostDocuments = 1000

export const informTitle = ({ article, title }: Inform) => article?.title || title || '未命名文档'

/** The help documents of one audience, and the chosen one. */
export function useInforms(types: number) {
  const informs = useRead(async () => {
    const answer = await fetchInformList({ types, page: 1, limit: mostDocuments })
    return answer && rowsIn(answer)
  })
  const articleList = informs.data
  const selectedInformId = ref<number>()
  // With no id chosen, or one whose document has gone, the first document stands in.
  const selected = computed(
    () => articleList.value?.find(({ id }) => id === selectedInformId.value) ?? articleList.value?.[0],
  )

  async function add(articleId: number) {
    const added = (await createInform({ article_id: articleId, types }))?.item
    notifySuccess('新增成功')
    // The new row has to be in the list before its id is chosen, or `selected` would fall back to
    // the first.
    await informs.load()
    if (added) selectedInformId.value = added.id
  }

  async function remove({ id }: Inform) {
    await removeInform({ ids: [id] })
    articleList.value = articleList.value?.filter((one) => one.id !== id)
    notifySuccess('删除成功')
    void informs.load()
  }

  function showStatus(id: number, status: number) {
    articleList.value = articleList.value?.map((one) => (one.id === id ? { ...one, status } : one))
  }

  async function toggle({ id, status: before }: Inform) {
    const status = before === informStatus.enabled ? informStatus.disabled : informStatus.enabled
    // Shown before the server answers; a failure puts `before` back.
    showStatus(id, status)
    try {
      await updateInformStatus({ id, status })
    } catch (error) {
      showStatus(id, before)
      throw error
    }
    // A list that was read meanwhile may still hold the old status.
    showStatus(id, status)
    notifySuccess('修改成功')
  }

  return { informs, articleList, selectedInformId, selected, add, remove, toggle }
}
