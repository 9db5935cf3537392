/** `channel` of a notification setting: who is told. */
export const NotifyAudience = { system: 0, member: 1, merchant: 2, delivery: 3 }

/** `types` of one of its channels. */
export const NotifyKind = { template: 1, sms: 2, voice: 6, webhook: 7, other: 8 }

/** `types` of a surcharge. */
export const AttachFeeKind = { merchant: 1, delivery: 2, tip: 3 }
