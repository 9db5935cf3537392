import { ref, shallowRef, watch } from 'vue'
import { fetchImConversationListBySorted, type ImConversation, type ImLastMessage, type ImUserId } from '@/api/ImApi'
import { ClientKind, ImContentType } from '@/api/codes/im'
import {
  clientKinds,
  formatImUserId,
  isAIConversationId,
  isSameConversation,
  normalizeConversationId,
} from '@/components/chat/chatIds'
import { contentTypeOptions, isCardType } from '@/components/chat/messageOptions'
import { codeEntry } from '@/core/codeTable'
import { useNewest } from '@/core/newest'
import { notifyError } from '@/core/notice'
import { untilPointerRests } from '@/core/pointerRest'
import { isForbidden, quietIf, RequestError } from '@/core/request'
import { store } from '@/store'
import { msgText, parseContent, type ChatMsg, type MsgContent } from '../conversation/messages'
import { replaceAt } from '../conversation/msgLists'
import { isSameParty } from '../conversation/parties'
import { settleUnsent, unseenFailures } from './pageMemory'

/** A row of the conversation list. */
export interface Session extends Omit<ImConversation, 'msg_info'> {
  msg_info: Partial<Omit<ImLastMessage, 'content'>> & { content?: MsgContent }
}
export type Sessions = ReturnType<typeof useSessions>

const toSession = (record: ImConversation): Session => ({
  ...record,
  msg_info: { ...record.msg_info, content: parseContent(record.msg_info?.content) },
})

const pageSize = 50
const aiContentTypes: unknown[] = [ImContentType.markdown, ImContentType.aiFrame, ImContentType.aiControl]

export const isAISession = (row: Session) => isAIConversationId(row.conversation_id)
export const sessionTypeText = (row: Session) =>
  codeEntry(clientKinds, row.group_id ? ClientKind.group : row.user?.source)?.title ?? ''

function getSessionContentTypeLabel(row: Session) {
  const type = row.msg_info.content_type
  if (isAISession(row) && aiContentTypes.includes(type)) return 'AI消息'
  return codeEntry(contentTypeOptions, isCardType(type) ? ImContentType.card : type)?.title ?? '消息'
}

export function lastMessageText(row: Session) {
  const type = row.msg_info.content_type
  if (!type) return ''
  return type === ImContentType.text ? msgText(row.msg_info) : `[${getSessionContentTypeLabel(row)}]`
}

/**
 * The conversation list. It keeps the back end's order: a new message changes its row in place, and is unread unless the
 * user has it before him.
 */
export function useSessions(
  isActive: (id: string) => boolean,
  isInView: (id: string) => boolean,
  isShown: () => boolean,
  /** The screen is there for the list: without the right to it, the screen closes. */
  isMain = () => false,
) {
  const sessionList = shallowRef<Session[]>([])
  const total = ref(0)
  const unreadTotal = ref(0)
  const loading = ref(false)
  const failed = ref(false)
  const mayHaveMore = ref(false)
  /** The conversations without a row for which the list has been read again, and for whose messages. */
  const lookedFor = new Map<string, ImUserId[]>()
  /** What happened while the list was read, and happens to its answer once more: that may be older. */
  let meanwhile: (() => unknown)[] = []
  function alsoLater(change: () => unknown) {
    if (loading.value) meanwhile.push(change)
    return loading.value
  }
  const reads = useNewest()

  /** Reads as much as was shown before. What nobody asked for is `calm`: no other chat slides under the pointer. */
  function fetchSessionList({ reset = false, calm = false } = {}) {
    const pages = reset ? 1 : Math.max(1, Math.ceil(sessionList.value.length / pageSize))
    if (reset) sessionList.value = []
    return read(
      Array.from({ length: pages }, (_, index) => index + 1),
      { calm },
    )
  }
  /** The conversations below. Each new message moves its conversation up, so some may come twice. */
  async function fetchFurther() {
    if (loading.value || failed.value) return
    const known = sessionList.value.length
    for (let page = Math.floor(known / pageSize) + 1; mayHaveMore.value && !failed.value; page++) {
      await read([page], { isFurther: true })
      if (loading.value || sessionList.value.length !== known) return
    }
  }

  async function read(pages: number[], { isFurther = false, calm = false }) {
    const isNewest = reads.begin()
    const { merchantId } = store.state.merchant
    loading.value = true
    meanwhile = []
    try {
      const answers = await Promise.all(
        pages.map((page) =>
          quietIf(
            !isMain(),
            fetchImConversationListBySorted({
              page,
              limit: pageSize,
              user_id: merchantId ? formatImUserId(ClientKind.merchant, merchantId) : undefined,
            }),
          ),
        ),
      )
      if (calm) await untilPointerRests(isNewest)
      if (!isNewest()) return
      const rows = answers.flatMap((answer) => answer?.conversation_elems ?? [])
      const above = isFurther ? sessionList.value : []
      const sessions = new Map(above.map((row) => [row.conversation_id, row]))
      for (const row of rows.map(toSession)) {
        sessions.set(row.conversation_id, row)
        // It arrived, and only its acknowledgement was lost.
        settleUnsent(row.msg_info)
      }
      sessionList.value = withKept([...sessions.values()])
      const last = answers.at(-1)
      total.value = Math.max(last?.conversation_total ?? 0, sessionList.value.length)
      unreadTotal.value = last?.unread_total ?? 0
      mayHaveMore.value = (last?.conversation_elems?.length ?? 0) >= pageSize
      failed.value = false
      loading.value = false
      for (const change of meanwhile) change()
      for (const { conversation_id } of rows) {
        lookedFor.delete(normalizeConversationId(conversation_id))
        if (isInView(conversation_id)) clearSessionUnread(conversation_id)
      }
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
      if (!isNewest()) return
      failed.value = true
      if (!isForbidden(error)) notifyError('获取会话失败')
    } finally {
      if (isNewest()) loading.value = false
    }
  }

  /** The back end doesn't list hidden conversations, but the open one stays, and one in which a message failed comes back. */
  function withKept(rows: Session[]) {
    const isMissing = ({ conversation_id }: Pick<ImConversation, 'conversation_id'>) =>
      !rows.some((row) => isSameConversation(row.conversation_id, conversation_id))
    const open = sessionList.value.findIndex((row) => isActive(row.conversation_id))
    const kept = sessionList.value[open]
    if (kept && isMissing(kept)) rows.splice(open, 0, kept)
    for (const partner of unseenFailures())
      if (isMissing(partner)) rows.unshift({ ...toSession(partner), unread_count: 0 })
    return rows
  }

  const indexOf = (id: string) => sessionList.value.findIndex((row) => isSameConversation(row.conversation_id, id))

  const rowOf = (id: string): Session | undefined => sessionList.value[indexOf(id)]

  /** False when the conversation has no row. The unread total follows the row's count. */
  function changeRow(id: string, change: (row: Session) => Partial<Session> | undefined) {
    alsoLater(() => changeRow(id, change))
    const index = indexOf(id)
    const row = sessionList.value[index]
    const changed = row && change(row)
    if (changed) {
      const next = { ...row, ...changed }
      unreadTotal.value = Math.max(0, unreadTotal.value + (next.unread_count || 0) - (row.unread_count || 0))
      sessionList.value = replaceAt(sessionList.value, index, next)
    }
    return !!row
  }

  function changeLast(id: string, msg: ChatMsg) {
    const before = rowOf(id)?.msg_info.seq ?? 0
    return changeRow(id, ({ msg_info, unread_count, owner_user_id }) => {
      const known = msg_info.seq ?? 0
      // An own message has no `seq` before its echo.
      if (msg.seq ? msg.seq <= known : known > before) return undefined
      // The pieces of a streamed reply and its stored form share one id, and count once.
      const isNews =
        !(msg.client_msg_id && msg.client_msg_id === msg_info.client_msg_id) && !isSameParty(msg.send_id, owner_user_id)
      return {
        unread_count: isInView(id) ? 0 : (unread_count || 0) + Number(isNews),
        msg_info: {
          ...msg_info,
          content: msg.content,
          content_type: msg.content_type,
          send_id: msg.send_id,
          latest_msg_recv_time: msg.send_time,
          client_msg_id: msg.client_msg_id,
          server_msg_id: msg.server_msg_id || msg.client_msg_id,
          seq: msg.seq ?? msg_info.seq,
        },
      }
    })
  }

  function updateSessionItem(id: string, msg: ChatMsg) {
    if (!changeLast(id, msg)) lookFor(id, msg.send_id)
  }

  /** The echo of an own message brings no hidden conversation back, but its partner's next one does. */
  function lookFor(id: string, writer: ImUserId) {
    const key = normalizeConversationId(id)
    const writers = lookedFor.get(key) ?? []
    if (rowOf(id) || !isShown() || writers.includes(writer) || alsoLater(() => lookFor(id, writer))) return
    lookedFor.set(key, [...writers, writer])
    void fetchSessionList({ calm: true })
  }

  /** Only what came after the message `seq` is unread. */
  function clearSessionUnread(
    id: string,
    seq = rowOf(id)?.msg_info.seq ?? 0,
    isOwn: (row: Session) => boolean = () => true,
  ) {
    changeRow(id, (row) => {
      const later = Math.max(0, (row.msg_info.seq ?? 0) - seq)
      return row.unread_count > later && isOwn(row) ? { unread_count: later } : undefined
    })
  }

  /** A party has read up to here: the own side, when that was in another window. */
  const takeReadMark = (id: string, reader: ImUserId, seq: number) =>
    clearSessionUnread(id, seq, ({ owner_user_id }) => isSameParty(reader, owner_user_id))

  function rename(id: string, title: string) {
    changeRow(id, ({ user }) =>
      user?.title === title ? undefined : { user: { thumb: '', source: 0, ...user, title } },
    )
  }

  /** Gives back the row that takes its place: the next one, else the one before. */
  function remove(id: string): Session | undefined {
    alsoLater(() => remove(id))
    const index = indexOf(id)
    if (index < 0) return undefined
    clearSessionUnread(id)
    lookedFor.delete(normalizeConversationId(id))
    total.value = Math.max(0, total.value - 1)
    sessionList.value = sessionList.value.filter((_, at) => at !== index)
    return sessionList.value[index] ?? sessionList.value[index - 1]
  }

  function putBack(row: Session) {
    alsoLater(() => putBack(row))
    if (rowOf(row.conversation_id)) return
    sessionList.value = [{ ...row, unread_count: 0 }, ...sessionList.value]
    total.value++
  }

  watch(
    () => unseenFailures().some(({ conversation_id }) => !rowOf(conversation_id)),
    (isOutOfReach) => isOutOfReach && isShown() && fetchSessionList({ calm: true }),
  )

  return {
    sessionList,
    total,
    unreadTotal,
    loading,
    failed,
    mayHaveMore,
    rowOf,
    fetchSessionList,
    fetchFurther,
    updateSessionItem,
    clearSessionUnread,
    takeReadMark,
    rename,
    remove,
    putBack,
  }
}
