/*
 * Watches the store's message lists and passes each new entry through take, which updates read
 * marks, titles, session rows, the cached chat and order cards. A count of handled entries for
 * each list tells new from old. The same count bounds unfinishedReply, which rebuilds a running AI
 * reply from entries that were already handled.
 */
import { onScopeDispose, watch } from 'vue'
import type { ImMessage } from '@/api/ImApi'
import { isSameConversation } from '@/components/chat/chatIds'
import { store } from '@/store'
import { isArticleFrame, isAwaitingApproval, taskOf } from '../assistant/tasks'
import type { Assistant } from '../assistant/useAssistant'
import {
  isAIControlFrame,
  isAIFrame,
  isAIInterrupt,
  isSameMsg,
  isStoredReply,
  isStreamFrame,
  isStreaming,
  readMsg,
  type ChatMsg,
} from '../conversation/messages'
import { appendMsgToList, lastIndexOf, type MsgList } from '../conversation/msgLists'
import type { ChatCache } from '../conversation/useChatCache'
import { forgetUnsent } from './pageMemory'
import type { ChatOrders } from './useChatOrders'
import type { ChatScroll } from './useChatScroll'
import type { Conversation } from '../conversation/useConversation'
import type { ReadMarks } from './useReadMarks'
import type { Sessions } from './useSessions'

/** A burst of frames is taken in passes this many milliseconds apart, instead of drawing after each frame. */
const passInterval = 40

interface Parts {
  conversation: Conversation
  cache: ChatCache
  sessions: Sessions
  marks: ReadMarks
  orders: ChatOrders
  scroll: ChatScroll
  assistant: Assistant
}

/** The one way by which incoming messages reach the window: each entry of the store's lists is handled once. */
export function useIntake({ conversation, cache, sessions, marks, orders, scroll, assistant }: Parts) {
  const stored = () => Object.entries(store.state.im.getMsgList)
  /** What came before the window opened is history. */
  const processedMsgListLengths = new Map(stored().map(([id, list]) => [id, list.length]))

  function updateAIConversationTitle(id: string, name = '') {
    if (!name.trim()) return
    sessions.rename(id, name.trim())
    conversation.rename(id, name.trim())
  }

  /** A reply counts once, whatever its number of frames. */
  const isNew = (msg: ChatMsg) =>
    !isAIControlFrame(msg) &&
    !msg.stream_done &&
    !conversation.isMyMsg(msg) &&
    lastIndexOf(cache.msgList.value, (listed) => isSameMsg(listed, msg)) < 0

  function take(id: string, entry: ImMessage) {
    let msg = readMsg(entry)
    if (taskOf(id)?.state === 'stopped') {
      if (isAIControlFrame(msg) && !isAIInterrupt(msg)) return
      // Late text of a stopped task is still listed, but as done it neither touches the session
      // row nor counts as new.
      if (isStreamFrame(msg)) msg = { ...msg, stream_done: true }
    }
    // Must come before the row and the list are updated, or a receipt would show up there as a
    // message.
    if (marks.handleReadStatusMsg(msg)) return
    if (isAIFrame(msg)) updateAIConversationTitle(id, msg.sender_names)
    if (!msg.stream_done) sessions.updateSessionItem(id, msg)

    if (isArticleFrame(msg)) return
    // Asked before the list is updated: afterwards the message would find itself there and never
    // count.
    if (conversation.isActive(id) && isNew(msg)) scroll.countNew(1)
    cache.update(id, (list) => appendMsgToList(list, msg, isAwaitingApproval))
    // An echo taken here before the send fails keeps deliver in useSending from marking the
    // message as refused.
    forgetUnsent(msg)
    if (isStreaming(msg)) assistant.drawSoon()
    if (cache.chatOf(id)) orders.loadOrderOf(msg)
  }

  function takeNewEntries() {
    for (const [id, list] of stored()) {
      const processed = processedMsgListLengths.get(id) ?? 0
      // Noted before the entries are taken, so one that throws isn't taken again.
      processedMsgListLengths.set(id, list.length)
      // With 5 handled and 8 listed, the last 3 are taken. With only 2 listed the list was
      // replaced, and it is taken from its start.
      for (const entry of list.slice(processed > list.length ? 0 : processed)) if (entry) take(id, entry)
    }
  }

  let pause: ReturnType<typeof setTimeout> | undefined
  let hasNews = false
  // The first change is handled at once. With further ones after 10 and 30 ms, both wait for the
  // pass at 40; the one at 80 finds no news and lets the timer rest.
  function pass() {
    pause = undefined
    if (!hasNews) return
    hasNews = false
    pause = setTimeout(pass, passInterval)
    takeNewEntries()
  }
  watch(
    () => store.state.im.getMsgList,
    () => {
      hasNews = true
      if (!pause) pass()
    },
  )
  onScopeDispose(() => clearTimeout(pause))

  /** The reply that was under way before the window showed this conversation. */
  function unfinishedReply(id: string): MsgList {
    const [key = '', list = []] = stored().find(([storedId]) => isSameConversation(storedId, id)) ?? []
    if (taskOf(id)?.state === 'stopped') return []
    // Entries beyond the count still come through take and would otherwise be added twice.
    const taken = list
      .slice(0, processedMsgListLengths.get(key) ?? 0)
      .filter(Boolean)
      .map(readMsg)
    // It is -1 when no reply has ended, so every AI frame is kept. With an end at index 1, frames
    // from index 2 on are, besides those awaiting approval.
    const lastEnd = lastIndexOf(taken, (msg) => isStoredReply(msg) || isAIInterrupt(msg))
    return taken
      .filter((msg, index) => isAIFrame(msg) && (index > lastEnd || isAwaitingApproval(msg)))
      .reduce<MsgList>((list, msg) => appendMsgToList(list, msg), [])
      .map((msg) => ({ ...msg, render_content: undefined }))
  }

  return { unfinishedReply }
}
