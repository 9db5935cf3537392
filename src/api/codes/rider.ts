/** The kind of owner that a rider is bound to. It travels as `types`, beside the owner's id in `team_id`. */
export const DelivererScope = { merchant: 1, area: 2, team: 3 } as const

/** `status` of a rider whose papers are reviewed. */
export const DelivererAuditStatus = { approved: 1, pending: 2 }

/** `is_rest` of a rider. */
export const DelivererWorkState = { resting: 1, working: 2 }

/** `status` of a rider's place at an owner. */
export const DelivererBindStatus = { enabled: 1, disabled: 2 }

/** `delivery_type` of a rider: what a delivery brings him. */
export const DelivererIncomeRule = { fixed: 1, distance: 2, deliveryFee: 4, orderAmount: 5 }

/** Which of his devices a rider is told on. */
export const RiderNotifyMode = { all: 1, named: 2 }
