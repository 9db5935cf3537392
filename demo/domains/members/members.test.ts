import { expect, it } from 'vitest'
import { PayType } from '@/api/codes/money'
import { yuan } from '../../kit'
import { Platform } from '../../platform'

it('gives an agent the right to change levels where his changes are accepted: in a shop', async () => {
  const platform = new Platform()
  platform.sessions.set('agent', { accountId: 2 })
  async function ask(method: string, path: string, merchantId: string, body = {}) {
    const headers = { 'x-token': 'agent', 'merchant-id': merchantId }
    const answer = await platform.answer({ method, path, query: {}, body, headers })
    return answer.body as { code: number; data: { info: { roles: string[] } } }
  }
  for (const [merchantId, mayChange] of [
    ['', false],
    ['1', true],
  ] as const) {
    const { info } = (await ask('GET', 'admin/info', merchantId)).data
    const level = platform.records.memberLevels.rows.find((one) => one.merchant_id === Number(merchantId))
    const { code } = await ask('PUT', 'member/level', merchantId, level)
    expect([info.roles.includes('AlterMemberLevel'), code === 20000]).toEqual([mayChange, mayChange])
  }
})

it('what a member paid at the till is not paid out to the shop again, and an agent gives from his own money', async () => {
  const platform = new Platform()
  const { records, sessions } = platform
  const ask = async (who: string, method: string, path: string, body: object, merchantId = '1') => {
    const headers = { 'x-token': who, 'merchant-id': merchantId, 'x-area': who === 'agent' ? '1' : '' }
    const answer = await platform.answer({ method, path, query: { ...body }, body: { ...body }, headers })
    expect(answer.body).toMatchObject({ msg: 'ok' })
    return (answer.body as { data: { order_number: string } }).data
  }
  sessions.set('admin', { accountId: 1 })
  sessions.set('agent', { accountId: 2 })
  const wallet = records.memberships.rows.find((one) => one.merchant_id === 1)!
  wallet.balance = 0
  const topUp = { id: wallet.id, balance: 10, types: 1 }
  await ask('admin', 'PUT', 'member/merchantMemberBalanceScore', { ...topUp, remark: '店内储值' })
  await ask('admin', 'PUT', 'member/merchantMemberBalanceScore', { ...topUp, balance: 90, remark: '' })

  const dish = records.goods.rows.find((one) => one.merchant_id === 1 && one.title === '溏心卤蛋')!
  const goods = { goods_ids: [dish.id], quantity_list: [5], type: 2, uid: wallet.user_id }
  const { order_number } = await ask('admin', 'POST', 'order/order', goods)
  await ask('admin', 'POST', 'order/payOrder', { order_number, uid: wallet.user_id, types: PayType.merchantWallet })
  const order = records.orders.rows.find((one) => one.order_number === order_number)!
  const { id } = order
  for (const step of ['merchantFinish', 'success']) await ask('admin', 'PUT', `order/${step}`, { id })
  await ask('admin', 'GET', 'order/splitSuccess', { id })
  const income = () =>
    yuan(
      records.merchantLogs.rows.reduce(
        (sum, one) => sum + (one.order_number === order_number ? Number(one.balance) : 0),
        0,
      ),
    )
  expect(income()).toBe(yuan(Number(order.item.balance) - Number(order.item.rec_fee) - 10))
  await ask('admin', 'GET', 'order/refundBySuccess', { id })
  expect([income(), wallet.balance, wallet.cash]).toEqual([0, 100, 10])

  const account = records.areas.get(1).mod_list![0]!
  const before = Number(account.balance)
  const member = records.members.rows.find(({ area_id }) => area_id === 1)!
  await ask('agent', 'PUT', 'member/balanceScore', { id: member.id, balance: 20, types: 1 }, '')
  expect(account.balance).toBe(yuan(before - 20))
})
