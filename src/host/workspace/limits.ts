const AI_TOOL_MAX_OUTPUT = 12_000
export const AI_TOOL_MAX_BUFFER = 1024 * 1024
export const AI_TOOL_DEFAULT_TIMEOUT = 30_000
export const AI_TOOL_MAX_TIMEOUT = 120_000
export const AI_TOOL_MAX_URL_BYTES = 2 * 1024 * 1024
export const AI_TOOL_MAX_URL_REDIRECTS = 5

/** What the assistant sends with a call. Nothing in it has been checked. */
export type ToolArguments = Record<string, unknown>

/** A wished number: the usual one when there is none that makes sense, never more than the most. */
export function aiToolLimit(value: unknown, usual: number, most: number): number {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  if (typeof number !== 'number' || !Number.isFinite(number) || number <= 0) return usual
  return Math.min(Math.trunc(number), most)
}

export function aiToolTruncate(text = ''): { text: string; truncated: boolean } {
  if (text.length <= AI_TOOL_MAX_OUTPUT) return { text, truncated: false }
  return { text: `${text.slice(0, AI_TOOL_MAX_OUTPUT)}\n[输出已截断]`, truncated: true }
}

/** The text of an argument; a record is none, and would be written as "[object Object]". */
export function aiToolText(value: unknown): string {
  if (value === undefined || value === null) return ''
  if (typeof value === 'object') throw new Error('参数必须是文本')
  return String(value)
}
