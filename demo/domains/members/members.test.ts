import { expect, it } from 'vitest'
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
