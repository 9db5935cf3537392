import type { Money } from '@/core/request'
import type { WorkPeriod } from './merchant'

interface Titled {
  id: number
  title: string
  thumb: string
}
interface Person {
  id: number
  avatar: string
  user_name: string
  mobile: string
}

/** When an offer runs, where and for whom. Switches are 1 yes, 2 no; times are Unix seconds. */
export interface ActivityTerms {
  start_at: number
  end_at: number
  is_week?: number
  /** 1 Monday to 7 Sunday. */
  week_list?: number[]
  is_period?: number
  period_at?: WorkPeriod[]
  /** Kinds of orders, as the orders' `types`. */
  scene?: number[]
  channel?: number[]
  level_id?: number
  /** Where a customer is sent who doesn't qualify: a page link as JSON text. */
  guide_url?: string
  /** Who may use it: 1 everybody, 6 contacts on enterprise WeChat, 7 members of fan groups, 10 member groups … */
  crowd?: number
  chat_list?: (number | string)[]
  goods_share?: number
  /** 1 all areas, 2 the platform alone, 3 those of `area_ids`. */
  select?: number
  is_all?: number
  area_id?: number
  area_ids?: number[]
  platform_subsidy?: Money
  agent_subsidy?: Money
  platform_subsidy_max?: Money
  agent_subsidy_max?: Money
  /** 1: shops join with shares of their own. */
  is_merchant?: number
  /** 1: shops must sign up. */
  is_join?: number
  tag_id?: number
  merchant_article_id?: number
  /** 1 shown, 3 by link only. */
  is_show?: number
}

/** A step of a reduction: from `fulfill` yuan on, `reduction` less. */
export interface ReductionTier {
  fulfill: Money
  reduction: Money
  reduction_percent?: number
  platform_subsidy?: Money
  agent_subsidy?: Money
}
/** A step of a present: from `fulfill` yuan on, this gift. */
export interface PresentTier {
  fulfill: Money
  /** `PresentKind`. */
  full_type: number
  red_id?: number
  goods_ids?: number[]
  quantity_list?: number[]
  goods?: (Titled & { price?: Money; start_num?: number; unit_num?: number })[]
  red?: { id: number; title: string }
  balance?: Money
  score?: number
  platform_subsidy?: Money
  agent_subsidy?: Money
  desc?: string
}

/** What any marketing activity has; its own rules stand in `values`. */
export interface Activity<Values extends object = object> extends ActivityTerms {
  id: number
  title: string
  desc?: string
  /** `ActivityType`. */
  types: number
  /** `ActivityStatus`. */
  status: number
  merchant_id?: number
  merchant?: Titled
  area?: Titled
  distributor_uid?: number
  red_activity?: RedPacketValues
  vip_order?: RedPacketValues
  /** Red packets taken and used so far. */
  limit_num_now?: number
  use_num?: number
  /** The kinds that it can't be used together with. */
  compete_activity?: number[]
  values?: Values
}

export type FullReduction = Activity<{ items: ReductionTier[] }>
export type DeliveryReduction = Activity<{ items: ReductionTier[] }> & { is_hub?: number }
export type FullSend = Activity<{ items: PresentTier[] }>
export type NewUserActivity = Activity<{ sub_min: Money; sub_price: Money }>

export interface SignInDay {
  day: number
  price?: Money
  score?: number
  /** 1: the reward can be claimed on this day. */
  get: number
}

export interface RedPacketValues {
  /** 1 a fixed amount, 2 a random one. */
  red_money_types?: number
  fixed_money?: Money
  random_min_money?: Money
  random_max_money?: Money
  random_math?: number
  requirement_money?: Money
  delivery_requirement_money?: Money
  crowd?: number
  crowd_types?: number
  chat_list?: (number | string)[]
  share_types?: number
  share_num?: number
  boost_red_id?: number
  boost_fee?: Money
  goods_list?: number[]
  signin_list?: object[]
  sign_in_type?: number
  /** A sign-in's rewards, by the number of the day. */
  ladder_list?: Record<string, SignInDay>
  show_desc?: boolean
  use_num?: number
  guide_url?: string
  bg_color?: string
  icon_bg_color?: string
  color?: string
  price_color?: string
  border_color?: string
  pre_icon?: string
  page_bg_color?: string
  page_bg_img?: string
  page_price_color?: string
  page_color?: string
  page_btn_bg?: string
  page_btn_color?: string
  share_cover?: string
  share_poster?: number
}

export interface RedPacket extends Activity<RedPacketValues> {
  use_start_at: number
  use_end_at: number
  /** How many there are. */
  limit_num: number
  limit_type?: number
  limit_times?: number
  limit_types?: number
  requirement?: number
  goods_types?: number
  red_id?: number
  tag?: string
  is_vip?: number
}

/** A red packet in a customer's hands. */
export interface RedPacketLog {
  id: number
  red_id: number
  title: string
  money: Money
  /** 1 to use, 2 used, 3 expired, 5 being paid, 6 withdrawn. */
  status: number
  red_type: number
  is_sys: number
  sys_type: number
  member?: Person
  inviter?: Person & { is_vip: number }
  order_number?: string
  created_at: number
  use_end_at: number
  use_at: number
  end_at: number
}

/** One shop's part of an activity, per cent. */
export interface MerchantSubsidySplit {
  id?: number
  merchant_id: number
  activity_id?: number
  platform_subsidy: number
  agent_subsidy: number
  merchant_subsidy: number
  is_join: number
  merchant: { title: string; thumb: string }
}

/** A kind of activity as the marketing centre offers it; `keys` is its path in the workbench. */
export interface ActivityTypeEntry {
  types: number
  title: string
  desc: string
  thumb: string
  total: number
  keys: string
}

export interface CouponPackage {
  id?: number
  title: string
  thumb: string
  desc: string
  old_price: Money
  pay_price: Money
  new_user_price: Money
  vip_price: Money
  list: { id: number; num: number; red?: Partial<RedPacket> }[]
  inventory: number
  /** 1 each day, 2 in all. */
  inventory_types: number
  limit_type: number
  limit_times: number
  is_vip: number
  status: number
  /** Days; 0 as its red packets say. */
  use_time: number
  start_at: number
  end_at: number
  is_week: number
  week_list: number[]
  is_period?: number
  period_at: WorkPeriod[]
  is_platform?: number
  merchant_id?: number
  types?: number
}

export interface CouponPackageLog {
  id: number
  uid: number
  member?: Omit<Person, 'id'> & { real_name: string }
  combo?: Titled
  merchant?: { title: string }
  order_number?: string
  pay_number?: string
  pay_id: number
  pay_price: Money
  pay_types: number
  pay_at: number
  created_at: number
  end_at: number
  /** 1 paid, 2 being paid, 3 cancelled, 5 to be confirmed by hand, 6 disabled, 7 refunded. */
  status: number
}

export interface VipActivity {
  id?: number
  area_id?: number
  title: string
  pay_price: Money
  new_user_price: Money
  first_price: Money
  old_price: Money
  platform_percent?: number
  /** The red packets for orders and for delivery fees that a member gets, and how many. */
  order_activity_id: number
  order_activity?: Partial<RedPacket>
  order_activity_num?: number
  delivery_activity_id: number
  delivery_activity_num?: number
  /** Days. */
  use_time?: number
  add_items?: VipAddItem[] | null
  add_activity_id?: number
  is_all?: number
  status: number
  limit_times?: number
}
/** Red packets that a member may buy on top. */
export interface VipAddItem {
  id?: number
  title: string
  /** The pack makes the member's own red packet larger. */
  update?: boolean
  add_activity_id?: number
  add_activity?: Partial<RedPacket>
  add_activity_num: number
  fixed_money: Money
  add_num_limit: number
  /** The list price, and what the member pays. */
  pay_price: Money
  add_price: Money
  platform_subsidy?: Money
  agent_subsidy?: Money
}

export interface VipOrder {
  id: number
  pay_id: number
  pay_number: string
  order_id?: number
  order_number?: string
  /** 1 paid, 2 being paid, 3 cancelled, 4 refunded. */
  status: number
  is_platform: number
  pay_types: number
  pay_price?: Money
  member: Person & { real_name: string }
  area?: Titled
  created_at: number
  end_at: number
}

/** The terms of one goods item's special price. */
export interface BargainPriceRule extends ActivityTerms {
  id?: number
  /** `GoodsActivityKind`: tenths of the price, a price, or so much less. */
  types: number
  discount: number
  limit_type?: number
  limit_num?: number
  max_number: number
  day_max_type?: number
  day_max_number?: number
  inventory: number
  /** 1 each day, 2 in all. */
  inventory_types: number
  sort?: number
  subsidy_type?: number
  status: number
}
export interface BargainPrice {
  id: number
  goods_id: number
  title: string
  sku: string
  images: string
  price: Money
  merchant: Titled
  area_item: Titled
  sales: number
  m_sales: number
  level_id?: number
  item: BargainPriceRule
}
/** Special prices for several goods at once. */
export interface GoodsActivity extends Partial<Omit<BargainPriceRule, 'status'>> {
  /** The shop's whole-order limit: 1 none, 2 one portion, 3 more. */
  order_limit_types?: number
  week: never[]
  list: (Partial<BargainPriceRule> & { goods_id: number; sku_id?: number })[]
}

export interface LuckyDrawPrize {
  id?: number
  title?: string
  name?: string
  desc?: string
  image: string
  /** Per cent. */
  odds: number
  limit_times?: number
  /** 1 a red packet, 2 balance or points, 3 a thing. */
  types: number
  /** The red packet's activity. */
  prize_id?: number
  red_id?: number
  red?: { id?: number; title?: string }
  /** 1 no red packet is chosen, 3 one is. */
  redSelect?: number
  platform_subsidy?: Money
  agent_subsidy?: Money
  balance?: Money
  score?: number
  is_draw_down?: number
  /** JSON text. */
  values: string
}
export interface LuckyDraw extends ActivityTerms {
  id?: number
  title: string
  types: number
  desc: string
  score: number
  select_ids?: number[]
  select_merchant_list?: Titled[]
  area_item?: Titled
  prizes?: LuckyDrawPrize[]
  limit_type: number
  limit_times?: number
  free_type: number
  free_times?: number
  status: number
  /** The page's looks as JSON text. */
  values: string
  merchant_id?: number
}
export interface PrizeRecord {
  id: number
  lucky_id: number
  prize: { title: string; image: string }
  member: Person
  member_id: number
  created_at: number
  /** 1 being given out, 2 waits, 3 given out, 4 failed. */
  status: number
  remark: string
}

/** Stamps on a card that end in a reward. */
export interface PointCard extends ActivityTerms {
  id?: number
  title: string
  point_card: {
    title: string
    times: number
    use_num: number
    requirement?: number
    requirement_child?: number
    requirement_ids?: number[]
    /** `bonus_id` holds the red packet's id once one was picked. */
    bonus: {
      bonus_id: number[] | number
      red?: { id: number; title: string }
      redSelect?: number
      types?: number
      balance?: Money
      score?: number
      title?: string
      crowd?: number
    }
    /** The card's looks as JSON text. */
    values: string
  }
}

/** From `fulfill` yuan on, points may pay `percent` of the order. */
export interface ScoreTier {
  fulfill?: number
  percent?: number
  platform_subsidy?: number
  agent_subsidy?: number
}

/** Points that pay part of an order. */
export interface ScoreExchange extends Partial<ActivityTerms> {
  id?: number
  title: string
  score: {
    /** This many points are worth one yuan. */
    unit?: number
    max_balance?: Money
    items: ScoreTier[]
    /** 1 as much as fits, 2 as the customer likes. */
    types: number
    crowd?: number
    chat_list?: (number | string)[]
  }
}
