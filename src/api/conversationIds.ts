import type { ConversationId } from './records/im'

/** A single chat's id without the "si_" or "n_" that may stand before it. A group keeps its prefix. */
export const normalizeConversationId = (id?: ConversationId | null) => (id ?? '').replace(/^(si|n)_/, '')

/** The back end names a single chat in any of these forms, and the console only with "si_". */
export const toConversationId = (id: ConversationId): ConversationId =>
  !id || id.startsWith('sg_') ? id : `si_${normalizeConversationId(id)}`
