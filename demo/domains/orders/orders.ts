import type { DelivererAppraise, OrderGoodsLine } from '@/api/OrderApi'
import type { ActivityTerms } from '@/api/records/marketing'
import { Flag } from '@/api/codes/flag'
import { ActivityType } from '@/api/codes/marketing'
import { PayType, SettlementStatus } from '@/api/codes/money'
import { DeliveryMethod, OrderStatus, RefundSource } from '@/api/codes/order'
import { OrderLogLevel, platformOperator } from '@/api/codes/system'
import type { PermissionCode } from '@/core/permissionCodes'
import {
  inQuery,
  many,
  now,
  number,
  page,
  Refusal,
  Table,
  text,
  yuan,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import { followRefund, isUnpaid, lineAmount } from '../instore/bills'
import type { Records } from '../../platform'
import { isFor } from '../marketing/bargainPrices'
import type { ActivityRow } from '../marketing/marketing'
import { reaches } from '../marketing/reductions'
import { priceSubsidies, shopsPart, type Reduction } from './orderMoney'
import { isValid, orderOf, showOrder, visible, type OrderRow } from './orderRecords'
import { seedOrders } from './orderSeed'
import {
  accept,
  arrive,
  bookRider,
  cancelEmptied,
  change,
  complete,
  deliveriesOf,
  giveBack,
  giveBackPart,
  mealOut,
  paidFields,
  pickUp,
  settle,
  writeLog,
} from './orderStates'
import { positionOf } from '../riders/riderMoves'
import { inAgentsAreas } from '../merchants/merchantRecords'
import { refuseWithout } from '../system/accounts'

declare module '../../platform' {
  interface Records {
    delivererAppraises: Table<DelivererAppraise>
  }
}

/** The models that print labels, by their codes, and the request for them alone. */
const labelPrinters = [8, 18, 24, 25, 31]
const labelsOnly = 2

const isSettled = ({ is_split_success }: OrderRow) =>
  is_split_success > 0 && is_split_success !== SettlementStatus.awaiting

/** A reduction of which the shop bore something was its own, the others were the platform's. */
const isOwners = (reduction: Reduction | undefined, { merchant_id }: ActivityRow) =>
  Boolean(reduction) && shopsPart(reduction!) > 0 === merchant_id > 0
/** What an activity of a kind leaves on past orders, which don't name it. */
const traces: Record<number, (order: OrderRow, activity: ActivityRow) => boolean> = {
  [ActivityType.fullReduction]: ({ fullReduction }, activity) => isOwners(fullReduction, activity),
  [ActivityType.deliveryReduction]: ({ deliveryReduction }, activity) => isOwners(deliveryReduction, activity),
  [ActivityType.shopNewUser]: ({ new_user_price }) => number(new_user_price) > 0,
  [ActivityType.platformNewUser]: ({ subsidy }) => subsidy?.kind === 'platform_new_member',
  [ActivityType.fullPresent]: ({ subsidy }) => subsidy?.kind === 'full_send',
}
const wasRunning = ({ start_at, end_at }: ActivityTerms, created_at: number | undefined, { order_time }: OrderRow) =>
  order_time >= Math.max(number(start_at), number(created_at)) && (!number(end_at) || order_time <= number(end_at))

function usedActivity(order: OrderRow, id: string, { activities, bargainPrices, redPacketLogs, merchants }: Records) {
  const offer = bargainPrices.find(id)
  if (offer) {
    const isOffered = (line: OrderGoodsLine) =>
      isFor(offer, line) && (line.activity_types || order.subsidy?.kind === 'bargain_goods')
    return wasRunning(offer.item, offer.created_at, order) && order.goods.some(isOffered)
  }
  const activity = activities.find(id)
  const shop = merchants.find(order.merchant_id)
  if (!activity || !shop) return false
  const named = [order.fullReduction, order.deliveryReduction].flatMap((reduction) => reduction?.activity ?? [])
  if (named.includes(activity.id)) return true
  const isTrace = traces[activity.types]
  if (isTrace)
    return (
      !named.length &&
      wasRunning(activity, activity.created_at, order) &&
      reaches(activity, shop) &&
      isTrace(order, activity)
    )
  return redPacketLogs.rows.some((log) => log.red_id === activity.id && log.order_number === order.order_number)
}

/** Fields of the order list that name something of the order, not a column of it. */
const finders: Record<string, (order: OrderRow, wanted: string, records: Records) => boolean> = {
  merchant_title: (order, wanted, records) => text(records.merchants.find(order.merchant_id)?.title).includes(wanted),
  goods_title: (order, wanted) => order.goods.some((line) => line.title.includes(wanted)),
  deliverer_name: (order, wanted, records) => text(records.deliverers.find(order.deliverer_id)?.names).includes(wanted),
  deliverer_mobile: (order, wanted, records) =>
    text(records.deliverers.find(order.deliverer_id)?.mobile).includes(wanted),
  merchant_number: (order, wanted) => String(order.merchant_number) === wanted || order.type_number === wanted,
  order_id: (order, wanted) => String(order.id) === wanted,
  pull_order_number: (order, wanted) => text(order.item.pull_order_number).includes(wanted),
  types: (order, wanted) => order.types === number(wanted),
  order_type: (order, wanted) => order.delivery_method === number(wanted),
  split: (order, wanted) =>
    number(wanted) === Flag.on
      ? isSettled(order)
      : (order.status >= OrderStatus.delivered || Boolean(order.table)) &&
        order.status <= OrderStatus.closed &&
        !isSettled(order),
  table_id: (order, id) => order.table?.id === number(id),
  is_table: (order, wanted) => (number(wanted) === Flag.on) === Boolean(order.table),
  activity_id: usedActivity,
}
/** A choice of "all" comes as 0. */
const allAtZero = [
  'types',
  'channel',
  'pay_types',
  'area_id',
  'merchant_id',
  'is_scheduled',
  'order_type',
  'split',
  'is_table',
  'table_id',
  'activity_id',
  'order_id',
]
/** Each pair of bounds, in milliseconds, with the time that it bounds. */
const times = [
  ['', 'order_time'],
  ['scheduled_', 'scheduled_time'],
  ['finish_', 'finish_at'],
] as const
const notColumns = /^((scheduled_|finish_)?(start|end)|start_at|end_at|sort|floor_id|activity_types|is_chain)$/

/** The orders that fit the query and that the sender may see, the newest first. */
function findOrders(call: Call, input = call.input): OrderRow[] {
  const given = Object.entries(input).filter(
    ([key, value]) => key in finders && text(value) !== '' && !(allAtZero.includes(key) && !number(many(value)[0])),
  )
  const columns = Object.fromEntries(
    Object.entries(input).filter(
      ([key, value]) =>
        !(key in finders) && !notColumns.test(key) && !(allAtZero.includes(key) && !number(many(value)[0])),
    ),
  )
  const found = call.records.orders.rows.filter(
    (order) =>
      visible(call, order) &&
      times.every(([prefix, column]) => {
        const [start, end] = [number(input[`${prefix}start`]), number(input[`${prefix}end`])]
        return !start || !end || (order[column] >= start / 1000 && order[column] <= end / 1000)
      }) &&
      given.every(([key, value]) => finders[key]!(order, text(value).trim(), call.records)),
  )
  return page(found, { ...columns, page: 1, limit: found.length || 1 }).items.sort(
    (a, b) => b.order_time - a.order_time || b.id - a.id,
  )
}

function orderList(call: Call) {
  const found = findOrders(call)
  const sort = text(call.input.sort)
  if (sort === 'scheduled_time' || sort === 'platform_number') found.sort((a, b) => number(a[sort]) - number(b[sort]))
  const { items, total } = page(found, { page: call.input.page, limit: call.input.limit })
  return { items: items.map((order) => showOrder(call.records, order)), total }
}

function survey(call: Call) {
  const { start_at, end_at, is_table } = call.input
  const orders = findOrders(call, { is_table, start: number(start_at) * 1000, end: number(end_at) * 1000 })
  const count = (fits: (order: OrderRow) => boolean) => orders.filter(fits).length
  const midnight = new Date().setHours(0, 0, 0, 0) / 1000
  return {
    wait_accept: count((order) => order.status === OrderStatus.toAccept),
    wait_meal_out: count((order) => order.status === OrderStatus.preparing),
    wait_pick_up: count(
      (order) => order.status === OrderStatus.delivered && order.delivery_method === DeliveryMethod.pickup,
    ),
    wait_delivery: count((order) => order.status === OrderStatus.inDelivery),
    today: count((order) => order.order_time >= midnight && order.status > OrderStatus.toPay && isValid(order)),
  }
}

/** Sets any state: those that mean more than a number run their own change. */
function setStatus(call: Call) {
  const order = orderOf(call)
  const status = number(call.input.status)
  if (status === OrderStatus.toAccept && order.status === OrderStatus.toPay)
    return change(call, order, { ...paidFields(order, PayType.cash), status }, '确认支付')
  if (status === OrderStatus.preparing) return accept(call, order)
  if (status === OrderStatus.inDelivery) return mealOut(call, order)
  if (status === OrderStatus.completed) return complete(call, order)
  change(call, order, { status }, '修改订单状态')
}

/** Who can't be made to bear a refund by whom. */
const notToBear: Partial<Record<Call['source'], number[]>> = {
  MERCHANT: [RefundSource.platform, RefundSource.agent, RefundSource.deliverer],
  AGENT: [RefundSource.platform],
}
function refundFields(call: Call) {
  const { input, source } = call
  const bearer = number(input.refund_source)
  if (bearer === RefundSource.deliverer && !orderOf(call).deliverer_id) throw new Refusal('订单没有配送员')
  if (bearer === RefundSource.agent && !orderOf(call).area_id) throw new Refusal('订单没有代理')
  if (notToBear[source]?.includes(bearer)) throw new Refusal('您无权选择该退款承担方，请改选其他')
  return { reason: text(input.reason), source: bearer }
}
const refundAll = (call: Call, status: number, remark: string) =>
  giveBack(call, orderOf(call), { status, ...refundFields(call) }, remark)
/** What was ordered stays ordered, only its money goes back. */
function refund(call: Call, remark: string) {
  const { status, transaction_id } = orderOf(call)
  if (!transaction_id) throw new Refusal('订单未支付，无法退款')
  return refundAll(call, status, remark)
}

/** Customers' requests for a refund, with the orders they are about. */
export function refundList(call: Call) {
  const { records, input } = call
  const shown = records.refunds.rows
    .filter((row) => visible(call, records.orders.get(row.order_id)))
    .reverse()
    .map(({ reason: _, ...row }) => {
      const order = showOrder(records, records.orders.get(row.order_id))
      const {
        order_number,
        type_number,
        merchant_number,
        delivery_status,
        delivery_method,
        merchant,
        member,
        pay_price,
        order_price,
        pay_types,
        merchant_id,
      } = order
      return {
        ...row,
        order_number,
        type_number,
        merchant_number,
        merchant_id,
        order_status: order.status,
        delivery_status,
        delivery_method,
        merchant,
        member,
        pay_price,
        order_price,
        source: pay_types,
      }
    })
    .filter(
      ({ member }) =>
        member.user_name.includes(text(input.names)) &&
        member.real_name.includes(text(input.real_name)) &&
        member.mobile.includes(text(input.mobile)),
    )
  return page(shown, { ...input, names: '', real_name: '', mobile: '' }, 'refund_at')
}

/** Where each part of the money went, for orders whose payment was shared. */
function split(call: Call) {
  const order = orderOf(call)
  if (!order.pay_method || !order.transaction_id) return { items: [], msg: '' }
  const { platform_price, platform_agent_price } = order.item
  const result = isSettled(order) ? 2 : 1
  const items = [
    [platform_price, '1600001001'],
    [platform_agent_price, `16000020${String(order.area_id).padStart(2, '0')}`],
  ]
    .filter(([amount]) => number(amount) > 0)
    .map(([amount, receiver_mchid]) => ({ amount: amount!, receiver_mchid: text(receiver_mchid), result }))
  return { items, msg: isSettled(order) ? '分账已完成，资金已结算至商户' : '订单完成24小时后自动分账' }
}

function report(call: Call) {
  const { records, input, account, source, platform } = call
  const order = orderOf(call)
  if (!text(input.content).trim()) throw new Refusal('请输入订单报备内容')
  const { id, names, mobile } = account
  writeLog(records, order, text(input.content), {
    images: many(input.images).map(text),
    level: number(input.level) || OrderLogLevel.everybody,
    ...(source === 'MERCHANT'
      ? { clerk: { id, names, mobile } }
      : { admin: { id, names, mobile }, operator_type: platformOperator }),
  })
  if (number(input.bell) === Flag.on)
    platform.push({ event: 'reminder', payload: order.id, merchantId: order.merchant_id, areaId: order.area_id })
}

function seedAppraises(records: Call['records']) {
  const words = [
    '小哥很准时，服务态度好',
    '下雨天还送得这么快，辛苦了',
    '汤洒了一点，其他都好',
    '送错楼层，打了两个电话',
    '非常有礼貌',
    '',
  ]
  const delivered = records.orders.rows.filter(
    (order) => order.status === OrderStatus.completed && order.deliverer_id && order.id % 9 === 0,
  )
  records.delivererAppraises = new Table<DelivererAppraise>(
    delivered.map((order, index) => {
      const rider = records.deliverers.get(order.deliverer_id)
      const merchant = records.merchants.get(order.merchant_id)
      return {
        created_at: Math.min(order.arrive_at + 1800, now()),
        order_number: order.order_number,
        deliverer_id: rider.id,
        deliverer_avatar: rider.avatar,
        deliverer_real_name: rider.real_name,
        deliverer_mobile: rider.mobile,
        merchant: { id: merchant.id, title: merchant.title, thumb: merchant.thumb },
        score: [5, 5, 4, 2, 5, 5][index % 6]!,
        comment: words[index % 6]!,
        img_list: index % 6 === 2 ? [order.goods[0]!.thumb!] : [],
        reply: index % 4 ? '' : '谢谢支持，祝您用餐愉快',
      }
    }),
  )
}

export const orders: Domain = {
  seed(records, dice) {
    seedOrders(records, dice)
    seedAppraises(records)
  },
  forEverybody: {
    'GET order/orderFilter': orderList,
    'GET order/orderFilterByTypeNum': (call) => {
      const { items, total } = orderList(call)
      return { items: items.map((order) => order.type_number || String(order.merchant_number)), total }
    },
    'GET order/order': (call) => ({ item: showOrder(call.records, orderOf(call)) }),
    'GET order/count': (call) => ({
      count: findOrders(call, { start: number(call.input.start_at) * 1000, end: number(call.input.end_at) * 1000 })
        .length,
    }),
    'GET order/survey': survey,

    'PUT order/orderStatus': setStatus,
    'PUT order/merchantAccept': (call) => accept(call, orderOf(call)),
    'PUT order/merchantFinish': (call) => mealOut(call, orderOf(call)),
    'PUT order/orderSuccess': (call) => arrive(call, orderOf(call)),
    'PUT order/deliverySuccess': (call) => arrive(call, orderOf(call)),
    'PUT order/success': (call) => complete(call, orderOf(call)),
    'GET order/pickUpOrder': (call) => {
      const order = orderOf(call)
      const code = text(call.input.pick_up_code)
      if (code && !order.pick_up_code.split(',').includes(code)) throw new Refusal('取餐码不正确')
      pickUp(call, order)
    },
    'PUT order/takeFoodNotify': (call) => change(call, orderOf(call), {}, '通知顾客取餐'),
    'PUT order/receiverInfo': (call) => {
      const { name, mobile, address } = call.input
      change(call, orderOf(call), { name: text(name), mobile: text(mobile), address: text(address) }, '修改收货信息')
    },
    'PUT order/estimateGetAt': (call) => {
      const [get, arrival] = [number(call.input.estimate_get_at), number(call.input.estimate_arrival_at)]
      change(
        call,
        orderOf(call),
        { estimate_get_at: get, estimate_arrival_at: arrival, scheduled_time: arrival },
        '修改预计送达时间',
      )
    },
    'GET order/cancelOrder': (call) => {
      const { status } = orderOf(call)
      if (status > OrderStatus.closed) throw new Refusal('订单已取消')
      if (status >= OrderStatus.completed) refund(call, '商家退款')
      else refundAll(call, OrderStatus.cancelledByShop, '商家取消订单')
    },
    'GET order/refundBySuccess': (call) => refund(call, '售后退款'),
    'PUT order/reverseOrder': inQuery((call) => refundAll(call, OrderStatus.cancelledByShop, '订单冲正')),
    'POST order/partRefund': (call) => {
      const order = orderOf(call)
      const before = order.goods
      const counts = (call.input.goods ?? {}) as Fields
      // The till lets every clerk correct what was ordered. Money is another matter.
      if (before.some((line) => number(counts[line.id]) > 0 && !isUnpaid(line) && lineAmount(line) > 0))
        refuseWithout(call, 'CancelOrderByMerchant' satisfies PermissionCode)
      giveBackPart(call, order, counts)
      followRefund(call.records, order, before)
      cancelEmptied(call, order)
    },
    'POST order/tipRefund': inQuery((call) => {
      const order = orderOf(call)
      const delivery = deliveriesOf(call.records, order).find((one) => one.tip)
      if (!delivery) throw new Refusal('该订单没有小费')
      const { deliverer_id, tip, arrive_at } = delivery
      if (deliverer_id && arrive_at)
        bookRider(call.records, deliverer_id, -number(tip?.tip_member_deliverer), {
          source: 13,
          order_number: order.order_number,
          remark: '订单小费退回',
        })
      delivery.tip = undefined
      change(call, order, {}, `退还小费：${text(call.input.reason)}`)
    }),

    'GET order/orderLog': (call) => {
      const order = orderOf(call)
      return {
        items: call.records.orderLogs.rows
          .filter(
            (one) => one.order_id === order.id && (one.level === OrderLogLevel.everybody || call.source !== 'MERCHANT'),
          )
          .sort((a, b) => b.created_at - a.created_at || b.id - a.id),
      }
    },
    'POST order/orderLog': report,
    'GET order/split': split,
    'GET order/splitSuccess': (call) => {
      const order = orderOf(call)
      if (order.status < OrderStatus.completed || order.status > OrderStatus.closed)
        throw new Refusal('订单未完成，无法完结分账')
      settle(call.records, order)
      change(call, order, {}, '完结分账')
    },
    'GET order/orderDiscountLog': (call) => {
      const order = orderOf(call)
      const { subsidy } = order
      const offer = subsidy && priceSubsidies[subsidy.kind]
      const items = [
        ['满减优惠', order.full_reduction_price],
        ['新客立减', order.new_user_price],
        [offer, offer && subsidy ? yuan(subsidy.platform + subsidy.agent) : 0],
        ['配送费优惠', yuan(number(order.delivery_price) - number(order.delivery_pay_price))],
      ] as const
      return {
        items: [
          ...items.filter(([, money]) => number(money) > 0).map(([title, money]) => ({ title, money })),
          ...(order.counter?.log ?? []),
        ].map((entry, index) => ({ id: index + 1, ...entry })),
      }
    },
    'PUT order/appraiseReply': ({ own, input }) => {
      own('appraises', input.id).merchant_reply = text(input.content)
    },
    'GET order/delivererAppraiseList': (call) => {
      const { pic, no_sys, deliverer_keyword, ...query } = call.input
      return page(
        call.records.delivererAppraises.rows
          .filter(
            (one) =>
              inAgentsAreas(call, one.merchant?.id) &&
              (text(pic) !== 'true' || one.img_list?.length) &&
              (text(no_sys) !== 'true' || one.comment) &&
              `${one.deliverer_real_name} ${one.deliverer_mobile}`.includes(text(deliverer_keyword)),
          )
          .reverse(),
        query,
      )
    },
    'GET order/delivererLoc': ({ records, input }) => {
      const rider = records.deliverers.find(input.id)
      return rider ? { ...positionOf(records, rider), name: rider.names, mobile: rider.mobile } : {}
    },

    'GET order/print': (call) => {
      const order = orderOf(call)
      const hasLabels = call.records.cloudPrinters.rows.some(
        ({ merchant_id, status, brand }) =>
          merchant_id === order.merchant_id && status === Flag.on && labelPrinters.includes(brand),
      )
      if (number(call.input.printer_type) === labelsOnly && !hasLabels) throw new Refusal('没有启用的标签打印机')
      order.print_num++
      writeLog(call.records, order, '云打印机打印')
    },
    'POST order/printNum': inQuery((call) => {
      // Queue numbers are printed too, and keep no record.
      if (!call.records.orders.find(call.input.id)) return
      const order = orderOf(call)
      order.print_num++
      writeLog(call.records, order, text(call.input.remark))
    }),
  },
}
