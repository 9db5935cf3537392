import type { Money } from '@/core/request'
import type { BalanceLog, Withdrawal } from './money'

interface Person {
  id: number
  avatar: string
  user_name: string
  mobile: string
}

/** How customers are won by customers. Switches: 1 on, 2 off. */
export interface DistributeConfig {
  is_distribute: number
  /** The names by which the programme, its promoters and their fee go. */
  title: string
  distributor_title: string
  fee_title: string
  level?: number
  product_select_page: number
  /** A customer counts as won: 0 at the first sign-in, 1 at the first payment. */
  condition_type: number
  is_distribute_order: number
  /** 0 for good, 1 until he ordered nothing for `condition_time` days. */
  condition_time_type: number
  condition_time: number
  distributor_condition_type: number
  is_distribute_purchase: number
  is_check: number
  /** Days from an order's end to the payout. */
  give_out_time: number
}

export interface DistributorLevel {
  id?: number
  title: string
  /** 1 is the default level. */
  level: number
  status: number
  /** 1 all conditions must hold, 2 any. */
  is_condition_all: number
  condition_list: { distributor_condition?: number; condition_num?: number }[]
  first_percent: number
  second_percent: number
  third_percent: number
}

export interface Distributor {
  id: number
  member_id: number
  member: Person & { invite_code: string }
  real_name: string
  balance: Money
  level?: { id: number; title: string }
  inviter_info?: Person
  /** 1 active, 2 disabled, 3 applied, 4 rejected. */
  status: number
  created_at: number
  ali_account?: string
  bank_code?: number
  bank_account?: string
  names?: string
  user_name?: string
  avatar?: string
  mobile?: string
}

type Promoter = Person & { real_name: string }
export interface DistributorOrder {
  id: number
  order_number: string
  order_created_at: number
  area_id: number
  area?: { id: number; title: string; thumb: string }
  first_member?: Promoter
  second_member?: Promoter
  third_member?: Promoter
  /** What the order gives on each level, and what the promoter gets of it. */
  distribute_first: Money
  distribute_second: Money
  distribute_third: Money
  distributor_first_price: Money
  distributor_second_price: Money
  distributor_third_price: Money
  platform_red_distributor?: Money
  /** 0 under way, 1 due, 2 paid, 3 refunded. */
  status: number
  remark: string
}

export interface DistributorBalanceLog extends BalanceLog {
  mid: number
  member?: Person
}
export interface DistributorWithdrawal extends Withdrawal {
  balance: Money
  member?: Person
}

/** Which department of enterprise WeChat serves a purpose: 0 management, 1 business, 2 shops, 3 delivery. */
export interface ScrmDepartment {
  area_id: number
  party_id: number | null
  webhook: string
  kf_id: string
}
/** By kind: a list in that order, or a map. */
export type ScrmDepartments = Record<number, ScrmDepartment | null | undefined>
export interface WxDept {
  id: number
  name: string
  parent_id: number
  order: number
}
export interface WxKfAccount {
  open_kfid: string
  name: string
  avatar: string
}

/** What opening SCRM costs, and for how many days. */
export interface ScrmRakeConfig {
  rake_fix: Money
  distributor_fix: number
  merchant_fix: Money
  rake_merchant: number
  cycle: number
  area_article_id: number
  merchant_article_id: number
  distributor_article_id: number
}

/** A scope's SCRM service and its fan group. */
export interface ScrmChat {
  id: number
  title: string
  /** 0 an area's, 1 a promoter's, 2 a shop's. */
  types: number
  chat_id?: string
  expiration_time: number
  is_auto_renew: number
  /** The business group's members, counted or listed. It comes beside the record, and goes back inside it. */
  chat_people?: number | unknown[] | null
  values?: {
    chat_id_list?: string[]
    room_base_name?: string
    remark?: string
    auto_create_room?: number
    /** A poster of the designer, by its id. */
    poster?: number | null
  }
}
export interface ScrmGroupChat {
  id: string
  name: string
  len: number
}
