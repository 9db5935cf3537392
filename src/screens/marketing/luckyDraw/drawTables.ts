import type { CodeTable } from '@/core/codeTable'

export const wheel = 1
export const grid = 2
export const slotMachine = 3
/** Draws a shop or a dish, and has no prizes. */
export const whatToEat = 4
export const listedGames: CodeTable = {
  [wheel]: { title: '大转盘' },
  [grid]: { title: '九宫格' },
  [slotMachine]: { title: '老虎机' },
  [whatToEat]: { title: '今天吃什么' },
}
export const editedGames: CodeTable = { ...listedGames, [whatToEat]: { title: '今日吃什么' } }
export const hasReels = (game: number) => game === slotMachine || game === whatToEat

export const allShops = 1
export const chosenShops = 2
export const chosenCategory = 3
export const ownGoods = 4
export const drawScopes: CodeTable = {
  [allShops]: { title: '全部商户' },
  [chosenShops]: { title: '指定商户' },
  [chosenCategory]: { title: '指定商户分类' },
  [ownGoods]: { title: '全部商品' },
}

export const limitPeriods: CodeTable = {
  0: { title: '每人总共' },
  1: { title: '每人每小时' },
  2: { title: '每人每天' },
  3: { title: '每人每周' },
  4: { title: '每人每月' },
}

export const redPacketPrize = 1
export const balancePrize = 2
export const customPrize = 3

export const issuing = 1
export const waiting = 2
export const issued = 3
export const prizeRecordStatuses: CodeTable = {
  [issuing]: { title: '发放中', type: 'warning' },
  [waiting]: { title: '待发放', type: 'info' },
  [issued]: { title: '已发放', type: 'success' },
  4: { title: '发放失败', type: 'danger' },
}
