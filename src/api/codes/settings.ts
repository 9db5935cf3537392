/** `channel` of a notification setting: who is told. */
export const NotifyAudience = { system: 0, member: 1, merchant: 2, delivery: 3 }

/** `types` of one of its channels. */
export const NotifyKind = { template: 1, sms: 2, app: 3, voice: 6, webhook: 7, other: 8, scrm: 10 }

/** `types` of a surcharge. */
export const AttachFeeKind = { merchant: 1, delivery: 2, tip: 3 }

/** `types`, wherever it tells whose app is meant. */
export const AppSide = { member: 1, merchant: 2, delivery: 3 }

/** `status` of the build of an app. */
export const AppBuildStatus = { waiting: 0, done: 1, failed: 2, packing: 3 }

/** `status` of a mini-program's version at Douyin or Kuaishou. */
export const AppReviewStatus = { inReview: 0, rejected: 1, passed: 2 }

/** `types` of a banner: where it is shown. */
export const BannerType = { usual: 0, album: 1, advertisement: 2 }

/** `types` of an advertisement: the page on which it stands. */
export const AdvertisePlacement = { order: 1, facePay: 2, seating: 3, ordering: 4, recharge: 5, showcase: 6 }
