/*
 * Picks the participant whose side a conversation is shown from, going by a fixed ranking of
 * kinds.
 */
import type { ConversationId, ImUserId } from '@/api/ImApi'
import { ClientKind } from '@/api/codes/im'

const ownKinds: Record<string, number> = {
  SYS: ClientKind.platform,
  AGENT: ClientKind.agent,
  MERCHANT: ClientKind.merchant,
}
export const kindsByPriority = [
  ClientKind.platform,
  ClientKind.agent,
  ClientKind.merchant,
  ClientKind.rider,
  ClientKind.member,
]

/** The participant from whose side a conversation is shown; empty for the signed-in party's own side. */
export function getMinSource(conversationId: ConversationId, source: string): ImUserId {
  const participants = conversationId.split('_').slice(1)
  for (const wanted of kindsByPriority) {
    for (const participant of participants) {
      const kind = Number.parseInt(participant, 10)
      // Tested on the first pass too: for MERCHANT, `si_2:1:0_3:8:0` has no platform participant,
      // so 3 ends the search before agents are looked for.
      if (kind === ownKinds[source]) return ''
      if (kind === wanted) return participant
    }
  }
  return ''
}
