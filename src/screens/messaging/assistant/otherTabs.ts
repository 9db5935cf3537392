/** A prompt went out, or a request was taken; its status follows once it is known. */
type News = { prompted: string } | { key: string; status?: string }

/** How long a call is left to the tab that sent the prompt: its page and its editor are the ones meant. */
const headStart = 500
/** By then every tab has heard that the request is taken. */
const lockTime = 60_000

const pause = (time: number) => new Promise((resume) => setTimeout(resume, time))

function takeLock(key: string) {
  // Pages opened over plain http have no locks, and rely on the head start.
  if (!navigator.locks) return true
  return new Promise<boolean>((answer) => {
    navigator.locks
      .request(`assistant-${key}`, { ifAvailable: true }, (lock) => {
        answer(!!lock)
        return lock && pause(lockTime)
      })
      .catch(() => answer(true))
  })
}

/** Every browser tab that shows a conversation receives its requests, but only one of them may answer each. */
export function joinOtherTabs(onTaken: (key: string, status?: string) => void) {
  const promptedElsewhere = new Set<string>()
  const takenElsewhere = new Set<string>()

  const channel = 'BroadcastChannel' in globalThis ? new BroadcastChannel('assistant-requests') : undefined
  const tell = (news: News) => channel?.postMessage(news)
  channel?.addEventListener('message', ({ data }: MessageEvent<News>) => {
    if ('prompted' in data) return void promptedElsewhere.add(data.prompted)
    takenElsewhere.add(data.key)
    onTaken(data.key, data.status)
  })

  return {
    tellPrompt(conversationId: string) {
      promptedElsewhere.delete(conversationId)
      tell({ prompted: conversationId })
    },
    tellStatus: (key: string, status: string) => tell({ key, status }),
    /** Resolves with whether this tab answers the request. */
    async claim(key: string, conversationId: string) {
      if (promptedElsewhere.has(conversationId)) await pause(headStart)
      if (takenElsewhere.has(key) || !(await takeLock(key))) return false
      tell({ key })
      return true
    },
  }
}
