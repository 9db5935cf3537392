import { nextTick } from 'vue'
import type { ImMessage } from '@/api/ImApi'
import { ClientKind } from '@/api/codes/im'
import { desktopNotify, openOwnPage } from '@/core/browser'
import { notifyMessage } from '@/core/notice'
import { systemIcon } from './globalState'
import { store } from './index'
import { readMessage, type SocketMsgEvent } from './messages'
import { isQueueWall } from './ownWindow'

/** What happens when a message comes: it joins its conversation, and is announced where that isn't open. */
export function receiveMessages() {
  store.$ws.on('msg', (event) => void receive(event))
}

/** The message center shows the chats, and not one of its other panes. */
const isAmongChats = () => /\/message\/index(?!.*\btypes=(todo|help)\b)/.test(location.href)

async function receive(event: SocketMsgEvent | null) {
  if (!event?.msg) return
  const { state } = store
  const message = readMessage(event)
  const { conversation } = message
  if (conversation) {
    // Append in place: a streamed AI reply has thousands of frames, and copying the list for each is quadratic.
    const messages = state.im.getMsgList[conversation] ?? []
    messages.push(message.record as ImMessage)
    store.commit('im/SET_GET_MSG_LIST', { [conversation]: messages })
    const { showScreenCompanion, screenCompanionOptions } = state.settings
    const isOpen = showScreenCompanion && screenCompanionOptions.conversationId === conversation
    if (message.isFrame || isOpen || isAmongChats()) return
    // A question to the assistant, asked in another window.
    if (message.record.recv_id?.startsWith(`${ClientKind.system}:`)) return
  }
  // The back end echoes a chat message to its sender too, who needs no notice of it.
  if (message.isReceipt || isQueueWall.value || store.$ws.hasSent(message.record)) return
  const title = message.record.sender_names || '您有一条新消息'
  const html = await message.html().catch(() => undefined)
  notifyMessage({
    type: conversation ? 'info' : 'warning',
    title,
    text: message.preview,
    html,
    open(left) {
      if (conversation) {
        void store.dispatch('settings/changeSetting', {
          key: 'screenCompanionOptions',
          value: { conversationId: conversation },
        })
        // Who was writing in the side panel writes on, now in this chat.
        if (left instanceof HTMLTextAreaElement && left.closest('.screen-companion')) void nextTick(() => left.focus())
      } else if (event.url) openOwnPage(event.url)
    },
  })
  if (!conversation)
    void desktopNotify(title, {
      body: message.text,
      icon: systemIcon(),
      tag: 'msg',
      data: { url: event.url },
    })
}
