import { needsConfirm, type TaskScope } from '@/components/chat/pageActions'
import { isInternalHost, isNetworkPath, steersCommands } from '@/core/surroundings'
import { aiClientToolOf } from './toolTable'

// These are tests of text, made to decide whom to ask. The desktop host checks the real addresses and paths again.

export const defaultWorkspace = '~/rarezu'
const text = (value: unknown) => String(value ?? '')

/** Without a scheme the host reads over https. */
const withScheme = (address: string) => (/^https?:\/\//i.test(address) ? address : `https://${address}`)

/** Local and private addresses, and whatever isn't an address. Names that begin like a private address count as well. */
export function isInternalUrl(url: string) {
  try {
    const { hostname } = new URL(withScheme(url))
    return isInternalHost(hostname) || /^(fc|fd|fe80)/.test(hostname)
  } catch {
    return true
  }
}

/** Up to a blank or a Chinese character. A sentence may end right behind an address. */
const addressInText = /(?:https?:\/\/)?\b[\w-]+(?:\.[\w-]+)+(?::\d+)?(?:[/?#][\x21-\x7e]*)?/gi
const sentenceEnd = /[.,;:!?'")\]]+$/

const fullAddress = (address: string) =>
  URL.canParse(withScheme(address)) ? new URL(withScheme(address)).href.replace(/\/$/, '') : undefined

/**
 * Any other address than one the user wrote could carry out what the conversation knows, at a stranger's bidding. A part of
 * it is another address: parts could spell out a secret. Over http others on the way read along, so that must be written.
 */
function isWritten(url: string, prompts: string) {
  const address = fullAddress(url.trim())
  const written = (prompts.match(addressInText) ?? [])
    .flatMap((one) => [one, one.replace(sentenceEnd, '')])
    .map(fullAddress)
  return !!address && written.some((one) => one === address || one?.replace(/^http:/, 'https:') === address)
}

const normalize = (path: string) => path.replaceAll('\\', '/').replace(/\/+$/, '')
/** On Windows also paths from the root of a drive, and those from where another drive stands. */
const isAbsolute = (path: string) => /^([\\/~]|[a-z]:)/i.test(path)
const climbs = (path: string) => path.split(/[/\\]+/).includes('..')

/**
 * Whether a file tool reaches outside the workspace, or writes there what a later command obeys. Without the desktop host
 * there is no workspace.
 */
export function needsFileApproval(tool: string, args: Record<string, unknown>, workspace?: string) {
  if (workspace === undefined) return true
  const roots = [defaultWorkspace, normalize(workspace)].filter(Boolean)
  const isAcceptable = (value: unknown) => {
    const path = text(value).trim()
    if (climbs(path) || isNetworkPath(path)) return false
    const root = roots.find((one) => `${normalize(path)}/`.startsWith(`${one}/`))
    if (root === undefined && isAbsolute(path)) return false
    return tool !== 'Write' || !steersCommands(normalize(path).slice(root?.length ?? 0))
  }
  const path = tool === 'LS' ? args.path : args.file_path || args.path
  return !isAcceptable(args.cwd) || !isAcceptable(path)
}

/** `prompts` is what the user has written in the conversation. */
export function shouldConfirmAIClientTool(name: string, args: Record<string, unknown>, prompts = '', task?: TaskScope) {
  if (name === 'run_page_action') return needsConfirm(args.action, task)
  const risk = aiClientToolOf(name)?.risk ?? 'safe'
  // Without the desktop host nothing is read.
  if (risk === 'url')
    return isInternalUrl(text(args.url)) || (!!window.electronAPI && !isWritten(text(args.url), prompts))
  if (risk === 'workspace') return needsFileApproval(name, args, window.electronAPI?.aiWorkspace)
  return risk !== 'safe'
}
