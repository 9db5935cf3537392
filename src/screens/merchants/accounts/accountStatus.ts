/** An account is a shop's application until it is approved. */
export const MerchantAccountStatus = { pending: 1, rejected: 2, approved: 3, deleted: 4 } as const
