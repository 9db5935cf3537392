import { pullImMessagesBySeq } from '@/api/ImApi'
import { RequestError } from '@/core/request'
import { readMsg, type ChatMsg } from './messages'
import { prependPage } from './msgLists'
import type { CachedChat, ChatCache } from './useChatCache'
import type { ChatOrders } from './useChatOrders'
import type { ChatScroll } from './useChatScroll'
import type { Conversation } from './useConversation'
import type { ReadMarks } from './useReadMarks'

const pageSize = 20

interface Parts {
  conversation: Conversation
  cache: ChatCache
  marks: ReadMarks
  orders: ChatOrders
  scroll: ChatScroll
  /** The newest page of the shown conversation has arrived; without a message it has none. */
  onFirstPage: (newest?: ChatMsg) => void
}

/** Reads the shown conversation page by page, from the newest backwards. */
export function useHistory({ conversation, cache, marks, orders, scroll, onFirstPage }: Parts) {
  const running = new WeakMap<CachedChat, Promise<void>>()

  async function readPage(id: string, chat: CachedChat) {
    const answer = await pullImMessagesBySeq({
      seq_ranges: [{ conversation_id: id, num: pageSize, end: chat.oldestSeq }],
      ...conversation.viewer(),
    })
    if (chat !== cache.activeChat.value) return
    const page = answer?.msgs ? answer.msgs[id] : { is_end: true, msgs: [] }
    if (!page) {
      console.warn('获取聊天记录失败', id)
      chat.historyFailed = true
      return
    }
    const all = (page.msgs ?? []).filter(Boolean).map(readMsg)
    const listed = all.filter((msg) => !marks.handleReadStatusMsg(msg) && msg.content)
    listed.forEach(orders.loadOrderOf)
    const oldestSeq = all.find(({ seq }) => seq)?.seq ?? 0
    // A page that reaches no further back would be asked for again and again.
    chat.hasMoreHistory = !page.is_end && !!oldestSeq && oldestSeq !== chat.oldestSeq
    chat.oldestSeq = oldestSeq

    const addPage = () => cache.update(id, (list) => prependPage(list, listed))
    if (chat.hasFirstPage) return scroll.keepInView(addPage)
    addPage()
    chat.hasFirstPage = true
    marks.markSessionAsRead()
    scroll.scrollToBottom()
    onFirstPage(listed.at(-1))
  }

  /** One page at a time: a call made while one is read waits for that one. */
  function fetchChatHistory(): Promise<void> {
    const chat = cache.activeChat.value
    if (!chat?.hasMoreHistory) return Promise.resolve()
    if (!chat.loadingHistory) {
      chat.loadingHistory = true
      chat.historyFailed = false
      const reading = readPage(conversation.activeConversationId.value, chat)
        .catch((error: unknown) => {
          chat.historyFailed = true
          if (!(error instanceof RequestError)) throw error
        })
        .finally(() => {
          chat.loadingHistory = false
        })
      running.set(chat, reading)
    }
    return running.get(chat)!
  }

  /** Reads older pages until the message is listed, or can't be any more. */
  async function ensureMsgLoaded(isWanted: (msg: ChatMsg) => boolean, seq = 0) {
    const chat = cache.activeChat.value
    const isPassed = () => chat!.hasFirstPage && chat!.oldestSeq <= seq
    while (chat?.hasMoreHistory && chat === cache.activeChat.value && !chat.msgList.some(isWanted) && !isPassed()) {
      await fetchChatHistory()
      if (chat.historyFailed) return
    }
  }

  return { fetchChatHistory, ensureMsgLoaded }
}
