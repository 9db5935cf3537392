import type { OrderGoodsLine, OrderLog } from '@/api/OrderApi'
import { ClientChannel } from '@/api/codes/channel'
import { ComboUseStatus } from '@/api/codes/combo'
import { Flag } from '@/api/codes/flag'
import { PayType, PromotionFeeStatus, SettlementStatus } from '@/api/codes/money'
import {
  ComboType,
  DeliveryMethod,
  DeliveryStatus,
  HubRefundStatus,
  OrderGoodsStatus,
  OrderStatus,
  OrderType,
  RefundSource,
  RefundStatus,
} from '@/api/codes/order'
import { OrderLogLevel, platformOperator } from '@/api/codes/system'
import { now, number, Refusal, yuan, type Call } from '../../kit'
import type { Platform, Records } from '../../platform'
import { bookArea, bookAreaIncome } from '../agents/agentRecords'
import { isUnpaid, lineAmount, sum } from '../instore/bills'
import { bookMember, membershipOf } from '../members/memberRecords'
import { book, bookChain, bookIncome, orderIncome, payCarrier, settledIncome } from '../merchants/merchantRecords'
import { chainOf, commissionOf } from './commission'
import { followOrder, isCancelled, isOver } from './orderEffects'
import { reckon, riderShare, sharesOf, withoutShares, type Basket, type SharesLeft } from './orderMoney'
import { cashOf, feeOf, feesToPay, payBack, paymentsOf, returnedSince, type OrderPayment } from './orderPayments'
import { showOrder, type DeliveryRow, type OrderRow } from './orderRecords'
import { chargePromoters, payPromoters, promisePromoters } from '../scrm/distribution'
import { kilometres } from '../riders/riderMoves'

const digits = (value: number, length: number) => String(value).padStart(length, '0')
export function dayText(seconds: number) {
  const date = new Date(seconds * 1000)
  return `${date.getFullYear()}-${digits(date.getMonth() + 1, 2)}-${digits(date.getDate(), 2)}`
}
function clock(seconds: number) {
  const date = new Date(seconds * 1000)
  return digits(date.getHours(), 2) + digits(date.getMinutes(), 2) + digits(date.getSeconds(), 2)
}
const letters: Record<number, string> = {
  [OrderType.takeout]: 'W',
  [OrderType.pickup]: 'Z',
  [OrderType.inStore]: 'P',
  [OrderType.facePay]: 'F',
}

const boxFee = (records: Records, lines: OrderGoodsLine[]) =>
  yuan(lines.reduce((sum, line) => sum + line.goods_count * number(records.goods.find(line.goods_id)?.box_fee), 0))

type Given = Basket & Partial<OrderRow> & Pick<OrderRow, 'merchant_id' | 'uid'>

/** A new order with its numbers, its price and its place in the shop's day. It waits to be paid unless told otherwise. */
export function addOrder(records: Records, { lines, delivery, newUser, ...given }: Given): OrderRow {
  const at = given.order_time ?? now()
  const commission = commissionOf(records, given.merchant_id, given.types)
  const chain = chainOf(records, given.merchant_id, given.types)
  const merchant = records.merchants.get(given.merchant_id)
  const midnight = new Date(at * 1000).setHours(0, 0, 0, 0) / 1000
  let [number, platformNumber] = [1, 1]
  for (
    let index = records.orders.rows.length - 1;
    index >= 0 && records.orders.rows[index]!.order_time >= midnight;
    index--
  ) {
    platformNumber++
    if (records.orders.rows[index]!.merchant_id === merchant.id) number++
  }
  const row = records.orders.add({
    order_number: '',
    merchant_number: number,
    type_number: `${letters[given.types] ?? 'T'}${digits(number, 3)}`,
    platform_number: String(platformNumber),
    transaction_id: '',
    status: OrderStatus.toPay,
    delivery_status: DeliveryStatus.none,
    refund_status: RefundStatus.none,
    refund_source: 0,
    abnormal_status: 0,
    is_split_success: 0,
    pay_method: 0,
    is_scheduled: 0,
    is_auto_orders: 0,
    shop_type: 1,
    channel: ClientChannel.wechatMiniProgram,
    source: '',
    pay_types: PayType.none,
    is_free_delivery: given.deliveryReduction ? Flag.off : Flag.on,
    is_new_platform: Flag.off,
    is_new_user: newUser ? Flag.on : Flag.off,
    print_num: 0,
    scene_id: 0,
    merchant_count_number:
      given.merchant_count_number ??
      records.orders.rows.filter((one) => one.uid === given.uid && one.merchant_id === merchant.id).length + 1,
    order_time: at,
    pay_at: 0,
    scheduled_time: at + 2700,
    delivery_time: 0,
    arrive_at: 0,
    finish_at: 0,
    name: '',
    mobile: '',
    address: '',
    lng: merchant.lng,
    lat: merchant.lat,
    area_id: merchant.area_id,
    deliverer_id: 0,
    tableware_num: 1,
    remark: '',
    refund_reason: '',
    refund_images: [],
    behind_pay_price: 0,
    distribute_status: PromotionFeeStatus.none,
    pick_up_code: '',
    pick_up_info: '',
    goods: lines,
    commission,
    chain,
    ...reckon({
      lines,
      area_id: merchant.area_id,
      commission,
      chain,
      boxes: given.types <= OrderType.pickup ? boxFee(records, lines) : 0,
      types: given.types,
      delivery_method: given.delivery_method,
      delivery,
      fullReduction: given.fullReduction,
      newUser,
      deliveryReduction: given.deliveryReduction,
      specialPrices: given.specialPrices,
      subsidy: given.subsidy,
    }),
    ...given,
  })
  row.order_number = `${dayText(at).replaceAll('-', '')}${clock(at)}${digits(row.id, 8)}`
  row.pick_up_code = String(100000 + ((row.id * 7919) % 900000))
  if (row.status === OrderStatus.paymentTimedOut) Object.assign(row, withoutShares(row))
  return row
}

const open = (delivery: DeliveryRow) =>
  delivery.status <= DeliveryStatus.onTheWay || delivery.status === DeliveryStatus.toAcceptByCarrier
export const deliveriesOf = (records: Records, order: OrderRow) =>
  records.deliveryOrders.rows.filter((one) => one.order_id === order.id)

export function addDelivery(records: Records, order: OrderRow, given: Partial<DeliveryRow> = {}): DeliveryRow {
  const merchant = records.merchants.get(order.merchant_id)
  const distance = Math.round(kilometres(merchant, order) * 1300)
  return records.deliveryOrders.add({
    order_id: order.id,
    merchant_id: order.merchant_id,
    area_id: order.area_id,
    status: DeliveryStatus.toAccept,
    deliverer_id: 0,
    team_id: 0,
    appoint_type: 0,
    abnormal_status: 0,
    created_at: now(),
    confirm_at: 0,
    get_at: 0,
    arrive_at: 0,
    distance,
    // As fast as the map's riders.
    duration: Math.ceil(distance / 4.4 / 60),
    fee: yuan(number(order.delivery_price) * riderShare),
    ...given,
  })
}

/** Order and delivery always tell the same state. */
export function setDelivery(records: Records, delivery: DeliveryRow, fields: Partial<DeliveryRow>) {
  Object.assign(delivery, fields)
  const order = records.orders.get(delivery.order_id)
  order.delivery_status = delivery.status
  order.deliverer_id = delivery.deliverer_id
  order.abnormal_status = delivery.abnormal_status
}

/** Who did it, as the log keeps him. */
function operatorOf({ account, source }: Call): Partial<OrderLog> {
  const { id, names, mobile } = account
  return source === 'MERCHANT'
    ? { clerk: { id, names, mobile, nick_name: names } }
    : { admin: { id, names, mobile }, operator_type: platformOperator }
}
export const writeLog = (records: Records, order: OrderRow, remark: string, more: Partial<OrderLog> = {}) =>
  records.orderLogs.add({ order_id: order.id, created_at: now(), remark, level: OrderLogLevel.everybody, ...more })

export function tell(platform: Platform, event: 'order' | 'accept' | 'refund', order: OrderRow) {
  platform.push({
    event,
    payload: event === 'order' ? showOrder(platform.records, order) : order.id,
    merchantId: order.merchant_id,
    areaId: order.area_id,
  })
}

/** Every change of an order goes through here: it writes the log, and the other windows hear of it. */
export function change(call: Call, order: OrderRow, fields: Partial<OrderRow>, remark: string) {
  const before = { ...order }
  Object.assign(order, fields)
  followOrder(call.records, before, order)
  writeLog(call.records, order, remark, operatorOf(call))
  if (before.status === OrderStatus.toAccept && order.status !== OrderStatus.toAccept)
    tell(call.platform, 'accept', order)
  if (before.status === OrderStatus.toPay && order.status === OrderStatus.toAccept) tell(call.platform, 'order', order)
}

function expect(order: OrderRow, ...states: number[]) {
  if (order.refund_status === RefundStatus.approved) throw new Refusal('订单已退款')
  if (!states.includes(order.status)) throw new Refusal('订单状态已变化，请刷新后重试')
}

const owed = (order: OrderRow) => number(order.transaction_id ? order.behind_pay_price : order.pay_price)

/** An order after a payment, which pays all that is left unless told. */
export function paidFields(
  order: OrderRow,
  payTypes: number,
  money = owed(order),
  {
    payer = order.uid,
    till = 0,
    goods = order.transaction_id ? order.goods.filter(isUnpaid) : order.goods,
  }: { payer?: number; till?: number; goods?: OrderGoodsLine[] } = {},
): Partial<OrderRow> {
  const earlier = paymentsOf(order)
  const fees = money < owed(order) ? 0 : feesToPay(order, money, earlier)
  // More than these cost: a discount of the others was withdrawn after they had been paid.
  const others = order.goods.filter((line) => !goods.includes(line) && lineAmount(line) > 0)
  const more = others.length ? Math.max(0, yuan(money - fees - sum(goods, lineAmount))) : 0
  const payment = { pay_types: payTypes, uid: payer, back: 0 }
  const payments = [...earlier, { ...payment, money: yuan(money - more), fees, till, lines: goods.map(({ id }) => id) }]
  if (more) payments.push({ ...payment, money: more, fees: 0, lines: others.map(({ id }) => id) })
  return {
    payments,
    item: { ...order.item, rec_fee: feeOf(order, payments) },
    pay_at: now(),
    pay_types: payTypes,
    behind_pay_price: 0,
    transaction_id: `42000${order.order_number}`,
    goods: order.goods.map((line) => ({ ...line, status: line.status || OrderGoodsStatus.paid })),
  }
}

export function accept(call: Call, order: OrderRow) {
  expect(order, OrderStatus.toAccept)
  change(call, order, { status: OrderStatus.preparing }, '商家已接单')
}

export function mealOut(call: Call, order: OrderRow) {
  expect(order, OrderStatus.preparing)
  if (order.types !== OrderType.takeout)
    return change(
      call,
      order,
      { status: OrderStatus.delivered, delivery_status: DeliveryStatus.none },
      '商家已出餐，等待顾客取餐',
    )
  if (order.delivery_method !== DeliveryMethod.shop && !deliveriesOf(call.records, order).some(open))
    addDelivery(call.records, order)
  change(
    call,
    order,
    {
      status: OrderStatus.inDelivery,
      delivery_status: order.delivery_method === DeliveryMethod.shop ? DeliveryStatus.none : DeliveryStatus.toAccept,
    },
    '商家已出餐',
  )
}

export function pickUp(call: Call, order: OrderRow) {
  expect(order, OrderStatus.delivered)
  if (number(order.behind_pay_price)) throw new Refusal('当前订单含待支付金额，无法确认取餐')
  change(call, order, { status: OrderStatus.completed, delivery_time: now() }, '顾客已取餐，订单完成')
}

/** However far the delivery was, the order has now arrived. */
export function arrive(call: Call, order: OrderRow) {
  expect(order, OrderStatus.inDelivery, OrderStatus.delivered)
  for (const delivery of deliveriesOf(call.records, order).filter(open)) {
    setDelivery(call.records, delivery, {
      status: DeliveryStatus.arrived,
      arrive_at: now(),
      get_at: delivery.get_at || now(),
    })
    payRider(call.records, delivery)
  }
  change(
    call,
    order,
    { status: OrderStatus.delivered, delivery_status: DeliveryStatus.arrived, delivery_time: now(), arrive_at: now() },
    '订单已送达',
  )
}

export function complete(call: Call, order: OrderRow) {
  if (order.status === OrderStatus.inDelivery) arrive(call, order)
  expect(order, OrderStatus.delivered)
  change(call, order, { status: OrderStatus.completed, delivery_time: order.delivery_time || now() }, '订单已完成')
}

/** With profit sharing the money was split at once, otherwise it went through the platform. */
export const settled = (order: OrderRow, at: number): Partial<OrderRow> => ({
  is_split_success: order.pay_method ? SettlementStatus.shared : SettlementStatus.settled,
  finish_at: at,
})

/** The shop gets its income, and nothing of the order is open any more. */
export function settle(records: Records, order: OrderRow, at = now()) {
  if (order.is_split_success) throw new Refusal('订单已结算')
  if (order.refund_status === RefundStatus.approved) throw new Refusal('订单已退款')
  if (order.goods.some(isUnpaid)) throw new Refusal('订单含待支付商品，无法完结分账')
  Object.assign(order, settled(order, at))
  bookIncome(records, order)
  if (order.delivery_method === DeliveryMethod.aggregated) payCarrier(records, order)
  bookAreaIncome(records, order)
  payPromoters(records, order)
}

/** What customers tip is for the delivery. */
export function payRider(
  records: Records,
  { deliverer_id, order_id, fee, tip, arrive_at }: DeliveryRow,
  created_at = now(),
) {
  if (!deliverer_id) return
  const { order_number } = records.orders.get(order_id)
  bookRider(records, deliverer_id, fee, { source: 1, order_number, remark: '配送收益', created_at })
  const tipped = arrive_at && number(tip?.tip_member_deliverer)
  if (tipped) bookRider(records, deliverer_id, tipped, { source: 12, order_number, remark: '订单小费', created_at })
}

/** What a rider gets who is called back: once he has the meal, all that he would have earned. */
export function callBackFee({ status, deliverer_id, fee }: DeliveryRow) {
  if (!deliverer_id || status < DeliveryStatus.toCollect || status > DeliveryStatus.onTheWay) return 0
  return status === DeliveryStatus.onTheWay ? fee : Math.min(2, fee)
}

/** The `source` of a refund that a rider bears. What his balance lacks for it, he works off. */
const refundedOrder = 14
/** Moves a rider's balance and writes it into his ledger. */
export function bookRider(
  records: Records,
  did: number,
  amount: number,
  { created_at = now(), ...entry }: { source: number; order_number?: string; remark: string; created_at?: number },
) {
  const rider = records.deliverers.get(did)
  const before = number(rider.balance)
  if (amount < 0 && before + amount < 0 && entry.source !== refundedOrder) throw new Refusal('配送员余额不足')
  rider.balance = yuan(before + amount)
  records.delivererLogs.add({
    did,
    order_number: '',
    balance: yuan(amount),
    before_balance: before,
    after_balance: rider.balance,
    types: entry.source,
    is_log: 2,
    ...entry,
    created_at,
  })
}

/** A line after so many of it went back. */
function returnLine(line: OrderGoodsLine, count = line.goods_count - number(line.refund_num)): OrderGoodsLine {
  if (!count) return line
  const refund_num = number(line.refund_num) + count
  const { refunded, partlyRefunded, returned } = OrderGoodsStatus
  const [whole, part] = isUnpaid(line) ? [returned, line.status] : [refunded, partlyRefunded]
  return { ...line, refund_num, status: refund_num === line.goods_count ? whole : part }
}
/** The goods of an order whose money went back. */
export const allReturned = (order: OrderRow) =>
  payBack(
    order,
    order.goods.map((line) => returnLine(line)),
  ).goods

/** Brings the ledgers to what everybody has left of an order. Before its settlement they hold nothing of it. */
function bookRefund(records: Records, order: OrderRow, left: SharesLeft, returned: OrderPayment[]) {
  const { merchant_id, area_id, order_number, is_split_success, item } = order
  const [before, cash] = is_split_success ? [item, cashOf(returned)] : [{}, 0]
  const entry = { order_number, remark: '订单退款' }
  const income = yuan(settledIncome(left.item) - settledIncome(before) + cash)
  // Refused where the shop has drawn the money: then all the rest stays, too.
  if (income) book(records, merchant_id, income, { ...entry, types: is_split_success ? 2 : orderIncome })
  const toHead = yuan(number(left.item.chain_balance) - number(before.chain_balance))
  if (toHead) bookChain(records, order, toHead, entry)
  const area = records.areas.find(area_id)
  const agent = yuan(number(left.item.platform_agent_price) - number(before.platform_agent_price))
  const platform_balance = yuan(number(left.item.platform_price) - number(before.platform_price))
  if (area && (agent || platform_balance))
    bookArea(records, area, agent, { ...entry, types: 11, source: 4, platform_balance })
  chargePromoters(records, order, left.promoted)
}

/** What riders keep of a refunded order: who brought it his pay, and who is called back his fee. */
const ridersPay = (records: Records, order: OrderRow) =>
  yuan(
    number(order.lostFees) +
      sum(
        deliveriesOf(records, order).filter((trip) => trip.deliverer_id),
        (trip) => (trip.arrive_at ? trip.fee : callBackFee(trip)),
      ),
  )

/**
 * What everybody has left when the customer gets his money back. Who was chosen to bear the refund pays the riders, and, where
 * it isn't the shop or the customer, the shop's income. Otherwise the platform pays the riders.
 */
function sharesOfRefunded(records: Records, order: OrderRow, source: number, refunded: number): SharesLeft {
  const { platform, agent, merchant, member, deliverer } = RefundSource
  const { item, deliverer_id, order_number } = order
  const pay = ridersPay(records, order)
  const balance = [platform, agent, deliverer].includes(source) ? settledIncome(item) : 0
  const loss = yuan(balance + pay)
  // Subsidies can make it more than the customer gets back. The platform bears the rest.
  const borne = [agent, deliverer].includes(source) ? Math.min(loss, refunded) : 0
  if (source === deliverer)
    bookRider(records, deliverer_id, -borne, { source: refundedOrder, order_number, remark: '承担订单退款' })
  const left = withoutShares(order, {
    balance: source === merchant ? 0 - pay : balance,
    platform_price: [merchant, member].includes(source) ? 0 : yuan(borne - loss),
    platform_agent_price: source === agent ? 0 - borne : 0,
  })
  return { ...left, lostFees: pay }
}

/** The balance that an order was paid from. Other payments come from where the town doesn't look. */
function walletOf(records: Records, merchant_id: number, { pay_types, uid }: Pick<OrderPayment, 'pay_types' | 'uid'>) {
  if (pay_types === PayType.balance) return records.members.find(uid)
  if (pay_types === PayType.merchantWallet) return membershipOf(records, uid, merchant_id)
}

/** What was paid from balances returns to them. */
function refill(records: Records, { merchant_id, order_number }: OrderRow, returned: OrderPayment[]) {
  for (const payment of returned) {
    const wallet = walletOf(records, merchant_id, payment)
    const { pay_types, money, till } = payment
    if (wallet && till) wallet.cash = yuan(number(wallet.cash) + till)
    if (wallet && money) bookMember(records, wallet, money, { types: 4, pay_types, remark: '订单退款', order_number })
  }
}

/** A customer pays from his balance, or by WeChat where it holds too little. */
export function payFromApp(records: Records, order: OrderRow) {
  const { pay_types, order_number, merchant_id } = order
  const wallet = walletOf(records, merchant_id, order)
  const price = number(order.pay_price)
  if (!wallet) return
  if (wallet.balance < price) order.pay_types = PayType.wechat
  else bookMember(records, wallet, -price, { types: 3, pay_types, remark: '订单支付', order_number })
}

/** Shops and platform refund without a customer's request, too. */
function listRefund(records: Records, order: OrderRow, returned: OrderPayment[], remark: string) {
  const money = sum(returned, (payment) => payment.money)
  if (money)
    records.refunds.add({
      order_id: order.id,
      status: RefundStatus.approved,
      refund_at: now(),
      money,
      remark,
      images: [],
    })
}

/** The money goes back, and with it whatever of the order was still to be done. */
export function giveBack(
  call: Call,
  order: OrderRow,
  { status, reason = '', source = 0 }: { status: number; reason?: string; source?: number },
  remark: string,
) {
  if (order.refund_status === RefundStatus.approved) throw new Refusal('订单已退款')
  const { records } = call
  const paid = Boolean(order.transaction_id)
  const before = paymentsOf(order)
  // A customer who bears the cancellation pays the riders.
  const kept = source === RefundSource.member ? ridersPay(records, order) : 0
  const payments = before.map((payment, index) => ({
    ...payment,
    back: index ? payment.money : Math.max(payment.back, yuan(payment.money - kept)),
  }))
  const returned = returnedSince(before, payments)
  const left = sharesOfRefunded(
    records,
    order,
    paid ? source : 0,
    sum(returned, ({ money }) => money),
  )
  if (number(left.item.balance) > 0 && !order.is_split_success) settle(records, order)
  bookRefund(records, order, left, returned)
  for (const delivery of deliveriesOf(records, order).filter(open)) {
    const fee = callBackFee(delivery)
    setDelivery(records, delivery, {
      fee,
      status: DeliveryStatus.cancelled,
      ...(paid && { refund_status: HubRefundStatus.approved }),
    })
    if (fee) payRider(records, delivery)
  }
  const request = records.refunds.rows.find((one) => one.order_id === order.id && one.status === RefundStatus.pending)
  if (request) request.status = RefundStatus.approved
  else listRefund(records, order, returned, reason)
  if (paid) refill(records, order, returned)
  change(
    call,
    order,
    {
      status,
      payments,
      refund_reason: reason,
      refund_source: source,
      refund_status: paid ? RefundStatus.approved : RefundStatus.none,
      ...left,
      // What guests still owed was never paid, so it doesn't count as returned.
      ...(paid && {
        goods: allReturned(order),
        pay_price: yuan(number(order.pay_price) - number(order.behind_pay_price)),
        behind_pay_price: 0,
      }),
      set_meal_list: order.set_meal_list?.map((one) => ({ ...one, status: ComboUseStatus.refunded })),
    },
    remark + (reason ? `：${reason}` : ''),
  )
  if (paid) tell(call.platform, 'refund', order)
}

export function refuseOver(order: OrderRow) {
  if (isOver(order)) throw new Refusal(isCancelled(order) ? '订单已取消' : '订单已退款')
}

export function giveBackPart(call: Call, order: OrderRow, counts: Record<string, unknown>) {
  refuseOver(order)
  const wanted = order.goods.filter((line) => number(counts[line.id]) > 0)
  if (!wanted.length) throw new Refusal('请选择退款商品')
  if (wanted.some((line) => number(counts[line.id]) > line.goods_count - (line.refund_num ?? 0)))
    throw new Refusal('退款数量超出可退数量')
  const after = order.goods.map((line) => returnLine(line, Math.max(0, number(counts[line.id]))))
  // The guest's vouchers go back with the last dish.
  const isEmptied = after.every((line) => line.types === ComboType.voucher || line.refund_num === line.goods_count)
  const { goods, payments } = payBack(order, isEmptied ? order.goods.map((line) => returnLine(line)) : after)
  const returned = returnedSince(paymentsOf(order), payments)
  const refunded = yuan(number(order.counter?.refunded) + sum(returned, (payment) => payment.money))
  const left = { ...order, goods, payments, counter: { ...order.counter, refunded } }
  Object.assign(left, sharesOf(left))
  promisePromoters(call.records, left)
  if (order.is_split_success) bookRefund(call.records, order, left, returned)
  change(call, order, left, `部分退款：${wanted.map((line) => `${line.title}x${number(counts[line.id])}`).join('，')}`)
  refill(call.records, order, returned)
  listRefund(call.records, order, returned, '')
}

/** Being cooked, waiting for somebody to bring it, or for the customer to fetch it. */
const isAtShop = ({ status, delivery_status, delivery_method }: OrderRow) =>
  status === OrderStatus.preparing ||
  (status === OrderStatus.inDelivery && delivery_status !== DeliveryStatus.onTheWay) ||
  (status === OrderStatus.delivered && delivery_method === DeliveryMethod.pickup)

/** Nobody comes for an order of which nothing is left: its fees go back too. Dishes from the till may only be corrected. */
export function cancelEmptied(call: Call, order: OrderRow) {
  const isEmptied = order.goods.every(({ goods_count, refund_num }) => refund_num === goods_count)
  const isFromApp = order.types !== OrderType.inStore && order.channel !== ClientChannel.cashier
  if (isEmptied && isFromApp && isAtShop(order))
    giveBack(call, order, { status: OrderStatus.cancelledByShop, reason: '商品已全部退回' }, '商家取消订单')
}

/** A customer's request for a refund is granted or refused. */
export function reviewRefund(call: Call, requestId: number, status: number, reason = '') {
  const request = call.own('refunds', requestId)
  if (request.status !== RefundStatus.pending) throw new Refusal('该退款申请已处理')
  const order = call.records.orders.get(request.order_id)
  if (status === RefundStatus.approved)
    return giveBack(
      call,
      order,
      {
        status: order.status < OrderStatus.completed ? OrderStatus.cancelledByCustomer : order.status,
        reason: order.refund_reason,
      },
      '退款申请已通过',
    )
  Object.assign(request, { status: RefundStatus.rejected, reason })
  change(call, order, { refund_status: RefundStatus.rejected }, `退款申请已驳回${reason ? `：${reason}` : ''}`)
  tell(call.platform, 'refund', order)
}
