import { isAIClientToolMsg, isAIConfirmMsg, isRecord, type ChatMsg } from '../conversation/messages'

/** How a call ended, in the words of its line. */
export const ToolStatus = {
  done: '已完成',
  failed: '执行失败',
  denied: '已拒绝',
  unsent: '回传失败',
  /** The assistant was stopped, or went on, before the user answered. */
  cancelled: '已取消',
  /** From the history, or from a time before this page. */
  past: '此前请求',
} as const

export type CallState =
  /** It waits for the user's yes. */
  | 'asks'
  /** It runs as soon as the user is where it needs him; the latter with his yes. */
  | 'free'
  | 'allowed'
  | 'runs'
  /** Another browser window runs it. */
  | 'elsewhere'
  /** How a confirmation was answered. */
  | 'approved'
  | 'denied'
  | (typeof ToolStatus)[keyof typeof ToolStatus]

const openStates: CallState[] = ['asks', 'free', 'allowed']
const runningStates: CallState[] = ['runs', 'elsewhere']
export const isOpen = (state: CallState) => openStates.includes(state)
export const isOver = (state: CallState) => !isOpen(state) && !runningStates.includes(state)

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

/** Run while the user talks to a customer, it would take that chat or its screen away from him. */
export const opensPage = (msg: ChatMsg) =>
  msg.content?.tool === 'navigate_app_route' ||
  (msg.content?.tool === 'run_page_action' && /\.open/.test(String(toolArguments(msg).action)))
