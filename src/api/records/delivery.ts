import type { Money } from '@/core/request'

interface Place {
  title: string
  address: string
  mobile?: string
  is_hub?: number
  loc?: { lng: number; lat: number }
}

/** One trip that carries an order, or one leg of it. Times are Unix seconds. */
export interface DeliveryOrder {
  id: number
  order_number: string
  merchant_number: number
  platform_number?: string
  type_number?: string
  /** Number at the aggregated delivery service. */
  hub_order_number?: string
  /** Number at the team that carries it. */
  team_order_id?: string
  /** `aggregatedShop` marks an order of the aggregated delivery service. */
  shop_type?: number
  channel: number
  channel_desc?: string
  source_desc?: string
  is_reserve: number
  /** 1 once the meal is out. */
  is_expect?: number
  /** Kind of leg; only in a flow through stations and lockers. */
  loc_type?: number
  hub?: { id: number; title: string }
  box?: { id: number; title: string }
  hub_types?: number
  status: number
  refund_status: number
  refund_source: number
  abnormal_status: number
  abnormal_content?: string
  /** `DispatchKind`. */
  appoint_type: number
  pay_type: number
  award?: RiderAward
  deliverer?: { id: number; names: string; mobile: string; avatar: string; gender: number }
  deliverer_id: number
  /** Who carries it for an outside team. */
  operator_name?: string
  operator_phone?: string
  team?: { id: number; title: string; types: number }
  merchant: { id: number; title: string; thumb: string; address: string; mobile: string; merchant_fee?: Money }
  /** Missing when the station was deleted. */
  start?: Place
  end?: Place
  receive: { uid: number; username: string; mobile: string; axn_mobile?: string; address: string; gender: number }
  scheduled_time: number
  created_at: number
  confirm_at: number
  get_at: number
  arrive_at: number
  /** Metres. */
  distance: number
  /** Minutes. */
  duration: number
  /** What the rider earns. */
  fee: Money
  tip?: { attach_tip?: Money; tip_member_deliverer?: Money; tip_member?: Money }
  attach?: { attach_fee?: Money }
  order_detail?: {
    order_id: number
    delivery_method: number
    merchant_delivery_method: number
    merchant_fee: Money
    user_money: Money
    total_price: Money
  }
}

export interface RiderAward {
  balance: Money
  types: number
  remark: string
}

/** How a rider or a team is paid for an order; which fields count depends on `delivery_type`. */
export interface DeliveryFeeRule {
  /** `DeliveryFeeType`. */
  delivery_type: number
  type_fix_money?: Money
  type_distance_min?: Money
  type_distance_km?: number
  type_distance_km_money?: Money
  type_distance_max?: Money
  type_delivery_percent?: number
  type_order_percent?: number
  /** 1 as the crow flies, 2 riding, 3 driving, 4 walking. */
  type_distance_type?: number
  /** 1 exact, 2 rounded up, 3 down, 4 to the nearest. */
  type_distance_math?: number
}

/** What limits and pays a rider; kept for each rider and as the platform's defaults. Switches: 1 yes, 2 no. */
export interface DelivererSettings extends DeliveryFeeRule {
  withdraw_min: Money
  withdraw_percent: number
  withdraw_fee_min: Money
  withdraw_fee_max: Money
  withdraw_max?: Money
  withdraw_types: number[]
  /** Orders a day; 0 without limit. */
  match_limit: number
  /** Orders at a time; 0 or none without limit. */
  now_limit?: number
  transfer_times: number
  weights_limit: number
  cancel_order: number
  is_cancel: number
  is_tip: number
  tip_percent: number
  subsidy?: Money
  is_auto_insurance: number
  device_mode?: number | null
}

export interface Deliverer extends DelivererSettings {
  id: number
  /** The member who registered as a rider. */
  uid: number
  nick_name: string
  names: string
  real_name: string
  avatar: string
  mobile: string
  /** `Gender`. */
  gender: number
  age?: number | ''
  /** Masked with "*" when read; a masked one is never sent back. */
  id_card?: string
  created_at: number
  cid?: string
  h5_wx_openid?: string
  mp_wx_openid?: string
  open_id?: string
  wx_work_id?: string
  sync_scrm?: number
  notify_app_id?: string
  notify_app_secret?: string
  /** `DelivererAuditStatus`. */
  status: number
  /** `DelivererWorkState`. */
  is_rest: number
  /** Within the scope that was asked for: 1 enabled, 2 disabled. */
  bind_status?: number
  balance: Money
  area_list: { id: number; thumb: string; title: string }[]
  team_list: { id: number; thumb: string; title: string }[]
  ali_account?: string
  bank_code?: number
  bank_account?: string
  device?: string
  /** JSON text that describes the bound device. */
  device_info?: string
}

/** A rider as the dispatch sees him: where he is and what he carries. */
export interface DispatchRider {
  id: number
  name: string
  real_name: string
  avatar: string
  mobile: string
  gender: number
  lat: number
  lng: number
  /** 0 offline. */
  status: number
  dispatch_number: number
  ready_number: number
  processing_number: number
  success_number: number
  price: Money
}

/** Who an order is handed to: riders of the platform (kind 1), or an account at an outside carrier. */
export interface DeliveryTeam extends DeliveryFeeRule {
  id: number
  title: string
  thumb: string
  mobile: string
  principal: string
  /** 1 enabled, 2 disabled. */
  status: number
  types: number
  area_id: number
  area?: { id: number; title: string; thumb: string }
  area_list?: DeliveryZone[]
  /** 1 available on the whole platform. */
  is_open: number
  bg_color: string
  color: string
  pay_source?: number
  is_turn_hub?: number
  turn_hub_address?: number
  /** There once the carrier Shansong was authorised. */
  code?: string
  app_type_id?: number
  app_bind_area_id?: number
  app_item?: { title: string }
  platform_push_rake?: RakeRule
  isv_push_rake?: RakeRule
  sf_values?: { dev_id?: string; dev_key: string; shop_id: string; shop_source: string }
  make_values?: { app_id: string; token: string; server_host: string; is_mod: number; shop_id?: string }
  ele_values?: { app_id: string; app_secret: string; merchant_id: number }
  shansong_values?: {
    app_key: string
    app_secret: string
    city_name: string
    store_id: string | null
    shop_id?: string
  }
  uu_values?: { app_id: string; app_key: string; open_id: string; city_name?: string; county_name?: string }
  dada_values?: {
    app_key: string
    app_secret: string
    source_id: string
    origin_mark: string
    is_send_address: number
    city_name?: string
    city_code?: string
  }
  mt_values?: { app_key: string; app_secret: string; shop_id: string; shop_source: string; service_code?: number }
  zozadize_values?: { app_id: string; app_secret: string; server_host: string }
  qx_values?: { app_id: string; app_secret: string; server_host: string; merchant_id: number; is_turn_hub: number }
  gxd_values?: { account_no: string; app_id: string; app_secret: string }
  kfw_values?: { app_id: string; app_secret: string }
  cc_values?: {
    client_id: string
    client_secret: string
    sub_type: number
    shop_id: string
    mobile: string
    password: string
    isAuth: boolean
  }
}

/** A share that the aggregated delivery service keeps. */
export interface RakeRule {
  rake_method?: number
  rake_fix?: Money
  rake_delivery_percent?: number
  rake_min?: Money
  rake_max?: Money
}

/** A part of the map with its own fees and hours. */
export interface DeliveryZone {
  /** 0 until it is stored. */
  id: number
  title: string
  area: { lng: number; lat: number }[]
  /** Square kilometres. */
  ringArea?: number
  /** 1 `deliver_fee`, 2 by distance, 4 by the order's delivery fee, 5 a share of the order's amount. */
  delivery_type: number
  /** Missing from a new zone until somebody sets it. */
  deliver_fee?: Money
  type_distance_min?: Money
  type_order_percent?: number
  start_fee: Money
  /** What the shop pays on top. */
  merchant_mul_delivery_fee: Money
  /** 1: from `free_delivery_fee` on, within `free_delivery_fee_km`, delivery is free; the platform bears `free_pay_platform` per cent. 2: never. */
  free_status: number
  free_delivery_fee: Money
  free_delivery_fee_km?: number
  free_pay_platform?: number
  /** From which hour to which. */
  effect_time?: [number, number]
  sort: number
  /** Of a team's zones: the rider's share of service fees and tips in per cent, and what platform and shop add. */
  tip_percent?: number
  subsidy?: Money
  add_price?: Money
}
