/** `types` of an order. */
export const OrderType = {
  takeout: 1,
  pickup: 2,
  inStore: 3,
  /** Paid face to face, without goods. */
  facePay: 4,
  combo: 5,
  /** Comes by the socket like an order: a number of the queue. */
  queue: 101,
  cps: 105,
}

/** `status` of an order. The codes rise with its progress; from `completed` on it is over. */
export const OrderStatus = {
  toPay: 1,
  toAccept: 2,
  preparing: 3,
  inDelivery: 4,
  /** Delivered, or ready for the customer to fetch, use or settle. */
  delivered: 5,
  completed: 8,
  /** Completed too. */
  closed: 9,
  cancelledByCustomer: 10,
  cancelledByShop: 11,
  paymentTimedOut: 12,
  /** Being paid, and not over: the exception to the order of the codes. */
  paying: 13,
  completedUnsent: 98,
}
export const unpaidStatuses = [OrderStatus.toPay, OrderStatus.paying]
export const cancelledStatuses = [
  OrderStatus.cancelledByCustomer,
  OrderStatus.cancelledByShop,
  OrderStatus.paymentTimedOut,
]

/** `delivery_status` of an order, and `status` of a delivery order. */
export const DeliveryStatus = {
  none: 0,
  toAccept: 1,
  toCollect: 2,
  atShop: 3,
  onTheWay: 4,
  arrived: 5,
  completed: 6,
  failed: 7,
  cancelled: 8,
  toAcceptByCarrier: 9,
  abnormal: 11,
  arrivedByCarrier: 12,
  neverSent: 13,
}

/** Who brings an order to the customer. */
export const DeliveryMethod = { platform: 1, shop: 2, pickup: 3, aggregated: 4 }

/** How a delivery reached its rider. */
export const DispatchKind = { grabbed: 1, bySystem: 2, byPlatform: 3 }

/** `refund_status` of an order. */
export const RefundStatus = { none: 0, pending: 1, approved: 2, failed: 3, rejected: 4 }

/** The same of an order of the aggregated delivery service, where the carrier has its say first. */
export const HubRefundStatus = { approved: 1, toConfirm: 2, pending: 3 }

/** `refund_source`: who bears a refund. */
export const RefundSource = {
  platform: 1,
  agent: 2,
  merchant: 3,
  member: 4,
  deliverer: 5,
  /** An older word for the shop. */
  merchantBefore: 6,
}

/** `status` of a line of goods in an order. */
export const OrderGoodsStatus = { toPay: 0, paid: 1, partlyRefunded: 2, refunded: 3, unpaid: 4, returned: 5 }

/** `pay_method`: where a payment goes before it is shared out. */
export const PayMethod = { combined: 1, ownNumber: 5 }

/** `shop_type` of an order of the aggregated delivery service. */
export const aggregatedShop = 2

/** `set_meal_type` of a combo, and `types` of its line in an order. */
export const ComboType = { groupBuy: 1, voucher: 2, timesCard: 3 }

/** `set_meal_source`: where a combo was bought. */
export const SetMealSource = { douyin: 1, platform: 2, meituan: 3 }
