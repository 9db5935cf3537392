import { store } from '@/store'

/** A new conversation with the AI assistant, named after who leads it; empty for a source that has none. */
export function createAIConversationId(): string {
  const { app, admin, agent, merchant } = store.state
  const people: Record<string, string> = {
    SYS: `1:0:${admin.id}`,
    AGENT: `2:${agent.areaId}:${admin.id}`,
    MERCHANT: `2:${merchant.merchantId}:${admin.id}`,
  }
  const person = people[app.source]
  return person ? `si_0:0:${Math.floor(Date.now() / 1000)}_${person}` : ''
}

export const isAIConversationId = (id: string) => /^si_(0:0:\d+_.+|.+_0:0:\d+)$/.test(id)
