import { reactive, shallowReactive } from 'vue'
import { ClientKind } from '@/api/codes/im'
import type { ImConversation } from '@/api/records/im'
import {
  formatImUserId,
  isAIConversationId,
  isSameConversation,
  normalizeConversationId,
} from '@/components/chat/chatIds'
import { keepInWindow, readJson } from '@/core/storedJson'
import { store } from '@/store'
import { isUnsettled, type ChatMsg } from '../conversation/messages'
import { hasWorkplace, workplace } from '../conversation/workplace'

// Kept for the page and over a reload, by account and shop or area: a window that goes away takes nothing along.

/** A message that isn't known to have arrived: it is under way (`loading`), or failed (`error`). */
interface Unsent {
  chat: string
  msg: ChatMsg
  partner: ImConversation
  /** Its writer has had the chat before him since it failed. */
  isSeen?: boolean
}
interface Kept {
  drafts?: [string, string][]
  unsent?: [string, Unsent][]
  centerConversations?: [string, string][]
}
const storageKey = 'chats-before-reload'
function leftBeforeReload(): Kept {
  const kept = readJson<Kept>(() => sessionStorage.getItem(storageKey), {})
  // Windows that are opened from here begin with this storage, and what is sent by then would be sent again there.
  keepInWindow(storageKey)
  return kept
}
const left = leftBeforeReload()
window.addEventListener('pagehide', () => {
  const kept: Kept = { drafts: [...drafts], unsent: [...unsent], centerConversations: [...centerConversations] }
  keepInWindow(storageKey, kept)
})

/**
 * An operator who writes for another party has drafts of its own. What is typed to the assistant goes along when that leads
 * its user into another shop.
 */
function chatKey(conversationId: string, writesFor = '') {
  const { app, admin } = store.state
  const place = isAIConversationId(conversationId) ? [app.source, admin.id].join('/') : workplace()
  return [place, writesFor, normalizeConversationId(conversationId)].join('/')
}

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

/** What was under way when the page was left can be sent again. */
const brokenOff = (one: Unsent): Unsent =>
  one.msg.loading ? { ...one, msg: { ...one.msg, loading: false, error: '离开页面时还没有发出' } } : one

/** By id. Every window on their conversation lists them as they stand here. */
const unsent = shallowReactive(
  new Map<string, Unsent>(
    left.unsent?.filter(([, { msg }]) => isUnsettled(msg)).map(([id, one]) => [id, brokenOff(one)]),
  ),
)

export const unsentMsgsOf = (conversationId: string, writesFor?: string) =>
  [...unsent.values()].filter(({ chat }) => chat === chatKey(conversationId, writesFor)).map(({ msg }) => msg)
/** Settled when the message is sent: by the time it fails another shop may be chosen. */
export function unsentKeeper(conversationId: string, partner: ImConversation, writesFor?: string) {
  const chat = chatKey(conversationId, writesFor)
  return (msg: ChatMsg) => void unsent.set(msg.client_msg_id ?? '', { chat, msg, partner })
}
export function isUnsent({ client_msg_id = '' }: Partial<ChatMsg>) {
  const known = unsent.get(client_msg_id)
  return !!known && isUnsettled(known.msg)
}
/** It has arrived, though its chat may show it only from here. */
export function settleUnsent({ client_msg_id = '' }: Partial<ChatMsg>) {
  const known = unsent.get(client_msg_id)
  if (known) unsent.set(client_msg_id, { ...known, msg: { ...known.msg, loading: false, error: undefined } })
}
/** Its chat has it as it was stored, or it was taken back. */
export const forgetUnsent = ({ client_msg_id = '' }: Partial<ChatMsg>) => void unsent.delete(client_msg_id)

/** The user's own conversations in which a message failed behind his back. */
export const unseenFailures = () =>
  [...unsent.values()]
    .filter(({ chat, msg, partner, isSeen }) => msg.error && !isSeen && chat === chatKey(partner.conversation_id))
    .map(({ partner }) => partner)
export const hasUnseenFailure = (conversationId: string) =>
  unseenFailures().some(({ conversation_id }) => isSameConversation(conversation_id, conversationId))
export function seeFailures(conversationId: string) {
  for (const [id, one] of unsent)
    if (one.msg.error && !one.isSeen && one.chat === chatKey(conversationId)) unsent.set(id, { ...one, isSeen: true })
}

/** Where the message center was, by account and shop or area. */
const centerConversations = new Map<string, string>(left.centerConversations)
export const lastCenterConversation = () => centerConversations.get(workplace()) ?? ''
export const keepCenterConversation = (id: string) => void centerConversations.set(workplace(), id)
