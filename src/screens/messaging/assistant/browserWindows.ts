import { shallowRef, triggerRef } from 'vue'
import { normalizeConversationId } from '@/components/chat/chatIds'
import { isOwnAIConversationId } from '@/components/chat/ownParty'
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
/** Another account may be signed in there. */
export const hearOtherWindows = (listener: (news: News) => void) =>
  channel?.addEventListener('message', ({ data }: MessageEvent<News>) => {
    if (isOwnAIConversationId(data.conversation)) listener(data)
  })

/** A place where one window answers the assistant. Without a workplace it is for calls that belong to none. */
export type Post = [conversation: string, workplace: string]

const duties = shallowRef(new Map<string, Duty>())
const keyOf = ([conversation, workplace]: Post) => `${workplace} ${normalizeConversationId(conversation)}`
export const leads = (...post: Post) => !!duties.value.get(keyOf(post))?.held

const claim = (key: string, takes: boolean) =>
  duties.value.set(
    key,
    claimDuty(`assistant-${key}`, thisComputer(), () => triggerRef(duties), takes),
  )

/** The window that asked last leads. */
export function take(...post: Post) {
  const key = keyOf(post)
  const duty = duties.value.get(key)
  if (duty) duty.take()
  else claim(key, true)
}

/** When the window that leads is gone, the next one that stands there takes over. In `lasting` conversations nobody leaves. */
export function standAt(posts: Post[], lasting: string[]) {
  const wanted = new Set(posts.map(keyOf))
  const kept = lasting.map((conversation) => keyOf([conversation, '']))
  for (const [key, duty] of duties.value) {
    if (wanted.has(key) || kept.some((one) => key.endsWith(one))) continue
    duty.leave()
    duties.value.delete(key)
  }
  for (const key of wanted) if (!duties.value.has(key)) claim(key, false)
  triggerRef(duties)
}
