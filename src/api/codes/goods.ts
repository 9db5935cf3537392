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

/** `source`: the outside platform on which a goods or combo is sold too. */
export const OutsideShop = { douyin: 1, kuaishou: 2 } as const

/** `is_recommend`, `is_hot` and `is_new` of a goods: the other way round than the switches. */
export const GoodsTag = { off: 1, on: 2 }

/** `level_type` and `distribute_type` of a goods: where its discounts for members and its promoters' shares come from. */
export const GoodsRuleSource = { none: 0, own: 1, inherited: 2 }
