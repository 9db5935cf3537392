import { reactive } from 'vue'
import { normalizeConversationId } from '@/components/chat/chatIds'
import { store } from '@/store'

// Kept for the page, by account and shop or area: a window that goes away takes nothing along.

const workplace = () => {
  const { app, admin, agent, merchant } = store.state
  return [app.source, admin.id, agent.areaId, merchant.merchantId].join('/')
}

const drafts = reactive(new Map<string, string>())

/** What was typed for a conversation and not sent. An operator who writes for another party has drafts of its own. */
export function draftOf(conversationId: string, writesFor = '') {
  const key = [workplace(), writesFor, normalizeConversationId(conversationId)].join('/')
  return {
    get: () => drafts.get(key) ?? '',
    set: (text: string) => void (text ? drafts.set(key, text) : drafts.delete(key)),
  }
}

const centerConversations = new Map<string, string>()
export const lastCenterConversation = () => centerConversations.get(workplace()) ?? ''
export const keepCenterConversation = (id: string) => void centerConversations.set(workplace(), id)
