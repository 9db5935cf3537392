/** `types` of a place in lists that shops pay for. The later ones have no prices. */
export const PromotionProduct = { showcase: 1, recommendation: 2, bidding: 3, newShop: 4 }

/** `types` of an entry in a shop's account for promotion. */
export const PromotionBillType = {
  showcaseClick: 1,
  showcaseOrder: 2,
  recommendationClick: 3,
  recommendationOrder: 4,
  bid: 5,
  bidReturned: 6,
  transfer: 7,
}

/** `types` of a link that is handed out. */
export const LinkKind = { miniProgram: 32, follow: 33, aggregated: 34, acquisition: 40, short: 50 }

/** `status` of such a link. */
export const LinkStatus = { permanent: 1, removable: 2 }
