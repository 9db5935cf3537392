import { shallowReactive } from 'vue'
import { normalizeConversationId } from '@/components/chat/chatIds'
import { notifyError } from '@/core/notice'
import { store } from '@/store'
import { shouldConfirmAIClientTool } from '../tools/approvalRules'
import { runClientTool, type ToolContext } from '../tools/clientTools'
import { describe, logEvent } from '../tools/log'
import { isAIClientToolMsg, isAIConfirmMsg, isRecord, type ChatMsg } from '../conversation/messages'
import { joinOtherTabs } from './otherTabs'

// All of this is kept once for the page. Two windows may show one conversation, and a window may be closed and opened
// again: neither may run a request a second time.

export const ToolStatus = {
  done: '已完成',
  failed: '执行失败',
  denied: '已拒绝',
  unsent: '回传失败',
  /** The assistant was stopped before the user answered. */
  cancelled: '已取消',
  /** From the history, or from a time when no window showed the conversation, or running in another tab. */
  past: '此前请求',
} as const

/** The requests that the user has yet to answer, with their conversations. Only live frames get here. */
const waiting = shallowReactive(new Map<string, string>())
/** The requests that were run or answered, with their status once it is known. */
const aiHandledControlFrames = shallowReactive(new Map<string, string | undefined>())
const aiStoppedConversations = new Set<string>()
const otherTabs = joinOtherTabs((key, status) => settle(key, status ?? ToolStatus.past))

/** What the user has written to the assistant since the page was opened, by conversation. */
const prompts = new Map<string, string>()
const promptsOf = (id: string) => prompts.get(normalizeConversationId(id)) ?? ''

/** The editor selection that the last prompt was about. The user may hand over the next one during the reply. */
const promptedSelections = new Map<string, string | undefined>()
export const promptedSelection = (id: string) => promptedSelections.get(normalizeConversationId(id))

/** By message: one that is sent again is still about its own selection. */
const selectionsOfMsgs = new Map<string, string | undefined>()

export function notePrompt(id: string, text: string, msgId: string, editorContextId?: string) {
  if (!selectionsOfMsgs.has(msgId)) selectionsOfMsgs.set(msgId, editorContextId)
  prompts.set(normalizeConversationId(id), `${promptsOf(id)}\n${text}`)
  promptedSelections.set(normalizeConversationId(id), selectionsOfMsgs.get(msgId))
  otherTabs.tellPrompt(normalizeConversationId(id))
}
export const markAIProcessingStopped = (id: string) => aiStoppedConversations.add(normalizeConversationId(id))
export const clearAIProcessingStopped = (id: string) => aiStoppedConversations.delete(normalizeConversationId(id))
export const isAIProcessingStopped = (id: string) => aiStoppedConversations.has(normalizeConversationId(id))

/** Empty for a frame that can't be answered. */
export function requestKey(msg: ChatMsg) {
  if (isAIClientToolMsg(msg) && msg.content?.call_id) return `call:${msg.content.call_id}`
  return isAIConfirmMsg(msg) && msg.content?.confirm_id ? `confirm:${msg.content.confirm_id}` : ''
}

/** The arguments of a call. `approved` is the user's word, so a frame can't bring it. */
export function toolArguments({ content }: ChatMsg): Record<string, unknown> {
  const args = isRecord(content?.arguments) ? { ...content.arguments } : {}
  delete args.approved
  return args
}

const needsApproval = (msg: ChatMsg, conversationId: string) =>
  isAIConfirmMsg(msg) ||
  shouldConfirmAIClientTool(msg.content?.tool ?? '', toolArguments(msg), promptsOf(conversationId))

export const isAwaitingApproval = (msg: ChatMsg) => waiting.has(requestKey(msg))

/** Lets a live request wait for the user, if it needs approval. */
export function noteRequest(conversationId: string, msg: ChatMsg) {
  const key = requestKey(msg)
  if (key && !aiHandledControlFrames.has(key) && needsApproval(msg, conversationId))
    waiting.set(key, normalizeConversationId(conversationId))
}

export const hasOpenRequest = (conversationId: string) =>
  [...waiting.values()].includes(normalizeConversationId(conversationId))

/** Once the assistant was stopped, its open requests can't be approved any more. */
export function cancelWaitingRequests(conversationId: string) {
  for (const [key, id] of waiting) if (id === normalizeConversationId(conversationId)) settle(key, ToolStatus.cancelled)
}

function settle(key: string, status?: string) {
  waiting.delete(key)
  aiHandledControlFrames.set(key, status)
}

function finish(key: string, status: string) {
  settle(key, status)
  otherTabs.tellStatus(key, status)
}

/** A request with the status that the page knows of it; any other message as it is. */
export function withControlStatus(msg: ChatMsg): ChatMsg {
  if (!msg.ai_control_frame || isAwaitingApproval(msg)) return msg
  const key = requestKey(msg)
  const status = aiHandledControlFrames.get(key)
  if (isAIConfirmMsg(msg)) return { ...msg, confirm_status: status }
  return { ...msg, client_tool_status: aiHandledControlFrames.has(key) ? status : ToolStatus.past }
}

const isOpenCall = (msg: ChatMsg) =>
  isAIClientToolMsg(msg) && !!requestKey(msg) && !aiHandledControlFrames.has(requestKey(msg))

const claim = (msg: ChatMsg, conversationId: string) =>
  otherTabs.claim(requestKey(msg), normalizeConversationId(conversationId))

async function sendResult(msg: ChatMsg, conversation_id: string, outcome: object, status: string) {
  const { call_id, tool } = msg.content ?? {}
  try {
    await store.$ws.msgHandler({ call_id, tool, conversation_id, ...outcome }, 3003)
    finish(requestKey(msg), status)
  } catch {
    finish(requestKey(msg), ToolStatus.unsent)
  }
}

/** Runs a call at most once, and one that needs approval only with it. */
export async function executeAIClientTool(msg: ChatMsg, context: ToolContext, approved = false) {
  if (!isOpenCall(msg) || (!approved && (isAwaitingApproval(msg) || needsApproval(msg, context.conversationId)))) return
  settle(requestKey(msg))
  if (!(await claim(msg, context.conversationId))) return
  const { tool = '', call_id } = msg.content ?? {}
  const call = { tool, call_id, conversation_id: context.conversationId }
  const startedAt = Date.now()
  logEvent('client_tool_start', call)
  let result: unknown = null
  let error = ''
  try {
    result = (await runClientTool(tool, context, { ...toolArguments(msg), ...(approved && { approved }) })) ?? null
  } catch (failure) {
    error = describe(failure) || ToolStatus.failed
  }
  logEvent('client_tool_end', {
    ...call,
    duration_ms: Date.now() - startedAt,
    status: error ? 'error' : 'success',
    error,
  })
  await sendResult(msg, context.conversationId, { result, error }, error ? ToolStatus.failed : ToolStatus.done)
}

export async function denyAIClientTool(msg: ChatMsg, conversationId: string) {
  if (!isOpenCall(msg)) return
  settle(requestKey(msg), ToolStatus.denied)
  if (!(await claim(msg, conversationId))) return
  await sendResult(msg, conversationId, { result: null, error: '用户拒绝执行客户端工具' }, ToolStatus.denied)
}

export async function sendAIConfirm(msg: ChatMsg, conversation_id: string, approved: boolean) {
  if (!isAIConfirmMsg(msg) || !isAwaitingApproval(msg)) return
  const key = requestKey(msg)
  settle(key)
  try {
    const { confirm_id, arguments: args } = msg.content ?? {}
    await store.$ws.msgHandler({ confirm_id, conversation_id, approved, arguments: args ?? {} }, 3004)
    finish(key, approved ? 'approved' : 'denied')
  } catch (error) {
    notifyError(describe(error))
    aiHandledControlFrames.delete(key)
    if (!isAIProcessingStopped(conversation_id)) noteRequest(conversation_id, msg)
  }
}
