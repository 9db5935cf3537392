/** `pay_types` of an order: how it was paid. */
export const PayType = {
  none: 0,
  wechat: 1,
  alipay: 2,
  balance: 3,
  magApp: 4,
  douyin: 6,
  digitalYuan: 7,
  unionPay: 8,
  cash: 9,
  merchantWallet: 10,
  brandWallet: 11,
  kuaishou: 12,
}

/** `status` of a withdrawal. */
export const WithdrawStatus = { pending: 1, approved: 2, failed: 3, rejected: 4 }

/** `source` of a withdrawal: where the money goes. */
export const WithdrawMethod = { alipay: 1, wechat: 2, bank: 3, douyin: 6 }

/** `unconfirmed` is the console's own: see `payoutOf`. */
export const WithdrawPayoutStatus = { unconfirmed: -1, running: 1, arrived: 2, failed: 3, byHand: 4 }

/** `pay_type` of a shop or the platform: how payments are collected. `serviceProvider` makes each shop a sub-merchant. */
export const PaymentMode = { own: 1, serviceProvider: 2, profitSharing: 4, suixing: 5 }

/** `rake_type` of an area: on what its commission is reckoned. */
export const AreaRakeKind = { fixed: 1, ladder: 2, paidByMember: 3, merchantOrder: 4 }

/** `types` of a correction of a balance by hand; points are set by 4. */
export const BalanceChangeType = { add: 1, subtract: 2, set: 3, setPoints: 4 }

/** `is_split_success` of an order: whether the shop has its money. */
export const SettlementStatus = { settled: 1, awaiting: 2, shared: 3, toppedUp: 4, sharedAndToppedUp: 5 }

/** `distribute_status` of an order: what became of its promoters' share. */
export const PromotionFeeStatus = { none: 0, toPay: 1, frozen: 2, paid: 3 }

/** `types` of what a cashier takes off an order; the later ones are coupons. */
export const CounterDiscount = { reduction: 0, rate: 1, roundOff: 2, redPacket: 3, voucher: 4, douyin: 5 }

/** `rake_method` of a shop, in its account `rake_type`: on what its commission is reckoned. */
export const ShopRakeMethod = { fixed: 1, ladder: 2, percentage: 3, percentageByPart: 4, ofPayment: 5 }

/** `rake_method` of a rule of the aggregated delivery service. */
export const DeliveryRakeMethod = { fixed: 1, percentage: 2 }

/** `rake_percent_types`: the parts of an order on which a percentage is taken. */
export const RakeBase = { goods: 1, box: 2, packaging: 3, ownDelivery: 4 }

/** `status` of a recharge of a shop or an area. */
export const RechargeStatus = { paying: 1, done: 2, failed: 3 }

/** `types` of the requests that a list of money holds. */
export const MoneyRequestKind = { recharge: 1, withdrawal: 2 } as const

/** `types` of a quarterly report to the authorities. */
export const FilingType = { taxIdentity: 1, income: 2, marketIdentity: 3 } as const
