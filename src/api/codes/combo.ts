/** `status` of a combo. */
export const ComboStatus = { on: 1, ended: 2, off: 3 }

/** What became of a combo that was bought. */
export const ComboUseStatus = { unused: 1, used: 2, refunded: 3, expired: 4 }
