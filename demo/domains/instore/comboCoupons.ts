import type { Combo } from '@/api/MerchantApi'
import type { ComboCoupon, OrderGoodsLine } from '@/api/OrderApi'
import type { CashierOrder } from '@/api/StoreApi'
import { ComboUseStatus } from '@/api/codes/combo'
import { PayType } from '@/api/codes/money'
import { ComboType, OrderGoodsStatus, OrderStatus, OrderType } from '@/api/codes/order'
import { many, now, number, Refusal, Table, text, yuan, type Call, type Domain, type Fields } from '../../kit'
import type { Records } from '../../platform'
import { followOrder } from '../orders/orderEffects'
import { addOrder, paidFields } from '../orders/orderStates'

interface CouponRow {
  id: number
  combo_id: number
  code: string
  /** Coupons that were bought together are found together. */
  purchase: string
  isDouyin: boolean
  times_count: number
  times_used: number
  uses: { order_id: number; line_id: number; times: number }[]
}
declare module '../../platform' {
  interface Records {
    comboCoupons: Table<CouponRow>
  }
}

function showCoupon(combo: Combo, coupon: CouponRow): ComboCoupon {
  const { id, set_meal_type, set_meal_title, set_meal_price, pay_price, set_meal } = combo
  return {
    id,
    set_meal_number: coupon.code,
    set_meal_type,
    title: set_meal_title,
    set_meal_title,
    set_meal_price: set_meal_price ?? pay_price,
    original_price: pay_price,
    tt_id: coupon.isDouyin ? `DY${id}` : undefined,
    times_count: coupon.times_count,
    times_used: coupon.times_used,
    set_meal,
  }
}

/** A Douyin link carries the code as its last twelve digits. */
function couponOf({ records, merchantId }: Call, scanned: unknown) {
  const code = /douyin/i.test(text(scanned)) ? /(\d{12})\D*$/.exec(text(scanned))?.[1] : text(scanned)
  const coupon = records.comboCoupons.rows.find((one) => one.code === code)
  const combo = records.combos.find(coupon?.combo_id)
  if (!coupon || !combo || combo.merchant_id !== merchantId) throw new Refusal('券码不存在')
  const bought = records.orders.rows.flatMap(({ set_meal_list }) => set_meal_list ?? [])
  if (bought.some((one) => one.code === code && one.status === ComboUseStatus.refunded)) throw new Refusal('该券已退款')
  return { coupon, combo }
}

function lookUp(call: Call) {
  const { coupon, combo } = couponOf(call, call.input.set_meal_number)
  if (coupon.times_used && combo.set_meal_type !== ComboType.timesCard) throw new Refusal('该券已核销')
  const others = call.records.comboCoupons.rows.filter(
    (one) => one !== coupon && one.purchase === coupon.purchase && one.times_used < one.times_count,
  )
  return { items: [coupon, ...others].map((one) => showCoupon(combo, one)), total: others.length + 1 }
}

function mealLine(combo: Combo, sent: Fields, goods_count: number, price: number): OrderGoodsLine {
  const chosen = many(sent.set_meal).flatMap((group) => many((group as Fields).goods_list) as Fields[])
  return {
    id: 0,
    goods_id: 0,
    title: text(sent.set_meal_title) || combo.set_meal_title,
    thumb: combo.set_meal_thumb,
    standard: chosen.map(({ title, num }) => `${text(title)}${number(num) > 1 ? `x${number(num)}` : ''}`).join('、'),
    price,
    original_price: combo.set_meal_price ?? combo.pay_price,
    goods_count,
    total_price: yuan(price * goods_count),
    status: price ? OrderGoodsStatus.toPay : OrderGoodsStatus.paid,
    types: combo.set_meal_type,
    set_meal_type: combo.set_meal_type,
    set_meal_source: 0,
  }
}

/**
 * The lines of a set-meal request. Coupons were paid when they were bought; a meal put together at the counter is still
 * to pay. Nothing is used up before `use` is called, so a refused request leaves the coupons as they were.
 */
export function mealLines(call: Call, sent: CashierOrder) {
  const uses = (many(sent.set_meal_list) as Fields[]).map((entry) => {
    const { coupon, combo } = couponOf(call, entry.set_meal_number)
    const times = number(entry.times_used) || 1
    if (coupon.times_used + times > coupon.times_count)
      throw new Refusal(combo.set_meal_type === ComboType.timesCard ? '次卡次数不足' : '该券已核销')
    const line = {
      ...mealLine(combo, (entry.set_meal ?? {}) as Fields, times, 0),
      set_meal_source: Number(coupon.isDouyin),
    }
    return { coupon, times, line }
  })
  const lines: OrderGoodsLine[] = uses.map(({ line }) => line)
  if (!uses.length && sent.set_meal) {
    const combo = call.records.combos.get(sent.set_meal_id)
    const price = combo.set_meal_type === ComboType.voucher ? 0 : number(combo.pay_price)
    lines.push(mealLine(combo, sent.set_meal as Fields, number(sent.set_meal_num) || 1, price))
  }
  function use(order_id: number) {
    for (const { coupon, times, line } of uses) {
      coupon.times_used += times
      coupon.uses.push({ order_id, line_id: line.id, times })
      showUse(call.records, coupon)
    }
  }
  return { lines, use }
}

/** Coupons that were used on a line can be used again, as often as it was returned. */
export function returnCoupons(records: Records, order_id: number, line_id: number, returned: number) {
  for (const coupon of records.comboCoupons.rows)
    for (const use of coupon.uses) {
      if (use.order_id !== order_id || use.line_id !== line_id) continue
      const times = Math.min(use.times, returned)
      returned -= times
      use.times -= times
      coupon.times_used -= times
      showUse(records, coupon)
    }
}

/** The order that bought a coupon tells whether it was used. */
function showUse(records: Records, { code, times_used }: CouponRow) {
  for (const order of records.orders.rows)
    for (const one of order.set_meal_list ?? []) {
      if (one.code !== code) continue
      one.status = times_used ? ComboUseStatus.used : ComboUseStatus.unused
      one.used_at = times_used ? now() : 0
    }
}

/** A code is the set meal's id in six digits, then 500001 to 500003; on Douyin 700001 and 700002. */
const couponCode = (combo: number, serial: number) => `${String(combo).padStart(6, '0')}${serial}`

function seedCoupons(records: Records) {
  records.comboCoupons = new Table()
  for (const { id, set_meal_type, times_count } of records.combos.rows)
    for (const serial of [500001, 500002, 500003, 700001, 700002]) {
      const count = set_meal_type === ComboType.timesCard ? number(times_count) : 1
      records.comboCoupons.add({
        combo_id: id,
        code: couponCode(id, serial),
        purchase: `${id}-${set_meal_type === ComboType.groupBuy && serial === 500002 ? 500001 : serial}`,
        isDouyin: serial > 700000,
        times_count: count,
        times_used: serial === 500003 ? count : Math.floor(count * 0.7),
        uses: [],
      })
    }
}

/** Set meals that the first shop's customers bought in the last days. */
function seedPurchases(records: Records) {
  const meals = records.combos.rows.filter((one) => one.merchant_id === 1 && one.set_meal_type === ComboType.groupBuy)
  const { delivered, completed, toPay, paying, paymentTimedOut } = OrderStatus
  const states = [delivered, delivered, completed, toPay, paying, paymentTimedOut]
  const buyers = records.memberships.rows.filter((one) => one.merchant_id === 1 && one.created_at < now() - 5 * 86400)
  for (const [index, status] of states.entries()) {
    const { id, set_meal_title, set_meal_thumb, pay_price, end_at } = meals[index % meals.length]!
    const count = index === 1 ? 2 : 1
    const total_price = yuan(number(pay_price) * count)
    const order = addOrder(records, {
      merchant_id: 1,
      uid: buyers[index]!.user_id,
      lines: [
        {
          id: 1,
          title: set_meal_title,
          thumb: set_meal_thumb,
          price: pay_price,
          goods_count: count,
          total_price,
          status: OrderGoodsStatus.toPay,
        },
      ],
      types: OrderType.combo,
      delivery_method: 0,
      order_time: now() - 2 * 86400 - index * 9000,
      merchant_number: 900 + index,
      type_number: `T${900 + index}`,
      status,
      set_meal: { set_meal_title, set_meal_thumb, pay_price, end_at: number(end_at) },
    })
    const isUsed = status === OrderStatus.completed
    if (isUsed || status === OrderStatus.delivered) {
      const before = { ...order }
      Object.assign(order, paidFields(order, index % 2 ? PayType.alipay : PayType.wechat), {
        pay_at: order.order_time + 20,
      })
      order.set_meal_list = Array.from({ length: count }, (_, at) => ({
        id: at + 1,
        title: set_meal_title,
        thumb: set_meal_thumb,
        price: pay_price,
        code: couponCode(id, isUsed ? 500003 : 500001 + at),
        status: isUsed ? ComboUseStatus.used : ComboUseStatus.unused,
        used_at: isUsed ? order.order_time + 3600 : 0,
      }))
      followOrder(records, before, order)
    }
    // Daily numbers are counted from the end of the table, so it stays in the order of time.
    const { rows } = records.orders
    const place = rows.findIndex((one) => one.order_time > order.order_time)
    if (place >= 0) rows.splice(place, 0, rows.pop()!)
  }
}

export const comboCoupons: Domain = {
  seed(records) {
    seedCoupons(records)
    seedPurchases(records)
  },
  forEverybody: { 'GET order/setMeal': lookUp },
}
