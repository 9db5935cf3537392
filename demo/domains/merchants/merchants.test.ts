import { beforeEach, expect, it } from 'vitest'
import { yuan, type Fields } from '../../kit'
import { Platform } from '../../platform'

let platform: Platform
beforeEach(() => {
  platform = new Platform()
  platform.sessions.set('platform', { accountId: 1 }).set('shop', { accountId: 3 })
})

async function ask<Data = Fields>(name: string, input: Fields = {}, as: 'platform' | 'shop' = 'platform') {
  const method = /^fetch/.test(name)
    ? 'GET'
    : /^(update|set)/.test(name)
      ? 'PUT'
      : /^(remove|unbind)/.test(name)
        ? 'DELETE'
        : 'POST'
  const { body } = await platform.answer({
    method,
    path: `merchant/${name}`,
    query: input,
    body: input,
    headers: { 'x-token': as, ...(as === 'shop' ? { 'merchant-id': '1' } : {}) },
  })
  const { code, msg, data } = body as { code: number; msg: string; data: Data }
  if (code !== 20000) throw new Error(msg)
  return data
}
const balance = async () => (await ask<{ balance: number }>('fetchMerchantWallet', {}, 'shop')).balance

it('has ledgers that add up to the balances', () => {
  const { merchantAccounts, merchantLogs } = platform.records
  for (const account of merchantAccounts.rows) {
    const logs = merchantLogs.rows.filter((log) => log.merchant_id === account.merchant_id)
    expect(yuan(logs.reduce((sum, log) => sum + Number(log.balance), 0))).toBe(account.balance)
    logs.forEach((log, index) => expect(log.before_balance).toBe(logs[index - 1]?.after_balance ?? 0))
  }
})

it('gives a rejected withdrawal back, once', async () => {
  const before = await balance()
  await ask('withdrawMerchantBalance', { money: 100, source: 1 }, 'shop')
  expect(await balance()).toBe(yuan(before - 100))
  const {
    items: [request],
  } = await ask<{ items: { id: number; fee: number }[] }>('fetchMerchantWithdrawList', { limit: 1 }, 'shop')
  expect(request!.fee).toBe(1)
  await ask('checkMerchantWithdraw', { list: request!.id, status: 4, reject_remark: '账号有误' })
  expect(await balance()).toBe(before)
  await expect(ask('checkMerchantWithdraw', { list: [request!.id], status: 4 })).rejects.toThrow('已处理')
  await expect(ask('withdrawMerchantBalance', { money: before + 1, source: 1 }, 'shop')).rejects.toThrow('余额不足')
})

it('takes an approved applicant into service', async () => {
  await ask('createMerchant', { title: '新来的小店', type_id: 2, is_purchase: 1, clerk_id: 3 })
  const find = (name: string) => ask<{ items: { id: number }[] }>(name, { keyword: '新来的小店' })
  const {
    items: [application],
  } = await find('fetchEnterMerchantAccountList')
  expect((await find('fetchMerchantList')).items).toEqual([])
  await ask('checkMerchantAccount', { id: application!.id, status: 3 })
  const [shop] = (await find('fetchMerchantList')).items
  expect(platform.records.clerks.get(3).roles[shop!.id]).toBe('superClerk')
  expect((await find('fetchEnterMerchantAccountList')).items).toEqual([])
})

it('approves no application that was reviewed in another window, nor any that is ticked with it', async () => {
  const [first, second] = platform.records.merchantAccounts.rows.filter(({ status }) => status === 1)
  await ask('checkMerchantAccount', { id: first!.id, status: 2 })
  await expect(ask('checkMerchantAccountList', { ids: [second!.id, first!.id], status: 3 })).rejects.toThrow('已处理')
  expect([first!.status, second!.status]).toEqual([2, 1])
})

it('lets a shop see and change only its own and its branches', async () => {
  expect(await ask('fetchMerchantInfo', { id: 4 }, 'shop')).toMatchObject({ item: { pid: 1 } })
  await expect(ask('updateMerchantOpenStatus', { merchant_id: 7, open_status: 1 }, 'shop')).rejects.toThrow('没有权限')
})

it('copies goods to a branch into a category of the same name, and a second time over the first copy', async () => {
  platform.records.goods.get(1).title = '招牌新菜'
  const count = async () => (await ask<{ total: number }>('fetchGoodsList', { merchant_id: 4 })).total
  const [before, categories] = [await count(), platform.records.goodsTypes.rows.length]
  for (const price of [18, 20]) {
    platform.records.goods.get(1).price = price
    await ask('copyMerchantChainGoods', { merchant_ids: [4], goods_ids: [1] }, 'shop')
    const copies = platform.records.goods.rows.filter((one) => one.merchant_id === 4 && one.title === '招牌新菜')
    expect(copies.map((one) => one.price)).toEqual([price])
  }
  expect(await count()).toBe(before + 1)
  expect(platform.records.goodsTypes.rows).toHaveLength(categories)
  await expect(ask('copyMerchantChainGoods', { merchant_ids: [2], is_all: 1 }, 'shop')).rejects.toThrow('本连锁')
})

it("a category's terms reach the shops of its subcategories", async () => {
  const { merchants, merchantConfigs } = platform.records
  const tea = merchants.get(2)
  const bd_id = platform.records.merchantTypes.get(tea.first_type_id).pid
  await ask('updateTakeoutSettleConfig', { select: 6, bd_id, rake_percent: 11 })
  expect([tea.id, 1].map((id) => merchantConfigs.get(id).rake_percent)).toEqual([11, 8])
})
