import { computed, shallowReactive, type Ref } from 'vue'
import { normalizeConversationId } from '@/components/chat/chatIds'
import { connectionCount } from '@/core/connection'
import { isUnsettled } from './messages'
import type { MsgList } from './msgLists'

/** Messages that follow one another without a gap. */
export interface MsgStretch {
  msgList: MsgList
  hasMoreHistory: boolean
  /** Where the next older page ends. */
  oldestSeq: number
  loadingHistory: boolean
  historyFailed: boolean
}
/** A stretch far back in a chat. */
export interface Passage extends MsgStretch {
  /** The `seq` of the first message after it. */
  end: number
}
/** The stretch that reaches to the live end. */
export interface CachedChat extends MsgStretch {
  /** The connection under which the newest page was read, none before the first page. Under a later one messages may lack. */
  readUnder?: number
  /** Shown in place of the live end. */
  passage?: Passage
}
export type ChatCache = ReturnType<typeof useChatCache>

export const pageSize = 20

/** The messages of every conversation that the window has shown. The shown list is one of them, never a second copy. */
export function useChatCache(activeConversationId: Ref<string>) {
  const chatCache = shallowReactive(new Map<string, CachedChat>())
  const chatOf = (id: string) => chatCache.get(normalizeConversationId(id))
  const activeChat = computed(() => chatOf(activeConversationId.value))
  const isCurrent = (chat?: CachedChat) => chat?.readUnder === connectionCount.value

  function start(id: string, msgList: MsgList = []) {
    const chat = shallowReactive<CachedChat>({
      msgList,
      hasMoreHistory: true,
      oldestSeq: 0,
      loadingHistory: false,
      historyFailed: false,
    })
    chatCache.set(normalizeConversationId(id), chat)
  }

  /**
   * Opens a chat with its newest page: what came while it was open or in the background may be thousands of messages, which
   * would hold up the page. Those further back are read again on the way up.
   */
  function keepNewest(chat: CachedChat) {
    if (chat.msgList.length <= pageSize || chat.loadingHistory) return
    const first = chat.msgList.length - pageSize
    // No history has what wasn't sent.
    const msgList = chat.msgList.filter((msg, index) => index >= first || isUnsettled(msg))
    const oldestSeq = msgList.find(({ seq }) => seq)?.seq
    if (oldestSeq) Object.assign(chat, { msgList, oldestSeq, hasMoreHistory: true })
  }

  /** Replaces the list of a conversation, if the window holds one. */
  function update(id: string, change: (list: MsgList) => MsgList) {
    const chat = chatOf(id)
    if (chat) chat.msgList = change(chat.msgList)
  }

  function updateAll(change: (list: MsgList) => MsgList) {
    for (const chat of chatCache.values()) chat.msgList = change(chat.msgList)
  }

  return {
    isCurrent,
    activeChat,
    msgList: computed(() => activeChat.value?.msgList ?? []),
    /** What the user has before him: a passage, or the chat up to its live end. */
    shown: computed<MsgStretch | undefined>(() => activeChat.value?.passage ?? activeChat.value),
    chatOf,
    start,
    keepNewest,
    update,
    updateAll,
    drop: (id: string) => chatCache.delete(normalizeConversationId(id)),
    clear: () => chatCache.clear(),
  }
}
