import { reactive, shallowReactive } from 'vue'
import { ClientKind } from '@/api/codes/im'
import { formatImUserId, isAIConversationId, normalizeConversationId } from '@/components/chat/chatIds'
import { store } from '@/store'
import type { ChatMsg } from '../conversation/messages'
import { hasWorkplace, workplace } from '../conversation/workplace'

// Kept for the page and over a reload, by account and shop or area: a window that goes away takes nothing along.

interface Failure {
  chat: string
  msg: ChatMsg
  /** Its writer has had the chat before him since. */
  isSeen: boolean
}
interface Kept {
  drafts?: [string, string][]
  failed?: [string, Failure][]
  centerConversations?: [string, string][]
}
const storageKey = 'chats-before-reload'
function leftBeforeReload(): Kept {
  try {
    const kept = JSON.parse(sessionStorage.getItem(storageKey) ?? '{}') as Kept
    // Windows that are opened from here begin with this storage, and what is sent by then would be sent again there.
    sessionStorage.removeItem(storageKey)
    return kept
  } catch {
    return {}
  }
}
const left = leftBeforeReload()
window.addEventListener('pagehide', () => {
  try {
    const kept: Kept = {
      drafts: [...drafts],
      failed: [...failedMsgs],
      centerConversations: [...centerConversations],
    }
    sessionStorage.setItem(storageKey, JSON.stringify(kept))
  } catch (error) {
    console.warn('[消息]', error)
  }
})

/** An operator who writes for another party has drafts of its own. */
const chatKey = (conversationId: string, writesFor = '') =>
  [workplace(), writesFor, normalizeConversationId(conversationId)].join('/')

const drafts = reactive(new Map<string, string>(left.drafts))

/**
 * Nothing can be sent before a shop or area is chosen, which then leads conversations of its own. What was typed until then
 * waits there for the same partner.
 */
function earlyKey(conversationId: string, writesFor = '') {
  const { app, admin, agent, merchant } = store.state
  const own = formatImUserId(ClientKind.agent, agent.areaId || merchant.merchantId, admin.id)
  const partner = isAIConversationId(conversationId)
    ? 'assistant'
    : normalizeConversationId(conversationId).replace(own, '')
  return [app.source, admin.id, writesFor, partner].join('/')
}

/** What was typed for a conversation and not sent. */
export function draftOf(conversationId: string, writesFor?: string) {
  const early = earlyKey(conversationId, writesFor)
  const key = hasWorkplace() ? chatKey(conversationId, writesFor) : early
  const shown = () => (drafts.has(key) ? key : early)
  return {
    get: () => drafts.get(shown()) ?? '',
    set(text: string) {
      drafts.delete(shown())
      if (text) drafts.set(key, text)
    },
  }
}

/** By id, the messages that failed. Every window on their conversation lists them, with their retry mark. */
const failedMsgs = shallowReactive(new Map<string, Failure>(left.failed))

export const failedMsgsOf = (conversationId: string, writesFor?: string) =>
  [...failedMsgs.values()].filter(({ chat }) => chat === chatKey(conversationId, writesFor)).map(({ msg }) => msg)
/** Settled when the message is sent: by the time it fails another shop may be chosen. */
export function failureKeeper(conversationId: string, writesFor?: string) {
  const chat = chatKey(conversationId, writesFor)
  return (msg: ChatMsg, isSeen: boolean) => void failedMsgs.set(msg.client_msg_id ?? '', { chat, msg, isSeen })
}
export const hasUnseenFailure = (conversationId: string) =>
  [...failedMsgs.values()].some(({ chat, isSeen }) => !isSeen && chat === chatKey(conversationId))
export function seeFailures(conversationId: string) {
  for (const [id, failure] of failedMsgs)
    if (!failure.isSeen && failure.chat === chatKey(conversationId)) failedMsgs.set(id, { ...failure, isSeen: true })
}
export const forgetFailure = ({ client_msg_id = '' }: Partial<ChatMsg>) => void failedMsgs.delete(client_msg_id)

/** Where the message center was, by account and shop or area. */
const centerConversations = new Map<string, string>(left.centerConversations)
export const lastCenterConversation = () => centerConversations.get(workplace()) ?? ''
export const keepCenterConversation = (id: string) => void centerConversations.set(workplace(), id)
