import type { Money } from '@/core/request'
import type { DeliveryOrder } from './delivery'
import type { ComboGoods, ComboGroup } from './goods'
import type { MerchantStyles } from './merchant'

/** Times are Unix seconds, flags are 1 for yes; a field that is missing counts as empty. */
export interface Order {
  id: number
  order_number: string
  /** The shop's daily number of the order. */
  merchant_number: number
  /** Pick number with its letter, or several joined by ",". */
  type_number: string
  /** Number on the outside platform that the order came from. */
  platform_number?: string
  /** Empty while the order is unpaid. */
  transaction_id: string
  pay_transaction_id?: string
  platform_pay_transaction_id?: string
  /** The shop's own payment numbers (WeChat, Alipay), where the order was paid to one. */
  mch_id?: string
  ali_mch_id?: string

  /** `OrderType`. */
  types: number
  /** `OrderStatus`. */
  status: number
  /** `DeliveryStatus`. */
  delivery_status: number
  /** `DeliveryMethod`. */
  delivery_method: number
  /** `RefundStatus`, or `HubRefundStatus` of an order of the aggregated delivery service. */
  refund_status: number
  refund_source?: number
  /** Why an outside delivery failed. */
  abnormal_status?: number
  /** 1, 3, 4 and 5 are settled. */
  is_split_success: number
  /** `PayMethod`. */
  pay_method: number
  is_scheduled: number
  is_auto_orders?: number
  /** `aggregatedShop` marks an order of the aggregated delivery service. */
  shop_type?: number
  loc_type?: number
  channel: number
  channel_desc?: string
  source?: string
  pay_types: number
  /** 2 marks a reduced delivery fee. */
  is_free_delivery?: number
  is_new_platform?: number
  is_new_user?: number
  merchant_count_number?: number
  print_num: number
  scene_id?: number
  scene_info?: OrderSceneInfo
  /** Each answer under the `prop` of its field: as JSON text, until a screen has read it. */
  scene_form?: string | Record<string, unknown>

  order_time: number
  pay_at: number
  scheduled_time: number
  /** When the dish should be ready; the cashier's print dialog sets it. */
  prepare_time?: number
  pick_up_time?: number
  delivery_time: number
  arrive_at: number
  finish_at: number
  estimate_get_at?: number
  estimate_arrival_at?: number

  name: string
  mobile: string
  address: string
  lng: number
  lat: number
  /** Privacy number that stands for the receiver's. */
  axn_mobile?: string
  receive?: { axn_mobile?: string }
  pick_up_mobile?: string
  uid: number
  member: OrderMember
  merchant_id: number
  merchant: OrderMerchant
  /** The shop's map point once more, as the queue board reads it. */
  m_lng?: number
  m_lat?: number
  /** The transfer station through which the order goes. */
  hub_id?: number
  area_id: number
  deliverer_id: number
  deliverer_name: string
  deliverer_mobile: string
  deliverer_thumb: string
  deliverer?: { names?: string; mobile?: string }
  table?: { id: number; title: string; area_type?: { title: string }; type?: { title: string } }
  /** Diners at a table, else sets of tableware; -1 when none was chosen. */
  tableware_num: number
  remark: string
  refund_reason?: string
  refund_images?: string[]

  pay_price: Money
  /** Still to be paid. */
  behind_pay_price?: Money
  /** Of single lines. */
  refund_part_price?: Money
  order_price: Money
  goods_price: Money
  package_price: Money
  box_price: Money
  scene_fee?: Money
  /** Before any reduction. */
  delivery_price: Money
  delivery_pay_price: Money
  discounted_price: Money
  full_reduction_price: Money
  new_user_price: Money
  goods_activity_price: Money
  platform_delivery_price: Money
  merchant_mul_delivery: Money
  goods_rake_price: Money
  package_rake_price: Money
  box_rake_price: Money
  delivery_rake_price: Money
  platform_delivery_balance: Money
  goods_num: number
  item: OrderSettlement
  full_send_value?: FullPresentValue
  delivery_attach_list?: { title: string; fee?: Money; desc?: string }[]
  set_meal?: { set_meal_title: string; set_meal_thumb: string; end_at: number; pay_price: Money }
  set_meal_list?: OrderCombo[]
  /** Whether a promoter earns from the order: 0 no, 1 due, 2 held back, 3 paid. */
  distribute_status?: number
  goods: OrderGoodsLine[]
  pick_up_code: string
  pick_up_info?: string
}

/** An order of the aggregated delivery service, which names some of its things in the words of the delivery that carries it. */
export type HubOrder = Order & Pick<DeliveryOrder, 'order_detail' | 'is_reserve'> & { order_remark?: string }

export interface OrderMember {
  id: number
  user_name: string
  real_name: string
  mobile: string
  avatar: string
  is_vip: number
  balance?: Money
  /** At the order's shop. */
  merchant_balance?: Money
}
export interface OrderMerchant {
  id: number
  title: string
  mobile: string
  thumb: string
  lng: number
  lat: number
  user_id: number
  address?: string
  styles?: MerchantStyles
}

export interface OrderGoodsLine {
  id: number
  goods_id?: number
  sku_id?: number
  title: string
  thumb?: string
  images?: string
  standard?: string
  attach?: string
  attach_price?: Money
  price: Money
  original_price?: Money
  goods_count: number
  /** The quantity on older records. */
  num?: number
  pay_by_weight?: number
  /** Grams. */
  weight?: number
  total_price?: Money
  refund_num?: number
  refund_price?: Money
  /** Set on a weighed line that was refunded. */
  is_refund?: number
  /** 0 to pay, 1 paid, 2 partly refunded, 3 refunded, 4 unpaid, 5 returned. */
  status: number
  /** 1 group buy, 2 voucher, 3 visit card. */
  types?: number
  set_meal_type?: number
  set_meal_source?: number
  /** 2 special price, 3 direct reduction, 10 and 11 a price of the member's level. */
  activity_types?: number
  /** Set where an offer made the price. */
  goods_activity?: number
  goods_activity_types?: number
  goods_activity_discount?: number
  goods_activity_crowd?: number
  /** The chosen add-ons by group, where the order kept them. */
  attach_ids_list?: number[][]
  level?: string
  is_full?: number
  group_id?: number
  pocket?: string
  pocket_avatar?: string
  pay_id?: number
  bar_code?: string
  /** What a supplier is paid. */
  purchase_price?: Money
  /** Where the goods stand, or whatever else the shop noted. */
  ext_info?: string
}

type RedPacketKind = 'merchant' | 'platform' | 'delivery'
/** The red packets that were used on an order, one of each kind. */
export type UsedRedPackets = Partial<
  Record<`${RedPacketKind}_red_log_id`, number> &
    Record<`${RedPacketKind}_red_title`, string> &
    Record<`${RedPacketKind}_red_price`, Money>
>

type SubsidyKind =
  'red' | 'platform_new_member' | 'merchant_new_member' | 'full_reduction' | 'bargain_goods' | 'full_send'
/** What each kind of activity cost the platform and the agent. */
type SubsidyParts = Partial<Record<`${SubsidyKind}_${'platform' | 'agent'}`, Money>>

/** Who gets what of an order's money. */
export interface OrderSettlement extends SubsidyParts, UsedRedPackets {
  goods_original_price?: Money
  platform_purchase_price?: Money
  platform_delivery_balance?: Money
  platform_delivery_price?: Money
  merchant_mul_delivery?: Money
  goods_rake_price?: Money
  package_rake_price?: Money
  box_rake_price?: Money
  delivery_rake_price?: Money
  balance: Money
  chain_balance?: Money
  platform_price: Money
  platform_agent_price: Money
  platform_rake_price: Money
  platform_package_price: Money
  rec_fee: Money
  delivery: Money
  platform_subsidy_price: Money
  agent_subsidy_price: Money
  full_reduction_activity: Money
  new_user_activity: Money
  merchant_delivery_price: Money
  /** Part of the price that a discount balance paid. */
  discount_balance?: Money
  is_purchase?: number
  pull_order_number?: string
}

/** `full_type` 1 a red packet, 2 goods, 3 balance or points, others as described. */
export interface FullPresentValue {
  full_type: number
  balance?: Money
  platform_subsidy?: Money
  agent_subsidy?: Money
  desc?: string
  red?: { red_activity?: { fixed_money?: Money } }
  goods_ids?: number[]
}
export interface OrderCombo {
  id: number
  title: string
  thumb: string
  price: Money
  code: string
  status: number
  used_at: number
}
/** An offer or a coupon that made an order cheaper. */
export interface OrderCoupon {
  id: number
  title: string
  money: Money
}

export interface SceneFormField {
  prop?: string
  label?: string
  /** "form-upload", "form-time", "form-calendar", "form-radio", "form-checkbox", others plain. */
  key: string
  type?: string
  format?: string
  options?: { value: string | number; label: string; thumb?: string }[]
  tipMsg?: string
}
export interface OrderSceneInfo {
  title?: string
  cover?: string
  component?: SceneFormField[]
  goodsLabel?: string
  goodsTip?: string
  sceneLabel?: string
}

interface Operator {
  id: number
  names: string
  mobile: string
  nick_name?: string
}
export interface OrderLog {
  id: number
  created_at: number
  remark: string
  images?: string[]
  level: number
  /** 6 an administrator of the platform, also where the record is gone. */
  operator_type?: number
  admin?: Operator
  member?: { id: number; user_name: string; real_name: string; mobile: string }
  clerk?: Operator
  delivery?: Operator
}

export interface OrderSplitReceiver {
  amount: Money
  receiver_mchid: string
  result: number
}

/** A customer's request for a refund. */
export interface RefundOrder {
  id: number
  order_id: number
  order_number: string
  type_number: string
  merchant_number: number
  /** 1 to review, 2 approved, 3 failed, 4 refused. */
  status: number
  order_status: number
  delivery_status: number
  delivery_method: number
  merchant: OrderMerchant
  member: OrderMember
  refund_at: number
  money: Money
  pay_price: Money
  order_price: Money
  remark: string
  images: string[]
  /** How the order was paid. */
  source: number
}

/** A customer's coupon of a set meal, as its code finds it. */
export interface ComboCoupon {
  id: number
  set_meal_number: string
  /** 1 group buy, 2 voucher, 3 visit card. */
  set_meal_type: number
  title: string
  set_meal_title: string
  set_meal_price: Money
  original_price: Money
  /** There when the coupon was bought on Douyin. */
  tt_id?: string
  times_count: number
  times_used: number
  set_meal: ComboChoice[]
}
/** A group of a set meal, with what the customer ticked of it. */
export interface ComboChoice extends ComboGroup {
  goods_list: (ComboGoods & { checked?: boolean })[]
}

/** A customer's rating of a rider. */
export interface DelivererAppraise {
  id: number
  created_at: number
  order_number: string
  deliverer_id: number
  deliverer_avatar: string
  deliverer_real_name: string
  deliverer_mobile: string
  merchant?: { id: number; title: string; thumb: string }
  score: number
  comment: string
  img_list?: string[]
  reply: string
}
