import { ClientKind, ImContentType } from '@/api/codes/im'
import type { ImMessage } from '@/api/records/im'
import { parseImUserId } from '@/components/chat/chatIds'
import { isCardType } from '@/components/chat/messageOptions'
import { parseTime } from '@/core/time'

/** The parsed content of a message. Which fields it has depends on its type. */
export interface MsgContent {
  content?: unknown
  type?: string
  call_id?: string
  confirm_id?: string
  tool?: string
  arguments?: Record<string, unknown>
  payload?: Record<string, unknown>
  summary?: string
  [further: string]: unknown
}

/** A message as the window holds it. It is never changed in place, only replaced by a copy. */
export interface ChatMsg extends Omit<ImMessage, 'content'> {
  content?: MsgContent
  /** Waits for its acknowledgement. */
  loading?: boolean
  /** Why the last send failed. */
  error?: string
  stream_done?: boolean
  /** The text that is drawn as Markdown while a reply streams; it follows the gathered text at each refresh. */
  render_content?: string
  ai_control_frame?: boolean
  ai_thinking_placeholder?: boolean
  aiToolMsgs?: ChatMsg[]
  /** Where in the reply's text a tool request's line stands. */
  ai_content_offset?: number
  client_tool_status?: string
  confirm_status?: string
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** A record from JSON text or as it is. Any other text counts as the content's text. */
export function parseContent(raw: unknown): MsgContent | undefined {
  if (isRecord(raw)) return raw
  if (raw === undefined || raw === null || raw === '') return undefined
  try {
    const parsed: unknown = JSON.parse(String(raw))
    return isRecord(parsed) ? parsed : parsed === null ? undefined : { content: parsed }
  } catch {
    return { content: raw }
  }
}

export const msgText = (msg?: Pick<ChatMsg, 'content'>) => String(msg?.content?.content ?? '')
/** All frames of a reply, and its stored form, share this id. */
export const getStreamMsgId = (msg: ChatMsg) => msg.client_msg_id || msg.server_msg_id || ''
export const isStreamFrame = (msg: ChatMsg) => msg.content_type === ImContentType.aiFrame
export const isAIControlFrame = (msg: ChatMsg) => msg.content_type === ImContentType.aiControl
export const isAIFrame = (msg: ChatMsg) => isStreamFrame(msg) || isAIControlFrame(msg)
export const isStoredReply = (msg: ChatMsg) => msg.content_type === ImContentType.markdown
/** A stored reply, or anything else that the assistant's side says without streaming, such as why it can't answer. */
export const isWholeAnswer = (msg: ChatMsg) =>
  isStoredReply(msg) || (!isAIFrame(msg) && parseImUserId(msg.send_id).source === ClientKind.system)
const isAIControlMsg = (msg: ChatMsg, type: string) => isAIControlFrame(msg) && msg.content?.type === type
export const isAIClientToolMsg = (msg: ChatMsg) => isAIControlMsg(msg, 'client_tool_request')
export const isAIConfirmMsg = (msg: ChatMsg) => isAIControlMsg(msg, 'confirm_request')
export const isAIInterrupt = (msg: ChatMsg) => isAIControlMsg(msg, 'interrupt')
export const isAIVisibleControlFrame = (msg: ChatMsg) => isAIClientToolMsg(msg) || isAIConfirmMsg(msg)
export const isStreaming = (msg: ChatMsg) => isStreamFrame(msg) && !msg.stream_done

/** It isn't known to have arrived. */
export const isUnsettled = (msg: ChatMsg) => !!(msg.loading || msg.error)

type MsgIds = Pick<ChatMsg, 'client_msg_id' | 'server_msg_id'>
export const isSameMsg = (a: MsgIds, b: MsgIds) =>
  (!!a.client_msg_id && a.client_msg_id === b.client_msg_id) ||
  (!!a.server_msg_id && a.server_msg_id === b.server_msg_id)

/** Marks the end of a stream and control frames, and unwraps a card's data. */
export function normalizeMsgContent(msg: ChatMsg): ChatMsg {
  const { content } = msg
  if (!content) return msg
  if (isAIControlFrame(msg)) return { ...msg, stream_done: true, ai_control_frame: true }
  if (isStreamFrame(msg) && (content.type === 'done' || content.content === '[DONE]'))
    return { ...msg, stream_done: true, content: { ...content, content: '' } }
  if (isCardType(msg.content_type) && content.content) return { ...msg, content: parseContent(content.content) }
  return msg
}

/** A message from the socket or a request. The sender's own record travels with `loading`, which means nothing here. */
export const readMsg = (wire: ImMessage): ChatMsg =>
  normalizeMsgContent({
    ...wire,
    content_type: Number(wire.content_type),
    content: parseContent(wire.content),
    loading: false,
  })

export function formatMsgTime(seconds?: number, now = new Date()) {
  if (!seconds) return ''
  const time = new Date(seconds * 1000)
  if (time.toDateString() === now.toDateString()) return parseTime(time, '{h}:{i}')
  return parseTime(time, time.getFullYear() === now.getFullYear() ? '{m}-{d} {h}:{i}' : '{y}-{m}-{d} {h}:{i}')
}

const pauseSeconds = 300
/** The text of the time bar that stands after a pause; empty for none. */
export const getMsgShowTime = (seconds: number, previous = 0) =>
  seconds - previous > pauseSeconds ? formatMsgTime(seconds) : ''
