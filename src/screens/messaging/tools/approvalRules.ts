import { needsConfirm } from '@/components/chat/pageActions'
import { aiClientToolOf } from './toolTable'

// These are tests of text, made to decide whom to ask. The desktop host checks the real addresses and paths again.

export const defaultWorkspace = '~/rarezu'
const text = (value: unknown) => String(value ?? '')

function isPrivateHost(host: string) {
  if (!/^\d+(\.\d+){3}$/.test(host)) return host === '::1' || /^(fc|fd|fe80)/.test(host)
  const [first = 0, second = 0] = host.split('.').map(Number)
  return (
    [10, 127, 0].includes(first) ||
    (first === 172 && second >= 16 && second <= 31) ||
    (first === 192 && second === 168) ||
    (first === 169 && second === 254)
  )
}

/** Local and private addresses, and whatever isn't an address. */
export function isInternalUrl(url: string) {
  try {
    const { hostname } = new URL(/^https?:\/\//i.test(url) ? url : `https://${url}`)
    const host = hostname.toLowerCase().replace(/^\[|\]$/g, '')
    return host === 'localhost' || host.endsWith('.local') || isPrivateHost(host)
  } catch {
    return true
  }
}

const normalize = (path: string) => path.replaceAll('\\', '/').replace(/\/+$/, '')
const isAbsolute = (path: string) => /^(\/|~|[a-z]:[/\\])/i.test(path)
const climbs = (path: string) => path.split(/[/\\]+/).includes('..')

/** Whether a file tool reaches outside the workspace. Without the desktop host there is none. */
export function leavesWorkspace(tool: string, args: Record<string, unknown>, workspace?: string) {
  if (workspace === undefined) return true
  const roots = [defaultWorkspace, normalize(workspace)].filter(Boolean)
  const isInside = (path: string) => roots.some((root) => `${normalize(path)}/`.startsWith(`${root}/`))
  const isAcceptable = (value: unknown) => {
    const path = text(value).trim()
    return !climbs(path) && (isInside(path) || !isAbsolute(path))
  }
  const path = tool === 'LS' ? args.path : args.file_path || args.path
  return !isAcceptable(args.cwd) || !isAcceptable(path)
}

export function shouldConfirmAIClientTool(name: string, args: Record<string, unknown>) {
  if (name === 'run_page_action') return needsConfirm(args.action)
  const risk = aiClientToolOf(name)?.risk ?? 'safe'
  if (risk === 'url') return isInternalUrl(text(args.url))
  if (risk === 'workspace') return leavesWorkspace(name, args, window.electronAPI?.aiWorkspace)
  return risk !== 'safe'
}
