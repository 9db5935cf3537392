/*
 * Names the codes of the lucky draw and gives the tables their captions. The constants are taken
 * out of the shared code objects, so the form, prize and style modules compare against the same
 * values that key the tables here.
 */
import { DrawGame, DrawScope, PrizeType, WonPrizeStatus } from '@/api/codes/luckyDraw'
import type { CodeTable } from '@/core/codeTable'

export const { wheel, grid, slotMachine, whatToEat } = DrawGame
export const listedGames: CodeTable = {
  [wheel]: { title: '大转盘' },
  [grid]: { title: '九宫格' },
  [slotMachine]: { title: '老虎机' },
  [whatToEat]: { title: '今天吃什么' },
}
/**
 * The later key wins, so the editor differs from the listing in this one caption only.
 */
export const editedGames: CodeTable = { ...listedGames, [whatToEat]: { title: '今日吃什么' } }
/**
 * For these games `applyGameStyle` gives the frame four separate paddings instead of a single one.
 */
export const hasReels = (game: number) => game === slotMachine || game === whatToEat

export const { allShops, chosenShops, chosenCategory, ownGoods } = DrawScope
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

export const { redPacket: redPacketPrize, balance: balancePrize, custom: customPrize } = PrizeType

export const { issuing, waiting, issued } = WonPrizeStatus
export const prizeRecordStatuses: CodeTable = {
  [issuing]: { title: '发放中', type: 'warning' },
  [waiting]: { title: '待发放', type: 'info' },
  [issued]: { title: '已发放', type: 'success' },
  [WonPrizeStatus.failed]: { title: '发放失败', type: 'danger' },
}
