/*
 * Carries out the tools that the assistant calls on the client. `runClientTool` looks the name up
 * in one table and hands the handler the task's context along with the raw arguments. Handlers
 * either work on the page and its editor, ask the map and system helpers, or pass the call on to
 * the desktop host. A failure reaches the caller as a thrown error.
 */
import type { Router } from 'vue-router'
import { getAIPageContext, runPageAction, shownDocument, type TaskScope } from '@/components/chat/pageActions'
import {
  applyToEditorSelection,
  changedSelection,
  knownFilesAt,
  readEditorAIContext,
} from '@/components/editor/editorAI'
import { cleanMessage } from '@/core/html'
import { isNetworkPath } from '@/core/surroundings'
import { isRecord } from '../conversation/messages'
import { amapWeather, regeocode, resolveAIPosition } from './mapTools'
import { getAppCapabilities, navigateAppRoute } from './routeTools'
import { getPlatformConfig, getSystemContext } from './systemTools'
import { isToolName, type AIClientToolName } from './toolTable'

/** What a tool knows of the task that calls it. */
export interface ToolContext {
  router: Router
  conversationId: string
  task: TaskScope
}
type Handler = (context: ToolContext, args: Record<string, unknown>) => unknown

/**
 * Builds a handler that hands the call to the desktop host. In a plain browser it throws
 * `elsewhere` instead.
 */
const inHost =
  (tool: string, elsewhere = `${tool} 仅客户端可用`): Handler =>
  (_, args) => {
    if (!window.electronAPI) throw new Error(elsewhere)
    // Refused here whatever was approved before. Missing paths become empty text for the test.
    if ([args.path, args.file_path, args.cwd].some((path) => isNetworkPath(String(path ?? ''))))
      throw new Error('不能访问网络或设备路径')
    return window.electronAPI.runAIClientTool(tool, args)
  }

/** While its user looks at something else, perhaps in the same editor, a document takes the text as its draft. */
async function applyToDraft(task: TaskScope, selectedHtml: string, content: string) {
  const { editor } = (await runPageAction('article.get_context', {}, task)) as { editor: { content_html: string } }
  // Exactly two pieces mean that the passage occurs once: `a<b>x</b>c` split at `<b>x</b>` gives
  // `a` and `c`. One piece means it has changed or gone, three that its place is ambiguous, and
  // both throw.
  const [before, after, ...others] = editor.content_html.split(selectedHtml)
  if (after === undefined || others.length) throw new Error(changedSelection)
  await runPageAction('article.fill_draft', { content: before + content + after }, task)
}

const aiClientTools: Record<AIClientToolName, Handler> = {
  get_app_capabilities: ({ router }) => getAppCapabilities(router),
  navigate_app_route: navigateAppRoute,
  get_page_context: ({ router, task }) => getAIPageContext(router, task),
  async run_page_action({ router, task }, { action, payload, article }) {
    const action_result = await runPageAction(action, [payload, article].find(isRecord), task)
    // Read after the action, so that the answer shows the page as the action left it.
    return { action, action_result, verified_context: await getAIPageContext(router, task) }
  },
  get_editor_selection_context({ task: { selection } }) {
    const { selectedText, selectedHtml } = readEditorAIContext(selection)
    return { context_id: selection, selected_text: selectedText, selected_html: selectedHtml }
  },
  async apply_editor_selection_result({ task }, args) {
    const mode = args.mode === 'insert_after' ? 'insert_after' : 'replace'
    const { editorId, selectedHtml } = readEditorAIContext(task.selection)
    const content = cleanMessage(String(args.content ?? ''), knownFilesAt(selectedHtml)).trim()
    // Tested after cleaning, so text of which cleaning leaves nothing can't wipe out the
    // selection.
    if (!content) throw new Error('缺少要写回编辑器的内容')
    // The live editor is used only while the task's document is on screen, or if the task has no
    // document with actions. The draft route always replaces the passage, so `insert_after` passes
    // the selection followed by the new content.
    if (!task.document?.actions || task.document === shownDocument())
      applyToEditorSelection(task.selection, content, mode)
    else await applyToDraft(task, selectedHtml, mode === 'replace' ? content : selectedHtml + content)
    return { status: 'ok', mode, editor_id: editorId }
  },
  get_system_context: ({ conversationId }) => getSystemContext(conversationId),
  get_platform_config: getPlatformConfig,
  read_url: inHost('read_url', '当前客户端无法直接读取网页，请使用服务端读取'),
  amap_regeocode: (_, args) => regeocode(resolveAIPosition(args)),
  amap_weather: (_, args) => amapWeather(args),
  Bash: inHost('Bash'),
  Read: inHost('Read'),
  Write: inHost('Write'),
  LS: inHost('LS'),
}

/** Runs a tool without asking: approval is the caller's business. */
export async function runClientTool(name: string, context: ToolContext, args: Record<string, unknown>) {
  if (!isToolName(name)) throw new Error(`未知客户端工具：${name}`)
  return aiClientTools[name](context, args)
}
