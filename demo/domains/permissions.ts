/** A permission code with its title; what stands below it can be granted on its own. */
export interface PowerNode { key: string; title: string; children?: PowerNode[]; hidden?: boolean; leaf?: string[] }

type Group = [title: string, codes: string, forShops?: 'shops']

/** "Code:title" per permission, "Code:title+Further" where another code is granted with it. */
const groups: Record<number, Group[]> = {
  1: [
    ['用户', 'GetMemberList:查看用户列表+MemberList GetMemberAllInfo:查看用户资料 BanMember:禁用用户 DelMember:删除用户 GroupMember:用户分组+GetGroupList AlterMemberBalanceScore:调整余额积分 AlterMemberLevel:调整用户等级 GetMemberInviteList:查看邀请记录 MemberLogFilter:余额明细 ScoreLogFilter:积分明细 MemberRechargeOrderFilter:充值记录 RefundRecharge:充值退款', 'shops'],
    ['用户等级', 'GetLevelList:查看等级+GetMemberLevel+MemberLevelList CreateMemberLevel:新增等级 DelMemberLevel:删除等级 UpdateMerchantGrowScoreConfig:成长值设置', 'shops'],
    ['用户地址', 'GetAddressList:查看地址 UpdateAddress:修改地址 DelAddress:删除地址', 'shops'],
    ['文件与合同', 'GetFile:文件管理 GetAgreementList:合同管理', 'shops'],
    ['系统', 'OperateLogFilter:操作日志 DelCommonCache:清理缓存 GetAbilityAccount:运营账户'],
  ],
  2: [
    ['订单', 'GetOrderList:查看订单+OrderFilter GetOrderDetail:订单详情 SetOrderStatus:处理订单 OrderDeliverySuccess:确认送达 CancelOrderByMerchant:取消订单 GetOrderSurvey:订单概况 RefundFilter:退款订单 RefundConfirm:确认退款+RefundConfirmList', 'shops'],
    ['商户', 'GetMerchantList:查看商户+GetMerchantAccountList GetAccountDetail:商户账户 AddMerchant:添加商户 UpdateMerchant:修改商户 OpenMerchant:营业状态 BindMerchant:绑定商户+MerchantBindAgent GetMerchantChain:连锁门店 GetMerchantType:商户分类 GetMerchantTagList:商户标签 GetEnterMerchantAccountList:入驻审核+GetApplyList AccountLogFilter:商户明细 GetMerchantAppraiseListByAdmin:商户评价 GetHealthList:健康证 GetWithdrawAccount:提现账户 UpdateMerchantWithdrawConfig:提现设置 GetMchMessage:进件信息+SxQueryApply', 'shops'],
    ['店员', 'SelectClerkList:查看店员 AddMerchantClerk:添加店员 UpdateMerchantClerk:修改店员+UpdateMerchantClerkStatus DelMerchantClerk:删除店员 SetClerkRole:设置店员身份 GetWxWorkIdByMobile:绑定企业微信', 'shops'],
    ['商品', 'UpdateGoodsDetails:编辑商品 UpdateGoodsList:批量修改 DelGoodsList:删除商品 GetGoodsLevelList:等级价格 SaveGoodsToOther:复制到其他店 UploadGoodsImages:上传图片 BindGoodsLibraryByList:绑定商品库 AddAttrLibrary:添加属性 UpdateAttrLibrary:修改属性 DelAttrLibrary:删除属性 UpdateAttachFee:附加费用 DelAttachFee:删除附加费 PlatformCheckPurchasePrice:采购价', 'shops'],
    ['骑手', 'SelectDelivererList:查看骑手 GetDelivererSurvey:骑手概况 AddMerchantDeliverer:添加骑手 UpdateDeliverer:修改骑手+UpdateDelivererAccount UpdateDelivererIsRest:上下线 UpdateMerchantDelivererStatus:启用骑手 DelDeliverer:删除骑手+DelDelivererAccount', 'shops'],
    ['骑手管理', 'UpdateAreaDelivererStatus:区域骑手状态 AddDeliveryOrderAward:配送奖励 AlterDeliveryBalance:调整配送余额'],
    ['配送', 'GetDeliveryOrderListByAdmin:配送订单 GetDeliveryMerchant:配送商户 GetDeliveryFloorConfig:楼栋设置+GetFloor UpdateDeliveryReduction:配送立减 RefreshFloorStatistic:刷新楼栋统计 RefreshTeamStatistic:刷新团队统计 AddOrderBox:添加取餐柜 UpdateOrderBox:修改取餐柜 DelOrderBox:删除取餐柜 BoxBindDeliverer:绑定骑手 UpdateHub:编辑中转站+UpdateHubStatus+UpdateHubConfig DelHub:删除中转站', 'shops'],
    ['营销', 'AddGoodsActivity:添加活动 UpdateGoodsActivity:修改活动 DisableActivity:停用活动 UpdateFullReduction:满减 UpdateNewUser:新客立减 GetBargainPriceGoodsList:特价商品 GetBargainPriceDetail:特价详情 BanBargainPriceList:停用特价 SetBannerBargainPriceGoods:推荐特价 GetRedPacketDetail:红包详情 BanRedPacketList:停用红包 GetMemberRedActivityNum:用户红包 RedPacketShareByAdmin:分享红包 GetRedCombo:红包套餐 UpdateRedCombo:修改套餐 UpdateRedComboStatus:套餐状态 UpdateRedComboLogStatus:套餐记录 RefundRedComboLog:套餐退款 UpdateMerchantSubsidy:商户补贴 DelMerchantSubsidy:删除补贴', 'shops'],
    ['平台营销', 'AddRedPacketLogByAdmin:发放红包 BanVip:停用会员 RefundVip:会员退款 VipOrderStatistic:会员统计'],
    ['统计', 'GetMerchantOrderStatistic:商户统计 RefreshMerchantGoodsStatistic:刷新商品统计', 'shops'],
    ['平台统计', 'GetPlatformStatistic:平台统计 GetPlatformFinance:平台财务 GetCityStatistics:城市统计 StatisticOrderListByAdmin:订单统计 CheckIsPay:核对支付'],
    ['设置', 'GetTakeoutBaseConfig:基础设置 GetAllPageBannerList:轮播图 GetAllPageNavigatorList:导航栏 GetTakeoutOrderConfig:流程设置 NotifyConfig:通知设置 GetNotifyList:通知模板 GetTakeoutAudioConfig:铃声设置 GetAxnConfig:隐私号 UpdateAxnConfig:修改隐私号 GetPaymentConfig:支付设置 GetAdvertiseList:广告设置 GetTakeoutShareConfig:分享设置 DeleteDiyPages:删除页面'],
    ['商户批量设置', 'GetTakeoutDeliveryConfig:配送设置 GetTakeoutConfig:外卖设置 GetTakeoutSettleConfig:服务抽成 GetTakeoutMerchantWithdrawConfig:提现设置 GetTakeoutMpWXMerchantBaseConfig:商户入口'],
  ],
  3: [
    ['店内', 'GetStoreBaseConfig:店内设置 UpdateMerchantStoreConfig:修改店内设置 UpdateAccountListByStore:店内账户 ClearQueueTable:清空排队', 'shops'],
    ['批量设置', 'GetMerchantStoreConfigByAdmin:商户店内设置'],
  ],
  4: [['代理', 'UpdateAreaAgentId:变更区域代理']],
  5: [
    ['推广', 'GetDistributorList:推广员 GetDistributorLevelList:推广等级 GetDistributorOrderListByAdmin:推广订单 GetDistributorLogListByAdmin:推广账单 GetDistributorBalanceOrderListByAdmin:提现历史'],
    ['客户与客服', 'GetScrmChat:工作台 GetScrmChatList:客户群 GetWxKfAccountList:客服账号'],
    ['设置', 'GetScrmBaseConfig:推广设置 GetScrmRakeConfig:费用设置 GetDistributeConfig:批量设置'],
  ],
  6: [
    ['团队', 'GetTeamList:团队列表 AddTeam:添加团队 GetBindMerchantList:绑定商户 GetMerchantMember:店内会员', 'shops'],
    ['应用', 'AppFilterByArea:应用列表 UpdateOpenAppBindAreaList:代理批量设置 GetPullRakeConfigByAdmin:应用抽成 GetPushRakeConfigByAdmin:配送抽成 AddDeveloper:添加开发者 UpdateDeveloper:修改开发者'],
  ],
  7: [['消息', 'GetInformListByTypes:知识列表 AddInform:添加公告 AlterInformStatus:公告状态 DelInform:删除公告', 'shops'], ['设置', 'UpdateImConfig:消息设置']],
}

const codes = (list: string) => list.split(' ').map((one) => {
  const [key = '', title = ''] = one.split(':')
  const [name = '', ...leaf] = title.split('+')
  return { key, title: name, ...(leaf.length ? { leaf } : {}) }
})

/** The tree from which a role's permissions are chosen, by module id. */
export const powerList = Object.fromEntries(Object.entries(groups).map(([moduleId, all]) =>
  [moduleId, { items: all.map(([title, list], at): PowerNode => ({ key: `group-${moduleId}-${at}`, title, hidden: true, children: codes(list) })) }]))

const codesOf = (wanted: (group: Group) => boolean) =>
  Object.values(groups).flat().filter(wanted).flatMap(([, list]) => codes(list).flatMap(({ key, leaf = [] }) => [key, ...leaf]))

export const agentPowers = ['agent', 'takeout', 'store', 'scrm', 'sv', 'im', ...codesOf(() => true)]
export const shopPowers = ['takeout', 'store', 'im', ...codesOf((group) => group[2] === 'shops')]
export const clerkPowers = ['takeout', 'GetOrderList', 'OrderFilter', 'GetOrderDetail', 'SetOrderStatus', 'RefundFilter']
