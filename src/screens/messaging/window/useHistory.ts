import { pullImMessagesBySeq } from '@/api/ImApi'
import { connectionCount } from '@/core/connection'
import { RequestError } from '@/core/request'
import type { Assistant } from '../assistant/useAssistant'
import { isSameMsg, readMsg, type ChatMsg } from '../conversation/messages'
import { mergeNewestPage, prependPage } from '../conversation/msgLists'
import type { CachedChat, ChatCache } from '../conversation/useChatCache'
import { forgetFailure } from './pageMemory'
import type { ChatOrders } from './useChatOrders'
import type { ChatScroll } from './useChatScroll'
import type { Conversation } from '../conversation/useConversation'
import type { ReadMarks } from './useReadMarks'

const pageSize = 20

interface Parts {
  conversation: Conversation
  cache: ChatCache
  marks: ReadMarks
  orders: ChatOrders
  scroll: ChatScroll
  assistant: Assistant
  /** The shown conversation was read for the first time. Without a message it has no newest one. */
  onFirstPage: (newest?: ChatMsg) => void
}

/** Reads the shown conversation page by page, from the newest backwards. */
export function useHistory({ conversation, cache, marks, orders, scroll, assistant, onFirstPage }: Parts) {
  const running = new WeakMap<CachedChat, Promise<void>>()

  /** The page before the message `end`, or the newest one for 0. There is none when the user has gone on meanwhile. */
  async function fetchPage(id: string, chat: CachedChat, end: number) {
    const answer = await pullImMessagesBySeq({
      seq_ranges: [{ conversation_id: id, num: pageSize, end }],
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
    const msgs = all.filter((msg) => !marks.handleReadStatusMsg(msg) && msg.content)
    msgs.forEach(forgetFailure)
    msgs.forEach(orders.loadOrderOf)
    const oldestSeq = all.find(({ seq }) => seq)?.seq ?? 0
    // A page that reaches no further back would be asked for again and again.
    return { msgs, reach: { oldestSeq, hasMoreHistory: !page.is_end && !!oldestSeq && oldestSeq !== end } }
  }

  async function readOlderPage(id: string, chat: CachedChat) {
    const page = await fetchPage(id, chat, chat.oldestSeq)
    if (!page) return
    Object.assign(chat, page.reach)
    await scroll.keepInView(() => cache.update(id, (list) => prependPage(list, page.msgs)))
  }

  async function readNewestPage(id: string, chat: CachedChat) {
    const connection = connectionCount.value
    const page = await fetchPage(id, chat, 0)
    if (!page) return
    const isFirst = chat.readUnder === undefined
    const isListed = (msg: ChatMsg) => chat.msgList.some((listed) => isSameMsg(listed, msg))
    if (!isFirst) scroll.countNew(page.msgs.filter((msg) => !isListed(msg) && !conversation.isMyMsg(msg)).length)
    // A page that doesn't reach back to the listed messages takes their place.
    if (!page.msgs[0] || !isListed(page.msgs[0])) Object.assign(chat, page.reach)
    cache.update(id, (list) => mergeNewestPage(list, page.msgs))
    chat.readUnder = connection
    assistant.catchUp(id)
    if (!isFirst) return
    scroll.scrollToBottom()
    onFirstPage(page.msgs.at(-1))
  }

  /** One page at a time: a call made while one is read waits for that one. */
  function fetchChatHistory(): Promise<void> {
    const chat = cache.activeChat.value
    const readPage = cache.isCurrent(chat) ? readOlderPage : readNewestPage
    if (!chat || (readPage === readOlderPage && !chat.hasMoreHistory)) return Promise.resolve()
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

  /** Reads what the shown conversation lacks at its end. A page that was asked for before doesn't have it. */
  async function fetchNewest() {
    const chat = cache.activeChat.value
    if (chat?.loadingHistory) await running.get(chat)
    if (chat === cache.activeChat.value && !cache.isCurrent(chat)) await fetchChatHistory()
  }

  /** Reads older pages until the message is listed, or can't be any more. */
  async function ensureMsgLoaded(isWanted: (msg: ChatMsg) => boolean, seq = 0) {
    const chat = cache.activeChat.value
    const mayFollow = () => !cache.isCurrent(chat) || (chat!.hasMoreHistory && chat!.oldestSeq > seq)
    while (chat && chat === cache.activeChat.value && !chat.msgList.some(isWanted) && mayFollow()) {
      await fetchChatHistory()
      if (chat.historyFailed) return
    }
  }

  return { fetchChatHistory, fetchNewest, ensureMsgLoaded }
}
