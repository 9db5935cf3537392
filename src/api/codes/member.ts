/** `status` of a member. */
export const MemberStatus = { normal: 1, banned: 2 }

/** `status` of a recharge. */
export const MemberRechargeStatus = { paying: 1, done: 2, failed: 3, refunded: 4 }

/** `gender` of a person. */
export const Gender = { unknown: 0, male: 1, female: 2 }
