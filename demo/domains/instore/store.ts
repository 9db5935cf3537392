import type { DiningTable, MerchantStoreConfig, TableAreaType, TableType } from '@/api/StoreApi'
import { ClientChannel } from '@/api/codes/channel'
import { Flag } from '@/api/codes/flag'
import { SaleStatus } from '@/api/codes/goods'
import {
  ClearingMode,
  QueueNumberStatus,
  SettleMode,
  TableOrderMode,
  TableOrderStatus,
  TableState,
} from '@/api/codes/merchant'
import { PayType } from '@/api/codes/money'
import { DeliveryMethod, OrderGoodsStatus, OrderStatus, OrderType, RefundStatus } from '@/api/codes/order'
import {
  many,
  now,
  number,
  page,
  Refusal,
  remove,
  settings,
  Table,
  text,
  yuan,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { shopsInScope, tickedFields } from '../merchants/batchScope'
import { lineOf } from '../orders/orderMoney'
import { orderOf, type OrderRow } from '../orders/orderRecords'
import { addOrder, change, paidFields } from '../orders/orderStates'
import { bill, clear, idle, owing, seat, type TableRow } from './bills'

type OfShop<Row> = Row & { merchant_id: number }
declare module '../../platform' {
  interface Records {
    tableTypes: Table<OfShop<TableType>>
    tableAreas: Table<OfShop<TableAreaType>>
    diningTables: Table<TableRow>
    /** One for each kind of table: the last number given out and the last one called. */
    queues: Table<{ id: number; given: number; called: number }>
  }
}

const storeDefaults: MerchantStoreConfig = {
  is_eat_in: Flag.on,
  settle_mode: SettleMode.afterMeal,
  offline_pay: Flag.off,
  clearing_set: ClearingMode.atOnce,
  clearing_time: 0,
  is_auto_queue: Flag.off,
  order_mode: TableOrderMode.together,
  auto_pick_up_time: 30,
  select_number: 1,
  is_table_order: Flag.on,
  remark_phrase_list: ['少辣', '不要香菜', '打包带走', '先上饮料'],
}
const batchConfig = settings('storeConfigList', { ...storeDefaults }, 'area')
const shopConfig = settings('storeConfig', { ...storeDefaults }, 'merchant')

// Tables.

/** Whether each of the guests has an order of his own: the table says it, or else its shop. */
export function isShared(call: Call, { order_mode, merchant_id }: TableRow) {
  const { item } = shopConfig.read({ ...call, merchantId: merchant_id }) as { item: MerchantStoreConfig }
  return (order_mode || item.order_mode) === TableOrderMode.separately
}

function showTable(records: Records, table: TableRow): DiningTable {
  const order = records.orders.find(table.order_id)
  const owed = order && owing(records, order)
  const isOpen = (one: OrderRow) => one.table?.id === table.id && one.status < OrderStatus.completed
  return {
    ...table,
    area_type: records.tableAreas.find(table.area_type_id),
    type: records.tableTypes.find(table.type_id),
    order_num: order ? records.orders.rows.filter(isOpen).length : 0,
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
    if (number(id)) Object.assign(call.own(name, id), sent)
    else table(call).add({ ...defaults, ...sent, id: 0, merchant_id: call.merchantId })
  }
  return {
    list: (call: Call) => page(ofShop(call, table(call).rows), { ...call.input, merchant_id: '' }),
    save,
    remove: remove(name),
  }
}
const types = shopRecords('tableTypes', { status: 1, min: 1, max: 4 })
const areas = shopRecords('tableAreas', { status: 1 })
const tables = shopRecords('diningTables', { ...idle, status: 1, order_mode: 0 })

function refuseTaken(call: Call, { id, area_type_id }: Fields, titles: string[]) {
  const taken = ofShop(call, call.records.diningTables.rows).find(
    (one) => one.id !== number(id) && one.area_type_id === number(area_type_id) && titles.includes(one.title),
  )
  if (taken) throw new Refusal(`桌号 ${taken.title} 已存在`)
}
function saveTable(call: Call) {
  const item = call.input.item as Fields
  refuseTaken(call, item, [text(item.title)])
  tables.save(call)
}
function refuseUsed({ records, input }: Call, group: 'area_type_id' | 'type_id') {
  const ids = many(input.ids).map(number)
  if (records.diningTables.rows.some((one) => ids.includes(one[group]))) throw new Refusal('其中还有桌台，不能删除')
}

function tableList(call: Call) {
  const { table_status, order_status, is_order_status, ...query } = call.input
  const rows = ofShop(call, call.records.diningTables.rows).filter(
    (one) =>
      (!number(table_status) || one.table_status === number(table_status)) &&
      ((!number(is_order_status) && !number(order_status)) || one.order_status === number(order_status)),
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
    idle: rows.filter((one) => one.table_status === TableState.free && one.status === Flag.on).length,
    clear: count(TableState.clearing),
    to_be_ordered: count(TableState.inUse, TableOrderStatus.none),
    ordered: count(TableState.inUse, TableOrderStatus.ordered),
    pay: count(TableState.inUse, TableOrderStatus.paid),
    combine: count(TableState.combined),
  }
}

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
    table_idle: mine.filter((one) => one.table_status === TableState.free).length,
    table_clear: mine.filter((one) => one.table_status === TableState.clearing).length,
  }
}
/** Numbers go out on the socket as orders of a kind of their own: a new one is printed for the guest, a called one appears on walls and boards. */
function callNumber(
  { own, platform, records, input, merchantId }: Call,
  step: (queue: { given: number; called: number }) => void,
  isCalled: boolean,
) {
  const type = own('tableTypes', input.id)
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
      channel: ClientChannel.cashier,
      types: OrderType.queue,
      status: isCalled ? QueueNumberStatus.called : QueueNumberStatus.waiting,
      type_number: `${type.title}${String(number).padStart(3, '0')}`,
      pay_at: now(),
    },
    merchantId,
  })
  return { item: queueEntry(records, type) }
}

function figures(call: Call) {
  const { records, input, merchantId } = call
  const orders = records.orders.rows.filter(
    (one) =>
      one.merchant_id === merchantId &&
      one.types === OrderType.inStore &&
      one.order_time >= number(input.start_at) &&
      (!number(input.end_at) || one.order_time <= number(input.end_at)),
  )
  const standing = orders.filter((one) => one.status < OrderStatus.cancelledByCustomer)
  const open = standing.filter((one) => owing(records, one).amount > 0)
  const back = orders.filter((one) => one.refund_status === RefundStatus.approved)
  const sum = (rows: OrderRow[], amount: (one: OrderRow) => number) =>
    yuan(rows.reduce((total, one) => total + amount(one), 0))
  const refunded = sum(back, (one) => number(one.pay_price))
  const partlyRefunded = sum(
    standing.filter((one) => one.refund_status !== RefundStatus.approved),
    (one) => number(one.counter?.refunded),
  )
  return {
    order_num: standing.length - open.length,
    pay_num: standing.length - open.length,
    start_num: open.length,
    transaction_money: sum(standing, (one) => number(owing(records, one).count_price)),
    pay_price: sum(standing, (one) => owing(records, one).have_paid),
    start_price: sum(standing, (one) => owing(records, one).amount),
    refund_num: back.length,
    refund_price: yuan(refunded + partlyRefunded),
    part_refund_price: partlyRefunded,
  }
}

/** Three kinds of tables in two rooms for the first dining shops, a few of them taken. */
function seedTables(records: Records) {
  records.tableTypes = new Table()
  records.tableAreas = new Table()
  records.diningTables = new Table()
  records.queues = new Table([], ({ id }, { tableTypes }) => [tableTypes.get(id)])
  records.cashierPayments = new Table([], ({ order_id }, { orders }) => [orders.get(order_id)])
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
        order_mode: at === 5 || at === 7 ? TableOrderMode.separately : TableOrderMode.together,
        ...idle,
      })
      if (at % 5 === 1)
        Object.assign(table, {
          table_status: TableState.inUse,
          order_status: TableOrderStatus.none,
          people_num: 2 + (at % 3),
        })
      if (at % 5 === 2) dine(records, table, at)
      if (at === 12) prepay(records, table)
      if (at === 13) table.table_status = TableState.clearing
      if (at === 9) table.table_status = TableState.combined
    }
    for (const [index, id] of kinds.entries())
      records.queues.add({ id, given: [7, 5, 0][index]!, called: [4, 5, 0][index]! })
  }
}

/** Guests who have ordered and will pay after the meal. */
function dine(records: Records, table: TableRow, at: number) {
  const menu = records.goods.rows.filter(
    (one) => one.merchant_id === table.merchant_id && one.is_up === SaleStatus.onSale,
  )
  const lines = [0, 1, 2]
    .map((index) => menu[(at + index * 2) % menu.length]!)
    .filter((goods, index, all) => all.indexOf(goods) === index)
    .map((goods, index) =>
      lineOf(index + 1, goods, 1 + ((at + index) % 2), goods.sku_list?.[0], OrderGoodsStatus.toPay),
    )
  const order = addOrder(records, {
    merchant_id: table.merchant_id,
    uid: 20 + at,
    lines,
    types: OrderType.inStore,
    delivery_method: DeliveryMethod.pickup,
    channel: ClientChannel.wechatMiniProgram,
    order_time: now() - 600 - at * 60,
    tableware_num: 3,
  })
  table.people_num = 3
  seat(records, order, table.id)
  bill(records, order, number(order.pay_price))
}

/** Guests who have paid and are still at the table. */
function prepay(records: Records, table: TableRow) {
  const order = records.orders.get(table.order_id)
  Object.assign(order, paidFields(order, PayType.wechat), {
    pay_at: order.order_time + 60,
    status: OrderStatus.preparing,
  })
  table.order_status = TableOrderStatus.paid
}

export const store: Domain = {
  seed: seedTables,
  forEverybody: {
    'GET merchant/storeConfig': shopConfig.read,
    'PUT merchant/storeConfig': shopConfig.write,

    'GET merchant/tableList': tableList,
    'GET merchant/table': ({ readable, records, input }) => ({
      item: showTable(records, readable('diningTables', input.id)),
    }),
    'POST merchant/table': saveTable,
    'PUT merchant/table': saveTable,
    'DELETE merchant/table': tables.remove,
    'POST merchant/tableList': (call) => {
      const { min, max, title, ...sent } = call.input
      if (number(max) < number(min) || number(max) - number(min) > 200) throw new Refusal('桌号范围不正确')
      const titles = Array.from(
        { length: number(max) - number(min) + 1 },
        (_, at) => `${text(title)}${number(min) + at}`,
      )
      refuseTaken(call, { ...sent, id: 0 }, titles)
      for (const one of titles) tables.save({ ...call, input: { ...sent, title: one } })
    },
    'GET merchant/tableTypeList': types.list,
    'POST merchant/tableType': types.save,
    'PUT merchant/tableType': types.save,
    'DELETE merchant/tableType': (call) => {
      refuseUsed(call, 'type_id')
      types.remove(call)
    },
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
    'DELETE merchant/tableAreaType': (call) => {
      refuseUsed(call, 'area_type_id')
      areas.remove(call)
    },
    'GET merchant/tableCountByStatus': counts,
    'POST merchant/startTable': ({ own, input }) => {
      const table = own('diningTables', input.id)
      if (table.table_status !== TableState.free) throw new Refusal('桌台使用中')
      Object.assign(table, {
        table_status: TableState.inUse,
        order_status: TableOrderStatus.none,
        people_num: number(input.people_num),
        member_id: number(input.member_id),
      })
    },
    'POST merchant/clearTable': (call) => {
      const { own, records, input } = call
      const table = own('diningTables', input.id)
      // The guests have eaten. What is still owed stays open.
      for (const order of records.orders.rows)
        if (order.table?.id === table.id && order.status < OrderStatus.completed && !owing(records, order).amount)
          change(call, order, { status: OrderStatus.completed }, '清台')
      clear(table)
    },
    'GET order/orderChangeTable': (call) => {
      const { own, records, input } = call
      const [from, to] = [own('diningTables', input.id), own('diningTables', input.change_id)]
      if (to.table_status !== TableState.free) throw new Refusal('目标桌台使用中')
      const order = records.orders.find(input.order_id) ?? records.orders.find(from.order_id)
      const others = records.orders.rows.filter(
        (one) => one !== order && one.table?.id === from.id && one.status < OrderStatus.completed,
      )
      // At a shared table a guest takes only himself along.
      if (order && number(input.order_id) && isShared(call, from) && others.length) {
        const moved = number(input.people_num) || 1
        seat(records, order, to.id)
        to.people_num = moved
        Object.assign(from, { order_id: others.at(-1)!.id, people_num: Math.max(1, from.people_num - moved) })
        return
      }
      const { table_status, order_status, people_num, order_id, member_id } = from
      Object.assign(to, {
        table_status,
        order_status,
        people_num: number(input.people_num) || people_num,
        order_id,
        member_id,
      })
      clear(from)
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
        .filter((one) => one.status === Flag.on)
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
          if (number(call.input.is_repeat) !== Flag.on && queue.called < queue.given) queue.called++
        },
        true,
      ),
    'DELETE merchant/queue': ({ own, input }) => {
      Object.assign(own('queues', input.id), { given: 0, called: 0 })
    },
  },
  forAgentsAndPlatform: {
    'GET config/storeConfig': batchConfig.read,
    'PUT merchant/storeConfigList': (call) => {
      const { keys, is_default } = call.input
      const chosen = tickedFields(call)
      for (const { id } of shopsInScope(call)) shopConfig.write({ ...call, merchantId: id, input: chosen })
      if (number(is_default) === Flag.on) batchConfig.write({ ...call, input: { ...chosen, keys } })
    },
  },
}
