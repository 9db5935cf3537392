import type { StatisticRow } from '@/components/statistics/dayFigures'
import { subsidyKinds, subsidyOf } from '@/components/statistics/subsidies'
import { add, round, subtract } from '@/core/money'

/** A row of the platform's or a shop's statistics, with what the screens add to it. */
export type FigureRow = StatisticRow & {
  /** Its order type, in words. */
  label?: string
  delivery_platform_fee?: number
  /** A platform's row adds up one area, or all of them. */
  areaId?: number
  isSummed?: boolean
}

export const figureTitles = {
  transaction_money: '营业总额',
  order_price: '商户营业额',
  pay_price: '用户实付',
  platform_price: '平台收入',
  platform_income: '平台收入',
  agent_price: '代理收入',
  agent_income: '代理收入',
  chain_balance: '总店收入',
  merchant_price: '商户收入',
  merchant_income: '商户收入',
  rec_fee: '交易手续费',
  merchant_same_day_income: '当日完结',
  merchant_success_income: '已结算',
  merchant_out_income: '第三方结算',
  delivery_platform_fee: '平台配送收支',
  delivery_platform_fee_in: '平台配送收入',
  delivery_platform_fee_ex: '平台配送支出',
  delivery_sys: '平台配送单量',
  delivery_merchant_fee: '聚合配送收支',
  delivery_merchant_fee_in: '商户配送户收入',
  delivery_merchant_fee_ex: '商户配送户支出',
  delivery_merchant_get_fee: '配送员收入',
  delivery_team: '聚合配送单量',
  order_num: '有效订单量',
  refund_order_num: '退单数',
  refund_order_money: '退单金额',
  refund_part_price: '部分退款金额',
  pay_member_num: '支付人数',
  attach_platform_rake_price: '附加服务平台收入',
  attach_merchant_rake_price: '附加服务商户收入',
  attach_delivery_rake_price: '附加服务配送收入',
  attach_tip_platform_price: '附加小费平台承担',
  attach_tip_merchant_price: '附加小费商户承担',
  attach_fee: '附加服务费',
  box_fee: '餐盒费',
  package_fee: '包装费',
  tip: '小费',
  delivery_price: '配送费金额',
  delivery_fee_income: '配送费收入',
  delivery_fee_expand: '配送费支出',
  goods_cost_price: '商品成本价',
  activity_order_num: '活动订单数',
  activity_order_pay_money: '活动订单实付',
  activity_order_new_member_num: '活动新客数',
  vip_price: '开通会员金额',
  vip_num: '开通会员数量',
  subsidy: '补贴',
  platform_subsidy: '平台补贴',
  agent_subsidy: '代理补贴',
}
export type Figure = keyof typeof figureTitles

/** The figures that are computed from others wherever they are shown. */
export const composites = {
  subsidy: (row: FigureRow) => round(subsidyOf(row)),
  platform_subsidy: (row: FigureRow) => round(subsidyOf(row, subsidyKinds, 'platform')),
  agent_subsidy: (row: FigureRow) => round(subsidyOf(row, subsidyKinds, 'agent')),
  delivery_merchant_fee: (row: FigureRow) =>
    round(subtract(row.delivery_merchant_fee_ex, row.delivery_merchant_get_fee)),
  attach_fee: (row: FigureRow) => round(add(row.attach_merchant_fee, row.attach_delivery_fee)),
}
const isComposite = (key: Figure): key is keyof typeof composites => key in composites

export const figureOf = (row: FigureRow, key: Figure) => (isComposite(key) ? composites[key](row) : row[key])

export const withDeliveryResult = (row: FigureRow): FigureRow => ({
  ...row,
  delivery_platform_fee: round(subtract(row.delivery_platform_fee_in, row.delivery_platform_fee_ex)),
})

/** To a shop, what platform and agent earn is one service fee. */
export const serviceFee = (row: FigureRow) => round(add(row.platform_income, row.agent_income))
export const withServiceFee = (row: FigureRow): FigureRow => ({
  ...withDeliveryResult(row),
  platform_price: serviceFee(row),
})

/** Rows of several order types or shops may share an id, and summed ones have none. */
export const figureRowKey = (row: FigureRow) =>
  [row.id, row.order_types, row.time, row.merchant?.id, row.area?.id].join(':')
/** An export leaves out the rows that it already has. Summed ones that name no shop can't be told apart: it keeps them all. */
export const exportedRowKey = (row: FigureRow) => (row.id || row.merchant?.id ? figureRowKey(row) : undefined)
