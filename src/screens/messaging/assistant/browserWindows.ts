import { shallowReactive } from 'vue'
import { normalizeConversationId } from '@/components/chat/chatIds'
import type { ChatMsg } from '../conversation/messages'
import type { CallState } from './calls'

/** Every browser window that knows a conversation receives its calls, but only one of them may answer. */
export type News =
  | { conversation: string; msg: ChatMsg; state: CallState }
  /** The user has answered in a window that doesn't lead. */
  | { conversation: string; msg: ChatMsg; isAllowed: boolean }

const channel = 'BroadcastChannel' in globalThis ? new BroadcastChannel('assistant-calls') : undefined
export const tellOtherWindows = (news: News) => channel?.postMessage(news)
export const hearOtherWindows = (listener: (news: News) => void) =>
  channel?.addEventListener('message', ({ data }: MessageEvent<News>) => listener(data))

/** By conversation, whether this window answers the assistant. */
const leading = shallowReactive(new Map<string, boolean>())
export const leads = (id: string) => leading.get(normalizeConversationId(id)) ?? !navigator.locks

// Pages opened over plain http have no locks: there the window that asked tells the others, and none takes over.
const askers = 'BroadcastChannel' in globalThis ? new BroadcastChannel('assistant-askers') : undefined
askers?.addEventListener('message', ({ data }: MessageEvent<string>) => navigator.locks || leading.set(data, false))

function stand(id: string, steal: boolean) {
  const lead = () => {
    leading.set(id, true)
    return new Promise<never>(() => {})
  }
  navigator.locks.request(`assistant-${id}`, { steal }, lead).catch(() => {
    // Another window has asked since.
    leading.set(id, false)
    stand(id, false)
  })
}

/** The window that asked last leads. When it is gone, another takes over. */
export function standToLead(conversationId: string, hasAsked = false) {
  const id = normalizeConversationId(conversationId)
  if (leading.get(id) || (!hasAsked && leading.has(id))) return
  if (navigator.locks) {
    leading.set(id, false)
    stand(id, hasAsked)
  } else if (hasAsked) {
    leading.set(id, true)
    askers?.postMessage(id)
  }
}
