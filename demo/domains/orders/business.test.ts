/*
 * Drives orders through the platform's requests and checks that ledgers, member totals, stock,
 * coupons and statistics agree about the money. The main test draws random stories: an order is
 * begun, steps are applied, and `compare` sets what the records tell against what the order
 * implies after each of them; the statistics are checked once at the end. Two fixed stories then
 * follow refunds back to the payments they came from. All tests share one platform, so totals are
 * measured as differences from a reading taken before the order exists.
 */
import fc from 'fast-check'
import { beforeAll, expect, it } from 'vitest'
import { GoodsSpecMode, SaleStatus, StockLimit } from '@/api/codes/goods'
import { HeldPacketStatus } from '@/api/codes/marketing'
import { PayType, PromotionFeeStatus } from '@/api/codes/money'
import { DeliveryMethod, DeliveryStatus, OrderStatus, OrderType, RefundSource, RefundStatus } from '@/api/codes/order'
import { now, number, yuan, type Fields } from '../../kit'
import { Platform, type Records } from '../../platform'
import { clear, isUnpaid } from '../instore/bills'
import { issue } from '../marketing/redPackets'
import { settledIncome } from '../merchants/merchantRecords'
import { riderShare } from './orderMoney'
import { cashOf, paymentsOf, stillPaid } from './orderPayments'
import type { OrderRow } from './orderRecords'
import { orderNow } from './orderSeed'
import { deliveriesOf } from './orderStates'

const shop = 1
const stories = 150
let platform: Platform
let records: Records
/**
 * Fixed once, so that the readings before and after a story start at the same moment and whatever
 * else lies in that span cancels out.
 */
const beginning = now() - 60

/**
 * The input goes out both as query and as body, so one helper serves every method. Only a status
 * other than 200 throws: a step that is refused within a 200 answer goes on, and `compare` then
 * shows whether it changed anything.
 */
async function ask(method: string, path: string, input: Fields, token = 'owner') {
  const headers = { 'x-token': token, 'merchant-id': String(shop) }
  const { status, body } = await platform.answer({ method, path, query: input, body: input, headers })
  if (status !== 200) throw new Error(`${path} failed`)
  return (body as { data?: Fields }).data ?? {}
}

/**
 * Basket lines carry just an id and a quantity, so dishes that are weighed or have another goods
 * mode are left out.
 */
const dishes = () =>
  records.goods.rows.filter(
    ({ merchant_id, is_up, is_type, pay_by_weight }) =>
      merchant_id === shop && is_up === SaleStatus.onSale && is_type === GoodsSpecMode.single && pay_by_weight !== 1,
  )
/**
 * A pick of 2 takes the dishes at 2 and 17, wrapped round the list, in quantities 3 and 1. With 15
 * dishes both places are the same dish, so a basket may name one twice.
 */
const basket = (pick: number) => ({
  goods_ids: [pick, pick * 7 + 3].map((at) => dishes()[at % dishes().length]!.id),
  quantity_list: [1 + (pick % 3), 1],
})

async function atCounter(type: number, pick: number) {
  // Every table story sits at table 1, so the table is cleared of the story before.
  const table_id = type === OrderType.inStore ? clear(records.diningTables.get(1)).id : 0
  // An even pick orders without a member (uid 0), an odd one as the member with that number.
  const { order_number } = await ask('POST', 'order/order', { ...basket(pick), type, table_id, uid: pick % 2 && pick })
  return records.orders.rows.find((one) => one.order_number === order_number)!.id
}
const beginnings: Record<string, (pick: number) => number | Promise<number>> = {
  takeout: () => orderNow(platform).id,
  pickup: () => orderNow(platform, { types: OrderType.pickup }).id,
  counter: (pick) => atCounter(OrderType.pickup, pick),
  table: (pick) => atCounter(OrderType.inStore, pick),
}

type Step = (order: OrderRow, pick: number) => unknown
/**
 * The request that takes an order on from each status. In a status that isn't listed, `next` does
 * nothing.
 */
const usual: Record<number, [method: string, path: string]> = {
  [OrderStatus.toPay]: ['POST', 'order/offlinePayOrder'],
  [OrderStatus.toAccept]: ['PUT', 'order/merchantAccept'],
  [OrderStatus.preparing]: ['PUT', 'order/merchantFinish'],
  [OrderStatus.inDelivery]: ['PUT', 'order/orderSuccess'],
  [OrderStatus.delivered]: ['PUT', 'order/success'],
  [OrderStatus.completed]: ['GET', 'order/splitSuccess'],
}
/** Some are refused in the order's state: then they must change nothing. */
const steps: Record<string, Step> = {
  next: ({ id, order_number, status }) => usual[status] && ask(...usual[status], { id, order_number }),
  send: ({ order_number }, pick) =>
    ask('POST', 'delivery/billingOrderDeliverer', { order_number, deliverer_id: 1 + (pick % 20) }),
  callBack: ({ id }) => ask('POST', 'delivery/cancelOrder', { id }),
  // One or two pieces of some line, which can be more than the line has left.
  refundPart: ({ id, goods }, pick) =>
    ask('POST', 'order/partRefund', { id, goods: { [goods[pick % goods.length]!.id]: 1 + (pick % 2) } }),
  // The pick sets both who bears the refund and who asks: 3 is source 3 asked by the admin, 4 is
  // source 4 asked by the owner.
  refund: ({ id }, pick) =>
    ask('GET', 'order/refundBySuccess', { id, refund_source: pick % 6 }, pick % 2 ? 'admin' : 'owner'),
  cancel: ({ id }) => ask('GET', 'order/cancelOrder', { id }),
  more: ({ id }, pick) => ask('POST', 'order/addGoodsByOrder', { ...basket(pick), order_id: id }),
  discount: ({ id }, pick) => ask('POST', 'order/orderPayPrice', { id, types: pick % 3, price: 1 + (pick % 9) }),
  pay: ({ order_number }) => ask('POST', 'order/offlinePayOrder', { order_number }),
  payFromWallet: ({ order_number, uid }) =>
    ask('POST', 'order/payOrder', { order_number, uid, types: PayType.merchantWallet }),
  // Coupons that were used before are drawn as well, so a code may be offered twice.
  redeem: ({ id }, pick) => {
    const coupons = records.comboCoupons.rows.filter((one) => records.combos.get(one.combo_id).merchant_id === shop)
    const { code } = coupons[pick % coupons.length]!
    return ask('POST', 'order/addGoodsByOrder', { order_id: id, set_meal_list: [{ set_meal_number: code }] })
  },
  // Each try issues a new packet of 3. `compare` finds packets by order number, so one that the
  // order didn't take isn't counted.
  usePacket: ({ id, uid, merchant_id }) => {
    const packet = issue(records, records.activities.get(1), uid, { merchant_id, money: 3 })
    return ask('POST', 'order/order', { order_id: id, merchant_red_log_id: packet.id })
  },
}

/** `toEqual` tells -0 from 0. */
const cents = (...amounts: unknown[]) =>
  Math.round(amounts.reduce<number>((sum, one) => sum + number(one), 0) * 100) || 0
/**
 * Adds first and rounds once, so 0.1 and 0.2 make 30. Counts are multiplied by 100 too: one more
 * purchase shows as 100, which is why expected counts of purchases and sales also go through
 * `cents`.
 */
const sum = <Row extends object>(rows: Row[], field: keyof Row) => cents(...rows.map((row) => row[field]))

/** What the town tells of all orders together. */
const sums = () => ({
  purchases: sum(records.members.rows, 'order_num'),
  spent: sum(records.members.rows, 'order_money'),
  points: sum(records.members.rows, 'score'),
  shopPoints: sum(records.memberships.rows, 'score'),
  sold: sum(records.goods.rows, 'sales'),
})
/** The statistics since the test began, perhaps on the day before. */
async function statistics() {
  const read = async (path: string) =>
    (await ask('GET', path, { start_at: beginning })).items as Record<string, number>[]
  const days = await read('admin/merchantOrderStatistic')
  const payments = await read('admin/payTypesMerchantStatistic')
  // The order of these nine figures is the contract with the last expectation of the story test,
  // which lists its amounts in the same order.
  return [
    sum(days, 'order_num'),
    sum(days, 'pay_price'),
    sum(payments, 'total_money'),
    sum(days, 'refund_part_price'),
    sum(days, 'merchant_income'),
    sum(days, 'merchant_success_income'),
    sum(days, 'merchant_success_income') - sum(days, 'merchant_out_income'),
    sum(days, 'delivery_fee_expand'),
    sum(days, 'refund_order_money') + sum(days, 'refund_part_price'),
  ]
}

/**
 * Another delivery method leaves just the lost fees, as the delivery price then counts as 0.
 */
const ridersPart = ({ delivery_method, delivery_price, lostFees }: OrderRow) =>
  yuan(number(lostFees) + number(delivery_method === DeliveryMethod.platform && delivery_price) * riderShare)

/** What each place tells of an order, and what it should. */
function compare(order: OrderRow, before: ReturnType<typeof sums>) {
  const { item, order_number, pay_price, goods, status, counter, refund_status } = order
  // Gives cents already. Where the result goes into another `cents`, it is divided by 100 first.
  const of = <Row extends { order_number?: string; balance?: unknown }>(rows: Row[]) =>
    sum(
      rows.filter((row) => row.order_number === order_number),
      'balance',
    )
  const isRefunded = refund_status === RefundStatus.approved
  // The cancelled statuses are taken as one numeric range, so this relies on their codes lying
  // side by side.
  const isOver = isRefunded || (status >= OrderStatus.cancelledByCustomer && status <= OrderStatus.paymentTimedOut)
  const isBought = order.pay_at > 0 && !isOver
  const isCompleted = status === OrderStatus.completed
  const isSettled = order.is_split_success > 0
  const isRiders = isRefunded && order.refund_source === RefundSource.deliverer && order.deliverer_id > 0
  const back = number(counter?.refunded)
  // With 50 to pay, 10 of it in `behind_pay_price` and 5 refunded, 3500 cents are spent. Points
  // are whole yuan of this: 3575 cents give 35 points, compared as 3500.
  const spent = isBought ? cents(pay_price, -number(order.behind_pay_price), -back) : 0
  const paidTrips = [DeliveryStatus.arrived, DeliveryStatus.cancelled]
  // A cancelled trip counts like one that arrived, so a rider who was called back and the next one
  // may both have a fee.
  const trips = deliveriesOf(records, order).filter((one) => one.deliverer_id && paidTrips.includes(one.status))
  // Lines without a `goods_id` have no dish whose sales could move, and unpaid lines haven't moved
  // theirs yet.
  const left = goods.filter((line) => line.goods_id && !isUnpaid(line))
  const uses = records.comboCoupons.rows.flatMap((coupon) => coupon.uses.filter((use) => use.order_id === order.id))
  const packets = records.redPacketLogs.rows.filter((one) => one.order_number === order_number)
  const after = sums()
  const isMember = order.uid > 0
  // First what the records tell, then what the order implies, under the same keys. Sales are
  // compared only until completion, since `followOrder` no longer moves stock after it; from then
  // on both sides give 0. Shop, area and platform have nothing booked until the settlement or the
  // end of the order.
  return [
    {
      shares: cents(
        settledIncome(item),
        item.rec_fee,
        item.platform_price,
        item.platform_agent_price,
        ...(order.promoted ?? []),
        isOver ? of(records.delivererLogs.rows) / 100 : ridersPart(order),
      ),
      commission: cents(
        order.goods_rake_price,
        order.box_rake_price,
        order.package_rake_price,
        order.delivery_rake_price,
      ),
      shop: of(records.merchantLogs.rows),
      area: of(records.areaLogs.rows),
      platform: of(records.areaLogs.rows.map((row) => ({ ...row, balance: row.platform_balance }))),
      promoters: of(records.distributorLogs.rows),
      riders: of(records.delivererLogs.rows),
      purchases: after.purchases - before.purchases,
      spent: after.spent - before.spent,
      points: after.points - before.points,
      shopPoints: after.shopPoints - before.shopPoints,
      sold: isBought && !isCompleted ? after.sold - before.sold : 0,
      coupons: uses.reduce((all, { times }) => all + times, 0),
      packets: packets.filter((one) => one.status === HeldPacketStatus.used).length,
    },
    {
      shares: isOver ? cents(stillPaid(order)) : cents(pay_price, -back),
      commission: cents(item.platform_rake_price),
      shop: isSettled || isOver ? cents(settledIncome(item), -cashOf(paymentsOf(order))) : 0,
      area: isSettled ? cents(item.platform_agent_price) : 0,
      platform: isSettled || isOver ? cents(item.platform_price) : 0,
      promoters:
        isSettled && order.distribute_status === PromotionFeeStatus.paid ? cents(...(order.promoted ?? [])) : 0,
      riders: isRiders ? cents(0 - settledIncome(item)) : cents(order.lostFees, !isOver && sum(trips, 'fee') / 100),
      purchases: cents(isMember && isBought),
      spent: isMember ? spent : 0,
      points: isMember && isCompleted ? cents(Math.floor(spent / 100)) : 0,
      shopPoints: isMember && isCompleted ? cents(Math.floor(spent / 100)) : 0,
      sold: isBought && !isCompleted ? cents(...left.map((line) => line.goods_count - number(line.refund_num))) : 0,
      coupons: isOver
        ? 0
        : goods.reduce((all, line) => all + (line.set_meal_type ? line.goods_count - number(line.refund_num) : 0), 0),
      packets: isOver ? 0 : packets.length,
    },
  ] as const
}

beforeAll(() => {
  platform = new Platform()
  records = platform.records
  // The sessions are written straight into the platform, so the tokens `owner` and `admin` work
  // without a login.
  const owner = records.accounts.rows.find(
    ({ source, merchant_ids }) => source === 'MERCHANT' && merchant_ids.includes(shop),
  )!
  platform.sessions.set('owner', { accountId: owner.id })
  platform.sessions.set('admin', { accountId: 1 })
})

const pick = fc.nat(50)
const delivered = ['next', 'next', 'send', 'next']
/**
 * Half of the draws are `next` outright, and one in twelve of the other half as well. Drawn evenly
 * among the twelve steps, few orders would get as far as delivery or settlement.
 */
const anyStep = fc.tuple(fc.oneof(fc.constant('next'), fc.constantFrom(...Object.keys(steps))), pick)

it('whatever becomes of an order, every place tells the same amounts', async () => {
  const story = fc.record({
    begin: fc.constantFrom(...Object.keys(beginnings)),
    pick,
    then: fc.array(anyStep, { maxLength: 12 }),
  })
  // Rarely drawn: the rider is on his way to the shop, or has been paid, before and after the settlement.
  const refundedLate = [
    delivered.slice(0, 3),
    [...delivered.slice(0, 3), 'callBack', 'send'],
    delivered,
    [...delivered, 'next', 'next'],
  ].flatMap((before) =>
    [1, 2, 3, 4, 5].map((bearer) => ({
      begin: 'takeout',
      pick: 1,
      then: [...before.map((step): [string, number] => [step, 1]), ['refund', bearer] as [string, number]],
    })),
  )
  // The fixed seed draws the same stories each time. The 20 examples, four beginnings with five
  // bearers each, run first and count among the 150.
  await fc.assert(
    fc.asyncProperty(story, async ({ begin, pick: first, then }) => {
      // Stories share dishes and wallets. Without a refill, a late story could fail for want of
      // stock or money that earlier ones used up.
      for (const dish of dishes()) Object.assign(dish, { limit: StockLimit.counted, inventory: 500 })
      for (const wallet of records.memberships.rows) wallet.balance = 500
      // Both readings come before the order is made, so that its creation is part of the
      // difference.
      const [before, figures] = [sums(), await statistics()]
      const id = await beginnings[begin]!(first)
      // The empty name matches no step, so the new order is compared once before anything happens
      // to it.
      for (const [step, at] of [['', 0] as const, ...then]) {
        await steps[step]?.(records.orders.get(id), at)
        const [told, expected] = compare(records.orders.get(id), before)
        expect(told).toEqual(expected)
      }

      const order = records.orders.get(id)
      const { item, pay_price, behind_pay_price, counter, status, refund_status, is_split_success, order_number } =
        order
      const counts =
        status > OrderStatus.toPay &&
        status < OrderStatus.cancelledByCustomer &&
        refund_status !== RefundStatus.approved
      const moved = (await statistics()).map((figure, index) => figure - figures[index]!)
      const paid = yuan(number(pay_price) - number(behind_pay_price))
      // An order of 40 with 5 refunded gives 100, 4000, 3500 and 500. Once cancelled or refunded
      // as a whole it gives zeros, while `item.balance` is expected of any order past payment.
      const inFigures = [
        ...[1, paid, paid - number(counter?.refunded), counter?.refunded].map((amount) => (counts ? cents(amount) : 0)),
        status > OrderStatus.toPay ? cents(item.balance) : 0,
      ]
      const booked = records.merchantLogs.rows.filter((one) => one.order_number === order_number)
      const isBooked = is_split_success > 0 || refund_status === RefundStatus.approved
      const income = isBooked ? cents(settledIncome(item)) : 0
      // Only what riders received: a refund charged to a rider is a negative entry and must not
      // lower the delivery costs.
      const paidToRiders = records.delivererLogs.rows.filter(
        (one) => one.order_number === order_number && number(one.balance) > 0,
      )
      const forDelivery = counts ? cents(ridersPart(order)) : sum(paidToRiders, 'balance')
      const refunds = records.refunds.rows.filter((one) => one.order_id === id)
      expect(moved).toEqual([...inFigures, income, sum(booked, 'balance'), forDelivery, sum(refunds, 'money')])
    }),
    { seed: 12, numRuns: stories, examples: refundedLate.map((one) => [one]) },
  )
})

it('an order that was paid in two ways is refunded to both', async () => {
  const wallet = records.memberships.rows.find(({ merchant_id }) => merchant_id === shop)!
  wallet.balance = 500
  const { order_number } = await ask('POST', 'order/order', {
    ...basket(2),
    type: OrderType.pickup,
    uid: wallet.user_id,
  })
  const order = records.orders.rows.find((one) => one.order_number === order_number)!
  await ask('POST', 'order/payOrder', { order_number, uid: wallet.user_id, types: PayType.merchantWallet })
  // Kept before more dishes are added, because the same row then shows the higher price.
  const first = number(order.pay_price)
  expect(wallet.balance).toBe(500 - first)
  await ask('POST', 'order/addGoodsByOrder', { ...basket(3), order_id: order.id })
  await ask('POST', 'order/offlinePayOrder', { order_number })
  // The wallet paid the first amount, so the cash part is just what the added dishes cost.
  expect(cashOf(paymentsOf(order))).toBeCloseTo(number(order.pay_price) - first, 2)
  await ask('GET', 'order/refundBySuccess', { id: order.id })
  expect([wallet.balance, cashOf(paymentsOf(order))]).toEqual([500, 0])
})

it('a dish goes back to whoever paid for it, and a red packet to its own member', async () => {
  const [first, second] = records.memberships.rows.filter(({ merchant_id }) => merchant_id === shop)
  for (const wallet of [first!, second!]) wallet.balance = 500
  // Pick 0 gives an order without a member, so the first binding below decides whose it is.
  const id = await atCounter(OrderType.pickup, 0)
  const order = records.orders.get(id)
  const { order_number } = order
  await ask('POST', 'order/bindMemberCode', { order_number, uid: first!.user_id })
  const packet = issue(records, records.activities.get(1), first!.user_id, { merchant_id: shop, money: 3 })
  await ask('POST', 'order/order', { order_id: id, merchant_red_log_id: packet.id })
  expect(order.pay_price).toBe(number(order.order_price) - 3)
  // Of the 3 yuan the platform bears 60 per cent and the agent 20, which leaves 0.6.
  expect(order.item).toMatchObject({ red_platform: 1.8, red_agent: 0.6 })
  // Binding another member takes the first one's packet off the order: the full price is back and
  // the packet can be used again.
  await ask('POST', 'order/bindMemberCode', { order_number, uid: second!.user_id })
  expect([order.pay_price, packet.status]).toEqual([order.order_price, HeldPacketStatus.unused])

  const payFrom = ({ user_id }: { user_id: number }) =>
    ask('POST', 'order/payOrder', { order_number, uid: user_id, types: PayType.merchantWallet })
  // The first member pays for the dishes ordered so far and the second for those added afterwards,
  // so each line has a payer of its own.
  await payFrom(first!)
  await ask('POST', 'order/addGoodsByOrder', { ...basket(3), order_id: id })
  await payFrom(second!)
  // Read after both payments, so that the refund alone makes the difference.
  const balances = [first!.balance, second!.balance]
  const [dish] = order.goods
  // The first line dates from before the addition, so its whole price belongs to the first member
  // and the second wallet must stay as it is.
  await ask('POST', 'order/partRefund', { id, goods: { [dish!.id]: dish!.goods_count } })
  expect([first!.balance, second!.balance]).toEqual([balances[0]! + number(dish!.total_price), balances[1]])
})
