import type { ConversationId, ImConversation, ImUserId } from '@/api/ImApi'
import { ClientKind } from '@/api/codes/im'
import { store } from '@/store'
import { assistantPlace } from '@/store/im'
import {
  formatImUserId,
  isAIConversationId,
  isGroupChatId,
  memberUserId,
  normalizeConversationId,
  parseImUserId,
  platformUserId,
  singleChatId,
} from './chatIds'

const ownKinds: Record<string, readonly number[]> = {
  SYS: [ClientKind.platform],
  AGENT: [ClientKind.agent],
  MERCHANT: [ClientKind.agent, ClientKind.merchant],
}

/** Who leads a conversation with the AI assistant; nobody in other chats. */
function leaderOf(id?: ConversationId | null) {
  const parties = isAIConversationId(id) ? id!.replace('si_', '').split('_').map(parseImUserId) : []
  return parties.find(({ source }) => source !== ClientKind.system)
}

/** Whether the signed-in account leads this conversation with the AI assistant. */
export function isOwnAIConversationId(id?: ConversationId | null): boolean {
  const { app, admin } = store.state
  const leader = leaderOf(id)
  return !!leader && !!ownKinds[app.source]?.includes(leader.source) && leader.id === admin.id
}

/** Whether a conversation with the AI assistant was begun for the present shop or area; any was, where none is chosen. */
export function isBegunHere(id: ConversationId): boolean {
  const place = assistantPlace(store.state)
  return !place || leaderOf(id)?.pid === place
}

/** The conversations with the AI assistant that wait, by the shop or area in which they were used last. */
const leftConversations = new Map<number, ConversationId>()

/**
 * The conversation with the AI assistant that the account used last in its present shop or area, or a new one; empty for a
 * source that has none. In another place its answers would be about the former.
 */
export function currentAIConversationId(): ConversationId {
  const { AIConversationId: last, AIConversationPlace: lastPlace } = store.state.im
  const place = assistantPlace(store.state)
  if (isOwnAIConversationId(last)) {
    if (!place || place === lastPlace) return last
    leftConversations.set(lastPlace, last)
  }
  const former = leftConversations.get(place)
  return isOwnAIConversationId(former) ? former! : createAIConversationId()
}

/** A new conversation with the AI assistant, named after who leads it; empty for a source that has none. */
export function createAIConversationId(): ConversationId {
  const { app, admin } = store.state
  // Towards the assistant a merchant has the agents' kind, unlike in all other chats.
  const kind = { SYS: ClientKind.platform, AGENT: ClientKind.agent, MERCHANT: ClientKind.agent }[app.source]
  const assistant = formatImUserId(ClientKind.system, 0, Math.floor(Date.now() / 1000))
  return kind ? singleChatId(assistant, formatImUserId(kind, assistantPlace(store.state), admin.id)) : ''
}

/**
 * In whose name the platform's and an area's people answer their own chats while they look into a shop. Empty for chats of
 * the shop, and outside of one.
 */
export function partyBeyondShop(id?: ConversationId | null): ImUserId {
  const { app, agent, merchant } = store.state
  const parties = normalizeConversationId(id).split('_')
  const partyOf = (kind: number, pid: number) => parties.find((party) => party.startsWith(`${kind}:${pid}:`))
  if (!merchant.merchantId || isAIConversationId(id) || partyOf(ClientKind.merchant, merchant.merchantId)) return ''
  const own = { SYS: partyOf(ClientKind.platform, 0), AGENT: partyOf(ClientKind.agent, agent.areaId), MERCHANT: '' }
  return own[app.source] ?? ''
}

/** The chat of the platform, or of the signed-in agent, with a member. */
export function memberChatId(uid: number): ConversationId {
  const { app, admin, agent } = store.state
  const own = app.source === 'AGENT' ? formatImUserId(ClientKind.agent, agent.areaId, admin.id) : platformUserId
  return singleChatId(own, memberUserId(uid))
}

/** The chat of the current shop, under the signed-in account, with a member. */
export function merchantMemberChatId(uid: number): ConversationId {
  const { admin, merchant } = store.state
  return singleChatId(formatImUserId(ClientKind.merchant, merchant.merchantId, admin.id), memberUserId(uid))
}

/** The own side of a conversation; empty for a single chat whose record hasn't arrived. */
export function getOwnerUserId(conversation?: Partial<ImConversation>, order?: { area_id?: number }): ImUserId {
  if (!conversation?.group_id && !isGroupChatId(conversation?.conversation_id))
    return String(conversation?.owner_user_id ?? '')
  const { app, agent, merchant } = store.state
  if (merchant.merchantId) return formatImUserId(ClientKind.merchant, merchant.merchantId)
  return app.source === 'SYS' ? platformUserId : formatImUserId(ClientKind.agent, order?.area_id || agent.areaId)
}
