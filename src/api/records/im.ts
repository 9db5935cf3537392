/** Who takes part in a chat: kind, owner and account joined by ":". Kinds: 0 system, 1 platform, 2 agent, 3 shop, 4 customer, 5 rider. */
export type ImUserId = string
/** "si_" and two user ids, the lower kind first; or "sg_" and a group's id, for an order its number. */
export type ConversationId = string

export interface ImMessage {
  client_msg_id: string
  server_msg_id?: string
  send_id: ImUserId
  recv_id?: ImUserId
  send_time: number
  /** `ImSessionType`. */
  session_type: number
  group_id?: string
  content_type: number
  /** JSON text. */
  content: string
  seq?: number
  sender_names?: string
  sender_avatar?: string
  create_time?: number
}

export interface ImLastMessage {
  content: string
  content_type: number
  send_id: ImUserId
  latest_msg_recv_time: number
  client_msg_id: string
  server_msg_id?: string
  seq: number
  group_id?: string
  has_read_seq?: number
}

/** How a party is shown. */
export interface ImParty {
  title: string
  thumb: string
  source: number
}

export interface ImConversation {
  conversation_id: ConversationId
  conversation_type: number
  group_id?: string
  /** The other side, and the side from which it is seen. */
  user_id: ImUserId
  owner_user_id: ImUserId
  user?: ImParty
  msg_info?: ImLastMessage
  unread_count: number
  has_read_seq: number
}

/** A conversation as the platform lists it. */
export interface ImConversationRow {
  id: number
  conversation_id: ConversationId
  user: ImParty
  promoter_user: ImParty
  updated_at: number
}
export interface ImGroupMember extends ImParty {
  user_id: ImUserId
}
export interface ImConfig {
  takeout_storage_day?: number
}

/** The card of `ImContentType.diyCard`. */
export interface DiyCard {
  thumb?: string
  title?: string
  subTitle?: string
  list?: DiyCardItem[]
  showFoot?: boolean
  footContent?: string
  /** The order whose group chat the card opens. */
  order_number?: string
}
export interface DiyCardItem {
  /** Twelfths of the card's width; all of it when absent. */
  span?: number
  borderRadius?: number
  bgColor?: string
  fontSize?: number
  textAlign?: 'left' | 'center' | 'right'
  thumb?: string
  /** Without a `thumb` it asks for an empty picture box. */
  src?: string
  title?: string
  subTitle?: string
  color?: string
  subColor?: string
}

export interface MarkReadRequest {
  conversation_id: ConversationId
  has_read_seq: number
}
/** The content of a receipt; `detail` may come as JSON text. */
export interface ReadReceipt {
  detail: string | (MarkReadRequest & { mark_as_read_user_id: ImUserId })
}
