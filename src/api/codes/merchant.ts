/** Unlike most records, a shop has 2 as the good value of each of its states. */
export const MerchantStatus = { disabled: 1, normal: 2, any: 3 }

/** `open_status` of a shop. */
export const OpenStatus = { closed: 1, open: 2 }

/** `ban_status` of a shop: whether the platform took it down. */
export const BanStatus = { forcedOff: 1, onShelf: 2 }

/** `display_status` of a shop. */
export const DisplayStatus = { hidden: 1, shown: 2 }

/** `is_purchase` of a shop's account. */
export const PurchaseMode = { ordinary: 1, supplier: 2 }

/** An account is a shop's application until it is approved. */
export const MerchantAccountStatus = { pending: 1, rejected: 2, approved: 3, deleted: 4 }

/** How an agreement reaches whoever signs it. */
export const SignType = { link: 0, sms: 1, letter: 2 }

/** `status` of an agreement that is signed. */
export const SignFlowStatus = { signing: 1, done: 2 }

/** Whether guests at one table see each other's goods. */
export const TableOrderMode = { together: 1, separately: 2 }

/** `table_status` of a table. */
export const TableState = { free: 1, clearing: 2, inUse: 3, combined: 4 }

/** `order_status` of a table in use. */
export const TableOrderStatus = { none: 0, ordered: 1, paid: 2 }
