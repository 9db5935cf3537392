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

/** `limit_type` of a packet and `day_max_type` of a bargain price: the time in which a customer gets only so many. */
export const LimitPeriod = { none: 0, ever: 1, day: 2, week: 3, month: 4 }

/** `inventory_types`: whether a stock is for each day. */
export const StockKind = { daily: 1, total: 2 }

/** `subsidy_type` of a bargain price: of what its subsidy is a part. */
export const SubsidyBase = { offerPrice: 1, originalPrice: 2, difference: 3, fixedAmount: 4 }

/** `red_money_types` of a red packet. */
export const PacketAmountKind = { fixed: 1, random: 2 }

/** `share_types` of a shared packet: what its helpers get. */
export const HelperReward = { none: 1, atOnce: 2, whenDone: 4 }

/** `share_types` of an expanding packet: by how much each helper makes it grow. */
export const ExpandingMode = { atOnce: 1, randomAmount: 2, fixedAmount: 4 }

/** `status` of a red packet that a customer has. */
export const HeldPacketStatus = { unused: 1, used: 2, expired: 3, paying: 5, revoked: 6 }

/** `sys_type` of a red packet that a customer was given. Up to 8 it is the segment of customers to which it went. */
export const PacketOrigin = { byHand: 1, recharge: 9, order: 10, douyin: 13, package: 14 }

/** `status` of a package of coupons that a customer bought. */
export const PackageSaleStatus = { paid: 1, paying: 2, cancelled: 3, toConfirm: 5, disabled: 6, refunded: 7 }

/** `status` of a super membership that a customer bought. */
export const VipSaleStatus = { paid: 1, paying: 2, cancelled: 3, refunded: 4 }
