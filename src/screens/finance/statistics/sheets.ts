/*
 * Defines the columns of the five statistics exports as pairs of a title and a function that reads
 * the cell from a row. Each exported function takes the reader, and the shops' sheets also the
 * query, and puts the list together from shared groups of figures. Staff get the separate shares
 * of platform and agent; for other readers the shops' sheets show one service fee instead. The
 * finance and daily sheets pass through `withMembership` last, because it finds its place by
 * counting from the end.
 */
import type { MerchantStatisticFilter } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'
import { amountToCell, type Column } from '@/core/export'
import { periodText } from './days'
import { figureOf, figureTitles, serviceFee, type Figure, type FigureRow } from './figures'

// The columns of the statistics' exports. Their order differs by reader, and people's own spreadsheets rely on it.

type SheetColumn = Column<FigureRow>
export interface Reader {
  source: string
  /** The membership app is enabled. */
  hasMembership: boolean
}

const isStaff = ({ source }: Reader) => source === 'SYS' || source === 'AGENT'

/**
 * The cell goes through `figureOf`, so computed figures such as `subsidy` work like stored ones. A
 * custom `title` changes only the header.
 */
const figure = (key: Figure, title = figureTitles[key]): SheetColumn => [
  title,
  (row) => amountToCell(figureOf(row, key)),
]
/**
 * The arrow is needed: `map` also passes an index, which `figure` would take for its title.
 */
const figures = (...keys: Figure[]) => keys.map((key) => figure(key))
/**
 * Shows 0 where `figures` would leave a missing amount empty.
 */
const zeroFilled = (...keys: Figure[]) =>
  keys.map((key): SheetColumn => [figureTitles[key], (row) => amountToCell(figureOf(row, key)) || 0])

const orderType: SheetColumn = ['订单类型', (row) => row.label]
const area: SheetColumn = ['区域信息', (row) => row.area?.title]
const shop: SheetColumn[] = [
  ['商户ID', (row) => row.merchant?.id ?? '-'],
  ['商户名称', (row) => row.merchant?.title ?? '-'],
]
/**
 * A grouped row covers the whole period, so its date comes from the query. Without a query, the
 * row's own `time` is used.
 */
const day = (query: MerchantStatisticFilter = {}): SheetColumn => [
  '账期',
  (row) => (query.is_group === Flag.on ? periodText(query) : row.time),
]
/**
 * Adds up the two incomes itself, so rows needn't have gone through `withServiceFee`.
 */
const serviceFeeColumn: SheetColumn = ['平台服务费', serviceFee]

/**
 * Puts the two membership columns just before the last one, so the last column stays last: "小费" in
 * the finance sheets, "聚合配送单量" in the daily one. A column appended to those sheets would shift
 * this place.
 */
function withMembership(columns: SheetColumn[], { hasMembership }: Reader) {
  const sold = [figure('vip_price', '下单同时开通会员金额'), figure('vip_num', '下单同时开通会员数量')]
  return hasMembership ? [...columns.slice(0, -1), ...sold, ...columns.slice(-1)] : columns
}

const settlement: Figure[] = ['merchant_same_day_income', 'merchant_success_income', 'merchant_out_income']
const orders: Figure[] = ['order_num', 'refund_order_num', 'refund_order_money']
const platformDelivery: Figure[] = ['delivery_platform_fee_in', 'delivery_platform_fee_ex']
const deliveryFees: Figure[] = [
  'package_fee',
  'delivery_price',
  'delivery_sys',
  'delivery_fee_income',
  'delivery_fee_expand',
]
const activities: Figure[] = ['activity_order_num', 'activity_order_pay_money', 'activity_order_new_member_num']
const subsidyShares: Figure[] = ['platform_subsidy', 'agent_subsidy']
const teamDelivery: Figure[] = [
  'delivery_merchant_fee_in',
  'delivery_merchant_fee_ex',
  'delivery_merchant_get_fee',
  'delivery_team',
]

/**
 * An empty list spreads to nothing, so a group can be left out in the middle of a list without
 * disturbing the order around it.
 */
const when = (condition: boolean, keys: Figure[]) => (condition ? keys : [])

/**
 * `platformDelivery` appears twice, but at most once per reader: an agent finds it before
 * "部分退款金额", the platform after "餐盒费", a merchant not at all.
 */
export function platformFinanceSheet(reader: Reader) {
  const keys: Figure[] = [
    'transaction_money',
    'order_price',
    ...when(isStaff(reader), [
      'platform_price',
      'agent_price',
      'attach_platform_rake_price',
      'attach_delivery_rake_price',
    ]),
    'pay_price',
    'merchant_price',
    'chain_balance',
    'rec_fee',
    ...settlement,
    'attach_merchant_rake_price',
    ...orders,
    ...when(reader.source === 'AGENT', platformDelivery),
    'refund_part_price',
    'pay_member_num',
    'box_fee',
    ...when(reader.source === 'SYS', platformDelivery),
    ...deliveryFees,
    ...activities,
    ...when(isStaff(reader), subsidyShares),
    'subsidy',
    ...teamDelivery,
    'tip',
  ]
  return withMembership([day(), area, ...figures(...keys)], reader)
}

/**
 * `platform_price` uses `figure` on purpose of the layout's expected cells: it stays empty when
 * missing, while the other amounts show 0.
 */
export const platformBusinessSheet = (reader: Reader) => [
  orderType,
  area,
  ...zeroFilled('transaction_money', 'order_price'),
  ...(isStaff(reader) ? [figure('platform_price'), ...zeroFilled('agent_price')] : []),
  ...zeroFilled('pay_price', 'merchant_price', ...settlement, ...orders, 'pay_member_num'),
  day(),
]

export function merchantFinanceSheet(reader: Reader, query: MerchantStatisticFilter) {
  const forStaff = (keys: Figure[]) => when(isStaff(reader), keys)
  const keys: Figure[] = [
    'transaction_money',
    ...forStaff(['platform_income', 'agent_income']),
    'order_price',
    'pay_price',
    'merchant_income',
    'chain_balance',
    'rec_fee',
    ...settlement,
    'attach_merchant_rake_price',
    'attach_tip_platform_price',
    'attach_tip_merchant_price',
    ...orders,
    'refund_part_price',
    'pay_member_num',
    'box_fee',
    ...forStaff(platformDelivery),
    ...deliveryFees,
    'goods_cost_price',
    ...activities,
    ...forStaff(subsidyShares),
    'subsidy',
    'attach_fee',
    ...teamDelivery,
    'tip',
  ]
  return withMembership([day(query), ...shop, ...figures(...keys)], reader)
}

/** The reader's own columns go in at fixed places, so their neighbours change with the leading columns. */
export function merchantDailySheet(reader: Reader, query: MerchantStatisticFilter) {
  // There may be one, two or three leading columns: the date alone, the shop's two, or both. The
  // places below count from the very start and include them.
  const columns = [
    ...(query.is_chain && !query.is_sum ? shop : []),
    ...(query.is_group === Flag.on ? [] : [day()]),
    figure('order_price', '营业额'),
    ...figures('pay_price', 'chain_balance', 'merchant_income', 'rec_fee', ...settlement, ...orders),
    ...figures('refund_part_price', 'pay_member_num', 'box_fee', 'package_fee', 'delivery_price'),
    ...figures('delivery_fee_income', 'delivery_fee_expand', 'goods_cost_price', 'delivery_sys', ...activities),
    ...figures('subsidy', 'attach_fee'),
    figure('delivery_merchant_fee_in', '聚合配送收入'),
    figure('delivery_merchant_fee_ex', '聚合配送支出'),
    figure('delivery_team'),
  ]
  // Each place also counts the columns inserted before it. With only the date leading, 4 falls
  // before "商户收入"; 19 then includes those two incomes and falls before "配送费收入"; 28 includes all
  // four and falls before "补贴". With shop and date leading, 4 falls right after "营业额".
  const insertions: [place: number, columns: SheetColumn[]][] = isStaff(reader)
    ? [
        [4, figures('platform_income', 'agent_income')],
        [19, figures(...platformDelivery)],
        [28, figures(...subsidyShares)],
      ]
    : [[4, [serviceFeeColumn]]]
  // The order of `insertions` matters, since every splice shifts what follows it.
  for (const [place, inserted] of insertions) columns.splice(place, 0, ...inserted)
  return withMembership(columns, reader)
}

/**
 * Only `is_sum` removes the shop columns here; unlike in the daily sheet, `is_chain` plays no
 * part.
 */
export const merchantBusinessSheet = (reader: Reader, query: MerchantStatisticFilter) => [
  orderType,
  day(query),
  ...(query.is_sum === Flag.on ? [] : shop),
  ...(isStaff(reader) ? zeroFilled('platform_income', 'agent_income') : [serviceFeeColumn]),
  ...zeroFilled('transaction_money', 'order_price', 'pay_price', 'chain_balance', 'merchant_income'),
  ...zeroFilled(...settlement, ...orders, 'pay_member_num'),
]
