import { beforeEach, expect, it } from 'vitest'
import { FileType } from '@/api/codes/file'
import { Flag } from '@/api/codes/flag'
import { SaleStatus } from '@/api/codes/goods'
import { GoodsActivityKind, HeldPacketStatus } from '@/api/codes/marketing'
import { TableOrderMode } from '@/api/codes/merchant'
import { WithdrawStatus } from '@/api/codes/money'
import { ComboType, OrderStatus, OrderType } from '@/api/codes/order'
import { orderNow } from './domains/orders/orderSeed'
import type { Fields } from './kit'
import { Platform } from './platform'

// What somebody does who tries the console for the first time.

let platform: Platform
beforeEach(() => {
  platform = new Platform()
  for (const [token, accountId] of Object.entries({ admin: 1, agent: 2, owner: 3 }))
    platform.sessions.set(token, { accountId })
})

async function ask<Data = Fields>(request: string, input: Fields = {}, who = 'owner', shop = who === 'owner' ? 1 : 0) {
  const [method = '', path = ''] = request.split(' ')
  const headers = { 'x-token': who, ...(shop && { 'merchant-id': String(shop) }) }
  const { body } = await platform.answer({ method, path, query: input, body: input, headers })
  return body as { code: number; data: Data }
}
const dish = () => platform.records.goods.rows.find((one) => one.merchant_id === 1 && one.title === '溏心卤蛋')!
const everything = () => JSON.stringify(Object.values(platform.records).map((table) => table.rows ?? table))

it('a special price holds for whoever orders from now on', async () => {
  const { id, title } = dish()
  await ask('DELETE merchant/bargainPrice', { goods_id: id })
  const offer = { types: GoodsActivityKind.specialPrice, discount: 2.2, scene: [OrderType.takeout, OrderType.inStore] }
  const always = { is_week: Flag.off, is_period: Flag.off }
  const like = { ...platform.records.bargainPrices.get(10001).item, ...always }
  expect((await ask('PUT merchant/goodsActivity', { ...like, list: [{ ...offer, goods_id: id }] })).code).toBe(20000)
  const ordered = (types: number) =>
    platform.records.orders.get(orderNow(platform, { types, goods: { [title]: 2 } }).id)
  const usual = dish().price
  expect(ordered(OrderType.takeout)).toMatchObject({
    goods_price: 4.4,
    goods: [{ price: 2.2, original_price: usual, activity_types: GoodsActivityKind.specialPrice }],
  })
  expect(ordered(OrderType.pickup).goods_price).toBe(Number(usual) * 2)

  const atCounter = { keyword: title, types: OrderType.inStore }
  const { data: shown } = await ask<{ items: Fields[] }>('GET merchant/goodsListByOrder', atCounter)
  expect(shown.items).toMatchObject([{ price: 2.2, original_price: usual, goods_activity: 1 }])
  const counterOrder = { goods_ids: [id], quantity_list: [3], type: OrderType.inStore }
  expect((await ask('POST order/order', counterOrder)).data).toMatchObject({ amount: 6.6 })

  // The home page recommends what customers get.
  const recommended = await ask<{ items: Fields[] }>('GET merchant/fetchBargainPriceGoodsList', { all: 1 }, 'admin')
  expect(recommended.data.items.filter((one) => one.title === title)).toMatchObject([{ item: { discount: 2.2 } }])
})

it('a member who becomes a rider is known by his real name', async () => {
  const member = { uid: 5, names: '慢慢奶茶', real_name: '秦风', mobile: '13900001234' }
  await ask('POST delivery/registerDeliverer', member, 'admin')
  const { data } = await ask<{ items: Fields[] }>('GET delivery/delivererAccounts', { keyword: member.mobile }, 'admin')
  expect(data.items).toMatchObject([{ names: '秦风', nick_name: '慢慢奶茶' }])
})

it('red packets were used after they were claimed, by whoever ordered, and expired only after their end', () => {
  const { orders, redPacketLogs } = platform.records
  const now = Date.now() / 1000
  for (const { id, status, uid, created_at, use_at, end_at, order_number } of redPacketLogs.rows) {
    if (status === HeldPacketStatus.expired) expect(end_at, `packet ${id}`).toBeLessThan(now)
    if (status !== HeldPacketStatus.used) continue
    expect(use_at, `packet ${id}`).toBeGreaterThan(created_at)
    expect(orders.rows.find((one) => one.order_number === order_number)).toMatchObject({ uid, order_time: use_at })
  }
})

it('a voucher is taken with null in place of its empty lists', async () => {
  const { records } = platform
  const voucher = records.combos.rows.find((one) => one.merchant_id === 1 && one.set_meal_type === ComboType.voucher)!
  const set_meal_number = `${String(voucher.id).padStart(6, '0')}500001`
  const found = await ask<{ items: Fields[] }>('GET order/setMeal', { set_meal_number })
  const { order_number } = (await ask('POST order/order', { type: OrderType.pickup, goods_ids: [dish().id] })).data
  const order_id = records.orders.rows.find((one) => one.order_number === order_number)!.id
  const set_meal = { ...found.data.items[0], set_meal: null }
  const use = { order_id, set_meal: null, set_meal_list: [{ set_meal_number, set_meal }] }
  expect((await ask('POST order/addGoodsByOrder', use)).code).toBe(20000)
})

it('a new shop has a file library and a folder for announcements of its own', async () => {
  platform.records.files.rows.push({ ...platform.records.files.get(1), id: 9999, merchant_id: 7 })
  const { id } = platform.records.merchants.add({ ...platform.records.merchants.get(2), id: 0, pid: 1 })
  const { data } = await ask<{ items: { id: number }[] }>(
    'GET file/fileGroupList',
    { types: FileType.picture },
    'owner',
    id,
  )
  expect(data.items).toHaveLength(1)
  const files = await ask<{ total: number }>('GET file/fileList', { group_id: data.items[0]!.id }, 'owner', id)
  expect(files.data.total).toBe(0)
  const article = await ask<{ item: { id: number } }>('POST file/article', { title: '新店开业' }, 'owner', id)
  const inform = { article_id: article.data.item.id, types: 1 }
  expect((await ask('POST merchant/createMerchantInform', inform, 'owner', id)).code).toBe(20000)
})

it("a table without a mode of its own follows its shop's", async () => {
  const table = platform.records.diningTables.rows.find((one) => one.merchant_id === 1 && !one.order_id)!
  table.order_mode = 0
  await ask('PUT merchant/storeConfig', { order_mode: TableOrderMode.separately })
  const order = () =>
    ask<{ order_number: string }>('POST order/order', { table_id: table.id, type: 3, goods_ids: [dish().id] })
  expect((await order()).data.order_number).not.toBe((await order()).data.order_number)
})

it("an agent's new team lies in his area; an area that is handed over leaves his staff", async () => {
  const { data } = await ask<{ id: number }>('POST merchant/team', { item: { title: '城西快送', types: 1 } }, 'agent')
  expect(platform.records.deliveryTeams.get(data.id).area_id).toBe(1)
  await ask('PUT agent/areaAgentId', { id: 2, agent_id: 2 }, 'admin')
  const areasOf = (name: string) => platform.records.accounts.rows.find(({ account }) => account === name)!.area_ids
  expect(['agent', 'chengdong', 'nanhu'].map(areasOf)).toEqual([[1], [], [3, 2]])
})

it.each<[what: string, request: string, input: () => Fields, who?: string]>([
  [
    'a dish that is off sale',
    'POST order/order',
    () => ({
      goods_ids: [
        platform.records.goods.rows.find((one) => one.merchant_id === 1 && one.is_up !== SaleStatus.onSale)!.id,
      ],
      type: 2,
    }),
  ],
  [
    'money back for an order that nobody paid',
    'GET order/refundBySuccess',
    () => ({
      id: platform.records.orders.rows.find((one) => one.merchant_id === 1 && one.status === OrderStatus.toPay)!.id,
    }),
  ],
  ['the end of a promoter level in use', 'DELETE member/distributorLevel', () => ({ id: 2 }), 'admin'],
  [
    'money back for a promoter who is gone',
    'POST member/checkWithdrawDistributor',
    () => {
      const request = platform.records.distributorWithdrawals.rows.find(
        ({ status }) => status === WithdrawStatus.pending,
      )!
      request.mid = 0
      return { list: [request.id], status: WithdrawStatus.rejected }
    },
    'admin',
  ],
])('%s is refused, and everything stays as it was', async (_what, request, input, who) => {
  const sent = input()
  const before = everything()
  expect((await ask(request, sent, who)).code).toBe(40000)
  expect(everything()).toBe(before)
})
