import type { Demo } from '../signIn'

type Records = Demo['platform']['records']

/** The walk visits shop 1, which lies in area 1. */
export const walked = { shop: 1, area: 1, otherShop: 2 }

const finishedOrder = ({ orders }: Records) => ({
  order_id: orders.rows.filter(({ merchant_id, status }) => merchant_id === walked.shop && status === 8).at(-1)!.id,
})

const activityOf =
  (types: number, shop = 0) =>
  ({ activities }: Records) => ({
    id: activities.rows.find((one) => one.types === types && one.merchant_id === shop)!.id,
  })

const goodsEntry = ({ bargainPrices }: Records) => ({
  id: bargainPrices.rows.find((one) => one.merchant_id === walked.shop)!.id,
})

/**
 * The record that a screen opens with, by route name or else by screen. A field fills the path parameter of its name;
 * the others go into the query. A path parameter that isn't given here is 1.
 */
export const recordOf: Record<string, (records: Records) => Record<string, string | number>> = {
  OrderDetailPage: finishedOrder,
  MerchantSubsidy: () => ({ activityId: 1 }),
  BusinessLuckyDraw: ({ luckyDraws }) => ({ id: luckyDraws.rows.find((one) => one.merchant_id === walked.shop)!.id }),
  EditPointCard: ({ activities }) => ({ id: activities.rows.find((one) => one.types === 17)!.id }),
  BusinessRedPacket: activityOf(4, walked.shop),
  BusinessAddRedLog: activityOf(4, walked.shop),
  TakeoutFullReduction: activityOf(2),
  BusinessFullReduction: activityOf(2, walked.shop),
  TakeoutDeliveryReduction: activityOf(13),
  BusinessDeliveryReduction: activityOf(13, walked.shop),
  EditFullPresent: activityOf(14, walked.shop),
  NewUserDetail: activityOf(9),
  BusinessNewUser: activityOf(1, walked.shop),
  EditScoreExchange: activityOf(18),
  BargainPriceDetail: goodsEntry,
  EditMerchantBargainPrice: goodsEntry,
  EditExpandRed: activityOf(15),
  EditSignIn: activityOf(8),
  VipOrderPlatform: activityOf(10),
  VipDeliveryPlatform: activityOf(11),
  VipOrderMerchant: activityOf(12, walked.shop),
  BusinessRedCombo: ({ couponPackages }) => ({
    id: couponPackages.rows.find((one) => one.merchant_id === walked.shop)!.id,
  }),
  SVPlatformDeliveryTeamBindMerchantList: ({ teamMerchants }) => ({ team_id: teamMerchants.rows[0]!.team_id }),
  SceneDesigner: ({ diyPages }) => ({ id: diyPages.rows.find((one) => one.channel === 3)!.id }),
  PosterDiy: ({ diyPages }) => ({ id: diyPages.rows.find((one) => one.channel === 2)!.id }),
  BuildingList: () => ({ id: 1 }),
  // Only this tab shows something that is read.
  DelivererRegister: () => ({ type: 'bind' }),
  MerchantMemberDetail: ({ memberships }) => ({
    id: memberships.rows.find((one) => one.merchant_id === walked.shop)!.id,
  }),
}
