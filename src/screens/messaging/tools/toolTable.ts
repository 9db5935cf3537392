/** When a call needs the user's approval: never, for an internal address, outside the workspace, or always. */
export type AIToolRisk = 'safe' | 'url' | 'workspace' | 'always'

export interface AIClientTool {
  risk: AIToolRisk
  /** What it does, as a verb phrase that reads well after "正在" and "已". */
  summary: string
  icon: string
  /** The first of these arguments that a call has is named in its line. */
  shows?: string[]
  desktopOnly?: boolean
}

const tools = {
  get_app_capabilities: { risk: 'safe', summary: '查看可用页面', icon: 'app' },
  navigate_app_route: { risk: 'safe', summary: '打开页面', icon: 'link' },
  get_page_context: { risk: 'safe', summary: '读取当前页面', icon: 'eye-open' },
  // The action decides, not this risk.
  run_page_action: { risk: 'always', summary: '执行页面操作', icon: 'edit', shows: ['action'] },
  get_editor_selection_context: { risk: 'safe', summary: '读取选中内容', icon: 'form-input' },
  apply_editor_selection_result: { risk: 'safe', summary: '写回编辑器', icon: 'edit' },
  get_system_context: { risk: 'safe', summary: '读取系统环境', icon: 'computer' },
  get_platform_config: { risk: 'safe', summary: '读取平台信息', icon: 'setting' },
  read_url: { risk: 'url', summary: '读取网页', icon: 'h5', shows: ['url'], desktopOnly: true },
  amap_regeocode: { risk: 'safe', summary: '解析位置', icon: 'b-location' },
  amap_weather: { risk: 'safe', summary: '查询天气', icon: 'light', shows: ['city'] },
  // The desktop host runs no command without approval.
  Bash: { risk: 'always', summary: '运行命令', icon: 'developer', shows: ['command'], desktopOnly: true },
  Read: { risk: 'workspace', summary: '读取文件', icon: 'b-article', shows: ['file_path', 'path'], desktopOnly: true },
  Write: { risk: 'workspace', summary: '写入文件', icon: 'edit', shows: ['file_path', 'path'], desktopOnly: true },
  LS: { risk: 'workspace', summary: '查看目录', icon: 'b-folder', shows: ['path'], desktopOnly: true },
} satisfies Record<string, AIClientTool>

export type AIClientToolName = keyof typeof tools
export const aiClientToolTable: Record<AIClientToolName, AIClientTool> = tools

/** Own entries only: the name comes from outside. */
export const isToolName = (name: string): name is AIClientToolName => Object.hasOwn(tools, name)
export const aiClientToolOf = (name: string) => (isToolName(name) ? aiClientToolTable[name] : undefined)
