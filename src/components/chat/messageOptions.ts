import { ImContentType } from '@/api/codes/im'
import type { ImUserId } from '@/api/records/im'
import type { CodeTable } from '@/core/codeTable'

export const contentTypeOptions: CodeTable = {
  [ImContentType.text]: { title: '文本' },
  [ImContentType.picture]: { title: '图片' },
  [ImContentType.voice]: { title: '语音' },
  [ImContentType.video]: { title: '视频' },
  [ImContentType.order]: { title: '订单' },
  [ImContentType.markdown]: { title: 'markdown' },
  [ImContentType.card]: { title: '卡片' },
}
/** The kinds of card have numbers that begin with that of the card. */
export const isCardType = (contentType?: number) => String(contentType).startsWith(String(ImContentType.card))

/** How a host wants the chat window. It passes only what differs from `messageOptions`. */
export interface MessageOptions {
  /** The order in whose context the window opens. */
  orderNumber: string
  /** The party whose chats an operator reads along. */
  conversationUserId: ImUserId
  showSideBar: boolean
  /** The conversation list becomes an overlay. */
  mobile: boolean
  showStopButton: boolean
  isAIConversation: boolean
  /** The messages' own page, not a panel beside other work: without a conversation id the assistant's opens. */
  defaultAIConversation: boolean
  aiModel: string
  aiModelOptions: { key: string; label: string }[]
  aiReasoningEffort: string
  aiReasoningEffortOptions: { key: string; label: string }[]
  /** The rich-text selection that the assistant works on. */
  editorAI?: { contextId: string; selectedText?: string }
}

export const messageOptions: Readonly<MessageOptions> = {
  orderNumber: '',
  conversationUserId: '',
  showSideBar: false,
  mobile: false,
  showStopButton: false,
  isAIConversation: false,
  defaultAIConversation: false,
  aiModel: '',
  aiModelOptions: [{ key: 'Auto', label: 'Auto' }],
  aiReasoningEffort: '',
  aiReasoningEffortOptions: [
    { key: 'low', label: '低' },
    { key: 'medium', label: '中' },
    { key: 'high', label: '高' },
  ],
}
