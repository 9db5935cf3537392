import { shallowRef, triggerRef } from 'vue'
import { normalizeConversationId } from '@/components/chat/chatIds'
import { thisComputer } from '@/core/computer'
import { claimDuty, type Duty } from '@/core/duty'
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

/** By workplace and conversation: the duty to answer the assistant there. */
const duties = shallowRef(new Map<string, Duty>())
const keyOf = (conversation: string, workplace: string) => `${workplace} ${normalizeConversationId(conversation)}`
export const leads = (conversation: string, workplace: string) =>
  !!duties.value.get(keyOf(conversation, workplace))?.held

/** The window that asked last in a shop or area leads there. When it is gone, another one of that place takes over. */
export function standToLead(conversation: string, workplace: string, hasAsked = false) {
  const key = keyOf(conversation, workplace)
  const duty = duties.value.get(key)
  if (hasAsked) duty?.take()
  if (!duty)
    duties.value.set(
      key,
      claimDuty(`assistant-${key}`, thisComputer(), () => triggerRef(duties), hasAsked),
    )
}
