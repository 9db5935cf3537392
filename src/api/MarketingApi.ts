import { request, withQuery, type ItemResult, type ListResult, type Money, type Paging } from '@/core/request'
import type {
  Activity,
  ActivityTypeEntry,
  BargainPrice,
  BargainPriceRule,
  CouponPackage,
  CouponPackageLog,
  DeliveryReduction,
  FullReduction,
  FullSend,
  GoodsActivity,
  LuckyDraw,
  MerchantSubsidySplit,
  NewUserActivity,
  PointCard,
  PresentTier,
  PrizeRecord,
  RedPacket,
  RedPacketLog,
  ReductionTier,
  ScoreExchange,
  VipActivity,
  VipOrder,
} from './records/marketing'

export * from './records/marketing'

interface Id {
  id: number
}
interface Period {
  start_at?: number
  end_at?: number
}
/** What an editor sends: with an id it changes that activity, without one it begins a new one. */
type Form<Record extends object> = Partial<Record>

export const fetchActivityTypesList = () =>
  request<ListResult<ActivityTypeEntry>>({ url: 'merchant/activityTypesList', method: 'GET' })

export interface ActivityFilter extends Paging {
  status?: number
  types?: number
  area_id?: number
  merchant_id?: number
  pid?: number
  /** 1 the platform's, 2 a shop's. */
  is_platform?: number
  is_merchant?: number
  is_vip?: number
  keyword?: string
  merchant?: string
}
export const fetchActivityList = (query: ActivityFilter = {}) =>
  request<ListResult<Activity>>({ url: 'merchant/activityList', method: 'GET', params: query })
export const disableActivity = (activity: Id) =>
  request({ url: 'merchant/disableActivity', method: 'GET', params: activity, acts: true })
/** Who helped with a shared red packet. */
export const fetchShareActivity = (red: Id) =>
  request<{ share_items?: { member: { avatar: string; user_name: string; mobile: string; is_vip: number } }[] }>({
    url: 'merchant/shareActivity',
    method: 'GET',
    params: red,
  })
export interface RedPacketIssue {
  activity_id: number
  red_num: number
  member_id?: number
  member_ids?: number[]
  area_id?: number
  merchant_id?: number
  sys_type?: number
}
export const createActivityLog = (issue: RedPacketIssue) =>
  request({ url: 'merchant/activityLog', method: 'POST', data: issue })

export const fetchActivitySubsidyList = (query: Paging & { activity_id: number; keyword?: string }) =>
  request<ListResult<MerchantSubsidySplit>>({ url: 'merchant/activitySubsidyList', method: 'GET', params: query })
export const createActivitySubsidyBatch = (splits: { items: MerchantSubsidySplit[] }) =>
  request({ url: 'merchant/activitySubsidyList', method: 'POST', data: splits })
export const updateActivitySubsidy = (split: MerchantSubsidySplit & { edit?: boolean }) =>
  request({ url: 'merchant/activitySubsidy', method: 'PUT', data: split })
export const removeActivitySubsidy = (split: Id) =>
  request({ url: 'merchant/activitySubsidy', method: 'DELETE', data: split })
export const updateSubsidy = (tiers: Id & { items?: ReductionTier[]; delivery_items?: ReductionTier[] }) =>
  request({ url: 'merchant/subsidy', method: 'PUT', data: tiers })
export const updateSubsidyByPlatform = (subsidy: Id & { platform_subsidy: Money; agent_subsidy: Money }) =>
  request({ url: 'merchant/subsidyByPlatform', method: 'PUT', data: subsidy })

// Promotions of whole orders. These reads answer the record itself; id 0 asks for the one that runs.

export const fetchFullReduction = (query: Id) =>
  request<FullReduction>({ url: 'merchant/fullReduction', method: 'GET', params: query })
export const updateFullReduction = (activity: Form<FullReduction> & { items?: Partial<ReductionTier>[] }) =>
  request<Id>({ url: 'merchant/fullReduction', method: 'PUT', data: activity })
export const fetchNewUserActivity = (query: Id) =>
  request<Partial<NewUserActivity>>({ url: 'merchant/newUser', method: 'GET', params: query })
type NewUserAmount = 'sub_min' | 'sub_price' | `${'platform' | 'agent'}_subsidy${'' | '_max'}`
/** An empty amount travels as null. */
type NewUserForm = Omit<Form<NewUserActivity>, NewUserAmount> &
  Partial<Record<NewUserAmount, Money | null>> & { is_share?: number }
export const updateNewUserActivity = (activity: NewUserForm) =>
  request<Id>({ url: 'merchant/newUser', method: 'PUT', data: activity })
export const updateNewUserPlatformActivity = (activity: NewUserForm) =>
  request<Id>({ url: 'merchant/newUserPlatform', method: 'PUT', data: activity })
export const fetchDeliveryReduction = (query: Id) =>
  request<DeliveryReduction>({ url: 'merchant/deliveryReduction', method: 'GET', params: query })
export const updateDeliveryReduction = (activity: Form<DeliveryReduction> & { items?: Partial<ReductionTier>[] }) =>
  request<Id>({ url: 'merchant/deliveryReduction', method: 'PUT', data: activity })
export const fetchFullSend = (query: Id) =>
  request<FullSend>({ url: 'merchant/fullSend', method: 'GET', params: query })
export const updateFullSend = (activity: Form<FullSend> & { items?: Partial<PresentTier>[] }) =>
  request<Id>({ url: 'merchant/fullSend', method: 'PUT', data: activity })
export const fetchMerchantScore = (query: Id) =>
  request<ItemResult<ScoreExchange>>({ url: 'merchant/score', method: 'GET', params: query })
export const updateMerchantScore = (activity: { item: ScoreExchange }) =>
  request<Id>({ url: 'merchant/score', method: 'PUT', data: activity })

// Promotions of goods, and games.

/** `disable` true: the goods item is free of other offers. */
export const fetchGoodsActivity = (goods: Id) =>
  request<{ disable?: boolean }>({ url: 'merchant/goodsActivity', method: 'GET', params: goods })
export const createGoodsActivity = (rule: Partial<BargainPriceRule>) =>
  request<Partial<Id>>({ url: 'merchant/goodsActivity', method: 'POST', data: rule })
export const updateGoodsActivity = (activity: GoodsActivity) =>
  request<Partial<Id>>({ url: 'merchant/goodsActivity', method: 'PUT', data: activity })
export const fetchBargainPrice = (
  query: Paging & Period & { status?: number; area_id?: number; keyword?: string; merchant?: string } = {},
) => request<ListResult<BargainPrice>>({ url: 'merchant/bargainPrice', method: 'GET', params: query })
export const fetchBargainPriceDetail = (query: Id) =>
  request<ItemResult<BargainPrice>>({ url: 'merchant/bargainPriceDetail', method: 'GET', params: query })
export const removeBargainPrice = (prices: { ids?: number[]; goods_id?: number }) =>
  request({ url: withQuery('merchant/bargainPrice', prices), method: 'DELETE' })
export const fetchGoodsLimit = () => request<{ order_limit?: number }>({ url: 'merchant/goodsLimit', method: 'GET' })
export const updateGoodsLimit = (limit: { order_limit: number }) =>
  request({ url: 'merchant/goodsLimit', method: 'PUT', data: limit })

export const fetchLuckyDrawList = (
  query: Paging & Period & { /** Empty for all. */ status?: number | ''; area_id?: number; keyword?: string } = {},
) => request<ListResult<LuckyDraw>>({ url: 'merchant/luckyDrawList', method: 'GET', params: query })
export const fetchLuckyDraw = (query: Id) =>
  request<ItemResult<LuckyDraw>>({ url: 'merchant/luckyDraw', method: 'GET', params: query })
export const createLuckyDraw = (draw: { item: LuckyDraw }) =>
  request<Partial<Id>>({ url: 'merchant/luckyDraw', method: 'POST', data: draw })
export const updateLuckyDrawStatus = (draw: Id & { status: number }) =>
  request({ url: 'merchant/luckyDrawStatus', method: 'PUT', data: draw })
export const removeLuckyDraw = (draw: Id) => request({ url: 'merchant/luckyDraw', method: 'DELETE', data: draw })
export const fetchLuckyDrawLogList = (
  query: Paging & Period & { lucky_id?: number; status?: number; member_id?: number | string } = {},
) => request<ListResult<PrizeRecord>>({ url: 'merchant/luckyDrawLogList', method: 'GET', params: query })
export const createLuckyDrawLog = (prize: Id & { status: number }) =>
  request({ url: 'merchant/luckyDrawLog', method: 'POST', data: prize })
export const fetchPointCard = (query: Id) =>
  request<ItemResult<PointCard>>({ url: 'merchant/pointCard', method: 'GET', params: query })
export const updatePointCard = (card: { item: PointCard }) =>
  request<Id>({ url: 'merchant/pointCard', method: 'PUT', data: card })

// Red packets and packages of them.

export const fetchRedActivity = (query: Id) =>
  request<RedPacket>({ url: 'merchant/redActivity', method: 'GET', params: query })
export const updateRedActivity = (red: Form<RedPacket>) =>
  request<Id>({ url: 'merchant/redActivity', method: 'PUT', data: red })
export interface RedLogFilter extends Paging, Period {
  red_id?: number
  status?: number
  is_sys?: number
  sys_type?: number
  types?: number
  /** 1 the platform's, 2 the shops', 0 either. */
  is_platform?: number
  is_combo?: number
  is_merchant_vip?: number
  title?: string
  user_name?: string
  member_id?: number | string
  mobile?: string
  merchant_keyword?: string
  area_id?: number
}
export const fetchRedLogList = (query: RedLogFilter = {}) =>
  request<ListResult<RedPacketLog>>({ url: 'merchant/redLogList', method: 'GET', params: query })
export const banRedLog = (logs: { ids: number[] }) => request({ url: 'merchant/banRedLog', method: 'POST', data: logs })

export interface CouponPackageFilter extends Paging {
  ids?: number[]
  is_sys?: number
  is_platform?: number
  types?: number
  status?: number
  area_id?: number
  keyword?: string
}
export const fetchRedComboList = (query: CouponPackageFilter = {}) =>
  request<ListResult<CouponPackage>>({ url: withQuery('merchant/redComboList', query), method: 'GET' })
export const fetchRedCombo = (query: Id) =>
  request<ItemResult<CouponPackage>>({ url: 'merchant/redCombo', method: 'GET', params: query })
export const updateRedCombo = (change: { item: CouponPackage }) =>
  request<Partial<Id>>({ url: 'merchant/redCombo', method: 'PUT', data: change })
export const updateRedComboStatus = (change: { item: Id & { status: number } }) =>
  request({ url: 'merchant/redComboStatus', method: 'PUT', data: change })
export const grantRedComboByAdmin = (grant: Id & { uid: number; remark?: string }) =>
  request({ url: 'merchant/redComboByAdmin', method: 'PUT', data: grant })

export interface CouponPackageLogFilter extends Paging, Period {
  status?: number
  pay_types?: number
  is_platform?: number
  is_sum?: number
  area_id?: number
  mobile?: string
  uid?: string
  order_number?: string
  pay_number?: string
  combo_title?: string
  merchant_title?: string
}
export const fetchRedComboLogList = (query: CouponPackageLogFilter = {}) =>
  request<ListResult<CouponPackageLog>>({ url: 'merchant/redComboLogList', method: 'GET', params: query })
export const fetchRedComboLogStatistic = (query: CouponPackageLogFilter = {}) =>
  request<{ price: Money; num: number }>({ url: 'merchant/redComboLogStatistic', method: 'GET', params: query })
export const updateRedComboLogStatus = (log: Id & { status: number }) =>
  request({ url: 'merchant/redComboLogStatus', method: 'PUT', data: log })
/** `id` is the payment's. */
export const refundPayment = (payment: Id) => request({ url: 'order/refundPayment', method: 'POST', data: payment })

// Super membership.

interface Scope {
  area_id?: number
}
export const fetchVip = (query?: Scope) =>
  request<ItemResult<VipActivity | null>>({ url: 'merchant/vip', method: 'GET', params: query })
export const createVip = (vip: { item: VipActivity }) => request({ url: 'merchant/vip', method: 'POST', data: vip })
export const fetchVipOrderPlatform = (query: Scope & { id?: number } = {}) =>
  request<RedPacket>({ url: 'merchant/vipOrderPlatform', method: 'GET', params: query })
export const updateVipOrderPlatform = (red: Form<RedPacket>) =>
  request<Id>({ url: 'merchant/vipOrderPlatform', method: 'PUT', data: red })
export const fetchVipDeliveryPlatform = (query: Scope & { id?: number } = {}) =>
  request<RedPacket>({ url: 'merchant/vipDeliveryPlatform', method: 'GET', params: query })
export const updateVipDeliveryPlatform = (red: Form<RedPacket>) =>
  request<Id>({ url: 'merchant/vipDeliveryPlatform', method: 'PUT', data: red })
/** `vip_item` is the platform's red packet, `item` the shop's own. */
export const fetchVipOrderMerchant = (query: { id?: number } = {}) =>
  request<{ vip_item?: RedPacket; item?: RedPacket }>({
    url: 'merchant/vipOrderMerchant',
    method: 'GET',
    params: query,
  })
export const updateVipOrderMerchant = (red: Form<RedPacket>) =>
  request<Partial<Id>>({ url: 'merchant/vipOrderMerchant', method: 'PUT', data: red })

export interface VipOrderFilter extends Paging, Period {
  status?: number
  pay_types?: number
  is_platform?: number
  /** 1 add-on packs, 2 memberships. */
  is_add?: number
  area_id?: number
  mobile?: string
  name?: string
  uid?: number
  order_number?: string
  pay_number?: string
}
export const fetchVipOrderList = (query: VipOrderFilter = {}) =>
  request<ListResult<VipOrder>>({ url: 'merchant/vipOrderList', method: 'GET', params: query })
export const checkIsPay = (payment: { pay_number: string }) =>
  request<{ is_pay?: boolean }>({ url: 'merchant/checkIsPay', method: 'GET', params: payment })
/** With `is_restore` 1 the membership holds again. */
export const banVip = (membership: Id & { is_restore?: number }) =>
  request({ url: 'merchant/banVip', method: 'POST', data: membership })
export const addMerchantVip = (grant: Id & { uid: number }) =>
  request({ url: 'merchant/addMerchantVip', method: 'PUT', data: grant })
