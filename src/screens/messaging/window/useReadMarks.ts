import { ImContentType, type ImUserId } from '@/api/records/im'
import { normalizeConversationId } from '@/components/chat/chatIds'
import { store } from '@/store'
import { parseContent, type ChatMsg } from './messages'
import { isSameParty } from './parties'
import type { ChatCache } from './useChatCache'
import type { Conversation } from './useConversation'
import type { Session, Sessions } from './useSessions'

export interface ReadLabel {
  label: string
  read: boolean
}
export type ReadMarks = ReturnType<typeof useReadMarks>

const rowFields = ['has_read_seq', 'seq', 'latest_msg_seq', 'max_seq', 'msg_seq']
const messageFields = ['seq', 'max_seq', 'msg_seq']
const numbersIn = (record: object | undefined, fields: string[]) =>
  fields.map((field) => Number((record as Record<string, unknown> | undefined)?.[field]))

/** The first number above 0 that a row, its last message or the newest shown message gives. */
export const getReadSeq = (row?: Session, newest?: ChatMsg) =>
  [...numbersIn(row, rowFields), ...numbersIn(row?.msg_info, rowFields), ...numbersIn(newest, messageFields)].find(
    (seq) => seq > 0,
  ) ?? 0

/** One label in a single chat; in a group one for each party, until all have read. */
export function readLabels(targets: ReadLabel[], isGroup: boolean): ReadLabel[] {
  const word = (read: boolean) => (read ? '已读' : '未读')
  const allRead = targets.every(({ read }) => read)
  if (!isGroup) return [{ label: word(allRead), read: allRead }]
  if (allRead && targets.length > 1) return [{ label: '全部已读', read: true }]
  return targets.map(({ label, read }) => ({ label: label + word(read), read }))
}

/** Read marks in both directions. */
export function useReadMarks(conversation: Conversation, cache: ChatCache, sessions: Sessions) {
  const { activeConversationId, conversationHasRead, conversationHasReadTime, isActive } = conversation
  /** The highest mark that was sent or learnt, by conversation. */
  const conversationReadSeq = new Map<string, number>()
  const knownSeq = (id: string) => conversationReadSeq.get(normalizeConversationId(id)) ?? 0

  function setConversationReadSeq(id: string, seq: number) {
    conversationReadSeq.set(normalizeConversationId(id), Math.max(seq, knownSeq(id)))
  }

  function markSessionAsRead(row?: Session, id = activeConversationId.value) {
    const seq = getReadSeq(row, isActive(id) ? cache.msgList.value.at(-1) : undefined)
    if (seq <= knownSeq(id)) return
    setConversationReadSeq(id, seq)
    store.$ws.msgHandler({ conversation_id: id, has_read_seq: seq }, 1004).then(
      () => sessions.clearSessionUnread(id),
      // The next message sends a higher mark.
      () => {},
    )
  }

  /** True when the message was a receipt, which is never listed. */
  function handleReadStatusMsg(msg: ChatMsg) {
    if (msg.content_type !== ImContentType.receipt) return false
    const detail = parseContent(msg.content?.detail) ?? {}
    const id = String(detail.conversation_id ?? '')
    const reader = String(detail.mark_as_read_user_id ?? '')
    const seq = Number(detail.has_read_seq ?? NaN)
    if ((id && !isActive(id)) || !reader || !Number.isFinite(seq)) return true
    conversationHasRead.value = { ...conversationHasRead.value, [reader]: seq }
    if (id && seq > 0) setConversationReadSeq(id, seq)
    const time = msg.send_time || msg.create_time
    if (time) conversationHasReadTime.value = { ...conversationHasReadTime.value, [reader]: time }
    return true
  }

  /** A message sent from this window has no `seq` yet: the time of the party's last receipt decides. */
  function isTargetRead(msg: ChatMsg, target: ImUserId) {
    const [marks, needed] = msg.seq ? [conversationHasRead, msg.seq] : [conversationHasReadTime, msg.send_time]
    return Object.entries(marks.value).some(([reader, mark]) => mark >= needed && isSameParty(reader, target))
  }

  function getReadStatusList(msg: ChatMsg): ReadLabel[] {
    const record = conversation.activeConversation.value
    if (!record || conversation.isAIConversation.value || msg.loading || msg.error) return []
    const targets = record.group_id
      ? conversation.activeConversationInfo.value.infoList
      : [{ user_id: record.user_id, label: '' }]
    return readLabels(
      targets.map(({ user_id, label }) => ({ label, read: isTargetRead(msg, user_id) })),
      !!record.group_id,
    )
  }

  return { markSessionAsRead, handleReadStatusMsg, getReadStatusList }
}
