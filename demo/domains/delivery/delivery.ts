import { firstOutsideChannel } from '@/api/codes/channel'
import { DeliveryTeamType } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { BalanceChangeType } from '@/api/codes/money'
import { aggregatedShop, DeliveryMethod, DeliveryStatus, DispatchKind, OrderStatus, OrderType } from '@/api/codes/order'
import { DelivererWorkState } from '@/api/codes/rider'
import { many, now, number, page, Refusal, text, yuan, type Call, type Domain } from '../../kit'
import type { Records } from '../../platform'
import {
  orderByNumber,
  orderOf,
  showDelivery,
  showOrder,
  visible,
  type DeliveryRow,
  type OrderRow,
} from '../orders/orderRecords'
import {
  addDelivery,
  bookRider,
  callBackFee,
  change,
  deliveriesOf,
  payRider,
  setDelivery,
  writeLog,
} from '../orders/orderStates'
import { errandHooks, sendRider } from '../riders/riderMoves'
import { goesTo } from './buildings'

/** The platform's own apps count as one channel. */
const channelOf = ({ channel }: OrderRow) => (channel >= firstOutsideChannel ? channel : 99)

function deliveryList(call: Call) {
  const { records, input } = call
  const {
    status,
    status_list,
    delivery_method_list,
    area_id,
    team_id,
    floor_id,
    channel,
    channel_desc: _,
    start_at,
    end_at,
    start,
    end,
    is_time_out,
    is_dispatch: __,
    sort,
    ...query
  } = input
  const states = [...many(status), ...many(status_list)].map(number).filter(Boolean)
  const methods = many(delivery_method_list).map(number)
  const [from, to] = [number(start_at) || number(start) / 1000, number(end_at) || number(end) / 1000]
  const neverLate = [DeliveryStatus.cancelled, DeliveryStatus.neverSent]
  const late = (row: DeliveryRow) =>
    !neverLate.includes(row.status) && (row.arrive_at || now()) > records.orders.get(row.order_id).scheduled_time
  const latest = new Map(records.deliveryOrders.rows.map((row) => [row.order_id, row.id]))
  const rows = records.deliveryOrders.rows.filter(
    (row) =>
      visible(call, row) &&
      latest.get(row.order_id) === row.id &&
      (!states.length || states.includes(row.status)) &&
      (!number(area_id) || row.area_id === number(area_id)) &&
      (!number(team_id) || row.team_id === number(team_id)) &&
      (!number(floor_id) || goesTo(records, row, number(floor_id))) &&
      (!number(channel) || channelOf(records.orders.get(row.order_id)) === number(channel)) &&
      (!from || row.created_at >= from) &&
      (!to || row.created_at <= to) &&
      (!methods.length || methods.includes(records.orders.get(row.order_id).delivery_method)) &&
      (!number(is_time_out) || late(row)),
  )
  const shown = rows
    .reverse()
    .map((row) => ({ ...showDelivery(records, row), merchant_id: row.merchant_id, box_id: row.box_id ?? 0 }))
    .filter((row) => {
      const says = (value: string | undefined, key: string) =>
        !text(query[key]) || text(value).includes(text(query[key]))
      return (
        (!text(query.order_number) ||
          row.order_number === query.order_number ||
          [row.merchant_number, row.platform_number].some((daily) => String(daily) === query.order_number)) &&
        says(row.merchant.title, 'merchant_title') &&
        says(row.receive.mobile, 'receiver_mobile') &&
        says(row.receive.address, 'receiver_address') &&
        says(`${row.deliverer?.names ?? ''} ${row.deliverer?.mobile ?? ''}`, 'deliverer_keyword')
      )
    })
  if (sort === 'scheduled_time') shown.sort((a, b) => a.scheduled_time - b.scheduled_time)
  return page(shown, {
    ...query,
    order_number: '',
    merchant_title: '',
    receiver_mobile: '',
    receiver_address: '',
    deliverer_keyword: '',
  })
}

/** The delivery that a dispatch means: its own id, or whatever else names its order. */
function deliveryOf(call: Call): DeliveryRow {
  const { records, input } = call
  const stored = /^\d{1,9}$/.test(text(input.id)) ? records.deliveryOrders.find(input.id) : undefined
  if (
    stored &&
    visible(call, stored) &&
    (!input.order_number || records.orders.get(stored.order_id).order_number === input.order_number)
  )
    return stored
  const order = input.order_number ? orderByNumber(call) : orderOf(call)
  const latest = deliveriesOf(records, order).at(-1)
  if (latest) return latest
  if (order.types !== OrderType.takeout || order.status !== OrderStatus.inDelivery)
    throw new Refusal('订单未到配送流程')
  return addDelivery(records, order)
}

const finishedStates = [
  DeliveryStatus.arrived,
  DeliveryStatus.completed,
  DeliveryStatus.cancelled,
  DeliveryStatus.arrivedByCarrier,
]
const finished = ({ status }: DeliveryRow) => finishedStates.includes(status)

function assign(call: Call, delivery: DeliveryRow, remark: string) {
  const { records, input } = call
  const rider = records.deliverers.get(input.deliverer_id)
  if (rider.is_rest === DelivererWorkState.resting) throw new Refusal('该配送员正在休息')
  setDelivery(records, delivery, {
    status:
      delivery.status <= DeliveryStatus.onTheWay
        ? Math.max(DeliveryStatus.toCollect, delivery.status)
        : DeliveryStatus.toCollect,
    deliverer_id: rider.id,
    team_id: 0,
    appoint_type: DispatchKind.byPlatform,
    abnormal_status: 0,
    confirm_at: now(),
  })
  change(call, records.orders.get(delivery.order_id), {}, `${remark}${rider.names}`)
  sendRider(records, rider, delivery)
}

/** The rider fetches the meal, then he brings it. */
errandHooks.arrived = (records, delivery, at) => {
  const order = records.orders.get(delivery.order_id)
  const { id, names, mobile, nick_name } = records.deliverers.get(delivery.deliverer_id)
  const isFetched = delivery.status === DeliveryStatus.onTheWay
  if (isFetched) {
    setDelivery(records, delivery, { status: DeliveryStatus.arrived, arrive_at: at })
    Object.assign(order, { status: OrderStatus.delivered, delivery_time: at, arrive_at: at })
    payRider(records, delivery, at)
  } else setDelivery(records, delivery, { status: DeliveryStatus.onTheWay, get_at: at })
  writeLog(records, order, isFetched ? '订单已送达' : '配送员已取餐', {
    created_at: at,
    delivery: { id, names, mobile, nick_name },
  })
}

/** The order's rider does at once what would take him minutes. */
export function deliverNow(records: Records, { order_number }: { order_number: string }) {
  const order = records.orders.rows.find((one) => one.order_number === order_number)
  const delivery = order && deliveriesOf(records, order).at(-1)
  if (!delivery?.deliverer_id) throw new Refusal('订单没有配送员')
  while (delivery.status <= DeliveryStatus.onTheWay) errandHooks.arrived(records, delivery, now())
}

function dispatch(call: Call) {
  const delivery = deliveryOf(call)
  if (
    delivery.status !== DeliveryStatus.toAccept &&
    delivery.status !== DeliveryStatus.failed &&
    delivery.status !== DeliveryStatus.toAcceptByCarrier
  )
    throw new Refusal('订单状态已变化，请刷新后重试')
  assign(call, delivery, '平台派单给配送员')
}

function transfer(call: Call) {
  const { records, input } = call
  const delivery = deliveryOf(call)
  if (finished(delivery)) throw new Refusal('订单已送达，无法转单')
  if (delivery.deliverer_id === number(input.deliverer_id)) throw new Refusal('该订单已由此配送员配送')
  const [before, after] = [number(input.before_price), number(input.price)]
  if (before > 0 && delivery.deliverer_id)
    bookRider(records, delivery.deliverer_id, before, {
      source: 7,
      order_number: records.orders.get(delivery.order_id).order_number,
      remark: '订单转单收益',
    })
  if (before > 0 || after > 0) delivery.fee = after
  assign(call, delivery, '订单转单给配送员')
}

/** One of the teams takes the order; with the platform's own delivery it waits for a rider again. */
function sendToTeams(call: Call) {
  const { records, input } = call
  const delivery = deliveryOf(call)
  if (finished(delivery)) throw new Refusal('订单已送达')
  const teams = many(input.team_ids).map((id) => records.deliveryTeams.get(id))
  if (!teams.length && number(input.is_platform) !== Flag.on) throw new Refusal('请选择配送团队')
  const outside = teams.find((team) => team.types > DeliveryTeamType.platform)
  setDelivery(records, delivery, {
    status: outside ? DeliveryStatus.toAcceptByCarrier : DeliveryStatus.toAccept,
    deliverer_id: 0,
    team_id: (outside ?? teams[0])?.id ?? 0,
    appoint_type: 0,
    abnormal_status: 0,
  })
  change(
    call,
    records.orders.get(delivery.order_id),
    {},
    `发单至${teams.map((team) => team.title).join('、') || '平台配送'}`,
  )
}

function quotes(call: Call) {
  const { records, input } = call
  const order = input.order_number ? orderByNumber(call) : undefined
  const shop = number(input.merchant_id) || order?.merchant_id || call.merchantId
  const distance = order ? (deliveriesOf(records, order).at(-1)?.distance ?? 2400) : 2400
  return {
    items: records.teamMerchants.rows
      .filter((one) => one.merchant_id === shop)
      .flatMap((one) => {
        const team = records.deliveryTeams.find(one.team_id)
        if (!team || team.status !== Flag.on) return []
        const far = team.types === DeliveryTeamType.uu && distance > 4000
        const price = yuan(
          number(team.type_distance_min) +
            Math.max(0, distance / 1000 - number(team.type_distance_km)) * number(team.type_distance_km_money) +
            (team.types % 4) * 0.6,
        )
        return [
          {
            id: team.id,
            title: team.title,
            thumb: team.thumb,
            price,
            other_fee: team.types > DeliveryTeamType.platform ? 0.3 : 0,
            is_not_work: far ? Flag.on : Flag.off,
            is_not_remark: far ? '超出配送范围' : '',
            status: one.status,
          },
        ]
      }),
  }
}

/** Orders of the aggregated delivery service are read as the delivery that carries them. */
function hubOrder(call: Call) {
  const order = orderOf(call)
  const delivery = deliveriesOf(call.records, order).at(-1) ?? addDelivery(call.records, order)
  const { order_detail, receive, deliverer } = showDelivery(call.records, delivery)
  return {
    item: {
      ...showOrder(call.records, order),
      order_detail,
      receive,
      deliverer,
      shop_type: aggregatedShop,
      remark: '',
      order_remark: order.remark,
      is_reserve: order.is_scheduled,
    },
  }
}

function ofOrder(call: Call) {
  const { records, input } = call
  const order = orderOf(call, { id: input.order_id, order_number: input.order_number, pick_up_code: input.code })
  const items = deliveriesOf(records, order).map((row) => showDelivery(records, row))
  // An order that is still being prepared has none yet, which is no fault; a scanned one was meant to be delivered.
  if (!items.length && (order.types !== OrderType.takeout || input.scan)) throw new Refusal('此单未到配送流程')
  return { items }
}

function award(
  { own, records }: Call,
  id: unknown,
  { balance, types, remark }: { balance: unknown; types: unknown; remark: unknown },
) {
  const delivery = own('deliveryOrders', id)
  if (!delivery.deliverer_id) throw new Refusal('订单没有配送员')
  if (delivery.award) throw new Refusal('该订单已奖惩')
  const amount = number(types) === BalanceChangeType.subtract ? -number(balance) : number(balance)
  bookRider(records, delivery.deliverer_id, amount, {
    source: 11,
    order_number: records.orders.get(delivery.order_id).order_number,
    remark: text(remark),
  })
  delivery.award = { balance: number(balance), types: number(types), remark: text(remark) }
}

function awardMany(call: Call) {
  const { input } = call
  const failed: { id: number; msg: string }[] = []
  for (const id of many(input.ids).map(number)) {
    try {
      award(call, id, input as never)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      failed.push({ id, msg: error.message })
    }
  }
  return { fail_ids: failed.map((one) => one.id), fail_errors: failed.map((one) => one.msg) }
}

/** The platform pays a rider for coming, and whoever bears a later refund pays it back. */
function callBack(records: Records, order: OrderRow, trip: DeliveryRow) {
  const fee = callBackFee(trip)
  if (!fee) return
  payRider(records, { ...trip, fee })
  order.lostFees = yuan(number(order.lostFees) + fee)
  order.item.platform_price = yuan(number(order.item.platform_price) - fee)
  order.platform_delivery_balance = yuan(number(order.platform_delivery_balance) - fee)
  order.item.platform_delivery_balance = order.platform_delivery_balance
}

export const delivery: Domain = {
  forEverybody: {
    'GET delivery/orderList': deliveryList,
    'GET delivery/orderListById': ofOrder,
    'GET delivery/order': hubOrder,
    'GET delivery/orderDetail': ({ readable, records, input }) => ({
      item: showDelivery(records, readable('deliveryOrders', input.id)),
    }),
    'GET delivery/teamBaseList': quotes,
    'POST delivery/qxPrepareBillingOrder': quotes,
    'POST delivery/billingOrder': sendToTeams,
    'POST delivery/qxBillingOrder': sendToTeams,
    'POST delivery/billingOrderDeliverer': dispatch,
    'POST delivery/transferOrder': transfer,
    'POST delivery/orderAward': (call) => award(call, call.input.id, call.input as never),
    'POST delivery/orderAwardList': awardMany,
    'GET delivery/prepareCancel': (call) => {
      const order: OrderRow = orderOf(call)
      const latest = deliveriesOf(call.records, order).at(-1)
      return {
        could_cancel: !(latest?.team_id && latest.status === DeliveryStatus.onTheWay),
        cancel_fee: latest ? callBackFee(latest) : 0,
      }
    },
    'POST delivery/cancelOrder': (call) => {
      const order = orderOf(call)
      for (const one of deliveriesOf(call.records, order).filter((trip) => !finished(trip))) {
        callBack(call.records, order, one)
        setDelivery(call.records, one, { status: DeliveryStatus.failed, deliverer_id: 0 })
      }
      writeLog(call.records, order, `取消配送${text(call.input.reason) ? `：${text(call.input.reason)}` : ''}`)
    },
    'GET delivery/turnDelivery': (call) => {
      const order = orderOf(call)
      if (order.types !== OrderType.pickup || order.status > OrderStatus.delivered)
        throw new Refusal('当前订单无法转配送')
      if (!order.address) throw new Refusal('订单没有收货地址')
      change(
        call,
        order,
        {
          types: OrderType.takeout,
          delivery_method: DeliveryMethod.platform,
          delivery_status: order.status === OrderStatus.delivered ? DeliveryStatus.toAccept : DeliveryStatus.none,
          status: order.status === OrderStatus.delivered ? OrderStatus.inDelivery : order.status,
        },
        '自取订单转为配送',
      )
      if (order.status === OrderStatus.inDelivery) addDelivery(call.records, order)
    },
  },
  forAgentsAndPlatform: {
    'GET delivery/count': (call) => ({
      count: call.records.deliveryOrders.rows.filter(
        (row) => visible(call, row) && (!number(call.input.start_at) || row.created_at >= number(call.input.start_at)),
      ).length,
    }),
    'PUT delivery/billingAgain': (call) => {
      const delivery = deliveryOf(call)
      if (finished(delivery)) throw new Refusal('订单已送达')
      setDelivery(call.records, delivery, {
        status: DeliveryStatus.toAccept,
        deliverer_id: 0,
        team_id: 0,
        abnormal_status: 0,
      })
      change(call, call.records.orders.get(delivery.order_id), {}, '重新发起配送')
    },
  },
}
