import { isOwnAIConversationId } from '@/components/chat/ownParty'
import type { DocumentName, TaskScope } from '@/components/chat/pageActions'
import { keepInWindow, readJson } from '@/core/storedJson'
import type { ChatMsg } from '../conversation/messages'
import type { CallState } from './calls'

/** What the other browser windows know of a task, and its own one after a reload. */
export interface KeptTask {
  conversation: string
  startedAt: number
  prompt: string
  promptId: string
  scope: Omit<TaskScope, 'document'>
  /** What it works on. */
  document?: DocumentName
  /** Those that aren't over. */
  calls: [msg: ChatMsg, state: CallState][]
}

const family = 'assistant-task '
/** In milliseconds. After that the assistant has long given up its question. */
const lifetime = 10 * 60_000

/** By conversation. The storage may be full or forbidden: then only the window that asked can go on. */
export function keepTask(task: KeptTask) {
  try {
    localStorage.setItem(family + task.conversation, JSON.stringify({ ...task, time: Date.now() }))
  } catch (error) {
    console.warn('[消息]', error)
  }
}

export function forgetTask(conversation: string) {
  try {
    localStorage.removeItem(family + conversation)
  } catch {
    // Nothing was kept.
  }
}

/** Those of this account. */
export function keptTasks(): KeptTask[] {
  try {
    const kept: KeptTask[] = []
    for (const name of Object.keys(localStorage).filter((one) => one.startsWith(family))) {
      const task = readJson<KeptTask & { time: number }>(() => localStorage.getItem(name))
      if (!task || Date.now() - task.time > lifetime) localStorage.removeItem(name)
      else if (isOwnAIConversationId(task.conversation)) kept.push(task)
    }
    return kept
  } catch {
    return []
  }
}

const reloadKey = 'assistant-asked'
/** The conversations in which this window had asked before it was loaded anew. */
export const askedBeforeReload = takeAsked()
function takeAsked(): string[] {
  const asked = readJson<string[]>(() => sessionStorage.getItem(reloadKey), [])
  // Windows opened from here begin with this storage.
  rememberAsked([])
  return asked
}
export function rememberAsked(conversations: string[]) {
  keepInWindow(reloadKey, conversations)
}

/** Runs once there is a task to go on with, kept before a reload or by another window. */
export function whenTaskIsKept(run: () => void) {
  if (keptTasks().length) run()
  else window.addEventListener('storage', () => whenTaskIsKept(run), { once: true })
}
