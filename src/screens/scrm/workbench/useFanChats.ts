/*
 * Keeps a growing list of customer group chats and matches it with the ids that the caller holds.
 * Each loadMore sends the query, appends the rows and stores the next cursor, and an answer
 * without a cursor ends the list. The caller owns the ids: toggled returns the list to store and
 * changes nothing itself. Nothing is read until the caller runs loadMore or restart.
 */
import { computed, ref, shallowRef } from 'vue'
import { fetchScrmGroupChatList, type ScrmGroupChat } from '@/api/DistributionApi'
import { rowsIn } from '@/core/list'
import { useNewest } from '@/core/newest'
import { notifyWarning } from '@/core/notice'
import { RequestError, required } from '@/core/request'
import { chosenChatIds, mostFanChats } from './scrmService'

export const firstChatPage = { limit: 10, cursor: '', noMore: false }

/** The customer group chats, read page by page with a cursor, and those of `ids` that are chosen as fan groups. */
export function useFanChats(ids: () => string[]) {
  const chats = shallowRef<ScrmGroupChat[]>([])
  const query = ref({ ...firstChatPage })
  const loading = ref(false)
  const failed = ref(false)
  /** Without those of groups that are gone. */
  const existing = (given: readonly string[]) => chosenChatIds(given, chats.value, query.value.noMore)
  const chosen = computed(() => existing(ids()))
  const reads = useNewest()

  async function loadMore() {
    if (query.value.noMore) return
    // A restart during a request begins a newer read; this one then leaves the chats, the cursor
    // and both flags alone.
    const isNewest = reads.begin()
    loading.value = true
    failed.value = false
    try {
      const answer = required(await fetchScrmGroupChatList({ ...query.value }))
      if (!isNewest()) return
      // Pages may overlap when the list shifts between two reads, so a chat that is already held
      // is skipped.
      const unseen = rowsIn(answer).filter(({ id }) => !chats.value.some((chat) => chat.id === id))
      chats.value = [...chats.value, ...unseen]
      query.value = { ...query.value, cursor: answer.cursor ?? '', noMore: !answer.cursor }
    } catch (error) {
      if (isNewest()) failed.value = true
      if (!(error instanceof RequestError)) throw error
    } finally {
      if (isNewest()) loading.value = false
    }
  }

  function restart() {
    chats.value = []
    // noMore has to be false again, or loadMore would return at once.
    query.value = { ...firstChatPage }
    return loadMore()
  }

  /** The ids after a click on this chat. */
  function toggled({ id }: ScrmGroupChat): string[] {
    if (ids().includes(id)) return ids().filter((other) => other !== id)
    // Counts the chosen chats, not the raw ids, so that groups known to be gone take no place in
    // the limit.
    if (chosen.value.length < mostFanChats) return [...ids(), id]
    notifyWarning(`最多选择${mostFanChats}个客户群哦～`)
    return ids()
  }

  return { chats, query, loading, failed, chosen, existing, loadMore, restart, toggled }
}
