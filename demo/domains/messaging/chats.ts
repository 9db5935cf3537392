import type { ImConversation, ImMessage, ImParty } from '@/api/ImApi'
import { ClientKind, ImContentType, ImSessionType } from '@/api/codes/im'
import { now, text, type Account, type Call, type Table } from '../../kit'
import type { Platform, Records } from '../../platform'
import type { OrderRow } from '../orders/orderRecords'

export interface Chat {
  id: number
  conversation_id: string
  parties: string[]
  messages: ImMessage[]
  has_read: Record<string, number>
  hidden: string[]
  /** The accounts that have opened it: their windows get its messages, whether they are a party or read along. */
  viewers: string[]
}
declare module '../../platform' {
  interface Records {
    chats: Table<Chat>
  }
}

export const party = (kind: keyof typeof ClientKind, id: number, owner = 0) => `${ClientKind[kind]}:${owner}:${id}`
export const shop = (id: number) => party('merchant', 0, id)
/** Between two, the lower kind stands first. */
export const singleChat = (...pair: string[]) => `si_${pair.sort((a, b) => parseInt(a) - parseInt(b)).join('_')}`
export const isGroup = (id: string) => id.startsWith('sg_')

/** Of parties without a record of their own. */
const titles: Record<number, string> = {
  [ClientKind.system]: '智能助手',
  [ClientKind.platform]: '平台客服',
  [ClientKind.agent]: '区域代理',
}

/** How a party is shown to others. */
export function nameOf(records: Records, user: string): ImParty {
  const [source = 0, owner = 0, id = 0] = user.split(':').map(Number)
  const found =
    source === ClientKind.merchant
      ? records.merchants.find(owner)
      : source === ClientKind.member
        ? records.members.find(id)
        : source === ClientKind.rider
          ? records.deliverers.find(id)
          : source === ClientKind.agent
            ? records.areas.find(owner)
            : undefined
  const title = !found
    ? (titles[source] ?? '已注销')
    : 'title' in found
      ? found.title
      : 'user_name' in found
        ? found.user_name
        : found.names
  return { title, thumb: (found && ('thumb' in found ? found.thumb : found.avatar)) || '', source }
}

/** For whom a window reads and writes: whom it names, else its own side. Without a shop a merchant is nobody. */
export function ownerOf(
  { source, merchantId, areaId, account }: Pick<Call, 'source' | 'merchantId' | 'areaId' | 'account'>,
  named?: unknown,
) {
  if (text(named)) return text(named)
  if (merchantId) return shop(merchantId)
  if (source === 'MERCHANT') return ''
  return source === 'AGENT' ? party('agent', account.id, areaId) : party('platform', 0)
}
/** A shop's clerks all speak for the shop, an area's accounts for the area. */
export const speaksFor = (user: string, member: string) =>
  user === member ||
  (/^[123]:/.test(user) && user.split(':').slice(0, 2).join() === member.split(':').slice(0, 2).join())

export function say(
  records: Records,
  chat: Chat,
  send_id: string,
  content: string | object,
  content_type = ImContentType.text,
  send_time = now(),
): ImMessage {
  const { title, thumb } = nameOf(records, send_id)
  const seq = (chat.messages.at(-1)?.seq ?? 0) + 1
  const message: ImMessage = {
    client_msg_id: `u${String(chat.id).padStart(15, '0')}${String(seq).padStart(16, '0')}`,
    server_msg_id: `s${chat.id}-${seq}`,
    send_id,
    recv_id: chat.parties.find((one) => one !== send_id),
    send_time,
    session_type: isGroup(chat.conversation_id) ? ImSessionType.group : ImSessionType.single,
    group_id: isGroup(chat.conversation_id) ? chat.conversation_id.slice(3) : '',
    content_type,
    content: JSON.stringify({ content }),
    seq,
    sender_names: title,
    sender_avatar: thumb,
  }
  chat.messages.push(message)
  chat.hidden = []
  chat.has_read[send_id] = seq
  return message
}

export const isAssistantChat = (chat: Chat) => chat.conversation_id.startsWith('si_0:0:')
/** A chat's name in events and lists. Back ends name one with the assistant otherwise than they are asked. */
const givenId = (chat: Chat) =>
  isAssistantChat(chat) ? chat.conversation_id.replace('si_', 'n_') : chat.conversation_id
export const viewerOf = ({ source, id }: Account) => `${source}:${id}`
/** The party of a chat for which somebody speaks. */
export const sideOf = (chat: Chat, owner: string) =>
  isAssistantChat(chat) ? chat.parties[1] : chat.parties.find((one) => speaksFor(one, owner))

/** Whether a chat is among somebody's own. A conversation with the assistant is one account's alone. */
export const belongsTo = (chat: Chat, owner: string, account: Account) =>
  isAssistantChat(chat) ? chat.viewers.includes(viewerOf(account)) : !!sideOf(chat, owner)

/** Sends a message to the windows of a chat's parties and viewers. */
export function deliver(platform: Platform, chat: Chat, msg: Partial<ImMessage>) {
  platform.push({
    event: 'msg',
    payload: { msg, conversation: givenId(chat) },
    to: (side) =>
      chat.viewers.includes(viewerOf(side.account)) ||
      belongsTo(chat, ownerOf({ source: side.account.source, ...side }), side.account),
  })
}

/** Raises a party's read mark and tells the others. */
export function markRead(platform: Platform, chat: Chat, reader: string, has_read_seq: number) {
  if (has_read_seq <= (chat.has_read[reader] ?? 0)) return
  chat.has_read[reader] = has_read_seq
  const detail = JSON.stringify({ conversation_id: chat.conversation_id, mark_as_read_user_id: reader, has_read_seq })
  deliver(platform, chat, {
    send_id: reader,
    content_type: ImContentType.receipt,
    create_time: now(),
    content: JSON.stringify({ detail }),
  })
}

/** Waits without keeping the process alive. */
export const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds).unref())

export function show(records: Records, chat: Chat, owner: string): ImConversation {
  const last = chat.messages.at(-1)
  const me = sideOf(chat, owner) ?? owner
  const user_id = chat.parties.find((one) => one !== me) ?? me
  const group_id = isGroup(chat.conversation_id) ? chat.conversation_id.slice(3) : ''
  const read = chat.has_read[me] ?? 0
  return {
    conversation_id: givenId(chat),
    conversation_type: group_id ? 3 : 1,
    group_id,
    user_id,
    owner_user_id: me,
    user: group_id ? { title: `订单群聊 ${group_id.slice(-6)}`, thumb: '', source: 99 } : nameOf(records, user_id),
    unread_count: chat.messages.filter((one) => one.seq! > read && one.send_id !== me).length,
    has_read_seq: read,
    msg_info: last && {
      content: last.content,
      content_type: last.content_type,
      send_id: last.send_id,
      latest_msg_recv_time: last.send_time,
      client_msg_id: last.client_msg_id,
      server_msg_id: last.server_msg_id,
      seq: last.seq!,
      group_id,
      has_read_seq: read,
    },
  }
}

export const without = (id: unknown) => text(id).replace(/^(si_|n_)/, '')
export const find = (records: Records, id: unknown) =>
  records.chats.rows.find((chat) => without(chat.conversation_id) === without(id))
export function openChat(
  records: Records,
  conversation_id: string,
  parties = conversation_id
    .replace(/^s[ig]_/, '')
    .split('_')
    .filter((one) => one.includes(':')),
) {
  return (
    find(records, conversation_id) ??
    records.chats.add({
      conversation_id: /^s[ig]_/.test(conversation_id) ? conversation_id : `si_${conversation_id}`,
      parties,
      messages: [],
      has_read: {},
      hidden: [],
      viewers: [],
    })
  )
}
export const latest = (chat: Chat) => chat.messages.at(-1)?.send_time ?? 0

/** Customer, shop and rider of one order talk in its group. */
export function orderGroup(records: Records, order: OrderRow) {
  const chat = openChat(records, `sg_${order.order_number}`, [
    shop(order.merchant_id),
    party('member', order.uid),
    ...(order.deliverer_id ? [party('rider', order.deliverer_id)] : []),
  ])
  if (order.deliverer_id && !chat.messages.length)
    say(records, chat, party('rider', order.deliverer_id), '我是本单骑手，正在为您配送', 101, order.order_time + 1200)
  return chat
}
