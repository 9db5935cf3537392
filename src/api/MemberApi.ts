import { digestPasswords } from '@/core/password'
import { request, withQuery, type ItemResult, type ListResult, type Money, type Paging } from '@/core/request'
import type { BalanceLog } from './records/money'

/** A user of the customer apps. In a shop's list `id` is the membership and `user_id` the member. */
export interface Member {
  id: number
  user_id?: number
  /** Of a member who was picked in a shop: its own record of him. */
  membership_id?: number
  user_name: string
  names?: string
  real_name: string
  avatar: string
  mobile: string
  /** 1 male, 2 female, 0 not told. */
  gender: number
  /** 1 normal, 2 banned. */
  status: number
  balance: Money
  /** Bonus money held beside the balance. */
  swell_balance: Money
  score: number
  level_id: number
  group_id: number
  is_vip: number
  vip_end_at?: number
  register_at: number
  order_num?: number
  order_money?: Money
  inviter_info?: { id: number; user_name: string; avatar: string }
  /** The code of the member's plastic card. */
  entity_code?: string
  // Who the member is on each channel.
  cid?: string
  h5_wx_openid?: string
  mp_wx_openid?: string
  wx_work_id?: string
  ali_user_id?: string
  mp_tt_openid?: string
  mp_ks_openid?: string
  mp_qq_openid?: string
  ding_talk_union_id?: string
  mag_user_id?: string
}
export type MemberForm = Partial<Member> & { password?: string }
export type MemberOwner = Pick<Member, 'id' | 'user_name' | 'real_name' | 'mobile' | 'avatar'>

/** A membership at a shop or in a module. */
export interface MerchantMember {
  id: number
  user_id: number
  group_id: number
  entity_code?: string
  user_info: Member
}

export interface MemberLevel {
  id: number
  title: string
  icon: string
  thumb?: string
  /** The rank; no two levels share one. */
  level: number
  grow_score: number
  order_num: number
  order_money: Money
  /** 1 disabled. */
  disabled: number
  score_mul: number
  /** In tenths of the price; 0 and 10 give no discount. */
  discount?: number
  /** 1: the discount holds on the days of `week_list` only; `is_period` likewise. */
  is_week: number
  week_list: number[]
  is_period: number
  period_at: { s: string; e: string }[]
  /** Kinds of order: 1 delivery, 2 pick-up, 3 in the shop, 4 face to face. */
  scene: number[]
  upgrade_bonus: { id: number; num: number; log_id?: number; activity?: { id: number; title: string } }[]
}

export interface MemberGroup {
  id: number
  title: string
  icon: string
  names?: string
  order_price?: number
  order_num?: number
  score?: number
  level?: number
  disabled?: number
}

export interface MemberBalanceLog extends BalanceLog {
  swell_balance: Money
  /** 1: settled by splitting the payment. */ is_log?: number
  user_info?: MemberOwner
}

export interface ScoreLog {
  id: number
  order_number: string
  created_at: number
  source: number
  score: number
  before_score: number
  after_score: number
  merchant_score: number
  before_merchant_score: number
  after_merchant_score: number
  remark: string
  user_info: MemberOwner
}

export interface MemberRecharge {
  id: number
  order_number: string
  pay_number: string
  created_at: number
  types: number
  /** The shop where the money can be spent, 0 for the platform. */
  merchant_id: number
  /** 1 being paid, 2 done, 3 failed, 4 refunded. */
  status: number
  pay_price: Money
  balance: Money
  score: number
  remark: string
  user_info: MemberOwner
}

export interface MemberAddress {
  id: number
  uid?: number
  member?: Pick<Member, 'avatar' | 'user_name' | 'mobile'>
  name: string
  mobile: string
  gender: number
  /** The place as the map knows it; `address` adds door and room. */
  poi_address: string
  address: string
  province: string
  city: string
  district: string
  longitude: number
  latitude: number
  /** The storey of a building, 0 for a place on the map. */
  floor_id: number
  floor?: number
  area_list?: { id: number; title: string; thumb: string }[]
  /** False where the shop doesn't deliver. */
  is_able?: boolean
}

/** `types`: 1 adds, 2 subtracts, 3 sets the balance; the points' own last kind is 4. */
export interface BalanceScoreChange {
  id: number
  balance?: number
  score?: number
  types: number
  remark: string
}

export interface MemberQuery extends Paging {
  keyword?: string
  status?: number | ''
  level_id?: number | ''
  group_id?: number | ''
  mod_id?: number | ''
  merchant_id?: number
  area_id?: number
  /** 1 descending, 2 ascending. */
  sort_id?: number
  sort_balance?: number
  is_wechat?: boolean
}
export interface MemberLogQuery extends Paging {
  mid?: number | string
  order_number?: string
  types?: number
  pay_types?: number
  start_at?: number
  end_at?: number
}
export interface ScoreLogQuery extends Paging {
  mid?: number | string
  uid?: number | string
  is_platform?: number
  order_number?: string
  status?: number
  source?: number
  start_at?: number
  end_at?: number
  start?: number
  end?: number
}
export interface MemberRechargeQuery extends Paging {
  uid?: number | string
  merchant_id?: number
  order_number?: string
  status?: number
  is_platform?: number
  start_at?: number
  end_at?: number
}
export interface MemberAddressQuery extends Paging {
  address?: string
  mobile?: string
  keyword?: string
  uid?: number
  floor_id?: number | string
}
export interface MemberStatQuery {
  start_at?: number
  end_at?: number
  is_sum?: 1
  select_type?: 1
  area_id?: number
}
export interface MemberStat {
  /** The label of the day. */ time: string
  new_member_num: number
  member_num: number
}
export interface OldNewMember {
  old_member: number
  new_member: number
}
export interface MemberRetention {
  active_member: number
  silent_member: number
  lost_member: number
  give_up_member: number
}

export type MemberSegment = `${'' | 'outflow_'}${'high' | 'low'}_count_${'high' | 'low'}_price`
/** How many members order often or seldom, spend much or little, and how many of each no longer come. */
export type MemberOrderStat = Record<MemberSegment, number>
export interface SegmentMember extends Pick<Member, 'id' | 'avatar' | 'mobile' | 'balance' | 'score'> {
  names: string
  order_num: number
  order_money: Money
  pay_price: Money
  last_order_time: number
}

export const fetchMemberFilter = (query: MemberQuery) =>
  request<ListResult<Member>>({ url: 'member/memberFilter', params: query })
export const fetchModMember = (query: MemberQuery) =>
  request<ListResult<Member>>({ url: 'member/modMember', params: query })
export const fetchSelectMember = (query: MemberQuery) =>
  request<ListResult<Member>>({ url: 'member/selectMember', params: query })
export const fetchMemberInfo = (query: { id: number }) =>
  request<{ user_info?: Member }>({ url: 'member/info', params: query })
export const fetchMerchantMember = (query: { id?: number; member_id?: number }) =>
  request<ItemResult<MerchantMember>>({ url: 'member/merchantMember', params: query })
export const fetchMemberByCode = (query: { code: string }) =>
  request<{ member?: Member }>({ url: 'member/memberByCode', params: query })
export const createMember = (member: MemberForm) =>
  request<{ id: number; created_at: number }>({ url: 'member/member', method: 'POST', data: digestPasswords(member) })
export const updateMember = (member: MemberForm) =>
  request({ url: 'member/member', method: 'PUT', data: digestPasswords(member) })
export const removeMember = (members: { ids: number[] }) =>
  request({ url: 'member/member', method: 'DELETE', data: members })
export const removeMerchantMember = (member: { id: number }) =>
  request({ url: 'member/merchantMember', method: 'DELETE', data: member })
/** `ban` is the new status: 2 bans, 1 frees. */
export const banMember = (change: { ids: number[]; ban: number }) =>
  request({ url: 'member/banMember', method: 'POST', data: change })
export const banMerchantMember = (change: { ids: number[]; ban: number }) =>
  request({ url: 'member/banMerchantMember', method: 'POST', data: change })
export const updateGroupMember = (change: { uid: number[]; gid: number }) =>
  request({ url: 'member/groupMember', method: 'PUT', data: change })
export const updateBalanceScore = (change: BalanceScoreChange) =>
  request({ url: 'member/balanceScore', method: 'PUT', data: change })
/** `id` is the membership at the shop. */
export const updateMerchantMemberBalanceScore = (change: BalanceScoreChange) =>
  request({ url: 'member/merchantMemberBalanceScore', method: 'PUT', data: change })
export const rechargeMember = (wish: { balance: number; member_id: number }) =>
  request<{ pay_number: string }>({ url: 'member/recharge', method: 'POST', data: wish })
export const updateEntityCode = (card: { id: number; entity_code: string }) =>
  request({ url: withQuery('member/entityCode', card), method: 'PUT' })
export const fetchRedMemberNum = (query: { uid: number }) =>
  request<{ merchant_red_num?: number; platform_red_num?: number }>({ url: 'member/redMemberNum', params: query })
export const fetchMemberInviteList = (query: Paging & { uid: number }) =>
  request<ListResult<Member>>({ url: 'member/memberInviteList', params: query })
export const fetchMemberCount = () => request<{ total?: number }>({ url: 'member/count' })

export const fetchMemberLevelList = (query?: Paging & { merchant_id?: number }) =>
  request<ListResult<MemberLevel>>({ url: 'member/levelList', params: query })
export const fetchMemberLevel = (query: { member_id: number; merchant_id?: number }) =>
  request<{ level?: MemberLevel }>({ url: 'member/level', params: query })
export const createMemberLevel = (level: Partial<MemberLevel>) =>
  request({ url: 'member/level', method: 'POST', data: level })
export const updateMemberLevel = (level: Partial<MemberLevel> & { id: number }) =>
  request({ url: 'member/level', method: 'PUT', data: level })
export const removeMemberLevel = (level: { id: number }) =>
  request({ url: 'member/level', method: 'DELETE', data: level })
export const fetchMemberGroupList = () => request<ListResult<MemberGroup>>({ url: 'member/groupList' })
export const createMemberGroup = (group: Partial<MemberGroup>) =>
  request({ url: 'member/group', method: 'POST', data: group })
export const updateMemberGroup = (group: Partial<MemberGroup> & { id: number }) =>
  request({ url: 'member/group', method: 'PUT', data: group })
export const removeMemberGroup = (group: { id: number }) =>
  request({ url: 'member/group', method: 'DELETE', data: group })

export const fetchMemberLogFilter = (query: MemberLogQuery) =>
  request<{ list?: MemberBalanceLog[]; total?: number }>({ url: 'member/logFilter', params: query })
export const fetchScoreLogList = (query: ScoreLogQuery) =>
  request<{ list?: ScoreLog[]; total?: number }>({ url: 'member/scoreLogList', params: query })
export const fetchRechargeFilter = (query: MemberRechargeQuery) =>
  request<ListResult<MemberRecharge>>({ url: 'member/rechargeFilter', params: query })
export const refundRecharge = (recharge: { pay_number: string }) =>
  request({ url: 'order/refundRecharge', params: recharge, acts: true })
export const fetchAddressList = (query: MemberAddressQuery) =>
  request<ListResult<MemberAddress>>({ url: 'member/addressList', params: query })
export const fetchAddressListByMerchant = (query: { merchant_id: number; uid: number }) =>
  request<ListResult<MemberAddress>>({ url: 'member/addressListByMerchant', params: query })
export const updateAddress = (address: MemberAddress) =>
  request({ url: 'member/address', method: 'PUT', data: address })
export const removeAddress = (address: { id: number }) =>
  request({ url: 'member/address', method: 'DELETE', data: address })
export const removeAddressList = (addresses: { ids: number[] }) =>
  request({ url: 'member/addressList', method: 'DELETE', data: addresses })

export const fetchMemberStatistic = (query: MemberStatQuery) =>
  request<ListResult<MemberStat>>({ url: 'admin/memberStatistic', params: query })
export const fetchMemberRetention = (query?: MemberStatQuery) =>
  request<ListResult<MemberRetention>>({ url: 'member/memberRetention', params: query })
export const fetchOldNewMember = (query: MemberStatQuery) =>
  request<ListResult<OldNewMember>>({ url: 'member/oldNewMember', params: query })
export const fetchMemberOrderStatic = () => request<MemberOrderStat>({ url: 'member/orderStatic' })
/** The members of one of those groups, 1 to 8. */
export const fetchMemberOrderStaticList = (query: Paging & { types: number }) =>
  request<ListResult<SegmentMember>>({ url: 'member/orderStaticList', params: query })
