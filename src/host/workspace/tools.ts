import { aiToolBash } from './command'
import { aiToolLS, aiToolRead, aiToolWrite } from './files'
import type { ToolArguments } from './limits'
import { aiToolReadUrl } from './webPage'

const tools = new Map<unknown, (args: ToolArguments) => Promise<object>>([
  ['read_url', aiToolReadUrl],
  ['Bash', aiToolBash],
  ['Read', aiToolRead],
  ['Write', aiToolWrite],
  ['LS', aiToolLS],
])

/** Runs one of the assistant's tools. A call that needs approval must carry `approved`, and is then confirmed in the host's box. */
export async function runAIClientTool(name: unknown, args: unknown): Promise<object> {
  const tool = tools.get(name)
  if (!tool) throw new Error(`未知客户端工具：${String(name)}`)
  return tool(args && typeof args === 'object' ? (args as ToolArguments) : {})
}
