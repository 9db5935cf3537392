import type { Router } from 'vue-router'
import { getAIPageContext, runPageAction } from '@/components/chat/pageActions'
import { applyToEditorSelection, knownFilesAt, readEditorAIContext } from '@/components/editor/editorAI'
import { cleanMessage } from '@/core/html'
import { isNetworkPath } from '@/core/surroundings'
import { isRecord } from '../conversation/messages'
import { amapWeather, regeocode, resolveAIPosition } from './mapTools'
import { getAppCapabilities, navigateAppRoute } from './routeTools'
import { getPlatformConfig, getSystemContext } from './systemTools'
import { isToolName, type AIClientToolName } from './toolTable'

/** What a tool knows of the window that runs it. */
export interface ToolContext {
  router: Router
  conversationId: string
  /** Names the selection that an editor handed over. */
  editorContextId?: string
}
type Handler = (context: ToolContext, args: Record<string, unknown>) => unknown

const inHost =
  (tool: string, elsewhere = `${tool} 仅客户端可用`): Handler =>
  (_, args) => {
    if (!window.electronAPI) throw new Error(elsewhere)
    if ([args.path, args.file_path, args.cwd].some((path) => isNetworkPath(String(path ?? ''))))
      throw new Error('不能访问网络或设备路径')
    return window.electronAPI.runAIClientTool(tool, args)
  }

const aiClientTools: Record<AIClientToolName, Handler> = {
  get_app_capabilities: ({ router }) => getAppCapabilities(router),
  navigate_app_route: ({ router, conversationId }, args) => navigateAppRoute(router, conversationId, args),
  get_page_context: ({ router }) => getAIPageContext(router),
  async run_page_action({ router }, { action, payload, article }) {
    const action_result = await runPageAction(action, [payload, article].find(isRecord))
    return { action, action_result, verified_context: await getAIPageContext(router) }
  },
  get_editor_selection_context({ editorContextId }) {
    const { selectedText, selectedHtml } = readEditorAIContext(editorContextId)
    return { context_id: editorContextId, selected_text: selectedText, selected_html: selectedHtml }
  },
  apply_editor_selection_result({ editorContextId }, args) {
    const mode = args.mode === 'insert_after' ? 'insert_after' : 'replace'
    const { editorId, selectedHtml } = readEditorAIContext(editorContextId)
    const content = cleanMessage(String(args.content ?? ''), knownFilesAt(selectedHtml))
    applyToEditorSelection(editorContextId, content, mode)
    return { status: 'ok', mode, editor_id: editorId }
  },
  get_system_context: ({ conversationId }) => getSystemContext(conversationId),
  get_platform_config: getPlatformConfig,
  // The user wrote or approved every address that gets here. The host still asks for one that leads around this machine.
  read_url: (context, args) =>
    inHost('read_url', '当前客户端无法直接读取网页，请使用服务端读取')(context, { ...args, approved: true }),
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
