import type {
  MerchantStatisticRow,
  Order,
  OrderSourceStatisticRow,
  PayTypeStatisticRow,
  PlatformStatisticRow,
} from '@/api/OrderApi'
import { AppTypeKind } from '@/api/codes/aggregator'
import { Flag } from '@/api/codes/flag'
import { DeliveryMethod, OrderStatus, RefundSource, RefundStatus, unpaidStatuses } from '@/api/codes/order'
import { many, number, page, text, yuan, type Call, type Domain } from '../../kit'
import { lineAmount } from '../instore/bills'
import { areaOf, briefMerchant, settledIncome } from '../merchants/merchantRecords'
import { cashOf, paymentsOf, stillPaid } from '../orders/orderPayments'
import { isValid, visible, type OrderRow } from '../orders/orderRecords'
import { dayText, deliveriesOf } from '../orders/orderStates'

const day = 86400
const startOf = (time: string) => new Date(`${time}T00:00:00`).getTime() / 1000
const total = (orders: OrderRow[], amount: (order: OrderRow) => unknown) =>
  yuan(orders.reduce((sum, order) => sum + number(amount(order)), 0))

/** The orders of a period that count, in what the sender may see. */
function ordersOf(call: Call, { start_at, end_at, area_id, merchant_id, order_types, order_types_list } = call.input) {
  const kinds = (number(order_types) ? [order_types] : many(order_types_list)).map(number)
  return call.records.orders.rows.filter(
    (order) =>
      ![...unpaidStatuses, OrderStatus.paymentTimedOut].includes(order.status) &&
      order.order_time >= number(start_at) &&
      (!number(end_at) || order.order_time <= number(end_at)) &&
      (!number(area_id) || order.area_id === number(area_id)) &&
      (number(call.input.is_platform) !== Flag.on || !order.area_id) &&
      (!number(merchant_id) || order.merchant_id === number(merchant_id)) &&
      (!kinds.length || kinds.includes(order.types)) &&
      visible(call, order),
  )
}

/** Every day of the period that lies within the town's memory, the newest first. */
function days(call: Call) {
  const oldest = call.records.orders.rows[0]?.order_time ?? Date.now() / 1000
  const last = Math.min(number(call.input.end_at) || Infinity, Date.now() / 1000)
  const found: string[] = []
  for (
    let at = startOf(dayText(last));
    at >= startOf(dayText(Math.max(number(call.input.start_at), oldest)));
    at = startOf(dayText(at - day / 2))
  )
    found.push(dayText(at))
  return found
}
function byDay<Row>(call: Call, row: (time: string, orders: OrderRow[]) => Row): Row[] {
  const groups = new Map<string, OrderRow[]>()
  for (const order of ordersOf(call))
    groups.set(dayText(order.order_time), [...(groups.get(dayText(order.order_time)) ?? []), order])
  return days(call).map((time) => row(time, groups.get(time) ?? []))
}

const nothing = {
  attach_merchant_rake_price: 0,
  attach_platform_rake_price: 0,
  attach_delivery_rake_price: 0,
  attach_tip_platform_price: 0,
  attach_tip_merchant_price: 0,
  attach_merchant_fee: 0,
  attach_delivery_fee: 0,
  vip_price: 0,
  vip_num: 0,
  tip: 0,
  delivery_merchant_fee_in: 0,
}

const subsidyKinds = [
  'red',
  'platform_new_member',
  'merchant_new_member',
  'full_reduction',
  'bargain_goods',
  'full_send',
] as const
type SubsidyParts = Record<`${(typeof subsidyKinds)[number]}_${'platform' | 'agent'}`, number>

function subsidies(orders: OrderRow[]) {
  const platform = total(orders, (order) => order.item.platform_subsidy_price)
  const agent = total(orders, (order) => order.item.agent_subsidy_price)
  const fields = subsidyKinds.flatMap((kind) => [`${kind}_platform`, `${kind}_agent`] as const)
  const parts = Object.fromEntries(fields.map((field) => [field, total(orders, ({ item }) => item[field])]))
  return {
    ...(parts as SubsidyParts),
    platform_subsidy: platform,
    agent_subsidy: agent,
    subsidy: yuan(platform + agent),
  }
}

function figures(orders: OrderRow[]) {
  const good = orders.filter(isValid)
  const back = orders.filter((order) => order.refund_status === RefundStatus.approved)
  const by = (...methods: number[]) => good.filter((order) => methods.includes(order.delivery_method)).length
  const reduced = good.filter((order) => number(order.discounted_price) > 0)
  // An open table still owes a part of its price.
  const paid = ({ pay_price, behind_pay_price }: OrderRow) => number(pay_price) - number(behind_pay_price)
  // By customers, by shops that bear a part, and by whoever bears a refund.
  const paidForDelivery = (orders: OrderRow[]) =>
    yuan(
      total(orders, (order) => number(order.delivery_pay_price) + number(order.merchant_mul_delivery)) +
        total(back, (order) => order.lostFees),
    )
  // What is left of it once riders, shops and carriers have their parts. It is the same wherever it is told.
  const deliveryBalance = total(good, ({ item }) => item.platform_delivery_balance)
  const platformDelivery = paidForDelivery(good.filter((order) => order.delivery_method === DeliveryMethod.platform))
  // A carrier gets all that the shop pays for him.
  const carrierFees = total(
    good.filter((order) => order.delivery_method === DeliveryMethod.aggregated),
    (order) => order.delivery_price,
  )
  // Of refunded orders, who bore them has paid the others their shares.
  const income = total(orders, (order) => order.item.balance)
  const lessFee = ({ item }: OrderRow) => settledIncome(item)
  const settled = total(
    orders.filter((order) => order.finish_at || order.refund_status === RefundStatus.approved),
    lessFee,
  )
  const platform = total(orders, (order) => order.item.platform_price)
  const agent = total(orders, (order) => order.item.platform_agent_price)
  return {
    ...nothing,
    transaction_money: total(good, (order) => order.order_price),
    order_price: total(
      good,
      ({ goods_price, scene_fee, box_price, package_price }) =>
        number(goods_price) + number(scene_fee) + number(box_price) + number(package_price),
    ),
    pay_price: total(good, paid),
    platform_price: platform,
    platform_income: platform,
    agent_price: agent,
    agent_income: agent,
    merchant_price: income,
    merchant_income: income,
    chain_balance: total(orders, ({ item }) => item.chain_balance),
    rec_fee: total(good, (order) => order.item.rec_fee),
    merchant_same_day_income: total(
      orders.filter((order) => order.status >= OrderStatus.completed),
      lessFee,
    ),
    merchant_success_income: settled,
    // What didn't come through the shop's wallet.
    merchant_out_income: total(
      good.filter((order) => order.finish_at),
      (order) => cashOf(paymentsOf(order)),
    ),
    delivery_platform_fee_in: platformDelivery,
    delivery_platform_fee_ex: yuan(platformDelivery - deliveryBalance),
    delivery_merchant_fee_ex: carrierFees,
    delivery_merchant_get_fee: carrierFees,
    delivery_sys: by(1),
    delivery_merchant: by(2),
    // Guests in the shop, too: the four add up to all orders.
    delivery_member: good.length - by(1, 2, 4),
    delivery_team: by(4),
    delivery_number: by(1, 2, 4),
    order_num: good.length,
    refund_order_num: back.length,
    // Customers who bear a cancellation don't get back what the riders keep.
    refund_order_money: total(
      back,
      ({ pay_price, refund_source, lostFees }) =>
        number(pay_price) - (refund_source === RefundSource.member ? number(lostFees) : 0),
    ),
    refund_part_price: total(good, (order) => order.counter?.refunded),
    pay_member_num: new Set(good.map((order) => order.uid)).size,
    new_member_num: good.filter((order) => order.is_new_platform === Flag.on).length,
    box_fee: total(good, (order) => order.box_price),
    package_fee: total(good, (order) => order.package_price),
    delivery_price: total(good, (order) => order.delivery_price),
    delivery_fee: deliveryBalance,
    delivery_fee_income: paidForDelivery(good),
    delivery_fee_expand: yuan(paidForDelivery(good) - deliveryBalance),
    goods_cost_price: total(good, (order) => number(order.goods_price) * 0.4),
    ...subsidies(good),
    activity_order_num: reduced.length,
    activity_order_pay_money: total(reduced, paid),
    activity_order_new_member_num: reduced.filter((order) => order.is_new_user === Flag.on).length,
  }
}

/** A row's id names its day, its owner and its order type, so that a confirmation finds it again. */
const rowId = (time: string, owner: number, type: number) =>
  (Math.round(startOf(time) / day) * 1000 + owner) * 10 + type
const confirmedKey = (kind: string, id: number) => `confirmed:${kind}:${id}`
/** Rows that add up several owners or days can't be confirmed. */
const summed = { id: 0, status: 0 }

/** A confirmed day keeps the figures with which it was first read afterwards. */
function dayFigures({ platform }: Call, kind: string, id: number, orders: OrderRow[]) {
  const kept = platform.settings.get(confirmedKey(kind, id))
  if (kept) kept.figures ??= figures(orders)
  return { id, status: kept ? 2 : 1, ...((kept?.figures as ReturnType<typeof figures>) ?? figures(orders)) }
}

/** The orders by one of their numbers, ascending. */
function groupedBy(orders: OrderRow[], field: 'area_id' | 'merchant_id' | 'types') {
  const keys = [...new Set(orders.map((order) => order[field]))].sort((a, b) => a - b)
  return keys.map((key) => [key, orders.filter((order) => order[field] === key)] as const)
}

/** A row for each day and area; with `is_sum` for each day. */
function platformRows(call: Call): PlatformStatisticRow[] {
  const one = number(call.input.area_id) || call.areaId
  const row = (time: string, areaId: number, orders: OrderRow[]) => ({
    time,
    area: areaOf(call.records, areaId),
    ...dayFigures(call, 'platform', rowId(time, areaId, number(call.input.order_types)), orders),
  })
  return byDay(call, (time, orders) => {
    if (one) return [row(time, one, orders)]
    if (number(call.input.is_sum) === Flag.on) return [{ time, ...summed, ...figures(orders) }]
    return groupedBy(orders, 'area_id').map(([areaId, own]) => row(time, areaId, own))
  }).flat()
}

function merchantRows(call: Call): MerchantStatisticRow[] {
  const { input } = call
  const splitsTypes = !number(input.order_types) && many(input.order_types_list).length > 0
  const rows = (time: string, merchant_id: number, orders: OrderRow[], isSummed = false) =>
    (splitsTypes ? groupedBy(orders, 'types') : [[number(input.order_types), orders] as const]).map(
      ([order_types, own]): MerchantStatisticRow => ({
        time,
        order_types,
        merchant_id,
        merchant: briefMerchant(call.records, merchant_id),
        updated_at: Math.floor(Date.now() / 1000),
        ...(isSummed
          ? { ...summed, ...figures(own) }
          : dayFigures(call, 'merchant', rowId(time, merchant_id, order_types), own)),
      }),
    )
  if (number(input.is_group) === Flag.on) {
    const lastDay = days(call)[0] ?? dayText(Date.now() / 1000)
    return groupedBy(ordersOf(call), 'merchant_id').flatMap(([shop, own]) => rows(lastDay, shop, own, true))
  }
  const isWholeChain = number(input.is_chain) === Flag.on && !number(input.merchant_id)
  const one = number(input.merchant_id) || call.merchantId
  return byDay(call, (time, orders) => {
    if (number(input.is_sum) === Flag.on && (isWholeChain || !one)) return rows(time, 0, orders, true)
    if (one && !(isWholeChain && 'is_group' in input)) return rows(time, one, orders, isWholeChain)
    return groupedBy(orders, 'merchant_id').flatMap(([shop, own]) => rows(time, shop, own))
  }).flat()
}
/** The filters have done their work: paging and sorting are left. */
const paged = <Row extends object>(call: Call, rows: Row[]) =>
  page(rows, {
    limit: rows.length || 10,
    ...Object.fromEntries(
      Object.entries(call.input).filter(([key, value]) =>
        key === 'page' || key === 'limit' ? number(value) : key.startsWith('sort_'),
      ),
    ),
  })

const payKinds = {
  wx_pay: 1,
  ali_pay: 2,
  balance: 3,
  dcep: 7,
  tt: 6,
  merchant: 10,
  merchant_chain: 11,
  cash: 9,
  union: 8,
} as const
const payRow = (time: string, all: OrderRow[]) => {
  const orders = all.filter(isValid)
  const paid = (kind: number) => orders.filter((order) => order.pay_types === kind)
  const kinds = Object.entries(payKinds)
  return {
    time,
    total_money: total(orders, (order) => stillPaid(order)),
    ...Object.fromEntries(kinds.map(([name, kind]) => [`pay_types_${name}`, paid(kind).length])),
    ...Object.fromEntries(
      kinds.map(([name, kind]) => [`pay_types_${name}_money`, total(orders, (order) => stillPaid(order, kind))]),
    ),
  } as PayTypeStatisticRow
}
const channels = { wx_h5: 1, mp_wx: 2, mp_ali: 8, app: 4, mp_qq: 6, h5: 3 } as const
const sourceRow = (time: string, orders: OrderRow[]) =>
  ({
    time,
    ...Object.fromEntries(
      Object.entries(channels).map(([name, channel]) => [
        `order_source_${name}`,
        orders.filter((order) => isValid(order) && order.channel === channel).length,
      ]),
    ),
  }) as unknown as OrderSourceStatisticRow

function goodsSales(call: Call) {
  const { records, input } = call
  const sold = new Map<number, { sales_num: number; sales_money: number; refund_num: number; refund_money: number }>()
  const shop = number(input.is_chain) === Flag.on ? number(input.keyword) : 0
  for (const order of ordersOf(call, { ...input, merchant_id: shop || input.merchant_id })) {
    for (const line of order.goods as Order['goods']) {
      const goods = records.goods.find(line.goods_id)
      if (!goods || (number(input.type_id) && goods.type_id !== number(input.type_id))) continue
      const row = sold.get(goods.id) ?? { sales_num: 0, sales_money: 0, refund_num: 0, refund_money: 0 }
      sold.set(goods.id, {
        sales_num: row.sales_num + line.goods_count,
        sales_money: yuan(row.sales_money + lineAmount(line)),
        refund_num: row.refund_num + (line.refund_num ?? 0),
        refund_money: yuan(row.refund_money + number(line.refund_price)),
      })
    }
  }
  const by = text(input.sort) === 'sales_num' ? 'sales_num' : 'sales_money'
  return [...sold]
    .map(([id, figures]) => {
      const { title, thumb, is_type, limit, inventory, merchant_id } = records.goods.get(id)
      return {
        id,
        goods: { id, title, thumb, is_type, limit, inventory },
        images: thumb,
        merchant: briefMerchant(records, merchant_id),
        ...figures,
      }
    })
    .sort((a, b) => b[by] - a[by])
}

const result = (call: Call) => {
  const orders = ordersOf(call).filter(isValid)
  return {
    item: {
      goods_price: total(orders, (order) => order.goods_price),
      box_fee: total(orders, (order) => order.box_price),
      merchant_delivery_fee: total(
        orders.filter((order) => order.delivery_method === DeliveryMethod.shop),
        (order) => order.delivery_price,
      ),
      activity_money: total(orders, (order) => order.discounted_price),
    },
  }
}

/** The app that a bill is for. In an area it is named by its binding there, elsewhere by its type. */
const appOfBill = ({ records, input }: Call) =>
  records.appTypes.find(number(input.area_id) ? records.appBinds.find(input.app_id)?.app_type_id : input.app_id)

/** Whether a daily bill of the aggregated delivery service counts an order: by its team, its app, its number. */
function isOnBill(call: Call, order: OrderRow) {
  const { records, input } = call
  const team = records.deliveryTeams.find(deliveriesOf(records, order).at(-1)?.team_id)
  const app = appOfBill(call)
  return (
    order.order_number.includes(text(input.order_number).trim()) &&
    (!number(input.team_id) || team?.id === number(input.team_id)) &&
    (!number(input.app_id) ||
      // Some apps bring the order, others carry it.
      (app?.types === AppTypeKind.delivery ? team?.types === app.team_type : order.channel === app?.channel))
  )
}

export const orderStatistics: Domain = {
  forEverybody: {
    'GET admin/payTypesStatistic': (call) => ({ items: byDay(call, payRow) }),
    'GET admin/payTypesMerchantStatistic': (call) => ({ items: byDay(call, payRow) }),
    'GET admin/goodsSalesStatistic': (call) => paged(call, goodsSales(call)),
    'GET admin/goodsSalesStatisticCount': (call) => {
      const rows = goodsSales(call)
      const sum = (key: 'sales_num' | 'sales_money' | 'refund_num' | 'refund_money') =>
        yuan(rows.reduce((all, row) => all + row[key], 0))
      return {
        total: sum('sales_num'),
        num: rows.length,
        money: sum('sales_money'),
        refund_num: sum('refund_num'),
        refund_money: sum('refund_money'),
      }
    },
    'GET admin/merchantOrderStatistic': (call) => paged(call, merchantRows(call)),
    'POST admin/refreshMerchantStatic': (call) => ({ items: merchantRows(call) }),
    'POST admin/refreshMerchantGoodsStatic': () => undefined,
    'GET admin/confirmMerchantStatic': ({ platform, input }) => {
      platform.settings.set(confirmedKey('merchant', number(input.id)), {})
    },
  },
  forAgentsAndPlatform: {
    'GET order/orderStatistics': (call) => {
      const seconds = (value: unknown) => (number(value) ? number(value) / 1000 : undefined)
      const carried = {
        ...call,
        input: { ...call.input, start_at: seconds(call.input.start), end_at: seconds(call.input.end) },
      }
      return paged(
        call,
        byDay(carried, (time, orders) => {
          const sent = orders.filter(
            (order) => order.delivery_method === DeliveryMethod.aggregated && isOnBill(call, order),
          )
          const fee = total(sent, (order) => order.delivery_price)
          return {
            analysis_at: startOf(time),
            num: sent.length,
            agent_fee: yuan(fee * 0.04),
            merchant_fee: fee,
            platform_merchant_fee: yuan(fee * 0.06),
            developer_merchant_fee: yuan(fee * 0.02),
            pull_fee: yuan(sent.length * 0.1),
            platform_pull_fee: yuan(sent.length * 0.06),
            developer_pull_fee: yuan(sent.length * 0.04),
          }
        }),
      )
    },
    'GET admin/platformStatistic': (call) => paged(call, platformRows(call)),
    'GET admin/orderSourceStatistic': (call) => ({ items: byDay(call, sourceRow) }),
    'GET admin/statisticResult': result,
    'GET admin/merchantStatisticResult': result,
    // The figures are reckoned anew whenever they are read.
    'POST admin/refreshPlatformStatic': () => undefined,
    'GET admin/confirmPlatformStatic': ({ platform, input }) => {
      platform.settings.set(confirmedKey('platform', number(input.id)), {})
    },
  },
}
