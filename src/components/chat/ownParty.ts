import type { ConversationId, ImConversation, ImUserId } from '@/api/ImApi'
import { ClientKind } from '@/api/codes/im'
import { store } from '@/store'
import { placeOf } from '@/store/im'
import {
  formatImUserId,
  isAIConversationId,
  isGroupChatId,
  memberUserId,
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

/** The conversations that wait, by their shop or area. */
const leftConversations = new Map<number, ConversationId>()

/**
 * The account's last conversation with the AI assistant, or a new one; empty for a source that has none. It is led for the
 * shop or area that it names: in another its answers would be about the former, so there it waits for the return, unless
 * it has led its user there.
 */
export function currentAIConversationId(): ConversationId {
  const { AIConversationId: last, AIConversationPlace: lastPlace } = store.state.im
  const next = createAIConversationId()
  const workplace = leaderOf(next)?.pid
  const lastWorkplace = leaderOf(last)?.pid ?? 0
  if (!isOwnAIConversationId(last)) return next
  if (!workplace || lastWorkplace === workplace || lastPlace === placeOf(store.state)) return last
  leftConversations.set(lastWorkplace, last)
  const former = leftConversations.get(workplace)
  return former && isOwnAIConversationId(former) ? former : next
}

/** A new conversation with the AI assistant, named after who leads it; empty for a source that has none. */
export function createAIConversationId(): ConversationId {
  const { app, admin, agent, merchant } = store.state
  const people: Record<string, ImUserId> = {
    SYS: formatImUserId(ClientKind.platform, 0, admin.id),
    AGENT: formatImUserId(ClientKind.agent, agent.areaId, admin.id),
    // Towards the assistant a merchant has the agents' kind, unlike in all other chats.
    MERCHANT: formatImUserId(ClientKind.agent, merchant.merchantId, admin.id),
  }
  const assistant = formatImUserId(ClientKind.system, 0, Math.floor(Date.now() / 1000))
  const person = people[app.source]
  return person ? singleChatId(assistant, person) : ''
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
