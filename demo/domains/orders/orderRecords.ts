/*
 * Defines how orders, deliveries and refunds are stored, decides which rows a caller may see, and
 * turns rows into what the API returns. Rows hold ids of shops, members and riders, and showOrder
 * and showDelivery look these up at each reading, so a changed name shows on old orders too. A
 * request usually enters through orderOf, which finds the row and puts it to visible. The show
 * functions don't ask visible themselves, so that check belongs before them.
 */
import type { Deliverer, DeliveryOrder, RiderAward } from '@/api/DeliveryApi'
import type { Order, OrderLog } from '@/api/OrderApi'
import { DeliveryPayKind } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { SettlementStatus } from '@/api/codes/money'
import { DeliveryMethod, OrderStatus, RefundStatus } from '@/api/codes/order'
import { number, Refusal, type Call, type Fields, type Table } from '../../kit'
import type { Records } from '../../platform'
import type { CounterChanges } from '../instore/bills'
import type { Basket } from './orderMoney'
import type { OrderPayment } from './orderPayments'

/** An order without those who belong to it: they are looked up when it is read. */
export type OrderRow = Omit<
  Order,
  'merchant' | 'm_lng' | 'm_lat' | 'member' | 'deliverer_name' | 'deliverer_mobile' | 'deliverer_thumb'
> &
  Pick<Basket, 'commission' | 'chain' | 'fullReduction' | 'deliveryReduction' | 'specialPrices' | 'subsidy'> & {
    /**
     * Its refunded is the sum given back so far, which sharesOf and feeOf take off pay_price. Its
     * subsidy counts only if the order has none of its own.
     */
    counter?: CounterChanges
    /**
     * Left out, paymentsOf derives one payment from pay_price less behind_pay_price, or none
     * without a transaction_id. A list that is present is taken as it stands, even an empty one.
     */
    payments?: OrderPayment[]
    /** Its promoters, level by level, with their shares in per cent when it was placed. */
    promoters?: { member_id: number; percent: number }[]
    /** What the platform gave or owes each of them. */
    promoted?: number[]
    /** What riders keep of it for nothing: they were called back, or it was refunded. */
    lostFees?: number
  }

/**
 * All optional. showDelivery passes them on unchanged, except that the two refund fields get a
 * fallback.
 */
type TripDetails = Partial<
  Pick<
    DeliveryOrder,
    | 'team_order_id'
    | 'hub_order_number'
    | 'loc_type'
    | 'hub'
    | 'hub_types'
    | 'attach'
    | 'abnormal_content'
    | 'refund_status'
    | 'refund_source'
  >
>

/**
 * An order can have several of these, one for each rider. merchant_id and area_id are kept here as
 * well, so visible can judge a delivery without its order.
 */
export interface DeliveryRow extends TripDetails {
  id: number
  /**
   * Must name an existing order: showDelivery reads its fields without a fallback.
   */
  order_id: number
  merchant_id: number
  area_id: number
  status: number
  deliverer_id: number
  team_id: number
  /** Who carries it for an outside team. */
  operator_name?: string
  operator_phone?: string
  appoint_type: number
  abnormal_status: number
  created_at: number
  confirm_at: number
  get_at: number
  arrive_at: number
  distance: number
  duration: number
  /** What the rider gets, in yuan. */
  fee: number
  tip?: DeliveryOrder['tip']
  award?: RiderAward
  box_id?: number
}

/**
 * Has neither merchant_id nor area_id, so whether a caller may see it has to be judged on its
 * order.
 */
export interface RefundRow {
  id: number
  order_id: number
  status: number
  refund_at: number
  money: number
  remark: string
  images: string[]
  reason?: string
}

/**
 * Merges these tables into the Records type of the platform module. This is for the type checker
 * only and creates no table at run time.
 */
declare module '../../platform' {
  interface Records {
    orders: Table<OrderRow>
    orderLogs: Table<OrderLog & { order_id: number }>
    refunds: Table<RefundRow>
    deliveryOrders: Table<DeliveryRow>
    deliverers: Table<Deliverer>
    /** Whose rider somebody is: `types` is a `DelivererScope`, `team_id` its id. */
    delivererBindings: Table<{ id: number; deliverer_id: number; types: number; team_id: number; status: number }>
  }
}

/** Refunded and cancelled orders are no business. */
export const isValid = ({ status, refund_status }: OrderRow) =>
  status < OrderStatus.cancelledByCustomer && refund_status !== RefundStatus.approved

/** Whether a record lies in what the sender may see and looks at: his shop, his areas, or all. */
export function visible(
  { account, source, merchantId, areaId, records, input }: Call,
  row: { merchant_id?: number; area_id?: number },
) {
  // The row's own shop and, for a merchant or with is_chain on, its main store. A row of branch 5
  // under store 2 gives [5, 2], so an account of store 2 sees it; an account of branch 5 gains
  // nothing on rows of store 2.
  const shops = [
    row.merchant_id,
    number(input.is_chain) === Flag.on || source === 'MERCHANT' ? records.merchants.find(row.merchant_id)?.pid : 0,
  ]
  // The test for id skips the 0 or undefined of a shop without a main store.
  if (source === 'MERCHANT' && !shops.some((id) => id && account.merchant_ids.includes(id))) return false
  if (source === 'AGENT' && !account.area_ids.includes(row.area_id ?? 0)) return false
  // Narrows to the shop looked at. With merchantId 2, rows of branch 5 pass only while is_chain is
  // on, even for an account that may see them.
  if (
    merchantId &&
    row.merchant_id !== merchantId &&
    !(number(input.is_chain) === Flag.on && shops.includes(merchantId))
  )
    return false
  // No areaId means no limit. Callers that are neither merchant nor agent are held only by this
  // and the shop chosen.
  return !areaId || row.area_id === areaId
}

/**
 * Picks the few fields that an order or delivery shows of a rider, and gives undefined for an id
 * that isn't found, such as before anyone has accepted.
 */
const riderOf = (records: Records, id: number) => {
  const rider = records.deliverers.find(id)
  return rider && { id: rider.id, names: rider.names, mobile: rider.mobile, avatar: rider.avatar, gender: rider.gender }
}

/**
 * Builds a new object and leaves the row alone. Shop, member and rider may be missing; empty
 * strings and zeros then stand in, so the order can still be shown.
 */
export function showOrder(records: Records, order: OrderRow): Order {
  const merchant = records.merchants.find(order.merchant_id)
  const member = records.members.find(order.uid)
  const rider = riderOf(records, order.deliverer_id)
  // The spread comes first so that the fields below win. A completed order without a stored
  // is_split_success shows as awaiting settlement, while a stored value other than 0 stays.
  // merchant_balance is what the member holds at this very shop.
  return {
    ...order,
    is_split_success:
      order.is_split_success || (order.status === OrderStatus.completed ? SettlementStatus.awaiting : 0),
    merchant: {
      id: order.merchant_id,
      title: merchant?.title ?? '',
      mobile: merchant?.mobile ?? '',
      thumb: merchant?.thumb ?? '',
      lng: merchant?.lng ?? 0,
      lat: merchant?.lat ?? 0,
      address: merchant?.address,
      user_id: 0,
      styles: merchant?.styles,
    },
    m_lng: merchant?.lng,
    m_lat: merchant?.lat,
    member: {
      id: order.uid,
      user_name: member?.user_name ?? '',
      real_name: member?.real_name ?? '',
      mobile: member?.mobile ?? '',
      avatar: member?.avatar ?? '',
      is_vip: member?.is_vip ?? Flag.off,
      balance: member?.balance,
      merchant_balance:
        member &&
        records.memberships.rows.find((one) => one.user_id === order.uid && one.merchant_id === order.merchant_id)
          ?.balance,
    },
    deliverer_name: rider?.names ?? '',
    deliverer_mobile: rider?.mobile ?? '',
    deliverer_thumb: rider?.avatar ?? '',
  }
}

export function showDelivery(records: Records, delivery: DeliveryRow): DeliveryOrder {
  const order = records.orders.get(delivery.order_id)
  const merchant = records.merchants.find(order.merchant_id)
  const team = records.deliveryTeams.find(delivery.team_id)
  // Takes these ids out of the spread below: order, shop and team come back inside order_detail,
  // merchant and team, while box_id isn't passed on.
  const { order_id: _, merchant_id: __, team_id: ___, box_id: ____, ...row } = delivery
  // Only with an aggregated carrier does the shop pay for the trip: a delivery_price of 5 shows as
  // 5 there and as 0 for other methods.
  const merchant_fee = order.delivery_method === DeliveryMethod.aggregated ? order.delivery_price : 0
  // The title of the end point is the address without all up to the first 区 and from the first
  // space on: 某市某区东门大厦 3层 becomes 东门大厦. An address without 区 keeps its beginning.
  return {
    ...row,
    order_number: order.order_number,
    merchant_number: order.merchant_number,
    platform_number: order.platform_number,
    type_number: order.type_number,
    shop_type: order.shop_type ?? 1,
    channel: order.channel,
    channel_desc: order.channel_desc,
    source_desc: order.source,
    is_reserve: order.is_scheduled,
    is_expect: order.status > OrderStatus.preparing ? Flag.on : Flag.off,
    refund_status: row.refund_status ?? 0,
    refund_source: row.refund_source ?? order.refund_source ?? 0,
    pay_type: order.delivery_method === DeliveryMethod.aggregated ? DeliveryPayKind.byShop : DeliveryPayKind.paid,
    deliverer: riderOf(records, delivery.deliverer_id),
    team: team && { id: team.id, title: team.title, types: team.types },
    merchant: {
      id: order.merchant_id,
      title: merchant?.title ?? '',
      thumb: merchant?.thumb ?? '',
      address: merchant?.address ?? '',
      mobile: merchant?.mobile ?? '',
      merchant_fee,
    },
    start: {
      title: merchant?.title ?? '',
      address: merchant?.address ?? '',
      mobile: merchant?.mobile,
      loc: { lng: merchant?.lng ?? 0, lat: merchant?.lat ?? 0 },
    },
    end: {
      title: order.address.replace(/^.*?区|\s.*$/g, ''),
      address: order.address,
      loc: { lng: order.lng, lat: order.lat },
    },
    receive: {
      uid: order.uid,
      username: order.name,
      mobile: order.mobile,
      axn_mobile: order.axn_mobile,
      address: order.address,
      gender: records.members.find(order.uid)?.gender ?? 0,
    },
    scheduled_time: order.scheduled_time,
    order_detail: {
      order_id: order.id,
      delivery_method: order.delivery_method,
      merchant_delivery_method: order.delivery_method,
      merchant_fee,
      user_money: order.pay_price,
      total_price: order.order_price,
    },
  }
}

interface OrderKey {
  id?: unknown
  order_number?: unknown
  pick_up_code?: unknown
}
/**
 * order_id goes before id: a request with order_id 7 and id 3 means order 7.
 */
const named = ({ order_id, id, order_number, pick_up_code }: Fields): OrderKey => ({
  id: order_id ?? id,
  order_number,
  pick_up_code,
})

/** The order that a request names, by its id or transaction, its number or a pick-up code. */
export function orderOf(call: Call, { id, order_number, pick_up_code }: OrderKey = named(call.input)): OrderRow {
  // The first key given decides, and the others aren't tried if it finds nothing. An id of "12"
  // matches order 12 or the transaction "12". A pick-up code must match a whole entry: of
  // "260811,260812", 260812 fits but 2608 doesn't. With no key at all, nothing matches.
  const order = call.records.orders.rows.find((one) =>
    id
      ? one.id === number(id) || one.transaction_id === id
      : order_number
        ? one.order_number === order_number
        : Boolean(pick_up_code) && one.pick_up_code.split(',').includes(String(pick_up_code)),
  )
  // A missing order and one outside the caller's view get the same refusal, so the answer doesn't
  // tell them apart.
  if (!order || !visible(call, order)) throw new Refusal('订单不存在')
  return order
}
/**
 * Passes the number alone, so an id in the same request is ignored; by default it would win over
 * the number.
 */
export const orderByNumber = (call: Call) => orderOf(call, { order_number: call.input.order_number })
