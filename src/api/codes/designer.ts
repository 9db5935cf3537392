/** `channel` of a `DiyPage`: the designer that makes it. */
export const DiyChannel = { page: 0, poster: 2, scene: 3 }

/** `types` of a page of the customer app. */
export const DiyPageType = { home: 1, mine: 2, shop: 3, custom: 4, vip: 6, signIn: 7 }

/** `status` of a `DiyPage`. */
export const DiyPageStatus = { idle: 0, applied: 1 }

/** `types` of a poster. */
export const PosterType = { plain: 1, personal: 2, shop: 3, goods: 5, payment: 8, brochure: 9 }
