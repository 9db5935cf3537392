import type { CashierGoods, CashierOrder } from '@/api/StoreApi'
import type { OrderGoodsLine } from '@/api/OrderApi'
import { inQuery, many, now, number, page, Refusal, text, yuan, type Call, type Domain, type Fields } from '../../kit'
import type { Records } from '../../platform'
import type { StoredGoods } from '../goods/goods'
import { bookMember } from '../members/memberRecords'
import { lineOf, reckon } from '../orders/orderMoney'
import { orderByNumber, orderOf, type OrderRow } from '../orders/orderRecords'
import { addOrder, change, paidFields, tell } from '../orders/orderStates'
import { bill, clear, owing, paymentsOf, seat } from './bills'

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

export const cashier: Domain = {
  endpoints: {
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
