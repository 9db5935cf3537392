import type { GoodsSku, Merchant } from '@/api/MerchantApi'
import type { OrderGoodsLine } from '@/api/OrderApi'
import { ClientChannel } from '@/api/codes/channel'
import { DeliveryTeamType } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { SaleStatus } from '@/api/codes/goods'
import { ActivityType } from '@/api/codes/marketing'
import { PayType, PromotionFeeStatus } from '@/api/codes/money'
import {
  DeliveryMethod,
  DeliveryStatus,
  DispatchKind,
  OrderGoodsStatus,
  OrderStatus,
  OrderType,
  PayMethod,
  RefundStatus,
} from '@/api/codes/order'
import { DelivererScope, DelivererWorkState } from '@/api/codes/rider'
import { OpenStatus } from '@/api/codes/merchant'
import { Dice, now, number, Refusal, Table, yuan } from '../../kit'
import type { Platform, Records } from '../../platform'
import { mobileNumber, personName } from '../../town'
import { menuOf, type GoodsOffer, type StoredGoods } from '../goods/goods'
import { atSpecialPrices, specialPriceShares } from '../marketing/bargainPrices'
import { bestReduction } from '../marketing/reductions'
import { promisePromoters } from '../scrm/distribution'
import { seedOrderKinds } from './orderKinds'
import { lineOf, withoutShares, type Basket, type Subsidy } from './orderMoney'
import { followOrder } from './orderEffects'
import { feeOf } from './orderPayments'
import type { OrderRow } from './orderRecords'
import { addDelivery, addOrder, allReturned, payFromApp, payRider, settled, tell, writeLog } from './orderStates'

const day = 86400
const daysOfHistory = 110
/** A growing town: a month of real business after a trickle. Few orders keep the start quick. */
const ordersOn = (daysAgo: number) => (daysAgo < 32 ? 50 - daysAgo - ((daysAgo * 5) % 7) : 2)
const remarks = [
  '',
  '',
  '',
  '',
  '',
  '不要香菜',
  '少放辣椒',
  '多给一双筷子',
  '到了请打电话，不要敲门',
  '放在门口就好，谢谢',
  '汤和面分开装',
  '麻烦快一点，赶时间',
  '不要一次性餐具',
  '多加点葱花',
  '送到前台即可',
  '孩子在睡觉，请轻放门口',
]
const refundReasons = [
  '点错了，想重新下单',
  '等太久了，不想要了',
  '少送了一份',
  '包装破损，汤都洒了',
  '味道和描述不符',
  '地址填错了',
]
/** Outside platforms whose orders the aggregated delivery service takes in. */
const outside = [
  [101, '美团'],
  [102, '淘宝闪购'],
  [119, '京东'],
] as const
/** Hours of the day with their share of the orders: lunch and dinner stand out. The tests rely on the pause before lunch. */
const rush = [
  [7, 9.5, 0.1],
  [11.3, 13.5, 0.42],
  [13.5, 17, 0.12],
  [17, 20, 0.28],
  [20, 23, 0.08],
] as const

interface Plan {
  at: number
  merchant: Merchant
  types: number
  method: number
  status: number
  delivery: number
  due?: number
  request?: boolean
  /** What is not left to chance, of an order that is placed now. */
  chosen?: Partial<Basket & OrderRow>
}

/** What is under way when the town wakes up: status, state of delivery, kind, who delivers, minutes since the order, minutes until it is due. */
const underWay = [
  [OrderStatus.toPay, DeliveryStatus.none, OrderType.takeout, DeliveryMethod.platform, 4, 41],
  [OrderStatus.toAccept, DeliveryStatus.none, OrderType.takeout, DeliveryMethod.platform, 1, 44],
  [OrderStatus.toAccept, DeliveryStatus.none, OrderType.takeout, DeliveryMethod.platform, 3, 42],
  [OrderStatus.toAccept, DeliveryStatus.none, OrderType.pickup, DeliveryMethod.pickup, 2, 25],
  [OrderStatus.preparing, DeliveryStatus.none, OrderType.takeout, DeliveryMethod.platform, 9, 34],
  [OrderStatus.preparing, DeliveryStatus.none, OrderType.pickup, DeliveryMethod.pickup, 7, 18],
  [OrderStatus.inDelivery, DeliveryStatus.toAccept, OrderType.takeout, DeliveryMethod.platform, 16, 29],
  [OrderStatus.inDelivery, DeliveryStatus.toAccept, OrderType.takeout, DeliveryMethod.aggregated, 14, 31],
  [OrderStatus.inDelivery, DeliveryStatus.none, OrderType.takeout, DeliveryMethod.shop, 19, 26],
  [OrderStatus.inDelivery, DeliveryStatus.toCollect, OrderType.takeout, DeliveryMethod.platform, 22, 23],
  [OrderStatus.inDelivery, DeliveryStatus.atShop, OrderType.takeout, DeliveryMethod.platform, 27, 13],
  [OrderStatus.inDelivery, DeliveryStatus.onTheWay, OrderType.takeout, DeliveryMethod.platform, 34, 9],
  [OrderStatus.inDelivery, DeliveryStatus.onTheWay, OrderType.takeout, DeliveryMethod.platform, 52, -6],
  [OrderStatus.inDelivery, DeliveryStatus.toAcceptByCarrier, OrderType.takeout, DeliveryMethod.aggregated, 18, 27],
  [OrderStatus.inDelivery, DeliveryStatus.failed, OrderType.takeout, DeliveryMethod.aggregated, 31, 8],
  [OrderStatus.delivered, DeliveryStatus.none, OrderType.pickup, DeliveryMethod.pickup, 21, 4],
  [OrderStatus.delivered, DeliveryStatus.arrived, OrderType.takeout, DeliveryMethod.platform, 47, -1],
  [OrderStatus.delivered, DeliveryStatus.completed, OrderType.takeout, DeliveryMethod.platform, 63, -12],
] as const

function timeOfDay(dice: Dice) {
  let left = dice.next()
  const [from, to] = rush.find(([, , share]) => (left -= share) < 0) ?? rush[1]
  return Math.round((from + dice.next() * (to - from)) * 3600)
}

function isOpen({ work_at }: Merchant, second: number) {
  const clock = `${String(Math.floor(second / 3600)).padStart(2, '0')}:${String(Math.floor((second % 3600) / 60)).padStart(2, '0')}`
  return !work_at.length || work_at.some(({ s, e }) => (e > s ? clock >= s && clock <= e : clock >= s || clock <= e))
}

/** Kinds and ends of past orders, each with the chance up to which it is drawn. */
const pastKinds = [
  [0.68, OrderType.takeout, DeliveryMethod.platform],
  [0.76, OrderType.takeout, DeliveryMethod.shop],
  [0.82, OrderType.takeout, DeliveryMethod.aggregated],
  [0.92, OrderType.pickup, DeliveryMethod.pickup],
  [1, OrderType.inStore, DeliveryMethod.pickup],
] as const
const pastEnds = [
  [0.93, OrderStatus.completed],
  [0.955, OrderStatus.cancelledByCustomer],
  [0.975, OrderStatus.cancelledByShop],
  [0.985, OrderStatus.paymentTimedOut],
  [1, OrderStatus.closed],
] as const

/** The orders that are over, up to an hour and a quarter ago. */
function history(merchants: Merchant[], dice: Dice): Plan[] {
  const last = now() - 75 * 60
  const midnight = new Date(last * 1000).setHours(0, 0, 0, 0) / 1000
  const days = Array.from({ length: daysOfHistory }, (_, ago) => Array<number>(ordersOn(ago)).fill(ago)).flat()
  return days
    .map((daysAgo, index) => {
      const second = timeOfDay(dice)
      const today = midnight + second
      const at = (today > last ? today - day : today) - daysAgo * day
      const awake = merchants.filter((merchant) => isOpen(merchant, second))
      const merchant = dice.chance(0.25) ? merchants[index % 3]! : dice.of(awake.length ? awake : merchants)
      const kind = dice.next()
      const [, types, method] = pastKinds.find(([upTo]) => kind < upTo)!
      const fate = dice.next()
      const [, status] = pastEnds.find(([upTo]) => fate < upTo)!
      return {
        at,
        merchant,
        types,
        method,
        status,
        delivery:
          types === OrderType.takeout && method !== DeliveryMethod.shop
            ? status < OrderStatus.cancelledByCustomer
              ? DeliveryStatus.completed
              : DeliveryStatus.cancelled
            : DeliveryStatus.none,
      }
    })
    .sort((a, b) => a.at - b.at)
}

/** Every state once for the first shop, once for the two others of the demo merchant, once somewhere in town. */
function present(merchants: Merchant[]): Plan[] {
  const inTown = merchants.slice(5)
  return [0, 1, 2]
    .flatMap((round) =>
      underWay.map(([status, delivery, types, method, age, due], index) => ({
        at: now() - age * 60 - round * 25,
        due: now() + due * 60 + round * 70,
        merchant:
          round === 0
            ? merchants[0]!
            : round === 1
              ? merchants[1 + (index % 2)]!
              : inTown[(index * 5) % inTown.length]!,
        types,
        method,
        status,
        delivery,
        request: round > 0 && [3, 8, 11, 16].includes(index),
      })),
    )
    .sort((a, b) => a.at - b.at)
}

/** What each shop offers, who lives in each area and how often he ordered where, looked up once. */
function indexOf(records: Records) {
  const visits = new Map<string, number>()
  for (const { uid, merchant_id } of records.orders.rows)
    visits.set(`${uid} ${merchant_id}`, (visits.get(`${uid} ${merchant_id}`) ?? 0) + 1)
  return {
    visits,
    menus: new Map(
      records.merchants.rows.map(({ id }) => [
        id,
        records.goods.rows.filter((goods) => goods.merchant_id === id && goods.is_up === SaleStatus.onSale),
      ]),
    ),
    homes: new Map(
      records.areas.rows.map(({ id }) => [id, records.addresses.rows.filter((one) => one.area_id === id)]),
    ),
  }
}

/** In the past, platform and agent bore a subsidy as they share an order's earnings. */
const bothBear = (amount: number) => ({ platform: yuan(amount * 0.6), agent: yuan(amount * 0.4) })
const subsidyOf = (kind: Subsidy['kind'], amount: number): Subsidy => ({ kind, ...bothBear(amount) })
/** The larger deliveries take these in turn. */
const offers = [
  subsidyOf('red', 2),
  subsidyOf('bargain_goods', 1.5),
  subsidyOf('full_send', 1),
  subsidyOf('red', 1),
  subsidyOf('platform_new_member', 2),
]
/** Taken in turn too: Douyin, a bank card, the two wallets, the QQ mini-program. */
const rareWays = [
  { pay_types: PayType.douyin, channel: ClientChannel.douyinMiniProgram },
  { pay_types: PayType.unionPay },
  { pay_types: PayType.merchantWallet },
  { pay_types: PayType.brandWallet },
  { channel: ClientChannel.qqMiniProgram },
]

const { wechat, alipay, balance, digitalYuan } = PayType
/** As often as people choose them. */
const payTypes = [wechat, wechat, wechat, wechat, alipay, alipay, balance, digitalYuan]
const { wechatAccount, wechatMiniProgram, h5, app, alipayMiniProgram } = ClientChannel
const channels = [
  wechatMiniProgram,
  wechatMiniProgram,
  wechatMiniProgram,
  wechatMiniProgram,
  wechatAccount,
  h5,
  app,
  alipayMiniProgram,
]
const dispatchKinds = [DispatchKind.grabbed, DispatchKind.bySystem, DispatchKind.bySystem, DispatchKind.byPlatform]

/** Some completed orders were paid in a rarer way than WeChat. Who comes to the shop may pay cash. */
function payRarely(order: OrderRow) {
  if (order.pay_types !== PayType.wechat || order.id % 2) return
  Object.assign(
    order,
    order.types === OrderType.takeout ? rareWays[order.id % rareWays.length] : { pay_types: PayType.cash },
  )
  order.item.rec_fee = feeOf(order)
}

type Address = Records['addresses']['rows'][number]
/** Nobody orders before he is registered: an older customer takes the newcomer's place. */
function registeredHome(records: Records, homes: Address[], dice: Dice, at: number) {
  const isRegistered = ({ uid }: Address) => records.members.get(uid).register_at < at - 900
  const home = dice.of(homes)
  if (isRegistered(home)) return home
  const others = homes.filter(isRegistered)
  return others[home.id % others.length] ?? home
}

type Reductions = Pick<Basket, 'fullReduction' | 'newUser' | 'deliveryReduction' | 'specialPrices'>

/** The shop bore seven tenths of a full reduction, and nothing of a delivery's but where it delivers. */
function pastReductions({ merchant, types, method }: Plan, total: number, dice: Dice): Reductions {
  const off = total >= 60 ? 8 : 4
  const newUser = dice.chance(0.06) && total > 12 ? 3 : 0
  const ofDelivery = { amount: 1.5, ...bothBear(method === DeliveryMethod.shop ? 0 : 1.5) }
  return {
    newUser,
    fullReduction: merchant.id % 3 && total >= 30 ? { amount: off, ...bothBear(off * 0.3) } : undefined,
    deliveryReduction: types === OrderType.takeout && dice.chance(0.3) ? ofDelivery : undefined,
  }
}

/** A regular customer gets what the running activities take off for everybody. */
function reductionsNow(
  records: Records,
  { merchant, types }: Plan,
  uid: number,
  lines: OrderGoodsLine[],
  delivery: number,
): Reductions {
  const best = (kind: number) => bestReduction(records, merchant, kind, { types, uid, lines, delivery })
  return {
    fullReduction: best(ActivityType.fullReduction),
    deliveryReduction: best(ActivityType.deliveryReduction),
    specialPrices: specialPriceShares(records, types, lines),
  }
}

function place(
  records: Records,
  dice: Dice,
  plan: Plan,
  { menus, homes, visits }: ReturnType<typeof indexOf>,
): OrderRow {
  const { merchant, at, types, method, status } = plan
  const menu = menus.get(merchant.id)!
  const drawn = Array.from(new Set(Array.from({ length: dice.whole(1, 4) }, () => dice.of(menu)))).map((goods, index) =>
    lineOf(
      index + 1,
      goods,
      dice.chance(0.25) ? 2 : 1,
      goods.sku_list?.length ? dice.of(goods.sku_list) : undefined,
      status === OrderStatus.toPay || status === OrderStatus.paymentTimedOut
        ? OrderGoodsStatus.toPay
        : OrderGoodsStatus.paid,
    ),
  )
  const lines = plan.chosen?.lines ?? drawn
  const total = lines.reduce((sum, line) => sum + Number(line.total_price), 0)
  const neighbours = homes.get(merchant.area_id)
  const home = registeredHome(records, neighbours?.length ? neighbours : records.addresses.rows, dice, at)
  const member = records.members.get(home.uid)
  const visit = `${member.id} ${merchant.id}`
  visits.set(visit, (visits.get(visit) ?? 0) + 1)
  const paid = status !== OrderStatus.toPay && status !== OrderStatus.paymentTimedOut
  const scheduled = types === OrderType.takeout && dice.chance(0.06)
  const done = status === OrderStatus.completed || status === OrderStatus.closed || status === OrderStatus.delivered
  const due = plan.due ?? at + (scheduled ? 9000 : dice.whole(38, 52) * 60)
  const arrival = done ? Math.min(now() - 60, due + dice.whole(-900, 240)) : 0
  const delivery = types === OrderType.takeout ? dice.whole(6, 14) / 2 : 0
  const reductions = plan.chosen
    ? reductionsNow(records, plan, member.id, lines, plan.chosen.delivery ?? delivery)
    : pastReductions(plan, total, dice)
  const offer = reductions.newUser
    ? subsidyOf('merchant_new_member', 1)
    : offers[records.orders.rows.length % offers.length]
  // Only where the commission covers it.
  const subsidy =
    status === OrderStatus.completed && types === OrderType.takeout && total >= 40 && !reductions.deliveryReduction
      ? offer
      : undefined
  const order = addOrder(records, {
    merchant_id: merchant.id,
    uid: member.id,
    lines,
    types,
    delivery_method: method,
    order_time: at,
    status,
    delivery_status: plan.delivery,
    scheduled_time: due,
    is_scheduled: scheduled ? Flag.on : Flag.off,
    delivery,
    ...reductions,
    subsidy,
    pay_at: paid ? Math.min(now(), at + dice.whole(8, 50)) : 0,
    pay_types: paid ? dice.of(payTypes) : PayType.none,
    pay_method: [0, PayMethod.combined, PayMethod.ownNumber][merchant.id % 3]!,
    channel: dice.of(channels),
    transaction_id: paid ? `42000${at}${member.id}` : '',
    name: home.name,
    mobile: home.mobile,
    address: types === OrderType.takeout ? `${home.city}${home.district}${home.poi_address} ${home.address}` : '',
    lng: home.longitude,
    lat: home.latitude,
    pick_up_mobile: types === OrderType.pickup ? member.mobile : '',
    pick_up_time: types === OrderType.pickup ? due : 0,
    remark: dice.of(remarks),
    tableware_num: dice.chance(0.15) ? -1 : dice.whole(1, 3),
    print_num: status > OrderStatus.toAccept && status < OrderStatus.cancelledByCustomer ? 1 : 0,
    distribute_status: dice.chance(0.08)
      ? done
        ? PromotionFeeStatus.paid
        : PromotionFeeStatus.toPay
      : PromotionFeeStatus.none,
    delivery_time: arrival,
    arrive_at: arrival,
    is_new_platform: dice.chance(0.03) || subsidy?.kind === 'platform_new_member' ? Flag.on : Flag.off,
    merchant_count_number: visits.get(visit)!,
    ...plan.chosen,
  })
  if (status === OrderStatus.completed) payRarely(order)
  if (method === DeliveryMethod.aggregated && dice.chance(0.6)) {
    const [channel, channel_desc] = dice.of(outside)
    Object.assign(order, { channel, channel_desc, source: channel_desc })
    order.item.pull_order_number = `${channel}${order.order_number.slice(4, 20)}`
  }
  order.transaction_id &&= `42000${order.order_number}`
  if (order.pay_method === PayMethod.ownNumber && merchant.id % 2)
    order.mch_id = `16${String(merchant.id * 7654321).padStart(8, '0')}`
  if (plan.delivery) carry(records, dice, order, arrival)
  return order
}

function carry(records: Records, dice: Dice, order: OrderRow, arrival: number) {
  const state = order.delivery_status
  const riders = records.delivererBindings.rows
    .filter((one) => one.types === DelivererScope.area && one.team_id === order.area_id)
    .map((one) => records.deliverers.get(one.deliverer_id))
    .filter((rider) => state > DeliveryStatus.onTheWay || rider.is_rest === DelivererWorkState.working)
  const taken = state >= DeliveryStatus.toCollect && state <= DeliveryStatus.completed
  const begun = order.order_time + 600
  const carrier =
    order.delivery_method === DeliveryMethod.aggregated && state !== DeliveryStatus.toAccept
      ? dice.of(records.deliveryTeams.rows.filter((team) => team.types > DeliveryTeamType.platform))
      : undefined
  const courier = carrier && taken ? { operator_name: personName(dice), operator_phone: mobileNumber(dice) } : {}
  const delivery = addDelivery(records, order, {
    status: state,
    created_at: begun,
    deliverer_id: taken && !carrier && riders.length ? dice.of(riders).id : 0,
    appoint_type: taken && !carrier ? dice.of(dispatchKinds) : 0,
    team_id: carrier?.id ?? 0,
    ...courier,
    confirm_at: taken ? begun + 60 : 0,
    get_at: state >= DeliveryStatus.onTheWay && taken ? begun + 480 : 0,
    arrive_at: arrival,
    abnormal_status: state === DeliveryStatus.failed ? 4002 : 0,
  })
  if (state === DeliveryStatus.completed && dice.chance(0.05)) delivery.tip = { tip_member: 2, tip_member_deliverer: 2 }
  order.deliverer_id = delivery.deliverer_id
  order.abnormal_status = delivery.abnormal_status
}

/** What the log would hold had the town really lived through it. */
function remember(records: Records, order: OrderRow) {
  const { id: uid, user_name, real_name, mobile } = records.members.get(order.uid)
  const merchant = records.merchants.get(order.merchant_id)
  const member = { id: uid, user_name, real_name, mobile }
  const clerk = { id: merchant.id, names: merchant.title, nick_name: '店长', mobile: merchant.mobile }
  const rider = records.deliverers.find(order.deliverer_id)
  const delivery = rider && { id: rider.id, names: rider.names, nick_name: rider.nick_name, mobile: rider.mobile }
  const { status, order_time, pay_at } = order
  const write = (created_at: number, remark: string, who = {}) =>
    writeLog(records, order, remark, { created_at, ...who })
  write(order_time, '提交订单', { member })
  if (pay_at) write(pay_at, '支付成功')
  if (status === OrderStatus.paymentTimedOut) write(order_time + 900, '支付超时，订单已取消')
  if (status === OrderStatus.cancelledByCustomer) write(pay_at + 180, '用户取消订单', { member })
  if (status === OrderStatus.cancelledByShop) write(pay_at + 240, '商家取消订单：商品已售罄', { clerk })
  if (status < OrderStatus.preparing || status > OrderStatus.closed) return
  write(pay_at + 70, '商家已接单', { clerk })
  if (status > OrderStatus.preparing) write(order_time + 600, '商家已出餐', { clerk })
  if (delivery) write(order_time + 660, '配送员已接单', { delivery })
  if (delivery && order.delivery_status >= DeliveryStatus.onTheWay)
    write(order_time + 1080, '配送员已取餐', { delivery })
  if (order.arrive_at) write(order.arrive_at, delivery ? '订单已送达' : '顾客已取餐', delivery ? { delivery } : {})
}

function askBack(records: Records, dice: Dice, order: OrderRow, status: number) {
  order.refund_status = status
  order.refund_reason = dice.of(refundReasons)
  order.refund_images = order.refund_reason.includes('洒') ? [order.goods[0]!.thumb!] : []
  records.refunds.add({
    order_id: order.id,
    status,
    refund_at: Math.min(now() - 120, order.order_time + 1500),
    money: yuan(Number(order.pay_price)),
    remark: order.refund_reason,
    images: order.refund_images,
    reason: status === RefundStatus.rejected ? '餐品已送达，无法退款' : '',
  })
  if (status !== RefundStatus.approved) return
  Object.assign(order, withoutShares(order), { goods: allReturned(order) })
}

export function seedOrders(records: Records, dice: Dice) {
  records.orders = new Table()
  records.orderLogs = new Table()
  records.refunds = new Table([], ({ order_id }, { orders }) => [orders.get(order_id)])
  records.deliveryOrders = new Table()
  const merchants = records.merchants.rows
  const town = indexOf(records)
  const past = history(merchants, dice)
  for (const [index, plan] of [...past, ...present(merchants)].entries()) {
    if (index === past.length) seedOrderKinds(records)
    const order = place(records, dice, plan, town)
    remember(records, order)
    if (plan.request) askBack(records, dice, order, RefundStatus.pending)
    else if (order.status === OrderStatus.cancelledByCustomer || order.status === OrderStatus.cancelledByShop)
      askBack(records, dice, order, RefundStatus.approved)
    else if (order.status === OrderStatus.completed && dice.chance(0.012))
      askBack(records, dice, order, RefundStatus.rejected)
  }
  const arrived = records.orders.rows.filter((order) => order.arrive_at).sort((a, b) => a.arrive_at - b.arrive_at)
  const trips = new Map(records.deliveryOrders.rows.map((delivery) => [delivery.order_id, delivery]))
  for (const order of arrived) {
    if (trips.has(order.id)) payRider(records, trips.get(order.id)!, order.arrive_at)
    if (order.status > OrderStatus.delivered && order.arrive_at < now() - day)
      Object.assign(order, settled(order, order.arrive_at + day))
  }
}

/** What a customer pays for the delivery at any shop. */
export const deliveryFee = 4

/** These goods for now, paid by WeChat. */
function basketOf(types: number, menu: StoredGoods[], counts: Record<string, number>): NonNullable<Plan['chosen']> {
  const lines = Object.entries(counts).flatMap(([title, count]) => {
    const goods = menu.find((one) => one.title === title)
    if (!goods) throw new Refusal(`${title}不在售卖中`)
    const size: (GoodsSku & GoodsOffer) | undefined = goods.sku_list?.[0]
    const { portions, original_price } = size ?? goods
    const usual = { price: number(original_price), original_price: undefined, goods_activity_types: undefined }
    const beyond = portions ? Math.max(0, count - portions) : 0
    return [
      lineOf(0, goods, count - beyond, size),
      ...(beyond ? [lineOf(0, { ...goods, ...usual }, beyond, size && { ...size, ...usual })] : []),
    ]
  })
  return {
    lines: lines.map((line, index) => ({ ...line, id: index + 1 })),
    delivery: types === OrderType.takeout ? deliveryFee : 0,
    is_scheduled: Flag.off,
    pay_types: PayType.wechat,
  }
}

/** A customer orders this very moment, for tests and for people who want to hear it ring. */
export function orderNow(
  platform: Platform,
  {
    merchant_id = 1,
    types = OrderType.takeout,
    goods,
  }: { merchant_id?: number; types?: number; goods?: Record<string, number> } = {},
) {
  const { records } = platform
  if (records.merchants.get(merchant_id).open_status === OpenStatus.closed) throw new Refusal('店铺暂停营业中')
  const menu = menuOf(records, merchant_id).map(atSpecialPrices(records, number(types)))
  if (!menu.length) throw new Refusal('店铺没有可售商品')
  const plan = {
    at: now() - 5,
    due: now() + 2700,
    merchant: records.merchants.get(merchant_id),
    types: number(types),
    method: number(types) === OrderType.takeout ? DeliveryMethod.platform : DeliveryMethod.pickup,
    status: OrderStatus.toAccept,
    delivery: DeliveryStatus.none,
    chosen: goods ? basketOf(number(types), menu, goods) : {},
  }
  const town = indexOf(records)
  town.menus.set(plan.merchant.id, menu)
  const order = place(records, new Dice(records.orders.rows.length), plan, town)
  remember(records, order)
  payFromApp(records, order)
  promisePromoters(records, order)
  followOrder(records, { ...order, pay_at: 0 }, order)
  tell(platform, 'order', order)
  return { id: order.id, order_number: order.order_number }
}
