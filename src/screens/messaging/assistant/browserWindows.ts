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

/** By workplace and conversation, whether this window answers the assistant. */
const leading = shallowReactive(new Map<string, boolean>())
const keyOf = (conversation: string, workplace: string) => `${workplace} ${normalizeConversationId(conversation)}`
export const leads = (conversation: string, workplace: string) =>
  leading.get(keyOf(conversation, workplace)) ?? !navigator.locks

// Pages opened over plain http have no locks: there the window that asked tells the others, and none takes over.
const askers = 'BroadcastChannel' in globalThis ? new BroadcastChannel('assistant-askers') : undefined
askers?.addEventListener('message', ({ data }: MessageEvent<string>) => navigator.locks || leading.set(data, false))

/** By the same key, this window's latest request for the lock. An earlier one may still be granted, or end. */
const requests = new Map<string, symbol>()

function stand(key: string, steal: boolean) {
  const request = Symbol(key)
  requests.set(key, request)
  const isLatest = () => requests.get(key) === request
  const lead = () => {
    if (!isLatest()) return
    leading.set(key, true)
    return new Promise<never>(() => {})
  }
  navigator.locks.request(`assistant-${key}`, { steal }, lead).catch(() => {
    if (!isLatest()) return
    // Another window has asked since.
    leading.set(key, false)
    stand(key, false)
  })
}

/** The window that asked last in a shop or area leads there. When it is gone, another one of that place takes over. */
export function standToLead(conversation: string, workplace: string, hasAsked = false) {
  const key = keyOf(conversation, workplace)
  if (leading.get(key) || (!hasAsked && leading.has(key))) return
  if (navigator.locks) {
    leading.set(key, false)
    stand(key, hasAsked)
  } else if (hasAsked) {
    leading.set(key, true)
    askers?.postMessage(key)
  }
}
