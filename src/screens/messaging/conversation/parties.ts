/*
 * Works out who takes part in a conversation and how to present them. The ids in the conversation
 * say which party is opposite the owner; an order, if given, supplies names, pictures and phone
 * numbers, and the conversation's record fills in a missing name or picture. A group gets a list
 * of parties instead of a single target.
 */
import type { ConversationId, ImConversation, ImUserId } from '@/api/ImApi'
import type { Order } from '@/api/OrderApi'
import { ClientKind } from '@/api/codes/im'
import {
  clientKinds,
  formatImUserId,
  isGroupChatId,
  normalizeConversationId,
  parseImUserId,
} from '@/components/chat/chatIds'
import { codeTitle } from '@/core/codeTable'

/** A party of an order's group. */
export interface GroupParty {
  user_id: ImUserId
  label: string
  name?: string
  thumb?: string
  mobile?: string
}

export interface ConversationInfo {
  conversationId: ConversationId
  targetId?: number | string
  /** The kind of the other party, in words. */
  targetTitle?: string
  targetName?: string
  targetThumb?: string
  targetMobile?: string
  /** The other parties of an order's group. */
  infoList: GroupParty[]
}

/**
 * For these kinds `pid` names the organisation, and the last part of the id only tells its
 * accounts apart.
 */
const organisations = [ClientKind.platform, ClientKind.agent, ClientKind.merchant]

/** All accounts of the platform, of one area or of one shop speak as one party. */
export function isSameParty(a?: ImUserId, b?: ImUserId) {
  if (!a || !b) return false
  const [one, other] = [parseImUserId(a), parseImUserId(b)]
  // Two accounts of shop 12 match through their `pid`. Two riders both have `pid` 0, so they match
  // only when the whole ids are equal.
  return a === b || (organisations.includes(one.source) && one.source === other.source && one.pid === other.pid)
}

/**
 * All fields are optional so that an order's `member` and its `receive` both fit.
 */
interface Customer {
  id?: number
  uid?: number
  user_name?: string
  username?: string
  avatar?: string
  mobile?: string
}

/**
 * Lists the customer, shop and rider that the order knows something of. One without id, name and
 * picture is left out, as `user_id` is formatted even from zeros and can't show that.
 */
function orderParties(order: Order) {
  const member: Customer = order.member ?? order.receive ?? {}
  const { merchant, deliverer_name, deliverer_thumb } = order
  const party = (source: number, pid: number | undefined, id: number | undefined) => ({
    source,
    hasId: !!(pid || id),
    user_id: formatImUserId(source, pid, id),
  })
  const customer = {
    ...party(ClientKind.member, 0, member.uid || member.id),
    label: '用户',
    name: member.user_name || member.username,
    thumb: member.avatar,
    mobile: member.mobile,
  }
  const shop = {
    ...party(ClientKind.merchant, merchant?.id || order.merchant_id, 0),
    label: '商户',
    name: merchant?.title,
    thumb: merchant?.thumb,
    mobile: merchant?.mobile,
  }
  // The id counts only beside a name or picture; with neither, it becomes 0 and the rider is
  // filtered out.
  const rider = {
    ...party(ClientKind.rider, 0, deliverer_name || deliverer_thumb ? order.deliverer_id : 0),
    label: '骑手',
    name: deliverer_name,
    thumb: deliverer_thumb,
    mobile: order.deliverer_mobile,
  }
  return [customer, shop, rider].filter(({ hasId, name, thumb }) => hasId || name || thumb)
}

/** Whom the owner talks to in a conversation. The order, when there is one, knows them better than the record. */
export function handleConversationInfo(
  conversationId: ConversationId,
  owner: ImUserId,
  conversation?: ImConversation,
  order?: Order,
): ConversationInfo {
  // Parties are compared by kind, not by id, so in a group every party of the owner's kind is left
  // out.
  const ownKind = parseImUserId(owner).source
  const ofOrder = order?.id ? orderParties(order) : []
  if (isGroupChatId(conversationId))
    return {
      conversationId,
      targetId: conversation?.group_id,
      infoList: ofOrder.filter(({ source }) => source !== ownKind),
    }

  const pair = normalizeConversationId(conversationId).split('_').map(parseImUserId)
  // The party of another kind than the owner's comes first. If there is none, as between two
  // shops, the first that isn't a shop is taken, and finally the first of the pair.
  const target =
    (ownKind ? pair.find(({ source }) => source !== ownKind) : undefined) ??
    pair.find(({ source }) => source !== ClientKind.merchant) ??
    pair[0]!
  // A shop or an agent is identified by `pid` and described by the record alone, even when the
  // order names the shop.
  const isOrganisation = target.source === ClientKind.merchant || target.source === ClientKind.agent
  const person = isOrganisation ? undefined : ofOrder.find(({ source }) => source === target.source)
  const kind = conversation?.user?.source || target.source
  return {
    conversationId,
    targetId: isOrganisation ? target.pid : target.id,
    targetTitle: kind > 0 ? codeTitle(clientKinds, kind) : '',
    targetName: person?.name || conversation?.user?.title,
    targetThumb: person?.thumb || conversation?.user?.thumb,
    targetMobile: person?.mobile,
    infoList: [],
  }
}
