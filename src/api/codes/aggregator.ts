/** A platform app brings orders in; a delivery app carries them. */
export const AppTypeKind = { platform: 0, delivery: 1 }

/** `status` of an app type. */
export const AppTypeStatus = { online: 1, inReview: 2, rejected: 4 }

/** `ban_status` of an app type. */
export const AppTypeBan = { disabled: 1, enabled: 2 }

/** Whose daily fees are listed. */
export const SvBillOwnerKind = { merchant: 1, area: 2, app: 3, team: 4, teamType: 6 }
