import { request, type ItemResult, type ListResult, type Paging } from '@/core/request'
import { toConversationId } from './conversationIds'
import type {
  ConversationId,
  ImConfig,
  ImConversation,
  ImConversationRow,
  ImGroupMember,
  ImMessage,
  ImUserId,
} from './records/im'

export * from './records/im'

const withOwnId = <Row extends { conversation_id: ConversationId }>(row: Row): Row => ({
  ...row,
  conversation_id: toConversationId(row.conversation_id),
})

/** On whose behalf a window reads. */
interface Viewer {
  user_id?: ImUserId
}

export interface ConversationList {
  conversation_elems?: ImConversation[]
  conversation_total?: number
  unread_total?: number
}
const withOwnIds = (list?: ConversationList) =>
  list && { ...list, conversation_elems: list.conversation_elems?.map(withOwnId) }

export const fetchImConversationListBySorted = (query: Paging & Viewer = {}) =>
  request<ConversationList>({ url: 'im/conversationListBySorted', method: 'GET', params: query }).then(withOwnIds)
export const fetchImConversationListByAdmin = (query: Paging & { source?: number } = {}) =>
  request<ListResult<ImConversationRow>>({ url: 'im/conversationListByAdmin', method: 'GET', params: query }).then(
    (list) => list && { ...list, items: list.items?.map(withOwnId) },
  )
export const fetchImConversationListByOrder = (query: Viewer & { order_number?: string } = {}) =>
  request<ConversationList>({ url: 'im/conversationListByOrder', method: 'GET', params: query }).then(withOwnIds)
/** `has_read` tells up to which message each party has read. */
export const fetchImConversation = (query: Viewer & { conversation_id?: ConversationId } = {}) =>
  request<{ conversation?: ImConversation; has_read?: Record<ImUserId, number> }>({
    url: 'im/conversation',
    method: 'GET',
    params: query,
  })

/** `num` messages before the one numbered `end`; 0 asks for the newest. */
export interface SeqRange {
  conversation_id: ConversationId
  num: number
  end: number
}
/** Without `msgs` there are none. */
export interface ImHistory {
  msgs?: Record<ConversationId, { is_end: boolean; msgs: ImMessage[] }>
}
export const pullImMessagesBySeq = (query: Viewer & { seq_ranges?: SeqRange[] } = {}) =>
  request<ImHistory>({ url: 'im/pullMsgBySeq', method: 'POST', acts: false, data: query }).then(
    (history) =>
      history?.msgs && {
        msgs: Object.fromEntries(Object.entries(history.msgs).map(([id, page]) => [toConversationId(id), page])),
      },
  )

export interface ImSearch extends Paging, Viewer {
  conversation_id?: ConversationId
  content?: string
  content_type?: number
  start_at?: number
  end_at?: number
}
export const searchImMessages = (query: ImSearch = {}) =>
  request<ListResult<{ chat_log: ImMessage }>>({ url: 'im/searchMsg', method: 'POST', acts: false, data: query })
export const hideImConversation = (conversation: { conversation_id?: ConversationId } = {}) =>
  request({ url: 'im/invisibleConversation', method: 'POST', data: conversation })
export const joinImGroup = (group: { group_id?: string; owner_user_id?: ImUserId } = {}) =>
  request({ url: 'im/joinGroup', method: 'POST', data: group })
export const fetchImGroupMemberList = (query: { group_id?: string } = {}) =>
  request<ListResult<ImGroupMember>>({ url: 'im/groupMemberList', method: 'GET', params: query })
export const fetchImConversationStatic = (query: { start_at?: number; end_at?: number } = {}) =>
  request<ItemResult<{ msg_count: number; doc_count: number }>>({
    url: 'im/conversationStatic',
    method: 'GET',
    params: query,
  })
export const fetchImConfig = (query: object = {}) =>
  request<ItemResult<ImConfig>>({ url: 'config/imConfig', method: 'GET', params: query })
export const updateImConfig = (config: { item?: ImConfig } = {}) =>
  request({ url: 'config/imConfig', method: 'POST', data: config })
