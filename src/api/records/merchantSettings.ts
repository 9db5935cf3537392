import type { Money } from '@/core/request'
import type { RakeRecord, Titled, WorkPeriod } from './merchant'
import type { ReviewMode } from './takeoutSettings'

/** For which merchants settings are saved. */
export interface BatchScope {
  /** 1 merchants whose orders the platform delivers, 2 those that deliver themselves, 3 all, 4 `merchant_ids`, 5 `area_ids`, 6 those of the category `bd_id`, 7 those with the tag `tag_id`. */
  select?: number
  merchant_ids?: number[]
  area_ids?: number[]
  bd_id?: number | null
  tag_id?: number | null
  /** 1 keeps them for merchants to come, 2 not. */
  is_default?: number
  /** The settings to write; the others travel along unused. */
  keys?: string[]
}

export interface MerchantTakeoutConfig extends BatchScope {
  work_at?: WorkPeriod[]
  /** Unix seconds from which on sales are made up; 0 when unset. */
  virtual_sales_time?: number
  free_pay_platform?: number
  pick_up_address?: string
  pick_up_lat?: number
  pick_up_lng?: number
  package_portion?: number
  package_fee?: Money
  platform_package_portion?: number
  platform_package_fee?: Money
  is_scheduled?: number
  scheduled_min_day?: number
  scheduled_max_day?: number
  is_refund?: number
  lazy_loading?: number
}

/** The commission of takeout orders stands in the record itself. */
export interface TakeoutSettleConfig extends BatchScope, RakeRecord {
  pick_up_rake?: RakeRecord
  fpay_rake?: RakeRecord
  store_rake?: RakeRecord
}

export interface MerchantWithdrawConfig extends BatchScope {
  withdraw_cycle?: number
  withdraw_min?: Money
  withdraw_percent?: number
  withdraw_fee_min?: Money
  withdraw_fee_max?: Money
  withdraw_max?: Money
}

/** From `min` on, every `unit` of the measure adds `unit_fee`. */
export interface AttachFeeLadder {
  min?: number
  unit: number
  unit_fee: Money | null
  add_time?: number
}

/** A rule that adds a tip or a service charge to takeout orders. Switches are 1 yes, 2 no. */
export interface AttachFee {
  id?: number
  /** Names a rule within settings that weren't saved yet. */
  guid?: string
  /** 1 can't be deleted. */
  initial?: number
  status: number
  title: string
  desc?: string
  /** 3 a tip, 1 and 2 services. */
  types: number
  /** What the steps of `list` measure; 0 for none. */
  attach_types?: number
  fee: Money | null
  max_fee?: Money
  list?: AttachFeeLadder[]
  platform_percent?: number
  chain_percent?: number
  merchant_percent?: number
  deliverer_percent?: number
  platform_get_tip_percent?: number
  action_type?: string[]
  work_at?: WorkPeriod[]
  is_required: number
  loc_type?: number[]
  free_status?: number
  /** Minutes by which an order comes later, or earlier when below 0. */
  add_time?: number
  link?: string
}
export interface AttachFeeConfig extends BatchScope {
  list?: AttachFee[]
}

export interface DingTalkConfig {
  corp_id?: string
  app_key?: string
  app_secret?: string
}

/** A goods item of a running activity that the home page can recommend. */
export interface BargainPriceGoods {
  id: number
  title: string
  sku?: string
  images: string
  merchant?: Titled
  /** 1 a discount, 2 a special price, 3 a reduction. */
  item: { types: number; discount: Money; start_at: number; end_at: number }
  sales: number
  m_sales: number
  /** 2 recommended, 1 not. */
  score: number
}

/** Whether and how a shop's members keep money with it. Switches are 1 yes, 2 no. */
export interface StoredValueConfig {
  is_recharge: number
  diy_recharge: number
  min_recharge: number
  /** 0 supervised: the money is the shop's as members spend it; 1 free. */
  recharge_type?: number
  level?: number
  send_red?: RedPacketGift[]
  first_send_red?: RedPacketGift[]
}

export interface RedPacketGift {
  id: number
  num: number
  log_id?: number
  activity?: { id: number; title: string }
}

/** What a member gets for topping up, and more the first time. */
export interface StoredValueRule {
  id: number
  title: string
  balance?: Money
  send_balance?: Money
  send_score?: number
  send_red: RedPacketGift[]
  level_id?: number
  level?: { title: string }
  is_first: number
  first_send_balance?: Money
  first_send_score?: number
  first_send_red: RedPacketGift[]
  first_level_id?: number
  first_level?: { title: string }
  status: number
}

/** Growth and points of members: given for each order (1), each goods item (2) or each yuan (3). */
export interface MemberScoreConfig {
  is_grow_score: number
  grow_score_type: number
  grow_score_unit?: number
  is_score: number
  score_type: number
  score_unit?: number
  /** Days until unused points lapse; 0 for never. */
  score_expiration_time: number
}

/** The user app on Douyin or Kuaishou. */
export interface MpConfig extends ReviewMode {
  app_title?: string
  app_secret?: string
  token?: string
  goods_type?: number
  app_id?: string
  bundle_id?: string
  sp_app_id?: string
  transaction_id?: string
  transaction_pwd?: string
  mp_private_key?: string
  mch_id?: string
  sub_mch_id?: string
  limit_pay_way_list?: number[]
  goods_thumb?: string
}
export interface MpVersion {
  version: string
  version_desc?: string
  status?: number
}

/** A printer, speaker or other device of a shop that its vendor reaches over the internet. */
export interface CloudPrinter {
  id: number
  title: string
  /** The device model. */
  brand: number
  /** 1 enabled, 2 disabled. */
  status: number
  /** As the device reports: 0 unknown, 1 fine, 2 faulty, 3 offline, 4 error. */
  work?: number
  message?: string
  print_data: {
    sn: string
    key?: string
    user?: string
    user_key?: string
    title?: string
    position?: string
    times?: number
    /** The scenes it serves; none for all. */
    action_type?: string[]
    /** The goods categories it prints; none for whole orders. */
    goods_type?: number[]
    plan?: number
  }
}

/** A link or code that leads into the client apps. */
export interface LinkCode {
  id: number
  title: string
  types: number
  path: string
  code?: string
  /** Read: the moment it lapses, Unix seconds. Written: for how many days it holds. 0 for ever; left out, it stays. */
  expiration_time?: number
  times?: number
  /** 1 can't be deleted. */
  status?: number
  desc?: string
  thumb?: string
  mp_thumb?: string
  appid?: string
  app_id?: string
  user?: string
  poster?: number
  remark?: string
  is_hyaline?: boolean
  msg?: { appid?: string; ali_appid?: string }
  ali_shop_name?: string
  ali_shop_id?: string
}

/** Empty codes, numbered from `min` to `max` behind the prefix `title`. */
export type LinkCodeBatch = Partial<LinkCode> & { types: number; min?: number; max?: number }

/** An article that a shop shows as an announcement. */
export interface MerchantInform {
  id: number
  article_id: number
  article?: Titled
  title?: string
  status: number
  popup: number
  types: number
}
