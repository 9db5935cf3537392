import type { PermissionCode } from '@/core/permissionCodes'

/** No permission is issued for reading these: whoever may do something there may open them. */
export const anyRightTo = {
  goods: [
    'UpdateGoodsBase',
    'UpdateGoodsDetails',
    'UpdateGoodsList',
    'UpdateGoodsType',
    'AddGoodsType',
    // Whoever reviews prices also corrects them in the goods.
    'GetApplyList',
    'PlatformCheckPurchasePrice',
  ],
  marketing: [
    'AddGoodsActivity',
    'UpdateGoodsActivity',
    'DisableActivity',
    'GetRedPacketDetail',
    'GetRedCombo',
    'GetActivityLuckyDraw',
    'GetActivityLuckyDrawLogList',
    'UpdateActivityLuckyDrawLog',
  ],
  promotion: ['RechargePromotionMerchant', 'UpdatePromotionMerchantBind', 'UpdatePromotion'],
  superMembers: ['VipOrderStatistic', 'BanVip', 'RefundVip'],
  links: ['AddMpCodeList', 'UpdateMpCode'],
  wallet: ['WithdrawMerchantAccount', 'GetWithdrawAccount'],
  merchantWithdrawals: ['CheckMerchantWithdraw', 'ConfirmMerchantWithdraw'],
  riderStatistics: ['StatisticOrderListByAdmin', 'AlterDeliveryBalance'],
  stations: ['UpdateHub', 'DelHub', 'UpdateHubConfig'],
  tables: ['UpdateTable', 'UpdateTableType', 'UpdateTableAreaType', 'ClearQueueTable'],
  printing: ['UpdateMerchantPrinter', 'UpdateMerchantPrinterStatus'],
  /** An owner has one of these, a clerk neither. */
  ownShop: ['UpdateMerchant', 'SelectClerkList'],
} satisfies Record<string, PermissionCode[]>
