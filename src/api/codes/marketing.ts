/** `types` of a marketing activity. */
export const ActivityType = {
  shopNewUser: 1,
  fullReduction: 2,
  /** Goods at a discount, a special price or a reduction. */
  bargainGoods: 3,
  redPacket: 4,
  firstOrderPacket: 5,
  /** Given back after an order. */
  returnedPacket: 6,
  sharedPacket: 7,
  signIn: 8,
  platformNewUser: 9,
  memberPacket: 10,
  memberDeliveryPacket: 11,
  memberUpgradePacket: 12,
  deliveryReduction: 13,
  fullPresent: 14,
  expandingPacket: 15,
  luckyDraw: 16,
  pointCard: 17,
  scoreExchange: 18,
}

/** `status` of an activity. */
export const ActivityStatus = { running: 1, ended: 2, revoked: 3 }

/** `limit_types` of an activity: who may use it. */
export const Crowd = {
  everybody: 1,
  shopMembers: 2,
  platformMembers: 3,
  shopNewcomers: 4,
  platformFirstOrder: 5,
  wxWorkUsers: 6,
  fanGroups: 7,
  students: 8,
  tapped: 9,
  memberGroups: 10,
}

/** `full_type`: what an order above an amount is given. */
export const PresentKind = { redPacket: 1, goods: 2, platformCredit: 3, described: 4, shopCredit: 5 }

/** `types` of a bargain price: what its value means. */
export const GoodsActivityKind = { discount: 1, specialPrice: 2, reduction: 3 }

/** Goods can also be offered at the price of a member's level. */
export const levelPriceKinds = [10, 11]

/** `limit_type` of a bargain price: from which portion on it holds. */
export const PortionRule = { always: 0, fromNth: 1, everyNth: 2 }
