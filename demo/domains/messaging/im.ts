import type { ImConversation, ImMessage, ImParty } from '@/api/ImApi'
import { many, now, number, page, settings, Table, text, type Call, type Domain, type Fields } from '../../kit'
import { messageHandlers } from '../../messages'
import type { Platform, Records } from '../../platform'
import type { OrderRow } from '../orders/orderRecords'

interface Chat {
  id: number
  conversation_id: string
  parties: string[]
  messages: ImMessage[]
  has_read: Record<string, number>
  hidden: string[]
}
declare module '../../platform' {
  interface Records {
    chats: Table<Chat>
  }
}

const kinds = { platform: 1, agent: 2, shop: 3, member: 4, rider: 5 }
const party = (kind: keyof typeof kinds, id: number, owner = 0) => `${kinds[kind]}:${owner}:${id}`
const shop = (id: number) => party('shop', 0, id)
/** Between two, the lower kind stands first. */
const singleChat = (...pair: string[]) => `si_${pair.sort((a, b) => parseInt(a) - parseInt(b)).join('_')}`
const isGroup = (id: string) => id.startsWith('sg_')

/** How a party is shown to others. */
function nameOf(records: Records, user: string): ImParty {
  const [source = 0, owner = 0, id = 0] = user.split(':').map(Number)
  const found =
    source === 3
      ? records.merchants.find(owner)
      : source === 4
        ? records.members.find(id)
        : source === 5
          ? records.deliverers.find(id)
          : source === 2
            ? records.areas.find(owner)
            : undefined
  const title = !found
    ? ({ 0: '智能助手', 1: '平台客服', 2: '区域代理' }[source] ?? '已注销')
    : 'title' in found
      ? found.title
      : 'user_name' in found
        ? found.user_name
        : found.names
  return { title, thumb: (found && ('thumb' in found ? found.thumb : found.avatar)) || '', source }
}

/** For whom a window reads and writes: whom it names, else its own side. */
function ownerOf(
  { source, merchantId, areaId, account }: Pick<Call, 'source' | 'merchantId' | 'areaId' | 'account'>,
  named?: unknown,
) {
  if (text(named)) return text(named)
  return merchantId ? shop(merchantId) : source === 'AGENT' ? party('agent', account.id, areaId) : party('platform', 0)
}
/** A shop's clerks all speak for the shop, an area's accounts for the area. */
const speaksFor = (user: string, member: string) =>
  user === member ||
  (/^[23]:/.test(user) && user.split(':').slice(0, 2).join() === member.split(':').slice(0, 2).join())

function say(
  records: Records,
  chat: Chat,
  send_id: string,
  content: string,
  content_type = 101,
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
    session_type: isGroup(chat.conversation_id) ? 3 : 1,
    group_id: isGroup(chat.conversation_id) ? chat.conversation_id.slice(3) : '',
    content_type,
    content: JSON.stringify({ content }),
    seq,
    sender_names: title,
    sender_avatar: thumb,
  }
  chat.messages.push(message)
  chat.has_read[send_id] = seq
  return message
}

function show(records: Records, chat: Chat, owner: string): ImConversation {
  const last = chat.messages.at(-1)
  const me = chat.parties.find((one) => speaksFor(one, owner)) ?? owner
  const user_id = chat.parties.find((one) => one !== me) ?? me
  const group_id = isGroup(chat.conversation_id) ? chat.conversation_id.slice(3) : ''
  const read = chat.has_read[me] ?? 0
  return {
    conversation_id: chat.conversation_id,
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

const without = (id: unknown) => text(id).replace(/^(si_|n_)/, '')
const find = (records: Records, id: unknown) =>
  records.chats.rows.find((chat) => without(chat.conversation_id) === without(id))
function openChat(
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
    })
  )
}
const latest = (chat: Chat) => chat.messages.at(-1)?.send_time ?? 0

function conversations(call: Call) {
  const owner = ownerOf(call, call.input.user_id)
  const mine = call.records.chats.rows
    .filter(
      (chat) =>
        chat.messages.length && !chat.hidden.includes(owner) && chat.parties.some((one) => speaksFor(one, owner)),
    )
    .sort((a, b) => latest(b) - latest(a))
    .map((chat) => show(call.records, chat, owner))
  const { items, total } = page(mine, { page: call.input.page, limit: call.input.limit })
  return {
    conversation_elems: items,
    conversation_total: total,
    unread_total: mine.reduce((sum, one) => sum + one.unread_count, 0),
  }
}

function history({ records, input }: Call) {
  const msgs = many(input.seq_ranges).flatMap((range) => {
    const { conversation_id, num, end } = range as Fields
    const chat = find(records, conversation_id)
    if (!chat?.messages.length) return []
    const before = chat.messages.filter((one) => !number(end) || one.seq! < number(end))
    return [
      [text(conversation_id), { is_end: before.length <= number(num), msgs: before.slice(-number(num)) }] as const,
    ]
  })
  return msgs.length ? { msgs: Object.fromEntries(msgs) } : {}
}

function search(call: Call) {
  const { records, input } = call
  const owner = ownerOf(call, input.user_id)
  const chats = input.conversation_id
    ? [find(records, input.conversation_id)]
    : records.chats.rows.filter((chat) => chat.parties.some((one) => speaksFor(one, owner)))
  const found = chats
    .flatMap((chat) => chat?.messages ?? [])
    .filter(
      (one) =>
        one.content.includes(text(input.content)) &&
        (!number(input.content_type) || one.content_type === number(input.content_type)),
    )
  const { items, total } = page(
    found.sort((a, b) => b.send_time - a.send_time),
    { page: input.page, limit: input.limit, start_at: input.start_at, end_at: input.end_at },
    'send_time',
  )
  return { items: items.map((chat_log) => ({ chat_log })), total }
}

const opening: [from: 'member' | 'shop' | 'rider', text: string][][] = [
  [
    ['member', '老板，面可以做软一点吗？'],
    ['shop', '可以的，已经备注厨房了'],
    ['member', '谢谢！'],
  ],
  [
    ['member', '请问大概几点能送到？'],
    ['shop', '骑手已经取餐，十分钟左右到您那里'],
    ['member', '好的'],
    ['shop', '祝您用餐愉快'],
  ],
  [
    ['rider', '到店了，麻烦出下餐'],
    ['shop', '马上好，还差一份小菜'],
    ['rider', '收到'],
  ],
  [
    ['member', '少送了一双筷子'],
    ['shop', '非常抱歉，下次给您补一份小菜'],
  ],
  [['member', '今天还有外送吗？']],
]

function seedChats(records: Records) {
  records.chats = new Table()
  const today = records.orders.rows.slice(-60).filter((order) => order.status > 1 && order.types === 1)
  for (const [index, order] of today.entries()) {
    const lines = opening[index % opening.length]!
    const voices = {
      member: party('member', order.uid),
      shop: shop(order.merchant_id),
      rider: party('rider', order.deliverer_id),
    }
    const other = lines[0]![0]
    if (other === 'rider' && !order.deliverer_id) continue
    const chat = openChat(records, singleChat(voices[other], voices.shop))
    for (const [at, [who, words]] of lines.entries())
      say(records, chat, voices[who], words, 101, order.order_time + 120 + at * 70)
    if (order.deliverer_id && index % 3 === 0) orderGroup(records, order)
  }
  const help = openChat(records, singleChat(party('platform', 0), party('member', 9)))
  say(records, help, party('member', 9), '会员红包没有到账，麻烦看一下', 101, now() - 5400)
  say(records, help, party('platform', 0), '已为您补发，请在“我的红包”查看', 101, now() - 5100)
  say(records, help, party('member', 9), '收到了，谢谢客服', 101, now() - 900)
}

/** Customer, shop and rider of one order talk in its group. */
function orderGroup(records: Records, order: OrderRow) {
  const chat = openChat(records, `sg_${order.order_number}`, [
    shop(order.merchant_id),
    party('member', order.uid),
    party('rider', order.deliverer_id),
  ])
  if (!chat.messages.length)
    say(records, chat, party('rider', order.deliverer_id), '我是本单骑手，正在为您配送', 101, order.order_time + 1200)
  return chat
}

/** A message that a window sent over the socket reaches everybody it concerns. */
function receive(platform: Platform, sent: ImMessage) {
  const { records } = platform
  const chat = openChat(records, sent.group_id ? `sg_${sent.group_id}` : singleChat(sent.send_id, text(sent.recv_id)))
  const message = Object.assign(say(records, chat, sent.send_id, '', sent.content_type), {
    content: typeof sent.content === 'string' ? sent.content : JSON.stringify(sent.content),
    client_msg_id: sent.client_msg_id,
  })
  chat.hidden = []
  platform.push({ event: 'msg', payload: { msg: message, conversation: chat.conversation_id } })
  return { client_msg_id: message.client_msg_id, server_msg_id: message.server_msg_id }
}

function markRead({ records }: Platform, conversation_id: unknown, reader: string, seq: number) {
  const chat = find(records, conversation_id)
  const me = chat?.parties.find((one) => speaksFor(one, reader))
  if (chat && me) chat.has_read[me] = Math.max(chat.has_read[me] ?? 0, seq)
}
messageHandlers['1003'] = (platform, data) =>
  receive(platform, (typeof data === 'string' ? JSON.parse(data) : data) as ImMessage)
messageHandlers['1004'] = (platform, data, { data: side }) => {
  const { conversation_id, has_read_seq } = data as Fields
  markRead(platform, conversation_id, ownerOf({ source: side.account.source, ...side }), number(has_read_seq))
}
// What a window tells the assistant: a tool's result, a consent, a stop. Nobody here waits for it yet.
for (const types of ['3003', '3004', '3005']) messageHandlers[types] = () => undefined
messageHandlers['3001'] = ({ records }) => {
  const clients = {
    agent: 2,
    delivery: records.deliverers.rows.filter((one) => one.is_rest === 2).length,
    merchant: 26,
    platform: 1,
    user: 183,
  }
  return { clients, total: Object.values(clients).reduce((sum, one) => sum + one, 0) }
}

const config = settings('imConfig', { takeout_storage_day: 60 })

export const im: Domain = {
  seed: seedChats,
  endpoints: {
    'GET im/conversationListBySorted': conversations,
    'GET im/conversationListByAdmin': ({ records, input }) =>
      page(
        records.chats.rows
          .filter(
            (chat) =>
              !isGroup(chat.conversation_id) &&
              chat.messages.length &&
              (!number(input.source) || chat.parties.some((one) => parseInt(one) === number(input.source))),
          )
          .sort((a, b) => latest(b) - latest(a))
          .map((chat) => ({
            id: chat.id,
            conversation_id: chat.conversation_id,
            user: nameOf(records, chat.parties[1]!),
            promoter_user: nameOf(records, chat.parties[0]!),
            updated_at: latest(chat),
          })),
        { page: input.page, limit: input.limit },
      ),
    'GET im/conversationListByOrder': (call) => {
      const { records, input } = call
      const order = records.orders.rows.find((one) => one.order_number === input.order_number)
      if (!order) return { conversation_elems: [], conversation_total: 0, unread_total: 0 }
      const people = [party('member', order.uid), ...(order.deliverer_id ? [party('rider', order.deliverer_id)] : [])]
      const owner = ownerOf(call, input.user_id)
      const found = records.chats.rows
        .filter(
          (chat) =>
            chat.conversation_id === `sg_${order.order_number}` ||
            (people.some((one) => chat.parties.includes(one)) && chat.parties.some((one) => speaksFor(one, owner))),
        )
        .map((chat) => show(records, chat, owner))
      return {
        conversation_elems: found,
        conversation_total: found.length,
        unread_total: found.reduce((sum, one) => sum + one.unread_count, 0),
      }
    },
    'GET im/conversation': (call) => {
      const chat = find(call.records, call.input.conversation_id)
      return chat
        ? { conversation: show(call.records, chat, ownerOf(call, call.input.user_id)), has_read: chat.has_read }
        : { has_read: {} }
    },
    'POST im/pullMsgBySeq': history,
    'POST im/searchMsg': search,
    'POST im/invisibleConversation': (call) => {
      find(call.records, call.input.conversation_id)?.hidden.push(ownerOf(call))
    },
    'POST im/joinGroup': (call) => {
      const { records, input } = call
      const order = records.orders.rows.find((one) => one.order_number === input.group_id)
      const chat = order ? orderGroup(records, order) : openChat(records, `sg_${text(input.group_id)}`, [])
      const me = ownerOf(call, input.owner_user_id)
      if (!chat.parties.some((one) => speaksFor(one, me))) chat.parties.push(me)
    },
    'GET im/groupMemberList': ({ records, input }) => {
      const members =
        find(records, `sg_${text(input.group_id)}`)?.parties.map((user_id) => ({
          user_id,
          ...nameOf(records, user_id),
        })) ?? []
      return { items: members, total: members.length }
    },
    'GET im/conversationStatic': ({ records, input }) => {
      const within = records.chats.rows.map(
        (chat) =>
          chat.messages.filter(
            (one) =>
              one.send_time >= number(input.start_at) &&
              (!number(input.end_at) || one.send_time <= number(input.end_at)),
          ).length,
      )
      return {
        item: { msg_count: within.reduce((sum, one) => sum + one, 0), doc_count: within.filter(Boolean).length },
      }
    },
    'GET config/imConfig': config.read,
    'POST config/imConfig': config.write,
  },
}
