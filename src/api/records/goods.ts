import type { Money } from '@/core/request'
import type { DistributeRake, Titled, WorkPeriod } from './merchant'

/** A supplier's request to change its prices: 0 none, 1 pending, 2 approved, 3 rejected, 4 withdrawn. */
export interface GoodsPriceRequest {
  price?: Money
  purchase_price?: Money
  status: number
}

/** A line of the facts on a goods' page, such as its origin. */
export interface GoodsParam {
  title: string
  value: string
}

/** One thing that a shop sells. Lists give it as it is; to save it with its specifications, see `Goods`. Switches are 1 yes, 2 no. */
export interface GoodsItem {
  id: number
  merchant_id: number
  title: string
  type_id?: number
  unit?: string
  describe?: string
  reason?: string
  thumb: string
  video?: string
  images?: string[]
  attach_material?: string[]
  raw_material_list?: string[]
  content?: string
  specifications?: GoodsParam[]
  ext_info?: string
  bar_code?: string
  /** `SaleStatus`. */
  is_up: number
  single_limit?: number
  /** These three tags: 2 on, 1 off. */
  is_recommend?: number
  is_hot?: number
  is_new?: number
  is_takeout?: number
  is_store?: number
  pay_by_weight?: number
  /** `GoodsSpecMode`. */
  is_type: number
  price: Money
  store_price?: Money
  cost_price?: Money
  box_fee?: Money
  pack_fee?: Money
  purchase_price?: Money
  item?: GoodsPriceRequest
  inventory: number
  /** `StockLimit`. */
  limit: number
  start_num?: number
  unit_num?: number
  /** Grams. */
  weight?: number
  sales?: number
  virtual_sales?: number
  sort?: number
  is_week?: number
  week_list?: number[]
  is_all_day?: number
  work_at?: WorkPeriod[]
  /** Whether promoters earn on it: 0 no, 1 by `distribute_rake`, 2 as the shop has it. */
  distribute_type?: number
  distribute_rake?: DistributeRake
  /** Nothing edits it: it goes back as it came. */
  distribute?: object
  /** Member discounts: 0 none, 1 its own, 2 as the level has it. */
  level_type?: number
  ks_id?: string
  sku_list?: GoodsSku[]
}

/** One combination of specification values, named by their ids in the order of the specifications. */
export interface GoodsSku {
  id?: number
  ids: number[]
  /** The values in words. */
  standard?: string
  images?: string
  price: Money
  store_price?: Money
  cost_price?: Money
  purchase_price?: Money
  item?: GoodsPriceRequest
  inventory: number
  limit: number
  start_num?: number
  unit_num?: number
  weight?: number
  bar_code?: string
}

export interface GoodsSpecValue {
  id: number
  title: string
  sort?: number | null
}
export interface GoodsSpec {
  id: number
  title: string | null
  sort?: number
  values: GoodsSpecValue[]
}

/** `limit` 2 on sale, 1 sold out. */
export interface GoodsAttachValue {
  id?: number
  title: string
  thumb?: string
  sort?: number | null
  price?: Money
  limit: number
}
/** A group of add-ons, of which a customer takes `min` to `max`. */
export interface GoodsAttach {
  id?: number
  title: string | null
  min: number
  max: number
  sort?: number
  values: GoodsAttachValue[]
}

/** A member level's discount on one goods item, in tenths of the price; 0 gives none, 10 the level's own. */
export interface GoodsLevelDiscount {
  level_id: number
  goods_id: number
  discount: number
  level: { id: number; title: string; level: number }
}

/** A goods item as it is saved: without `form.id` a new one. */
export interface Goods {
  form: Partial<GoodsItem>
  sku_list: GoodsSku[]
  attr_list: GoodsSpec[]
  attach_list: GoodsAttach[]
  level_list?: GoodsLevelDiscount[]
  is_auth?: number
}

/** A goods item as it is read. `attach_library_list` are add-ons bound from the specification library. */
export interface GoodsDetails {
  item: GoodsItem
  sku_list: GoodsSku[]
  attr_list: GoodsSpec[]
  attach_list: GoodsAttach[]
  attach_library_list: GoodsAttach[]
}

/** A shop's goods category. Switches are 1 yes, 2 no. */
export interface GoodsType {
  id: number
  merchant_id: number
  title: string
  thumb?: string
  icon?: string
  description?: string
  /** The head shop shares it with the branches. */
  is_share?: number
  /** 1 shown, 2 hidden. */
  status: number
  is_takeout?: number
  is_store?: number
  is_must?: number
  /** The categories for which the must-order rule and the least spend hold; none for all. */
  type_list?: number[]
  min?: Money
  is_week?: number
  week_list?: number[]
  is_all_day?: number
  work_at?: WorkPeriod[]
  sort?: number
  children?: GoodsType[] | null
}

/** A goods category with what stands in it. */
export interface GoodsShelf extends Pick<GoodsType, 'id' | 'title'> {
  goods: GoodsItem[] | null
}

/** An entry of a shop's specification library: 1 specifications, 2 add-ons. */
export type AttrLibrary = { id: number; title: string; merchant_id?: number } & (
  { types: 1; attr: GoodsSpec[] } | { types: 2; attr: GoodsAttach[] }
)

/** A supplier's price-change request as the platform reviews it. The `after_` prices are those in force before. */
export interface GoodsApply {
  id: number
  goods_id: number
  merchant_id: number
  goods?: Titled
  merchant?: Titled
  price: Money
  purchase_price: Money
  after_price: Money
  after_purchase_price: Money
  status: number
}

export interface ComboGoods {
  id?: number
  goods_id: number
  title: string
  thumb: string
  price: Money
  merchant_id?: number
  is_type: number
  num: number
  sku_id?: number
  standard?: string
  attach?: string
  attr_id?: number[]
  start_num?: number
  unit_num?: number
}
/** `is_select` 2: all of it comes with the meal; 1: the buyer takes `select_num` portions. */
export interface ComboGroup {
  title: string
  is_select: number
  select_num: number
  goods_list: ComboGoods[]
  sort?: number
}

/** A set meal, voucher or visit card. */
export interface Combo {
  id: number
  merchant_id: number
  /** `ComboType`. */
  set_meal_type: number
  set_meal_title: string
  set_meal_thumb: string
  set_meal_images?: string[]
  set_meal_video?: string
  set_meal_remark?: string
  set_meal: ComboGroup[]
  /** How a set meal is offered: 1 a discount, 2 a special price, 3 a reduction; its value stands in `discount`. */
  types: number
  discount?: Money
  /** What a voucher is worth. */
  set_meal_price?: Money
  times_count?: number
  pay_price: Money
  sales: number
  /** 1 on, 2 ended, 3 off. */
  status: number
  reason?: string
  sort?: number
  tt_id?: string
  ks_id?: string
  tableware_num?: number
  /** 1 delivered, 3 used in the shop. */
  scene: number[]
  /** The red packet that a voucher can be exchanged for. */
  red_id?: number
  start_at: number
  end_at: number
  is_renew?: number
  is_week?: number
  week_list?: number[]
  week?: number[]
  is_period?: number
  period_at?: WorkPeriod[]
  is_cashier?: number
  order_limit_types?: number
  limit_types?: number
  /** The most of one order; 0 has no limit. */
  max_number: number
  day_max_number?: number
  crowd?: number
  merchant_ids?: number[]
  /** Client channels that neither show nor take it. */
  channel?: number[]
  platform_subsidy?: number
  platform_subsidy_max?: Money
  agent_subsidy?: number
  agent_subsidy_max?: Money
  inventory: number
  /** 1 a day's stock, 2 the whole stock. */
  inventory_types?: number
  /** 2 may be refunded, 1 not. */
  is_refund?: number
}
