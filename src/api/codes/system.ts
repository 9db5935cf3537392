/** `status` of an ability of the open platform: how far its contract is. */
export const AbilityStatus = { unsigned: 1, inReview: 2, inForce: 3, refused: 4, expired: 5 }
