import type { Router } from 'vue-router'

/** What the assistant asked before a reload is told again, also where no chat window is shown. */
export async function resumeAssistantWork(router: Router) {
  const { keptTasks } = await import('@/screens/messaging/assistant/keptTasks')
  if (!keptTasks().length) return
  const { attend } = await import('@/screens/messaging/assistant/tasks')
  attend(router)
}
