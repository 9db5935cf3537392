export const MemberStatus = { normal: 1, banned: 2 }

export const MemberRechargeStatus = { paying: 1, done: 2, failed: 3, refunded: 4 }

export const Gender = { unknown: 0, male: 1, female: 2 }
