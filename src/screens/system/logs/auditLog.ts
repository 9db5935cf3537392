import { PartyKind } from '@/api/codes/system'
import { createTimeSlicer } from '@/core/tools'

export interface AuditClientTally {
  label: string
  icon: string
  /** Requests. */
  pv: number
  /** Distinct users. */
  uv: number
  /** Distinct users by client channel, for the customer apps only. */
  channel?: Record<string, number>
}

interface AuditRecord {
  keys?: { source?: unknown; uid?: unknown; channel?: number }
  path?: unknown
}

/** The kind of client (`keys.source`) of each tally but the last. */
const sources: unknown[] = [PartyKind.member, PartyKind.merchant, PartyKind.rider, PartyKind.platform, PartyKind.agent]
const customers = 0
const others = sources.length

export const freshTallies = (): AuditClientTally[] =>
  [
    { label: '用户端', icon: 'member', channel: {} },
    { label: '商户端', icon: 'merchant' },
    { label: '配送端', icon: 'delivery' },
    { label: '管理端', icon: 'computer' },
    { label: '代理端', icon: 'agent' },
    { label: '回调/其它', icon: 'link' },
  ].map((tally) => ({ ...tally, pv: 0, uv: 0 }))

export const isLogFile = (file: string) => /^(api|err)\.\d+\.log$/.test(file)

/** The request log whose name sorts last as text, else the first file. */
export const firstToOpen = (files: string[]): string | undefined =>
  files
    .filter((file) => file.startsWith('api.'))
    .sort((a, b) => a.localeCompare(b))
    .at(-1) ?? files[0]

function parse(line: string): AuditRecord | undefined {
  try {
    return (JSON.parse(line) as AuditRecord | null) ?? {}
  } catch {
    return undefined
  }
}

function classOf({ keys, path }: AuditRecord) {
  if (keys) return sources.includes(keys.source) ? sources.indexOf(keys.source) : others
  return typeof path === 'string' && path !== '/api/config/getConfig' && path.includes('/api/') ? customers : others
}

const linesPerStep = 500

/** Counts in slices, so that a long file doesn't freeze the page. */
export async function countRequests(lines: string[]): Promise<AuditClientTally[]> {
  const tallies = freshTallies()
  const seenUsers = tallies.map(() => new Set<unknown>())
  const yieldToPage = createTimeSlicer()
  for (const [index, line] of lines.entries()) {
    if (index % linesPerStep === 0) await yieldToPage()
    const record = parse(line)
    if (!record) continue
    const client = classOf(record)
    const tally = tallies[client]!
    tally.pv++
    const { uid, channel } = record.keys ?? {}
    if (!uid || client === others || seenUsers[client]!.has(uid)) continue
    seenUsers[client]!.add(uid)
    tally.uv++
    if (tally.channel && channel) tally.channel[channel] = (tally.channel[channel] ?? 0) + 1
  }
  return tallies
}
