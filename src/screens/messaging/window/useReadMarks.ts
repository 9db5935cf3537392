import { computed, watch, type Ref } from 'vue'
import { ImContentType } from '@/api/codes/im'
import type { ImUserId } from '@/api/records/im'
import { normalizeConversationId } from '@/components/chat/chatIds'
import { useShownScreen, useVisibleScreen } from '@/components/overlays/shownScreen'
import { store } from '@/store'
import { parseContent, type ChatMsg } from '../conversation/messages'
import { lastIndexOf } from '../conversation/msgLists'
import { isSameParty } from '../conversation/parties'
import type { ChatCache } from '../conversation/useChatCache'
import type { ChatScroll } from './useChatScroll'
import type { Conversation } from '../conversation/useConversation'
import type { Sessions } from './useSessions'

export interface ReadLabel {
  label: string
  read: boolean
}
export type ReadMarks = ReturnType<typeof useReadMarks>

/** One label in a single chat; in a group one for each party, until all have read. */
function readLabels(targets: ReadLabel[], isGroup: boolean): ReadLabel[] {
  const word = (read: boolean) => (read ? '已读' : '未读')
  const allRead = targets.every(({ read }) => read)
  if (!isGroup) return [{ label: word(allRead), read: allRead }]
  if (allRead && targets.length > 1) return [{ label: '全部已读', read: true }]
  return targets.map(({ label, read }) => ({ label: label + word(read), read }))
}

interface Parts {
  conversation: Conversation
  cache: ChatCache
  sessions: Sessions
  scroll: ChatScroll
  isChatCovered: Readonly<Ref<boolean>>
}

/** Read marks in both directions. */
export function useReadMarks({ conversation, cache, sessions, scroll, isChatCovered }: Parts) {
  const { activeConversationId, conversationHasRead, conversationHasReadTime, isActive } = conversation
  /** The highest mark that was sent, by conversation. */
  const conversationReadSeq = new Map<string, number>()

  const isVisible = useVisibleScreen()
  const isScreenShown = useShownScreen()
  /** The window stands on the shown screen, though another program may cover it. */
  const isOpen = computed(() => isScreenShown.value && !isChatCovered.value)
  /** The user has the end of the shown conversation before him. Not while he reads further up, or while messages may lack. */
  const isInView = computed(
    () =>
      isVisible.value &&
      !isChatCovered.value &&
      scroll.isAtEnd.value &&
      !conversation.isWaiting.value &&
      cache.isCurrent(cache.activeChat.value),
  )
  /** The newest message that the user has before him, else 0. */
  const seenSeq = computed(() => {
    if (!isInView.value) return 0
    const list = cache.msgList.value
    return list[lastIndexOf(list, ({ seq }) => !!seq)]?.seq ?? 0
  })

  function markSessionAsRead() {
    const id = activeConversationId.value
    const key = normalizeConversationId(id)
    const seq = seenSeq.value
    if (!seq) return
    // The row may count what no chat shows. What comes before the answer is unread.
    const newest = Math.max(seq, sessions.rowOf(id)?.msg_info.seq ?? 0)
    if (seq <= (conversationReadSeq.get(key) ?? 0)) return sessions.clearSessionUnread(id, newest)
    conversationReadSeq.set(key, seq)
    store.$ws.msgHandler({ conversation_id: id, has_read_seq: seq }, 1004).then(
      () => sessions.clearSessionUnread(id, newest),
      // It is sent again with the next message, or when the conversation is shown again.
      () => conversationReadSeq.delete(key),
    )
  }
  watch([activeConversationId, seenSeq], markSessionAsRead)

  /** True when the message was a receipt, which is never listed. */
  function handleReadStatusMsg(msg: ChatMsg) {
    if (msg.content_type !== ImContentType.receipt) return false
    const detail = parseContent(msg.content?.detail) ?? {}
    const id = String(detail.conversation_id ?? '') || activeConversationId.value
    const reader = String(detail.mark_as_read_user_id ?? '')
    const seq = Number(detail.has_read_seq ?? NaN)
    if (!reader || !Number.isFinite(seq)) return true
    sessions.takeReadMark(id, reader, seq)
    if (!isActive(id)) return true
    conversation.noteRead({ [reader]: seq }, { [reader]: msg.send_time || msg.create_time || 0 })
    return true
  }

  /** A message sent from this window has no `seq` yet: the time of the party's last receipt decides. */
  function isTargetRead(msg: ChatMsg, target: ImUserId) {
    const [marks, needed] = msg.seq ? [conversationHasRead, msg.seq] : [conversationHasReadTime, msg.send_time]
    return Object.entries(marks.value).some(([reader, mark]) => mark >= needed && isSameParty(reader, target))
  }

  function getReadStatusList(msg: ChatMsg): ReadLabel[] {
    const record = conversation.activeConversation.value
    const isKnown = record && conversation.recordState.value === 'read'
    if (!isKnown || conversation.isAIConversation.value || msg.loading || msg.error) return []
    const targets = record.group_id
      ? conversation.activeConversationInfo.value.infoList
      : [{ user_id: record.user_id, label: '' }]
    return readLabels(
      targets.map(({ user_id, label }) => ({ label, read: isTargetRead(msg, user_id) })),
      !!record.group_id,
    )
  }

  return { isVisible, isOpen, isInView, markSessionAsRead, handleReadStatusMsg, getReadStatusList }
}
