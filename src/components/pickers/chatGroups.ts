import { computed, ref, shallowRef, watch } from 'vue'
import { fetchScrmChatList, fetchScrmGroupChatList } from '@/api/DistributionApi'
import type { ScrmChat, ScrmGroupChat } from '@/api/records/promotion'
import { useStillHere } from '@/core/newest'
import { RequestError } from '@/core/request'
import { usePickerSource } from './picker'

export interface ChatGroup {
  id: string | number
  types: number
  title: string
  people?: number
}

const ownFanGroup = -1
export const chatGroupKinds = {
  [ownFanGroup]: { title: '我的粉丝群' },
  0: { title: '区域粉丝群' },
  1: { title: '推广粉丝群' },
  2: { title: '商户粉丝群' },
}

/** A group that was announced but not created yet has no id, so nobody can be its member. */
export const chatGroupOf = ({ chat_id, types, title }: ScrmChat): ChatGroup | undefined =>
  chat_id ? { id: chat_id, types, title } : undefined
const fanGroupOf = ({ id, name, len }: ScrmGroupChat): ChatGroup => ({
  id,
  types: ownFanGroup,
  title: `${name} (${len})`,
  people: len,
})

/** Two lists in one: the platform's chats, page by page, and all fan groups. Rows accumulate across pages. */
export function useChatGroups(kind: () => number | undefined) {
  const chats = usePickerSource<ScrmChat>(
    ({ keyword, ...paging }) => fetchScrmChatList({ ...paging, keyword: keyword || undefined, types: kind() }),
    { limit: 8 },
  )
  const list = shallowRef<ChatGroup[]>([])

  /** A fan group has more details than the chat with the same id, and replaces it. */
  function merge(groups: ChatGroup[]) {
    const known = new Map(list.value.map((group) => [group.id, group]))
    for (const group of groups) if (!known.has(group.id) || group.types === ownFanGroup) known.set(group.id, group)
    list.value = [...known.values()]
  }

  const fanGroupsFailed = ref(false)
  let cursor = ''
  let isComplete = false
  let running = false
  const isStillHere = useStillHere()

  /** Page after page. After a failure the next search goes on where this one stopped. */
  async function loadFanGroups() {
    if (running) return
    running = true
    fanGroupsFailed.value = false
    try {
      while (!isComplete && isStillHere()) {
        const answer = (await fetchScrmGroupChatList(cursor ? { cursor, noMore: false } : {})) ?? {}
        cursor = answer.cursor ?? ''
        isComplete = !cursor
        merge((answer.items ?? []).map(fanGroupOf))
      }
    } catch (error) {
      fanGroupsFailed.value = true
      if (!(error instanceof RequestError)) throw error
    } finally {
      running = false
    }
  }

  watch(chats.list, (rows) => {
    merge(rows.flatMap((chat) => chatGroupOf(chat) ?? []))
    void loadFanGroups()
  })
  return { ...chats, list, failed: computed(() => chats.failed.value || fanGroupsFailed.value) }
}
