/** `status` of an ability of the open platform: how far its contract is. */
export const AbilityStatus = { unsigned: 1, inReview: 2, inForce: 3, refused: 4, expired: 5 }

/** `operator_type` in the log of operations: for whom somebody acted. */
export const OperatorType = { merchant: 1, system: 2, agent: 6 }
