/*
 * Lists the conversations that a viewer can open from an order, as entries with a title, an id and
 * a count of unread messages. `partiesOf` first gives each side its user id, and ids of
 * conversations are then built from pairs of them. A shop keeps to its own chats, while platform
 * and agent also get those between the others as records. `loaded` supplies the unread counts and,
 * for a shop, a conversation to go on with; without it the ids still work and the counts are 0.
 */
import type { ConversationId, ImConversation, ImUserId } from '@/api/ImApi'
import type { Order } from '@/api/OrderApi'
import { ClientKind } from '@/api/codes/im'
import {
  formatImUserId,
  groupChatId,
  memberUserId,
  normalizeConversationId,
  parseImUserId,
  platformUserId,
  riderUserId,
  singleChatId,
} from '@/components/chat/chatIds'
import type { Source } from '@/core/routeTypes'

/** Who looks at the order; an agent speaks for an area. */
export interface ChatViewer {
  source: Source
  areaId: number
  accountId: number
}
export interface OrderChatEntry {
  conversationId: ConversationId
  title: string
  unreadCount: number
  /** The party through whom a supervisor reads along. */
  userId?: ImUserId
}
type ChatOrder = Pick<Order, 'order_number' | 'merchant_id' | 'merchant' | 'uid' | 'deliverer_id' | 'area_id'>

function partiesOf(order: ChatOrder, { source, areaId, accountId }: ChatViewer) {
  // `||` rather than `??`: an id of 0 means none and gives way to the next, as does an `area_id`
  // of 0 below.
  const shop = formatImUserId(ClientKind.merchant, order.merchant_id || order.merchant?.id, order.merchant?.user_id)
  return {
    shop,
    customer: memberUserId(order.uid),
    rider: riderUserId(order.deliverer_id),
    viewer:
      source === 'MERCHANT'
        ? shop
        : source === 'AGENT'
          ? formatImUserId(ClientKind.agent, order.area_id || areaId, accountId)
          : platformUserId,
  }
}

/** The shop may talk with somebody under another of its accounts: that conversation goes on. */
const knownChat = (loaded: readonly ImConversation[], kind: number) =>
  loaded.find(({ conversation_id }) => {
    const parties = normalizeConversationId(conversation_id)
      .split('_')
      .map((party) => parseImUserId(party).source)
    // Kinds are compared, not accounts, so "si_3:3:8_4:0:9" is found whichever account the order
    // names for the shop.
    return parties.includes(ClientKind.merchant) && parties.includes(kind)
  })?.conversation_id

/** The conversations that belong to an order: the viewer's own first, then those that he may read as a record. */
export function orderChats(
  order: ChatOrder,
  viewer: ChatViewer,
  loaded: readonly ImConversation[] = [],
): OrderChatEntry[] {
  const { shop, customer, rider, viewer: me } = partiesOf(order, viewer)
  const hasRider = Boolean(order.deliverer_id)
  const group = groupChatId(order.order_number)
  const unread = (id: ConversationId) => loaded.find((one) => one.conversation_id === id)?.unread_count ?? 0
  const own = (title: string, conversationId: ConversationId): OrderChatEntry => ({
    conversationId,
    title,
    unreadCount: unread(conversationId),
  })
  // The count stays 0 because unread messages here are not the viewer's own; `through` tells whose
  // side he reads from.
  const record = (title: string, conversationId: ConversationId, through: ImUserId): OrderChatEntry => ({
    conversationId,
    title,
    unreadCount: 0,
    userId: through,
  })

  const isShop = viewer.source === 'MERCHANT'
  // Other viewers skip the search, and so does a shop's first chat find nothing: both get an id
  // made from the two parties.
  const chats = [own('联系用户', (isShop && knownChat(loaded, ClientKind.member)) || singleChatId(me, customer))]
  if (hasRider) chats.push(own('联系骑手', (isShop && knownChat(loaded, ClientKind.rider)) || singleChatId(me, rider)))
  // A shop is done here, before the records are added. The group needs a rider, since without one
  // there are only two to talk.
  if (isShop) return hasRider ? [...chats, own('订单群聊', group)] : chats
  chats.push(record('商户-用户', singleChatId(shop, customer), shop))
  if (hasRider)
    chats.push(
      record('商户-骑手', singleChatId(shop, rider), shop),
      record('骑手-用户', singleChatId(customer, rider), rider),
      record('订单群聊', group, shop),
    )
  return chats
}
