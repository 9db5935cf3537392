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
