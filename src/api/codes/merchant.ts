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

/** How an agreement reaches its signer. */
export const SignType = { link: 0, sms: 1, letter: 2 }

/** `status` of an agreement that is signed. */
export const SignFlowStatus = { draft: 0, signing: 1, done: 2, revoked: 3, expired: 5, refused: 7 }

/** Whether guests at one table see each other's goods. */
export const TableOrderMode = { together: 1, separately: 2 }

/** `table_status` of a table. */
export const TableState = { free: 1, clearing: 2, inUse: 3, combined: 4 }

/** `order_status` of a table in use. */
export const TableOrderStatus = { none: 0, ordered: 1, paid: 2 }

/** `status` of a number of the queue. */
export const QueueNumberStatus = { waiting: 1, called: 2 }

/** `settle_mode` of a shop: when guests pay. */
export const SettleMode = { beforeMeal: 1, afterMeal: 2 }

/** `clearing_set` of a shop: how a table gets free after a meal. */
export const ClearingMode = { atOnce: 1, later: 2 }

/** `chain_type` of a shop. */
export const ChainKind = { none: 0, franchise: 1, ownStore: 2 }

/** `status` of a shop's application to collect payments through WeChat. */
export const IncomingStatus = { none: 0, inReview: 1, rejected: 2, atWechat: 3, done: 4 }

/** `types` of the application that goes to Alipay instead. */
export const incomingForAlipay = 2

/** `status` of a shop's contract with Suixing. */
export const SuixingContractStatus = { linkSent: 0, failed: 1, signed: 2, none: 3, inReview: 4 }

/** `work` of a printer or another device. */
export const DeviceState = { unknown: 0, working: 1, faulty: 2, offline: 3, failed: 4 }
