/** `status` of a promoter. He is an applicant until he is admitted. */
export const PromoterStatus = { active: 1, disabled: 2, pending: 3, rejected: 4 }

/** `status` of what an order brings its promoters. */
export const CommissionStatus = { underWay: 0, toPay: 1, paid: 2, refunded: 3 }

/** `types` of an entry in a promoter's account. */
export const PromoterBillType = { income: 1, withdrawal: 2, rejection: 3 }

/** `types` of a fan group: whose customers meet there. */
export const FanChatKind = { area: 0, promotion: 1, merchant: 2 }
