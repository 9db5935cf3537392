import type { ConversationId, ImUserId } from '@/api/ImApi'
import { ClientKind } from '@/api/codes/im'
import { normalizeConversationId } from '@/api/conversationIds'
import type { CodeTable } from '@/core/codeTable'

export const clientKinds: CodeTable = {
  [ClientKind.system]: { title: '系统通知' },
  [ClientKind.platform]: { title: '管理员' },
  [ClientKind.agent]: { title: '区域代理' },
  [ClientKind.merchant]: { title: '商户' },
  [ClientKind.member]: { title: '用户' },
  [ClientKind.rider]: { title: '配送员' },
  [ClientKind.group]: { title: '群聊' },
}

type IdPart = number | string | null

/** `pid` is the shop of a merchant's account or the area of an agent's; `id` 0 is the party as a whole. */
export const formatImUserId = (kind?: IdPart, pid?: IdPart, id?: IdPart): ImUserId =>
  [kind, pid, id].map((part) => Number(part) || 0).join(':')

/** What is missing or no number reads as 0. */
export function parseImUserId(userId?: ImUserId | null) {
  const [source = 0, pid = 0, id = 0] = (userId ?? '').split(':').map((part) => Number.parseInt(part, 10) || 0)
  return { source, pid, id }
}

export const platformUserId = formatImUserId(ClientKind.platform)
export const memberUserId = (uid?: number) => formatImUserId(ClientKind.member, 0, uid)
export const riderUserId = (id?: number) => formatImUserId(ClientKind.rider, 0, id)

/** The party of the lower kind stands first; two of one kind stay in the order sender, receiver. */
export const singleChatId = (...pair: [ImUserId, ImUserId]): ConversationId =>
  `si_${pair.sort((a, b) => parseImUserId(a).source - parseImUserId(b).source).join('_')}`

/** An order's group has the order number as its id. */
export const groupChatId = (groupId: string): ConversationId => `sg_${groupId}`
export const isGroupChatId = (id?: ConversationId | null) => !!id?.startsWith('sg_')
export const isOrderGroupId = (groupId?: string | null) => /^20\d{20}$/.test(groupId ?? '')

export { normalizeConversationId }
export const isSameConversation = (a?: ConversationId | null, b?: ConversationId | null) =>
  normalizeConversationId(a) === normalizeConversationId(b)

export const isAIConversationId = (id?: ConversationId | null) => /^si_(0:0:\d+_.+|.+_0:0:\d+)$/.test(id ?? '')
