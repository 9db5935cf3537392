import { beforeEach, expect, it } from 'vitest'
import { ActivityType, GoodsActivityKind } from '@/api/codes/marketing'
import { PromotionFeeStatus } from '@/api/codes/money'
import { DeliveryStatus, OrderStatus, OrderType, RefundStatus } from '@/api/codes/order'
import { number, yuan, type Fields } from '../../kit'
import { Platform } from '../../platform'
import { always } from './marketing'
import { orderNow } from '../orders/orderSeed'
import { promisePromoters } from '../scrm/distribution'

let platform: Platform
beforeEach(() => {
  platform = new Platform()
  for (const [token, accountId] of Object.entries({ admin: 1, agent: 2, owner: 3 }))
    platform.sessions.set(token, { accountId })
})

async function ask<Data = Fields>(request: string, input: Fields, who = 'admin', headers: Record<string, string> = {}) {
  const [method = '', path = ''] = request.split(' ')
  const { body } = await platform.answer({
    method,
    path,
    query: input,
    body: input,
    headers: { 'x-token': who, ...headers },
  })
  return (body as { data: Data }).data
}

const grill = () => platform.records.merchants.rows.find(({ title }) => title === '胖叔炭烤')!
/** 30.00 of goods, 3.00 for boxes and packing, 4.00 for the delivery. */
function orderThere(shop = grill().id) {
  const goods = platform.records.goods.rows.find(({ merchant_id }) => merchant_id === shop)!
  Object.assign(goods, { price: 15, box_fee: 1, is_type: 1, sku_list: undefined, is_up: 1, limit: 2 })
  return platform.records.orders.get(orderNow(platform, { merchant_id: shop, goods: { [goods.title]: 2 } }).id)
}
const incomes = ({ item }: ReturnType<typeof orderThere>) =>
  [item.balance, item.platform_agent_price, item.platform_price].map(number)

const terms = { scene: [OrderType.takeout], is_week: 2, is_period: 2, goods_share: 1, is_merchant: 2 }
const twentySix = (platform_subsidy?: number, agent_subsidy?: number) => ({
  items: [{ fulfill: 20, reduction: 6, platform_subsidy, agent_subsidy }],
})

it.each<
  [what: string, who: string, fields: Fields, off: number, borne: [shop: number, agent: number, platform: number]]
>([
  ["the platform's for all shops, shared", 'admin', { is_all: 1, ...twentySix(2.35, 1.15) }, 6, [2.5, 1.15, 2.35]],
  ["the platform's without subsidies", 'admin', { is_all: 1, ...twentySix() }, 6, [6, 0, 0]],
  ["the platform's for this area", 'admin', { is_all: 2, area_ids: [1], ...twentySix(6) }, 6, [0, 0, 6]],
  ["the platform's for another area", 'admin', { is_all: 2, area_ids: [3], ...twentySix(6) }, 0, [0, 0, 0]],
  ["an agent's for his shops", 'agent', twentySix(0, 3), 6, [3, 3, 0]],
  [
    'one that begins tomorrow',
    'admin',
    { is_all: 1, ...twentySix(), start_at: Date.now() / 1000 + 86400 },
    0,
    [0, 0, 0],
  ],
  ['one for guests in the shop', 'admin', { is_all: 1, ...twentySix(), scene: [OrderType.inStore] }, 0, [0, 0, 0]],
  [
    'one for a shop that must register',
    'admin',
    { is_all: 1, ...twentySix(), is_merchant: 1, is_join: 1 },
    0,
    [0, 0, 0],
  ],
])('a full reduction, %s', async (_what, who, fields, off, borne) => {
  const usual = orderThere()
  const { id } = await ask<{ id: number }>('PUT merchant/fullReduction', { ...terms, ...fields }, who)
  const reduced = orderThere()
  expect(reduced.pay_price).toBe(yuan(number(usual.pay_price) - off))
  expect(incomes(usual).map((income, index) => yuan(income - incomes(reduced)[index]!))).toEqual(borne)

  const { items } = await ask<{ items: Fields[] }>('GET order/orderFilter', { activity_id: id })
  expect(items.map((one) => one.id)).toEqual(off ? [reduced.id] : [])
  const since = { start_at: reduced.order_time - 60, merchant_id: grill().id }
  const figures = await ask<{ items: Record<string, number>[] }>('GET admin/merchantOrderStatistic', since)
  const told = (key: string) => yuan(figures.items.reduce((sum, row) => sum + row[key]!, 0))
  expect(['full_reduction_agent', 'full_reduction_platform'].map(told)).toEqual(borne.slice(1))
})

it('a shop that agreed on other shares bears its own, and a customer gets the better of two reductions', async () => {
  const { id } = await ask<{ id: number }>('PUT merchant/fullReduction', {
    ...terms,
    is_all: 2,
    is_merchant: 1,
    ...twentySix(6),
  })
  const split = { activity_id: id, merchant_id: 1, platform_subsidy: 25, agent_subsidy: 15, is_join: 1 }
  await ask('POST merchant/activitySubsidyList', { items: [split] })
  // The shop's own takes 4 off.
  expect(orderThere(1).fullReduction).toEqual({ activity: id, amount: 6, platform: 1.5, agent: 0.9 })
})

it('a returned dish takes along what each bore of its reduction, and the last one the order', async () => {
  const usual = orderThere()
  await ask('PUT merchant/fullReduction', { ...terms, is_all: 1, ...twentySix(2, 1) })
  const [reduced, inKitchen] = [orderThere(), orderThere()]
  const giveBackOne = ({ id }: typeof usual) => ask('POST order/partRefund', { id, goods: { 1: 1 } })
  Object.assign(inKitchen, { status: OrderStatus.preparing })
  for (const left of [0.5, 0]) {
    await Promise.all([usual, reduced, inKitchen].map(giveBackOne))
    expect(incomes(usual).map((income, index) => yuan(income - incomes(reduced)[index]!))).toEqual([
      3 * left,
      left,
      2 * left,
    ])
    expect(reduced.item).toMatchObject({ platform_subsidy_price: 2 * left, full_reduction_agent: left })
  }
  // Its delivery is still to be paid where somebody brings it.
  expect(reduced.refund_status).toBe(RefundStatus.none)
  expect(inKitchen).toMatchObject({ status: OrderStatus.cancelledByShop, refund_status: RefundStatus.approved })
  expect(incomes(inKitchen)).toEqual([0, 0, 0])
})

it('a reduction of the delivery is a part of its fee, and shared alike', async () => {
  const usual = orderThere()
  const items = [{ fulfill: 20, reduction: 3, reduction_percent: 50, platform_subsidy: 1, agent_subsidy: 0.4 }]
  // The form has no kinds of orders to choose.
  await ask('PUT merchant/deliveryReduction', { ...terms, scene: undefined, is_all: 1, crowd: 1, items })
  const reduced = orderThere()
  expect(reduced).toMatchObject({ delivery_pay_price: 2, platform_delivery_price: 1.4, merchant_mul_delivery: 0.6 })
  expect(incomes(usual).map((income, index) => yuan(income - incomes(reduced)[index]!))).toEqual([0.6, 0.4, 1])
  // Both riders get 3.20.
  const since = { start_at: usual.order_time - 60, merchant_id: grill().id }
  const { items: days } = await ask<{ items: Record<string, number>[] }>('GET admin/merchantOrderStatistic', since)
  expect(yuan(days.reduce((sum, day) => sum + day.delivery_fee_expand!, 0))).toBe(6.4)
})

it('platform and agent pay their parts of a special price', async () => {
  const usual = orderThere()
  const { bargainPrices } = platform.records
  const offer = { types: GoodsActivityKind.specialPrice, discount: 12, platform_subsidy: 20, agent_subsidy: 5.5 }
  const like = bargainPrices.get(10001)
  const item = { ...like.item, ...always, ...offer }
  bargainPrices.add({ ...like, id: 0, goods_id: number(usual.goods[0]!.goods_id), sku_id: undefined, item })
  const reduced = orderThere()
  expect(reduced).toMatchObject({ goods_price: 24, pay_price: yuan(number(usual.pay_price) - 6) })
  // Of 24.00 at the till.
  expect(reduced.item).toMatchObject({
    platform_subsidy_price: 4.8,
    agent_subsidy_price: 1.32,
    bargain_goods_platform: 4.8,
  })
  item.max_number = 1
  const limited = orderThere()
  expect(limited.goods.map(({ price, goods_count }) => [price, goods_count])).toEqual([
    [12, 1],
    [15, 1],
  ])
  expect(limited.item.platform_subsidy_price).toBe(2.4)
  // Three were sold at that price.
  Object.assign(item, { max_number: 0, inventory: 4 })
  expect([orderThere(), orderThere()].map(({ goods }) => goods.map(({ price }) => price))).toEqual([[12, 15], [15]])

  // They pay for what is still sold, and so do promoters earn.
  Object.assign(reduced, { status: OrderStatus.inDelivery, delivery_status: DeliveryStatus.onTheWay })
  reduced.distribute_status = PromotionFeeStatus.toPay
  promisePromoters(platform.records, reduced)
  const [promoted] = reduced.promoted!
  const plain = { ...reduced.goods[0]!, id: 2, goods_count: 1, total_price: 15 }
  reduced.goods.push(plain)
  for (const [line, left] of [
    [2, 1],
    [1, 0.5],
    [1, 0],
  ] as const) {
    await ask('POST order/partRefund', { id: reduced.id, goods: { [line]: 1 } })
    expect(reduced.item).toMatchObject({ bargain_goods_platform: 4.8 * left, agent_subsidy_price: 1.32 * left })
    expect(reduced.promoted![0]).toBeCloseTo(promoted! * left, 2)
  }
})

it('a meal of which all goes back before a rider took it is cancelled with its trip', async () => {
  const order = orderThere()
  await ask('PUT order/merchantAccept', { id: order.id })
  await ask('PUT order/merchantFinish', { id: order.id })
  await ask('POST order/partRefund', { id: order.id, goods: { 1: 2 } })
  expect([order.status, order.delivery_status]).toEqual([OrderStatus.cancelledByShop, DeliveryStatus.cancelled])
})

it('an activity lists the orders that used it, past ones too', async () => {
  const { activities, orders } = platform.records
  const opening = activities.rows.find(({ title }) => title === '开业满减')!
  const { items } = await ask<{ items: Fields[] }>('GET order/orderFilter', { activity_id: opening.id, limit: 500 })
  expect(items.length).toBeGreaterThan(20)
  expect(items.every((one) => number(one.full_reduction_price) > 0 && one.merchant_id === 1)).toBe(true)
  expect(items.length).toBeLessThan(orders.rows.filter(({ merchant_id }) => merchant_id === 1).length)
  expect(opening.types).toBe(ActivityType.fullReduction)

  const { id } = await ask<{ id: number }>('PUT merchant/fullReduction', { ...terms, ...twentySix() }, 'owner', {
    'merchant-id': '1',
  })
  expect((await ask<{ items: Fields[] }>('GET order/orderFilter', { activity_id: id })).items).toEqual([])
})
