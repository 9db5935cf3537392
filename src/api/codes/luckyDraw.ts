/** `types` of a lucky draw. The last one draws a shop or a dish, and has no prizes. */
export const DrawGame = { wheel: 1, grid: 2, slotMachine: 3, whatToEat: 4 }

/** `select` of a lucky draw: where its shops or dishes come from. */
export const DrawScope = { allShops: 1, chosenShops: 2, chosenCategory: 3, ownGoods: 4 }

/** `types` of a prize. */
export const PrizeType = { redPacket: 1, balance: 2, custom: 3 }

/** `status` of a prize that was won. */
export const WonPrizeStatus = { issuing: 1, waiting: 2, issued: 3, failed: 4 }
