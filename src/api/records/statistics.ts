import type { Money } from '@/core/request'

interface Titled {
  id: number
  title: string
  thumb: string
}

/** What activities cost the platform and the agent. */
interface SubsidyFigures {
  red_platform: Money
  red_agent: Money
  platform_new_member_platform: Money
  platform_new_member_agent: Money
  merchant_new_member_platform: Money
  merchant_new_member_agent: Money
  full_reduction_platform: Money
  full_reduction_agent: Money
  bargain_goods_platform: Money
  bargain_goods_agent: Money
  full_send_platform: Money
  full_send_agent: Money
}

/** The figures that a day of the platform and a day of one shop share. */
interface DayFigures extends SubsidyFigures {
  id: number
  /** "2026-01-31". */
  time: string
  /** 1 until the day was confirmed; then it is never reckoned again. */
  status: number
  transaction_money: Money
  order_price: Money
  pay_price: Money
  chain_balance: Money
  rec_fee: Money
  merchant_same_day_income: Money
  merchant_success_income: Money
  merchant_out_income: Money
  delivery_platform_fee_in: Money
  delivery_platform_fee_ex: Money
  delivery_merchant_fee_in: Money
  delivery_merchant_fee_ex: Money
  delivery_merchant_get_fee: Money
  /** Orders by who delivered them: the platform, teams, the shop, nobody. */
  delivery_sys: number
  delivery_team: number
  delivery_merchant: number
  delivery_member: number
  order_num: number
  refund_order_num: number
  refund_order_money: Money
  refund_part_price: Money
  pay_member_num: number
  new_member_num: number
  attach_merchant_rake_price: Money
  attach_tip_platform_price: Money
  attach_tip_merchant_price: Money
  box_fee: Money
  package_fee: Money
  tip: Money
  delivery_price: Money
  delivery_fee_income: Money
  delivery_fee_expand: Money
  activity_order_num: number
  activity_order_pay_money: Money
  activity_order_new_member_num: number
  vip_price: Money
  vip_num: number
}

export interface PlatformStatisticRow extends DayFigures {
  area?: Partial<Titled>
  platform_price: Money
  agent_price: Money
  merchant_price: Money
  attach_platform_rake_price: Money
  attach_delivery_rake_price: Money
}

export interface MerchantStatisticRow extends DayFigures {
  merchant_id: number
  merchant?: Titled & { mobile?: string }
  order_types?: number
  platform_income: Money
  agent_income: Money
  merchant_income: Money
  /** The same two under the names that the workbench reads. */
  platform_price: Money
  agent_price: Money
  attach_merchant_fee: Money
  attach_delivery_fee: Money
  goods_cost_price: Money
  delivery_number: number
  delivery_fee: Money
  platform_subsidy: Money
  agent_subsidy: Money
  subsidy: Money
  updated_at: number
}

type PayKind = 'wx_pay' | 'ali_pay' | 'balance' | 'dcep' | 'tt' | 'merchant' | 'merchant_chain' | 'cash' | 'union'
/** One day: how many orders were paid in each way, and their amount. */
export type PayTypeStatisticRow = { time: string; total_money?: Money } & Record<`pay_types_${PayKind}`, number> &
  Record<`pay_types_${PayKind}_money`, Money>

export interface OrderSourceStatisticRow {
  time: string
  order_source_wx_h5: number
  order_source_mp_wx: number
  order_source_mp_ali?: number
  order_source_app: number
  order_source_mp_qq?: number
  order_source_h5: number
}

export interface GoodsSalesStatisticRow {
  goods: { id: number; title: string; thumb: string; is_type: number; limit: number; inventory: number }
  images?: string
  merchant: Titled
  sales_money: Money
  sales_num: number
  refund_num: number
  refund_money: Money
}
/** `total` counts what was sold, `num` the kinds of goods. */
export interface GoodsSalesTotals {
  total: number
  num: number
  money: Money
  refund_num: number
  refund_money: Money
}

export interface StatisticResult {
  goods_price: Money
  box_fee: Money
  merchant_delivery_fee: Money
  activity_money: Money
}

/** An accounting day of the aggregated delivery service. */
export interface SvOrderStatisticRow {
  analysis_at: number
  num: number
  agent_fee: Money
  merchant_fee: Money
  platform_merchant_fee: Money
  developer_merchant_fee: Money
  pull_fee: Money
  platform_pull_fee: Money
  developer_pull_fee: Money
}

/** Orders of a rider, a team or a building within a period; the amounts in yuan. */
export interface DeliveryStatisticRow {
  id: number
  order_num: number
  success_num: number
  delivery_sys: number
  delivery_merchant: number
  delivery_team: number
  total_price: Money
  user_money: Money
  fee?: Money
  on_schedule_num: number
  on_schedule_percent: number
  /** Minutes. */
  evaluate_delivery_time: number
  delivery_km: number
  after_num: number
  reserve_num: number
  before_reserve_num: number
  after_reserve_num: number
  cancel_num: number
  deliverer?: { id: number; names: string; avatar: string; mobile: string }
  team?: Titled & { mobile: string }
  floor?: Titled & { address: string }
}
