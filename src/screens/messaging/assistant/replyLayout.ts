import { ImContentType } from '@/api/codes/im'
import {
  getStreamMsgId,
  isAIClientToolMsg,
  isAIControlFrame,
  isRecord,
  isStoredReply,
  isStreamFrame,
  isStreaming,
  msgText,
  type ChatMsg,
} from '../conversation/messages'
import type { MsgList } from '../conversation/msgLists'

interface ToolPart {
  type: 'tool'
  key: string
  groupKey: string
  /** The latest request of the group, whose status the line shows. */
  msg: ChatMsg
  msgs: ChatMsg[]
  count: number
}
export type AIContentPart = { type: 'content'; content: string } | ToolPart

/** The fields of a bubble that stands for a reply that hasn't begun. */
export const emptyBubble = {
  content_type: ImContentType.aiFrame,
  content: { content: '' },
  render_content: '',
  stream_done: false,
  ai_thinking_placeholder: true,
}

export const canEmbedAIClientToolMsg = (msg: ChatMsg) => isStreamFrame(msg) || isStoredReply(msg)
export const getAIContentText = (msg: ChatMsg) => (isStreaming(msg) ? msg.render_content : undefined) ?? msgText(msg)
const getAIClientToolGroupKey = (request: ChatMsg) => request.content?.tool ?? ''

/**
 * The rows of a conversation. A tool request goes into the reply before it, else into the one after it, else into a
 * bubble of its own. What the user has to answer is left out. Other messages stay the same objects, so their rows rest.
 */
export function buildDisplayList(
  list: MsgList,
  isAwaitingApproval: (request: ChatMsg) => boolean,
  partner: Partial<ChatMsg> = {},
): ChatMsg[] {
  const rows: ChatMsg[] = []
  let loose: ChatMsg[] = []
  const withTools = (msg: ChatMsg, tools: ChatMsg[]) => ({ ...msg, aiToolMsgs: [...(msg.aiToolMsgs ?? []), ...tools] })
  function addToolBubble() {
    const [first] = loose
    if (!first) return
    const client_msg_id = `${getStreamMsgId(first)}_ai_tool_bubble`
    rows.push({ ...first, ...partner, ...emptyBubble, client_msg_id, server_msg_id: '', aiToolMsgs: loose })
  }

  for (const msg of list) {
    if (isAIControlFrame(msg)) {
      if (!isAIClientToolMsg(msg) || isAwaitingApproval(msg)) continue
      const last = rows.at(-1)
      if (last && canEmbedAIClientToolMsg(last)) rows[rows.length - 1] = withTools(last, [msg])
      else loose.push(msg)
      continue
    }
    const takesTools = loose.length && canEmbedAIClientToolMsg(msg)
    if (!takesTools) addToolBubble()
    rows.push(takesTools ? withTools(msg, loose) : msg)
    if (loose.length) loose = []
  }
  addToolBubble()
  return rows
}

function appendAIContentToolPart(parts: AIContentPart[], msg: ChatMsg) {
  const groupKey = getAIClientToolGroupKey(msg)
  const last = parts.at(-1)
  const joins = last?.type === 'tool' && last.groupKey === groupKey
  const msgs = joins ? [...last.msgs, msg] : [msg]
  const key = `tool-${groupKey}-${getStreamMsgId(msgs[0]!)}${joins ? `-${msgs.length}` : ''}`
  if (joins) parts.pop()
  parts.push({ type: 'tool', key, groupKey, msg, msgs, count: msgs.length })
}

/** A reply's text, cut where its tools were called. */
export function getAIContentParts(msg: ChatMsg): AIContentPart[] {
  const text = getAIContentText(msg)
  const offsetOf = ({ ai_content_offset }: ChatMsg) =>
    Number.isFinite(ai_content_offset) ? ai_content_offset! : text.length
  const requests = [...(msg.aiToolMsgs ?? [])].sort((a, b) => offsetOf(a) - offsetOf(b))
  if (msg.ai_thinking_placeholder && !text && !requests.length) return [{ type: 'content', content: '正在思考...' }]

  const parts: AIContentPart[] = []
  let cursor = 0
  for (const request of requests) {
    const place = Math.min(Math.max(offsetOf(request), cursor), text.length)
    if (place > cursor) parts.push({ type: 'content', content: text.slice(cursor, place) })
    appendAIContentToolPart(parts, request)
    cursor = place
  }
  if (cursor < text.length || !parts.length) parts.push({ type: 'content', content: text.slice(cursor) })
  return parts
}

export const formatAIThinkingDuration = (seconds: number) =>
  seconds < 60 ? `${seconds}秒` : `${Math.floor(seconds / 60)}分${seconds % 60}秒`

/** What an answer took, where the back end tells it. */
export function getAIAnswerStats({ content }: ChatMsg) {
  const duration = Number(content?.duration_ms)
  const tokens = Number(isRecord(content?.usage) ? content.usage.total_tokens : content?.total_tokens)
  if (!(duration > 0 && tokens > 0)) return ''
  return ` · 耗费 ${formatAIThinkingDuration(Math.ceil(duration / 1000))} · ${tokens} Tokens`
}
