/** The kind of owner that a rider is bound to. It travels as `types`, beside the owner's id in `team_id`. */
export const DelivererScope = { merchant: 1, area: 2, team: 3 } as const

export const DelivererAuditStatus = { approved: 1, pending: 2 }

export const DelivererWorkState = { resting: 1, working: 2 }

export const DelivererBindStatus = { enabled: 1, disabled: 2 }

export const DelivererIncomeRule = { fixed: 1, distance: 2, deliveryFee: 4, orderAmount: 5 }

export const RiderNotifyMode = { all: 1, named: 2 }
