/*
 * Turns a tool request into the text and icon name a person sees. The display summary comes first,
 * and the status line wraps it in wording picked by the request's status. The argument listing
 * stands apart and is never shortened, while the summary's detail is cut.
 */
import { visibleText } from '@/core/visibleText'
import { aiClientToolOf } from '../tools/toolTable'
import type { ChatMsg } from '../conversation/messages'
import { toolArguments, ToolStatus } from './calls'

const longestDetail = 60

/** What a person calls the pages' actions. */
const actionSummaries = new Map<unknown, string>([
  ['article.open_create', '新建文档'],
  ['article.get_context', '读取文档'],
  ['article.set_fields', '修改文档信息'],
  ['article.fill_draft', '写入文档草稿'],
  ['article.submit', '保存文档'],
])

/**
 * A known action gives the whole summary, and the argument listing then leaves out its action
 * line. An unknown action gives undefined, so that line stays.
 */
const actionSummary = ({ content }: ChatMsg) =>
  content?.tool === 'run_page_action' ? actionSummaries.get(content.arguments?.action) : undefined

/** What a request does, in the console's own words: the frame's summary could say anything about a command. */
export function getAIClientToolDisplaySummary(request: ChatMsg) {
  const name = request.content?.tool ?? ''
  const tool = aiClientToolOf(name)
  if (!tool) return request.content?.summary || `调用工具 ${name}`
  const action = actionSummary(request)
  if (action) return action
  const args = toolArguments(request)
  // The first truthy field in the tool's order wins. Blanks are made visible before the length is
  // checked, so 99 line breaks count as the four characters ⏎×99 and can't push what follows past
  // the cut.
  const detail = visibleText(String(tool.shows?.map((field) => args[field]).find(Boolean) ?? ''))
  if (!detail) return tool.summary
  return `${tool.summary}（${detail.length > longestDetail ? `${detail.slice(0, longestDetail)}…` : detail}）`
}

const statusTexts: Record<string, (summary: string) => string> = {
  [ToolStatus.done]: (summary) => `已${summary}`,
  [ToolStatus.failed]: (summary) => `${summary}失败`,
  [ToolStatus.unsent]: (summary) => `${summary}回传失败`,
  [ToolStatus.denied]: (summary) => `${summary}已拒绝`,
  [ToolStatus.cancelled]: (summary) => `${summary}已取消`,
  [ToolStatus.past]: (summary) => summary,
}

export function getAIClientToolText(request: ChatMsg, count = 1, awaitsApproval = false) {
  const summary = getAIClientToolDisplaySummary(request)
  // A missing status finds no entry, so the request reads as waiting for approval or still
  // running.
  const text =
    statusTexts[request.client_tool_status ?? '']?.(summary) ?? `${awaitsApproval ? '等待确认：' : '正在'}${summary}`
  return count > 1 ? `${text}（${count}次）` : text
}

export function getAIClientToolIconClass({ client_tool_status: status, content }: ChatMsg) {
  if (!status) return 'refresh'
  if (status === ToolStatus.failed || status === ToolStatus.unsent) return 'alert'
  if (status === ToolStatus.denied || status === ToolStatus.cancelled) return 'close'
  // Done and past requests get here and take their tool's own icon.
  return aiClientToolOf(content?.tool ?? '')?.icon ?? 'done'
}

/** The arguments whole, a line each, for the user to judge. */
export const formatAIControlArguments = (request: ChatMsg) =>
  Object.entries(toolArguments(request))
    .filter(([name]) => name !== 'action' || !actionSummary(request))
    .map(([name, value]) => `${name}: ${typeof value === 'string' ? value : JSON.stringify(value, null, 2)}`)
    .map(visibleText)
    .join('\n')
