import { watch } from 'vue'
import { onConnectedAgain } from '@/core/connection'
import { store } from '@/store'
import { aiClientToolTable } from './toolTable'

const refreshInterval = 60_000
const availableTools = () =>
  Object.entries(aiClientToolTable)
    .filter(([, { desktopOnly }]) => !desktopOnly || window.electronAPI)
    .map(([name, { summary, risk }]) => ({ name, description: summary, risk }))

/** A failure needs no notice: the next refresh tells the back end again. */
const announce = (conversation_id: string, tools: object[]) =>
  void store.$ws.msgHandler({ conversation_id, tools }, 3002).catch(() => {})

/** Tells the back end which tools this page runs, for the conversations that `served` names. */
export function serveTools(served: () => string[]) {
  const refresh = () => served().forEach((id) => announce(id, availableTools()))
  watch(served, (now, before) => {
    for (const id of now) if (!before.includes(id)) announce(id, availableTools())
    for (const id of before) if (!now.includes(id)) announce(id, [])
  })
  setInterval(refresh, refreshInterval)
  // The back end may have let them go with the connection.
  onConnectedAgain(refresh)
}
