import type { Money } from '@/core/request'
import type { Deliverer, DeliveryFeeRule, DeliveryZone } from './delivery'
import type { BalanceLog, Withdrawal } from './money'
import type { WorkPeriod } from './merchant'

interface Titled {
  id: number
  title: string
  thumb: string
}

/** What a team offers for one order. */
export interface TeamQuote {
  id: number
  title: string
  thumb: string
  price: Money
  other_fee: Money
  /** 1: it can't take the order now, for the reason in `is_not_remark`. */
  is_not_work?: number
  is_not_remark?: string
  /** Whether the shop may use the team at all: 1 yes, 2 no. */
  status?: number
}

/** A shop's dealings with one team. */
export interface TeamMerchant extends DeliveryFeeRule {
  id: number
  team_id: number
  merchant_id: number
  merchant?: { merchant_id: number; title: string; thumb: string; balance: Money }
  status: number
  is_auth: number
  /** 1 settled inside the platform, else at the outside carrier. */
  is_platform: number
  out_merchant_id?: string
  area_list?: DeliveryZone[]
  tip_percent?: number
  subsidy?: Money
  add_price?: Money
}

/** An agent area with the number of its riders. */
export interface AreaTeam {
  id: number
  title: string
  thumb: string
  count: number
  status: number
}

/** A carrier's city by its name, or as a record. */
export type NamedCity = string | { city_name: string; county_name?: string }
export interface TeamCities {
  shansong_data?: NamedCity[]
  uu_data?: NamedCity[]
  /** In either spelling. */
  dada_data?: { CityName?: string; CityCode?: string; city_name?: string; city_code?: string }[]
}

/** A rider's ledger entry; `source` is its kind, `is_log` 1 an entry that was split to accounts. */
export interface DelivererBalanceLog extends BalanceLog {
  did: number
  deliverer?: Pick<Deliverer, 'id' | 'avatar' | 'real_name' | 'mobile'>
  is_log: number
}
export interface DelivererWithdrawal extends Withdrawal {
  /** Missing when the account was deleted. */
  deliverer?: Pick<Deliverer, 'id' | 'names' | 'mobile' | 'avatar' | 'id_card' | 'h5_wx_openid' | 'team_list'> & {
    ali_account?: string
    bank_code?: number
    bank_account?: string
    area_list: (Titled & { balance: Money })[]
  }
}

export interface HealthReport {
  id: number
  analysis_at: number
  temperature: number
  deliverer: Pick<Deliverer, 'id' | 'avatar' | 'names'>
}

export interface InsuranceRecord {
  id: number
  order_number: string
  transaction_id: string
  insurance_id: string
  /** What the rider paid, and what the platform. */
  balance: Money
  platform_balance: Money
  area?: Titled
  deliverer?: Pick<Deliverer, 'id' | 'avatar' | 'nick_name' | 'names'>
  start_at: number
  end_at: number
}
/** Switches: 1 on, 2 off. */
export interface InsuranceConfig {
  is_open: number
  is_auto: number
  article_id: number
}
export interface InsuranceTotals {
  total: number
  fee: Money
  platform_pay: Money
  deliverer_pay: Money
}

/** Zone (level 1), building (2) or floor (3) of building delivery. */
export interface FloorNode {
  id: number
  pid: number
  level: number
  title: string
  floor?: number
  thumb?: string
  floor_plan?: string
  sort?: number
  /** 1 on; 2 off, of a building hidden for new addresses; 3 a building closed altogether. */
  status: number
  /** Who lives on a floor: 0 anybody, 1 men, 2 women. */
  gender?: number
  lng?: number
  lat?: number
  province?: string
  city?: string
  district?: string
  address?: string
  area_id?: number
  /** A building's floors. */
  items?: FloorNode[]
  /** 1 can't be changed. */
  initial?: number
}
export interface FloorConfig {
  is_floor: number
  only_floor_address: number
}

/** How one half of the way through a station is delivered. */
export interface StationRiderRule extends Omit<DeliveryFeeRule, 'type_fix_money'> {
  delivery_method: number
  team_ids: number[]
  delivery_time?: number
  type_first_money?: Money
}
export interface TransferStation {
  id: number | ''
  title: string
  thumb: string
  delivery_name: string
  /** 1 stands where the customers are, 2 where the shops are. */
  types: number
  /** Services: 1 a second rider, 2 a pickup locker, 3 none, 4 straight through. */
  loc_type: number[]
  status: number
  area: { lng: number; lat: number }[]
  loc: { lng: number; lat: number }
  address: string
  scan_should_bind: number
  notify_url: string
  before_deliverer: StationRiderRule
  after_deliverer: StationRiderRule
  box_id?: number
  work_at: WorkPeriod[]
  area_item?: Titled
}
export interface AreaHubConfig {
  is_hub: number
  is_bd?: number
}

export interface PickupLocker {
  id: number | ''
  title: string
  thumb: string
  status: number
  device_id: string
  /** The maker: 2, 3, 4 or 5. */
  types: number
  area_id: number
  area?: { id: number; title: string }
  area_item?: Titled
}
/** What the locker itself reports: cells in all and free ones. */
export interface LockerState {
  deviceId: string
  deviceName: string
  smallTotal: number
  small: number
  bigTotal: number
  big: number
  /** JSON text: longitude, latitude. */
  lgdeLade: string
}
/** `status`: 1 waits, 2 fetched, 3 taken out. */
export interface LockerOrder {
  shopOrderId: string
  cellId: string
  createTime: string
  expiryTime: string
  status: number
}

export interface OrderBox {
  id: number
  title: string
  thumb: string
  deliverer?: Pick<Deliverer, 'id' | 'names' | 'mobile' | 'avatar'>
  order_num: number
}
