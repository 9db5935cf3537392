import { onConnectedAgain } from '@/core/connection'
import { store } from '@/store'
import { aiClientToolTable } from './toolTable'

const refreshInterval = 60_000
/** How many windows show each conversation. */
const windowCounts = new Map<string, number>()

export const windowCount = (id: string) => windowCounts.get(id) ?? 0

const availableTools = () =>
  Object.entries(aiClientToolTable)
    .filter(([, { desktopOnly }]) => !desktopOnly || window.electronAPI)
    .map(([name, { summary, risk }]) => ({ name, description: summary, risk }))

/** A failure needs no notice: the next refresh tells the back end again. */
const announce = (conversation_id: string, tools: object[]) =>
  void store.$ws.msgHandler({ conversation_id, tools }, 3002).catch(() => {})

/** Tells the back end which tools this page runs for a conversation, until the returned function is called. */
export function registerAIClientTools(id: string) {
  const refresh = () => announce(id, availableTools())
  const timer = setInterval(refresh, refreshInterval)
  // The back end may have let them go with the connection.
  const stopListening = onConnectedAgain(refresh)
  windowCounts.set(id, (windowCounts.get(id) ?? 0) + 1)
  refresh()
  return () => {
    clearInterval(timer)
    stopListening()
    windowCounts.set(id, windowCounts.get(id)! - 1)
    if (!windowCounts.get(id)) announce(id, [])
  }
}
