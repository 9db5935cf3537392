import { modules } from './mod'

/** A permission code with its title; what stands below it can be granted on its own. */
export interface PowerNode {
  key: string
  title: string
  children?: PowerNode[]
  hidden?: boolean
  leaf?: string[]
}

type Group = [title: string, codes: string, forShops?: 'shops']

/** "Code:title" per permission, "Code:title+Further" where another code is granted with it. */
const groups: Record<number, Group[]> = {
  1: [
    [
      '用户',
      `
      GetMemberList:查看用户列表+MemberList GetMemberAllInfo:查看用户资料 BanMember:禁用用户 DelMember:删除用户 GroupMember:用户分组+GetGroupList AddMemberGroup:新增分组 AlterMemberGroup:修改分组
      DelMemberGroup:删除分组 BanMerchantMember:禁用店内用户 DelMerchantMember:移除店内用户 AlterMemberBalanceScore:调整余额积分 AlterMemberLevel:调整用户等级 GetMemberInviteList:查看邀请记录
      MemberLogFilter:余额明细 ScoreLogFilter:积分明细 MemberRechargeOrderFilter:充值记录 RefundRecharge:充值退款 UpdateMerchantMemberRecharge:储值设置 DelMerchantMemberRecharge:删除储值优惠`,
      'shops',
    ],
    [
      '用户等级',
      'GetLevelList:查看等级+GetMemberLevel+MemberLevelList CreateMemberLevel:新增等级 DelMemberLevel:删除等级 UpdateMerchantGrowScoreConfig:成长值设置',
      'shops',
    ],
    ['用户地址', 'GetAddressList:查看地址 UpdateAddress:修改地址 DelAddress:删除地址', 'shops'],
    ['轮播图', 'CreatePageBanner:添加轮播图+UpdatePageBanner+DeletePageBanner', 'shops'],
    ['文件与合同', 'GetFile:文件管理 GetAgreementList:合同管理', 'shops'],
    [
      '系统',
      'OperateLogFilter:操作日志 DelCommonCache:清理缓存 GetAbilityAccount:运营账户 UpdateMemberInviter:修改邀请人',
    ],
  ],
  2: [
    [
      '订单',
      `
      GetOrderList:查看订单+OrderFilter GetOrderDetail:订单详情 SetOrderStatus:处理订单 OrderDeliverySuccess:确认送达 CancelOrderByMerchant:取消订单 GetOrderSurvey:订单概况 RefundFilter:退款订单
      RefundConfirm:确认退款+RefundConfirmList`,
      'shops',
    ],
    [
      '商户',
      `
      GetMerchantList:查看商户+GetMerchantAccountList GetAccountDetail:商户账户 AddMerchant:添加商户 UpdateMerchant:修改商户+GetMerchantCount UnBindMerchantChain:解绑门店+CopyMerchantChainActivity
      OpenMerchant:营业状态 BindMerchant:绑定商户+MerchantBindAgent GetMerchantChain:连锁门店 GetMerchantType:商户分类 GetMerchantTagList:商户标签 GetEnterMerchantAccountList:入驻审核
      AccountLogFilter:商户明细 GetMerchantAppraiseListByAdmin:商户评价 GetHealthList:健康证 GetWithdrawAccount:提现账户 UpdateMerchantWithdrawConfig:提现设置 GetMchMessage:进件信息+SxQueryApply
      GetMerchantWallet:商户钱包 GetOrderTmpl:打印模板 GetDiyPagesList:页面列表
      WithdrawMerchantAccount:申请提现 ReplyOrderAppraise:回复评价 UpdateMerchantPrinter:设置打印机+UpdateMerchantPrinterStatus DeleteMerchantPrinter:删除打印机 GetMpCodeByPath:小程序码+AddMpCodeList
      UpdateMpCode:修改链接码 DelMpCode:删除链接码`,
      'shops',
    ],
    [
      '商户管理',
      `
      BanMerchant:强制下架 CopyMerchant:复制商户 DelMerchant:删除商户 RecMerchant:恢复商户 CheckMerchantAccount:审核入驻+CheckMerchant+CheckMerchantAccountList AddMerchantType:添加分类
      UpdateMerchantType:修改分类 DelMerchantType:删除分类 AddMerchantTag:添加标签 UpdateMerchantTag:修改标签 DelMerchantTag:删除标签 AlterAccountBalanceScore:调整商户余额 AddMerchantBalance:调整配送余额 UpdateMerchantAccount:修改商户账户 CheckMerchantWithdraw:审核提现
      ConfirmMerchantWithdraw:确认打款 GetMerchantBalanceOrderList:提现与充值记录`,
    ],
    [
      '店员',
      `
      SelectClerkList:查看店员 AddMerchantClerk:添加店员 UpdateMerchantClerk:修改店员+UpdateMerchantClerkStatus DelMerchantClerk:删除店员 SetClerkRole:设置店员身份 GetWxWorkIdByMobile:绑定企业微信`,
      'shops',
    ],
    [
      '商品',
      `
      GetGoodsList:查看商品 UpdateGoodsDetails:编辑商品+UpdateGoodsBase CopyGoods:复制商品 AddGoodsType:添加分类 UpdateGoodsType:修改分类 DelGoodsType:删除分类 UpdateGoodsList:批量修改 DelGoodsList:删除商品 GetGoodsLevelList:等级价格
      SaveGoodsToOther:复制到其他店 UploadGoodsImages:上传图片 BindGoodsLibraryByList:绑定商品库 AddAttrLibrary:添加属性 UpdateAttrLibrary:修改属性 DelAttrLibrary:删除属性 UpdateAttachFee:附加费用
      DelAttachFee:删除附加费`,
      'shops',
    ],
    ['商品审核', 'PlatformCheckPurchasePrice:改价审核+GetApplyList'],
    [
      '骑手',
      `
      SelectDelivererList:查看骑手 GetDelivererSurvey:骑手概况 AddMerchantDeliverer:添加骑手 UpdateDeliverer:修改骑手+UpdateDelivererAccount UpdateDelivererIsRest:上下线
      UpdateMerchantDelivererStatus:启用骑手 DelDeliverer:删除骑手+DelDelivererAccount`,
      'shops',
    ],
    [
      '骑手管理',
      `
      UpdateAreaDelivererStatus:区域骑手状态 CheckDeliveryWithdraw:审核提现 AddDeliveryOrderAward:配送奖励 AlterDeliveryBalance:调整配送余额
      GetDeliveryLogList:骑手账单 GetDeliveryWithdrawList:提现记录 GetDeliveryStatistic:配送统计 GetInsuranceStatistic:骑手保险 GetHubList:查看中转站`,
    ],
    [
      '配送',
      `
      GetDeliveryOrderListByAdmin:配送订单 GetDeliveryMerchant:配送商户 GetDeliveryFloorConfig:楼栋设置+GetFloor+UpdateDeliveryFloorConfig AddFloor:添加楼栋+AddFloorList
      UpdateFloor:修改楼栋+UpdateFloorAreaList DelFloor:删除楼栋 UpdateDeliveryReduction:配送立减 RefreshFloorStatistic:刷新楼栋统计 RefreshTeamStatistic:刷新团队统计 AddOrderBox:添加箱子
      UpdateOrderBox:修改箱子 DelOrderBox:删除箱子 BoxBindDeliverer:绑定骑手 UpdateHub:编辑中转站+UpdateHubStatus+UpdateHubConfig DelHub:删除中转站 BoxGetDeviceInfo:查看设备 DelBox:删除取餐设备`,
      'shops',
    ],
    [
      '营销',
      `
      GetActivityList:查看活动 GetPromotionMerchant:付费推广
      AddGoodsActivity:添加活动 UpdateGoodsActivity:修改活动 DisableActivity:停用活动 UpdateFullReduction:满减 UpdateNewUser:新客立减 UpdateFullSend:满赠
      GetActivityLuckyDraw:抽奖活动+GetActivityLuckyDrawLogList AddActivityLuckyDraw:添加抽奖 UpdateActivityLuckyDrawStatus:抽奖状态+UpdateActivityLuckyDrawLog DelActivityLuckyDraw:删除抽奖
      UpdateActivitySetMeal:编辑套餐+UpdateActivitySetMealStatus DelActivitySetMeal:删除套餐 RechargePromotionMerchant:充值推广金+UpdatePromotionMerchantBind CompeteListBalance:参与竞价 GetBargainPriceGoodsList:特价商品
      GetBargainPriceDetail:特价详情 BanBargainPriceList:停用特价 SetBannerBargainPriceGoods:推荐特价 GetRedPacketDetail:红包详情 BanRedPacketList:停用红包 GetMemberRedActivityNum:用户红包
      RedPacketShareByAdmin:分享红包 GetRedCombo:红包套餐 UpdateRedCombo:修改套餐 UpdateRedComboStatus:套餐状态 UpdateRedComboLogStatus:套餐记录 RefundRedComboLog:套餐退款 UpdateMerchantSubsidy:商户补贴
      DelMerchantSubsidy:删除补贴 AddRedPacketLogByAdmin:发放红包`,
      'shops',
    ],
    [
      '平台营销',
      `
      GetVip:超级会员 GetMemberOrderStatic:客群营销 GetLinkCodeList:链接与活码
      UpdatePromotion:推广产品 UpdateTakeoutMemberRechargeConfig:充值活动 BanVip:停用会员 RefundVip:会员退款 VipOrderStatistic:会员统计`,
    ],
    ['统计', 'GetMerchantOrderStatistic:商户统计 RefreshMerchantGoodsStatistic:刷新商品统计', 'shops'],
    [
      '平台统计',
      `
      GetPlatformStatistic:平台统计 GetPlatformFinance:平台财务 RefreshPlatformStatistic:核算 ConfirmPlatformStatistic:确认对账+ConfirmMerchantStatistic GetCityStatistics:城市统计
      StatisticOrderListByAdmin:订单统计 CheckIsPay:核对支付`,
    ],
    [
      '设置',
      `
      GetTakeoutBaseConfig:基础设置 GetAllPageBannerList:轮播图 GetAllPageNavigatorList:导航栏
      CreatePageNavigator:添加导航+UpdatePageNavigator+DeletePageNavigator GetTakeoutOrderConfig:流程设置+UpdateTakeoutOrderConfig NotifyConfig:通知设置 GetNotifyList:通知模板+UpdateNotify
      GetTakeoutAudioConfig:铃声设置+UpdateTakeoutAudioConfig GetAxnConfig:隐私号 UpdateAxnConfig:修改隐私号 GetPaymentConfig:支付设置 AddReceiver:分账接收方
      GetTakeoutShareConfig:分享设置+UpdateTakeoutShareConfig UpdateDeliveryBoxConfig:取餐柜设置 DeleteDiyPages:删除页面
      GetDiyTabbar:底部导航`,
    ],
    [
      '广告',
      'GetAdvertiseList:广告设置 AddAdvertise:添加广告 UpdateAdvertise:修改广告+UpdateAdvertiseStatus DelAdvertise:删除广告',
      'shops',
    ],
    [
      '商户批量设置',
      `
      GetTakeoutDeliveryConfig:配送设置 GetTakeoutConfig:外卖设置 GetTakeoutSettleConfig:服务抽成 GetTakeoutMerchantWithdrawConfig:提现设置 GetTakeoutMpWXMerchantBaseConfig:商户入口`,
    ],
  ],
  3: [
    [
      '店内',
      `GetStoreBaseConfig:店内设置 UpdateMerchantStoreConfig:修改店内设置 UpdateAccountListByStore:店内账户 ClearQueueTable:清空排队 GetTableList:桌台
      UpdateTable:编辑桌台 AddTableList:批量新增桌台 DelTable:删除桌台 UpdateTableType:编辑桌台类型 DelTableType:删除桌台类型
      UpdateTableAreaType:编辑桌台区域 DelTableAreaType:删除桌台区域+DelTableArea`,
      'shops',
    ],
    ['批量设置', 'GetMerchantStoreConfigByAdmin:商户店内设置'],
  ],
  4: [['代理', 'UpdateAreaAgentId:变更区域代理']],
  5: [
    [
      '推广',
      `
      GetDistributorList:推广员 AddDistributor:添加推广员 UpdateDistributor:修改推广员 CheckDistributor:审核推广员 DelDistributor:删除推广员 GetDistributorLevelList:推广等级 AddDistributorLevel:添加等级
      UpdateDistributorLevel:修改等级 DelDistributorLevel:删除等级 CheckDistributorBalanceOrderWithdraw:审核提现 GetDistributorOrderListByAdmin:推广订单 GetDistributorLogListByAdmin:推广账单
      GetDistributorBalanceOrderListByAdmin:提现历史`,
    ],
    ['客户', 'GetScrmChat:工作台 GetScrmChatList:客户群', 'shops'],
    ['客服', 'GetWxKfAccountList:客服账号 AddWxKfAccount:添加客服 UpdateWxKfAccount:修改客服 DelWxKfAccount:删除客服'],
    ['设置', 'GetScrmBaseConfig:推广设置 GetScrmRakeConfig:费用设置+UpdateScrmRakeConfig GetDistributeConfig:批量设置'],
  ],
  6: [
    ['团队', 'GetTeamList:团队列表 AddTeam:添加团队 GetBindMerchantList:绑定商户 GetMerchantMember:店内会员', 'shops'],
    [
      '应用',
      `
      AppFilterByArea:应用列表 AddOpenAppType:添加应用类型 UpdateOpenAppBindAreaList:代理批量设置 GetPullRakeConfigByAdmin:应用抽成 GetPushRakeConfigByAdmin:配送抽成 AddDeveloper:添加开发者
      UpdateDeveloper:修改开发者`,
    ],
  ],
  7: [
    ['消息', 'GetInformListByTypes:知识列表 AddInform:添加公告 AlterInformStatus:公告状态 DelInform:删除公告', 'shops'],
    ['设置', 'UpdateImConfig:消息设置'],
  ],
}

const codes = (list: string) =>
  list
    .trim()
    .split(/\s+/)
    .map((one) => {
      const [key = '', title = ''] = one.split(':')
      const [name = '', ...leaf] = title.split('+')
      return { key, title: name, ...(leaf.length ? { leaf } : {}) }
    })

/** The code that opens a module. "agent" is left out: it also marks an agent himself, who manages roles. */
const moduleCodes = (moduleId: number) =>
  modules.filter(({ id, keys }) => id === moduleId && keys !== 'agent').map(({ keys }) => keys)

/** The tree from which a role's permissions are chosen, by module id. Each group also opens its module. */
export const powerList = Object.fromEntries(
  Object.entries(groups).map(([moduleId, all]) => [
    moduleId,
    {
      items: all.map(([title, list], at): PowerNode => ({
        key: `group-${moduleId}-${at}`,
        title,
        leaf: moduleCodes(Number(moduleId)),
        children: codes(list),
      })),
    },
  ]),
)

/** These codes as the role editor stores them: with the groups that they stand in. */
export const withGroups = (granted: string[]) => [
  ...granted,
  ...Object.values(powerList)
    .flatMap(({ items }) => items)
    .filter(({ children }) => children?.some(({ key }) => granted.includes(key)))
    .map(({ key }) => key),
]

const codesOf = (wanted: (group: Group) => boolean) =>
  Object.values(groups)
    .flat()
    .filter(wanted)
    .flatMap(([, list]) => codes(list).flatMap(({ key, leaf = [] }) => [key, ...leaf]))

export const agentPowers = ['agent', 'takeout', 'store', 'scrm', 'sv', 'im', ...codesOf(() => true)]
export const shopPowers = ['takeout', 'store', 'im', ...codesOf((group) => group[2] === 'shops')]
export const clerkPowers = [
  'takeout',
  'GetOrderList',
  'OrderFilter',
  'GetOrderDetail',
  'SetOrderStatus',
  'RefundFilter',
]
