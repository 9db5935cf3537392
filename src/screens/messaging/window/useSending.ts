import { computed, shallowReactive } from 'vue'
import { fetchChatUploadPolicy } from '@/api/FileApi'
import { ImContentType } from '@/api/codes/im'
import type { ImConversation, ImUserId } from '@/api/records/im'
import { isAIConversationId } from '@/components/chat/chatIds'
import { useUnsavedInput } from '@/components/overlays/unsavedInput'
import { NoAnswerError } from '@/core/connection'
import { notifyError } from '@/core/notice'
import { randomId } from '@/core/tools'
import { uploadFile } from '@/core/upload'
import { store } from '@/store'
import { breakOff } from '../assistant/tasks'
import type { Assistant } from '../assistant/useAssistant'
import { msgText, type ChatMsg, type MsgContent } from '../conversation/messages'
import { draftOf, forgetUnsent, isUnsent, unsentKeeper } from './pageMemory'
import type { ChatCache } from '../conversation/useChatCache'
import type { ChatOrders } from './useChatOrders'
import type { ChatScroll } from './useChatScroll'
import type { Conversation } from '../conversation/useConversation'
import type { ReadMarks } from './useReadMarks'
import type { Sessions } from './useSessions'

/** What can be uploaded; a file must be smaller than `size` MB. */
export const acceptedImages = { accept: '.jpg,.jpeg,.png,.gif,.webp', size: 15 }

function beforeUpload({ type, size }: File) {
  const isPicture = type.startsWith('image/')
  const fits = size / 1024 / 1024 < acceptedImages.size
  if (!isPicture) notifyError('文件格式错误')
  else if (!fits) notifyError(`上传大小不能超过${acceptedImages.size}MB`)
  return isPicture && fits
}

/** Where a message goes. Settled when the user sends it: the window may show another conversation by the answer. */
interface Destination {
  id: string
  record: ImConversation
  sender: ImUserId
  /** How the message stands, for every window on the conversation. */
  keep: (msg: ChatMsg) => void
}
interface Parts {
  conversation: Conversation
  cache: ChatCache
  sessions: Sessions
  orders: ChatOrders
  scroll: ChatScroll
  marks: ReadMarks
  assistant: Assistant
}

export function useSending({ conversation, cache, sessions, orders, scroll, marks, assistant }: Parts) {
  const draft = computed(() => draftOf(conversation.activeConversationId.value, conversation.writesFor()))
  const textMsg = computed({ get: () => draft.value.get(), set: (text) => draft.value.set(text) })
  /** The chats that a picture is on its way to. */
  const uploads = shallowReactive(new Set<string>())
  const uploading = computed(() => uploads.has(conversation.activeConversationId.value))
  // With the window, the picture would go.
  useUnsavedInput({ isChanged: () => false, isSaving: () => uploads.size > 0 })

  function destination(): Destination | undefined {
    const record = conversation.activeConversation.value
    const id = conversation.activeConversationId.value
    if (!record || conversation.isOutsider.value) return undefined
    const keep = unsentKeeper(id, record, conversation.writesFor())
    return { id, record, sender: conversation.ownerUserId.value, keep }
  }

  /** Whether the user still has the conversation before him. A window that was closed holds none. */
  const isStillOpen = (id: string) => marks.isOpen.value && conversation.isActive(id) && !!cache.chatOf(id)

  /** Who has gone on to another chat is told whose message it was. */
  function tellFailure({ id, record }: Destination, reason: string) {
    const name = record.user?.title
    notifyError(reason, name && !isStillOpen(id) ? `未能发给「${name}」` : undefined)
  }

  /**
   * A refused message stays listed with a retry mark, unless `takeBack` returns it to the composer before the user. One
   * without an answer always stays: sent again from there it keeps its id, and arrives once.
   */
  async function deliver(
    to: Destination,
    draft: Partial<ChatMsg> & { content_type: number },
    takeBack?: () => boolean,
  ) {
    const isPrompt = draft.content_type === ImContentType.text && isAIConversationId(to.id)
    const client_msg_id = draft.client_msg_id ?? randomId(32)
    const msg: ChatMsg = {
      client_msg_id,
      send_id: to.sender,
      recv_id: to.record.user_id,
      send_time: Math.floor(Date.now() / 1000),
      session_type: to.record.conversation_type,
      group_id: to.record.group_id,
      content_type: draft.content_type,
      content: isPrompt
        ? { ...assistant.beginPrompt(to.id, msgText(draft), client_msg_id), ...draft.content }
        : draft.content,
      loading: true,
    }
    // A message that is sent again moves below those that came since the first try.
    forgetUnsent(msg)
    to.keep(msg)
    orders.loadOrderOf(msg)
    if (conversation.isActive(to.id)) scroll.scrollToBottom()
    let sent: ChatMsg = { ...msg, loading: false }
    try {
      const answer = await store.$ws.msgHandler<Partial<ChatMsg> | undefined>({
        ...msg,
        content: JSON.stringify(msg.content),
      })
      if (!answer?.server_msg_id) throw new Error('消息发送失败，请重试')
      sent = { ...sent, server_msg_id: answer.server_msg_id }
    } catch (error) {
      // Its echo, the history or the list may have told that it arrived although no acknowledgement came.
      if (isUnsent(msg)) {
        const reason = (error as Error).message
        if (isPrompt) breakOff(to.id)
        tellFailure(to, reason)
        const isTakenBack = !(error instanceof NoAnswerError) && isStillOpen(to.id) && takeBack?.()
        return isTakenBack ? forgetUnsent(msg) : to.keep({ ...sent, error: reason })
      }
    }
    // Until its echo comes.
    if (isUnsent(msg)) to.keep(sent)
    sessions.updateSessionItem(to.id, sent)
    if (isPrompt) assistant.awaitReply(to.id, sent)
  }

  async function sendMsg(content: string | MsgContent, content_type: number) {
    const to = destination()
    if (to) await deliver(to, { content: typeof content === 'string' ? { content } : content, content_type })
  }

  async function resend(failed: ChatMsg) {
    const to = destination()
    if (to && !failed.loading) await deliver(to, failed)
  }

  async function sendText() {
    const to = destination()
    const { get, set } = draft.value
    const typed = get()
    if (!to || !typed.trim()) return
    set('')
    await deliver(to, { content: { content: typed.trim() }, content_type: ImContentType.text }, () => {
      if (get()) return false
      set(typed)
      return true
    })
  }

  async function sendOrder(orderNumber: string) {
    if (orderNumber) await sendMsg(orderNumber, ImContentType.order)
  }

  async function sendImage(file: File) {
    const to = destination()
    if (!to || !beforeUpload(file)) return
    uploads.add(to.id)
    try {
      const ticket = await fetchChatUploadPolicy({ name: file.name })
      if (!ticket) throw new Error('服务器没有返回数据，请稍后重试')
      await uploadFile(file, file.name, ticket)
      await deliver(to, { content: { content: ticket.data.key }, content_type: ImContentType.picture })
    } catch (error) {
      tellFailure(to, `图片上传失败：${(error as Error).message}`)
    } finally {
      uploads.delete(to.id)
    }
  }

  return { textMsg, uploading, sendMsg, resend, sendText, sendOrder, sendImage }
}
