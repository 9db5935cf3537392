import { onScopeDispose, watch } from 'vue'
import type { ImMessage } from '@/api/ImApi'
import { isSameConversation } from '@/components/chat/chatIds'
import { store } from '@/store'
import { isAIProcessingStopped, noteRequest } from '../assistant/requests'
import { handleAIArticleDraftFrame } from '../assistant/articleFrames'
import type { Assistant } from '../assistant/useAssistant'
import { isAIControlFrame, isAIFrame, isAIInterrupt, isStoredReply, isStreamFrame, readMsg } from './messages'
import { appendMsgToList, lastIndexOf, type MsgList } from './msgLists'
import type { ChatCache } from './useChatCache'
import type { ChatOrders } from './useChatOrders'
import type { ChatScroll } from './useChatScroll'
import type { Conversation } from './useConversation'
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

  function take(id: string, entry: ImMessage) {
    let msg = readMsg(entry)
    if (isAIProcessingStopped(id)) {
      if (isAIControlFrame(msg) && !isAIInterrupt(msg)) return
      if (isStreamFrame(msg)) msg = { ...msg, stream_done: true }
    }
    if (marks.handleReadStatusMsg(msg)) return
    if (isAIFrame(msg)) updateAIConversationTitle(id, msg.sender_names)
    if (!msg.stream_done) sessions.updateSessionItem(id, msg)

    const isShown = conversation.isActive(id)
    if (isShown && conversation.isOwnAIConversation.value && handleAIArticleDraftFrame(msg, entry)) return
    cache.update(id, (list) => appendMsgToList(list, msg))
    assistant.follow(id, msg)
    if (cache.chatOf(id)) orders.loadOrderOf(msg)
    if (isShown && !(conversation.isAIConversation.value && isAIFrame(msg))) marks.markSessionAsRead()
  }

  function takeNewEntries() {
    const shownBefore = cache.msgList.value
    for (const [id, list] of stored()) {
      const processed = processedMsgListLengths.get(id) ?? 0
      processedMsgListLengths.set(id, list.length)
      for (const entry of list.slice(processed > list.length ? 0 : processed)) if (entry) take(id, entry)
    }
    if (cache.msgList.value !== shownBefore) scroll.scrollToBottom()
  }

  let pause: ReturnType<typeof setTimeout> | undefined
  let hasNews = false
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

  /** The reply that was under way before the window showed this conversation. Its tools aren't run. */
  function unfinishedReply(id: string): MsgList {
    const [key = '', list = []] = stored().find(([storedId]) => isSameConversation(storedId, id)) ?? []
    if (isAIProcessingStopped(id)) return []
    const taken = list
      .slice(0, processedMsgListLengths.get(key) ?? 0)
      .filter(Boolean)
      .map(readMsg)
    const lastEnd = lastIndexOf(taken, (msg) => isStoredReply(msg) || isAIInterrupt(msg))
    const frames = taken.slice(lastEnd + 1).filter(isAIFrame)
    frames.forEach((frame) => noteRequest(id, frame))
    return frames.reduce(appendMsgToList, []).map((msg) => ({ ...msg, render_content: undefined }))
  }

  return { unfinishedReply }
}
