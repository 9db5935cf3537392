import type { ConversationId, ImConversation, ImUserId } from '@/api/ImApi'
import type { Order } from '@/api/OrderApi'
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

const kinds = { platform: 1, agent: 2, shop: 3, customer: 4, rider: 5 }
const userId = (kind: keyof typeof kinds, account = 0, owner = 0): ImUserId =>
  `${kinds[kind]}:${owner || 0}:${account || 0}`
const kindOf = (user: ImUserId) => Number(user.split(':')[0])
/** The party of the lower kind stands first. */
const singleChat = (...pair: [ImUserId, ImUserId]): ConversationId =>
  `si_${pair.sort((a, b) => kindOf(a) - kindOf(b)).join('_')}`

function partiesOf(order: ChatOrder, { source, areaId, accountId }: ChatViewer) {
  const shop = userId('shop', order.merchant?.user_id, order.merchant_id || order.merchant?.id)
  return {
    shop,
    customer: userId('customer', order.uid),
    rider: userId('rider', order.deliverer_id),
    viewer:
      source === 'MERCHANT'
        ? shop
        : source === 'AGENT'
          ? userId('agent', accountId, order.area_id || areaId)
          : userId('platform'),
  }
}

/** The shop may talk with somebody under another of its accounts: that conversation goes on. */
const knownChat = (loaded: readonly ImConversation[], kind: 'customer' | 'rider') =>
  loaded.find(({ conversation_id }) => {
    const parties = conversation_id.replace(/^si_/, '').split('_').map(kindOf)
    return parties.includes(kinds.shop) && parties.includes(kinds[kind])
  })?.conversation_id

/** The conversations that belong to an order: the viewer's own first, then those that he may read as a record. */
export function orderChats(
  order: ChatOrder,
  viewer: ChatViewer,
  loaded: readonly ImConversation[] = [],
): OrderChatEntry[] {
  const { shop, customer, rider, viewer: me } = partiesOf(order, viewer)
  const hasRider = Boolean(order.deliverer_id)
  const group: ConversationId = `sg_${order.order_number}`
  const unread = (id: ConversationId) => loaded.find((one) => one.conversation_id === id)?.unread_count ?? 0
  const own = (title: string, conversationId: ConversationId): OrderChatEntry => ({
    conversationId,
    title,
    unreadCount: unread(conversationId),
  })
  const record = (title: string, conversationId: ConversationId, through: ImUserId): OrderChatEntry => ({
    conversationId,
    title,
    unreadCount: 0,
    userId: through,
  })

  const isShop = viewer.source === 'MERCHANT'
  const chats = [own('联系用户', (isShop && knownChat(loaded, 'customer')) || singleChat(me, customer))]
  if (hasRider) chats.push(own('联系骑手', (isShop && knownChat(loaded, 'rider')) || singleChat(me, rider)))
  if (isShop) return hasRider ? [...chats, own('订单群聊', group)] : chats
  chats.push(record('商户-用户', singleChat(shop, customer), shop))
  if (hasRider)
    chats.push(
      record('商户-骑手', singleChat(shop, rider), shop),
      record('骑手-用户', singleChat(customer, rider), rider),
      record('订单群聊', group, shop),
    )
  return chats
}
