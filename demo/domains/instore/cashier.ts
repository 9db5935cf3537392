import type { OrderGoodsLine } from '@/api/OrderApi'
import type { CashierOrder } from '@/api/StoreApi'
import { ClientChannel } from '@/api/codes/channel'
import { Flag } from '@/api/codes/flag'
import { GoodsSpecMode, SaleStatus, StockLimit } from '@/api/codes/goods'
import { HeldPacketStatus } from '@/api/codes/marketing'
import { TableOrderMode, TableOrderStatus, TableState } from '@/api/codes/merchant'
import {
  cancelledStatuses,
  DeliveryMethod,
  OrderGoodsStatus,
  OrderStatus,
  OrderType,
  RefundStatus,
} from '@/api/codes/order'
import { inQuery, many, now, number, Refusal, text, yuan, type Call, type Domain, type Fields } from '../../kit'
import type { Records } from '../../platform'
import { issue, returnPacket, spendPacket } from '../marketing/redPackets'
import { splitOf } from '../marketing/reductions'
import { joinShop } from '../members/memberRecords'
import { lineOf } from '../orders/orderMoney'
import { orderByNumber, orderOf, type OrderRow } from '../orders/orderRecords'
import { addOrder, change, tell } from '../orders/orderStates'
import { bill, lineAmount, owing, owingForPocket, reprice, returnPackets, seat, sum } from './bills'
import { mealLines } from './comboCoupons'
import { addOnsOf, forCashier, pricedFor } from './counterGoods'
import { memberOf } from './payments'
import { isShared } from './store'

function basketLines(records: Records, sent: Partial<CashierOrder>, types: unknown): OrderGoodsLine[] {
  return many(sent.goods_ids).map((id, index) => {
    const goods = pricedFor(records, records.goods.get(id), types)
    const sku = goods.sku_list?.find((one) => one.id === number(many(sent.sku_list)[index]))
    const weight = number(many(sent.weight_list)[index])
    if (goods.is_up !== SaleStatus.onSale) throw new Refusal(`${goods.title}已下架`)
    if (goods.is_type === GoodsSpecMode.multiple && !sku) throw new Refusal(`请选择${goods.title}的规格`)
    if (goods.is_type === GoodsSpecMode.single && goods.limit === StockLimit.counted && !goods.inventory)
      throw new Refusal(`${goods.title}已售罄`)

    const chosen = text(many(sent.attach_list)[index]).split(',').map(Number)
    const groups = addOnsOf(goods).map(({ values }) => values.filter((value) => chosen.includes(value.id)))
    const line = lineOf(
      0,
      goods,
      weight ? 1 : number(many(sent.quantity_list)[index]) || 1,
      sku,
      OrderGoodsStatus.toPay,
    )
    const attach_price = sum(groups.flat(), (value) => value.price)
    const fen = Math.round(number(line.price) * 100)
    const price = weight
      ? Math.round((weight * fen) / (number(sku?.weight ?? goods.weight) || 1)) / 100
      : number(line.price)
    const { goods_activity, goods_activity_types, goods_activity_discount, goods_activity_crowd } = {
      ...forCashier(goods),
      ...sku,
    }
    return {
      ...line,
      goods_activity,
      goods_activity_types,
      goods_activity_discount,
      goods_activity_crowd,
      attach: groups
        .flat()
        .map(({ title }) => `[${title}]`)
        .join(''),
      attach_ids_list: groups.map((values) => values.map((value) => value.id)),
      attach_price,
      total_price: yuan((price + attach_price) * line.goods_count),
      ...(weight ? { pay_by_weight: Flag.on, weight } : {}),
    }
  })
}

/** Puts lines on an order as one placing, and answers what is to pay: in a pocket order, for these lines alone. */
function addLines(records: Records, order: OrderRow, lines: OrderGoodsLine[]) {
  for (const [index, line] of lines.entries()) line.id = order.goods.length + index + 1
  order.goods = [...order.goods, ...lines]
  order.counter = { ...order.counter, roundOff: 0 }
  reprice(records, order)
  const payId = bill(records, order, sum(lines, lineAmount))
  const table = records.diningTables.rows.find((one) => one.order_id === order.id)
  if (table && owing(records, order).amount) table.order_status = TableOrderStatus.ordered
  return order.is_auto_orders === Flag.on ? owingForPocket(records, payId) : owing(records, order)
}

function openOrder(
  { records, merchantId }: Pick<Call, 'records' | 'merchantId'>,
  sent: Partial<CashierOrder>,
  isAtSharedTable: boolean,
) {
  const table = records.diningTables.find(sent.table_id)
  const address = (sent.address ?? {}) as Fields
  const kind = number(sent.type) || OrderType.pickup
  const isTakeout = kind === OrderType.takeout
  const order = addOrder(records, {
    merchant_id: number(sent.merchant_id) || merchantId,
    uid: number(sent.uid) || number(table?.member_id),
    lines: [],
    types: kind,
    delivery_method: isTakeout ? DeliveryMethod.platform : DeliveryMethod.pickup,
    delivery: isTakeout ? 4 : 0,
    channel: ClientChannel.cashier,
    is_auto_orders: isAtSharedTable ? Flag.on : 0,
    remark: text(sent.remark),
    tableware_num: number(sent.tableware_num) || -1,
    name: text(address.name),
    mobile: text(address.mobile),
    address: text(address.address),
    ...(isTakeout && { lng: number(address.longitude), lat: number(address.latitude) }),
  })
  seat(records, order, number(sent.table_id))
  return order
}

/** What platform and agent bear of a red packet in this shop, per cent. */
function termsOf(records: Records, { red_id }: { red_id: number }, { merchant_id }: OrderRow) {
  const activity = records.activities.find(red_id)
  const terms = activity && (splitOf(records, activity, records.merchants.get(merchant_id)) ?? activity)
  return { platform: number(terms?.platform_subsidy), agent: number(terms?.agent_subsidy) }
}

/** Applies or withdraws a red packet; one of each kind can lie on an order. */
function changeRedPackets({ records, input }: Call, order: OrderRow) {
  const redPackets = { ...order.counter?.redPackets }
  for (const kind of ['merchant', 'platform', 'delivery']) {
    const [applied, withdrawn] = [input[`${kind}_red_log_id`], input[`refund_${kind}_red_log_id`]]
    if (!applied && !withdrawn) continue
    const log = applied ? records.redPacketLogs.get(applied) : undefined
    if (log && (log.status !== HeldPacketStatus.unused || log.uid !== order.uid)) throw new Refusal('该红包不可使用')
    if (redPackets[kind]) returnPacket(records, records.redPacketLogs.get(redPackets[kind].id))
    if (log) spendPacket(records, log, order.order_number)
    redPackets[kind] = log && {
      id: log.id,
      title: log.title,
      money: number(log.money),
      ...termsOf(records, log, order),
    }
  }
  order.counter = { ...order.counter, redPackets, roundOff: 0 }
  reprice(records, order)
  return owing(records, order)
}

/** Goods, coupons or a set meal, told apart by their fields. At a table that has an order, they join it. */
function placeOrder(call: Call) {
  const { records } = call
  const sent = call.input as unknown as CashierOrder
  const table = records.diningTables.find(sent.table_id)
  const atTable = records.orders.find(table?.order_id)
  // At a shared table each guest has an order of his own. Whose order was cancelled begin anew.
  const isAtSharedTable = Boolean(table && isShared(call, table))
  const joins = atTable && !isAtSharedTable && !cancelledStatuses.includes(atTable.status)
  const id = number(sent.order_id) || (joins ? atTable.id : 0)
  const open = id ? orderOf(call, { id }) : undefined
  const isEnded =
    open &&
    ((open.status >= OrderStatus.completed && open.status <= OrderStatus.paymentTimedOut) ||
      open.refund_status === RefundStatus.approved)
  if (isEnded) throw new Refusal('订单已结束，无法加购')
  const meals = mealLines(call, sent)
  const lines = [...basketLines(records, sent, open?.types ?? sent.type), ...meals.lines]
  if (!lines.length && open) return changeRedPackets(call, open)
  if (!lines.length) throw new Refusal('请选择商品')

  const order = open ?? openOrder(call, sent, isAtSharedTable)
  const answer = addLines(records, order, lines)
  meals.use(order.id)
  if (open)
    change(call, order, { remark: sent.remark ?? order.remark }, `加菜：${lines.map((line) => line.title).join('，')}`)
  // The kitchen cooks before these guests pay.
  if (order.types === OrderType.inStore) tell(call.platform, 'order', order)
  return answer
}

function bindMember(call: Call) {
  const { id: uid } = memberOf(call, { uid: call.input.uid, code: call.input.member_code })
  const order = orderByNumber(call)
  if (order.uid !== uid && !order.transaction_id) {
    returnPackets(call.records, order)
    reprice(call.records, order)
  }
  change(call, order, { uid }, '绑定会员')
  joinShop(call.records, uid, order.merchant_id, now())
}

/** Guests who each pay their own pocket, and a red packet that can be used in the shop. */
function seedCounter(records: Records) {
  const table = records.diningTables.rows.find(
    (one) =>
      one.merchant_id === 1 && one.order_mode === TableOrderMode.separately && one.table_status === TableState.free,
  )
  const dishes = records.goods.rows.filter(
    (one) =>
      one.merchant_id === 1 &&
      one.is_up === SaleStatus.onSale &&
      one.is_type === GoodsSpecMode.single &&
      one.pay_by_weight !== Flag.on &&
      one.inventory,
  )
  const regular = records.memberships.rows.find((one) => one.merchant_id === 1 && one.balance > 0)
  if (table) {
    table.people_num = 2
    const order = openOrder(
      { records, merchantId: 1 },
      { type: OrderType.inStore, table_id: table.id, tableware_num: 2, uid: regular?.user_id },
      true,
    )
    order.order_time -= 300
    for (const pocket of [dishes.slice(0, 2), dishes.slice(2, 4)])
      addLines(records, order, basketLines(records, { goods_ids: pocket.map(({ id }) => id) }, OrderType.inStore))
  }
  const packet = [...records.activities.rows]
    .reverse()
    .find((one) =>
      records.redPacketLogs.rows.some(
        (log) => log.red_id === one.id && log.merchant_id === 1 && log.status === HeldPacketStatus.unused,
      ),
    )
  if (!regular || !packet) return
  packet.scene = [...(packet.scene ?? []), OrderType.inStore]
  issue(records, packet, regular.user_id)
}

export const cashier: Domain = {
  seed: seedCounter,
  forEverybody: {
    'POST order/order': placeOrder,
    'POST order/addGoodsByOrder': placeOrder,
    'POST order/bindMemberCode': bindMember,
    'POST order/remark': inQuery((call) => {
      orderOf(call).remark = text(call.input.remark)
    }),
  },
}
