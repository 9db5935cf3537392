/** `is_type` of a goods: one price, or one for each specification. */
export const GoodsSpecMode = { single: 1, multiple: 2 }

/** `is_up` of a goods. */
export const SaleStatus = { onSale: 1, offSale: 2 }

/** `limit` of a goods, specification or add-on: whether its stock is counted. */
export const StockLimit = { counted: 1, unlimited: 2 }

/** `types` of an entry in the library of attributes. */
export const LibraryKind = { spec: 1, attach: 2 } as const

/** `status` of a shop's request for another price. */
export const PriceReviewStatus = { pending: 1, approved: 2, rejected: 3, withdrawn: 4 }
