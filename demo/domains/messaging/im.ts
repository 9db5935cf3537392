import type { ImMessage } from '@/api/ImApi'
import { ClientKind, ImContentType } from '@/api/codes/im'
import { DelivererWorkState } from '@/api/codes/rider'
import { many, number, page, settings, text, type Call, type Domain, type Fields } from '../../kit'
import { messageHandlers } from '../../messages'
import type { Platform } from '../../platform'
import { answerPrompt } from './assistant'
import { assistantModels, openingMessage } from './assistantScript'
import {
  belongsTo,
  deliver,
  find,
  isAssistantChat,
  isGroup,
  latest,
  markRead,
  nameOf,
  openChat,
  orderGroup,
  ownerOf,
  party,
  pause,
  say,
  show,
  sideOf,
  singleChat,
  speaksFor,
  viewerOf,
  without,
  type Chat,
} from './chats'
import { seedChats } from './seedChats'

function conversations(call: Call) {
  const owner = ownerOf(call, call.input.user_id)
  const mine = call.records.chats.rows
    .filter(
      (chat) =>
        chat.messages.length > Number(isAssistantChat(chat)) &&
        !chat.hidden.includes(owner) &&
        belongsTo(chat, owner, call.account),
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

/** The chat that a window opens. One between two parties, or an order's group, exists from then on. */
function enter({ records, account }: Call, conversation_id: unknown) {
  const id = text(conversation_id)
  const order = isGroup(id) ? records.orders.rows.find((one) => one.order_number === id.slice(3)) : undefined
  const isPair = /^si_\d+:\d+:\d+_\d+:\d+:\d+$/.test(id)
  const chat = order ? orderGroup(records, order) : isPair ? openChat(records, id) : find(records, id)
  if (!chat) return undefined
  if (!chat.viewers.includes(viewerOf(account))) chat.viewers.push(viewerOf(account))
  if (isAssistantChat(chat) && !chat.messages.length)
    say(records, chat, chat.parties[0]!, openingMessage, ImContentType.markdown)
  return chat
}

function history(call: Call) {
  const msgs = many(call.input.seq_ranges).flatMap((range) => {
    const { conversation_id, num, end } = range as Fields
    const chat = enter(call, conversation_id)
    if (!chat?.messages.length) return []
    const before = chat.messages.filter((one) => !number(end) || one.seq! < number(end))
    // By its parties alone, however it was asked for.
    return [
      [without(conversation_id), { is_end: before.length <= number(num), msgs: before.slice(-number(num)) }] as const,
    ]
  })
  return msgs.length ? { msgs: Object.fromEntries(msgs) } : {}
}

function search(call: Call) {
  const { records, input } = call
  const owner = ownerOf(call, input.user_id)
  const chats = input.conversation_id
    ? [find(records, input.conversation_id)]
    : records.chats.rows.filter((chat) => belongsTo(chat, owner, call.account))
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

const answers: Record<string, string[]> = {
  [ClientKind.merchant]: ['收到，我们马上核实', '已经安排了，请稍等'],
  [ClientKind.member]: ['好的，谢谢！', '明白了，那我再等一会儿', '麻烦您了'],
  [ClientKind.rider]: ['收到，马上处理', '我已经在路上了'],
}

/** The customer, rider or shop on the other side reads a message, and answers a text. */
async function playOtherParties(platform: Platform, chat: Chat, message: ImMessage) {
  const others = chat.parties.filter((one) => !speaksFor(one, message.send_id) && parseInt(one) in answers)
  await pause(900)
  for (const reader of others) markRead(platform, chat, reader, message.seq!)
  await pause(1200)
  const speaker = others.at(-1)
  if (!speaker || message.content_type !== ImContentType.text || chat.messages.at(-1) !== message) return
  const lines = answers[parseInt(speaker)]!
  deliver(platform, chat, say(platform.records, chat, speaker, lines[message.seq! % lines.length]!))
}

/** A message that a window sent reaches everybody it concerns. One that is sent again is stored once. */
function receive(platform: Platform, sent: ImMessage) {
  const { records } = platform
  const chat = openChat(records, sent.group_id ? `sg_${sent.group_id}` : singleChat(sent.send_id, text(sent.recv_id)))
  const { client_msg_id, content } = sent
  let message = chat.messages.find((one) => one.client_msg_id === client_msg_id)
  if (!message) {
    message = Object.assign(say(records, chat, sent.send_id, '', sent.content_type), { client_msg_id, content })
    const late = platform.takeTrouble('msg/echo', false)
    if (late) void pause(late.delay ?? 300).then(() => deliver(platform, chat, message!))
    else deliver(platform, chat, message)
    void (isAssistantChat(chat) ? answerPrompt : playOtherParties)(platform, chat, message)
  }
  return { client_msg_id, server_msg_id: message.server_msg_id }
}

messageHandlers['1003'] = (platform, data) => receive(platform, JSON.parse(text(data)) as ImMessage)
messageHandlers['1004'] = (platform, data, { data: side }) => {
  const { conversation_id, has_read_seq } = data as Fields
  const chat = find(platform.records, conversation_id)
  const reader = chat && sideOf(chat, ownerOf({ source: side.account.source, ...side }))
  if (reader) markRead(platform, chat, reader, number(has_read_seq))
}
messageHandlers['3001'] = ({ records }) => {
  const clients = {
    agent: 2,
    delivery: records.deliverers.rows.filter((one) => one.is_rest === DelivererWorkState.working).length,
    merchant: 26,
    platform: 1,
    user: 183,
  }
  return { clients, total: Object.values(clients).reduce((sum, one) => sum + one, 0) }
}

const config = settings('imConfig', { takeout_storage_day: 60 })

export const im: Domain = {
  seed: seedChats,
  alsoWithoutShop: {
    'GET im/conversationListBySorted': conversations,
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
      const chat = enter(call, call.input.conversation_id)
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
    'GET ai/models': () => ({ items: assistantModels }),
  },
  forAgentsAndPlatform: {
    'GET im/conversationListByAdmin': ({ records, input }) =>
      page(
        records.chats.rows
          .filter(
            (chat) =>
              !isGroup(chat.conversation_id) &&
              isAssistantChat(chat) === !number(input.source) &&
              chat.messages.length &&
              chat.parties.some((one) => parseInt(one) === number(input.source)),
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
