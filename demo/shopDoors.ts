import { findMerchant, maySee } from './domains/merchants/merchantRecords'
import { Refusal, text, words, type Call } from './kit'
import { refuseOthers } from './ownRecords'

/** What a shop's account asks before it has chosen a shop: about itself, its shops, its chats and its documents. */
const withoutShop =
  /^(ai|file|im)\/|^(admin\/(info|logout|operateLogFilter)|app\/feedback|config\/(domain|todo)|scrm\/getWxWorkId)$|^merchant\/(fetchAccountMerchantList|fetchMerchantChain|fetchWechatBindCode)$/

/** By the first word of a path: all that shops may ask there. */
const open: Record<string, Set<string>> = {
  agent: words('area'),
  app: words('appInfo feedback'),
  'GET config': words(`
    checkWithdraw competeMerchant competeMerchantList distribute domain floor merchantPermission mpPlugin order
    promotionByMerchant promotionList promotionMerchant promotionMerchantLogFilter promotionStatisticsCount scrmRake
    takeoutMpWxDeliveryBase takeoutMpWxMerchantBase todo webviewConfig`),
  config: words(`
    aliAppHandle competeBalance ksAppHandle promotionBind promotionBindStatus rechargePromotionMerchant suixing todo
    ttAppHandle webviewConfig`),
  developer: words(''),
  mod: words('merchantStat modAppList modList rechargeAbility'),
  open: words(''),
  role: words(''),
  system: words(''),
  takeout: words('banner'),
}

/** By the first word of a path: what only the platform's people and its agents ask there. */
const closed: Record<string, Set<string>> = {
  admin: words(`
    admin adminList confirmPlatformStatic memberStatistic merchantStatisticResult orderSourceStatistic platformMch
    platformStatistic refreshPlatformStatic statisticResult subMch withdrawMch`),
  delivery: words(`
    areaTeamList balance billingAgain bindDeliverer bindPlatformDeliverer bindTeam bindTeamStatus box boxDeviceInfo
    boxList boxOrderList ccBind ccUnBind checkWithdraw confirmWithdraw count delivererAccount delivererAccounts
    delivererAreaStatus delivererConfigList deliveryBalance floor floorAreaId floorStatistic healthList hub hubList
    hubStatus insuranceList kfwBind kfwUnBind logList merchantTeam orderBox orderBoxBind orderBoxBindDeliverer
    orderBoxList receiptSuccess refreshFloorStatistic refreshStatistic refreshTeamStatistic registerDeliverer
    shansongUrl statistic team teamCity teamList teamMerchantList teamStatistic withdrawList`),
  advertise: words('notifyList'),
  diy: words('diyLayout diyTabbar'),
  file: words('feedback feedbackList inform informStatus'),
  im: words('conversationListByAdmin conversationStatic'),
  member: words(`
    balanceScore banMember checkDistributor checkWithdrawDistributor count distributor distributorBalanceLogList
    distributorBalanceOrderList distributorLevel distributorLevelList distributorOrderList group info member orderStatic
    orderStaticList setDistributorLevel`),
  merchant: words(`
    addMerchantVip adjustMerchantBalance appBind appBindDetail appBindStatus appList banMerchant banVip bindMerchant
    bindMerchantTag bindMerchants bindTeam ccBind ccUnBind checkGoodsApply checkMerchantAccount checkMerchantAccountList
    checkMerchantWithdraw clearMerchantBalance confirmMerchantWithdraw copyMerchant createLinkCode createLinkCodeList
    createMerchant createMerchantTag createMerchantType declareLinkCodeToAlipay fetchAreaBaseItems
    fetchEnterMerchantAccountList fetchGoodsApplyList fetchLinkCodeList fetchMerchantAccountList
    fetchMerchantBalanceOrderList fetchSubMerchantBalanceList fetchVipOrderStatistic kfwBind kfwUnBind merchantList
    newUserPlatform pullRakeList pushRakeList removeLinkCode removeMerchant removeMerchantClerk removeMerchantTag
    removeMerchantType restoreMerchant setBannerBargainPriceGoods shansongUrl storeConfigList team teamCity teamList
    teamMerchantList transferMerchantBalance unbindMerchantTag updateAttachFeeConfig updateDingTalkConfig
    updateDouyinMpConfig updateGoodsApply updateKuaishouMpConfig updateLinkCode updateMerchantAccount
    updateMerchantAccountConfig updateMerchantTag updateMerchantType updateMerchantWithdrawConfig updateTakeoutConfig
    updateTakeoutSettleConfig vip vipDeliveryPlatform vipOrderList vipOrderPlatform withdrawSubMchBalance`),
  order: words('orderStatistics refundVip'),
  scrm: words('scrmDepartment wxAccount wxAccountList wxDeptList'),
}

/** By the first word of a path: what an agent only reads, as it holds for all areas. In a shop's console it is the shop's own. */
const keptByPlatform: Record<string, Set<string>> = {
  admin: words('withdrawMch'),
  agent: words(`
    agent agentBase agentConfig areaAgentId balance bindMerchant checkWithdraw confirmWithdraw modConfig withdrawConfig`),
  config: words(`
    aliAppHandle assets cache ksAppHandle kovraSmsBalance kovraSmsSign kovraSmsTmpl kovraVmsBalance kovraVmsTmpl
    paymentConfigList receiver recommendConfig takeoutMpAliUserBase ttAppHandle webviewConfig wxMenu`),
  developer: words('appBindByAreaIds appBindList appType appTypeBase developer disableDeveloper'),
  diy: words('diyLayout diyTabbar'),
  file: words('article articleGroup feedback inform informStatus'),
  member: words(`
    checkDistributor checkWithdrawDistributor distributor distributorLevel group inviter level setDistributorLevel`),
  merchant: words(`
    createMerchantTag createMerchantType removeMerchantTag removeMerchantType updateMerchantTag updateMerchantType`),
  mod: words('abilityAccount abilityBalance appVersion'),
  open: words('ability app'),
  scrm: words('wxAccount'),
  takeout: words('banner navigator notify'),
}

function refuseCommon({ merchantId, input }: Call, method: string, path: string) {
  const [area = '', name = ''] = path.split('/')
  // A shop's pictures become its banners also from outside its console.
  const isInShop = merchantId || (path === 'takeout/banner' && input.merchant_id)
  if (path === 'config/axn' || (method !== 'GET' && !isInShop && keptByPlatform[area]?.has(name)))
    throw new Refusal('由平台统一设置，代理不能修改')
}

function isOpen(method: string, path: string) {
  const [area = '', name = ''] = path.split('/')
  return (open[`${method} ${area}`] ?? open[area])?.has(name) ?? !closed[area]?.has(name)
}

/**
 * Refuses agents another's area, and a shop's account what lies beyond its shops. It holds the same permission codes as the
 * platform's people, for its own console.
 */
export function refuseElsewhere(call: Call, method: string, path: string) {
  const { source, account, merchantId, areaId, records, input } = call
  if (source === 'SYS') return
  if (source === 'AGENT' && areaId && !account.area_ids.includes(areaId)) throw new Refusal('没有权限', 40003)
  refuseOthers(call, method, path)
  if (source === 'AGENT') return refuseCommon(call, method, path)
  const shop = findMerchant(records, merchantId)
  if (merchantId && !(shop && maySee(shop, call))) throw new Refusal('没有权限', 40003)
  // An outside service's requests come through one path.
  const asked = /^(open|system)\/cli$/.test(path)
    ? { method: text(input.method), path: text(input.url).slice(1) }
    : { method, path }
  if (!isOpen(asked.method, asked.path) || (!merchantId && !withoutShop.test(asked.path))) throw new Refusal('没有权限')
}
