import type { Money } from '@/core/request'
import type { GoodsAttach, GoodsSku, GoodsSpec } from './goods'

/** How a shop serves guests. Switches: 1 yes, 2 no. */
export interface MerchantStoreConfig {
  is_eat_in: number
  /** 1 pay first, 2 pay after the meal. */
  settle_mode: number
  offline_pay: number
  /** 1 at once, 2 after `clearing_time` minutes. */
  clearing_set: number
  clearing_time: number
  is_auto_queue: number
  /** 1 one order for the table, 2 each guest his own. */
  order_mode: number
  /** Minutes; 0 never. */
  auto_pick_up_time: number
  select_number: number
  is_table_order: number
  remark_phrase_list: string[]
}

export interface TableType {
  id: number
  title: string
  min: number
  max: number
  sort?: number
  status: number
  desc?: string
}
export interface TableAreaType {
  id: number
  title: string
  sort?: number
  status: number
  desc?: string
}

export interface DiningTable {
  id: number
  title: string
  area_type_id: number
  type_id: number
  status: number
  sort?: number
  desc?: string
  image?: string
  order_mode: number
  merchant_id: number
  area_type?: TableAreaType
  type?: TableType
  /** `TableState`. */
  table_status: number
  /** `TableOrderStatus`, of a table in use. */
  order_status: number
  people_num: number
  member_id?: number
  order_id?: number
  order?: { id: number; created_at: number; amount: Money; count_price: Money }
  order_num?: number
  /** With `types` 32, `code` is a stored picture of the table's code. */
  types?: number
  code?: string
  /** The shop's mini-programs on WeChat and Alipay. */
  msg?: { appid?: string; ali_appid?: string }
}
/** Tables numbered from `min` to `max` behind a prefix. */
export interface DiningTableBatch {
  area_type_id: number
  type_id: number
  title: string
  min: number
  max: number
  sort?: number
  status: number
  order_mode: number
}
export interface TableCounts {
  count: number
  idle: number
  to_be_ordered: number
  ordered: number
  pay: number
  clear: number
  combine: number
}

/** The queue for one kind of table. */
export interface QueueEntry {
  item: Pick<TableType, 'id' | 'title' | 'min' | 'max'>
  /** The number called last. */
  queue_index: number
  wait_num: number
  table_count: number
  table_idle: number
  table_clear: number
}

export interface StoreStatistics {
  order_num: number
  pay_num: number
  start_num: number
  transaction_money: Money
  pay_price: Money
  start_price: Money
  refund_price: Money
  part_refund_price: Money
  refund_num: number
}

/** One entry of each list a goods line. */
export interface CashierOrder {
  merchant_id: number
  /** 3 at a table, else the kind of order. */
  type: number
  table_id?: number
  order_id?: number
  remark?: string
  tableware_num?: number
  uid?: number
  address?: object
  goods_ids?: number[]
  quantity_list?: number[]
  weight_list?: number[]
  sku_list?: number[]
  attach_list?: string[]
  group_list?: { id: number; types: number }[]
  /** Instead of goods: a set meal, bought before or put together at the counter. */
  types?: number
  set_meal_number?: string
  set_meal_id?: number
  set_meal_num?: number
  set_meal?: object
  set_meal_list?: object[]
  merchant_red_log_id?: number
  platform_red_log_id?: number
  refund_merchant_red_log_id?: number
  refund_platform_red_log_id?: number
  refund_delivery_red_log_id?: number
}
/** What is left to pay, what was paid and the sum of both. */
export interface CashierPayment {
  /** Not every answer names it. */
  pay_number?: string
  order_number: string
  amount: Money
  have_paid: Money
  count_price: Money
  time?: number
}

export interface CashierGoods {
  id: number
  title: string
  thumb: string
  price: Money
  original_price?: Money
  goods_activity?: number
  goods_activity_types?: number
  goods_activity_discount?: number
  goods_activity_crowd?: number
  limit_type?: number
  limit_num?: number
  unit?: string
  unit_num?: number
  start_num?: number
  order_limit?: number
  is_type: number
  pay_by_weight?: number
  weight?: number
  inventory: number
  limit: number
  vip_type?: number
  types?: number
}
export interface GoodsSkuInfo {
  item: CashierGoods
  attr_list?: GoodsSpec[]
  sku_list?: GoodsSku[]
  attach_list?: GoodsAttach[]
}
export interface ScannedRedPacket {
  id: number
  merchant_id: number
  uid: number
  title: string
  money: Money
  scene: number[]
}
