import { shallowReactive } from 'vue'
import { pullImMessagesBySeq } from '@/api/ImApi'
import { connectionCount } from '@/core/connection'
import { isForbidden, RequestError } from '@/core/request'
import { catchUp } from '../assistant/tasks'
import { isSameMsg, readMsg, type ChatMsg } from '../conversation/messages'
import { mergeNewestPage, prependPage } from '../conversation/msgLists'
import { pageSize, type CachedChat, type ChatCache, type MsgStretch, type Passage } from '../conversation/useChatCache'
import { forgetUnsent } from './pageMemory'
import type { ChatOrders } from './useChatOrders'
import type { ChatScroll } from './useChatScroll'
import type { Conversation } from '../conversation/useConversation'
import type { ReadMarks } from './useReadMarks'

/** A message further back than this is shown with those around it, without all that came since. */
const farBack = 2 * pageSize

interface Parts {
  conversation: Conversation
  cache: ChatCache
  marks: ReadMarks
  orders: ChatOrders
  scroll: ChatScroll
  /** The shown conversation was read for the first time. Without a message it has no newest one. */
  onFirstPage: (newest?: ChatMsg) => void
}

/** Reads the shown conversation page by page, from the newest or from a search hit on. */
export function useHistory({ conversation, cache, marks, orders, scroll, onFirstPage }: Parts) {
  const running = new WeakMap<MsgStretch, Promise<void>>()

  /** The page before the message `end`, or the newest one for 0. Nothing is read into a conversation that was left. */
  async function fetchPage(id: string, stretch: MsgStretch, end: number) {
    const answer = await pullImMessagesBySeq({
      seq_ranges: [{ conversation_id: id, num: pageSize, end }],
      ...conversation.viewer(),
    })
    if (stretch !== cache.activeChat.value && stretch !== cache.shown.value) return
    const page = answer?.msgs ? answer.msgs[id] : { is_end: true, msgs: [] }
    if (!page) {
      console.warn('获取聊天记录失败', id)
      stretch.historyFailed = true
      return
    }
    const all = (page.msgs ?? []).filter(Boolean).map(readMsg)
    const msgs = all.filter((msg) => !marks.handleReadStatusMsg(msg) && msg.content)
    msgs.forEach(forgetUnsent)
    msgs.forEach(orders.loadOrderOf)
    const oldestSeq = all.find(({ seq }) => seq)?.seq ?? 0
    // A page that reaches no further back would be asked for again and again.
    return { msgs, reach: { oldestSeq, hasMoreHistory: !page.is_end && !!oldestSeq && oldestSeq !== end } }
  }

  async function readOlderPage(id: string, stretch: MsgStretch) {
    const page = await fetchPage(id, stretch, stretch.oldestSeq)
    if (!page) return
    Object.assign(stretch, page.reach)
    await scroll.keepInView(() => (stretch.msgList = prependPage(stretch.msgList, page.msgs)))
  }

  /** Where the passage meets the live list, the two become one. */
  async function readNewerPage(id: string, chat: CachedChat, passage: Passage) {
    const end = Math.min(passage.end + pageSize, chat.oldestSeq)
    const page = await fetchPage(id, passage, end)
    if (!page) return
    const { oldestSeq, hasMoreHistory } = passage
    const msgList = prependPage(page.msgs, passage.msgList)
    scroll.addBelow(() => {
      if (end < chat.oldestSeq) Object.assign(passage, { msgList, end })
      else {
        const joined = prependPage(chat.msgList, msgList)
        Object.assign(chat, { msgList: joined, oldestSeq, hasMoreHistory, passage: undefined })
      }
    })
  }

  async function readPassage(id: string, chat: CachedChat, isWanted: (msg: ChatMsg) => boolean, seq: number) {
    const end = Math.max(seq + pageSize / 2, pageSize) + 1
    const page = await fetchPage(id, chat, end)
    if (!page?.msgs.some(isWanted)) return
    const msgList = prependPage([], page.msgs)
    chat.passage = shallowReactive({ ...page.reach, msgList, end, loadingHistory: false, historyFailed: false })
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
    catchUp(id, page.msgs, connection, page.reach.hasMoreHistory)
    if (!isFirst) return
    scroll.scrollToBottom()
    onFirstPage(page.msgs.at(-1))
  }

  /** One page at a time: a call made while one is read waits for that one. */
  function readOnce(stretch: MsgStretch, read: (id: string) => Promise<void>): Promise<void> {
    if (!stretch.loadingHistory) {
      stretch.loadingHistory = true
      stretch.historyFailed = false
      const reading = read(conversation.activeConversationId.value)
        .catch((error: unknown) => {
          stretch.historyFailed = true
          if (!(error instanceof RequestError)) throw error
          // The chat itself tells that it can't be read.
          error.quiet ||= isForbidden(error)
        })
        .finally(() => {
          stretch.loadingHistory = false
        })
      running.set(stretch, reading)
    }
    return running.get(stretch)!
  }

  async function readOn(stretch: MsgStretch) {
    if (stretch.hasMoreHistory) await readOnce(stretch, (id) => readOlderPage(id, stretch))
  }

  /** The live list lacks its newest page before any older one. */
  const readLive = (chat: CachedChat) =>
    cache.isCurrent(chat) ? readOn(chat) : readOnce(chat, (id) => readNewestPage(id, chat))

  /** Reads on above the shown messages. */
  async function fetchChatHistory() {
    const chat = cache.activeChat.value
    if (chat) await (chat.passage ? readOn(chat.passage) : readLive(chat))
  }

  /** Reads on below the shown passage. */
  async function fetchNewer() {
    const chat = cache.activeChat.value
    const passage = chat?.passage
    if (passage) await readOnce(passage, (id) => readNewerPage(id, chat, passage))
  }

  /** Reads what the shown conversation lacks at its end. A page that was asked for before doesn't have it. */
  async function fetchNewest() {
    const chat = cache.activeChat.value
    if (chat?.loadingHistory) await running.get(chat)
    if (chat && chat === cache.activeChat.value && !cache.isCurrent(chat)) await readLive(chat)
  }

  /** Reads until the message is shown, or can't be: page by page where it is near, else only the page around it. */
  async function ensureMsgLoaded(isWanted: (msg: ChatMsg) => boolean, seq = 0) {
    const chat = cache.activeChat.value
    if (!chat || chat.passage?.msgList.some(isWanted)) return
    const isListed = () => chat.msgList.some(isWanted)
    const mayFollow = () => !cache.isCurrent(chat) || (chat.hasMoreHistory && chat.oldestSeq > seq)
    while (chat === cache.activeChat.value && !isListed() && mayFollow()) {
      const isFar = !!seq && cache.isCurrent(chat) && chat.oldestSeq - seq > farBack
      if (isFar && !chat.loadingHistory) return readOnce(chat, (id) => readPassage(id, chat, isWanted, seq))
      await readLive(chat)
      if (chat.historyFailed) return
    }
    if (isListed()) chat.passage = undefined
  }

  return { fetchChatHistory, fetchNewer, fetchNewest, ensureMsgLoaded }
}
