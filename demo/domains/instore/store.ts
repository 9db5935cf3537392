import type {
  CashierGoods,
  CashierOrder,
  CashierPayment,
  DiningTable,
  MerchantStoreConfig,
  TableAreaType,
  TableType,
} from '@/api/StoreApi'
import type { OrderGoodsLine } from '@/api/OrderApi'
import {
  inQuery,
  many,
  now,
  number,
  page,
  Refusal,
  settings,
  Table,
  text,
  yuan,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import type { StoredGoods } from '../goods/goods'
import { bookMember } from '../members/memberRecords'
import { lineOf, reckon } from '../orders/orderMoney'
import { orderByNumber, orderOf, type OrderRow } from '../orders/orderRecords'
import { addOrder, change, paidFields, tell } from '../orders/orderStates'

type OfShop<Row> = Row & { merchant_id: number }
type TableRow = Omit<DiningTable, 'area_type' | 'type' | 'order' | 'order_num'>
declare module '../../platform' {
  interface Records {
    tableTypes: Table<OfShop<TableType>>
    tableAreas: Table<OfShop<TableAreaType>>
    diningTables: Table<TableRow>
    /** One for each kind of table: the last number given out and the last one called. */
    queues: Table<{ id: number; given: number; called: number }>
    /** What a customer owes for one placing of an order; `paid` in Unix seconds. */
    cashierPayments: Table<{ id: number; pay_number: string; order_id: number; amount: number; paid: number }>
  }
}

const storeDefaults: MerchantStoreConfig = {
  is_eat_in: 1,
  settle_mode: 2,
  offline_pay: 2,
  clearing_set: 1,
  clearing_time: 0,
  is_auto_queue: 2,
  order_mode: 1,
  auto_pick_up_time: 30,
  select_number: 1,
  is_table_order: 1,
  remark_phrase_list: ['少辣', '不要香菜', '打包带走', '先上饮料'],
}
const platformConfig = settings('storeConfig', { ...storeDefaults })
const shopConfig = settings('storeConfig', { ...storeDefaults }, 'merchant')

// Tables.

function showTable(records: Records, table: TableRow): DiningTable {
  const order = records.orders.find(table.order_id)
  const owed = order && owing(records, order)
  return {
    ...table,
    area_type: records.tableAreas.find(table.area_type_id),
    type: records.tableTypes.find(table.type_id),
    order_num: order ? 1 : 0,
    ...(order
      ? { order: { id: order.id, created_at: order.order_time, amount: owed!.amount, count_price: owed!.count_price } }
      : {}),
  }
}

const shopOf = ({ merchantId, input }: Call) => number(input.merchant_id) || merchantId
const ofShop = <Row extends { merchant_id: number }>(call: Call, rows: Row[]) =>
  rows.filter((row) => row.merchant_id === shopOf(call))
/** Lists of the shop's own records; what is saved becomes the shop's. */
const shopRecords = (name: 'tableTypes' | 'tableAreas' | 'diningTables', defaults: Fields = {}) => {
  const table = (call: Call) => call.records[name] as unknown as Table<{ id: number; merchant_id: number } & Fields>
  const save = (call: Call) => {
    const { id, area_type: _, type: __, order: ___, ...sent } = (call.input.item ?? call.input) as Fields
    if (number(id)) Object.assign(table(call).get(id), sent)
    else table(call).add({ ...defaults, ...sent, id: 0, merchant_id: call.merchantId })
  }
  return {
    list: (call: Call) => page(ofShop(call, table(call).rows), { ...call.input, merchant_id: '' }),
    save,
    remove: (call: Call) => table(call).remove(call.input.ids),
  }
}
const types = shopRecords('tableTypes', { status: 1, min: 1, max: 4 })
const areas = shopRecords('tableAreas', { status: 1 })
const idle = { table_status: 1, order_status: 0, people_num: 0, order_id: 0, member_id: 0 }
const tables = shopRecords('diningTables', { ...idle, status: 1, order_mode: 1 })

function tableList(call: Call) {
  const { table_status, order_status, is_order_status, ...query } = call.input
  const rows = ofShop(call, call.records.diningTables.rows).filter(
    (one) =>
      (!number(table_status) || one.table_status === number(table_status)) &&
      (text(order_status) === '' ||
        (!number(is_order_status) && !number(order_status)) ||
        one.order_status === number(order_status)),
  )
  return page(
    rows.map((one) => showTable(call.records, one)),
    { ...query, merchant_id: '', area_type_id: number(query.area_type_id) || '', type_id: number(query.type_id) || '' },
  )
}

function counts(call: Call) {
  const area = number(call.input.area_type_id)
  const rows = ofShop(call, call.records.diningTables.rows).filter((one) => !area || one.area_type_id === area)
  const count = (table: number, order?: number) =>
    rows.filter((one) => one.table_status === table && (order === undefined || one.order_status === order)).length
  return {
    count: rows.length,
    idle: count(1),
    clear: count(2),
    to_be_ordered: count(3, 0),
    ordered: count(3, 1),
    pay: count(3, 2),
    combine: count(4),
  }
}

const clear = (table: TableRow) => Object.assign(table, idle)

// The queue.

function queueEntry(records: Records, type: OfShop<TableType>) {
  const queue = records.queues.find(type.id) ?? records.queues.add({ id: type.id, given: 0, called: 0 })
  const mine = records.diningTables.rows.filter((one) => one.type_id === type.id)
  const { id, title, min, max } = type
  return {
    item: { id, title, min, max },
    queue_index: queue.called,
    wait_num: queue.given - queue.called,
    table_count: mine.length,
    table_idle: mine.filter((one) => one.table_status === 1).length,
    table_clear: mine.filter((one) => one.table_status === 2).length,
  }
}
/** Numbers go out on the socket as orders of a kind of their own: a new one is printed for the guest, a called one appears on walls and boards. */
function callNumber(
  { platform, records, input, merchantId }: Call,
  step: (queue: { given: number; called: number }) => void,
  isCalled: boolean,
) {
  const type = records.tableTypes.get(input.id)
  queueEntry(records, type)
  const queue = records.queues.get(type.id)
  step(queue)
  const number = isCalled ? queue.called : queue.given
  platform.push({
    event: 'order',
    payload: {
      id: type.id * 1e6 + number,
      order_number: '',
      merchant_id: merchantId,
      merchant: { id: merchantId, title: records.merchants.find(merchantId)?.title },
      channel: 0,
      types: 101,
      status: isCalled ? 2 : 1,
      type_number: `${type.title}${String(number).padStart(3, '0')}`,
      pay_at: now(),
    },
    merchantId,
  })
  return { item: queueEntry(records, type) }
}

// The cashier.

const paymentsOf = (records: Records, order: OrderRow) =>
  records.cashierPayments.rows.filter((one) => one.order_id === order.id)
/** What is left to pay, what was paid, and the whole. */
function owing(records: Records, order: OrderRow): CashierPayment {
  const payments = paymentsOf(records, order)
  const paid = yuan(payments.reduce((sum, one) => sum + (one.paid ? one.amount : 0), 0))
  const open = payments.filter((one) => !one.paid)
  const amount = payments.length
    ? yuan(open.reduce((sum, one) => sum + one.amount, 0))
    : order.transaction_id
      ? 0
      : number(order.pay_price)
  return {
    pay_number: open.at(-1)?.pay_number ?? payments.at(-1)?.pay_number ?? `P${order.order_number}`,
    order_number: order.order_number,
    amount,
    have_paid: payments.length ? paid : yuan(number(order.pay_price) - amount),
    count_price: yuan(number(amount) + paid),
    time: order.order_time,
  }
}

function basketLines(records: Records, sent: CashierOrder, from = 0): OrderGoodsLine[] {
  return many(sent.goods_ids).map((id, index) => {
    const goods = records.goods.get(id)
    const sku = goods.sku_list?.find((one) => one.id === number(many(sent.sku_list)[index]))
    const weight = number(many(sent.weight_list)[index])
    const chosen = text(many(sent.attach_list)[index]).split(',').map(Number)
    const extras = goods.attach_list
      .flatMap((group) => group.values)
      .filter((value) => value.id && chosen.includes(value.id))
    const line = lineOf(from + index + 1, goods, weight ? 1 : number(many(sent.quantity_list)[index]) || 1, sku, 0)
    const attach_price = yuan(extras.reduce((sum, one) => sum + number(one.price), 0))
    const total = weight
      ? yuan((weight / (number(sku?.weight ?? goods.weight) || 1)) * number(line.price) + attach_price)
      : yuan((number(line.price) + attach_price) * line.goods_count)
    return {
      ...line,
      attach: extras.map((one) => `[${one.title}]`).join(''),
      attach_price,
      total_price: total,
      ...(weight ? { pay_by_weight: 1, weight } : {}),
    }
  })
}

/** Coupons were paid when they were bought; a meal put together at the counter is still to pay. */
function mealLines(records: Records, sent: CashierOrder, from = 0): OrderGoodsLine[] {
  const bought = many(sent.set_meal_list).map((one) => ({ ...(one as Fields), bought: true }))
  const meals: Fields[] = bought.length
    ? bought
    : sent.set_meal
      ? [{ set_meal_id: (sent.set_meal as Fields).id, num: sent.set_meal_num, bought: false }]
      : []
  return meals
    .flatMap((meal) => {
      const combo = records.combos.find(meal.set_meal_id) ?? records.combos.find(text(meal.set_meal_number).slice(0, 6))
      if (!combo) return []
      const [price, goods_count] = [meal.bought ? 0 : number(combo.pay_price), number(meal.num) || 1]
      return {
        id: 0,
        title: combo.set_meal_title,
        thumb: combo.set_meal_thumb,
        price,
        original_price: combo.pay_price,
        goods_count,
        total_price: yuan(price * goods_count),
        status: meal.bought ? 1 : 0,
        types: combo.set_meal_type,
        set_meal_type: combo.set_meal_type,
        set_meal_source: combo.tt_id ? 1 : 0,
      }
    })
    .map((line, index) => ({ ...line, id: from + index + 1 }))
}

const bill = (records: Records, order: OrderRow, amount: number) => {
  const { id } = records.cashierPayments.add({ pay_number: '', order_id: order.id, amount: yuan(amount), paid: 0 })
  records.cashierPayments.get(id).pay_number = `P${order.order_number}${String(id).padStart(4, '0')}`
  return id
}

/** Tables remember the order that stands on them. */
function seat(records: Records, order: OrderRow, tableId: number) {
  const table = records.diningTables.find(tableId)
  if (!table) return
  Object.assign(table, { table_status: 3, order_status: 1, order_id: order.id })
  const { id, title } = table
  order.table = {
    id,
    title,
    area_type: records.tableAreas.find(table.area_type_id),
    type: records.tableTypes.find(table.type_id),
  }
}

function placeOrder(call: Call) {
  const { records, merchantId } = call
  const sent = call.input as unknown as CashierOrder
  if (number(sent.order_id)) return addGoods(call)
  const lines = [...basketLines(records, sent), ...mealLines(records, sent, many(sent.goods_ids).length)]
  if (!lines.length) throw new Refusal('请选择商品')
  const address = (sent.address ?? {}) as Fields
  const kind = number(sent.type) || 2
  const order = addOrder(records, {
    merchant_id: number(sent.merchant_id) || merchantId,
    uid: number(sent.uid),
    lines,
    types: kind,
    delivery_method: kind === 1 ? 1 : 3,
    delivery: kind === 1 ? 4 : 0,
    channel: 0,
    remark: text(sent.remark),
    tableware_num: number(sent.tableware_num) || -1,
    name: text(address.name),
    mobile: text(address.mobile),
    address: text(address.address),
  })
  seat(records, order, number(sent.table_id))
  bill(records, order, number(order.pay_price))
  return owing(records, order)
}

function reprice(order: OrderRow, lines: OrderGoodsLine[]) {
  const { types: kind, delivery_method, delivery_price } = order
  Object.assign(
    order,
    { goods: lines },
    reckon({ lines, types: kind, delivery_method, delivery: number(delivery_price) }),
  )
}

function addGoods(call: Call) {
  const { records } = call
  const sent = call.input as unknown as CashierOrder
  const order = orderOf(call, { id: sent.order_id })
  const goods = basketLines(records, sent, order.goods.length)
  const lines = [...goods, ...mealLines(records, sent, order.goods.length + goods.length)]
  const before = number(order.pay_price)
  if (!lines.length) return owing(records, order)
  reprice(order, [...order.goods, ...lines])
  const pay_id = bill(records, order, yuan(number(order.pay_price) - before))
  for (const line of lines) line.pay_id = pay_id
  change(call, order, {}, `加菜：${lines.map((line) => line.title).join('，')}`)
  return owing(records, order)
}

/** One payment or all that is open; the order goes on once nothing is left to pay. */
function pay(call: Call, payTypes: number) {
  const { records, input } = call
  const order = orderByNumber(call)
  const open = paymentsOf(records, order).filter((one) => !one.paid)
  const due = open.filter((one) => !input.pay_number || one.pay_number === input.pay_number)
  for (const one of due.length ? due : open) one.paid = now()
  const left = owing(records, order).amount
  if (!number(left))
    change(
      call,
      order,
      {
        ...paidFields(order, payTypes),
        goods: order.goods.map((line) => ({ ...line, status: line.status || 1 })),
        ...(order.status === 1 ? { status: order.types === 4 ? 5 : 3 } : {}),
      },
      '收银台收款',
    )
  if (!number(left)) tell(call.platform, 'order', order)
  const table = records.diningTables.find(order.table?.id)
  if (!table) return
  if (number(input.clear_table) === 1) clear(table)
  else if (!number(left)) table.order_status = 2
}

function discount(call: Call) {
  const { records, input } = call
  const order = orderOf(call)
  const open = paymentsOf(records, order).filter((one) => !one.paid)
  const whole = yuan(
    number(order.pay_price) - paymentsOf(records, order).reduce((sum, one) => sum + (one.paid ? one.amount : 0), 0),
  )
  const price = number(input.price)
  // Small change: 1 drops the fen, 2 the jiao too, 3 rounds to the yuan.
  const dropped = price === 1 ? Math.floor(whole * 10) / 10 : price === 2 ? Math.floor(whole) : Math.round(whole)
  const amount =
    number(input.types) === 1
      ? yuan((whole * price) / 10)
      : number(input.types) === 2
        ? dropped
        : yuan(Math.max(0, whole - price))
  for (const [index, one] of open.entries()) one.amount = index ? 0 : amount
  return owing(records, order)
}

function payFromBalance(call: Call) {
  const { records, input } = call
  const member = records.members.rows.find((one) =>
    number(input.uid) ? one.id === number(input.uid) : one.code === text(input.member_code),
  )
  if (!member) throw new Refusal('未找到会员')
  const order = orderByNumber(call)
  const due = number(owing(records, order).amount)
  if (member.balance < due) throw new Refusal('会员余额不足')
  bookMember(records, member, -due, { types: 3, pay_types: 3, remark: '收银台支付', order_number: order.order_number })
  order.uid ||= member.id
  pay(call, 3)
}

const forCashier = ({ attr_list: _, attach_list: __, sku_list: ___, ...goods }: StoredGoods): CashierGoods => ({
  ...goods,
  original_price: goods.price,
})

function goodsFor(call: Call) {
  const { records, input, merchantId } = call
  const shop = number(input.merchant_id) || number(input.id) || merchantId
  const rows = records.goods.rows.filter(
    (one) =>
      one.merchant_id === shop && one.is_up === 1 && (!number(input.type_id) || one.type_id === number(input.type_id)),
  )
  return page(rows.map(forCashier), { keyword: input.keyword, page: input.page, limit: input.limit })
}

/** Labels of a scale begin with 2: the goods' id, then the weight in grams. */
function byBarCode({ records, input, merchantId }: Call) {
  const code = text(input.bar_code)
  const label = /^2(\d{6})(\d{5})\d$/.exec(code)
  const goods = records.goods.rows.find(
    (one) =>
      one.merchant_id === merchantId &&
      (label
        ? one.id === number(label[1])
        : one.bar_code === code || one.sku_list?.some((sku) => sku.bar_code === code)),
  )
  return goods
    ? {
        item: forCashier(goods),
        sku_item: goods.sku_list?.find((sku) => sku.bar_code === code),
        weight: label ? number(label[2]) : undefined,
      }
    : {}
}

function figures(call: Call) {
  const { records, input, merchantId } = call
  const orders = records.orders.rows.filter(
    (one) =>
      one.merchant_id === merchantId &&
      one.types === 3 &&
      one.order_time >= number(input.start_at) &&
      (!number(input.end_at) || one.order_time <= number(input.end_at)),
  )
  const [paid, open, back] = [
    orders.filter((one) => one.pay_at),
    orders.filter((one) => !one.pay_at && one.status < 10),
    orders.filter((one) => one.refund_status === 2),
  ]
  const sum = (rows: OrderRow[], amount = (one: OrderRow) => number(one.pay_price)) =>
    yuan(rows.reduce((total, one) => total + amount(one), 0))
  return {
    order_num: orders.length,
    pay_num: paid.length,
    start_num: open.length,
    transaction_money: sum(orders, (one) => number(one.order_price)),
    pay_price: sum(paid),
    start_price: sum(open),
    refund_num: back.length,
    refund_price: sum(back),
    part_refund_price: sum(
      paid.filter((one) => one.refund_status !== 2),
      (one) => one.goods.reduce((total, line) => total + number(line.refund_price), 0),
    ),
  }
}

/** Three kinds of tables in two rooms for the first dining shops, a few of them taken. */
function seedTables(records: Records) {
  records.tableTypes = new Table()
  records.tableAreas = new Table()
  records.diningTables = new Table()
  records.queues = new Table()
  records.cashierPayments = new Table()
  for (const merchant_id of [1, 2, 7, 10, 15]) {
    const kinds = (
      [
        ['小桌', 1, 2],
        ['中桌', 3, 5],
        ['大桌', 6, 10],
      ] as const
    ).map(
      ([title, min, max], index) =>
        records.tableTypes.add({ merchant_id, title, min, max, sort: 9 - index, status: 1, desc: '' }).id,
    )
    const rooms = ['大厅', '二楼包间'].map(
      (title, index) => records.tableAreas.add({ merchant_id, title, sort: 9 - index, status: 1, desc: '' }).id,
    )
    for (let at = 0; at < 14; at++) {
      const table = records.diningTables.add({
        merchant_id,
        title: `${at < 10 ? 'A' : 'B'}${String((at % 10) + 1).padStart(2, '0')}`,
        area_type_id: rooms[at < 10 ? 0 : 1]!,
        type_id: kinds[at < 4 ? 0 : at < 10 ? 1 : 2]!,
        status: 1,
        sort: 0,
        desc: '',
        image: '',
        order_mode: at === 5 ? 2 : 1,
        ...idle,
      })
      if (at % 5 === 1) Object.assign(table, { table_status: 3, order_status: 0, people_num: 2 + (at % 3) })
      if (at % 5 === 2) dine(records, table, at)
      if (at === 13) table.table_status = 2
    }
    for (const [index, id] of kinds.entries())
      records.queues.add({ id, given: [7, 5, 0][index]!, called: [4, 5, 0][index]! })
  }
}

/** Guests who have ordered and will pay after the meal. */
function dine(records: Records, table: TableRow, at: number) {
  const menu = records.goods.rows.filter((one) => one.merchant_id === table.merchant_id && one.is_up === 1)
  const lines = [0, 1, 2]
    .map((index) => menu[(at + index * 2) % menu.length]!)
    .filter((goods, index, all) => all.indexOf(goods) === index)
    .map((goods, index) => lineOf(index + 1, goods, 1 + ((at + index) % 2), goods.sku_list?.[0], 0))
  const order = addOrder(records, {
    merchant_id: table.merchant_id,
    uid: 20 + at,
    lines,
    types: 3,
    delivery_method: 3,
    channel: 2,
    order_time: now() - 600 - at * 60,
    tableware_num: 3,
  })
  table.people_num = 3
  seat(records, order, table.id)
  bill(records, order, number(order.pay_price))
}

export const store: Domain = {
  seed: seedTables,
  endpoints: {
    'GET merchant/storeConfig': shopConfig.read,
    'PUT merchant/storeConfig': shopConfig.write,
    'GET config/storeConfig': platformConfig.read,
    'PUT merchant/storeConfigList': (call) => {
      const { keys, select, is_default, merchant_ids, area_ids, tag_id, ...sent } = call.input
      const chosen = Object.fromEntries(
        many(keys)
          .map(text)
          .filter((key) => key in sent)
          .map((key) => [key, sent[key]]),
      )
      const within = (ids: unknown, id: number) => many(ids).map(number).includes(id)
      const meant = call.records.merchants.rows.filter((one) =>
        many(merchant_ids).length
          ? within(merchant_ids, one.id)
          : many(area_ids).length
            ? within(area_ids, one.area_id)
            : number(tag_id)
              ? one.tag_id === number(tag_id)
              : number(select) <= 1,
      )
      for (const { id } of meant) shopConfig.write({ ...call, merchantId: id, input: chosen })
      if (number(is_default) === 1) platformConfig.write({ ...call, input: { ...chosen, keys } })
    },

    'GET merchant/tableList': tableList,
    'GET merchant/table': ({ records, input }) => ({ item: showTable(records, records.diningTables.get(input.id)) }),
    'POST merchant/table': tables.save,
    'PUT merchant/table': tables.save,
    'DELETE merchant/table': tables.remove,
    'POST merchant/tableList': (call) => {
      const { min, max, title, ...sent } = call.input
      if (number(max) < number(min) || number(max) - number(min) > 200) throw new Refusal('桌号范围不正确')
      for (let at = number(min); at <= number(max); at++)
        tables.save({ ...call, input: { ...sent, title: `${text(title)}${at}` } })
    },
    'GET merchant/tableTypeList': types.list,
    'POST merchant/tableType': types.save,
    'PUT merchant/tableType': types.save,
    'DELETE merchant/tableType': types.remove,
    'GET merchant/tableTypeListByGroup': (call) => {
      const used = new Set(
        ofShop(call, call.records.diningTables.rows)
          .filter((one) => one.area_type_id === number(call.input.area_type_id))
          .map((one) => one.type_id),
      )
      return { type_list: call.records.tableTypes.rows.filter((one) => used.has(one.id)) }
    },
    'GET merchant/tableAreaTypeList': areas.list,
    'POST merchant/tableAreaType': areas.save,
    'PUT merchant/tableAreaType': areas.save,
    'DELETE merchant/tableAreaType': areas.remove,
    'GET merchant/tableCountByStatus': counts,
    'POST merchant/startTable': ({ records, input }) => {
      const table = records.diningTables.get(input.id)
      if (table.table_status !== 1) throw new Refusal('桌台使用中')
      Object.assign(table, {
        table_status: 3,
        order_status: 0,
        people_num: number(input.people_num),
        member_id: number(input.member_id),
      })
    },
    'POST merchant/clearTable': ({ records, input }) => {
      clear(records.diningTables.get(input.id))
    },
    'GET order/orderChangeTable': ({ records, input }) => {
      const [from, to] = [records.diningTables.get(input.id), records.diningTables.get(input.change_id)]
      if (to.table_status !== 1) throw new Refusal('目标桌台使用中')
      const { table_status, order_status, people_num, order_id, member_id } = from
      Object.assign(to, {
        table_status,
        order_status,
        people_num: number(input.people_num) || people_num,
        order_id,
        member_id,
      })
      clear(from)
      const order = records.orders.find(order_id)
      if (order) seat(records, order, to.id)
    },
    'PUT order/orderCancelTable': (call) => {
      const order = orderOf(call)
      const table = call.records.diningTables.find(order.table?.id)
      if (table) clear(table)
      order.table = undefined
    },
    'GET merchant/storeStatistics': figures,

    'GET merchant/queueList': (call) => ({
      items: ofShop(call, call.records.tableTypes.rows)
        .filter((one) => one.status === 1)
        .map((one) => queueEntry(call.records, one)),
    }),
    'GET merchant/pushQueue': (call) =>
      callNumber(
        call,
        (queue) => {
          queue.given++
        },
        false,
      ),
    'GET merchant/pullQueue': (call) =>
      callNumber(
        call,
        (queue) => {
          if (number(call.input.is_repeat) !== 1 && queue.called < queue.given) queue.called++
        },
        true,
      ),
    'DELETE merchant/queue': ({ records, input }) => {
      Object.assign(records.queues.get(input.id), { given: 0, called: 0 })
    },

    'POST order/order': placeOrder,
    'POST order/addGoodsByOrder': addGoods,
    'GET order/addOrder': ({ records, input }) => {
      const { pay_number, order_id, amount, paid } = records.cashierPayments.get(input.id)
      return {
        pay_number,
        order_number: records.orders.get(order_id).order_number,
        amount: paid ? 0 : amount,
        have_paid: paid ? amount : 0,
        count_price: amount,
      }
    },
    'GET order/orderPayPrice': (call) => owing(call.records, orderOf(call)),
    'POST order/orderPayPrice': discount,
    'POST order/bTocOrder': (call) => pay(call, /^(2[5-9]|30)/.test(text(call.input.acc_code)) ? 2 : 1),
    'POST order/fpayOrder': ({ records, input, merchantId }) => {
      const amount = yuan(number(input.fpay_amount))
      if (amount <= 0) throw new Refusal('请输入金额')
      const order = addOrder(records, {
        merchant_id: number(input.merchant_id) || merchantId,
        uid: 0,
        lines: [{ id: 1, title: '当面付', price: amount, goods_count: 1, total_price: amount, status: 0 }],
        types: 4,
        delivery_method: 3,
        channel: 0,
        remark: text(input.remark),
      })
      bill(records, order, amount)
      return owing(records, order)
    },
    'POST order/offlinePayOrder': (call) => pay(call, 9),
    'POST order/payOrder': payFromBalance,
    'POST order/bindMemberCode': (call) => {
      const member = call.records.members.rows.find((one) =>
        number(call.input.uid) ? one.id === number(call.input.uid) : one.code === text(call.input.member_code),
      )
      if (!member) throw new Refusal('未找到会员')
      orderByNumber(call).uid = member.id
    },
    'POST order/remark': inQuery((call) => {
      orderOf(call).remark = text(call.input.remark)
    }),

    'GET order/setMeal': ({ records, input }) => {
      const combo = records.combos.find(
        number(input.set_meal_id) || text(input.set_meal_number).replace(/\D/g, '').slice(0, 6),
      )
      if (!combo) return { items: [], total: 0 }
      const { id, set_meal_type, set_meal_title, pay_price, tt_id, times_count = 0, set_meal } = combo
      const coupon = {
        id,
        set_meal_number: text(input.set_meal_number) || `${String(id).padStart(6, '0')}500001`,
        set_meal_type,
        title: set_meal_title,
        set_meal_title,
        set_meal_price: combo.set_meal_price ?? pay_price,
        original_price: pay_price,
        tt_id,
        times_count,
        times_used: 0,
        set_meal,
      }
      return { items: [coupon], total: 1 }
    },
    'GET merchant/goodsListByOrder': goodsFor,
    'GET merchant/goodsSku': ({ records, input }) => {
      const goods = records.goods.get(input.id)
      return {
        item: forCashier(goods),
        attr_list: goods.attr_list,
        sku_list: goods.sku_list,
        attach_list: goods.attach_list,
      }
    },
    'GET merchant/goodsDetailByBarCode': byBarCode,
  },
}
