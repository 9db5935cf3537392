/*
 * Builds the column lists of the finance statistics tables, for the platform and for shops. Short
 * lists of figure keys are spread into five exported sets, and their order there is the order of
 * the columns. `columnSet` turns each key into a full column through `column`, which adds the
 * title and the `usual` settings. A set can override those settings for itself by passing a
 * ready-made column instead of a key.
 */
import type { OfferedColumn } from '@/components/list/columns'
import { figureTitles, type Figure } from './figures'

export interface StatisticColumn extends OfferedColumn {
  key: Figure | 'area' | 'merchant'
  /** The table's header, where it differs from the chooser's `title`. */
  header?: string
}

const staff = { source: ['SYS', 'AGENT'] }
const staffWithAgents = { ...staff, mod: ['agent'] }
const withMembership = { app: ['takeout_vip'] }

/** What holds for a figure's column in every table. */
const usual: Partial<Record<Figure, Partial<StatisticColumn>>> = {
  platform_price: staff,
  platform_income: staff,
  agent_price: staffWithAgents,
  agent_income: staffWithAgents,
  delivery_platform_fee: staff,
  attach_platform_rake_price: staff,
  attach_delivery_rake_price: staff,
  platform_subsidy: staff,
  agent_subsidy: staffWithAgents,
  vip_price: withMembership,
  vip_num: withMembership,
  refund_order_money: { title: '退款金额', header: figureTitles.refund_order_money },
}

/**
 * Later spreads win: the plain title gives way to `usual`, and both give way to `own`.
 * `serviceFee` below thus replaces the staff `source` of `platform_price` with `MERCHANT` and
 * keeps the key.
 */
const column = (key: Figure, own?: Partial<StatisticColumn>): StatisticColumn => ({
  key,
  title: figureTitles[key],
  ...usual[key],
  ...own,
})
/**
 * Objects pass through unchanged, so `usual` reaches them only if `column` made them.
 */
const columnSet = (entries: (Figure | StatisticColumn)[]) =>
  entries.map((entry) => (typeof entry === 'string' ? column(entry) : entry))

const area: StatisticColumn = { key: 'area', title: '区域信息', source: ['SYS'], mod: ['agent'] }
/**
 * Shares the key `platform_price`, so it shows what `withServiceFee` stores there: the sum of
 * platform and agent income.
 */
const serviceFee = column('platform_price', { title: '平台服务费', source: ['MERCHANT'] })
const turnover: Figure[] = ['transaction_money', 'order_price', 'pay_price']
const settlement: Figure[] = ['merchant_same_day_income', 'merchant_success_income']
const deliveryResults: Figure[] = ['delivery_platform_fee', 'delivery_merchant_fee']
const orderCounts: Figure[] = [
  'order_num',
  'refund_order_num',
  'refund_order_money',
  'refund_part_price',
  'pay_member_num',
]
/**
 * `filter` keeps the order and leaves `orderCounts` itself whole for the finance sets.
 */
const shortOrderCounts = orderCounts.filter((key) => key !== 'refund_part_price')
const subsidies: Figure[] = ['subsidy', 'platform_subsidy', 'agent_subsidy']
const activities: Figure[] = [
  'activity_order_num',
  'activity_order_pay_money',
  'activity_order_new_member_num',
  'vip_price',
  'vip_num',
]
const shopIncomes: Figure[] = ['platform_income', 'agent_income', 'chain_balance', 'merchant_income']
const fees: Figure[] = ['box_fee', 'package_fee', 'tip', 'delivery_fee_income', 'delivery_fee_expand']

export const platformFinanceColumns = columnSet([
  area,
  ...turnover,
  'platform_price',
  'agent_price',
  'chain_balance',
  'merchant_price',
  ...settlement,
  ...deliveryResults,
  ...orderCounts,
  'attach_platform_rake_price',
  'attach_merchant_rake_price',
  'attach_delivery_rake_price',
  column('attach_tip_platform_price', staff),
  'attach_tip_merchant_price',
  ...fees,
  ...activities,
  ...subsidies,
])

export const platformBusinessColumns = columnSet([
  area,
  ...turnover,
  'platform_price',
  'agent_price',
  'merchant_price',
  ...settlement,
  ...shortOrderCounts,
])

/**
 * Here `attach_tip_platform_price` is a bare key without a `source`, whereas the platform's set
 * limits it to `staff`.
 */
export const merchantFinanceColumns = columnSet([
  { key: 'merchant', title: '商户信息' },
  ...turnover,
  ...shopIncomes,
  ...settlement,
  ...deliveryResults,
  'attach_merchant_rake_price',
  'attach_tip_platform_price',
  'attach_tip_merchant_price',
  ...subsidies,
  'attach_fee',
  ...orderCounts,
  ...fees,
  'goods_cost_price',
  ...activities,
])

/**
 * `serviceFee` and the two incomes in `shopIncomes` can stand side by side because their `source`
 * lists don't overlap: `MERCHANT` against `SYS` and `AGENT`.
 */
export const merchantDailyColumns = columnSet([
  column('order_price', { title: '营业额' }),
  'pay_price',
  serviceFee,
  ...shopIncomes,
  ...deliveryResults,
  ...settlement,
  ...subsidies,
  'attach_fee',
  ...orderCounts,
  'box_fee',
  'package_fee',
  'delivery_fee_income',
  column('delivery_fee_expand', staff),
  'goods_cost_price',
  ...activities,
])

export const merchantBusinessColumns = columnSet([
  ...turnover,
  serviceFee,
  ...shopIncomes,
  ...settlement,
  ...shortOrderCounts,
])
