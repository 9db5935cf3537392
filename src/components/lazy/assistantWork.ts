import type { Router } from 'vue-router'

/** What the assistant asked before a reload, or asks in another window, is told also where no chat window is shown. */
export async function followAssistantWork(router: Router) {
  const { whenTaskIsKept } = await import('@/screens/messaging/assistant/keptTasks')
  whenTaskIsKept(() => void import('@/screens/messaging/assistant/tasks').then(({ attend }) => attend(router)))
}
