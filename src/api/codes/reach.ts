// `select` of settings that are saved for many: whom a save reaches beside its own record.

export const MerchantBatchScope = {
  platformDelivery: 1,
  ownDelivery: 2,
  all: 3,
  merchants: 4,
  areas: 5,
  category: 6,
  tag: 7,
} as const

export const RakeScope = { all: 1, merchants: 2, areas: 3 } as const

export const RiderBatchScope = { riders: 0, areas: 3, teams: 4 } as const

/** 'none' saves the platform's own settings. */
export const ScrmScope = { none: 0, all: 1, areas: 2 }

/** `select_type` of a notice. */
export const NoticeReach = { area: 1, chosen: 2, category: 7, everybody: 8 }
