/*
 * Drives the order endpoints of an in-memory platform and checks what each call does to order
 * states, shares of money, ledgers and stock. A test places an order with orderNow, sometimes sets
 * fields on the stored records to reach a situation quickly, then sends requests through ask and
 * reads the records back. The tests share platform and heard, which are rebuilt before each one,
 * so changes to the records do not leak into the next test. Within a test the order of calls
 * matters, because an order has to pass through its states before it can be settled or refunded.
 */
import { beforeEach, expect, it } from 'vitest'
import { OpenStatus } from '@/api/codes/merchant'
import { RefundSource } from '@/api/codes/order'
import { yuan, type Fields } from '../../kit'
import { Platform, type Push } from '../../platform'
import { spendPacket } from '../marketing/redPackets'
import { settledIncome } from '../merchants/merchantRecords'
import { orderNow } from './orderSeed'
import { positionOf } from '../riders/riderMoves'

let platform: Platform
let heard: Push[]

beforeEach(() => {
  platform = new Platform()
  heard = []
  // Replacing push records the notifications in the order they are sent, so a test can compare the
  // whole sequence.
  platform.push = (push) => {
    heard.push(push)
  }
  // The token that ask sends by default must have a session here; a test that acts as somebody
  // else puts another account under the same token.
  platform.sessions.set('admin', { accountId: 1 })
})

/**
 * Sends the input as query or body, whichever the endpoint declares, so callers need not know. A
 * refused call does not throw but returns its code and msg, which is why the tests compare msg
 * with 'ok'. Headers passed in come last and override the defaults.
 */
async function ask(method: string, path: string, input: Fields = {}, headers: Record<string, string> = {}) {
  const inQuery = platform.endpoint(method, path)!.place === 'query'
  const { body } = await platform.answer({
    method,
    path,
    query: inQuery ? input : {},
    body: inQuery ? {} : input,
    headers: { 'x-token': 'admin', 'x-source': 'SYS', ...headers },
  })
  return body as { code: number; msg: string; data: Fields }
}
/**
 * Looks the record up on each call; tests also write to the result to change the stored order.
 */
const order = (id: number) => platform.records.orders.get(id)
/**
 * The triple is order status, delivery status and refund status, in that order; the expected
 * arrays below follow it.
 */
const state = (id: number) => [order(id).status, order(id).delivery_status, order(id).refund_status]

it('an order goes from the shop over a rider to its settlement, and everybody hears of it', async () => {
  const { id, order_number } = orderNow(platform, { merchant_id: 2 })
  // Two different riders of the same team are needed, the second to take over the delivery from
  // the first.
  const [rider, other] = platform.records.delivererBindings.rows
    .filter(
      (one) => one.types === 2 && one.team_id === 1 && platform.records.deliverers.get(one.deliverer_id).is_rest === 2,
    )
    .map((one) => one.deliverer_id)
  // Each step carries the state expected right after it. The transfer keeps [4, 2, 0], since only
  // the rider changes, and the split keeps [8, 5, 0], since it only moves money.
  const steps: [string, string, Fields, number[]][] = [
    ['PUT', 'order/merchantAccept', { order_id: id, status: 3 }, [3, 0, 0]],
    ['PUT', 'order/merchantFinish', { order_id: id, status: 4 }, [4, 1, 0]],
    ['POST', 'delivery/billingOrderDeliverer', { id: order_number, order_number, deliverer_id: rider }, [4, 2, 0]],
    [
      'POST',
      'delivery/transferOrder',
      { id: order_number, order_number, deliverer_id: other, price: 3, before_price: 1 },
      [4, 2, 0],
    ],
    ['PUT', 'order/orderSuccess', { order_number }, [5, 5, 0]],
    ['PUT', 'order/success', { id }, [8, 5, 0]],
    ['GET', 'order/splitSuccess', { id }, [8, 5, 0]],
    ['GET', 'order/refundBySuccess', { id, reason: '洒了', refund_source: 3 }, [8, 5, 2]],
  ]
  for (const [method, path, input, expected] of steps) {
    expect((await ask(method, path, input)).msg, path).toBe('ok')
    expect(state(id), path).toEqual(expected)
  }
  expect(order(id).deliverer_id).toBe(other)
  // Eight successful calls give just three pushes, so an additional notification would fail here
  // as well as a lost one.
  expect(heard.map((push) => push.event)).toEqual(['order', 'accept', 'refund'])
  // Neither an accept nor a refund can be repeated once the order has been refunded.
  expect((await ask('PUT', 'order/merchantAccept', { order_id: id })).code).not.toBe(20000)
  expect((await ask('GET', 'order/refundBySuccess', { id, reason: '再来一次' })).code).not.toBe(20000)
  expect(((await ask('GET', 'order/orderLog', { id })).data.items as unknown[]).length).toBeGreaterThan(steps.length)
})

it('a granted refund ends the order and its delivery, a refused one leaves both', async () => {
  // The list is filtered once, before the calls change any status, so both entries stay valid. The
  // seed must hold at least two such refunds.
  const waiting = platform.records.refunds.rows.filter((one) => one.status === 1 && order(one.order_id).status === 4)
  await ask('POST', 'merchant/checkRefundOrder', { id: waiting[0]!.order_id, status: 2 })
  await ask('POST', 'merchant/checkRefundOrder', { id: waiting[1]!.order_id, status: 4, reason: '已送达' })
  expect(state(waiting[0]!.order_id)).toEqual([10, 8, 2])
  // The refused refund leaves the order at 4 and marks only the refund status; the delivery status
  // depends on the seeded order, so any number will do.
  expect(state(waiting[1]!.order_id)).toEqual([4, expect.any(Number), 4])
})

it('the codes of a refunded set meal can no longer be used', async () => {
  const { id } = platform.records.orders.rows.find((one) => one.merchant_id === 1 && one.set_meal_list?.length === 2)!
  // A function rather than a value, so that the codes are read again after each request.
  const codes = () => order(id).set_meal_list!.map(({ code, status }) => ({ code, status }))
  const useFirst = () => ask('GET', 'order/setMeal', { set_meal_number: codes()[0]!.code }, { 'merchant-id': '1' })
  expect((await useFirst()).msg).toBe('ok')
  expect((await ask('GET', 'order/refundBySuccess', { id, reason: '不想要了' })).msg).toBe('ok')
  // The refund marks both codes, including the one that was already used above.
  expect(codes()).toMatchObject([{ status: 3 }, { status: 3 }])
  expect((await useFirst()).msg).toBe('该券已退款')
})

it('money adds up: each order is shared without a rest, and ledgers end in the balances', () => {
  const { records } = platform
  for (const order of records.orders.rows) {
    const {
      id,
      item,
      pay_price,
      delivery_method,
      delivery_price,
      promoted = [],
      counter,
      refund_status,
      status,
    } = order
    // Refunded and ended orders are left out, because their shares no longer add up to the price
    // paid.
    if (refund_status === 2 || status >= 10) continue
    // The rider's share is 80 percent of the delivery price, rounded to cents: 4.99 gives 399.2,
    // rounded to 399, so 3.99. It is worked out here because it is not among the shares kept on
    // the item.
    const rider = delivery_method === 1 ? Math.round(Number(delivery_price) * 80) / 100 : 0
    expect(
      settledIncome(item) +
        Number(item.platform_price) +
        Number(item.platform_agent_price) +
        Number(item.chain_balance) +
        Number(item.rec_fee) +
        promoted.reduce((sum, one) => sum + one, 0) +
        rider,
      `order ${id}`,
    ).toBeCloseTo(Number(pay_price) - Number(counter?.refunded ?? 0), 2)
  }
  // A rider's balance must equal the sum of his log entries, so code that changes one without the
  // other breaks this.
  for (const rider of records.deliverers.rows) {
    expect(
      records.delivererLogs.rows
        .filter((one) => one.did === rider.id)
        .reduce((sum, one) => sum + Number(one.balance), 0),
    ).toBeCloseTo(Number(rider.balance), 2)
  }
})

it('a partial refund takes its part from everybody, before and after the settlement', async () => {
  const { records } = platform
  const goods = { 溏心卤蛋: 2, 现磨豆浆: 1 }
  // The same refund runs once before the settlement and once after it, and both orders of steps
  // must end in the same totals.
  for (const steps of [
    ['partRefund', 'success', 'splitSuccess'],
    ['success', 'splitSuccess', 'partRefund'],
  ]) {
    const { id, order_number } = orderNow(platform, { types: 2, goods })
    // Despite the assertion the wallet may be undefined; the order then uses pay type 1 and the
    // wallet check at the end is skipped.
    const wallet = records.memberships.rows.find((one) => one.merchant_id === 1 && one.user_id === order(id).uid)!
    const balance = wallet?.balance
    // Setting status 5 directly skips accepting and finishing, which this test does not look at.
    Object.assign(order(id), { status: 5, pay_types: wallet ? 10 : 1 })
    for (const step of steps) {
      const method = step === 'partRefund' ? 'POST' : step === 'success' ? 'PUT' : 'GET'
      expect((await ask(method, `order/${step}`, { id, goods: { 1: 1 } })).msg, step).toBe('ok')
    }
    const { item, pay_price, refund_part_price } = order(id)
    expect(refund_part_price).toBe(3)
    expect(
      settledIncome(item) + Number(item.platform_price) + Number(item.platform_agent_price) + Number(item.rec_fee),
    ).toBeCloseTo(Number(pay_price) - 3, 2)
    // The entries are summed rather than counted, as a refund after the settlement may need a
    // correcting entry while an earlier one does not.
    const booked = records.merchantLogs.rows.filter((one) => one.order_number === order_number)
    expect(booked.reduce((sum, one) => sum + Number(one.balance), 0)).toBeCloseTo(settledIncome(item), 2)
    if (wallet) expect(wallet.balance).toBeCloseTo(balance! + 3, 2)
  }
})

// The four numbers are the net amounts booked for the shop, the area, the platform and the rider.
// A row adds up to zero, as in 20 - 17.5 - 5.7 + 3.2 for the agent, except for the member: there
// the 3.2 for the rider is held back from the refund.
it.each([
  [RefundSource.merchant, [-3.2, 0, 0, 3.2]],
  [RefundSource.member, [0, 0, 0, 3.2]],
  [RefundSource.platform, [20, 0, -23.2, 3.2]],
  [RefundSource.agent, [20, -17.5, -5.7, 3.2]],
  [RefundSource.deliverer, [20, 0, -5.7, -14.3]],
])(
  'who bears a refund (%i) pays the others what they keep, but no more than went back',
  async (refund_source, expected) => {
    const { records } = platform
    // The expected amounts are the same whether or not the order was settled first, so a refund
    // must book the shares itself or correct those already booked.
    for (const isSettled of [false, true]) {
      const { id, order_number } = orderNow(platform, { goods: { 葱油拌面: 1 } })
      // Pinning the shop's share at 20 and the fee at 0 makes the table independent of the price
      // of the dish.
      Object.assign(order(id).item, { balance: 20, rec_fee: 0 })
      // Adds up the balances booked for this order alone. The sum goes through yuan because
      // toEqual compares exactly.
      const of = (rows: { order_number: string; balance?: unknown }[]) =>
        yuan(rows.reduce((sum, one) => sum + (one.order_number === order_number ? Number(one.balance) : 0), 0))
      const steps: [string, string][] = [
        ['PUT', 'order/merchantAccept'],
        ['PUT', 'order/merchantFinish'],
        ['POST', 'delivery/billingOrderDeliverer'],
        ['PUT', 'order/orderSuccess'],
        ['PUT', 'order/success'],
        ['GET', 'order/splitSuccess'],
      ]
      // Four steps stop after the delivery; six also complete and split the order. One input
      // serves all paths.
      for (const [method, path] of [...steps.slice(0, isSettled ? 6 : 4), ['GET', 'order/refundBySuccess'] as const])
        expect((await ask(method, path, { id, order_number, deliverer_id: 3, refund_source })).msg, path).toBe('ok')
      const { merchantLogs, areaLogs, delivererLogs } = records
      // An area row holds two balances, its own and the platform's; copying the second into
      // balance lets the same helper sum both.
      const ofPlatform = areaLogs.rows.map((row) => ({ ...row, balance: row.platform_balance }))
      expect([merchantLogs.rows, areaLogs.rows, ofPlatform, delivererLogs.rows].map(of)).toEqual(expected)
      const kept = refund_source === RefundSource.member ? 3.2 : 0
      const { items } = (await ask('GET', 'merchant/fetchRefundOrderList', { order_number })).data
      expect(items).toMatchObject([{ status: 2, money: yuan(Number(order(id).pay_price) - kept) }])
    }
  },
)

it('a shop refunds at its own cost only, and a rider on his way to it is paid for coming', async () => {
  const { id, order_number } = orderNow(platform)
  await ask('PUT', 'order/merchantAccept', { id })
  await ask('PUT', 'order/merchantFinish', { id })
  await ask('POST', 'delivery/billingOrderDeliverer', { order_number, deliverer_id: 3 })
  const { accounts, deliverers } = platform.records
  const { balance } = deliverers.get(3)
  const owner = accounts.rows.find(({ source, merchant_ids }) => source === 'MERCHANT' && merchant_ids.includes(1))!
  const inShop = { 'merchant-id': '1' }
  // From here on the requests come from a shop account instead of the default one.
  platform.sessions.set('admin', { accountId: owner.id })
  const byPlatform = { id, refund_source: RefundSource.platform }
  expect((await ask('GET', 'order/cancelOrder', byPlatform, inShop)).msg).toContain('无权')
  // The refusal must come before anything is changed.
  expect(state(id)).toEqual([4, 2, 0])
  // The fee is asked for before the refund, while the delivery can still be cancelled, and
  // compared with what the rider receives.
  const { cancel_fee } = (await ask('GET', 'delivery/prepareCancel', { order_number }, inShop)).data
  // Taking the full count of each line turns the partial refund into a complete one, which ends
  // the order and its delivery.
  const goods = Object.fromEntries(order(id).goods.map((line) => [line.id, line.goods_count]))
  expect((await ask('POST', 'order/partRefund', { id, goods }, inShop)).msg).toBe('ok')
  expect(state(id)).toEqual([11, 8, 2])
  expect(deliverers.get(3).balance).toBe(yuan(Number(balance) + Number(cancel_fee)))
})

it('a shop that has paused gets no orders', () => {
  platform.records.merchants.get(1).open_status = OpenStatus.closed
  expect(() => orderNow(platform)).toThrow('店铺暂停营业中')
})

it('no more goes back than was paid, and nothing where the shop has drawn the money', async () => {
  const { records } = platform
  const goods = { 溏心卤蛋: 2 }
  const paid = order(orderNow(platform, { types: 2, goods }).id)
  const member = records.members.get(paid.uid)
  // The number is copied now, since the member record itself changes with the refunds.
  const before = member.balance
  // A coupon bore the rest.
  Object.assign(paid, { pay_types: 3, pay_price: 4 })
  expect((await ask('POST', 'order/partRefund', { id: paid.id, goods: { 1: 2 } })).msg).toBe('ok')
  expect((await ask('GET', 'order/cancelOrder', { id: paid.id })).msg).toBe('ok')
  // The partial refund and the cancellation together return 4, the amount paid, and not the value
  // of the goods.
  expect(member.balance).toBeCloseTo(before + 4, 2)

  const settled = order(orderNow(platform, { types: 2, goods }).id)
  const request = records.refunds.add({ ...records.refunds.rows[0]!, order_id: settled.id, status: 1 })
  settled.status = 8
  expect((await ask('GET', 'order/splitSuccess', { id: settled.id })).msg).toBe('ok')
  // The balance is emptied after the split, which would otherwise have credited the shop's income
  // again.
  records.merchantAccounts.rows.find((one) => one.merchant_id === 1)!.balance = 0
  expect((await ask('GET', 'order/refundBySuccess', { id: settled.id, reason: '洒了' })).msg).toBe('商户余额不足')
  // A refund that fails for lack of balance leaves the pending request and the order as they were.
  expect([request.status, settled.refund_status]).toEqual([1, 0])
})

it('riders on duty are always on their way', () => {
  const { records } = platform
  const riding = records.deliverers.rows.filter((rider) => rider.is_rest === 2 && rider.cid)
  // Without this minimum the loops below would pass on an empty list.
  expect(riding.length).toBeGreaterThan(15)
  // Samples the present, seven minutes and five hours ahead; at each, three seconds must be enough
  // to change the position.
  for (const minute of [0, 7, 300]) {
    const at = Date.now() + minute * 60_000
    for (const rider of riding)
      expect(positionOf(records, rider, at + 3000), rider.names).not.toEqual(positionOf(records, rider, at))
  }
})

it('an order moves stock, purchases and points, and a refund takes them back with its coupons', async () => {
  const { records } = platform
  const goods = records.goods.rows.find(({ merchant_id, title }) => merchant_id === 1 && title === '溏心卤蛋')!
  Object.assign(goods, { limit: 1, inventory: 10 })
  const figures = (uid: number) => {
    const { order_num, order_money, score } = records.members.get(uid)
    return [goods.inventory, order_num, order_money, score]
  }
  const { id } = orderNow(platform, { types: 2, goods: { 溏心卤蛋: 2 } })
  const { uid, order_number, pay_price } = order(id)
  // Read after ordering, so count and money already include this order, while the points are not
  // yet earned.
  const [, count, money, score] = figures(uid) as [number, number, number, number]
  expect(goods.inventory).toBe(8)
  const packet = records.redPacketLogs.rows.find(({ status }) => status === 1)!
  // The packet is tied to the order directly, so that the refund has a spent one to give back.
  spendPacket(records, packet, order_number)

  for (const step of ['merchantAccept', 'merchantFinish'] as const)
    expect((await ask('PUT', `order/${step}`, { order_id: id })).msg, step).toBe('ok')
  expect((await ask('PUT', 'order/success', { id })).msg).toBe('ok')
  // One point is earned for each whole unit paid, so 12.80 brings 12.
  const earned = Math.floor(Number(pay_price))
  expect(figures(uid)).toEqual([8, count, money, score + earned])

  expect((await ask('GET', 'order/refundBySuccess', { id, reason: '洒了', refund_source: 3 })).msg).toBe('ok')
  // Purchases, money and points go back, but the stock stays at 8: the goods had been prepared
  // when the refund came.
  expect(figures(uid)).toEqual([8, count - 1, expect.closeTo(money - Number(pay_price), 2), score])
  expect(packet).toMatchObject({ status: 1, order_number: '' })
})

it('a shop pays the commission that was agreed, on what was agreed', async () => {
  const { records } = platform
  const terms = records.merchantConfigs.get(1)
  const rakeOf = (fields: Fields) => {
    // Terms accumulate from call to call; only the minimum and maximum are reset. The second call
    // below therefore still uses type 3 and 10 percent. A maximum of 0 sets no cap.
    Object.assign(terms, { rake_min: 0, rake_max: 0 }, fields)
    const { item, ...amounts } = order(orderNow(platform, { goods: { 葱油拌面: 2 } }).id)
    const parts = [
      amounts.goods_rake_price,
      amounts.box_rake_price,
      amounts.package_rake_price,
      amounts.delivery_rake_price,
    ]
    // The commission is also kept in four parts, which must add up to the total even when it is
    // capped or fixed.
    expect(parts.reduce<number>((sum, part) => sum + Number(part), 0)).toBeCloseTo(Number(item.platform_rake_price), 2)
    return [Number(item.platform_rake_price), Number(amounts.goods_price), Number(amounts.box_price)] as const
  }
  const [ofGoods, goods, box] = rakeOf({ rake_type: 3, rake_percent: 10, rake_percent_types: [1] })
  expect(box).toBe(2 * Number(records.goods.rows.find(({ title }) => title === '葱油拌面')!.box_fee))
  expect(ofGoods).toBeCloseTo(goods * 0.1, 2)
  expect(rakeOf({ rake_percent_types: [1, 2] })[0]).toBeCloseTo((goods + box) * 0.1, 2)
  expect(rakeOf({ rake_max: 1 })[0]).toBe(1)
  expect(rakeOf({ rake_type: 1, rake_fix: 2.5 })[0]).toBe(2.5)
  expect(
    rakeOf({
      rake_type: 2,
      rake_balance: [
        { price: 5, percent: 5 },
        { price: 1000, percent: 1 },
      ],
    })[0],
  ).toBeCloseTo((goods + box + 1) * 0.05, 1)
})

it('a rider whose delivery is cancelled is paid for coming, and a tip that he never got is not taken from him', async () => {
  const { records } = platform
  const { id, order_number } = orderNow(platform)
  await ask('PUT', 'order/merchantAccept', { id })
  await ask('PUT', 'order/merchantFinish', { id })
  await ask('POST', 'delivery/billingOrderDeliverer', { order_number, deliverer_id: 3 })
  // Billing has just been done for this order, so the last delivery record is taken as its trip.
  const trip = records.deliveryOrders.rows.at(-1)!
  trip.tip = { tip_member: 2, tip_member_deliverer: 2 }
  const rider = records.deliverers.get(3)
  const [balance, earned] = [Number(rider.balance), Number(order(id).item.platform_price)]
  expect((await ask('POST', 'order/tipRefund', { id, reason: '取消小费' })).msg).toBe('ok')
  // The tip had not reached the rider yet, so refunding it must leave his balance alone.
  expect(rider.balance).toBe(balance)
  expect((await ask('POST', 'delivery/cancelOrder', { id })).msg).toBe('ok')
  // The rider's 2 for coming is taken from the platform's share of the order.
  expect([rider.balance, order(id).item.platform_price]).toEqual([yuan(balance + 2), yuan(earned - 2)])
  // A shop that has nothing yet can cancel, too.
  const account = records.merchantAccounts.rows.find((one) => one.merchant_id === 1)!
  account.balance = 0
  expect((await ask('GET', 'order/cancelOrder', { id, refund_source: RefundSource.merchant })).msg).toBe('ok')
  // When the shop bears the cancellation, the 2 moves from the platform to the shop, whose account
  // may fall below zero: 0 - 2 = -2.
  expect(order(id).item).toMatchObject({ balance: -2, platform_price: 0 })
  expect(account.balance).toBe(-2)
})

it('a main store earns by its branches, a supplier gets his own price, and without an area nobody shares', async () => {
  const { records } = platform
  // Takes an order of one item through to its settlement. The first goods of the shop are
  // overwritten with plain values so that amounts are predictable; fields come last and can
  // replace them.
  const take = async (merchant_id: number, fields: Fields = {}) => {
    const goods = records.goods.rows.find((one) => one.merchant_id === merchant_id)!
    Object.assign(goods, { price: 50, box_fee: 0, is_type: 1, sku_list: undefined, is_up: 1, limit: 2 }, fields)
    const { id } = orderNow(platform, { merchant_id, types: 2, goods: { [goods.title]: 1 } })
    for (const step of ['merchantAccept', 'merchantFinish', 'success']) await ask('PUT', `order/${step}`, { id })
    expect((await ask('GET', 'order/splitSuccess', { id })).msg).toBe('ok')
    return order(id)
  }
  records.merchants.get(5).chain_rake = { pick_up_rake: { rake_method: 1, rake_fix: 2 } }
  const ofBranch = await take(5)
  const ofHead = () =>
    records.merchantLogs.rows
      .filter((one) => one.merchant_id === 1 && one.order_number === ofBranch.order_number)
      .map((one) => one.balance)
  expect([ofBranch.item.chain_balance, ofHead()]).toEqual([2, [2]])
  await ask('GET', 'order/refundBySuccess', { id: ofBranch.id })
  // The refund adds an opposite entry and keeps the first, so the ledger shows both.
  expect(ofHead()).toEqual([2, -2])

  // With a price of 10 and a purchase price of 8, the shop receives 8 and the platform keeps the
  // difference of 2.
  expect((await take(3, { price: 10, purchase_price: 8 })).item).toMatchObject({
    balance: 8,
    platform_purchase_price: 2,
  })

  records.merchants.get(2).area_id = 0
  expect((await take(2)).item.platform_agent_price).toBe(0)
})
