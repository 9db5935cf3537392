import { ImContentType } from '@/api/codes/im'
import { toConversationId } from '@/api/conversationIds'
import type { ImMessage } from '@/api/records/im'
import { isOwnPicture, sysConfig } from './globalState'
import { store } from './index'

export interface SocketMsgEvent {
  /** The message, or its JSON text. */
  msg: ImMessage | string
  conversation?: string
  /** The message as HTML, drawn by the back end. */
  render?: string
  /** The page of a message without a conversation. */
  url?: string
}

function parseIfJson(value: unknown): unknown {
  if (typeof value !== 'string') return value
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}

/** The content of an AI frame may be JSON-encoded twice. Text that encodes no record is wrapped in one. */
function parseAIContent(raw: unknown): unknown {
  const once = parseIfJson(raw)
  const twice = parseIfJson(once)
  if (typeof raw !== 'string' || (typeof twice === 'object' && twice)) return twice
  return { content: typeof once === 'string' ? once : raw }
}

/** What a pushed message says: as text, as a preview, and as clean HTML where it has any. */
export function readMessage({ msg, render, conversation }: SocketMsgEvent) {
  const record = { ...(parseIfJson(msg) as ImMessage) }
  const type = Number(record.content_type)
  const isAI = type === ImContentType.aiFrame || type === ImContentType.aiControl
  const content = isAI ? parseAIContent(record.content) : parseIfJson(record.content)
  Object.assign(record, { content })

  const fields = (typeof content === 'object' && content ? content : { content }) as {
    content?: unknown
    summary?: string
    tool?: string
    type?: string
  }
  const text = fields.content === undefined || fields.content === null ? '' : String(fields.content)
  const previews: Record<number, string> = {
    [ImContentType.picture]: '[图片消息]',
    [ImContentType.order]: `[订单消息]${text}`,
    [ImContentType.aiFrame]: fields.summary || fields.tool || text || '[AI消息]',
    [ImContentType.aiControl]: fields.summary || fields.tool || text || '[AI消息]',
  }
  return {
    record,
    conversation: toConversationId(conversation ?? ''),
    text,
    preview: previews[type] ?? (text || '[未知消息]'),
    isFrame: type === ImContentType.aiFrame || (type === ImContentType.aiControl && fields.type !== 'confirm_request'),
    isReceipt: type === ImContentType.receipt,
    /** What a customer typed is always text; only our own Markdown and a cleaned rendering of the back end are HTML. */
    async html(): Promise<string | undefined> {
      if (type !== ImContentType.markdown && (!render || type in previews)) return
      const { cleanMessage, renderMarkdown } = await import('@/core/html')
      const html = type === ImContentType.markdown ? renderMarkdown(text) : render!
      // At the first start the configuration, which tells whose pictures these are, may still be on its way.
      if (/<img/i.test(html) && !sysConfig.value.storage) await store.dispatch('config/getSysConfig').catch(() => {})
      return cleanMessage(html, isOwnPicture)
    },
  }
}
