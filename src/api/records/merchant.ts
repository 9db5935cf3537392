import type { Money } from '@/core/request'
import type { DeliveryZone } from './delivery'

/** From `s` to `e`, each "HH:mm", on the weekdays 1 (Monday) to 7; no weekdays mean every day. */
export interface WorkPeriod {
  s: string
  e: string
  week_list?: number[]
}

export interface Titled {
  id: number
  title: string
  thumb?: string
}

/** The shop's own words for the steps of an order, and how its page looks. */
export interface MerchantStyles {
  dining_label?: string
  delivery_label?: string
  deliverer_label?: string
  pick_label?: string
  thumb_mode?: string
  /** A designed page and a document that the shop's page shows. */
  page_id?: number
  article_id?: number
  btn?: { label: string; link: string; icon: string }
  layout?: { navBackground?: string }
}

export interface Merchant {
  id: number
  title: string
  thumb: string
  mobile: string
  /** `MerchantStatus`. */
  status: number
  /** `OpenStatus`. */
  open_status: number
  /** `BanStatus`; its reason is in `remark`. */
  ban_status: number
  /** `DisplayStatus`. */
  display_status: number
  remark?: string
  sort: number
  /** What kind of business it is: 0 default, 1 dining, 2 quick retail, 3 services, 4 lodging, 5 home services. */
  types: number
  /** `PurchaseMode`: a supplier has purchase prices. */
  is_purchase: number
  first_type_id: number
  first_type?: MerchantType
  second_type_id?: number
  second_type?: MerchantType
  province?: string
  city?: string
  district?: string
  address: string
  lat: number
  lng: number
  area_id: number
  area?: Titled
  work_at: WorkPeriod[]
  /** Above 0 in a chain: 1 franchise, 2 run by the head shop itself. */
  chain_type: number
  /** The head shop of a branch; 0 for a head shop or a single shop. */
  pid: number
  /** The most shops the chain may hold; 0 has no limit. */
  chain_num?: number
  chain_rake?: ChainRake
  /** Both 1 on, 2 off. Any other stored value travels back as it came. */
  is_chain_balance?: number
  store_chain_rake?: number
  styles?: MerchantStyles
  /** The shop's account on enterprise WeChat. */
  wx_work_account?: string
  complex_score?: number
  merchant_score?: number
  goods_score?: number
  delivery_score?: number
  seller_said?: string
  license_no?: string
  /** Unix seconds; 0 when not set. */
  license_time?: number
  business_license?: string
  food_service_license?: string
  /** The licence as it was read from its picture, by the document's own labels. */
  business_data?: Record<string, string>
  food_safety_level?: number
  /** The film address of a kitchen that is shown live. */
  live_player?: string
  lazy_loading?: number
  tag_id?: number
  tag?: MerchantTag
  create_time: number
  update_time?: number
}

/** A shop category. Only top-level categories have sub-categories, in `list`. */
export interface MerchantType {
  id: number
  /** 0 for a top-level category. */
  pid: number
  p_item?: { id: number }
  title: string
  thumb: string
  images?: string[]
  sort?: number
  /** 1 enabled, 2 disabled. */
  status: number
  /** 1 marks a built-in category, which can be neither edited nor deleted. */
  initial?: number
  list?: MerchantType[]
}

export interface MerchantTag {
  id: number
  title: string
  thumb?: string
  bg_color: string
  color: string
  /** How much a shop with this tag is put forward, 0 to 127. */
  score: number
  /** Hours that the tag stays on a shop; 0 for ever. */
  effective_time: number
  /** 0 default, 1 new shop. */
  types: number
  initial?: number
  status?: number
}

/** From an amount of `price` yuan on, `percent` per cent. */
export interface RakeStep {
  price: Money
  percent: number
}

/** The commission on one kind of order. */
export interface RakeRecord {
  /** 1 a fixed amount, 2 by steps, 3 one percentage of `rake_percent_types`, 4 a percentage for each part, 5 a percentage of what was paid. */
  rake_method?: number
  rake_fix?: Money
  rake_balance?: RakeStep[]
  /** What a percentage is taken on: 1 goods, 2 boxes, 3 packing, 4 the shop's own delivery fee. */
  rake_percent_types?: number[]
  rake_percent?: number
  rake_goods_percent?: number
  rake_box_percent?: number
  rake_package_percent?: number
  rake_delivery_percent?: number
  rake_pay_percent?: number
  rake_min?: Money
  rake_max?: Money
}

export interface ChainRake {
  takeout_rake?: RakeRecord
  store_rake?: RakeRecord
  pick_up_rake?: RakeRecord
  fpay_rake?: RakeRecord
}

/** How much of an order's promoter commission each side bears and earns, per cent. */
export interface DistributeShare {
  first_percent?: number
  second_percent?: number
  third_percent?: number
  platform_percent?: number
  agent_percent?: number
}
export interface DistributeRake {
  delivery_rake?: DistributeShare
  pick_up_rake?: DistributeShare
  store_rake?: DistributeShare
  fpay_rake?: DistributeShare
}

export interface ProviderBalance {
  available_amount: Money
  pending_amount?: Money
  online_balance?: Money
}

/** The commission of takeout orders stands in the record itself, its method in `rake_type`. */
interface TakeoutRake extends Omit<RakeRecord, 'rake_method'> {
  rake_type: number
}

/** A shop's account with the platform, which is also its application to join. Its `id` isn't the shop's. */
export interface MerchantAccount extends TakeoutRake {
  id: number
  merchant_id: number
  /** `MerchantAccountStatus`. */
  status: number
  merchant?: Merchant
  clerk?: Clerk
  mobile?: string
  delivery_method?: number
  balance: Money
  frozen_balance: Money
  delivery_balance: Money
  ladder_list?: RakeStep[]
  is_purchase?: number
  /** Set when the shop stands for a store of a brand. */
  cps_mch_id?: number
  premium_percent?: number
  mch_id?: string
  store_mch_id?: string
  ali_mch_id?: string
  ali_shop_id?: string
  tt_mch_id?: string
  wx_balance?: ProviderBalance
  ali_balance?: ProviderBalance
  tt_balance?: ProviderBalance
}

export interface Point {
  lng: number
  lat: number
}

/** A shop's settings: commissions, delivery, numbers at the payment providers. Its `id` is the shop's. */
export interface MerchantAccountConfig extends TakeoutRake {
  id: number
  merchant?: Merchant & { delivery_work_at?: WorkPeriod[] }
  ladder_list?: RakeStep[]
  pick_up_rake?: RakeRecord
  fpay_rake?: RakeRecord
  store_rake?: RakeRecord
  distribute_rake?: DistributeRake
  /** 3 delivers only inside the drawn zones. */
  deliver_type: number
  delivery_method: number
  area_list?: DeliveryZone[]
  delivery_work_at: WorkPeriod[]
  is_purchase: number
  is_separate: number
  withdraw_min: Money
  mch_id?: string
  store_mch_id?: string
  ali_mch_id?: string
  ali_shop_id?: string
  ks_mch_id?: string
  ks_shop_id?: string
  cps_mch_id?: number
  /** Whether the shop is authorised at the aggregated delivery service: 0 not offered, 1 yes, 2 not yet. */
  is_auth_qx?: number
  qx_merchant_id?: number
}

/** "superClerk" owns the shop's account, "mClerk" manages, "clerk" handles orders and goods. */
export type ClerkRole = 'clerk' | 'mClerk' | 'superClerk'

export interface Clerk {
  id: number
  /** The user account that became this clerk. */
  member_id: number
  names: string
  nick_name?: string
  real_name: string
  avatar: string
  mobile: string
  gender?: number
  /** 1 enabled, 2 disabled. */
  status: number
  /** In the shop that asked; empty in lists of the platform. */
  role?: ClerkRole | ''
  /** 1 WeChat, 10 enterprise WeChat, 3 app, 6 speech and SMS. */
  notify_channel?: number[]
  /** 1 keeps the department on enterprise WeChat in step. */
  sync_scrm?: number
  wx_work_id?: string
  open_id?: string
  h5_wx_openid?: string
  mp_wx_openid?: string
  cid?: string
  ali_account?: string
  bank_code?: number
  bank_account?: string
  merchant_list?: Titled[] | null
  created_at: number
}

export interface MerchantAppraise {
  id: number
  created_at: number
  order_id?: number
  order_number: string
  is_anonymous?: number
  member_info?: { id: number; real_name: string; avatar: string; is_vip: number; user_name: string; mobile: string }
  merchant_id: number
  merchant?: Titled
  goods: { title: string }[]
  merchant_score: number
  goods_score: number
  deliverer_score: number
  comment: string
  img_list: string[]
  merchant_reply: string
  /** 1 shown to customers, 2 hidden. */
  status: number
}
